/*
 * Declares the feature and its ready-made vibrations, which go through the two Vibrate overloads
 * and so obey Enable. Enable starts as false and is the one value kept in the save.
 */
#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Vibration {

// Shakes the device, when the player wants it to and it can.
class VibrationFeature final : public Feature, public ICoreSaveable {
 public:
  VibrationFeature() : Feature(FeatureDependencyType::Vibration, "Vibration Feature") {}

  bool Enable = false;

  void Vibrate(int64_t milliseconds);
  void Vibrate(std::vector<int64_t> pattern, int32_t repeat = -1);  // waits and vibrates in turn
  void MediumVibrate() { Vibrate(30); }
  void HighVibrate() { Vibrate(35); }
  // The braces select the pattern overload: no wait at first, then three pulses of 40 with pauses
  // of 60 between them.
  void FewVibrates() { Vibrate({0, 40, 60, 40, 60, 40}); }
  void Cancel();

  std::string SaveKey() const override { return "vbr"; }
  engine::Json GenerateSaveData() const override { return engine::Json::Object({{"enbl", Enable}}); }
  void PrepareFromSave(const engine::Json& section) override {
    // Without a stored section Enable keeps its present value.
    if (!section.IsNothing()) Enable = section["enbl"].AsBool();
  }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  bool IsWanted() const;
};

}  // namespace Tovaru::GameCore::Features::Vibration
