#pragma once
#include "game/api/battle.h"
#include "game/core/saved_state.h"
#include "game/meta/tutorial/tutorial_config.h"

namespace Tovaru::Game {

// Steps are not saved: an episode that was interrupted begins again.
struct TutorialStepInfo {
  const TutorialStepData& data;
  size_t index = 0;
  int64_t startTime = 0, completeTime = 0;  // game seconds
  bool isStarted = false, isComplete = false;

  void Start(int64_t now);
};

struct TutorialEpisode {
  const TutorialEpisodeData& data;
  size_t index = 0;
  TutorialEpisodeInfo& info;  // as battles read it
  std::vector<TutorialStepInfo> steps;
  TutorialStepInfo* currentStep = nullptr;
  bool isStarted = false;

  bool IsComplete() const { return info.isComplete; }
  void Complete() { info.isComplete = true; }
  TutorialStepInfo* StepAt(size_t at) { return at < steps.size() ? &steps[at] : nullptr; }
};

// How far the player has come in the tutorial. The TutorialController moves it on.
class TutorialState final : public BaseState {
 public:
  TutorialState(const TutorialConfig& config, GameCore::Features::Save::ISaveProvider& saves)
      : config(config), saves(saves) {}
  std::string Key() const override { return "tutorial_state"; }

  std::span<TutorialEpisode> Episodes() { return episodes; }  // all that are configured, once it is read
  std::span<const TutorialEpisodeInfo> EpisodeInfos() const { return infos; }
  TutorialEpisode* CurrentEpisode() const { return currentEpisode; }
  bool IsStarted() const { return isStarted; }
  bool IsComplete() const { return isComplete; }
  void Start() { isStarted = true; }
  bool TellOnce(const std::string& hint);  // false: the player has been told before

  // These save at once.
  void SetCurrentEpisode(TutorialEpisode& episode);
  void Complete() { SetComplete(true); }
  void SetComplete(bool value);

 protected:
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  void MakeEpisodes();

  const TutorialConfig& config;
  GameCore::Features::Save::ISaveProvider& saves;
  std::vector<TutorialEpisodeInfo> infos;
  std::vector<TutorialEpisode> episodes;
  TutorialEpisode* currentEpisode = nullptr;
  bool isStarted = false, isComplete = false;
  std::vector<std::string> toldHints;
};

}  // namespace Tovaru::Game
