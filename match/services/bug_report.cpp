#include "match/services/bug_report.h"

#include <cstdio>
#include <filesystem>
#include <memory>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/report_mail.h"
#include "presentation/popups.h"
#include "runtime/app.h"
#include "runtime/renderer.h"
#include "runtime/tween.h"
#include "runtime/words.h"

namespace fs = std::filesystem;
namespace tween = runtime::tween;
using runtime::say;

namespace {

constexpr float kShown = -62, kAway = 180;  // so near that CLOSE can still be pressed

void slide(runtime::Object& form, float to) {
  tween::cancel(form);  // its own way in, which would stand still in the pause menu and end afterwards
  tween::anchoredY(form, to, 1).curve(to == kAway ? runtime::ease::inBack : runtime::ease::outBack).realTime();
}

// Without the form the words can have its place.
void useWholeCard(runtime::Object& words) {
  runtime::Box& box = *words.get<runtime::Box>();
  box.size = {1160, 96};
  box.setAnchored({602, 0});
  runtime::Text& text = *words.get<runtime::Text>();
  text.plain = true;  // a long path goes on in the next line
  text.largest = 28;
}

}  // namespace

void BugReport::allowAnother(bool allowed) const {
  if (const runtime::Object* report = gm.app().find("SendEmail"))
    if (auto* button = report->get<runtime::Button>()) button->interactable = allowed;
}

void BugReport::SendEmail() {
  runtime::App& app = gm.app();
  if (BugPopUp || underWay_) return;
  if (!app.web.hasNetwork()) {
    const runtime::Object* panel = app.find("ControlPanel");
    if (!app.find("NoInternetPopupPrefab(Clone)"))
      app.createFrom("NoInternetPopupPrefab", panel ? panel->parent() : app.find("Canvas"));
    return;
  }
  allowAnother(false);
  CaptureScreenAndOpenPopup();
}

void BugReport::CaptureScreenAndOpenPopup() { gm.startService(open()); }

runtime::Sequence BugReport::open() {
  BugPopUp = gm.app().createFrom("GameLogBugPrefab", gm.app().find("Canvas"));
  BugPopUp->setLocalScale(1);
  auto& form = *BugPopUp->get<GenericPopupMessage>();
  const bool possible = ReportMail(gm.app()).possible();
  std::string words = say("Describe the bug you are experiencing:");
  if (!possible)
    words = gm.fileName.empty()
                ? say("This game has no address to send reports to, and this match keeps no log.")
                : say("This game has no address to send reports to. What was played is kept here:\n{}", {gm.fileName});
  form.Enable(std::move(words), false);
  slide(*BugPopUp, kShown);
  for (const char* part : {"Message", "InputFieldEmail", "Send"})
    if (runtime::Object* widget = BugPopUp->child(part)) widget->setActive(possible);
  if (!possible) useWholeCard(*BugPopUp->child("Text"));
  form.send.add(this, [this](const std::string& text, const std::string& address) {
    const Account& account = Account::current();
    sendAutoMail(text, "Kelvarion - Bug - User=" + (account.signedIn() ? account.name() : "Anonymous"), address);
  });
  BugPopUp->child("Close")->get<runtime::Button>()->pressed.add(this, [this, &form] { closed(form); });
  co_await runtime::nextFrame();
  if (BugPopUp) fillIn(*BugPopUp->get<GenericPopupMessage>());
}

// Also right after SEND: then it doesn't come back, whatever becomes of the report.
void BugReport::closed(const GenericPopupMessage& form) {
  if (!BugPopUp || &form.object() != &*BugPopUp) return;  // pressed twice, and the next one is there already
  begun_ = form.Message->value();
  BugPopUp = {};
  allowAnother(!underWay_);
}

void BugReport::forget() {
  begun_.clear();
  if (!BugPopUp || underWay_) return;
  BugPopUp->get<GenericPopupMessage>()->Disable();
  BugPopUp = {};
}

// The address to answer to: the account's, which can't be changed, or the one that was given last.
void BugReport::fillIn(GenericPopupMessage& form) const {
  form.Message->set(begun_);
  const std::string own = Account::current().signedIn() ? Account::current().email() : "";
  if (!own.empty()) {
    setting::personalEmail = own;
    form.Email->readOnly = true;
  }
  if (const std::string last = setting::personalEmail(); !last.empty()) form.Email->set(last);
}

std::string BugReport::FileName(int width, int height) const {
  const runtime::Clock& clock = gm.app().clock;
  const runtime::Date d = runtime::dateOf(clock.utcMilliseconds() + std::int64_t(clock.localOffsetMinutes()) * 60'000);
  char name[96];
  std::snprintf(name, sizeof name, "Kelvarion_screen_%dx%d_%04d-%02d-%02d_%02d-%02d-%02d.png", width, height, d.year,
                d.month, d.day, d.hour, d.minute, d.second);
  return name;
}

void BugReport::sendAutoMail(std::string textBody, std::string title, std::string additionalemail) {
  if (std::exchange(underWay_, true)) return;  // a second press while the first one is on its way
  gm.startService(report(std::move(textBody), std::move(title), std::move(additionalemail)));
}

std::string BugReport::attach(runtime::Mail& mail) {
  runtime::App& app = gm.app();
  const fs::path folder = app.options().dataFolder;
  const int width = int(runtime::App::kScreenWidth), height = int(app.screenHeight());
  const fs::path picture = folder / FileName(width, height);
  if (!runtime::savePicture(app, picture, width, height)) return "the picture can't be written";
  mail.attachments.push_back(picture);
  if (gm.fileName.empty()) return "";
  // "Log-20261223.txt" becomes "Bug-202612231.txt". Only in the name: folders may be called anything.
  if (std::exchange(copied_, gm.fileName) != gm.fileName) copies_ = 0;
  std::string name = fs::path(gm.fileName).filename().string();
  if (name.starts_with("Log-")) name.replace(0, 4, "Bug-");
  if (name.ends_with(".txt")) name.resize(name.size() - 4);
  const fs::path copy = folder / (name + std::to_string(++copies_) + ".txt");
  std::error_code problem;
  fs::copy_file(gm.fileName, copy, fs::copy_options::overwrite_existing, problem);
  if (problem) return "the log can't be copied: " + problem.message();
  mail.attachments.push_back(copy);
  return "";
}

runtime::Sequence BugReport::report(std::string textBody, std::string title, std::string additionalemail) {
  struct Over {
    bool& underWay;
    ~Over() { underWay = false; }
  } const over{underWay_};
  if (BugPopUp) slide(*BugPopUp, kAway);
  co_await runtime::realSeconds(1);
  co_await runtime::nextFrame();  // the form is out of the picture
  const runtime::Ref<runtime::CanvasGroup> hidden = BugPopUp ? BugPopUp->get<runtime::CanvasGroup>() : nullptr;
  if (hidden) hidden->takesTaps = false;  // or the back key would close it

  setting::personalEmail = additionalemail;
  ReportMail letter(gm.app());
  letter.copyTo(setting::userEmail());
  letter.copyTo(additionalemail);
  letter.mail.text = textBody;
  letter.mail.subject = title;
  for (std::size_t seat = 0; seat < gm.m_Players.size() && seat < 2; ++seat)
    letter.mail.subject += (seat == 0 ? " - " : " VS ") + namesOf(gm.m_Players[seat].StaticGodName).card;

  struct Answer {
    bool there = false;
    std::string problem;
  };
  const auto answer = std::make_shared<Answer>();
  answer->problem = attach(letter.mail);
  answer->there = !answer->problem.empty();
  if (!answer->there) letter.send(gm, [answer](const std::string& problem) { *answer = {true, problem}; });
  while (!answer->there) co_await runtime::nextFrame();

  if (answer->problem.empty()) {
    begun_.clear();
    if (BugPopUp) BugPopUp->destroy();
    gm.popup(say("Thanks for your feedback! We will review it shortly..."));
  } else {
    gm.app().log("The report wasn't sent: " + answer->problem);
    if (hidden) hidden->takesTaps = true;
    if (BugPopUp) slide(*BugPopUp, kShown);  // nothing of what was written is lost
    gm.popup(say("Your report could not be sent. Please check your connection and try again."));
  }
  allowAnother(!BugPopUp);
}
