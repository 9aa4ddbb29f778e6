// Messages over the board: the popup that slides down, banners over workers, badges.
#pragma once

#include <string>
#include <string_view>

#include "runtime/object.h"
#include "runtime/widgets.h"

// Slides in from above and leaves when it is dismissed. Two more templates use it: the form for reporting a problem and
// the notice that there is no internet connection.
class GenericPopupMessage : public runtime::Component {
 public:
  void Enable(std::string txt, bool comedownmore);
  void Disable();    // once; what its button does
  void SendEmail();  // the form's button: passes the report on, or asks for an address that can be answered

  bool onlyUndoCloses = false;  // who can't go on has to take his turn back
  // Of the template.
  bool isDebugLog = false, isNoInternetPopup = false;
  runtime::Ref<runtime::TextField> Message, Email;
  runtime::Signal<std::string, std::string> send;  // the report and the reporter's address

  void begin() override;

  static GenericPopupMessage* shown();  // the message popup that is open; null without one
  static void removeAll();              // but for a report that is being written or sent

 private:
  runtime::Sequence leave();
  bool _leaves = false;
};

// Whether somebody can be answered there.
bool canBeAnswered(std::string_view address);

// "No moves", over a worker, for three seconds; below it the power that is behind it.
class NoMovesNotification : public runtime::Component {
 public:
  void Init(runtime::Vec3 worldPosition, std::string reason);
  runtime::Ref<runtime::Picture> m_Why;
  void begin() override { object().setLocalScale(0); }
  void frameStep() override;

 private:
  runtime::Sequence popUp();
  runtime::Vec3 _worldPosition;
  bool _init = false;
};

// A short text that pops in, holds and pops out.
class GenericUINotification : public runtime::Component {
 public:
  void Init() { start(Animate()); }
  void begin() override { object().setLocalScale(0); }

 private:
  runtime::Sequence Animate();
};
