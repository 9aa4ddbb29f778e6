// A search for an opponent that goes on in the background: he may be found at any moment, so no other match begins
// meanwhile. "SearchOngoing" says so, and can stop the search; what was chosen on the screen stays.
#pragma once

#include "app/shell/confirm_popups.h"

class SearchNotice : public ConfirmPopup {
 public:
  void StopSearch();
  void Cancel() { cancel(); }
};

bool askToStopSearch(runtime::App&);  // true: none goes on
