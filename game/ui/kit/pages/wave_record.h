/*
 * Describes a bar of waves in two layers: an item that switches looks and texts by state, and a
 * container that owns the slider and passes state and text on to its item. Progress reaches the
 * container through `InjectActivation` and can be read back afterwards.
 */
#pragma once
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

enum class WaveRecordState : int32_t { Complete = 0, Record = 1, NotComplete = 2, NewRecord = 3, Info = 4 };
// Written by hand beside the enum, so a new state needs its pair here as well.
inline engine::NameTable<WaveRecordState> EnumNames(WaveRecordState) {
  using enum WaveRecordState;
  return {{"Complete", Complete},
          {"Record", Record},
          {"NotComplete", NotComplete},
          {"NewRecord", NewRecord},
          {"Info", Info}};
}

// What a bar of waves says about itself.
class BattleHubWaveItem final : public engine::Component {
 public:
  using State = WaveRecordState;

  void SwitchState(State state) const { looks.Show(state); }
  void SetRecordText(const std::string& text) const;

  static void Fields(auto& self, auto& field) {
    field("looks", self.looks.states);
    field("recordValue", self.recordValue);
  }

 private:
  StateObjects<State> looks;
  std::vector<engine::Ref<engine::ui::Label>> recordValue;
};

// How many of a location's waves the player has reached.
class BattleHubWaveContainer final : public engine::Component {
 public:
  void InjectActivation(int32_t recordIndex, int32_t waveCount);
  void SwitchState(BattleHubWaveItem::State state) const { item->SwitchState(state); }
  void SetRecordText(const std::string& text) const { item->SetRecordText(text); }
  float Progress() const { return progress; }

  static void Fields(auto& self, auto& field) {
    field("item", self.item);
    field("slider", self.slider);
    // The range keeps the slider's lower limit, (1 - s) / 2, from passing its upper one, (1 + s) /
    // 2, as `std::clamp` requires.
    field("sliderValues", self.sliderValues, {.min = 0, .max = 1});
  }

 private:
  engine::Ref<BattleHubWaveItem> item;
  engine::Ref<engine::ui::Slider> slider;
  float sliderValues = 1;  // the middle part of the bar, within which the record stays
  // The plain share of record to waves, without the slider's limits; 0 when there are no waves.
  float progress = 0;
};

}  // namespace Tovaru::Game
