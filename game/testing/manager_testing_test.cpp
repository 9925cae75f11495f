#include "game/testing/economy_testing.h"

namespace Tovaru::Game {
namespace {

TEST_F(EconomyTest, ALatePlayerKeepsWhatHeEarnsOverARestart) {
  Become(TestPlayer::Late);
  EXPECT_GT(Storyline().LastPassedLocation(), 0);
  const double before = Shopping().GetCurrencyValue(CurrencyType::Hard);
  EXPECT_GT(before, 0);
  Shopping().AddCurrency(CurrencyType::Hard, 5);
  Restart(90);
  EXPECT_EQ(FindThe<ShoppingManager>(), nullptr);
  EXPECT_EQ(Shopping().GetCurrencyValue(CurrencyType::Hard), before + 5);
  EXPECT_EQ(Time().OfflineTime(), 90);
}

}  // namespace
}  // namespace Tovaru::Game
