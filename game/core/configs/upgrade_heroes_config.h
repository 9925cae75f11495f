#pragma once
#include "game/core/configs/common.h"

// What each level of a hero costs and brings: "upgrade_heroes_config".
namespace Tovaru::Game {

enum class TypePropertyUpgrade : int32_t {
  None = 0,
  Duration = 1,
  Percent = 2,
  RangePercent = 3,
  PowerModPercent = 4,  // how much of the hero's own power the skill adds
  SummonCoefficient = 5
};

// What a skill has more at a level than without any: the whole of it, not a step.
struct SkillDataUpgrade {
  std::string idSkill;
  TypePropertyUpgrade typeProperty{};
  int32_t value = 0;
  std::vector<float> coefficientHP, coefficientPower;  // of the units that the skill summons

  static void Fields(auto& self, auto& field) {
    field("id_skill", self.idSkill, {.required = true});
    field("type_property", self.typeProperty, {.required = true});
    field("value", self.value);
    field("coefficientHP", self.coefficientHP);
    field("coefficientPower", self.coefficientPower);
  }
};

struct HeroStats {
  float health = 0;
  float power = 0;

  static void Fields(auto& self, auto& field) {
    field("health", self.health, {.min = 0});
    field("power", self.power, {.min = 0});
  }
};

struct LevelUpgradeData {
  int32_t level = 0;  // from 1
  std::vector<SkillDataUpgrade> skills;
  int32_t countCardUpgrade = 0;  // cards that reaching it takes
  float price = 0;               // gold
  HeroStats stats;               // 0: as at the level below

  static void Fields(auto& self, auto& field) {
    field("lvl", self.level, {.required = true, .min = 1});
    field("skills", self.skills);
    field("count_card", self.countCardUpgrade, {.required = true, .min = 0});
    field("price", self.price, {.required = true, .min = 0});
    field("stats", self.stats);
  }
};

struct SkillBuffProperty {
  std::string idSkill, idProperty;

  static void Fields(auto& self, auto& field) {
    field("id_skill", self.idSkill);
    field("id_property", self.idProperty);
  }
};

struct UpgradeHeroData {
  std::string idHero;                                  // the hero's key
  std::string nameHero;                                // for those who read the file
  std::vector<SkillBuffProperty> skillBuffProperties;  // nobody reads them
  std::vector<LevelUpgradeData> levels;

  // None beyond the highest, which is known by how many there are.
  const LevelUpgradeData* GetLevel(int32_t level) const {
    return level <= int32_t(levels.size()) ? FindBy(levels, &LevelUpgradeData::level, level) : nullptr;
  }
  // Those of the highest level up to this one that has any. None: the hero is as strong as its unit.
  const HeroStats* GetStats(int32_t level) const;

  static void Fields(auto& self, auto& field) {
    field("id_hero", self.idHero, {.required = true});
    field("name_hero", self.nameHero);
    field("skills_buff", self.skillBuffProperties);
    field("levels", self.levels, {.required = true});
  }
};

struct UpgradeHeroesConfig {
  std::vector<UpgradeHeroData> heroes;

  const UpgradeHeroData* GetHero(const std::string& key) const {
    return FindBy(heroes, &UpgradeHeroData::idHero, key);
  }

  static void Fields(auto& self, auto& field) { field("upgrade_heroes", self.heroes, {.required = true}); }
};

}  // namespace Tovaru::Game
