#pragma once
#include "foundation/base/di.h"
#include "game/api/upgrades.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/meta/heroes/heroes_manager.h"

namespace Tovaru::Game {

// A stat of a hero's unit. Power and health are those of his level.
class HeroesViewStat final : public IViewStat {
 public:
  HeroesViewStat(const IViewStat& stat, std::string heroId) : stat(&stat), heroId(std::move(heroId)) {}

  std::string GetIcon() const override { return stat->GetIcon(); }
  std::string GetLocalizationKey() const override { return stat->GetLocalizationKey(); }
  std::string GetValue() const override;

 private:
  const IViewStat* stat;
  std::string heroId;
};

struct HeroSkillEntry {
  Components::Description description;
  std::vector<std::string> values;  // for the places in its text

  std::string Text() const;
};

// What one entry of a level's record fills in.
std::vector<std::string> SkillValueTexts(const SkillDataUpgrade& upgrade);

// One hero, as his screen shows him; every answer is read anew. Without a unit of that key he is a closed
// hero of whom nothing is known.
class HeroesAlertViewModel {
 public:
  explicit HeroesAlertViewModel(std::string heroId);

  const std::string& Id() const { return id; }
  const Blueprints::UnitBlueprintData* CurrentUnit() const { return unit; }  // or none

  std::string GetName() const;
  Components::Description GetDescription() const;
  Components::Rarity GetRarity() const { return unit ? unit->rarity : Components::Rarity::Common; }
  std::string GetRigId() const;

  bool IsOpenHero() const { return unit && heroes->CheckOpenHero(id); }
  bool IsTemporaryHero() const { return unit && heroes->IsTemporaryHero(id); }
  bool IsSelectHero() const { return unit && heroes->HeroIsSelect(id); }
  bool IsFreeSlot() const;

  int32_t GetCurrentLevel() const { return IsOpenHero() ? heroes->State().GetLvlHero(id) : 1; }
  int32_t GetCurrentHeroCards() const { return IsOpenHero() ? heroes->State().GetCountCardHero(id) : 0; }
  int32_t GetUpgradeHeroCards() const;  // that the next level takes; 0 while he is closed
  bool IsMaxLvl() const { return IsOpenHero() && !heroes->GetNextLvlUpgrade(id); }

  // A lent hero counts as closed here: what is spent on him would leave with him.
  PurchaseCheck CheckUpgrade() const;
  double GetPrice() const;  // in gold; 0 until he has the cards

  const std::vector<HeroesViewStat>& GetViewStats() const { return viewStat; }
  std::vector<HeroSkillEntry> GetSkillsDescription() const;

 private:
  std::vector<std::string> ValuesOf(const Blueprints::SkillBlueprintData& skill) const;

  LazyInject<HeroesManager> heroes;
  std::string id;
  const Blueprints::UnitBlueprintData* unit;
  std::vector<HeroesViewStat> viewStat;
};

}  // namespace Tovaru::Game
