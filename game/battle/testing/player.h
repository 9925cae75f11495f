/*
 * Supplies a battle with a player whose answers come from public fields that a test may change at
 * will. FakeBattlePlayer registers itself under three interfaces, so code that looks up any of
 * them reaches the same object. StartBattle and EndBattle switch the battle flag, the progress and
 * the battle's properties together. The properties are kept by key in TestProperties, one set for
 * the battle and one outside it, and each is a TestProperty made of plain numbers.
 */
#pragma once
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {

// A property whose numbers a test sets. It is not for sale.
struct TestProperty : IUpgradeProperty {
  explicit TestProperty(float value, int32_t level = 1, int32_t maxLevel = 10)
      : value(value), level(level), maxLevel(maxLevel) {}
  // The number as the test gave it; neither the level nor the buffs change it.
  std::optional<float> CurrentValue() const override { return value; }
  float GetCalculatedValue(float levelValue) const override {
    // Flat buffs are added before the percentage is applied: a level value of 10 with absolute 5
    // and percent 0.2 gives 15 * 1.2 = 18.
    return (levelValue + absolute) * (1 + percent);
  }
  const engine::Observable<int32_t>& ReactiveLevel() const override { return level; }
  int32_t MaxLevel() const override { return maxLevel; }
  void SetLevel(int32_t next) override { level = next; }
  bool Upgrade(int32_t) override { return false; }
  const engine::Event<>& OnUpgrade() const override { return upgraded; }
  // The interface returns a reference and there is no Price here to refer to, so it throws.
  const Price& GetPrice() const override { throw std::logic_error("A test property has no price"); }
  const UpgradePropertyLevelData* GetLevel(int32_t) const override { return nullptr; }

  float AbsBuffSum() const override { return absolute; }
  float PercentBuffSum() const override { return percent; }
  const std::string& KeyHeroBuff() const override { return hero; }
  // Buffs are fractions and add up rather than multiply: two of 0.1 make 0.2. The hero's key is
  // ignored, so KeyHeroBuff keeps returning what the test put in hero.
  void SetBuff(float buff, const std::string&) override { percent += buff; }
  void RemoveBuff(float buff) override { percent -= buff; }
  void SetBuffWithoutHero(float buff) override { percent += buff; }
  void SetAbsBuffWithoutHero(float buff) override { absolute += buff; }

  std::optional<float> value;
  engine::Property<int32_t> level;
  int32_t maxLevel;
  float absolute = 0;
  float percent = 0;
  std::string hero;
  engine::EventSource<> upgraded;
};

struct TestProperties final : IPropertiesInfo {
  bool IsOpened(const UnitPropertyKey& key) const override { return HasProperty(key); }
  std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const override {
    const auto at = all.find(key);
    // An unknown key gives null, so the caller has to check before using the property.
    return at == all.end() ? nullptr : at->second;
  }
  std::map<UnitPropertyKey, std::shared_ptr<TestProperty>> all;
};

// What a battle asks about its player, as a test sets it.
//
//   FakeBattlePlayer player;                                    // in the fixture, after the battle's context
//   player.StartBattle().openMetaProperties = {"luck"};
struct FakeBattlePlayer final : IGameState, IBattleManager, IMetaUpgradeManager {
  // The container receives this object's address, so the player has to stay in place for as long
  // as anything may look it up.
  FakeBattlePlayer() {
    DI::Add<IGameState>(this);
    DI::Add<IBattleManager>(this);
    DI::Add<IMetaUpgradeManager>(this);
  }
  // Begins with new progress and an empty set of properties, even if a battle was already running.
  // The returned reference lasts until EndBattle or the next StartBattle, both of which destroy
  // the progress.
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
    // Nothing is open until the test puts its key into the list.
    return std::find(open.begin(), open.end(), key) != open.end();
  }

  // IsBattle answers from this flag and HasBattle from the optional below, so a test can set the
  // two apart.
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
