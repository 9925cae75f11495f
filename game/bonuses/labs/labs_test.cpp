/*
 * Runs the laboratories as a player would meet them: definitions are written as JSON text, frames
 * run with Tick, and what they bring is read from the view models, the currencies and the manager.
 * The game clock moves apart from the frames, so a test can stand between the second in which a
 * timer ends and the frame that notices it. LabsTest holds the money, two laboratories and the
 * helpers for pressing the button or being away; RandomLabTest builds on it for free upgrades
 * handed out by timers. The last tests put a fake tab in place of the real one and look at its
 * rows.
 */
#include <unordered_set>

#include "engine/core/text.h"
#include "framework/time/time_module.h"
#include "game/api/quest_events.h"
#include "game/battle/combat/units/view.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/lab_rewards.h"
#include "game/bonuses/labs/lab_values.h"
#include "game/bonuses/testing/bonuses_testing.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

// 100 gold and an hour.
std::string Research(const std::string& id, const std::string& rewards, const std::string& triggers = "") {
  // Doubled braces come out as single ones. The level number in "pay0" and "timer0" keeps the ids
  // of one laboratory apart, and overrides name a condition by it.
  return engine::Format(R"({{ "conditions": [{{ "type": "PayCurrency", "id": "pay{0}", "value": 100 }},
      {{ "type": "Timer", "id": "timer{0}", "time": 3600 }}], "components": [{1}], "activationTriggers": [{2}] }})",
                        id, rewards, triggers);
}
std::string Raises(const std::string& key, int percent) {
  return engine::Format(R"({{ "type": "UnitUpgrade", "key": "{0}", "percent": {1} }})", key, percent);
}
std::string LabOf(const std::string& id, const std::vector<std::string>& levels, const std::string& more = "",
                  const std::string& view = "UnitPropertyView") {
  // The extra text lands between two fields, so when given it has to end with a comma of its own.
  return engine::Format(
      R"({{ "id": "{0}", {2} "components": [{{ "type": "{3}" }}], "levelsUpgrades": [{1}] }})", id,
      engine::Join(levels, ","), more, view);
}

// Damage comes twice on purpose: level 2 replaces the 10 percent of level 0, so the full set gives
// 30 and not 40.
const std::vector<std::string> kLevels{Research("0", Raises("damage", 10)),
                                       Research("1", Raises("health", 20)),
                                       Research("2", Raises("damage", 30))};

// Starts with 1000 gold, 100 crystals and a finishing price of 10 crystals per 3600 seconds. It
// also stands in as the receiver of quest events, to count finished researches.
struct LabsTest : BonusesTest, IQuestEvents {
  LabsTest() {
    Hold(1000, 100);
    SetTotalTime(10'000);
    Config<HubConfig>().labs = {.timeSkip = 3600, .priceSkip = 10, .currencyType = CurrencyType::Hard};
    DefineLabs(LabOf("a", kLevels) + "," + LabOf("b", {Research("0", Raises("damage", 5))}));
    DI::Add<IQuestEvents>(this);
  }
  void ExecuteQuests(bool, const EventKey& key, const EventArgs&) override {
    researches += key == EventKeys::labUpgradeProperty;
  }

  // Looked up on each call, as a restart or a rebuilt cache replaces the entity. The id must be in
  // the list, since the result of Find is used unchecked.
  Entity Lab(std::string_view id = "a") { return Labs().Labs().Find(id)->entity; }
  LabInfo& Model(std::string_view id = "a") { return *Labs().Labs().Find(id)->info; }
  const ILabValuesViewModel& Values(std::string_view id = "a") {
    return *Lab(id).Get<LabViewValuesModel>().viewModel;
  }
  int64_t TimeLeft() { return Model().GetConditionOpenLvl<TimerLabConditionTask>(0)->TimeLeft(); }
  float Share(const char* key) { return Labs().GetUnitPropertyUpgradePercent(key); }
  // One button for both purchases: it tries to finish a running research first, and begins one
  // only if that was refused. So the first press costs 100 gold, and a second one crystals.
  void Press(std::string_view id = "a") {
    if (!Lab(id).Has<LabOpenTag>()) Tick();
    if (!Labs().EndResearch(Lab(id))) Labs().BeginResearch(Lab(id));
    Tick();
  }
  void Pass(int64_t seconds) { SetTotalTime(The<Tovaru::Chronometer::TimeModule>().TotalTime() + seconds); }
  void BeAway(int64_t seconds) {
    // The restart is told how long the player was away, and the clock then moves by the same
    // amount. The loaded timer must lose that time once, not twice.
    Restart(float(seconds));
    Pass(seconds);
  }

  int researches = 0;  // that the quests have heard of
};

// Follows level 0 from the offer to its reward: 100 gold, 3600 seconds, 10 percent damage. Level
// -1 means that none is reached yet.
TEST_F(LabsTest, AResearchIsPaidOnceRunsOverARestartAndStrengthensForGood) {
  Tick();
  EXPECT_EQ(Values().CurrentLevel(), -1);
  EXPECT_EQ(Values().CurrentValue() + " > " + Values().NextValue(), "0% > 10%");
  EXPECT_EQ(Labs().CheckResearch(Lab()).price.value, 100);
  // Three levels of "a" and one of "b".
  EXPECT_EQ(Labs().LevelsLeftToResearch(), 4);
  Press();
  EXPECT_EQ(Gold(), 900);
  EXPECT_EQ(Crystals(), 100) << "the same press must not speed it up";
  EXPECT_TRUE(Values().IsLearn());

  Pass(3000);
  // The progress is the part still left, not the part done: 3000 of 3600 seconds are gone.
  EXPECT_NEAR(Values().ProgressNext(), 600.0 / 3600, 1e-6);
  EXPECT_EQ(Values().SecondsLeft(), 600);
  BeAway(300);
  Tick();
  EXPECT_EQ(TimeLeft(), 300);
  // One second before the end, nothing may be granted yet.
  Pass(299);
  Tick();
  EXPECT_EQ(Share("damage"), 0);

  std::vector<std::string> told;
  const auto listening =
      Labs().OnUpgradeLab().Subscribe([&](const LabPropertyKey& key) { told.push_back(key); });
  Pass(1);
  Tick();
  EXPECT_FLOAT_EQ(Share("damage"), 0.1f);
  // Further frames must not announce the level again.
  Tick(5);
  EXPECT_THAT(told, ElementsAre("a", "a")) << "what it grants, and what it shows";
  EXPECT_FALSE(Values().IsLearn());

  // The strength has to come back from the save without a second payment or a second quest event.
  Restart();
  Tick();
  EXPECT_FLOAT_EQ(Share("damage"), 0.1f);
  EXPECT_EQ(Gold(), 900);
  EXPECT_EQ(researches, 1);
}

TEST_F(LabsTest, ATimerIsSavedWithWhatIsReallyLeft) {
  Press();
  BeAway(1000);  // in the second in which it began
  // No frame runs between the two absences, so a timer that was just loaded is saved again
  // unchecked. Both must count: 3600 - 1000 - 1000 = 1600.
  Labs();
  BeAway(1000);  // before its first check
  EXPECT_EQ(TimeLeft(), 1600);
  Tick();
  Pass(1700);
  // 1700 seconds exceed the 1600 left. The save must tell a timer that has run out from one that
  // was never started, or the level would be lost.
  Restart();  // it is over, and nobody has noticed
  Tick();
  EXPECT_EQ(Values().CurrentLevel(), 0);
}

// Without a price among its conditions, the timer starts by itself in the first frame.
TEST_F(LabsTest, FinishingCostsAStepForEachHourBegun) {
  DefineLabs(LabOf("a", {R"({ "conditions": [{ "type": "Timer", "id": "t", "time": 7201 }] })"}));
  Tick();
  // A begun hour costs as much as a full one: 7201 seconds are three steps of 10 crystals, exactly
  // 7200 are two.
  for (const auto& [left, price] : {std::pair(7201, 30), {7200, 20}, {5000, 20}, {600, 10}}) {
    Pass(TimeLeft() - left);
    EXPECT_EQ(Values().PriceAcceleration().value, price) << left;
  }
  // With no step length the price is the time divided by priceSkip: 600 / 10 = 60.
  Config<HubConfig>().labs.timeSkip = 0;
  EXPECT_EQ(Values().PriceAcceleration().value, 60) << "then the price is in seconds per crystal";
  Press();
  // The first press already reached the last level, so this one must neither take crystals nor
  // report a research.
  Press();
  EXPECT_EQ(Crystals(), 40);
  EXPECT_EQ(researches, 1);
  EXPECT_TRUE(Values().IsMaxLevel());
  EXPECT_EQ(Values().NextValue(), "");
}

// The clock is at the end but no frame has closed the research. Finishing is refused with no time
// left, and beginning because no price is on offer, so the press only lets the frame run.
TEST_F(LabsTest, APressInTheSecondInWhichItEndsCostsNothing) {
  Press();
  Pass(3600);
  Press();
  EXPECT_EQ(Crystals(), 100);
  EXPECT_EQ(Gold(), 900);
  EXPECT_EQ(Values().CurrentLevel(), 0);
}

// One gold short of the price. The offer stays on the entity, so it can be bought later.
TEST_F(LabsTest, WithoutItsWholePriceAResearchDoesNotBeginAndNothingIsTaken) {
  Hold(99, 0);
  Press();
  EXPECT_EQ(Labs().CheckResearch(Lab()).refusal, Refusal::NotEnoughMoney);
  EXPECT_EQ(Gold(), 99);
  EXPECT_TRUE(Lab().Has<LabPay>());
  EXPECT_EQ(Labs().GetUpgradeAvailableCount(), 0);
}

// The limit in use here is one research at a time.
TEST_F(LabsTest, TheLearnLimitHoldsTheOthersBack) {
  Tick();
  EXPECT_TRUE(Labs().BeginResearch(Lab("a")));
  // The limit has to see a research that began a moment ago, with no frame in between.
  EXPECT_FALSE(Labs().BeginResearch(Lab("b"))) << "in the same frame";
  Tick();
  Press("b");
  EXPECT_TRUE(Values("b").IsLockedNextLearnDefault());
  EXPECT_EQ(Gold(), 900);

  // Ending "a" makes room for "b", whose two presses begin and end it. Shares of different
  // laboratories add up: 10 + 5 percent.
  Press("a");
  Press("b");
  Press("b");
  EXPECT_EQ(Gold(), 800);
  EXPECT_FLOAT_EQ(Share("damage"), 0.15f);
}

// Gold is enough for both throughout, so the drop to 0 comes from the limit alone.
TEST_F(LabsTest, NoResearchCountsAsAvailableWhileTheLimitIsReached) {
  Tick();
  EXPECT_EQ(Labs().GetUpgradeAvailableCount(), 2);
  Press("a");
  EXPECT_EQ(Labs().GetUpgradeAvailableCount(), 0);
  Press("a");  // ends it
  EXPECT_EQ(Labs().GetUpgradeAvailableCount(), 2);
}

// Level 1 is set while level 0 is still being researched. That research has to end too, or it
// would go on blocking "b".
TEST_F(LabsTest, APromoCodeGivesAllLevelsUpToItsOwnAndEndsTheirResearch) {
  Press();
  Model().SetLevelGlobalUpgrade(1);
  Tick();
  EXPECT_FALSE(Values().IsLearn());
  EXPECT_FALSE(Values("b").IsLockedNextLearnDefault());
  // The first run looks at the live state, the second at what a restart brought back.
  for (int run = 0; run < 2; ++run) {
    EXPECT_FLOAT_EQ(Share("damage"), 0.1f);
    EXPECT_FLOAT_EQ(Share("health"), 0.2f);
    Restart();
    Tick();
  }
  // Buys and finishes level 2, whose 30 percent take the place of the 10 from level 0.
  Press();
  Press();
  EXPECT_FLOAT_EQ(Share("damage"), 0.3f);

  // Levels are held at -2, one below "none reached", and there the laboratory itself counts as
  // closed.
  Model().SetLevelGlobalUpgrade(-5);
  EXPECT_EQ(Model().LevelGlobalUpgrade(), -2);
  EXPECT_FALSE(Model().IsOpenLabGlobal());
}

// Goes up to level 1 and then back to 0, so a price left on the entity from an earlier level would
// show.
TEST_F(LabsTest, ThePriceIsThatOfTheNextLevelHoweverTheLastOneWasReached) {
  const auto costs = [](int gold) {
    return engine::Format(R"({{ "conditions": [{{ "type": "PayCurrency", "id": "{0}", "value": {0} }}] }})",
                          gold);
  };
  DefineLabs(LabOf("a", {costs(1), costs(20), costs(300)}));
  Tick();
  for (const auto& [reached, price] : {std::pair(-1, 1), {1, 300}, {0, 20}}) {
    Model().SetLevelGlobalUpgrade(reached);
    Tick();
    EXPECT_EQ(Labs().CheckResearch(Lab()).price.value, price) << reached;
  }
  // The price is the only condition, so level 1 is reached within the call, without a frame.
  EXPECT_TRUE(Labs().BeginResearch(Lab()));
  EXPECT_EQ(Gold(), 980);
  EXPECT_EQ(Model().LevelGlobalUpgrade(), 1);
}

// The list shrinks and grows again between starts, with "a" at level 1 and researching level 2,
// and "b" finished.
TEST_F(LabsTest, OlderFilesLoseNothing) {
  Model().SetLevelGlobalUpgrade(1);
  Press("b");
  Press("b");
  Press("a");
  Restart();
  // The shorter list caps "a" at level 0 for now. "b" is not in it, and saving writes just the
  // listed laboratories, so its record stays.
  DefineLabs(LabOf("a", {kLevels[0]}));
  Tick();
  EXPECT_EQ(Values().CurrentLevel(), 0);
  EXPECT_EQ(Share("health"), 0);

  // With the full list back, the level, the running research and the 10 + 5 percent must all
  // return.
  Restart();
  DefineLabs(LabOf("a", kLevels) + "," + LabOf("b", {Research("0", Raises("damage", 5))}));
  Tick();
  EXPECT_EQ(Values().CurrentLevel(), 1);
  EXPECT_TRUE(Values().IsLearn());
  EXPECT_FLOAT_EQ(Share("damage"), 0.15f);
}

// Results are compared by address: a search must hand out the very component of that level's
// definition, and null where there is none.
TEST_F(LabsTest, ItsComponentsAreFoundByTypeAndLevel) {
  using Price = TypedTaskComponent<PurchaseLabConditionTask>;
  using Reward = TypedTaskComponent<UnitPropertyUpgradeLabTask>;
  const LabInfo& lab = Model();
  EXPECT_EQ(lab.GetConditionOpenLevelComponent<Price>(1),
            lab.FindLevel(1)->data->conditions->components[0].get());
  EXPECT_EQ(lab.GetUpgradeLevelComponent<Reward>(2), lab.FindLevel(2)->data->components[0].get());
  EXPECT_FALSE(lab.GetConditionOpenLevelComponent<Price>(3) || lab.GetUpgradeLevelComponent<Price>(0));
  EXPECT_FALSE(lab.GetConditionOpenComponent<Price>());
}

// "a" has a fee of 7 for opening, apart from the 100 of its first level, and the main laboratory
// waits for critical chance, which the attack category unlocks.
TEST_F(LabsTest, NoLaboratoryOpensBeforeTheMainOneAndEachPriceIsPaidOnce) {
  const std::string gate = R"({ "type": "UnitProperty", "id": "gate", "propertyKey": "criticalChance" })";
  DefineLabs(LabOf("a", kLevels,
                   R"("conditions": [{ "type": "PayCurrency", "id": "fee", "value": 7 },)" + gate + "],"),
             R"("mainConditions": [)" + gate + "],");
  Tick();
  EXPECT_FALSE(Labs().IsAvailableLabButton());
  // While the main laboratory is closed, not even the opening fee may be on offer.
  EXPECT_FALSE(Lab().Has<LabPay>());
  Upgrades().UpgradeCategory("attack", true);
  Tick();
  EXPECT_TRUE(Labs().IsAvailableLabButton());
  EXPECT_FALSE(Labs().HasOpenAnyLab());
  // Pays the fee alone. 1000 - 7 = 993 shows that the same press did not also buy the level.
  Press();
  EXPECT_TRUE(Labs().HasOpenAnyLab());
  EXPECT_EQ(Gold(), 993);
}

// Conditions are worked through in their order, so the price shows up only after the gate before
// it is met. The laboratory itself is open from the start.
TEST_F(LabsTest, AResearchIsOfferedOnceAllHoldsThatStandsBeforeItsPrice) {
  DefineLabs(LabOf("a", {R"({ "conditions": [
      { "type": "UnitProperty", "id": "gate", "propertyKey": "criticalChance" },
      { "type": "PayCurrency", "id": "fee", "value": 7 }] })"}));
  Tick();
  EXPECT_TRUE(Lab().Has<LabOpenTag>());
  EXPECT_FALSE(Values().IsAvailableUpgrade());
  Upgrades().UpgradeCategory("attack", true);
  Tick();
  EXPECT_TRUE(Values().IsAvailableUpgrade());
}

// No saved node means a first start, and the main laboratory is closed until its conditions are
// checked. Any node, even an empty one, counts as opened before.
TEST_F(LabsTest, AMainLaboratoryWithoutSavingTasksIsOpenWithAnyNode) {
  const engine::Json empty = engine::Json::Object();
  EXPECT_FALSE(MainLabInfo(labConfigs.back(), nullptr).IsOpenLabGlobal());
  EXPECT_TRUE(MainLabInfo(labConfigs.back(), &empty).IsOpenLabGlobal());
}

// Location 5 is the last one passed, so "5" may open, "6" may not, and "1x" is no number and stays
// closed instead of being read as 1.
TEST_F(LabsTest, ALocationOpensOnlyDuringABattle) {
  struct : IGameState {
    bool HasBattle() const override { return true; }
    const BattleProgress* GetBattleInfo() const override { return &battle; }
    std::shared_ptr<IPropertiesInfo> BattleProperties() const override { return nullptr; }
    std::shared_ptr<IPropertiesInfo> MetaProperties() const override { return nullptr; }
    std::span<const TutorialEpisodeInfo> TutorialEpisodes() const override { return {}; }
    int32_t LastPassedLocation() const override { return 5; }
    BattleProgress battle;
  } state;
  const auto offered = DI::Offer<IGameState>(&state);
  const auto behind = [](const std::string& id) {
    return LabOf(id, kLevels,
                 R"("conditions": [{ "type": "LocationWave", "id": "l", "locationId": ")" + id + "\" }],");
  };
  DefineLabs(behind("5") + "," + behind("6") + "," + behind("1x"));
  Tick();
  // The state reports a battle all along, but without a battle entity nothing opens.
  EXPECT_FALSE(Labs().HasOpenAnyLab());
  CreateEntity(Game().GetWorld(), EntityType::Battle);
  Tick();
  EXPECT_TRUE(Lab("5").Has<LabOpenTag>());
  EXPECT_FALSE(Lab("6").Has<LabOpenTag>() || Lab("1x").Has<LabOpenTag>());
}

// Three entries are bad in different ways: an unknown condition type, a file that does not exist,
// and an override that puts text into a price.
TEST_F(LabsTest, UnreadableOnesAreLeftOutAndTheOthersGoOn) {
  DefineLabs(LabOf("misspelt", {R"({ "conditions": [{ "type": "Pay", "value": 5 }], "components": [)" +
                                Raises("health", 50) + "] }"}) +
             R"(, "labs/missing",)" +
             LabOf("unfit", kLevels, R"("overrides": [{ "id": "pay0", "field": "value", "value": "x" }],)") +
             "," + LabOf("a", kLevels, R"("overrides": [{ "id": "pay0", "field": "value", "value": 1 }],)"));
  // The first two fail while the list is read. The override fits the format and fails later, when
  // its laboratory is built, so it is not counted here.
  EXPECT_EQ(faults.size(), 2u);
  Press();
  EXPECT_EQ(std::distance(Labs().Labs().begin(), Labs().Labs().end()), 1);
  EXPECT_EQ(Share("health"), 0);
  EXPECT_EQ(Gold(), 999);
}

// Writes down each attempt and refuses the first few, which makes the order of the attempts
// readable.
struct StubbornReward final : LabUpgradeLevelTask {
  bool TryRun(Entity) override {
    The<std::string>() += name;
    // With refusals at 2 the count goes 1, 0, -1, so the third attempt succeeds; with 0 the first
    // one does.
    return --refusals < 0;
  }
  static void Fields(auto& self, auto& field) {
    field("name", self.name);
    field("refusals", self.refusals);
  }
  std::string name;
  int32_t refusals = 0;
};

TEST_F(LabsTest, RewardsGoOnWithTheOneThatWasNotDone) {
  // The type has to be registered before the definitions are read, as an unknown one would drop
  // the whole laboratory.
  AddTask<StubbornReward>("Stubborn");
  DefineLabs(LabOf("a", {R"({ "components": [{ "type": "Stubborn", "name": "a" },
      { "type": "Stubborn", "name": "b", "refusals": 2 }, { "type": "Stubborn", "name": "c" }] })"}));
  Tick(4);
  // "a" is not repeated while "b" is tried three times, and "c" waits until "b" is done.
  EXPECT_EQ(The<std::string>(), "abbbc");
}

// The latch is part of the save, so a later run knows that the gold was given.
struct GoldReward final : LabUpgradeLevelTask, SavedLatch {
  bool TryRun(Entity) override {
    if (!std::exchange(isComplete, true)) The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft, amount);
    // Reports success even when it was paid before, so that it does not hold up the rewards after
    // it.
    return true;
  }
  static void Fields(auto& self, auto& field) { field("amount", self.amount); }
  double amount = 0;
};

// Many frames and a restart give it every chance to pay twice: 1000 + 50 must stay 1050.
TEST_F(LabsTest, ARewardThatNotesThatItPaidPaysOnce) {
  AddTask<GoldReward>("Gold");
  DefineLabs(LabOf("a", {R"({ "components": [{ "type": "Gold", "id": "gift", "amount": 50 }] })"}));
  Tick(10);
  EXPECT_EQ(Gold(), 1050);
  Restart();
  Tick(10);
  EXPECT_EQ(Gold(), 1050);
}

// ---- Free upgrades ----

struct RandomLabTest : LabsTest {
  // Only damage can be picked. Level 0 is there at once, level 1 is a research.
  void DefineRandom(const std::string& reward = "", int slots = 1) {
    // Built from the real list of properties, so the pick stays certain when properties are added.
    std::vector<std::string> others;
    for (const UnitPropertyView& view : properties->properties) {
      if (view.id != "damage") others.push_back('"' + view.id.Text() + '"');
    }
    const std::string grant =
        engine::Format(R"({{ "type": "PropertyRandomUpgrade", {0} "blackList": [{1}] }})", reward,
                       engine::Join(others, ","));
    const auto trigger = [](int level, int seconds, int count) {
      return engine::Format(
          R"({{ "type": "TimerLabRandomUpgrades", "id": "free{0}", "timeInterval": {1}, "countFree": {2} }})",
          level, seconds, count);
    };
    // Has no conditions, so the frame at the end of this method reaches it and starts its timers
    // of 500 seconds.
    const std::string first =
        R"({ "components": [)" + grant + R"(], "activationTriggers": [)" + trigger(0, 500, slots) + "] }";
    DefineLabs(
        LabOf("a", {first, Research("1", grant, trigger(1, 100, slots + 1))}, "", "RandomUnitPropertyView"));
    Tick();
  }
  // Gives the levels waiting to be taken, not those already applied. Several frames are needed, as
  // each check takes one due timer at most.
  int32_t FreeAfter(int64_t seconds) {
    Pass(seconds);
    Tick(8);
    return Meta().FreeUpgradesInfo().GetLevel("damage");
  }
  void LeaveLevels(int32_t left) {
    const auto damage = Upgrades().GetProperty("damage");
    damage->SetLevel(damage->MaxLevel() - left);
  }
};

// A timer is due only after its end second has passed: nothing at 500, two levels at 501. The slot
// then stays in use, so neither time away nor 5000 more seconds bring another.
TEST_F(RandomLabTest, TheNextTimerStartsWhenTheUpgradeIsTaken) {
  DefineRandom(R"("countLvl": 2,)");
  EXPECT_EQ(FreeAfter(500), 0);
  EXPECT_EQ(FreeAfter(1), 2);
  BeAway(5000);
  EXPECT_EQ(FreeAfter(0), 2);
  EXPECT_EQ(FreeAfter(5000), 2);

  // Taking the upgrade starts a new timer, and time away counts: 400 + 100 is not yet past 500.
  Meta().FreeUpgradesInfo().ApplyRewards("damage");
  BeAway(400);
  EXPECT_EQ(FreeAfter(100), 0);
  EXPECT_EQ(FreeAfter(1), 2) << "two levels were taken, but there is one slot";
}

// Level 0 runs two timers of 500 seconds. Level 1 allows three slots of 100 seconds, so one new
// timer starts while the two running ones keep their end.
TEST_F(RandomLabTest, EverySlotHasItsTimerAndANewLevelCountsAtOnce) {
  DefineRandom("", 2);
  Press();
  Press();
  EXPECT_EQ(FreeAfter(101), 1);
  // At 501 seconds the two older timers are due as well. All three slots now wait for the player,
  // so nothing more can come.
  EXPECT_EQ(FreeAfter(400), 3);
  EXPECT_EQ(FreeAfter(5000), 3);
}

// Asks for three picks with countLvl 3 while damage has a single level left. That level must still
// be given when the other picks find nothing.
TEST_F(RandomLabTest, PicksCountThoughThePoolRunsEmpty) {
  DefineRandom(R"("count": 3, "countLvl": 3,)");
  LeaveLevels(1);
  EXPECT_EQ(FreeAfter(501), 1);
}

// The first timer runs out with nothing to give. Its slot must get a new timer, or the levels
// available later would never be handed out.
TEST_F(RandomLabTest, ASlotThatBroughtNothingIsFreeAgain) {
  DefineRandom();
  LeaveLevels(0);
  EXPECT_EQ(FreeAfter(501), 0);
  LeaveLevels(5);
  EXPECT_EQ(FreeAfter(501), 1);
}

// Level 1 is still ahead, but with damage at its maximum it would bring nothing, so it counts as
// finished everywhere.
TEST_F(RandomLabTest, HeIsNotSoldOnceNothingIsLeftToGive) {
  DefineRandom();
  LeaveLevels(0);
  EXPECT_EQ(Labs().CheckResearch(Lab()).refusal, Refusal::AtMaximum);
  EXPECT_FALSE(Labs().BeginResearch(Lab()));
  EXPECT_EQ(Labs().GetUpgradeAvailableCount() + Labs().LevelsLeftToResearch(), 0);
  EXPECT_TRUE(Values().IsMaxLevel());

  LeaveLevels(1);
  EXPECT_FALSE(Values().IsMaxLevel());
  EXPECT_TRUE(Labs().BeginResearch(Lab()));
  Tick();
  // The pool runs dry after the payment, and the running research must not be shown as complete.
  LeaveLevels(0);
  EXPECT_FALSE(Values().IsMaxLevel()) << "what is paid for goes on";
}

// ---- The tab ----

struct FakeLabTab final : ILabTabController, engine::Referable {
  bool HasItem(Entity lab) const override { return items.contains(lab); }
  bool CreateItem(std::shared_ptr<const ILabValuesViewModel>, Entity lab) override {
    // False while not ready, and for a second row of the same laboratory.
    return isReady && items.insert(lab).second;
  }
  void ReleaseItem(Entity lab) override { items.erase(lab); }
  void UpdateSortingItems() override { ++sortings; }
  void MainUpdate() override {}
  void UpdateButtonCounterText(int32_t value) override { counter = value; }

  std::unordered_set<Entity> items;
  bool isReady = true;
  // Starts at a number no count can have, so that an update to 0 can be told from none.
  int sortings = 0, counter = -1;
};

TEST_F(LabsTest, AShownTabHasARowForEachOpenLaboratory) {
  auto tab = std::make_unique<FakeLabTab>();
  const Entity shown = NewEntity().Replace(ContainerLabReference{tab.get()}).Add<RenderedTag>();
  // The tab refuses its rows in the first frame, so they have to be offered again until it takes
  // them.
  tab->isReady = false;
  Tick();
  tab->isReady = true;
  Tick(3);
  EXPECT_EQ(tab->items.size(), 2u);
  // Sorted once for both rows, and not again in frames that add none.
  EXPECT_EQ(tab->sortings, 1);
  EXPECT_EQ(tab->counter, 2);
  Press();
  EXPECT_EQ(tab->counter, 0) << "one runs, and holds the other back";

  // Replaces the entities under an open tab. The rows must move to the new ones, while the
  // research goes on because the models stay.
  Labs().CreateEntitiesCache();
  Tick();
  EXPECT_THAT(tab->items, testing::UnorderedElementsAre(Lab("a"), Lab("b")));
  EXPECT_TRUE(Values().IsLearn());

  shown.Remove<RenderedTag>().Add<ReleaseViewTag>();
  Tick();
  EXPECT_THAT(tab->items, testing::IsEmpty());
  shown.Add<RenderedTag>();
  Tick();

  // The old tab is deleted before the next frame, while its entity is merely marked. That frame
  // must fill the new tab without calling the old one.
  shown.Add<Destroy>();
  tab = std::make_unique<FakeLabTab>();
  NewEntity().Replace(ContainerLabReference{tab.get()}).Add<RenderedTag>();
  Tick();
  EXPECT_EQ(tab->items.size(), 2u);
}

}  // namespace
}  // namespace Tovaru::Game
