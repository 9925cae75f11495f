/*
 * Declares the page for a battle's end, whose Init reads the record from BattleState, pays through
 * MetaCurrencyManager and reports to BattleManager.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/router/rout_container.h"
#include "game/meta/story/battle_result_info.h"

namespace Tovaru::Game {

// Names are enough here, since the members below only wrap these types; the code that calls them
// needs their headers.
class BattleManager;
class BattleState;
class MetaCurrencyManager;

// Tells how a battle has ended, and pays the currencies of its record.
class EndBattlePage final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    // Init uses these parts without a check, which is why each is required.
    field("won", self.won, {.required = true});
    field("lost", self.lost, {.required = true});
    field("ribbon", self.ribbon, {.required = true});
    field("wonRibbon", self.wonRibbon, {.required = true});
    field("lostRibbon", self.lostRibbon, {.required = true});
    field("title", self.title, {.required = true});
    field("waves", self.waves, {.required = true});
    field("gold", self.gold, {.required = true});
    field("crystals", self.crystals, {.required = true});
    field("next", self.next, {.required = true});
  }

 private:
  // Const because it changes the money manager and nothing in the page.
  void Pay(const Earnings& earned) const;

  // Init switches one on and the other off.
  engine::Ref<engine::Object> won, lost;
  engine::Ref<engine::ui::Image> ribbon;
  engine::Asset<engine::Sprite> wonRibbon, lostRibbon;
  // The gold label shows CurrencyType::Soft, the crystals label CurrencyType::Hard.
  engine::Ref<engine::ui::Label> title, waves, gold, crystals;
  engine::Ref<engine::ui::Button> next;
  LazyInject<BattleManager> battle;
  LazyInject<BattleState> state;
  LazyInject<MetaCurrencyManager> money;
};

}  // namespace Tovaru::Game
