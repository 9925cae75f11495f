#pragma once
#include "foundation/base/configs_provider.h"
#include "foundation/base/entity.h"
#include "foundation/base/keys.h"
#include "game/api/tutorial_triggers.h"

// The lessons of a new player: content/config/meta/tutorial.json.
namespace Tovaru::Game {

struct TutorialStepData : Tovaru::Entity {
  TutorialTriggerKey trigger = TutorialTriggerKey::None;  // starts it
  double count = 0;                                       // LocationOpen: the location that must be passed
  TutorialTriggerKey event = TutorialTriggerKey::None;    // what it does, or points at
  RoutKey routKey;                                        // its screen
  std::string asset;                                      // the template of its overlay, if it has one
  int64_t delayTime = 0;                                  // Timer: seconds
  bool entryPoint = false;      // here the episode begins when it follows the one before
  bool markAsComplete = false;  // after this step, a new start of the game does not repeat the episode

  static void Fields(auto& self, auto& field) {
    Tovaru::Entity::Fields(self, field);
    field("trigger", self.trigger, {.required = true});
    field("count", self.count);
    field("event", self.event);
    field("routKey", self.routKey);
    field("asset", self.asset);
    field("delayTime", self.delayTime, {.min = 0});
    field("entryPoint", self.entryPoint);
    field("markAsComplete", self.markAsComplete);
  }
};

// Where an episode takes the player when it begins.
enum class TutorialEpisodeType : int32_t { Hub = 0, Battle = 1 };
engine::NameTable<TutorialEpisodeType> EnumNames(TutorialEpisodeType);

struct TutorialEpisodeData : Tovaru::Entity {
  TutorialEpisodeType type = TutorialEpisodeType::Hub;
  std::vector<TutorialStepData> stepDatas;

  static void Fields(auto& self, auto& field) {
    Tovaru::Entity::Fields(self, field);
    field("type", self.type);
    field("stepDatas", self.stepDatas, {.required = true});
  }
};

// The lessons of a new player.
struct TutorialConfig : Providers::Configs::BaseConfig {
  std::vector<TutorialEpisodeData> episodes;

  // What does not fit together, as sentences that name the thing.
  using Exists = std::function<bool(const std::string&)>;
  std::vector<std::string> FindFaults(const Exists& isRout, const Exists& isOverlay) const;

  static void Fields(auto& self, auto& field) { field("episodes", self.episodes); }
};

void DeclareTutorialConfig();

}  // namespace Tovaru::Game
