/*
 * Plays the far side of a connection for tests: a loopback listener hands accepted sockets, one at
 * a time, to a function, and a scripted mail conversation built on it can switch to TLS, check a
 * password and collect mails. The mail server first makes its keys and certificates, writes the
 * authority as PEM for the client to trust, and starts listening last. Conversations run on the
 * listener's thread while the test runs on its own. The atomic flags carry signals between the
 * two; the vectors have no lock, so a test reads them once `over` is true.
 */
#include "tests/test_server.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdio>
#include <memory>
#include <stdexcept>

namespace runtime {

// --- A server that knows only how to be called

TestServer::TestServer(std::function<void(int)> serve) : serve_(std::move(serve)) {
  socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  // The port is still zero here, so the system picks a free one at bind, and getsockname reads
  // back which it was.
  if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket_, 4) != 0 ||
      getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
    throw std::runtime_error("no port for the test's server");
  port_ = ntohs(address.sin_port);
  // The thread starts last, when the socket, port and function it uses are in place.
  thread_ = std::jthread([this](const std::stop_token& stop) {
    while (!stop.stop_requested()) {
      pollfd wait{socket_, POLLIN, 0};
      // Waiting in slices of 20 ms lets the loop see a stop request; a bare accept would block,
      // and the destructor's join with it.
      if (poll(&wait, 1, 20) <= 0) continue;
      const int caller = accept(socket_, nullptr, nullptr);
      if (caller < 0) continue;
      // A caller who stays silent for two seconds makes the read fail, which ends his conversation
      // and frees the thread for the next.
      const timeval patience{2, 0};
      setsockopt(caller, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
      serve_(caller);
      close(caller);
    }
  });
}

TestServer::~TestServer() {
  // The thread still polls the socket until it has been joined, so the close comes last.
  thread_.request_stop();
  thread_.join();
  close(socket_);
}

// --- Certificates

namespace {

template <auto Free>
struct Freer {
  template <class T>
  void operator()(T* thing) const {
    Free(thing);
  }
};
using Key = std::unique_ptr<EVP_PKEY, Freer<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Freer<X509_free>>;

// Without `by` the result is an authority that names itself as issuer; with it, a certificate for
// the host `name`. `signer` has to be the private key of the issuer, or the chain does not verify.
Certificate certify(const std::string& name, EVP_PKEY* key, X509* by, EVP_PKEY* signer) {
  Certificate made(X509_new());
  static long number = 0;
  // The field counts from zero: 2 means X.509 version 3, the one that allows extensions.
  X509_set_version(made.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(made.get()), ++number);
  X509_gmtime_adj(X509_getm_notBefore(made.get()), -86400);
  X509_gmtime_adj(X509_getm_notAfter(made.get()), 86400);
  X509_set_pubkey(made.get(), key);
  X509_NAME_add_entry_by_txt(X509_get_subject_name(made.get()), "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1, 0);
  X509_set_issuer_name(made.get(), X509_get_subject_name(by ? by : made.get()));
  auto say = [&](int what, const std::string& value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, by ? by : made.get(), made.get(), nullptr, nullptr, 0);
    const std::unique_ptr<X509_EXTENSION, Freer<X509_EXTENSION_free>> extension(
        X509V3_EXT_conf_nid(nullptr, &context, what, value.c_str()));
    // The certificate takes a copy, so the extension is still freed here.
    X509_add_ext(made.get(), extension.get(), -1);
  };
  if (by)
    say(NID_subject_alt_name, "DNS:" + name);
  else
    say(NID_basic_constraints, "critical,CA:TRUE");
  // The signature covers all fields set above, so a change after this line would make it invalid.
  X509_sign(made.get(), signer, EVP_sha256());
  return made;
}

}  // namespace

struct TestMailServer::Identity {
  // Members are built in this order: both keys exist before the authority is signed, and the
  // authority before `own`, which it issues.
  Key authorityKey{EVP_EC_gen("P-256")}, key{EVP_EC_gen("P-256")};
  Certificate authority = certify("Test authority", authorityKey.get(), nullptr, authorityKey.get());
  Certificate own;
  std::unique_ptr<SSL_CTX, Freer<SSL_CTX_free>> context{SSL_CTX_new(TLS_server_method())};
  explicit Identity(const std::string& host) : own(certify(host, key.get(), authority.get(), authorityKey.get())) {
    SSL_CTX_use_certificate(context.get(), own.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());
  }
};

// --- Mails

TestMailServer::TestMailServer(const std::filesystem::path& folder) : TestMailServer(folder, Ways{}) {}
// `server_` is the last member, so it is also destroyed first: its thread is joined before the
// identity and the ways that `serve` uses are gone.
TestMailServer::TestMailServer(const std::filesystem::path& folder, Ways ways)
    : folder_(folder), ways_(std::move(ways)), identity_(std::make_unique<Identity>(ways_.certifiedHost)) {
  std::FILE* file = std::fopen(authority().c_str(), "w");
  PEM_write_X509(file, identity_->authority.get());
  std::fclose(file);
  server_ = std::make_unique<TestServer>([this](int caller) {
    serve(caller);
    over = true;
  });
}
TestMailServer::~TestMailServer() = default;

void TestMailServer::serve(int caller) {
  // Null until STARTTLS. Both lambdas look at it on each call, so setting it moves the whole
  // conversation onto TLS.
  std::unique_ptr<SSL, Freer<SSL_free>> tls;
  auto say = [&](const std::string& text) {
    const std::string line = text + "\r\n";
    if (tls)
      SSL_write(tls.get(), line.data(), int(line.size()));
    else
      send(caller, line.data(), line.size(), MSG_NOSIGNAL);
  };
  // Reads byte by byte, so nothing of the TLS handshake that follows STARTTLS is swallowed by a
  // plain read. False means closed, failed or timed out. An empty line gives npos + 1, which is 0,
  // and so an empty string.
  auto hear = [&](std::string& line) {
    line.clear();
    for (char c = 0; c != '\n'; line += c)
      if ((tls ? SSL_read(tls.get(), &c, 1) : int(recv(caller, &c, 1, 0))) <= 0) return false;
    line.resize(line.find_last_not_of("\r\n") + 1);
    return true;
  };
  std::string line;
  if (!ways_.answers) {
    hear(line);  // until the caller has had enough
    return;
  }
  say("220 test");
  while (hear(line)) {
    (tls ? secret : open).push_back(line);
    if (line.starts_with("EHLO")) {
      // The password is offered at once when `ways_.tls` is off; otherwise the caller has to start
      // TLS and say EHLO again.
      say(tls ? "250-test\r\n250 AUTH PLAIN" : ways_.tls ? "250-test\r\n250 STARTTLS" : "250-test\r\n250 AUTH PLAIN");
    } else if (line == "STARTTLS") {
      // This answer must leave before `tls` is set, as the caller still expects it in plain text.
      say("220 go on");
      tls.reset(SSL_new(identity_->context.get()));
      SSL_set_fd(tls.get(), caller);
      if (SSL_accept(tls.get()) != 1) return;
    } else if (line.starts_with("AUTH PLAIN")) {
      // "\0kelvarion\0secret"
      if (line == "AUTH PLAIN") {
        // The password may also come on a line of its own; that line is not added to `open` or
        // `secret`.
        say("334 ");
        hear(line);
      }
      say(line.ends_with("AGtlbHZhcmlvbgBzZWNyZXQ=") ? "235 welcome" : "535 wrong password");
    } else if (line == "DATA") {
      say("354 go on");
      std::string mail;
      bool broken = false;
      // A lone dot ends the mail and is not kept. `broken` tells that end from a lost connection,
      // after which the half mail is dropped.
      while (!(broken = !hear(line)) && line != ".") {
        mail += line + "\n";
        // The thread stays here until the test sets `goOn`, which it must do before destroying the
        // server, or the join waits on.
        if (ways_.stalls) stalled = true;
        while (ways_.stalls && !goOn) std::this_thread::sleep_for(std::chrono::milliseconds(5));
      }
      if (broken) return;
      mails.push_back(mail);
      say("250 taken");
    } else if (line == "QUIT") {
      say("221 bye");
      return;
    } else {
      say("250 good");
    }
  }
}

}  // namespace runtime
