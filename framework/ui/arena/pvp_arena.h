/*
 * Plain data, settings and one abstract interface through which a game can offer energy for ads,
 * hard currency or a shop purchase. The only logic is the comparison of leagues. Ads and shop
 * purchases report through a pair of callbacks, while two events tell listeners when to ask the
 * restorer again.
 */
#pragma once
#include "engine/core/event.h"
#include "foundation/base/callbacks.h"

// What alerts and panels know of an arena in which players fight each other. This game has none.

namespace Tovaru::GameCore::Features::PVPArena {

struct PVPArenaLeagueChange {
  int32_t CurrentLeague = 0, CurrentPoints = 0, PreviousLeague = 0, PreviousPoints = 0;

  // Points do not count: from league 3 with 120 points to league 3 with 90, neither this nor
  // DroppedDown is true.
  bool RisenUp() const { return CurrentLeague > PreviousLeague; }
  bool DroppedDown() const { return CurrentLeague < PreviousLeague; }
};

// Left as it is, this leaves out the league change, which a caller has to ask for.
struct PVPArenaEventProcessingOptions {
  bool ShowSeasonEnd = true, ShowOfflineBattles = true, ShowLeagueChange = false, Force = false;
};

struct PVPArenaOfflineBattleItem {};

struct PVPArenaFeatureConfig {
  bool autoSync = true;
  int64_t syncInterval = 60;  // seconds

  static void Fields(auto& self, auto& field) {
    field("autoSync", self.autoSync);
    field("syncInterval", self.syncInterval);
  }
};

// The ways in which a game gives the player energy for more fights.
class IPVPArenaEnergyRestorer {
 public:
  virtual ~IPVPArenaEnergyRestorer() = default;

  // Handed out by reference, so the implementation must own the event and keep it while others
  // listen.
  virtual const engine::Event<>& AdsBecomeAvailable() const = 0;
  virtual bool CanRestoreWithAds() const = 0;
  virtual bool AdsAvailable() const = 0;
  virtual void ShowAds(Block<> done, FailBlock failed) = 0;
  virtual void TryToLoadAds() = 0;

  // Only a check and a price: nothing in this interface spends the currency, so that is up to the
  // caller.
  virtual bool CanRestoreWithHardCurrency() const = 0;
  virtual int64_t GetHardCurrencyPrice() const = 0;

  virtual const engine::Event<>& PriceUpdated() const = 0;
  virtual bool CanRestoreWithShopPurchase() const = 0;
  // Text, unlike the number above, so it can be shown but not reckoned with.
  virtual std::string ShopPurchasePrice() const = 0;
  virtual void PurchaseShopItem(Block<> done, FailBlock failed) = 0;
};

namespace AnalyticsKeys {
// The values are the keys themselves: changing one cuts it off from data gathered under the old
// key.
constexpr const char* Fight = "pvp_event_fight";
constexpr const char* StartFightAgainst = "start_fight_against";
constexpr const char* Score = "pvp_score";
constexpr const char* Win = "win";
constexpr const char* Lose = "lose";
constexpr const char* Quit = "quit";
constexpr const char* BuyEnergy = "buy_energy_pvp_event";
constexpr const char* FiveEnergy = "energy_5";
constexpr const char* CurrentCrystals = "current_crystals";
constexpr const char* Day = "day";
constexpr const char* Session = "session";
}  // namespace AnalyticsKeys

}  // namespace Tovaru::GameCore::Features::PVPArena
