// Colours that many portraits share.
#pragma once

#include "scenes/portraits/brush.h"

namespace scenes {

constexpr runtime::Color hex(std::uint32_t rgb) { return runtime::Color::hex(rgb); }

namespace tone {
inline constexpr Tone kGold{hex(0xEFC560), hex(0xAC7A2E)}, kSilver{hex(0xE6ECF0), hex(0x9AA8B6)},
    kBronze{hex(0xD09A50), hex(0x8C5A2C)}, kMarble{hex(0xF6F1E5), hex(0xC4BAB0)}, kWood{hex(0xA8703E), hex(0x704626)},
    kLeather{hex(0x9C6238), hex(0x6A3E26)}, kLeaf{hex(0x86A84E), hex(0x54763A)}, kHorn{hex(0xEADCC0), hex(0xA88C68)},
    kWheat{hex(0xF0C860), hex(0xB4842E)};
}

}  // namespace scenes
