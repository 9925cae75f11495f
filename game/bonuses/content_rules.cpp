/*
 * Looks for faults that show only when several fields or configs are seen together, such as a key
 * that names no property. Each FindFaults() builds one BonusRules, passes it the entries one by
 * one and returns the sentences it has gathered, none if all is right. A fault doesn't stop the
 * search, so one pass reports them all. Begin() must come first for each entry, because it sets
 * the name that Expect() puts before a sentence.
 */
#include "game/bonuses/content_rules.h"

#include <set>

#include "game/bonuses/global/bonus_conditions.h"
#include "game/bonuses/global/bonus_info.h"
#include "game/bonuses/global/bonus_rewards.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/lab_info.h"
#include "game/bonuses/labs/lab_rewards.h"
#include "game/bonuses/labs/random_upgrade_timers.h"
#include "game/core/configs/main_config.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class BonusRules {
 public:
  explicit BonusRules(const UnitPropertiesConfig& properties, const MainConfig* main = nullptr)
      : properties(properties), main(main) {}

  void Check(const GBonusInfo& bonus) {
    CheckLevels(bonus);
    CheckTasks(bonus.CancelCondition());
    // CheckLevels() has already asked for more than 0, so together they demand exactly 1.
    Expect(bonus.MaxLevelRewards() <= 1, "a bonus has only one level");
    const auto& conditions = bonus.ConditionsOpen();
    const auto* instant = FindTask<InstantBonusConditionTask>(conditions);
    // The test for null comes first because without an Instant the list may be empty, and then it
    // has no last item.
    Expect(!instant || instant == &conditions.Item(conditions.Count() - 1),
           "Instant goes last, or it is used up while the conditions behind it fail");
  }

  void Check(const LabInfo& lab) {
    CheckLevels(lab);
    for (const LabInfo::Level& level : lab.LevelContainers()) {
      // Both are looked for in the same level: a trigger in another level doesn't count.
      Expect(!FindTask<UnitPropertyUpgradeRandomLabTask>(level.rewards) ||
                 FindTask<TimerLabRandomUpgradesTrigger>(level.triggers),
             "without TimerLabRandomUpgrades it grants free upgrades in every second frame");
    }
  }

  void Check(const MainLabInfo& building) {
    Begin("the main laboratory", building.SaveComponents());
    CheckTasks(building.ConditionsOpen());
  }

  std::vector<std::string> faults;

 private:
  void Expect(bool isRight, const std::string& otherwise) {
    if (!isRight) faults.push_back(where + ": " + otherwise);
  }

  void Begin(std::string name, std::span<const SavedTasks::Entry> saving) {
    where = std::move(name);
    // The names are kept for as long as the rules live, so an id that comes twice is found at its
    // second entry. An empty one is not inserted and is reported each time.
    Expect(!where.empty() && names.insert(where).second, "each needs an id of its own");
    // New for each entry: two bonuses may use the same component id, but one bonus may not use it
    // twice.
    std::set<std::string> ids;
    for (const SavedTasks::Entry& task : saving) {
      Expect(!task.id.empty() && ids.insert(task.id).second,
             "\"" + task.id + "\" is a key in the save, and must be the id of one component only");
    }
  }

  template <class TInfo>
  void CheckLevels(const TInfo& info) {
    Begin(info.Id(), info.SaveComponents());
    Expect(info.MaxLevelRewards() > 0, "without a level it is not in the game");
    CheckTasks(info.ConditionsOpen());
    for (const auto& level : info.LevelContainers()) {
      CheckTasks(level.conditions);
      CheckTasks(level.rewards);
    }
  }

  template <class TKind>
  void CheckTasks(const TasksContainer<TKind>& tasks) {
    for (const auto& task : tasks) CheckTask(task.get());
  }

  // Task kinds are told apart by casts, and a task that matches none of them has nothing to check.
  // A null entry fails every cast and is passed over.
  void CheckTask(const Blueprints::Task* task) {
    if (auto* gate = dynamic_cast<const UnitPropertyBonusConditionTask*>(task)) Property(gate->PropertyKey());
    if (auto* gate = dynamic_cast<const UnitPropertyLabConditionTask*>(task)) Property(gate->PropertyKey());
    if (auto* random = dynamic_cast<const UnitPropertyUpgradeRandomLabTask*>(task)) {
      for (const UnitPropertyKey& key : random->BlackList()) Property(key);
    }
    if (auto* reward = dynamic_cast<const PropertyPercentReward*>(task)) {
      const UnitPropertyView* view = Property(reward->PropertyKey());
      // A missing property has already been reported by Property(), so it doesn't get a second
      // sentence here.
      Expect(!view || !view->upgrades.empty(), reward->PropertyKey().Text() + " has no upgrades to raise");
    }
    if (auto* pass = dynamic_cast<const BattlePassGBonusTask*>(task)) {
      // Laboratories are checked with a null main, so only a task that belongs to bonuses may lead
      // to this.
      Expect(FindBy(main->battlePassTypes, &BattlePassTypes::battlePassId, pass->BattlePassId()),
             "\"battle_pass_types\" has no pass " + std::to_string(pass->BattlePassId()));
    }
  }

  // Returns null for an unknown key, after noting the fault. Callers that go on to use the view
  // must test it.
  const UnitPropertyView* Property(const UnitPropertyKey& key) {
    const UnitPropertyView* view = properties.FindProperty(key);
    Expect(view, "there is no property " + key.Text());
    return view;
  }

  const UnitPropertiesConfig& properties;
  const MainConfig* main;  // for bonuses
  std::string where;
  std::set<std::string> names;
};

}  // namespace

std::vector<std::string> FindFaults(const BonusPropertiesConfig& bonuses,
                                    const UnitPropertiesConfig& properties, const MainConfig& main) {
  // One object for the whole list, or ids could not be compared between bonuses.
  BonusRules rules(properties, &main);
  for (const BonusPropertyView& bonus : bonuses.bonusProperties.all) rules.Check(GBonusInfo(bonus, {}));
  return rules.faults;
}

std::vector<std::string> FindFaults(const LabPropertiesConfig& labs, const UnitPropertiesConfig& properties) {
  BonusRules rules(properties);
  // The building goes through the same rules object, so its fixed name also counts as taken among
  // the laboratories.
  rules.Check(MainLabInfo(labs, nullptr));
  for (const LabPropertyView& lab : labs.labProperties.all) rules.Check(LabInfo(lab, {}));
  return rules.faults;
}

}  // namespace Tovaru::Game
