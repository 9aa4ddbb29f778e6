#include "match/services/report_mail.h"

#include <algorithm>

#include "match/services/service_file.h"
#include "runtime/app.h"
#include "runtime/jobs.h"

ReportMail::ReportMail(const runtime::App& app) {
  const runtime::SettingsFile settings = serviceSettings(app);
  server_ = runtime::mailServerOf(settings);
  mail.sender = settings.text("mail.sender").empty() ? server_.account : settings.text("mail.sender");
  mail.senderName = settings.text("mail.name");
  mail.to = settings.list("mail.recipients");
}

void ReportMail::copyTo(const std::string& address) {
  if (!address.empty() && std::ranges::find(mail.copies, address) == mail.copies.end()) mail.copies.push_back(address);
}

void ReportMail::send(runtime::Component& owner, std::function<void(const std::string&)> done) const {
  owner.app().jobs().start<bool>(
      owner,
      [server = server_, letter = mail](const std::stop_token& stop) {
        runtime::sendMail(server, letter, stop);
        return true;
      },
      [done = std::move(done)](const runtime::Outcome<bool>& outcome) { done(outcome.value ? "" : outcome.error); });
}
