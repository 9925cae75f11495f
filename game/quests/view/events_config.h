#pragma once
#include "engine/core/task.h"
#include "foundation/base/configs_provider.h"
#include "foundation/base/entity.h"
#include "game/api/reward_item.h"

namespace Tovaru::Game::Quests {

// The cells in which quests show their rewards. They are pooled for the whole run.
struct RewardsConfig {
  enum class RewardType : int32_t { Currency = 0 };
  struct RewardViewConfig {
    std::string go;  // the address of a template whose root is an IRewardItem
    RewardType rewardType{};

    static void Fields(auto& self, auto& field) {
      field("go", self.go, {.required = true});
      field("rewardType", self.rewardType);
    }
  };
  std::vector<RewardViewConfig> rewardViewConfigs;

  // All who ask meanwhile share one load. A template that fails is logged, and tried again the next time.
  engine::Task<> Preload() const;
  // None before its template is there, which it then asks for.
  IRewardItem* GetInstance(RewardType type) const;
  static bool Release(IRewardItem& item);  // false for one that is not handed out

  std::vector<std::string> FindFaults() const;

  static void Fields(auto& self, auto& field) { field("rewardViewConfigs", self.rewardViewConfigs); }
};

inline engine::NameTable<RewardsConfig::RewardType> EnumNames(RewardsConfig::RewardType) {
  return {{"Currency", RewardsConfig::RewardType::Currency}};
}

// An event and its arguments, described for those who design quests.
struct EventData : Tovaru::Entity {
  std::vector<Tovaru::Entity> argsDatas;

  static void Fields(auto& self, auto& field) {
    Tovaru::Entity::Fields(self, field);
    field("argsDatas", self.argsDatas);
  }
};

// What quests hear of, and how their rewards look: content/config/quests/events.json.
struct EventsConfig : Providers::Configs::BaseConfig {
  RewardsConfig rewardsConfig;
  std::vector<EventData> eventDatas;

  static void Fields(auto& self, auto& field) {
    field("rewardsConfig", self.rewardsConfig, {.required = true});
    field("eventDatas", self.eventDatas);
  }
};

}  // namespace Tovaru::Game::Quests
