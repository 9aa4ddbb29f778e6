// Letters beyond ASCII, as far as the game's languages have them: names in capitals, sorting, searching.
#pragma once

#include <string>
#include <string_view>

std::string UpperCase(std::string_view utf8);  // "più" is "PIÙ"

// What two texts are compared by: capitals without accents, one kind of apostrophe. "Può" is "PUO".
std::string PlainLetters(std::string_view utf8);

// Rich text as one reads it: "<b>Your Move:</b>" is "Your Move:".
std::string WithoutMarks(std::string_view richText);
