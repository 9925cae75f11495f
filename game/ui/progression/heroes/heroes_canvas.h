/*
 * Declares the army page and the alert that explains it. The page itself holds little state: it
 * joins the hero list and the slot row, which talk to the managers rather than to each other, and
 * passes opening, closing, clicks and tutorial requests on to them.
 */
#pragma once
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/widgets/camera_position.h"
#include "game/ui/progression/heroes/hero_slots.h"
#include "game/ui/progression/heroes/heroes_list.h"

namespace Tovaru::Game {

// The page on which the player picks his army.
class HeroesCanvas final : public PageCanvas, public engine::ui::IPointerClick, public ITutorialTarget {
 public:
  engine::Task<> Init() override;
  void OnHide() override;
  // A click that reaches the page itself folds the selected card.
  void OnPointerClick(const engine::ui::PointerEvent&) override { heroesContainer->UnselectHeroItem(); }
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    // This Fields hides the one of the base, so the base's fields have to be visited by hand.
    PageCanvas::Fields(self, field);
    field("settingsButton", self.settingsButton);
    field("infoButton", self.infoButton);
    field("topBar", self.currencyContainer);
    field("sheet", self.heroesContainer);
    field("slots", self.slotContainer);
    field("castle", self.castlePosition);
  }

 private:
  void ShowArmy();
  void OpenInfo();

  engine::Ref<UIButton> settingsButton, infoButton;
  engine::Ref<BattleHubTopContainer> currencyContainer;
  engine::Ref<HeroesContainer> heroesContainer;
  engine::Ref<SlotContainer> slotContainer;
  engine::Ref<CameraPositionContainer> castlePosition;

  // Set in Init and ended in OnHide, apart from the other subscriptions of the page.
  engine::Subscription languages;
};

// How heroes, cards and slots work.
class HeroesInfoAlertCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  static void Fields(auto& self, auto& field) {
    field("close", self.closeButton);
    field("shade", self.backgroundCloseButton);
  }

 private:
  engine::Ref<UIButton> closeButton, backgroundCloseButton;
};

}  // namespace Tovaru::Game
