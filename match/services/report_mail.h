// Mails to the game's makers: reports of faults. Server, account and recipients are settings ("mail.host" and so on,
// see service_file.h); without them nothing can be sent.
#pragma once

#include <functional>
#include <string>

#include "runtime/transfer.h"

namespace runtime {
class App;
class Component;
}  // namespace runtime

class ReportMail {
 public:
  explicit ReportMail(const runtime::App&);
  bool possible() const { return !server_.host.empty() && !mail.to.empty(); }
  void copyTo(const std::string& address);  // once; nobody when it is empty

  runtime::Mail mail;  // sender and recipients are there

  // On a worker thread. `done` hears what went wrong, or nothing, unless the owner is gone by then.
  void send(runtime::Component& owner, std::function<void(const std::string& problem)> done) const;

 private:
  runtime::MailServer server_;
};
