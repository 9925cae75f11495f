/*
 * Holds the looks of player ranks as config data and finds the one for a given rank. The config's
 * Fields hands over the list of views, each view's Fields names its own values, and the name table
 * pairs rank names with StatusType. Callers then ask Find for a rank and have to be ready for
 * null.
 */
#pragma once
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"

namespace Tovaru::Game::PlayerStatus {

enum class StatusType : int32_t {
  None = 0,
  Wood = 1,
  Bronze = 2,
  Iron = 3,
  Silver = 4,
  Gold = 5,
  Platinum = 6,
  Diamond = 7
};
// The unnamed parameter only selects this overload by its type; its value is never read. A new
// rank needs a pair here as well as an enumerator.
inline engine::NameTable<StatusType> EnumNames(StatusType) {
  return {{"None", StatusType::None},         {"Wood", StatusType::Wood},      {"Bronze", StatusType::Bronze},
          {"Iron", StatusType::Iron},         {"Silver", StatusType::Silver},  {"Gold", StatusType::Gold},
          {"Platinum", StatusType::Platinum}, {"Diamond", StatusType::Diamond}};
}

// How a rank of the player looks on panels.
struct StatusView {
  StatusType status = StatusType::None;
  std::string sprite;
  engine::Color background, upperBackground, upperText, bottomText, wings, bonusBackground;
  float upperTextSize = 0;
  float bottomTextSize = 0;
  LocalizeKey name;

  static void Fields(auto& self, auto& field) {
    field("status", self.status, {.required = true});
    field("sprite", self.sprite, {.required = true});
    field("background", self.background);
    field("upperBackground", self.upperBackground);
    field("upperText", self.upperText);
    field("upperTextSize", self.upperTextSize, {.min = 0});
    field("bottomText", self.bottomText);
    field("bottomTextSize", self.bottomTextSize, {.min = 0});
    field("wings", self.wings);
    field("bonusBackground", self.bonusBackground);
    field("name", self.name, {.required = true});
  }
};

// What the player's tiers look like.
struct PlayerStatusViewConfig : Providers::Configs::BaseConfig {
  // The pointer goes into views, so it must not outlive a change of that vector. With views for
  // Wood and Gold only, Find(Iron) passes both, reaches the end and gives null.
  const StatusView* Find(StatusType status) const {  // the first one, or none
    auto at =
        std::find_if(views.begin(), views.end(), [&](const auto& view) { return view.status == status; });
    return at == views.end() ? nullptr : &*at;
  }

  static void Fields(auto& self, auto& field) { field("views", self.views, {.required = true}); }

  std::vector<StatusView> views;
};

}  // namespace Tovaru::Game::PlayerStatus
