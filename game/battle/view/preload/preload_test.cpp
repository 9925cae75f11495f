/*
 * Tests the preload in a staged battle and checks the game's own content with it. The first tests
 * cover failing and repeating a preload and the walk through summoned units. The content tests
 * load every look in the configuration and compare its skeletons, animations and events with what
 * views and skills ask for. They read real data, so a changed look or skill can break them without
 * any change to code.
 */
#include "engine/render/skeletons.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/testing/staged_battle.h"
#include "game/battle/view/animation/animation_actions.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/animation/death_falls.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using engine::skeletal::SkeletonData;
using testing::ElementsAre;

using PreloadTest = StagedBattleTest;

TEST_F(PreloadTest, AFailedPreloadCanBeTriedAgainAndASecondOneLoadsNothing) {
  const auto& castle = Kind("units/castle");
  // Each round breaks a different asset for the same unit and the same manager, so a failure that
  // was remembered would spoil the next attempt.
  for (const char* broken : {"defender_back", "battle/units/castle"}) {
    The<engine::AssetGate>().FailNext(broken);
    EXPECT_THROW(Preload(castle, kPlayer), std::exception) << broken;
  }
  Preload(castle, kPlayer);
  // The rehearsal only marks its projectiles with Destroy, so a step has to pass before the world
  // can be empty.
  Step();
  EXPECT_EQ(world.Count(), 0u) << "nothing is left of the rehearsal";

  // While the gate holds loads back, a preload can be done at once only if it takes everything
  // from what is already there.
  The<engine::AssetGate>().Hold("");
  EXPECT_TRUE(Preloaded().Preload({std::make_shared<UnitInfo>(&castle, true)}).IsDone());
  // This unit has no look, so GetTemplate throws before it asks the shelf for anything.
  EXPECT_THROW(Preload(Kind(R"({ "id": "faceless" })"), kEnemy), std::runtime_error);
}

TEST_F(PreloadTest, SummonsAreFoundThroughAllLevelsAndCirclesEnd) {
  // Defines a unit with a single skill. The text goes between the brackets of actionsOnExecute, so
  // it can hold several actions separated by commas.
  auto summoner = [&](const std::string& id, const std::string& action) {
    return Define<UnitBlueprintData>(R"({ "id": ")" + id + R"(", "skills": [{ "activationTriggers": [],
      "executionConditions": [], "actionsOnCancel": [], "actionsOnExecute": [)" +
                                         action + "] }] }",
                                     id);
  };
  // The slime summons itself, which is the circle that the walk has to leave.
  summoner("slime", R"({ "type": "SummonUnit", "unit": "slime" },
                       { "type": "SummonUnitRadiusLimit", "unit": "units/castle" })");
  // The witch summons only from an event of her animation, so the walk must look inside events
  // too.
  const auto* witch = summoner("witch", R"({ "type": "PlayAnimation", "animationEvents": [
    { "type": "AnimationEvent", "eventKey": "hit", "actionsOnEvent": [{ "type": "SummonUnit", "unit": "slime" }] }] })");
  std::vector<std::string> ids;
  for (const auto& unit :
       UnitTemplatesPreloader::GetSummonedUnits({std::make_shared<UnitInfo>(witch, false)}))
    ids.push_back(unit->Id());
  // The witch is not in the list, as nobody summons her. Her event gives the slime; its own
  // summons is a repeat and is dropped; then come the castle and, through its slot, the defender.
  // A list that is too short would be filled up with empty names and fail below.
  ids.resize(3);  // whatever the game's castle summons in turn
  EXPECT_THAT(ids, ElementsAre("slime", "castle", "defender"));
}

// All looks and units of the game, as a battle would load them.
class LooksContentTest : public StagedBattleTest {
 protected:
  std::shared_ptr<const RigInfo> Load(const RigData& look) {
    const auto loading = Preloaded().Rigs().GetRigInfoAsync(&look);
    // A test cannot await, so it keeps the driver running until the task is done and only then
    // asks for the result.
    driver.WaitUntil([&] { return loading.IsDone(); }, look.id);
    return loading.Result();
  }

  // All variants of an animation, in both skeletons.
  static std::vector<std::shared_ptr<const engine::skeletal::Animation>> Variants(const RigInfo& look,
                                                                                  AnimationType type) {
    std::vector<std::shared_ptr<const engine::skeletal::Animation>> found;
    const auto& initializer = Animation::GetInitializer(look.data.useCastleInitializer);
    for (const std::string& name : initializer.GetDirectionAnimationNames(look.animations.at(type))) {
      for (const auto& skeleton : {look.frontSkeleton, look.backSkeleton}) {
        const auto animation = skeleton->FindAnimation(name);
        EXPECT_TRUE(animation) << skeleton->name << " has no animation " << name;
        // A missing animation is reported but left out, so callers can use each entry without a
        // check.
        if (animation) found.push_back(animation);
      }
    }
    return found;
  }

  // A location may give an enemy the look of any figure, and the player may give a building any defenders.
  void ExpectEventsInAllFigures(const PlayAnimationTask& task, const std::string& skill) {
    for (const RigData& look : looks.rigsData) {
      if (look.useCastleInitializer) continue;
      // The list shares ownership of its animations, so it does not depend on the loaded look
      // staying alive during the loop.
      for (const auto& animation : Variants(*Load(look), task.AniKey())) {
        for (const auto& event : task.Events()) {
          for (const std::string& key : event->EventKeys()) {
            // A key only has to be part of an event's name: "hit" would be met by an event called
            // "on_hit".
            EXPECT_TRUE(
                std::any_of(animation->events.begin(), animation->events.end(),
                            [&](const auto& raised) { return raised.name.find(key) != std::string::npos; }))
                << skill << " waits for " << key << ", which " << animation->name << " of " << look.id
                << " lacks";
          }
        }
      }
    }
  }

  const UnitsViewConfig& looks = *configs.GetConfig<UnitsViewConfig>();
};

TEST_F(LooksContentTest, EveryLookHasWhatItsViewAsksFor) {
  std::set<std::string> ids;
  for (const RigData& data : looks.rigsData) {
    SCOPED_TRACE(data.id);
    // RigsPreloader keeps looks by id, so of two looks with the same id the second would be given
    // what was loaded for the first.
    EXPECT_TRUE(ids.insert(data.id).second);
    const auto look = Load(data);
    for (auto type : {AnimationType::Idle, AnimationType::Run, AnimationType::Attack, AnimationType::Death}) {
      // Binds buildings only; for a figure the condition holds whatever events it has.
      for (const auto& animation : Variants(*look, type))
        EXPECT_TRUE(!data.useCastleInitializer || animation->events.empty()) << "its defenders raise them";
    }
    for (const SkeletonData* skeleton : {look->frontSkeleton.get(), look->backSkeleton.get()}) {
      for (const char* slot : {"head-slot", "shot-slot", "hit-slot"})
        EXPECT_GE(skeleton->FindSlot(slot), 0) << slot;
      for (const ItemData& item : data.itemSlots.itemDatas)
        EXPECT_GE(skeleton->FindSlot(item.separatorSlotName), 0);
      for (const BoneData& bone : data.itemSlots.boneDatas) EXPECT_GE(skeleton->FindBone(bone.equipBone), 0);
    }
    for (bool isPlayer : {true, false}) {
      const std::string& skin = look->GetSkinName(SkinType::Default, isPlayer);
      // A skin may be absent, but then from both skeletons. The negations compare whether it is
      // there, not the pointers.
      EXPECT_EQ(!look->frontSkeleton->FindSkin(skin), !look->backSkeleton->FindSkin(skin)) << skin;
    }
    // A building needs both bones and items, while a figure may have one of these lists but not
    // both.
    EXPECT_EQ(data.useCastleInitializer,
              !data.itemSlots.boneDatas.empty() && !data.itemSlots.itemDatas.empty());

    // There is no blueprint here, so the look comes from rigId alone. The preload then also proves
    // that the look's template is a unit's.
    const auto unit = std::make_shared<UnitInfo>(nullptr, true, data.id);
    unit->rigId = data.id;
    Finish(Preloaded().UnitsView().Preload({unit}));
  }
}

TEST_F(LooksContentTest, EveryUnitHasALookAFallAndTheEventsOfItsSkills) {
  The<BlueprintStore>().ForEach([&](const std::string& name, const BlueprintData& data) {
    if (const auto* unit = dynamic_cast<const UnitBlueprintData*>(&data)) {
      // Such a unit stands for things on the ground.
      if (unit->mainClass == ClassType::None && unit->skills.empty()) return;
      const RigData* look = looks.FindRig(DefaultRigIdOf(*unit));
      // ASSERT leaves only this call of the lambda, so the blueprints after it are still checked.
      ASSERT_TRUE(look) << name << " has no look";
      const auto* slot = unit->GetComponent<EquipSlotUnitRigComponent>();
      // A look must be a building's exactly when the unit has a slot whose rig can be found.
      EXPECT_EQ(look->useCastleInitializer, slot && looks.FindRig(slot->idRig)) << name << ": defenders";
      // No record, or one without a type, is fine; a type that is named must be a known fall.
      const auto* death = unit->GetComponent<RecordComponent<DeathEffectData>>();
      EXPECT_TRUE(!death || death->record.typeDeath.empty() ||
                  Animation::FindDeathFall(death->record.typeDeath))
          << name << " names no fall";
    }
    const auto* skill = dynamic_cast<const SkillBlueprintData*>(&data);
    if (!skill) return;
    // Every animation of a skill is held against all figures. This stays affordable because looks
    // loaded for one skill come from the preloader's map for the next.
    for (const auto& task : ActionTasksContainer(skill->actionsOnExecute->components, {})) {
      if (const auto* animation = dynamic_cast<const PlayAnimationTask*>(task.get()))
        ExpectEventsInAllFigures(*animation, skill->id);
    }
  });
}

}  // namespace
}  // namespace Tovaru::Game
