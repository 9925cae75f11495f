/*
 * Tests blueprint data from JSON to its use: how overrides combine, how components and tasks are
 * made from it, and how the store resolves references and reports mistakes. Small tasks, records
 * and a ThingData type stand in for real game data. The fixture registers their names first,
 * because the JSON picks a type by its registered name. After that, the tests define data, wrap it
 * in a Blueprint where overrides matter, and look at what was made.
 */
#include "game/battle/ecs/blueprint_store.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/tasks.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Blueprints;
using testing::HasSubstr;
using testing::Property;
using testing::ThrowsMessage;

// Notes the values that it is made with.
struct ValueTask final : ActionTask, IChangeableByEffect {
  // Covers the three ways in which overrides can address a field: "value" by its own name, "speed"
  // by the separate key "speedKey", and "fixed" not at all, because its key is empty.
  static void Fields(auto& self, auto& field) {
    field("value", self.value);
    field("speed", self.speed, {.key = "speedKey"});
    field("fixed", self.fixed, {.key = ""});
  }
  bool Execute(Entity, Entity, World&) override { return true; }
  // Takes the value over instead of adding to it, so a test can tell from the number alone that
  // the effect arrived.
  void ApplyEffect(const EffectData& data) override { value = int32_t(std::any_cast<ExactData>(data).value); }
  void RemoveEffect(const EffectData&) override { value = 0; }
  int32_t value = 0;
  float speed = 0;
  int32_t fixed = 0;
};
struct OtherTask final : ActionTask {
  bool Execute(Entity, Entity, World&) override { return true; }
};

struct Armed {
  float value = 0;
  static void Fields(auto& self, auto& field) { field("value", self.value); }
};
struct Marked {};
class ThingData final : public EcsBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    EcsBlueprintData::Fields(self, field);
    field("next", self.next);
    field("actions", self.actions);
  }
  const ThingData* next = nullptr;
  const ActionBlueprintData* actions = nullptr;
};

class BlueprintTest : public BattleTest {
 protected:
  BlueprintTest() {
    AddTask<ValueTask>("Value");
    AddTask<OtherTask>("Other");
    AddRecord<Armed>("Armed");
    AddTag<Marked>("Marked");
  }
  const ValueTask& First(const TasksContainer<ActionTask>& tasks) {
    // The cast to a reference throws when the first task is of another type, so a wrong task fails
    // the test instead of being misread.
    return dynamic_cast<const ValueTask&>(tasks.Item(0));
  }
};

TEST_F(BlueprintTest, TheOutermostOverrideWins) {
  // The list alone turns value from 1 into 2 and speed from 1 into 2; fixed stays 1, as no
  // override here names it.
  const auto* list = Define<ActionBlueprintData>(R"({
    "components": [{ "type": "Value", "id": "v", "value": 1, "speed": 1, "fixed": 1 }],
    "overrides": [{ "id": "v", "field": "value", "value": 2 }, { "id": "v", "field": "speedKey", "value": 2 }]
  })");
  // Only the first of these four has an effect. "Value" differs in case, "fixed" can't be
  // overridden, and no component has the id "w".
  const auto* around = Define<ThingData>(R"({ "overrides": [
    { "id": "v", "field": "value", "value": 3 }, { "id": "v", "field": "Value", "value": 9 },
    { "id": "v", "field": "fixed", "value": 9 }, { "id": "w", "field": "value", "value": 9 }
  ] })");
  const Blueprint<ThingData> outer(around);
  const auto alone = ActionBlueprint(list).CreateTasksContainer();
  // The same list placed under the outer overrides: value goes from 2 to 3, the rest is as before.
  const auto inside = ActionBlueprint(list, outer.Overrides()).CreateTasksContainer();
  EXPECT_EQ(First(*alone).value, 2);
  EXPECT_EQ(First(*inside).value, 3);
  EXPECT_EQ(First(*inside).speed, 2) << "what the outer level leaves alone stands";
  EXPECT_EQ(First(*inside).fixed, 1);
  EXPECT_NE(&First(*inside), &First(*ActionBlueprint(list).CreateTasksContainer())) << "nobody shares a task";
}

TEST_F(BlueprintTest, RefusesOverridesThatContradictOrDoNotFit) {
  const auto* twice = Define<ThingData>(R"({ "overrides": [
    { "id": "v", "field": "value", "value": 1 }, { "id": "v", "field": "value", "value": 2 }] })");
  // Two overrides of one field on the same level have no order that could decide between them, so
  // building the blueprint already throws.
  EXPECT_THROW(Blueprint<ThingData>{twice}, std::invalid_argument);

  const auto* list = Define<ActionBlueprintData>(R"({
    "components": [{ "type": "Value", "id": "v" }],
    "overrides": [{ "id": "v", "field": "value", "value": "much" }]
  })");
  // The text "much" doesn't fit an integer field. The message has to name both the field and the
  // component, so that a designer can find the entry.
  EXPECT_THAT([&] { ActionBlueprint(list).CreateTasksContainer(); },
              ThrowsMessage<std::invalid_argument>(HasSubstr("\"value\" of component v")));
}

TEST_F(BlueprintTest, PutsComponentsOnEntitiesAndTakesThemBack) {
  const auto* thing = Define<ThingData>(R"({
    "components": [{ "type": "Armed", "id": "a", "value": 5 }, { "type": "Marked" }],
    "overrides": [{ "id": "a", "field": "value", "value": 7 }]
  })");
  const Blueprint<ThingData> blueprint(thing);
  Entity entity = AddEntity();
  // Create applies the overrides on the way, so Armed arrives with 7 while the shared data still
  // says 5.
  for (const auto& component : thing->components) component->Create(entity, blueprint.Overrides());
  EXPECT_EQ(entity.Get<Armed>().value, 7);
  EXPECT_TRUE(entity.Has<Marked>());
  for (const auto& component : thing->components) component->Del(entity);
  EXPECT_FALSE(entity.Has<Armed>() || entity.Has<Marked>());
  entity.Destroy();
  // Taking components back from an entity that is already destroyed must pass without an error.
  for (const auto& component : thing->components) component->Del(entity);
}

TEST_F(BlueprintTest, ReachesTasksOfExactlyOneType) {
  TasksContainer<ActionTask> tasks;
  auto value = std::make_shared<ValueTask>();
  auto other = std::make_shared<OtherTask>();
  tasks.Add(other);
  tasks.Add(value);
  // The OtherTask stands first in the container and has to be passed over.
  tasks.ApplyEffect<ValueTask>(ExactData(5));
  EXPECT_EQ(value->value, 5);

  auto next = std::make_shared<ValueTask>();
  // The new task takes the place of the one of its own type, at index 1, so the order of the tasks
  // stays.
  tasks.Replace(next);
  EXPECT_EQ(&tasks.Item(1), next.get());
  TasksContainer<ActionTask> others;
  others.Add(other);
  others.Replace(next);
  EXPECT_EQ(others.Count(), 1u) << "a task without a like is not taken in";
}

TEST_F(BlueprintTest, DataMayReferToItselfInCircles) {
  // The object is kept under "a" before its fields are read, so "next" finds the very object that
  // is still being filled.
  const auto* a = Define<ThingData>(R"({ "next": "a", "actions": [{ "type": "Other" }] })", "a");
  EXPECT_EQ(a->next, a);
  EXPECT_EQ(a->actions->components.size(), 1u) << "a bare list stands for its components";
  // The middle object is written in place and has no name; only b leads to it. Its "a" is found in
  // the store, not made again.
  const auto* b = Define<ThingData>(R"({ "next": { "next": "a" } })");
  EXPECT_EQ(b->next->next, a);
}

TEST_F(BlueprintTest, SaysWhatIsWrongInAFile) {
  struct Case {
    const char* json;
    const char* message;
  };
  // Gives the second case a name that exists but holds action data, where "next" needs a
  // ThingData.
  Define<ActionBlueprintData>("[]", "list");
  // In turn: a file that doesn't exist, data of the wrong kind, an unknown type and an unknown
  // field. Each message must contain the words that lead to the mistake.
  for (const Case& each :
       {Case{R"({ "next": "nowhere" })", "nowhere"}, Case{R"({ "next": "list" })", "another kind"},
        Case{R"({ "actions": [{ "type": "Vallue" }] })", "Vallue"},
        Case{R"({ "actions": [{ "type": "Value", "valeu": 1 }] })", "valeu"}}) {
    EXPECT_THAT([&] { Define<ThingData>(each.json); },
                ThrowsMessage<std::invalid_argument>(HasSubstr(each.message)));
  }
}

}  // namespace
}  // namespace Tovaru::Game
