#pragma once
#include "engine/render/sprite.h"

namespace engine {

// A sprite of a picture that came from outside. It has a texture of its own, one pixel to a unit, so a change
// of the device's scale leaves it as it is. None for what is no PNG, or has a side above `largestSide`.
Asset<Sprite> SpriteFromPng(std::string_view bytes, int32_t largestSide);

}  // namespace engine
