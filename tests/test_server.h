// Servers of the tests, on this machine only: one for pages, one for mails with TLS and a certificate of an authority
// that the test has made.
#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace runtime {

// Answers one caller after the other on a thread of its own, until it goes.
class TestServer {
 public:
  explicit TestServer(std::function<void(int socket)> serve);
  ~TestServer();
  int port() const { return port_; }

 private:
  int socket_ = -1, port_ = 0;
  std::function<void(int)> serve_;
  std::jthread thread_;
};

// Takes mails as the big providers do: TLS first, then the password.
class TestMailServer {
 public:
  struct Ways {
    bool tls = true, answers = true;
    bool stalls = false;  // in the middle of a mail, until `goOn`
    std::string certifiedHost = "localhost";
  };
  explicit TestMailServer(const std::filesystem::path& folder);  // the authority's certificate goes there
  TestMailServer(const std::filesystem::path& folder, Ways);
  ~TestMailServer();
  int port() const { return server_->port(); }
  std::filesystem::path authority() const { return folder_ / "authority.pem"; }

  // What callers have said: commands before TLS began, commands after it, and the mails.
  std::vector<std::string> open, secret, mails;
  std::atomic<bool> stalled = false, goOn = false, over = false;  // over: with a caller

 private:
  void serve(int socket);
  struct Identity;
  std::filesystem::path folder_;
  Ways ways_;
  std::unique_ptr<Identity> identity_;
  std::unique_ptr<TestServer> server_;
};

}  // namespace runtime
