// Characters and their UTF-8 text.
#pragma once

#include <string>
#include <string_view>

namespace orvu {

std::u32string fromUtf8(std::string_view text);  // what isn't UTF-8 becomes U+FFFD
void appendUtf8(std::string& text, char32_t character);

}  // namespace orvu
