#pragma once
#include "engine/render/sprite.h"

namespace Tovaru::AddressableSprites {

// Names a picture without holding it, so that configurations can have thousands. Whoever shows it loads it,
// and keeps the asset for as long as it is shown:
//
//   icon = co_await badge.icon.LoadAsync();
//
// In content files it is an address, "icons/coin", or {"atlas": "core", "name": "toast_positive"}.
class AddressableSprite {
 public:
  AddressableSprite() = default;  // names nothing
  AddressableSprite(std::string address) : name(std::move(address)) {}
  AddressableSprite(const char* address) : name(address) {}
  AddressableSprite(std::string atlas, std::string name) : atlas(std::move(atlas)), name(std::move(name)) {}
  // One that is in memory already.
  AddressableSprite(engine::Asset<engine::Sprite> sprite) : sprite(std::move(sprite)) {}

  std::string Address() const { return atlas.empty() ? name : atlas + "/" + name; }
  bool Exists() const;
  // None for what does not exist; a load that fails throws.
  engine::Task<engine::Asset<engine::Sprite>> LoadAsync() const;

  friend bool operator==(const AddressableSprite&, const AddressableSprite&) = default;

 private:
  friend struct engine::Codec<AddressableSprite>;
  std::string atlas, name;
  engine::Asset<engine::Sprite> sprite;
};

}  // namespace Tovaru::AddressableSprites

namespace engine {

template <>
struct Codec<Tovaru::AddressableSprites::AddressableSprite> {
  using Value = Tovaru::AddressableSprites::AddressableSprite;
  static std::string Expected() { return "picture"; }
  static void Read(const Json& json, Value& value, Reading& reading);
  static Json Write(const Value& value);
};

}  // namespace engine
