#pragma once
#include "engine/ui/scroll_view.h"
#include "game/ui/progression/heroes/hero_item.h"

namespace Tovaru::Game {

// A card for every hero of the game: the player's own by rarity, and below them those he has yet to find.
class HeroesContainer final : public engine::Component, public ITutorialTarget {
 public:
  void Init();  // at every opening; the cards are made at the first
  void UnselectHeroItem();
  void Disable();

  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;  // on the card of the first open hero

  static void Fields(auto& self, auto& field) {
    field("card", self.heroItemTemplate);
    field("available", self.availableParent);
    field("unavailable", self.unavailableParent);
    field("unavailableTitle", self.unavailableTitle, {.optional = true});
    field("list", self.scroll);
  }

 private:
  void CreateHeroItems();
  void ResetHeroItems();
  void FitSheet() const;
  void UpdateHeroItems();
  void SelectHero(HeroItem& card);

  engine::Ref<HeroItem> heroItemTemplate;
  engine::Ref<engine::Object> availableParent, unavailableParent, unavailableTitle;
  engine::Ref<engine::ui::ScrollView> scroll;

  LazyInject<HeroesManager> heroes;
  std::vector<engine::Ref<HeroItem>> heroItems;  // in the order of the configuration
  engine::Bag clicks, disp;
};

}  // namespace Tovaru::Game
