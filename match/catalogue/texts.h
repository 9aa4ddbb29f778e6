// Texts of the gods in the player's language.
#pragma once

#include <string>
#include <string_view>

#include "match/catalogue/settings.h"

struct CharacterSelectRecord;

// Changes the language of all texts, as the player asked for it with a tap. The god list follows by itself.
void ChangeLanguage(const std::string& language);

// "NOVICE AI"
std::string levelName(setting::Controller);

// Shows the power texts and goals of a list in "English" or "Italian"; any other language leaves them as they are.
void UpdateGoddescriptionLanguage(CharacterSelectRecord&, std::string_view language);

// The developers' tools of the main menu, by name: "SetGodDescription", "SetGoddescriptionITA", "SetGodPackENG" and so
// on put one text of every entry back to what ships with the app; "PrintGodDescription" and "PrintGodPack" log them.
void RunGodTextTool(std::string_view tool, CharacterSelectRecord&);
