/*
 * Stands in for the player and the game that quests ask about. Questions are answered straight
 * from a TestFacts that the test owns and may change at any moment, while payments and reports are
 * written back into it for the test to read. Nothing is cached, so the next question already gets
 * the new answer.
 */
#pragma once
#include <set>

#include "game/quests/model/quest_host.h"

namespace Tovaru::Game::Quests {

// A player and a game that are whatever the test says.
struct TestFacts {
  int64_t now = 1000;
  // Locations count from zero, and -1 means that no hard location is passed. A record of 0 means
  // no waves yet.
  int32_t nextLocation = 1, lastLocation = 9, lastHardLocation = -1, hellRecord = 0, bestHero = 0;
  std::set<BattleType> openModes{BattleType::None, BattleType::HardMode, BattleType::HellMode};
  bool isBattle = true;
  std::optional<int32_t> battleLocation = 9;
  // Holds the current level first and the maximum second: {3, 5} has two levels left.
  std::map<UnitPropertyKey, IQuestHost::Levels> properties;  // all in the category "attack"
  int32_t labLevels = 0;
  std::set<std::string> openGroups;
  bool isAdOnOffer = false;

  std::vector<double> paid, paidLate;  // the amounts of money
  std::vector<std::string> reports;
  // Runs inside each payment, for tests that need something to happen in the middle of one. It
  // does nothing by default, so it can be called without a check.
  std::function<void()> whilePaying = [] {};
};

class TestHost final : public IQuestHost {
 public:
  // Keeps a reference, so the facts have to outlive the host.
  explicit TestHost(TestFacts& facts) : facts(facts) {}

  int64_t TotalTime() const override { return facts.now; }
  int32_t NextLocation() const override { return facts.nextLocation; }
  int32_t LastLocation() const override { return facts.lastLocation; }
  // The mode is ignored: the hard mode value is the answer for every mode.
  int32_t LastPassedLocation(BattleType) const override { return facts.lastHardLocation; }
  int32_t HellWaveRecord() const override { return facts.hellRecord; }
  bool IsAvailableBattleMode(BattleType mode) const override { return facts.openModes.contains(mode); }
  bool IsBattle() const override { return facts.isBattle; }
  std::optional<int32_t> BattleLocation() const override { return facts.battleLocation; }
  int32_t BestHeroLevel() const override { return facts.bestHero; }
  std::optional<Levels> PropertyLevels(const UnitPropertyKey& property) const override {
    const auto at = facts.properties.find(property);
    return at == facts.properties.end() ? std::nullopt : std::optional(at->second);
  }
  std::vector<int32_t> LevelsLeftOfEachProperty() const override {
    std::vector<int32_t> left;
    for (const auto& [key, levels] : facts.properties) left.push_back(levels.max - levels.current);
    return left;
  }
  std::optional<int32_t> LevelsLeftInCategory(const UnitPropertyCategoryKey& category) const override {
    // An unknown category gives no value, which is not the same as 0, the answer for a known one
    // whose properties are all at their maximum.
    if (category != "attack") return std::nullopt;
    int32_t sum = 0;
    // All properties belong to "attack", so its sum runs over the whole map: {3, 5}, {2, 5} and
    // {5, 5} leave 2 + 3 + 0 = 5.
    for (int32_t left : LevelsLeftOfEachProperty()) sum += left;
    return sum;
  }
  int32_t LevelsLeftInLabs() const override { return facts.labLevels; }
  bool IsOpenGroup(const UnitPropertyCategoryKey&, const std::string& group) const override {
    return facts.openGroups.contains(group);
  }
  LocalizeKey PropertyName(const UnitPropertyKey&) const override { return {}; }
  LocalizeKey CategoryName(const UnitPropertyCategoryKey&) const override { return {}; }
  LocalizeKey GroupName(const UnitPropertyCategoryKey&, const std::string&) const override { return {}; }
  UnitPropertyCategoryKey CategoryOf(const UnitPropertyKey& property) const override {
    return facts.properties.contains(property) ? "attack" : "";
  }
  int32_t CastleTabOf(const UnitPropertyCategoryKey& category) const override {
    return category == "attack" ? 2 : -1;
  }
  bool IsFreeAdRewardOnOffer() const override { return facts.isAdOnOffer; }
  void TakeReward(const BaseReward& reward) override {
    // The cast is to a reference and throws for a reward that is not currency, so an unexpected
    // kind stops the test. The amount is noted before the callback, which therefore already finds
    // it in paid.
    facts.paid.push_back(dynamic_cast<const CurrencyReward&>(reward).amount);
    facts.whilePaying();
  }
  engine::Subscription PayLate() override { return {}; }
  void TellPaidLate(const RewardPtr& reward) override {
    // Kept apart from paid, so a test can tell the two ways of paying from each other.
    facts.paidLate.push_back(dynamic_cast<const CurrencyReward&>(*reward).amount);
  }
  void ReportQuestComplete(const std::string& description) override { facts.reports.push_back(description); }

 private:
  TestFacts& facts;
};

}  // namespace Tovaru::Game::Quests
