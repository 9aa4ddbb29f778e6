#include "runtime/transfer.h"

#include <curl/curl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <memory>
#include <stdexcept>

#include "runtime/settings_file.h"
#include "runtime/utf8.h"
#include "runtime/words.h"

namespace runtime {

namespace {

constexpr std::size_t kLargest = 1 << 20;

[[noreturn]] void fail(const std::string& problem) { throw std::runtime_error(problem); }

struct Closer {
  void operator()(CURL* c) const { curl_easy_cleanup(c); }
  void operator()(curl_slist* l) const { curl_slist_free_all(l); }
  void operator()(curl_mime* m) const { curl_mime_free(m); }
};

class Transfer {
 public:
  explicit Transfer(std::chrono::milliseconds longest) {
    static const CURLcode ready = [] {
      std::signal(SIGPIPE, SIG_IGN);  // a server that hangs up must not end the game
      return curl_global_init(CURL_GLOBAL_DEFAULT);
    }();
    if (ready != CURLE_OK || !curl_) fail("transfers aren't possible here");
    set(CURLOPT_TIMEOUT_MS, long(longest.count()));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a name that is still looked up holds nobody back
    set(CURLOPT_ERRORBUFFER, problem_);
    set(CURLOPT_OPENSOCKETFUNCTION, openSocket);
    set(CURLOPT_OPENSOCKETDATA, static_cast<void*>(&sockets_));
    set(CURLOPT_CLOSESOCKETFUNCTION, closeSocket);
    set(CURLOPT_CLOSESOCKETDATA, static_cast<void*>(&sockets_));
  }
  template <class Value>
  void set(CURLoption option, Value value) {
    if (const CURLcode answer = curl_easy_setopt(curl_.get(), option, value); answer != CURLE_OK)
      fail(curl_easy_strerror(answer));
  }
  CURL* get() const { return curl_.get(); }

  void run(const std::stop_token& stop) {
    const std::unique_ptr<void, Ended> many(curl_multi_init());
    if (!many || curl_multi_add_handle(many.get(), curl_.get()) != CURLM_OK) fail("transfers aren't possible here");
    struct Leave {
      CURLM* from;
      CURL* what;
      ~Leave() { curl_multi_remove_handle(from, what); }
    } const leave{many.get(), curl_.get()};
    for (int running = 1; running > 0;) {
      if (stop.stop_requested()) hangUp();
      if (curl_multi_perform(many.get(), &running) != CURLM_OK) fail("the transfer broke off");
      if (running > 0) curl_multi_poll(many.get(), nullptr, 0, 50, nullptr);
    }
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(many.get(), &left))
      if (message->msg == CURLMSG_DONE && message->data.result != CURLE_OK)
        fail(*problem_ ? problem_ : curl_easy_strerror(message->data.result));
  }

 private:
  struct Ended {
    void operator()(CURLM* c) const { curl_multi_cleanup(c); }
  };

  // Left to itself libcurl would end a mail politely: wait for a server that may never answer, and let half a mail pass
  // for a whole one.
  [[noreturn]] void hangUp() const {
    for (const curl_socket_t socket : sockets_) shutdown(socket, SHUT_RDWR);
    fail("stopped");
  }
  using Sockets = std::vector<curl_socket_t>;
  static curl_socket_t openSocket(void* sockets, curlsocktype, curl_sockaddr* to) {
    const curl_socket_t made = socket(to->family, to->socktype | SOCK_CLOEXEC, to->protocol);
    if (made != CURL_SOCKET_BAD) static_cast<Sockets*>(sockets)->push_back(made);
    return made;
  }
  static int closeSocket(void* sockets, curl_socket_t socket) {
    std::erase(*static_cast<Sockets*>(sockets), socket);
    return close(socket);
  }

  Sockets sockets_;  // those that are open
  std::unique_ptr<CURL, Closer> curl_{curl_easy_init()};
  char problem_[CURL_ERROR_SIZE] = "";
};

// --- Pages

std::size_t takeBody(const char* data, std::size_t, std::size_t size, void* response) {
  std::string& body = static_cast<Response*>(response)->body;
  if (body.size() + size > kLargest) return 0;  // ends the transfer
  body.append(data, size);
  return size;
}

std::size_t takeHeader(const char* data, std::size_t, std::size_t size, void* response) {
  auto& headers = static_cast<Response*>(response)->headers;
  const std::string_view line(data, size);
  if (line.starts_with("HTTP/")) headers.clear();  // an answer that led elsewhere came first
  const std::size_t colon = line.find(':');
  if (colon == line.npos || headers.size() >= 200) return size;
  headers.push_back({std::string(line.substr(0, colon)), std::string(trimmed(line.substr(colon + 1)))});
  return size;
}

// --- Mails

void checkLine(const std::string& what, const std::string& text) {
  if (std::ranges::any_of(text, [](unsigned char c) { return c < ' ' || c == 0x7F; }))
    fail("the " + what + " has a line break");
}

std::string address(const std::string& text) {
  checkLine("address", text);
  if (!isMailAddress(text)) fail("\"" + text + "\" is no mail address");
  return "<" + text + ">";
}

std::string base64(std::string_view bytes) {
  constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string text;
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    unsigned three = 0;
    for (std::size_t k = 0; k < 3; ++k)
      three = three << 8 | (i + k < bytes.size() ? static_cast<unsigned char>(bytes[i + k]) : 0u);
    for (std::size_t k = 0; k < 4; ++k) text += i + k <= bytes.size() ? kLetters[three >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

// A header's text. Letters beyond ASCII go in encoded words, which are short and hold whole characters.
std::string encoded(const std::string& what, std::string_view text) {
  checkLine(what, std::string(text));
  if (std::ranges::all_of(text, [](unsigned char c) { return c < 0x80; }) && text.find("=?") == text.npos)
    return std::string(text);
  std::string words;
  while (!text.empty()) {
    const std::string_view part = firstCharacters(text, 10);
    words += (words.empty() ? "=?UTF-8?B?" : "\r\n =?UTF-8?B?") + base64(part) + "?=";
    text.remove_prefix(part.size());
  }
  return words;
}

std::string now() {
  char text[64] = "";
  const std::time_t time = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
  std::tm utc{};
  gmtime_r(&time, &utc);
  constexpr const char* kDays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
  constexpr const char* kMonths[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                     "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
  std::snprintf(text, sizeof text, "%s, %02d %s %d %02d:%02d:%02d +0000", kDays[utc.tm_wday], utc.tm_mday,
                kMonths[utc.tm_mon], utc.tm_year + 1900, utc.tm_hour, utc.tm_min, utc.tm_sec);
  return text;
}

class Lines {
 public:
  void add(const std::string& line) {
    curl_slist* longer = curl_slist_append(lines_.get(), line.c_str());
    if (!longer) throw std::bad_alloc();
    (void)lines_.release();
    lines_.reset(longer);
  }
  curl_slist* get() const { return lines_.get(); }

 private:
  std::unique_ptr<curl_slist, Closer> lines_;
};

std::string listOf(const std::vector<std::string>& people) {
  std::string list;
  for (const std::string& person : people) list += (list.empty() ? "" : ", ") + address(person);
  return list;
}

}  // namespace

bool isMailAddress(std::string_view text) {
  const std::size_t at = text.find('@');
  return at != 0 && at != text.npos && at + 1 < text.size() && text.find('@', at + 1) == text.npos &&
         text.find_first_of(" <>,;\"") == text.npos &&
         std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 0x7F; });
}

std::string Response::header(std::string_view name) const {
  const auto same = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
  for (const Header& h : headers)
    if (std::ranges::equal(h.name, name, same)) return h.value;
  return "";
}

Response fetch(const std::string& address, const std::stop_token& stop, std::chrono::milliseconds longest) {
  Response response;
  Transfer transfer(longest);
  transfer.set(CURLOPT_PROTOCOLS_STR, "http,https");
  transfer.set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  transfer.set(CURLOPT_FOLLOWLOCATION, 1L);
  transfer.set(CURLOPT_MAXREDIRS, 5L);
  transfer.set(CURLOPT_URL, address.c_str());
  transfer.set(CURLOPT_WRITEFUNCTION, takeBody);
  transfer.set(CURLOPT_WRITEDATA, static_cast<void*>(&response));
  transfer.set(CURLOPT_HEADERFUNCTION, takeHeader);
  transfer.set(CURLOPT_HEADERDATA, static_cast<void*>(&response));
  transfer.run(stop);
  long status = 0;
  curl_easy_getinfo(transfer.get(), CURLINFO_RESPONSE_CODE, &status);
  response.status = int(status);
  return response;
}

std::optional<std::int64_t> dateFrom(const std::string& header) {
  const std::time_t seconds = curl_getdate(header.c_str(), nullptr);
  return seconds == -1 ? std::nullopt : std::optional(std::int64_t(seconds) * 1000);
}

MailServer mailServerOf(const SettingsFile& settings) {
  return {.host = settings.text("mail.host"),
          .port = settings.whole("mail.port", 587),
          .account = settings.text("mail.account"),
          .password = settings.text("mail.password"),
          .authority = settings.text("mail.authority")};
}

void sendMail(const MailServer& server, const Mail& mail, const std::stop_token& stop,
              std::chrono::milliseconds longest) {
  if (server.host.empty() || server.host.find_first_of("/@?#\\ \r\n") != std::string::npos)
    fail("no mail server is set");
  if (mail.to.empty() && mail.copies.empty()) fail("the mail is for nobody");
  Transfer transfer(longest);
  transfer.set(CURLOPT_PROTOCOLS_STR, "smtp");
  transfer.set(CURLOPT_URL, ("smtp://" + server.host + ":" + std::to_string(server.port)).c_str());
  transfer.set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
  if (!server.authority.empty()) transfer.set(CURLOPT_CAINFO, server.authority.c_str());
  if (!server.account.empty()) {
    transfer.set(CURLOPT_USERNAME, server.account.c_str());
    transfer.set(CURLOPT_PASSWORD, server.password.c_str());
  }
  Lines people, headers;
  for (const auto* list : {&mail.to, &mail.copies})
    for (const std::string& person : *list) people.add(address(person));
  const std::string sender = address(mail.sender), name = encoded("name", mail.senderName);
  const bool quoted = !name.empty() && !name.starts_with("=?");
  if (name.find_first_of("\"\\") != name.npos) fail("the sender's name has quotes");
  headers.add("Date: " + now());
  headers.add("From: " + (quoted ? "\"" + name + "\" " : name.empty() ? "" : name + " ") + sender);
  if (!mail.to.empty()) headers.add("To: " + listOf(mail.to));
  if (!mail.copies.empty()) headers.add("Cc: " + listOf(mail.copies));
  headers.add("Subject: " + encoded("subject", mail.subject));
  transfer.set(CURLOPT_MAIL_FROM, sender.c_str());
  transfer.set(CURLOPT_MAIL_RCPT, people.get());
  transfer.set(CURLOPT_HTTPHEADER, headers.get());

  const std::unique_ptr<curl_mime, Closer> parts(curl_mime_init(transfer.get()));
  curl_mimepart* text = curl_mime_addpart(parts.get());
  std::string lines;
  for (const char c : mail.text) c == '\n' ? lines += "\r\n" : c == '\r' ? lines : lines += c;
  curl_mime_data(text, lines.data(), lines.size());
  curl_mime_type(text, "text/plain; charset=utf-8");
  curl_mime_encoder(text, "quoted-printable");
  for (const std::filesystem::path& file : mail.attachments) {
    curl_mimepart* part = curl_mime_addpart(parts.get());
    if (curl_mime_filedata(part, file.c_str()) != CURLE_OK) fail("can't read " + file.filename().string());
    curl_mime_encoder(part, "base64");
  }
  transfer.set(CURLOPT_MIMEPOST, parts.get());
  transfer.run(stop);
}

}  // namespace runtime
