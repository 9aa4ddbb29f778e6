// Transfers: a page fetched, a mail sent. Call them on a worker thread (Jobs): they take up to 30 seconds, and end at
// once when the job is stopped. What goes wrong is thrown as std::runtime_error, without passwords.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

namespace runtime {

class SettingsFile;
constexpr std::chrono::seconds kLongestTransfer{30};

struct Response {
  struct Header {
    std::string name, value;
  };
  int status = 0;
  std::vector<Header> headers;
  std::string body;                                 // a megabyte at most
  std::string header(std::string_view name) const;  // whatever its capitals; empty: there is none
};

// GET from an http or https address. Any answer of the server counts, "not found" too.
Response fetch(const std::string& address, const std::stop_token&,
               std::chrono::milliseconds longest = kLongestTransfer);

// Milliseconds since 1970 from a date as servers write it; none: it is no date.
std::optional<std::int64_t> dateFrom(const std::string& header);

struct MailServer {
  std::string host;
  int port = 587;
  std::string account, password;  // leave the machine only when TLS has begun and the certificate was checked
  std::string authority = {};     // file with the certificates to trust; empty: the system's
};
MailServer mailServerOf(const SettingsFile&);  // mail.host, .port, .account, .password, .authority

bool isMailAddress(std::string_view);  // one that a mail can be sent to

struct Mail {
  std::string sender, senderName;
  std::vector<std::string> to, copies = {};
  std::string subject, text;
  std::vector<std::filesystem::path> attachments = {};
};
void sendMail(const MailServer&, const Mail&, const std::stop_token&,
              std::chrono::milliseconds longest = kLongestTransfer);

}  // namespace runtime
