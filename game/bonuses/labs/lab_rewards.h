#pragma once
#include "game/bonuses/labs/lab_blueprint.h"
#include "game/bonuses/levels/property_tasks.h"

namespace Tovaru::Game::Blueprints {

// A property is better by some percent, for good.
class UnitPropertyUpgradeLabTask final : public LabUpgradeLevelTask, public PropertyPercentReward {
 public:
  bool TryRun(Entity lab) override;
  bool IsLasting() const override { return true; }

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true, .key = ""});
    field("percent", self.percent, {.required = true});
  }
};

// Grants free levels of random properties that are open and below their top, each time it runs. It needs no
// laboratory: UnitPropertyUpgradeRandomLabTask().TryRun({}) grants one.
class UnitPropertyUpgradeRandomLabTask final : public LabUpgradeLevelTask {
 public:
  const std::vector<UnitPropertyKey>& BlackList() const { return blackList; }
  bool TryRun(Entity lab) override;
  bool IsSpent() const override;

  static void Fields(auto& self, auto& field) {
    field("blackList", self.blackList, {.key = ""});
    field("count", self.count);
    field("countLvl", self.countLvl);
    field("idImmutable", self.idImmutable);
  }

 private:
  struct Candidate {
    UnitPropertyKey key;
    int32_t levelsLeft = 0;
  };
  std::vector<Candidate> GetProperties() const;  // also those whose group is closed

  std::vector<UnitPropertyKey> blackList;
  int32_t count = 1;     // picks
  int32_t countLvl = 1;  // levels of each
  std::string idImmutable;
  LazyInject<MetaState> meta;
};

}  // namespace Tovaru::Game::Blueprints
