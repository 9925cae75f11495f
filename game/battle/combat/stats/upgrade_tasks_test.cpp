/*
 * Checks which value an action gets for an upgraded property outside of a battle, during one and
 * in the next. ValueTask opens the protected GetPropertyValue to the tests, and CreateValue builds
 * the task from JSON, so that OnCreated has run by the time a test reads from it. The fake player
 * has properties of its own and a separate set for the battle; the tests change these and read
 * again.
 */
#include "game/battle/combat/stats/upgrade_tasks.h"

#include "game/battle/testing/player.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

struct ValueTask final : ActionPropertyTask {
  bool Execute(Entity, Entity, World&) override { return true; }
  float Value(const char* key) { return GetPropertyValue(key); }
};

class UpgradeTasksTest : public BattleTest {
 protected:
  UpgradeTasksTest() { AddTask<ValueTask>("Value"); }
  std::shared_ptr<ValueTask> CreateValue(const std::string& key, bool isEveryCheck = false) {
    return std::static_pointer_cast<ValueTask>(Create<ActionTask>(R"({ "type": "Value", "propertyKeys": [")" +
                                                                  key + R"("], "isEveryCheckProperty": )" +
                                                                  (isEveryCheck ? "true" : "false") + " }"));
  }
  FakeBattlePlayer player;
};

TEST_F(UpgradeTasksTest, ReadTheBattlesOwnPropertiesWhileItIsOn) {
  player.properties->all["luck"] = std::make_shared<TestProperty>(1);
  player.open = {"luck"};
  auto task = CreateValue("luck");
  EXPECT_EQ(task->Value("luck"), 1);

  // The same task that has just answered 1 must now answer 5, so it may not hold on to the source
  // it found when it was created.
  player.StartBattle().openMetaProperties = {"luck"};
  player.battleProperties->all["luck"] = std::make_shared<TestProperty>(5);
  EXPECT_EQ(task->Value("luck"), 5);
  player.battleProperties->all["luck"]->value = 6;
  EXPECT_EQ(task->Value("luck"), 6) << "a level gained in the battle counts at once";
  player.battleProperties->all["luck"]->value.reset();
  EXPECT_EQ(task->Value("luck"), 0) << "no level yet";
}

TEST_F(UpgradeTasksTest, SeeWhatIsOpenedLaterOnlyIfTheyAskEveryTime) {
  auto& info = player.StartBattle();
  info.openMetaProperties.emplace();
  player.battleProperties->all["luck"] = std::make_shared<TestProperty>(5);
  // Both tasks are created while luck is not open yet. The first keeps that answer, the second
  // looks again on each reading.
  auto once = CreateValue("luck");
  auto always = CreateValue("luck", true);
  info.openMetaProperties = {"luck"};
  EXPECT_EQ(once->Value("luck"), 0);
  EXPECT_EQ(always->Value("luck"), 5);

  player.EndBattle();
  player.StartBattle().openMetaProperties = {"luck"};
  player.battleProperties->all["luck"] = std::make_shared<TestProperty>(7);
  EXPECT_EQ(CreateValue("luck")->Value("luck"), 7) << "the next battle asks anew";
}

}  // namespace
}  // namespace Tovaru::Game
