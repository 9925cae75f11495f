/*
 * Checks the lookup of enemy factors, and the stars that a rarity starts with.
 */
#include "game/battle/combat/stats/unit_factors.h"

#include <gmock/gmock.h>

namespace Tovaru::Game::FactorUnits {
namespace {

using Components::ClassType;

TEST(UnitFactorsTest, HasOneFactorForEachPropertyOfAClass) {
  // "Fast" is split over two blocks on purpose: health stands in one of them and is found, while
  // damage stands in both and must throw instead of giving 1 or 2.
  const auto config = engine::Read<UnitsFactorsConfig>(engine::Json::ParseContent(R"({ "factorUnits": [
    { "class": "Fast", "factors": [{ "key": "health", "value": 0.5 }, { "key": "damage", "value": 1 }] },
    { "class": "Fast", "factors": [{ "key": "damage", "value": 2 }] }] })"));
  EXPECT_EQ(config.GetFactor(ClassType::Fast, UnitPropertyKeys::health), 0.5f);
  EXPECT_THROW(config.GetFactor(ClassType::Fast, UnitPropertyKeys::damage), std::invalid_argument)
      << "two of them";
  EXPECT_THROW(config.GetFactor(ClassType::Boss, UnitPropertyKeys::health), std::invalid_argument) << "none";
}

TEST(RarityTest, GivesTheFirstStars) {
  EXPECT_EQ(Components::GetDefaultStardom(Components::Rarity::Rare), 3);
  EXPECT_EQ(Components::GetDefaultStardom(Components::Rarity(5)), 0) << "a mixture is none";
}

}  // namespace
}  // namespace Tovaru::Game::FactorUnits
