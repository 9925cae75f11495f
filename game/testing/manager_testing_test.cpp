#include "game/testing/manager_testing.h"

#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Game {
namespace {

TEST_F(ManagerTest, ALatePlayerKeepsWhatHeEarnsOverARestart) {
  auto shop = [this]() -> ShoppingManager& { return Manager<ShoppingManager>(State<CurrenciesState>()); };
  Become(TestPlayer::Late);
  EXPECT_GT(Storyline().LastPassedLocation(), 0);
  const double before = shop().GetCurrencyValue(CurrencyType::Hard);
  EXPECT_GT(before, 0);
  shop().AddCurrency(CurrencyType::Hard, 5);
  Restart(90);
  EXPECT_EQ(DI::Get<ShoppingManager>(), nullptr);
  EXPECT_EQ(shop().GetCurrencyValue(CurrencyType::Hard), before + 5);
  EXPECT_EQ(Time().OfflineTime(), 90);
}

}  // namespace
}  // namespace Tovaru::Game
