#include "app/shell/internet_date.h"

#include <cstdio>

#include "match/catalogue/settings.h"
#include "match/services/service_file.h"
#include "runtime/jobs.h"
#include "runtime/transfer.h"

void InternetDate::GetInternetTime() {
  const std::string server = serviceSettings(app()).text("date.server");
  if (server.empty()) return;
  app().jobs().start<std::string>(
      *this, [server](const std::stop_token& stop) { return runtime::fetch(server, stop).header("date"); },
      [this](const runtime::Outcome<std::string>& header) { answered(header.value.value_or("")); });
}

// Without an answer, or a date in it, the date is the first one of all.
void InternetDate::answered(const std::string& header) {
  if (!header.empty()) {
    const auto time = runtime::dateFrom(header);
    if (!time) return app().log("No date: " + header);
    InternetTime = runtime::dateOf(*time + std::int64_t(app().clock.localOffsetMinutes()) * 60'000);
  }
  const runtime::Date& d = InternetTime;
  app().log(std::to_string(d.day) + "/" + std::to_string(d.month) + "/" + std::to_string(d.year) + " was response");
  InternetTimeRead = true;
}

void InternetDate::frameStep() {
  if (app().sceneName() != "MainMenu") return;
  char text[40] = "";
  if (InternetTimeRead)
    std::snprintf(text, sizeof text, "%02d/%02d/%02d", InternetTime.day, InternetTime.month, InternetTime.year);
  setting::internetTime = text;
}
