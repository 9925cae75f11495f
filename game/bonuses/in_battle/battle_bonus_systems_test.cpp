/*
 * Runs the whole group of systems on a small world with a real bonus manager, and checks what
 * becomes of the castle, the units and the offers. The fixture is itself the panel, so it records
 * each offer instead of showing it. Most steps put one choice into the world and run one frame.
 */
#include "game/bonuses/in_battle/battle_bonus_systems.h"

#include <gtest/gtest.h>

#include <list>

#include "foundation/base/di.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/identity.h"
#include "game/meta/battle_bonuses/bonus_manager.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using Data = TypeRewardData;

struct BattleBonusSystemsTest : testing::Test, IBonusContainer {
  BattleBonusSystemsTest() {
    The<DInjector>().CreateCompositionRoot(DITag::core);
    // Three kinds are on offer, so that excluding two of them leaves exactly one to be drawn.
    config.bonusItems.emplace_back().rewards = {Of(TypeReward::MultiShot, {}),
                                                Of(TypeReward::DoubleAttack, {}), Of(TypeReward::Heal, {})};
    DI::Add<BonusManager>(&manager.emplace(config));
    DI::Add<IBonusContainer>(this);
    Systems::CreateBonusSystem(group);
    group.Init(world);
  }
  void ShowBonus(std::vector<const RewardBonus*> choices, World&) override { offers.push_back(choices); }

  static RewardBonus Of(TypeReward kind, std::vector<RewardBonus::RewardData> data) {
    RewardBonus reward;
    reward.typeReward = kind;
    reward.data = std::move(data);
    return reward;
  }
  // The handle is returned after the frame, so a test can see whether the choice was used up.
  Entity Choose(TypeReward kind, std::vector<RewardBonus::RewardData> data) {
    const Entity choice =
        world.Create().Replace(BonusReward{&chosen.emplace_back(Of(kind, std::move(data)))});
    group.Run();
    return choice;
  }
  Entity AddUnit(float x, float health) {
    return world.Create().Add<UnitTag>().Replace(Position{{x, 0, 0}}).Replace(Health(health));
  }

  engine::Context context;
  BonusConfig config;
  std::optional<BonusManager> manager;
  // A list keeps its elements in place as it grows, so the pointers held by earlier choices stay
  // valid.
  std::list<RewardBonus> chosen;
  std::vector<std::vector<const RewardBonus*>> offers;
  World world;
  SystemGroup group;
  // It starts with 50 of 100 health and a power of 10; the numbers in the tests follow from these.
  Entity castle =
      AddUnit(0, 0).Add<CastleTag>().Add<PlayerTag>().Replace(Health(100, 0.5f)).Replace(Power(10));
};

TEST_F(BattleBonusSystemsTest, AChoiceChangesTheCastleOnce) {
  EXPECT_FALSE(Choose(TypeReward::Heal, {{Data::HP, 20}}).IsAlive());
  EXPECT_TRUE(Choose(TypeReward::SoftCurrency, {}).IsAlive());
  // 50 and the 20 healed; the currency adds nothing and its entity lives on.
  EXPECT_EQ(castle.Get<Health>().currentValue, 70);

  float told = 0;
  const auto listening = manager->OnAddHP().Subscribe([&](float health) { told += health; });
  Choose(TypeReward::HP, {{Data::HP, 30}});
  Choose(TypeReward::Power, {{Data::Damage, 5}});
  EXPECT_EQ(castle.Get<Health>().totalValue, 130);
  EXPECT_EQ(castle.Get<Power>().value, 15);
  EXPECT_EQ(told, 30);
}

TEST_F(BattleBonusSystemsTest, SecondShotsAreNotOfferedAgain) {
  Choose(TypeReward::MultiShot, {{Data::Procent, 0.25f}});
  Choose(TypeReward::DoubleAttack, {{Data::Procent, 0.5f}, {Data::Delay, 200.9f}});
  EXPECT_EQ(castle.Get<BonusMultiShot>().percent, 0.25f);
  EXPECT_EQ(castle.Get<BonusDoubleAttack>().delay, 200);

  world.Create().Add<CheckBonusTag>();
  group.Run();
  // The request is still there, but a second frame must not repeat the offer.
  group.Run();
  ASSERT_EQ(offers.size(), 1u);
  ASSERT_EQ(offers[0].size(), 1u);
  EXPECT_EQ(offers[0][0]->typeReward, TypeReward::Heal);
}

TEST_F(BattleBonusSystemsTest, AKillExplodesAndHeals) {
  Choose(TypeReward::ExplosionEnemy, {{Data::Radius, 2}, {Data::Damage, 3}});
  Choose(TypeReward::LifestealForKill, {{Data::HP, 0.5f}});
  // The blast is centred at 1 with radius 2. The weak and the strong unit are 1 away and lose 3
  // times 10, which leaves 0 and 70. The far one is exactly 2 away and keeps all its health.
  const Entity killed = AddUnit(1, 40), weak = AddUnit(2, 30), strong = AddUnit(0, 100),
               far = AddUnit(3, 100);
  manager->BonusHandler(killed, world);
  group.Run();
  // A second frame shows that a kill counts once: otherwise the strong unit would be down to 40.
  group.Run();
  EXPECT_TRUE(weak.Has<TakeBonusExplosionDamageTag>());
  EXPECT_EQ(strong.Get<Health>().currentValue, 70);
  EXPECT_EQ(far.Get<Health>().currentValue, 100);
  // 50 and half of the 40 health of the killed unit.
  EXPECT_EQ(castle.Get<Health>().currentValue, 70);
}

}  // namespace
}  // namespace Tovaru::Game
