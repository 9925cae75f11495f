#pragma once
#include "engine/tween/tween.h"
#include "game/ui/hub/skins/skin_bonuses.h"
#include "game/ui/hub/skins/skin_card.h"

namespace Tovaru::Game {

// A row of cards, one for each skin, and the bonus of the one that is worn. What is touched comes to the
// middle.
class CastleSkinsContainer final : public engine::Component {
 public:
  void Init();
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("cards", self.rootItems);
    field("wornBonus", self.wornBonus);
  }

 private:
  struct Card {
    std::shared_ptr<CastleSkinItemViewModel> model;
    engine::Ref<CastleSkinViewItem> view;
  };

  void MakeCard(const SkinViewItem& skin);
  const Card* FindCard(std::string_view commandId) const;
  void ShowWornBonus() const;
  engine::Task<> ScrollToSelected();
  void ScrollTo(std::string_view commandId);

  engine::Ref<engine::Object> rootItems;  // it scrolls within its parent
  engine::Ref<SkinUpgradeItem> wornBonus;
  std::vector<Card> cards;
  engine::Tween scrolling, bonusDelay;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
