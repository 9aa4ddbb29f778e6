// UTF-8: texts character by character, also damaged ones.
#pragma once

#include <string>
#include <string_view>

namespace runtime {

// The character at `at`, which moves behind it. What is no UTF-8 reads as U+FFFD, one for each byte that leads nowhere.
char32_t nextCharacter(std::string_view text, std::size_t& at);
void appendCharacter(std::string& text, char32_t);

std::size_t bytesOfCharacters(std::string_view text, std::size_t count);  // how many bytes the first ones take
std::string_view firstCharacters(std::string_view text, std::size_t count);
std::size_t characterBefore(std::string_view text, std::size_t at);  // where it begins; 0 at the start
std::size_t countCharacters(std::string_view text);
std::size_t utf16Length(std::string_view text);  // as systems count that keep texts in units of 16 bits

}  // namespace runtime
