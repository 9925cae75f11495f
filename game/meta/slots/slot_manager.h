#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/meta/slots/slots_state.h"

namespace Tovaru::Game {

namespace Systems {
class IGameController;
}
struct HeroData;
class AnalyticsManager;
class BattleCurrencyManager;
class HeroesState;
class MetaCurrencyManager;

struct SlotBonus {  // per cent
  float attack = 0, health = 0;
};

// The player's army: he puts heroes into slots, buys more slots for crystals, and raises them for good with
// gold or for one battle with its own currency.
class SlotManager {
 public:
  SlotManager(SlotsState& state, const HeroesState& heroes, AnalyticsManager& analytics)
      : state(state), heroes(heroes), analytics(analytics) {}

  const SlotsState& State() const { return state; }
  const engine::Event<int32_t>& OnUpdateSlot() const { return updated; }  // it has another hero, or none
  const engine::Event<>& OnBuyOrUpgradeSlot() const { return bought; }
  const engine::Event<>& OnUpgradeBattleSlot() const { return raisedInBattle; }

  // One for each open slot. It is "" for an empty one, and where the hero is not in the game today.
  std::vector<std::string> GetSelectHeroesId() const;
  const HeroData* GetSelectHeroByIndex(int32_t index) const;  // or none
  bool SelectHero(const std::string& id);  // into the first empty slot, or else into the first of all
  bool RemoveHeroFromSlot(int32_t index);
  void RemoveHeroFromSlots(const std::string& id);

  bool BuySlot(int32_t index);
  bool UpgradeSlot(int32_t index);
  bool UpgradeBattleSlot(int32_t index, const std::string& keyHero);
  PurchaseCheck CheckBuySlot(int32_t index) const;
  PurchaseCheck CheckUpgradeSlot(int32_t index) const;
  PurchaseCheck CheckUpgradeBattleSlot(int32_t index) const;

  bool CheckIsOpenSlot(int32_t index) const { return state.IsOpen(index); }
  bool CheckIsNextBuySlot(int32_t index) const {
    return state.IsSlot(index) && index == state.IndexLastOpenSlot() + 1;
  }
  int32_t GetPriceBuySlot(int32_t index) const { return state.GetPriceBuySlot(index); }
  int32_t GetSlotLvl(int32_t index) const { return state.GetLvlSlot(index); }

  // Each none when there is no such level.
  const SlotData* GetCurrentUpgradeData(int32_t index) const { return Level(state.GetLvlSlot(index), 0); }
  const SlotData* GetNextUpgradeData(int32_t index) const { return Level(state.GetLvlSlot(index), 1); }
  const SlotData* GetCurrentBattleUpgradeData(int32_t index) const {
    return Level(state.GetBattleLvlUpgradeSlot(index), 0);
  }
  const SlotData* GetNextBattleUpgradeData(int32_t index) const {
    return Level(state.GetBattleLvlUpgradeSlot(index), 1);
  }
  // The n-th raise within a battle has the price of level n, whatever the slot's own level.
  const SlotData* GetNextBattlePriceData(int32_t index) const {
    return Level(state.GetBattleLvlPriceSlot(index), 1);
  }

  void ResetBattleUpgrade() { state.ResetBattleUpgrade(); }         // whenever a battle or a location begins
  SlotBonus GetBonusFromSlotByIdHero(const std::string& id) const;  // at its level in the battle
  SlotBonus GetFirstUpgradeData() const;

 private:
  const SlotData* Level(int32_t level, int32_t ahead) const {
    return level < 0 ? nullptr : state.GetSlotDataUpgrade(level + ahead);
  }
  bool Pay(const PurchaseCheck& check, int32_t index);

  SlotsState& state;
  const HeroesState& heroes;
  AnalyticsManager& analytics;
  LazyInject<MetaCurrencyManager> money;
  LazyInject<BattleCurrencyManager> battleMoney;
  LazyInject<Systems::IGameController> game;
  engine::EventSource<int32_t> updated;
  engine::EventSource<> bought, raisedInBattle;
};

}  // namespace Tovaru::Game
