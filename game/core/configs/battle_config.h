#pragma once
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"

namespace Tovaru::Game {

// One kind of the numbers that rise from those who are hurt or healed.
struct DamageInfoPreset {
  DamageInfoKey id;
  std::string asset;  // a template
  bool enabled = true;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("asset", self.asset, {.required = true});
    field("enabled", self.enabled);
  }
};

// What all battles share: their templates, speeds and slow motion.
struct BattleConfig : Providers::Configs::BaseConfig {
  // Of the default speed for an index that is not in the list; 1 when that is not either.
  float SpeedAt(int32_t index) const {
    for (int32_t at : {index, defaultBattleSpeedIndex}) {
      if (at >= 0 && size_t(at) < battleSpeeds.size()) return battleSpeeds[size_t(at)];
    }
    return 1;
  }

  static void Fields(auto& self, auto& field) {
    field("unitAsset", self.unitAsset, {.required = true});
    field("clickTargetAsset", self.clickTargetAsset);
    field("projectileAsset", self.projectileAsset);
    field("damageInfoPresets", self.damageInfoPresets);
    field("defaultBattleSpeedIndex", self.defaultBattleSpeedIndex, {.min = 0});
    field("battleSpeeds", self.battleSpeeds);
    field("slowMoBattleSpeed", self.slowMoBattleSpeed);
    field("slowMoDuration", self.slowMoDuration);
    field("enableUnitFocus", self.enableUnitFocus);
    field("unitFocusSlowdown", self.unitFocusSlowdown);
  }

  std::string unitAsset, clickTargetAsset, projectileAsset;  // templates, for all that name none of their own
  std::vector<DamageInfoPreset> damageInfoPresets;
  int32_t defaultBattleSpeedIndex = 0;
  std::vector<float> battleSpeeds;  // time scales

  // A file may carry these; nothing follows from them.
  float slowMoBattleSpeed = 0, unitFocusSlowdown = 0;
  int32_t slowMoDuration = 0;
  bool enableUnitFocus = false;
};

// How many instances are made before a battle.
struct PrepoolConfig : Providers::Configs::BaseConfig {
  static constexpr int32_t kMost = 1000;  // more would take longer to make than anybody waits
  int32_t projectilesCount = 0;
  int32_t vfxCount = 0;  // of each effect

  static void Fields(auto& self, auto& field) {
    field("projectilesCount", self.projectilesCount, {.min = 0, .max = kMost});
    field("vfxCount", self.vfxCount, {.min = 0, .max = kMost});
  }
};

}  // namespace Tovaru::Game
