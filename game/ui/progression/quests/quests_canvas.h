#pragma once
#include "engine/tween/tween.h"
#include "framework/router/rout_container.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/progression/quests/quests_tabs.h"

namespace Tovaru::Game::Quests {

// The quests slide in from the right, and can be pushed out again. The hub stands still behind them.
class QuestsCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void GoBack() override;  // once the panel has slid out
  void OnHide() override;

  // In units to the right of where the panel rests.
  void OnDrag(float delta);
  void OnEndDrag(float delta);

  static void Fields(auto& self, auto& field) {
    field("close", self.closeButton);
    field("back", self.backButton);
    field("toTop", self.scrollButton);
    field("topBar", self.topContainer);
    field("tabs", self.questsTabsContainer);
    field("panel", self.container);
    field("fader", self.fader);
  }

 private:
  void Listen();
  float Width() const { return container->Rect().Size().x; }
  void PlacePanel(float x);
  engine::Tween& SlideTo(float x, engine::Ease ease);

  engine::Ref<UIButton> closeButton, backButton, scrollButton;
  engine::Ref<BattleHubTopContainer> topContainer;
  engine::Ref<QuestsTabsContainer> questsTabsContainer;
  engine::Ref<engine::Object> container;  // its width is the way that it slides
  engine::Ref<engine::ui::Group> fader;   // so that it is gone at the end of that way, also in a wide window

  Managers::Router::RoutRef pageBehind;  // stays alive, but makes way for the world
  engine::Tween slide;
  bool isClosing = false;
  engine::Bag dispLocal;  // until it is hidden
};

// On the panel, which follows the finger at half its speed.
class QuestControls final : public engine::Component, public engine::ui::IDrag {
 public:
  void OnBeginDrag(const engine::ui::PointerEvent&) override {}
  void OnDrag(const engine::ui::PointerEvent& event) override { Screen().OnDrag(DeltaOf(event)); }
  void OnEndDrag(const engine::ui::PointerEvent& event) override { Screen().OnEndDrag(DeltaOf(event)); }

 private:
  QuestsCanvas& Screen() const { return *GetObject().FindAbove<QuestsCanvas>(); }
  float DeltaOf(const engine::ui::PointerEvent& event) const;
};

}  // namespace Tovaru::Game::Quests
