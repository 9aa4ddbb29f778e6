// The MD5 digest of a text, as 32 lower-case hexadecimal digits. For the check values of stored settings only: it keeps
// no secret safe.
#pragma once

#include <string>
#include <string_view>

std::string Md5(std::string_view text);
