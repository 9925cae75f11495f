/*
 * Each test sets up units, gives the invoker a skill with filters and orderings written as data,
 * lets one tick pass and compares whom the skill has found. The search thus runs through the real
 * systems, and the tasks are never called directly. Units that no ordering tells apart are
 * expected in the order they were added, so the order of the AddFighter calls matters to the
 * results.
 */
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/target_search.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::IsEmpty;

// An invoker whose skill searches with what each test writes.
class TargetFiltersTest : public BattleTest {
 protected:
  Entity AddFighter(Side side = kEnemy, float health = 100) {
    // Fighters stand in a row one unit apart: the invoker at (1, 0), the next at (2, 0) and so on,
    // so who is added later is farther from the invoker.
    return AddUnit(R"({ "components": [{ "type": "Health", "value": )" + std::to_string(health) + "}] }",
                   {float(++count), 0}, side);
  }
  std::vector<Entity> Find(const std::string& filters, const std::string& orderings = "") {
    // permanentUpdate makes the search run in the tick without the skill being executed. Each call
    // adds another skill, and the earlier ones stay on the invoker and go on searching.
    Entity skill = AddSkill(invoker, R"({ "type": "FindTarget", "permanentUpdate": true,
      "targetFilters": [)" + filters + R"(], "targetOrderings": [)" +
                                         orderings + "] }");
    Tick(0.01f);
    return skill.Get<Targets>().All();
  }

  // This has to be declared before invoker, whose initializer already counts it up through
  // AddFighter.
  int count = 0;
  Entity invoker = AddFighter(kPlayer);
};

TEST_F(TargetFiltersTest, FiltersLookAtWhatTargetsAre) {
  Entity plain = AddFighter(), bleeding = AddFighter().Add<AddBloodEffectTag>();
  Entity castle = AddFighter().Add<CastleTag>().Add<MainCastleTag>();
  Entity summon = AddFighter().Add<CastleSummonTag>();
  Entity friendly = AddFighter(kPlayer);
  Entity buff = AddEntity().Replace(EffectsContainer{{}, friendly}).Add<BuffTag>();
  // This effect has neither tag and must count neither as a buff nor as a debuff; so the Debuff
  // case below finds nobody.
  friendly.Get<ActiveEffects>().AddEffect(AddEntity().Replace(EffectsContainer{{}, friendly}));
  friendly.Get<ActiveEffects>().AddEffect(buff);

  struct Case {
    const char* filter;
    std::vector<Entity> found;
  };
  // Several filters in one case must all pass. The bare "Blood" stands for isHas false, and the
  // bare "Squad" for Allied, which includes the invoker itself.
  for (const Case& c : std::initializer_list<Case>{
           {R"({ "type": "Blood", "isHas": true })", {bleeding}},
           {R"({ "type": "Blood" }, { "type": "Squad", "conflictSide": "Enemy" })", {plain, castle, summon}},
           {R"({ "type": "Castle" })", {castle}},
           {R"({ "type": "MainCastle" })", {castle}},
           {R"({ "type": "Summons" })", {summon}},
           {R"({ "type": "Squad" })", {invoker, friendly}},
           {R"({ "type": "Squad" }, { "type": "Invoker", "filterType": "ExcludeInvoker" })", {friendly}},
           {R"({ "type": "Invoker", "filterType": "OnlyInvoker" })", {invoker}},
           {R"({ "type": "HasEffects", "filterType": "Buff" })", {friendly}},
           {R"({ "type": "HasEffects", "filterType": "Debuff" })", {}},
       })
    EXPECT_EQ(Find(c.filter), c.found) << c.filter;

  buff.Destroy();
  // The friendly unit still has the untagged effect, which alone must not let it pass.
  EXPECT_THAT(Find(R"({ "type": "HasEffects", "filterType": "Buff" })"), IsEmpty());
}

class FaultyFilterTask final : public TargetFilterTask {
  bool Check(Entity, Entity) override { throw std::runtime_error("broken"); }
};

TEST_F(TargetFiltersTest, AFailingFilterCostsOnlyItsOwnSkill) {
  AddTask<FaultyFilterTask>("Faulty");
  AddSkill(invoker, R"({ "type": "FindTarget", "permanentUpdate": true, "targetOrderings": [],
    "targetFilters": [{ "type": "Faulty" }] })");
  // Both skills belong to the same invoker and search in the same tick. Without filters everybody
  // passes, and the invoker is the only unit here.
  EXPECT_THAT(Find(""), ElementsAre(invoker));
}

// Its projectile counts as the invoker.
TEST_F(TargetFiltersTest, FiltersLookAtWhatTheInvokerHasJustDone) {
  Entity scratched = AddFighter(kEnemy, 20), wounded = AddFighter(kEnemy, 20),
         killed = AddFighter(kEnemy, 20);
  Entity hurtByOther = AddFighter(kEnemy, 20);
  Entity bow = AddSkill(invoker);
  Entity arrow = AddEntity().Replace(Invoker{invoker}).Replace(ParentSkill{bow});
  Entity hit = AddSkill(arrow);
  auto find = [&](const std::string& filter) {
    // Every call hurts them anew, so they start again from 20 and the amounts mean the same each
    // time.
    for (Entity unit : {scratched, wounded, killed, hurtByOther}) unit.Get<Health>().SetValue(20);
    // The scratched one has 15 left and would have 10 after the same again; the wounded one has 9
    // left and would have -2, so only the latter is predicted to die.
    hit.Replace(CreateChangeHealth{{{scratched, -5}, {wounded, -11}, {killed, -20}}});
    // The invoker here is another fighter, so hurtByOther must be missing from each result
    // although it loses all its health.
    AddEntity().Replace(Invoker{AddFighter()}).Replace(CreateChangeHealth{{{hurtByOther, -20}}});
    return Find(filter);
  };
  EXPECT_THAT(find(R"({ "type": "DamageInvoker" })"), ElementsAre(scratched, wounded, killed));
  EXPECT_THAT(find(R"({ "type": "PredictionDeathByInvoker" })"), ElementsAre(wounded, killed));
  EXPECT_THAT(find(R"({ "type": "DeathByInvoker" })"), ElementsAre(wounded, killed));
}

TEST_F(TargetFiltersTest, LaterOrderingsBreakTheTiesOfEarlierOnes) {
  Entity near = AddFighter(), middle = AddFighter(kEnemy, 50), far = AddFighter();
  const std::string enemies = R"({ "type": "Squad", "conflictSide": "Enemy" })";
  const std::string health = R"({ "type": "OrderByHealth", "orderingType": "Descending" })";
  // near and far tie at 100 and keep the order in which they were added; middle has 50 and comes
  // last.
  EXPECT_THAT(Find(enemies, health), ElementsAre(near, far, middle));
  // Now distance settles the tie: far is 3 away from the invoker and near 1. middle stays last,
  // because health is the earlier ordering.
  EXPECT_THAT(Find(enemies, health + R"(, { "type": "OrderByDistance", "orderingType": "Descending" })"),
              ElementsAre(far, near, middle));

  Entity archer = AddUnit(R"({ "skills": [{ "components": [{ "type": "Range", "range": 3 }],
    "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] }] })",
                          {0, 0}, kEnemy);
  // The archer was added last, so only its range of 3 can bring it to the front; the others tie at
  // 0.
  EXPECT_THAT(Find(enemies, R"({ "type": "OrderByRange", "orderingType": "Descending" })"),
              ElementsAre(archer, near, middle, far));
  // The order is left to chance, so only the set of units can be checked.
  EXPECT_THAT(Find(enemies, R"({ "type": "OrderByRandom" })"),
              testing::UnorderedElementsAre(archer, near, middle, far));
}

}  // namespace
}  // namespace Tovaru::Game
