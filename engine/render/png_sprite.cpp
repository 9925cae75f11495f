/*
 * Turns the bytes of a PNG into a sprite, refusing too large a picture before anything is
 * unpacked.
 */
#include "engine/render/png_sprite.h"

namespace engine {

namespace {

// From its head, as a few bytes may unpack into gigabytes.
bool IsPngWithin(std::string_view bytes, int32_t largestSide) {
  // A signature of 8 bytes and a length of 4 come first, then this name, the width at 16 and the
  // height at 20.
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return false;
  auto numberAt = [bytes](size_t at) {
    int64_t number = 0;
    // Big-endian; the unsigned cast keeps bytes from 128 up from turning negative.
    for (const char byte : bytes.substr(at, 4)) number = number << 8 | uint8_t(byte);
    return number;
  };
  return std::max(numberAt(16), numberAt(20)) <= largestSide;
}

}  // namespace

Asset<Sprite> SpriteFromPng(std::string_view bytes, int32_t largestSide) {
  if (!IsPngWithin(bytes, largestSide)) return nullptr;
  std::shared_ptr<Texture> texture;
  try {
    texture = std::make_shared<Texture>(Pixels::FromPng(bytes));
  } catch (const std::runtime_error&) {
    return nullptr;
  }
  auto sprite = std::make_shared<Sprite>();
  sprite->size = {float(texture->Width()), float(texture->Height())};
  sprite->region = {texture, 0, 0, texture->Width(), texture->Height()};
  return sprite;
}

}  // namespace engine
