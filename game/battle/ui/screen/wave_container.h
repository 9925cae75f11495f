/*
 * Declares the panel that shows the waves of a battle, built of three components. WaveContainer
 * owns the markers and refers to one progress bar and to labels for the stats. Each component
 * binds its scene references through Fields, while the run-time state stays out of it and begins
 * from its initializers. WaveContainer also keeps what it showed last, next to the filters and the
 * battle state it draws on.
 */
#pragma once
#include "engine/ui/slider.h"
#include "game/battle/flow/armies/spawn_cycle.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/ui/screen/wave_rules.h"

namespace Tovaru::Game {

// Declarations are enough here: BattleInfo appears only by reference and BattleState only as the
// argument of LazyInject.
class BattleInfo;
class BattleState;

enum class WaveType : int32_t { None = 0, Boss = 1 };
// The parameter has no name because its value is never read; its type alone picks this overload
// for WaveType.
inline engine::NameTable<WaveType> EnumNames(WaveType) {
  return {{"None", WaveType::None}, {"Boss", WaveType::Boss}};
}

// One marker of the strip.
class WaveItem final : public engine::Component {
 public:
  enum class State : int32_t { Current = 0, Next = 1, Complete = 2, Invisible = 3 };

  void SwitchState(State state);
  void SetWaveType(WaveType type) const { types.Show(type); }
  void SetNumber(int32_t number) const;
  void SetLinked(bool hasNext) const { SetShown(link, hasNext); }
  void SetReward(WaveRewardKind kind);

  // The field "types" goes straight to the list inside StateObjects. The reward is not bound, so
  // code has to fill it.
  static void Fields(auto& self, auto& field) {
    field("currentState", self.currentState);
    field("nextState", self.nextState);
    field("completeState", self.completeState);
    field("levelTexts", self.levelTexts);
    field("rootRewards", self.rootRewards);
    field("link", self.link);
    field("linkComplete", self.linkComplete);
    field("linkNext", self.linkNext);
    field("types", self.types.states);
  }

 private:
  engine::Ref<engine::Object> currentState, nextState, completeState, rootRewards;
  std::vector<engine::Ref<engine::ui::Label>> levelTexts;
  engine::Ref<engine::ui::Image> link;  // to the next marker
  Color linkComplete, linkNext;
  StateObjects<WaveType, UnlistedState::ChangesNothing> types;
  engine::Ref<IRewardItem> reward;
};

struct WaveProgressParam {
  WaveType type = WaveType::None;
  engine::Asset<engine::Sprite> fill, icon;

  // An entry must name its type and its fill, whereas the icon may be left out.
  static void Fields(auto& self, auto& field) {
    field("type", self.type, {.required = true});
    field("fill", self.fill, {.required = true});
    field("icon", self.icon);
  }
};

// How far the wave is.
class WaveProgressBarContainer final : public engine::Component {
 public:
  void SetWaveType(WaveType type) const;
  // The share is passed on as it is, neither clamped nor scaled, so the slider's own range decides
  // what counts as full.
  void SetProgress(float share) const { slider->SetValue(share); }

  static void Fields(auto& self, auto& field) {
    field("fill", self.fill);
    field("slider", self.slider);
    field("icon", self.icon);
    field("waveProgressParams", self.waveProgressParams);
  }

 private:
  engine::Ref<engine::ui::Image> fill, icon;
  engine::Ref<engine::ui::Slider> slider;
  std::vector<WaveProgressParam> waveProgressParams;
};

// The strip of waves with what they pay, how far the present one is, and how strong its enemies are.
class WaveContainer final : public engine::Component {
 public:
  void Init();
  void Disable();
  void OnFixedStep() override;

  static void Fields(auto& self, auto& field) {
    field("progressBar", self.progressBar);
    field("waveStateHp", self.waveStateHp);
    field("waveStateDamage", self.waveStateDamage);
    field("locationBonus", self.locationBonus);
    field("waveImageHp", self.waveImageHp);
    field("waveImageDamage", self.waveImageDamage);
    field("waveItemTemplate", self.waveItemTemplate);
    field("waveItemRoot", self.waveItemRoot);
  }

 private:
  void SetWaveType(WaveType type);
  void ShowProgress(const BattleInfo& info);
  void ShowStat(engine::ui::Label& label, const WaveData& wave, const UnitPropertyKey& key) const;
  void ShowMarkers(const BattleInfo& info);

  engine::Ref<WaveProgressBarContainer> progressBar;
  engine::Ref<engine::ui::Label> waveStateHp, waveStateDamage, locationBonus;
  engine::Ref<engine::ui::Image> waveImageHp, waveImageDamage;
  engine::Ref<WaveItem> waveItemTemplate;
  engine::Ref<engine::Object> waveItemRoot;

  std::vector<engine::Ref<WaveItem>> markers;
  // Markers are numbered from 1. FirstWaveMarker takes its own earlier answer as input, so the
  // first number has to be kept between calls. No count of waves can equal -1.
  int32_t firstMarker = 1, shownBeaten = -1;
  // An empty value differs from wave 0 and from WaveType::None, so "nothing shown yet" can be told
  // apart from both.
  std::optional<int32_t> shownWave;
  std::optional<WaveType> shownType;
  // Being optional, the filters can be made and dropped while the component itself lives on.
  std::optional<Filter<Components::FlowSpawnCycle, Components::CooldownTrigger>> cycles;  // during a battle
  std::optional<Filter<Components::CurrentInCompleteWave>> beaten;
  LazyInject<BattleState> state;
};

}  // namespace Tovaru::Game
