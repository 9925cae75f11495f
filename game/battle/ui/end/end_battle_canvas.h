/*
 * Declares the end-of-battle screen, its take button and the pair of looks it chooses from. The
 * screen picks the victory or the defeat look, hands the list of earnings to a RewardContainer and
 * swaps between the take button and the ads button. The two looks share one type, so the code that
 * applies them does not depend on the outcome.
 */
#pragma once
#include "framework/router/rout_container.h"
#include "game/battle/ui/end/reward_container.h"
#include "game/ui/kit/pages/wave_record.h"
#include "game/ui/kit/purchases/ads_button.h"

namespace Tovaru::Game {

// Named here without its header, which is enough because this header uses it just by reference;
// the source file needs the full type.
class BattleInfo;

enum class TakeButtonState : int32_t { AdsTake = 0, NotAdsTake = 1, NotInteractable = 2 };
// Pairs the states with their text names. A new state needs an entry here as well, or it has no
// name in the table.
inline engine::NameTable<TakeButtonState> EnumNames(TakeButtonState) {
  using enum TakeButtonState;
  return {{"AdsTake", AdsTake}, {"NotAdsTake", NotAdsTake}, {"NotInteractable", NotInteractable}};
}

// The button that takes what the battle has earned.
class TakeButton final : public engine::Component {
 public:
  const engine::Event<>& OnClick() const { return uiButton->OnClick(); }
  // AdsTake and NotAdsTake both leave the button clickable and differ in what viewParam shows;
  // NotInteractable also blocks the click.
  void SwitchState(TakeButtonState state) const {
    uiButton->SetInteractable(state != TakeButtonState::NotInteractable);
    viewParam.Show(state);
  }

  static void Fields(auto& self, auto& field) {
    field("uiButton", self.uiButton);
    field("viewParam", self.viewParam.states);
  }

 private:
  engine::Ref<UIButton> uiButton;
  StateObjects<TakeButtonState> viewParam;
};

// The look of a victory, or of a defeat.
struct EndBattleParam {
  std::string titleKey;
  SfxKey sound;
  MusicKey music;
  engine::Asset<engine::Sprite> ribbon;
  engine::Color background;
  // Switched on for the matching outcome and off for the other; PostInit reads this switch to
  // choose the sound and music.
  engine::Ref<engine::Object> scene;

  static void Fields(auto& self, auto& field) {
    field("titleKey", self.titleKey, {.required = true});
    field("sound", self.sound, {.required = true});
    field("music", self.music, {.required = true});
    field("ribbon", self.ribbon, {.required = true});
    field("background", self.background, {.required = true});
    field("scene", self.scene);
  }
};

// Tells how a battle has ended, and what it has paid. Its buttons are the only way on: the back key does
// nothing.
class EndBattleCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  engine::Task<> PostInit() override;

  static void Fields(auto& self, auto& field) {
    field("win", self.win, {.required = true});
    field("defeat", self.defeat, {.required = true});
    field("background", self.background);
    field("panel", self.panel);
    field("ribbon", self.ribbon);
    field("result", self.result);
    field("waves", self.waves);
    field("bestWave", self.bestWave);
    field("record", self.record);
    field("rewards", self.rewards);
    field("next", self.next);
    // The name differs from the member because double is a keyword in C++ and cannot name one.
    field("double", self.doubleReward);
    field("tips", self.tips);
  }

 private:
  void ShowResult(const BattleInfo& info, bool isWin) const;
  void OfferDoubledReward(const BattleResultInfo& earned);
  void Leave();

  EndBattleParam win, defeat;
  engine::Ref<engine::Object> panel;
  engine::Ref<engine::ui::Image> background, ribbon;
  engine::Ref<engine::ui::Label> result, waves, bestWave;
  engine::Ref<BattleHubWaveContainer> record;
  engine::Ref<RewardContainer> rewards;
  engine::Ref<TakeButton> next;
  engine::Ref<AdsButton> doubleReward;
  engine::Ref<TipsAnimationContainer> tips;
  // Set by the first click on the way out and cleared again by Init, so the screen can be opened
  // anew.
  bool continueClicked = false;
};

}  // namespace Tovaru::Game
