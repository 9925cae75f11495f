#pragma once
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {

struct TestProperty final : IUpgradeProperty {
  explicit TestProperty(float value, int32_t level = 1, int32_t maxLevel = 10)
      : value(value), level(level), maxLevel(maxLevel) {}
  std::optional<float> CurrentValue() const override { return value; }
  int32_t Level() const override { return level; }
  int32_t MaxLevel() const override { return maxLevel; }
  float AbsBuffSum() const override { return absolute; }
  float PercentBuffSum() const override { return percent; }
  void SetBuff(float buff, const std::string&) override { percent += buff; }
  void RemoveBuff(float buff) override { percent -= buff; }

  std::optional<float> value;
  int32_t level, maxLevel;
  float absolute = 0;
  float percent = 0;
};

struct TestProperties final : IPropertiesInfo {
  std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const override {
    const auto at = all.find(key);
    return at == all.end() ? nullptr : at->second;
  }
  std::map<UnitPropertyKey, std::shared_ptr<TestProperty>> all;
};

// What a battle asks about its player, as a test sets it.
//
//   TestPlayer player;                                    // in the fixture, after the battle's context
//   player.StartBattle().openMetaProperties = {"luck"};
struct TestPlayer final : IGameState, IBattleManager, IMetaUpgradeManager {
  TestPlayer() {
    DI::Add<IGameState>(this);
    DI::Add<IBattleManager>(this);
    DI::Add<IMetaUpgradeManager>(this);
  }
  BattleProgress& StartBattle() {
    isBattle = true;
    battleProperties = std::make_shared<TestProperties>();
    return battle.emplace();
  }
  void EndBattle() {
    isBattle = false;
    battleProperties = nullptr;
    battle.reset();
  }

  bool IsBattle() const override { return isBattle; }
  bool IsDemo() const override { return isDemo; }
  bool HasBattle() const override { return battle.has_value(); }
  const BattleProgress* GetBattleInfo() const override { return battle ? &*battle : nullptr; }
  std::shared_ptr<IPropertiesInfo> BattleProperties() const override { return battleProperties; }
  std::shared_ptr<IPropertiesInfo> MetaProperties() const override { return properties; }
  std::span<const TutorialEpisodeInfo> TutorialEpisodes() const override { return episodes; }
  int32_t LastPassedLocation() const override { return lastPassedLocation; }
  bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey& key) const override {
    return std::find(open.begin(), open.end(), key) != open.end();
  }

  bool isBattle = false;
  bool isDemo = false;
  std::optional<BattleProgress> battle;
  std::shared_ptr<TestProperties> battleProperties;
  std::shared_ptr<TestProperties> properties = std::make_shared<TestProperties>();
  std::vector<UnitPropertyKey> open;  // to the player between battles
  std::vector<TutorialEpisodeInfo> episodes;
  int32_t lastPassedLocation = 0;
};

}  // namespace Tovaru::Game
