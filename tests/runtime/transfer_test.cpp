// Pages and mails, with real servers on this machine.
#include "runtime/transfer.h"

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <algorithm>
#include <fstream>

#include "runtime/app.h"
#include "runtime/settings_file.h"
#include "tests/test_server.h"

namespace runtime {
namespace {

using std::chrono::milliseconds;

// Googletest builds a new fixture for each test, so every test starts with an unrequested `stop`
// and an unchanged `mail`. The process id in the folder's name keeps test programs that run side
// by side apart.
struct TransferTest : testing::Test {
  std::filesystem::path folder = testing::TempDir() + "transfer" + std::to_string(getpid());
  std::stop_source stop;
  // The subject's accent, the line with a lone dot and the "ù" each need an encoding of their own
  // on the way. The first test looks for all three, so keep them when changing this text.
  Mail mail{.sender = "game@example.org",
            .senderName = "The game",
            .to = {"team@example.org"},
            .copies = {"player@example.org"},
            .subject = "Perché? A subject with an accent, and long",
            .text = "Line one\n.\nPiù tardi"};
  TransferTest() { std::filesystem::create_directories(folder); }
  ~TransferTest() override { std::filesystem::remove_all(folder); }
  // The server's own authority goes along, as its certificate can't be checked without one. Tests
  // that want a wrong or missing identity change one of these parts.
  MailServer at(const TestMailServer& server, std::string password = "secret") const {
    return {"localhost", server.port(), "kelvarion", std::move(password), server.authority()};
  }
  // Gives the message of the error, or "" where nothing was thrown, so a comparison with "" tells
  // failure from success. Exceptions that aren't a runtime_error pass through and fail the test.
  std::string problemOf(const std::function<void()>& act) {
    try {
      act();
    } catch (const std::runtime_error& e) {
      return e.what();
    }
    return "";
  }
};

TEST_F(TransferTest, MailArrivesWithWhatBelongsToIt) {
  TestMailServer server(folder);
  std::ofstream(folder / "log.txt") << "a line of the log";
  mail.attachments = {folder / "log.txt"};
  sendMail(at(server), mail, stop.get_token());
  ASSERT_EQ(server.mails.size(), 1u);
  const std::string& taken = server.mails[0];
  // In SMTP a line with a lone dot ends the mail, so the sender has to double it. The "ù" is the
  // two bytes C3 B9 in UTF-8, hence =C3=B9.
  for (const char* part : {"From: \"The game\" <game@example.org>", "To: <team@example.org>",
                           "Cc: <player@example.org>", "Subject: =?UTF-8?B?UGVyY2jDqT8gQSA=?=",
                           "Line one\n..\nPi=C3=B9 tardi", "filename=\"log.txt\"", "YSBsaW5lIG9mIHRoZSBsb2c="})
    EXPECT_NE(taken.find(part), taken.npos) << part << "\n" << taken;
  // A Cc header delivers nothing by itself: the server sends to those named by RCPT TO, and a copy
  // has to be named there exactly once.
  EXPECT_EQ(std::ranges::count(server.secret, "RCPT TO:<player@example.org>"), 1);
}

TEST_F(TransferTest, NoPasswordLeavesBeforeTheServerIsKnown) {
  // Three ways to be unsure of the server: its certificate names another host, no authority is
  // given to check it with, or it offers no TLS. Each has to end in an error before the login.
  TestMailServer stranger(folder, {.certifiedHost = "elsewhere.example"});
  EXPECT_NE(problemOf([&] { sendMail(at(stranger), mail, stop.get_token()); }), "");
  const MailServer unknown{"localhost", stranger.port(), "kelvarion", "secret"};  // nobody vouches for it
  EXPECT_NE(problemOf([&] { sendMail(unknown, mail, stop.get_token()); }), "");
  TestMailServer bare(folder, {.tls = false});
  EXPECT_NE(problemOf([&] { sendMail(at(bare), mail, stop.get_token()); }), "");
  for (const TestMailServer* server : {&stranger, &bare}) {
    EXPECT_TRUE(server->mails.empty());
    EXPECT_TRUE(server->secret.empty());
    for (const std::string& line : server->open) EXPECT_FALSE(line.starts_with("AUTH")) << line;
  }
}

TEST_F(TransferTest, AWrongPasswordAndSilenceAreTold) {
  TestMailServer server(folder);
  // The error has to say something, but mustn't repeat the password that was tried.
  const std::string problem = problemOf([&] { sendMail(at(server, "guess"), mail, stop.get_token()); });
  EXPECT_NE(problem, "");
  EXPECT_EQ(problem.find("guess"), problem.npos);
  EXPECT_TRUE(server.mails.empty());

  // This server takes the connection and says nothing. The first sending ends by its own limit of
  // 300 ms, the second by the stop request. The order matters: a stop_source can't be reset, so
  // after the request the limit would no longer be what ends the sending.
  TestMailServer silent(folder, {.answers = false});
  const auto start = std::chrono::steady_clock::now();
  EXPECT_NE(problemOf([&] { sendMail(at(silent), mail, stop.get_token(), milliseconds(300)); }), "");
  std::jthread closing([&] {
    std::this_thread::sleep_for(milliseconds(100));
    stop.request_stop();
  });
  EXPECT_EQ(problemOf([&] { sendMail(at(silent), mail, stop.get_token()); }), "stopped");
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

// The game closes while a mail is on its way: nobody waits for the server, and he doesn't take half a mail for a whole.
TEST_F(TransferTest, AMailThatIsCutOffEndsAtOnceAndDoesNotCount) {
  std::ofstream(folder / "long.txt") << std::string(12 << 20, 'x');  // more than the lines on the way can hold
  mail.attachments = {folder / "long.txt"};
  TestMailServer server(folder, {.stalls = true});
  // Waits until the server has stalled, so that the stop falls in the middle of the transfer and
  // not before it.
  std::jthread closing([&] {
    while (!server.stalled) std::this_thread::sleep_for(milliseconds(5));
    stop.request_stop();
  });
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(problemOf([&] { sendMail(at(server), mail, stop.get_token()); }), "stopped");
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
  // Lets the server go on and waits until it is over. Looking at its mails earlier could pass
  // merely because it hadn't finished with the connection.
  server.goOn = true;
  while (!server.over) std::this_thread::sleep_for(milliseconds(5));
  EXPECT_TRUE(server.mails.empty());
}

TEST_F(TransferTest, RefusesWhatWouldAddToTheMail) {
  // Each expected text names the faulty part, so an error about the connection to port 1 wouldn't
  // satisfy the test: the mail has to be checked first. A line break would begin a new header or
  // command, and a ">" would close the address in RCPT TO and let more follow.
  const MailServer server{"localhost", 1, "", ""};
  const struct {
    const char* what;
    std::function<void(Mail&)> change;
  } cases[] = {{"subject", [](Mail& m) { m.subject = "a\r\nBcc: all@example.org"; }},
               {"name", [](Mail& m) { m.senderName = "a\nb"; }},
               {"address", [](Mail& m) { m.copies = {"a@b\r\nDATA"}; }},
               {"no mail address", [](Mail& m) { m.to = {"a@b> SIZE=1"}; }},
               {"no mail address", [](Mail& m) { m.copies = {"nobody"}; }},
               {"can't read", [](Mail& m) { m.attachments = {"/nowhere/log.txt"}; }}};
  for (const auto& c : cases) {
    // Each case changes a fresh copy, so that the fault of one doesn't hide the next.
    Mail bad = mail;
    c.change(bad);
    EXPECT_NE(problemOf([&] { sendMail(server, bad, stop.get_token()); }).find(c.what), std::string::npos) << c.what;
  }
}

TEST_F(TransferTest, PagesComeWithTheirHeaders) {
  TestServer server([](int caller) {
    char request[2000];
    const auto size = recv(caller, request, sizeof request, 0);
    // recv gives -1 on failure, which as a size_t would be an enormous length; it counts as an
    // empty request instead.
    const std::string_view asked(request, std::size_t(std::max<ssize_t>(size, 0)));
    std::string answer = "HTTP/1.1 200 OK\r\nDate: Fri, 18 Dec 2026 03:28:36 GMT\r\nContent-Length: 2\r\n\r\nhi";
    if (asked.starts_with("GET /file")) answer = "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\n\r\n";
    // Without a Content-Length the body lasts until the connection closes. These 3 MiB have to be
    // refused, not returned cut short.
    if (asked.starts_with("GET /endless")) answer = "HTTP/1.1 200 OK\r\n\r\n" + std::string(3 << 20, 'x');
    // The client may hang up before it has taken the whole answer. Without MSG_NOSIGNAL that could
    // raise SIGPIPE and end the test program.
    send(caller, answer.data(), answer.size(), MSG_NOSIGNAL);
  });
  const std::string address = "http://localhost:" + std::to_string(server.port());
  const Response page = fetch(address, stop.get_token());
  EXPECT_EQ(page.status, 200);
  EXPECT_EQ(page.body, "hi");
  // Sent as "Date" and asked for as "date": the case of a header's name doesn't count. One that
  // wasn't sent reads as "".
  EXPECT_EQ(page.header("date"), "Fri, 18 Dec 2026 03:28:36 GMT");
  EXPECT_EQ(page.header("server"), "");
  for (const char* path : {"/file", "/endless"})
    EXPECT_NE(problemOf([&] { fetch(address + path, stop.get_token()); }), "") << path;
  EXPECT_NE(problemOf([&] { fetch("file:///etc/passwd", stop.get_token()); }), "");
}

TEST_F(TransferTest, SettingsAreForTheirOwnerAlone) {
  const std::filesystem::path file = folder / "services.txt";
  // One trap per line: blanks around name and value, a second "=" and a "#" that belong to the
  // value, an empty list entry before a Windows line end, a word where a number is due, and a line
  // without "=".
  std::ofstream(file)
      << "# mail\nmail.host = mail.example.org \n  mail.password=a=b # c\nmail.recipients = a@b, , c@d\r\n"
         "mail.port = many\nnothing\n";
  const SettingsFile settings(file);
  EXPECT_EQ(settings.text("mail.host"), "mail.example.org");
  EXPECT_EQ(settings.text("mail.password"), "a=b # c");
  EXPECT_EQ(settings.list("mail.recipients"), (std::vector<std::string>{"a@b", "c@d"}));
  // "many" is no number, so the given fallback comes back.
  EXPECT_EQ(settings.whole("mail.port", 587), 587);
  EXPECT_EQ(settings.text("mail.account"), "");
  // The stream above creates the file with whatever the umask allows, often readable by everybody.
  // After SettingsFile has read it, group and others have no rights left.
  const auto others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
  EXPECT_EQ(std::filesystem::status(file).permissions() & others, std::filesystem::perms::none);
}

TEST(Web, OpensOnlyPages) {
  App app;
  EXPECT_FALSE(app.web.open("https://example.org"));  // nobody to show it
  std::vector<std::string> opened;
  app.web.browser = [&](const std::string& address) {
    opened.push_back(address);
    return true;
  };
  for (const char* address : {"https://example.org/a?b=c", "http://example.org"}) EXPECT_TRUE(app.web.open(address));
  // Refused are other schemes, text that a command line could take for an option, and addresses
  // with a blank or a line break in them.
  for (const char* address : {"", "file:///etc/passwd", "javascript:alert(1)", "--help", "https://a b", "http://a\n-x"})
    EXPECT_FALSE(app.web.open(address)) << address;
  // Still two: a refused address doesn't even reach the browser function.
  EXPECT_EQ(opened.size(), 2u);
  app.web.network = [] { return false; };
  EXPECT_FALSE(app.web.hasNetwork());
}

}  // namespace
}  // namespace runtime
