/*
 * Runs skills made of small test tasks through a battle world and compares what they wrote, each
 * line with its frame. A test builds its skills as JSON text, puts them on a unit, opens or shuts
 * their triggers by name through Permission, and ticks. The tasks write into a shared Diary, which
 * TickAndRead empties first, so that a call returns just the lines of its own frames. Triggers
 * that pass in one frame start the skill in the next, so the earliest notes stand at frame 2. The
 * last tests check lists, invokers and cooldowns directly.
 */
#include "game/battle/combat/skills/skill.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

struct Diary {
  std::vector<std::string> lines;
  // Counts on through a whole test, and only TickAndRead moves it; a bare Tick would leave later
  // notes with too low a number.
  int frame = 0;
};

// Writes down what is done to it, and takes some frames.
class NoteTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("frames", self.frames);
  }
  bool Execute(Entity, Entity, World&) override {
    // Writes on the first call only, until Reset sets the count back.
    if (passed++ == 0) Write(text);
    // Needs one call more than frames says: 0 is done at once, so the next action runs in the same
    // frame, while 2 is done on the third call.
    return passed > frames;
  }
  void Cancel(Entity, Entity, World&) override { Write("no " + text); }
  void Reset(Entity, Entity, World&) override { passed = 0; }

 private:
  static void Write(const std::string& line) {
    The<Diary>().lines.push_back(line + "@" + std::to_string(The<Diary>().frame));
  }
  std::string text;
  int32_t frames = 0;
  int32_t passed = 0;
};

// Throws from the middle of a skill's actions, to show what a failure does to the skill and to
// others.
class FaultyTask final : public ActionTask {
 public:
  bool Execute(Entity, Entity, World&) override { throw std::runtime_error("broken"); }
};

// Passes when the test says so.
struct Permission {
  std::map<std::string, TriggerTaskResult> results;
};
class PermissionTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("name", self.name); }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    auto& results = The<Permission>().results;
    // A name no test has set yet counts as forbidden. The answer is looked up at each check, so it
    // can change between ticks.
    return results.contains(name) ? results[name] : TriggerTaskResult::Skip;
  }

 private:
  std::string name;
};

class SkillTest : public BattleTest {
 protected:
  SkillTest() {
    AddTask<NoteTask>("Note");
    AddTask<FaultyTask>("Faulty");
    AddTask<PermissionTask>("Permission");
  }
  // Inside the fixture this name hides the component Skill, which tests have to write as
  // Components::Skill.
  static std::string Skill(const std::string& trigger, const std::string& actions,
                           const std::string& onCancel = "", const std::string& components = "") {
    return R"({ "components": [)" + components + R"(], "activationTriggers": [)" + trigger +
           R"(], "executionConditions": [], "actionsOnExecute": [)" + actions + R"(], "actionsOnCancel": [)" +
           onCancel + "] }";
  }
  static std::string On(const std::string& name) {
    return R"({ "type": "Permission", "name": ")" + name + "\" }";
  }
  static std::string Note(const std::string& text, int frames = 0) {
    return R"({ "type": "Note", "text": ")" + text + R"(", "frames": )" + std::to_string(frames) + " }";
  }
  // The place in the list decides the type of a skill: the first is the base skill, the
  // seventeenth a hidden one. The text "null" keeps a place empty.
  Entity AddUnitWith(const std::vector<std::string>& skills, Side side = kPlayer) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 1 }], "skills": [)" +
                       engine::Join(skills, ", ") + "] }",
                   {}, side);
  }
  // With the default step, four frames make one second of cooldown.
  std::vector<std::string> TickAndRead(int frames = 1, float seconds = 0.25f) {
    auto& diary = The<Diary>();
    diary.lines.clear();
    for (int i = 0; i < frames; ++i) {
      ++diary.frame;
      Tick(seconds);
    }
    return diary.lines;
  }
  void Allow(const std::string& name, TriggerTaskResult result = TriggerTaskResult::Success) {
    The<Permission>().results[name] = result;
  }
  void Forbid(const std::string& name) { Allow(name, TriggerTaskResult::Skip); }
};

TEST_F(SkillTest, ComesBackAfterItsCooldown) {
  AddUnitWith({Skill(R"({ "type": "Cooldown", "time": 1, "startPercent": 100 })",
                     Note("a") + "," + Note("b", 2) + "," + Note("c"))});
  // The note b takes frames 2 to 4, and c ends the skill in frame 4. The cooldown of 1 second
  // starts there and loses 0.25 in frames 4 to 7, the trigger passes in frame 8, and a is back in
  // frame 9.
  EXPECT_THAT(TickAndRead(18),
              ElementsAre("a@2", "b@2", "c@4", "a@9", "b@9", "c@11", "a@16", "b@16", "c@18"));
}

TEST_F(SkillTest, AReadyPassiveTakesThePlaceOfTheBaseSkill) {
  Entity unit =
      AddUnitWith({Skill(On("base"), Note("a") + "," + Note("b") + "," + Note("c", 99), Note("sorry")),
                   "null", Skill(On("passive"), Note("p"))});
  Allow("base");
  EXPECT_THAT(TickAndRead(2), ElementsAre("a@2", "b@2", "c@2"));
  Forbid("base");
  Allow("passive");
  // Cancelling goes backwards through the actions, finished ones included, then runs the cancel
  // actions. All of it happens before the passive acts in the same frame.
  EXPECT_THAT(TickAndRead(2), ElementsAre("no c@4", "no b@4", "no a@4", "sorry@4", "p@4"));
  Forbid("passive");
  // The base skill was cancelled but never lost its readiness, so it starts from its first action
  // although its trigger is now shut.
  EXPECT_THAT(TickAndRead(2), ElementsAre("a@5", "b@5", "c@5")) << "without new triggers";
  EXPECT_EQ(unit.Get<Skills>().current.type, SkillType::Base);
}

TEST_F(SkillTest, AnUltimateIsNeverInterrupted) {
  AddUnitWith({"null", Skill(On("ultimate"), Note("u", 2)), Skill(On("passive"), Note("p"))});
  Allow("ultimate");
  TickAndRead(2);
  Allow("passive");
  // Keeps the ultimate from becoming ready again once it is done.
  Forbid("ultimate");
  // The passive is ready from frame 3, but u runs through frames 2, 3 and 4, so the place is free
  // in frame 5.
  EXPECT_THAT(TickAndRead(4), ElementsAre("p@5")) << "only after it is completed";
}

TEST_F(SkillTest, OneThatSkipsItsAnimationGoesOnBesideOthers) {
  AddUnitWith({Skill(On("base"), Note("a", 2) + "," + Note("b"), "", R"({ "type": "SkipAnimationTag" })"),
               "null", Skill(On("passive"), Note("p"))});
  Allow("base");
  TickAndRead(1);
  Allow("passive");
  // The passive is chosen in frame 3, yet a goes on to its third call in frame 4, and b follows
  // without a second a.
  EXPECT_THAT(TickAndRead(3), ElementsAre("a@2", "p@3", "b@4"));
}

TEST_F(SkillTest, AHiddenSkillStartsOnce) {
  std::vector<std::string> skills(17, "null");
  skills[16] = Skill(On("hidden"), Note("h"));
  AddUnitWith(skills);
  Allow("hidden");
  // The trigger stays open for all six frames, so it is the lost AutoActivateTag that prevents a
  // second start.
  EXPECT_THAT(TickAndRead(6), ElementsAre("h@2"));
}

TEST_F(SkillTest, TheDeadStopButForSkillsOfTheDead) {
  Entity unit = AddUnitWith({Skill(On("base"), Note("a", 99)), "null",
                             Skill(On("revenge"), Note("r"), "", R"({ "type": "ExecutablePostDeathTag" })")});
  Allow("base");
  EXPECT_THAT(TickAndRead(2), ElementsAre("a@2"));
  Forbid("base");
  unit.Get<Health>().SetValue(0);
  // Health falls to 0 before frame 3. The executing system marks the skill there, after that
  // frame's cancelling is over, so the note comes in frame 4.
  EXPECT_THAT(TickAndRead(2), ElementsAre("no a@4")) << "noticed in one frame, cancelled in the next";
}

TEST_F(SkillTest, ATriggerCanMakeAllOfThemBeginAnew) {
  Entity unit = AddUnitWith(
      {Skill(R"({ "type": "Cooldown", "time": 1, "startPercent": 100 }, )" + On("luck"), Note("a"))});
  Allow("luck", TriggerTaskResult::Reset);
  TickAndRead(1);
  // The cooldown starts out elapsed and would pass, but the Reset of the second trigger winds it
  // back to 1 second, of which this frame takes 0.25.
  EXPECT_EQ(GetSkill(unit).Get<CooldownTrigger>().TimeLeft(), 0.75f)
      << "the cooldown has already lost this frame";
  EXPECT_FALSE(GetSkill(unit).Has<ResetTriggersTag>());
}

TEST_F(SkillTest, AFailureCostsNobodyElseTheFrame) {
  const std::string cooldown = R"({ "type": "Cooldown", "time": 1, "startPercent": 100 })";
  // Declared before the subscription, whose callback refers to it, so that it is destroyed after
  // it.
  std::vector<std::string> faults;
  auto listening =
      The<engine::Log>().OnLine().Subscribe([&](const auto& line) { faults.push_back(line.text); });
  // Cutting off the first character drops the opening brace of the skill's text, so that the id
  // can be put in front of its fields.
  AddUnitWith({R"({ "id": "spoilt", )" +
               Skill(cooldown, Note("a") + R"(, { "type": "Faulty" })", Note("sorry")).substr(1)});
  AddUnitWith({Skill(cooldown, Note("b"))});
  // The failed skill is cancelled and its triggers reset in the same frame, so it keeps step with
  // the sound one: both come back after five frames.
  EXPECT_THAT(TickAndRead(8),
              ElementsAre("a@2", "no a@2", "sorry@2", "b@2", "a@7", "no a@7", "sorry@7", "b@7"));
  EXPECT_THAT(faults, testing::Each(testing::HasSubstr("spoilt")));
  // One line for each failed run, in frames 2 and 7.
  EXPECT_EQ(faults.size(), 2u);
}

TEST_F(SkillTest, OneThatWasNeverSetUpDoesNothing) {
  // Has the component and its tags but no tasks, so the executing and cancelling systems must cope
  // with an empty skill.
  Entity skill = AddEntity().Replace(Invoker{AddEntity()}).Add<Components::Skill>().Add<ExecutingTag>();
  std::vector<std::string> faults;
  auto listening =
      The<engine::Log>().OnLine().Subscribe([&](const auto& line) { faults.push_back(line.text); });
  TickAndRead(3);
  skill.Add<CancelExecutingTag>();
  TickAndRead(3);
  EXPECT_THAT(faults, testing::IsEmpty());
}

TEST_F(SkillTest, ListsAreWalkedByKindAndForgetWhoIsGone) {
  Skills skills;
  Entity hidden = AddEntity(), base = AddEntity(), gone = AddEntity(), removed = AddEntity();
  skills.Add(SkillType::Hidden, hidden);
  for (Entity skill : {base, base, gone, removed}) skills.Add(SkillType::Base, skill);
  gone.Destroy();
  std::vector<Entity> walked;
  skills.ForEach([&](Entity skill) { walked.push_back(skill); });
  // Hidden was added first but is walked last, base was added twice but is walked once, and the
  // destroyed one is left out.
  EXPECT_THAT(walked, ElementsAre(base, removed, hidden));
  skills.Remove(removed);
  EXPECT_THAT(*skills.Find(SkillType::Base), ElementsAre(base));
}

TEST_F(SkillTest, BehindWhatSkillsMakeStandsTheirUnit) {
  Entity unit = AddEntity(), skill = AddEntity().Replace(Invoker{unit});
  Entity arrow = AddEntity().Replace(ParentSkill{skill}), arrowSkill = AddEntity().Replace(Invoker{arrow});
  Entity splinter = AddEntity().Replace(ParentSkill{arrowSkill});
  // The way leads from splinter over arrowSkill to arrow, and from there over skill to unit.
  EXPECT_EQ(GetRootInvoker(splinter), unit);
  EXPECT_EQ(GetRootInvoker(unit), unit);
  skill.Destroy();
  // With skill gone the chain breaks behind arrow, which is then the last one that can be reached.
  EXPECT_EQ(GetRootInvoker(splinter), arrow);
}

TEST_F(SkillTest, UpgradesShortenCooldowns) {
  const auto* data = Define<Blueprints::TriggerBlueprintData>(
      R"([{ "type": "Cooldown", "time": 3 }, { "type": "CooldownNotPercent", "time": 10 }])");
  Entity skill = AddEntity();
  auto& cooldown = skill.Get<CooldownTrigger>();
  cooldown.Init(3, 0, true, false);
  cooldown.CreateTimer(skill, world, EntityType::Battle);
  data->components[0]->Apply(skill, 2);
  // The upgrade is a speed that divides the time: 3 / 2 = 1.5.
  EXPECT_EQ(cooldown.value, 1.5f);
  EXPECT_EQ(cooldown.TimeLeft(), 3) << "the one that runs is not cut";
  data->components[0]->Apply(skill, 0);
  EXPECT_EQ(cooldown.value, 3) << "no speed is no upgrade";
  cooldown.ApplyEffect(PercentData(200));
  // Taking off 200 percent would lead below zero, so the value stops at a small positive floor.
  EXPECT_EQ(cooldown.value, 0.001f);
  cooldown.RemoveEffect(PercentData(200));

  cooldown.Init(10, 0, true, false);
  cooldown.SetTime(6);
  data->components[1]->Apply(skill, 6);
  // With 6 of 10 seconds left, 4 have passed; the new length of 6 leaves 6 - 4 = 2.
  EXPECT_EQ(cooldown.TimeLeft(), 2) << "what has passed stays passed";

  Entity timer = cooldown.timerEntity;
  skill.Remove<CooldownTrigger>();
  // The timer is an entity of its own, so removing the trigger has to mark it for destruction too.
  EXPECT_TRUE(timer.Has<Destroy>());
}

}  // namespace
}  // namespace Tovaru::Game
