/*
 * Rewards are read from short texts and checked for the record type chosen, for the faults
 * reported and for the text written back.
 */
#include "game/core/configs/rewards.h"

#include <gtest/gtest.h>

namespace Tovaru::Game {
namespace {

RewardPtr ReadReward(const char* text) { return engine::Read<RewardPtr>(engine::Json::Parse(text)); }

TEST(RewardsTest, AreToldApartByTheirNumber) {
  const RewardPtr money = ReadReward(R"({ "currency": 1, "amount": 2.5 })");
  // The time is above 2147483647, so it would not survive a 32-bit field. The required "time_coef"
  // is absent, and the reward is read all the same.
  const RewardPtr hero =
      ReadReward(R"({ "reward_type": 12, "hero_key": "archer", "level": 3, "time": 5000000000 })");
  EXPECT_EQ(dynamic_cast<const CurrencyReward&>(*money).amount, 2.5);
  EXPECT_EQ(dynamic_cast<const TemporaryHeroReward&>(*hero).time, 5000000000);
  EXPECT_EQ(engine::NameOf(hero->Type()), "TemporaryHero");
  // Type 3 has a name but no record, 13 is past the last type, and the other two are not objects.
  for (const char* none : {R"({ "reward_type": 3 })", R"({ "reward_type": 13 })", "5", "null"}) {
    EXPECT_EQ(ReadReward(none), nullptr) << none;
  }
}

TEST(RewardsTest, OnlyContentIsToldThatThereIsNoSuchReward) {
  const engine::Json unknown = engine::Json::Parse(R"({ "reward_type": 13 })");
  RewardPtr reward;
  // Only the first reading is strict; the other has the default that served files get.
  engine::Reading content(true), served;
  engine::ReadInto(unknown, reward, content);
  ASSERT_EQ(content.faults.size(), 1u);
  EXPECT_EQ(content.faults[0].message, "no record has this \"reward_type\"");
  engine::ReadInto(unknown, reward, served);
  EXPECT_TRUE(served.faults.empty()) << "the rest of a file for newer games would be lost";
}

TEST(RewardsTest, AreWrittenAsTheyAreRead) {
  const char* text = R"({"amount":7,"type":1,"reward_type":8})";
  // The record's own fields come first, in the order of Fields, and "reward_type" is added last.
  EXPECT_EQ(engine::Write(ReadReward(text)).Write(), text);
}

}  // namespace
}  // namespace Tovaru::Game
