/*
 * Builds small groups of related entities, ends one of them and checks who is left. Two cases mark
 * an entity and let Tick run the systems that spread the mark and destroy; the last one calls the
 * list's own methods and needs no frame.
 */
#include "game/battle/ecs/teardown.h"

#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using TeardownTest = BattleTest;

TEST_F(TeardownTest, AnEntityGoesWithAllThatBelongsToIt) {
  Entity unit = AddEntity();
  std::vector<Entity> all{unit};
  for (int i = 0; i < 3; ++i) {
    Entity skill = AddEntity(), timer = AddEntity();
    skill.Get<RelatedEntities>().Add(timer);
    unit.Get<RelatedEntities>().Add(skill);
    all.insert(all.end(), {skill, timer});
  }
  Entity gone = AddEntity();
  // Put in directly and destroyed afterwards, with no later Add or Remove to sweep it out. The
  // walk has to step over a dead entry and still reach the skills behind it.
  unit.Get<RelatedEntities>().entities.insert(unit.Get<RelatedEntities>().entities.begin(), gone);
  gone.Destroy();

  unit.Add<Destroy>();
  Tick(0.1f);
  for (Entity entity : all) EXPECT_FALSE(entity.IsAlive());

  Entity next = AddEntity();
  // Only ids are compared: the old handle shares its id with the new entity and still counts as
  // dead.
  const auto had = std::find_if(all.begin(), all.end(), [&](Entity each) { return each.Id() == next.Id(); });
  ASSERT_NE(had, all.end()) << "ids are used again";
  EXPECT_EQ(ShortEntityName(*had), "Entity-NonAlive");
  EXPECT_EQ(ShortEntityName({}), "Entity-Null");
  EXPECT_EQ(ShortEntityName(next),
            "Entity-" + std::to_string(next.Id()) + ":" + std::to_string(next.Generation()));
}

TEST_F(TeardownTest, EntitiesThatBelongToEachOtherGoToo) {
  Entity one = AddEntity(), two = AddEntity();
  one.Get<RelatedEntities>().Add(two);
  two.Get<RelatedEntities>().Add(one);
  one.Add<Destroy>();
  Tick(0.1f);
  EXPECT_FALSE(one.IsAlive());
  EXPECT_FALSE(two.IsAlive());
}

TEST_F(TeardownTest, TheListForgetsWhoIsGone) {
  Entity owner = AddEntity(), kept = AddEntity(), removed = AddEntity(), gone = AddEntity();
  auto& related = owner.Get<RelatedEntities>();
  for (Entity entity : {kept, kept, removed, gone}) related.Add(entity);
  gone.Destroy();
  related.Remove(removed);
  EXPECT_THAT(related.entities, testing::ElementsAre(kept));
  kept.Destroy();
  // Add sweeps out kept, which died while listed.
  related.Add(removed);
  EXPECT_THAT(related.entities, testing::ElementsAre(removed));
}

}  // namespace
}  // namespace Tovaru::Game
