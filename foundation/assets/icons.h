#pragma once
#include "foundation/assets/addressable_sprite.h"

namespace Tovaru::GameCore {

// The picture that stands for a player or a clan, as its place in a list of pictures. Profiles hold it as
// {"t": 0, "id": 5}.
struct Icon {
  int32_t id = 0;  // below 0: the list's default picture

  static constexpr int32_t kPredefined = 0;  // "t"; players have no pictures of their own

  friend bool operator==(const Icon&, const Icon&) = default;
};
constexpr Icon kDefaultIcon{-1};

// What is no icon reads as `otherwise`, one of an unknown type as the first of the list.
Icon ReadIcon(const engine::Json& json, Icon otherwise = {});
Icon ParseIcon(std::string_view text, Icon otherwise = {});

// One picture for large places and one for small ones.
struct SpritePack {
  AddressableSprites::AddressableSprite bigIcon, smallIcon;

  static void Fields(auto& self, auto& field) {
    field("bigIcon", self.bigIcon);
    field("smallIcon", self.smallIcon);
  }
};

// Players' profiles hold places in this list: add at its end, and never reorder it.
struct PredefinedIconsContainer {
  SpritePack defaultIcon;
  std::vector<SpritePack> icons;

  const SpritePack& GetIconByIndexOrDefault(int32_t index) const {
    return index >= 0 && size_t(index) < icons.size() ? icons[size_t(index)] : defaultIcon;
  }

  static void Fields(auto& self, auto& field) {
    field("defaultIcon", self.defaultIcon);
    field("icons", self.icons);
  }
};

}  // namespace Tovaru::GameCore

namespace engine {

template <>
struct Codec<Tovaru::GameCore::Icon> {
  using Icon = Tovaru::GameCore::Icon;
  static std::string Expected() { return "icon"; }
  static void Read(const Json& json, Icon& value, Reading&) { value = Tovaru::GameCore::ReadIcon(json); }
  static Json Write(const Icon& value) { return Json::Object({{"t", Icon::kPredefined}, {"id", value.id}}); }
};

}  // namespace engine
