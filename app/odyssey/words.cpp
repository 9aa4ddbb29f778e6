#include "app/odyssey/words.h"

#include "match/catalogue/gods_list.h"
#include "runtime/words.h"

std::string nameOfGod(God god) { return runtime::upper(entryOf(god).shownName()); }
std::string nameOfOwner(God god) { return runtime::upper(entryOf(god).whose()); }
std::string nameInSentence(God god) { return runtime::upper(entryOf(god).inSentence()); }
