/*
 * Checks that hard currency added before a restart is still there afterwards, and that the 90
 * given to Restart() comes back as the offline time.
 */
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {
namespace {

TEST_F(EconomyTest, ALatePlayerKeepsWhatHeEarnsOverARestart) {
  Become(TestPlayer::Late);
  EXPECT_GT(Storyline().LastPassedLocation(), 0);
  const double before = Money().GetCurrency(CurrencyType::Hard);
  EXPECT_GT(before, 0);
  Money().AddCurrency(CurrencyType::Hard, 5);
  Restart(90);
  EXPECT_EQ(FindThe<MetaCurrencyManager>(), nullptr);
  EXPECT_EQ(Money().GetCurrency(CurrencyType::Hard), before + 5);
  EXPECT_EQ(Time().OfflineTime(), 90);
}

}  // namespace
}  // namespace Tovaru::Game
