// Noise: chance that changes smoothly from place to place, always the same. For what sways, glows and wanders.
#pragma once

namespace runtime {

float noise(float x, float y);  // 0 to 1; 0.5 at whole numbers

}  // namespace runtime
