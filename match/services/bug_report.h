// BugReport: what a player writes about a fault goes to the game's makers by mail, with a picture of the board and a
// copy of the match's log.
//
// Its sequences run on real time and as services of the match: neither a pause nor an undo holds a report back.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/object.h"

class GenericPopupMessage;
namespace runtime {
struct Mail;
}

class BugReport : public Room {
 public:
  using Room::Room;

  void SendEmail();  // what the button does: the form comes down, or a notice that there is no network
  void CaptureScreenAndOpenPopup();
  void sendAutoMail(std::string textBody, std::string title, std::string additionalemail);
  void forget();  // another match begins. A report on its way still comes back if sending fails
  std::string FileName(int width, int height) const;  // of the picture

 private:
  runtime::Sequence open();
  runtime::Sequence report(std::string textBody, std::string title, std::string additionalemail);
  void fillIn(GenericPopupMessage&) const;
  void closed(const GenericPopupMessage&);
  std::string attach(runtime::Mail&);  // the picture and the log; what went wrong, or empty
  void allowAnother(bool) const;       // the button

  runtime::Ref<runtime::Object> BugPopUp;  // until it is closed
  std::string begun_;                      // what stood in it then
  bool underWay_ = false;
  int copies_ = 0;  // of the log `copied_`
  std::string copied_;
};
