// Texts as a search and an alphabetical list see them.
#pragma once

#include <string>
#include <string_view>

// Capitals without accents, one kind of apostrophe: "può" is "PUO".
std::string PlainLetters(std::string_view utf8);

// Rich text as one reads it: "<b>Your Move:</b>" is "Your Move:".
std::string WithoutMarks(std::string_view richText);
