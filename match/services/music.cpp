#include "match/services/music.h"

runtime::Sequence Music::UpdateMusicTheme() { co_return; }
