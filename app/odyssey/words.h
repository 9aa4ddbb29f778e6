// Names of gods as the campaign's screens write them.
#pragma once

#include <string>

#include "match/catalogue/gods.h"

std::string nameOfGod(God);       // in the player's language, in capitals
std::string nameInSentence(God);  // and with the article that a sentence wants: "THE HARPIES"
std::string nameOfOwner(God);     // as Italian says whose something is: "DELLE ARPIE"
