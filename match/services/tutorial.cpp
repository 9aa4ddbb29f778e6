#include "match/services/tutorial.h"

#include "match/catalogue/player_prefs.h"

bool Tutorial::running() { return PlayerPrefs::GetString("TutorialMode") == "true"; }

// The guided first match comes later: its script and its hints.
void Tutorial::fillScript() {}
runtime::Sequence Tutorial::ManageTutorialMode() { co_return; }
