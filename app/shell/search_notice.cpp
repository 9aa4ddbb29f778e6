#include "app/shell/search_notice.h"

#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/widgets.h"

void SearchNotice::StopSearch() {
  if (!answer()) return;
  setting::stopServer = setting::Stop::StopIt;
  start(goAway());
}

bool askToStopSearch(runtime::App& app) {
  if (!setting::searchGoesOn()) return true;
  if (app.find("SearchOngoing(Clone)")) return false;
  runtime::Object& screen = *app.find("Canvas");
  app.createFrom("SearchOngoing", &screen)
      .setLocalScale(screen.get<runtime::Canvas>()->unitsWide / runtime::App::kScreenWidth);
  return false;
}
