#pragma once
#include "engine/ui/label.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/flow/screen_containers.h"
#include "game/ui/kit/basics/rarity_frame.h"

namespace Tovaru::Game {

// The portrait of a unit that will be back, with the time until then. It takes no input.
class CountdownItem final : public engine::Component, public ISpawnHeroItem {
 public:
  void Init(const std::string& time, const std::string& unitId) override;
  void UpdateTimer(const std::string& time) override { timerText->SetText(time); }
  void Hide() override { GetObject().SetActive(false); }
  // Shown while that place waits for its next unit.
  void Follow(const Components::SummonedUnits::Slot& slot, float secondsLeft);

  static void Fields(auto& self, auto& field) {
    field("timerText", self.timerText);
    field("heroIcon", self.heroIcon);
    field("borderIcon", self.frame.border);
    field("bgIcon", self.frame.background);
  }

 private:
  void ShowUnit(const std::string& unitId) const;

  engine::Ref<engine::ui::Label> timerText;
  engine::Ref<engine::ui::Image> heroIcon;
  RarityFrame frame;
  std::optional<Entity> unit;  // whose portrait it has
};

// The fallen heroes.
class SpawnHeroContainer final : public engine::Component, public ISpawnHeroContainer {
 public:
  void Init();
  engine::Ref<ISpawnHeroItem> GetFreeItemSpawn() override;

  static void Fields(auto& self, auto& field) { field("items", self.items, {.required = true}); }

 private:
  std::vector<engine::Ref<CountdownItem>> items;
  engine::Subscription offer;
};

// The summoned units that are replaced when they fall.
class SummonUnitsContainer final : public engine::Component {
 public:
  void Init();
  void OnFrame() override;

  static void Fields(auto& self, auto& field) { field("template", self.pattern); }

 private:
  engine::Ref<CountdownItem> pattern;
  std::vector<engine::Ref<CountdownItem>> summonUnitItems;
  std::optional<Filter<Components::SummonedUnits>> skills;
};

}  // namespace Tovaru::Game
