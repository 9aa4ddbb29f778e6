#include "app/companion/log_question.h"

#include "runtime/app.h"

void ClearLogConfirmMessagePopup::ask(runtime::App& app, Question question) {
  if (app.findComponent<ClearLogConfirmMessagePopup>()) return;
  runtime::Object& popup = app.createFrom("ClearLogConfirmMessagePrefab", app.find("Canvas"));
  const auto write = [&popup](const char* part, std::string words) {
    popup.child(part)->getInChildren<runtime::Text>()->text = std::move(words);
  };
  write("Text", std::move(question.words));
  write("About", std::move(question.about));
  write("Confirm", std::move(question.yes));
  popup.get<ClearLogConfirmMessagePopup>()->confirmed_ = std::move(question.confirmed);
}

void ClearLogConfirmMessagePopup::ConfirmClearLog() {
  if (!answer()) return;
  start(goAway());
  confirmed_();
}
