#pragma once
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/meta/currencies/currencies_state.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/testing/live_ops_testing.h"
#include "game/testing/manager_testing.h"
#include "game/testing/navigation_testing.h"

namespace Tovaru::Game {

class AnalyticsManager;
class ChestsManager;
class GoldBonusManager;
class HeroesManager;
class HeroesState;
class NewBoardManager;
class RewardsManager;
class SlotManager;
class StatusManager;

// The wallet, the rewards and the army, each made with what it needs when it is first asked for.
class EconomyTest : public ManagerTest {
 protected:
  using DailyLoginFeature = GameCore::Features::DailyLogin::DailyLoginFeature;

  EconomyTest();

  ShopState& Shop();  // with its parts read
  ShoppingManager& Shopping();
  MetaCurrencyManager& Money();
  AnalyticsManager& Analytics();
  NewBoardManager& NewBoard();
  HeroesManager& Heroes();
  SlotManager& Slots();
  ChestsManager& Chests();
  GoldBonusManager& GoldBonus();
  StatusManager& Status();
  RewardsManager& Rewards();  // makes all of these, and ends their start

  double Gold() { return Money().GetCurrency(CurrencyType::Soft); }
  double Crystals() { return Money().GetCurrency(CurrencyType::Hard); }
  void Hold(double gold, double crystals);  // the player has exactly this; before anything is asked for
  void SetTotalTime(int64_t seconds);       // of the game's clock, which stands still otherwise

  FakeLiveOps& liveOps = Add<FakeLiveOps>();
  DailyLoginFeature& dailyLogin = Add<DailyLoginFeature>();
  FakeNavigation screens;

 private:
  ShopState& UnreadShop();
  HeroesState& OpenHeroes();
};

}  // namespace Tovaru::Game
