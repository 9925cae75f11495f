/*
 * Runs the army's slots on top of SlotsState, which holds the heroes and levels. Each purchase has
 * a check that yields a price or a refusal; the money is taken next, then the state changes, and
 * listeners are told last. Lasting purchases are paid through MetaCurrencyManager, raises within a
 * battle through BattleCurrencyManager. Battle raises need ResetBattleUpgrade to have run first,
 * because it creates the battle levels.
 */
#include "game/meta/slots/slot_manager.h"

#include "foundation/base/logger.h"
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/game_systems.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/slots/upgrade_slot_event.h"

namespace Tovaru::Game {

namespace {

// A null level gives a bonus of zero, so callers may pass on a failed lookup.
SlotBonus BonusOf(const SlotData* level) {
  return level ? SlotBonus{level->attack, level->health} : SlotBonus();
}

}  // namespace

// ---- Heroes ----

std::vector<std::string> SlotManager::GetSelectHeroesId() const {
  std::vector<std::string> ids = state.HeroesSelect();
  for (std::string& id : ids) {
    // Only the returned copy is blanked. The state keeps the id, so the hero shows up again once
    // he is available.
    if (!heroes.GetAvailable(id)) id.clear();
  }
  return ids;
}

const HeroData* SlotManager::GetSelectHeroByIndex(int32_t index) const {
  return state.IsOpen(index) ? heroes.GetAvailable(state.HeroesSelect()[size_t(index)]) : nullptr;
}

bool SlotManager::SelectHero(const std::string& id) {
  if (!heroes.GetAvailable(id)) {
    DebugUtils::Warning("SlotManager", "There is no hero '" + id + "'");
    return false;
  }
  const std::vector<std::string> ids = GetSelectHeroesId();
  const auto empty = std::ranges::find(ids, "");
  // With ids "a", "", "b" the index is 1; with no gap it is 0, and the hero there is replaced. A
  // slot whose hero is unavailable counts as a gap. With no open slot the index is 0 too, and the
  // state refuses it.
  const int32_t index = empty == ids.end() ? 0 : int32_t(empty - ids.begin());
  if (!state.SelectHero(id, index)) return false;
  updated.Raise(index);
  return true;
}

bool SlotManager::RemoveHeroFromSlot(int32_t index) {
  if (!state.RemoveHeroFromSlot(index)) return false;
  updated.Raise(index);
  return true;
}

void SlotManager::RemoveHeroFromSlots(const std::string& id) {
  // This must precede ForgetHero: once the id is wiped, the index would be -1 and no update would
  // be raised.
  RemoveHeroFromSlot(state.GetSlotIndexByIdHero(id));
  state.ForgetHero(id);
}

SlotBonus SlotManager::GetBonusFromSlotByIdHero(const std::string& id) const {
  // A hero who is in no open slot has index -1, which leads to a null level and a zero bonus.
  return BonusOf(GetCurrentBattleUpgradeData(state.GetSlotIndexByIdHero(id)));
}

SlotBonus SlotManager::GetFirstUpgradeData() const { return BonusOf(state.GetSlotDataUpgrade(1)); }

// ---- Between battles ----

PurchaseCheck SlotManager::CheckBuySlot(int32_t index) const {
  const int32_t crystals = state.GetPriceBuySlot(index);
  // A slot beyond the price list also counts as unknown.
  if (crystals < 0) return PurchaseCheck::Refused(Refusal::Unknown);
  if (state.IsOpen(index)) return PurchaseCheck::Refused(Refusal::AtMaximum);
  if (!CheckIsNextBuySlot(index)) return PurchaseCheck::Refused(Refusal::Closed);
  return PurchaseCheck::Of({CurrencyType::Hard, double(crystals)}, *money);
}

PurchaseCheck SlotManager::CheckUpgradeSlot(int32_t index) const {
  if (!state.IsSlot(index)) return PurchaseCheck::Refused(Refusal::Unknown);
  const SlotData* next = GetNextUpgradeData(index);
  // The price stands in the entry of the level to be reached: going from 2 to 3 costs the
  // priceGold of level 3.
  if (!next || GetSlotLvl(index) >= state.MaxLvlUpgrade()) return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of({CurrencyType::Soft, next->priceGold}, *money);
}

bool SlotManager::Pay(const PurchaseCheck& check, int32_t index) {
  if (check.refusal == Refusal::Unknown)
    DebugUtils::Warning("SlotManager", engine::Format("There is no slot {0}", index));
  return check && money->Buy(check.price, "heroes_slot");
}

bool SlotManager::BuySlot(int32_t index) {
  // The result of the state's BuySlot is not looked at, so the check has to cover its conditions
  // before money is spent.
  if (!Pay(CheckBuySlot(index), index)) return false;
  state.BuySlot(index);
  bought.Raise();
  return true;
}

bool SlotManager::UpgradeSlot(int32_t index) {
  if (!Pay(CheckUpgradeSlot(index), index)) return false;
  state.UpgradeSlot(index);
  // Read after the raise, so analytics and offers get the new level.
  const int32_t level = GetSlotLvl(index);
  analytics.ReportUpgradeMetaSlot(index, level);
  bought.Raise();
  OfferEvents::RegisterTriggerEvent(SlotLevelUpTriggerEvent(index, level));
  return true;
}

// ---- In a battle ----

PurchaseCheck SlotManager::CheckUpgradeBattleSlot(int32_t index) const {
  if (!state.IsSlot(index)) return PurchaseCheck::Refused(Refusal::Unknown);
  // Closed covers both a missing battle currency and battle levels that were not yet set up.
  if (!battleMoney || state.GetBattleLvlUpgradeSlot(index) < 0)
    return PurchaseCheck::Refused(Refusal::Closed);
  // Price and limit use different counters. A slot that enters at level 5 pays the priceMetal of
  // level 1 for its first raise, while the limit is tested against 5.
  const SlotData* raise = GetNextBattlePriceData(index);
  if (!raise || !state.IsAvailableUpgradeBattleSlot(index)) return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of({CurrencyType::Battle, raise->priceMetal}, *battleMoney);
}

bool SlotManager::UpgradeBattleSlot(int32_t index, const std::string& keyHero) {
  const PurchaseCheck check = CheckUpgradeBattleSlot(index);
  if (!check || !battleMoney->Buy(check.price)) return false;
  state.UpgradeBattleSlot(index);
  raisedInBattle.Raise();
  // Created after the state has changed, so whoever handles the event reads the raised level.
  Components::CreateEntity(game->GetWorld(), Components::EntityType::Battle)
      .Replace(Components::UpgradeSlotEvent{keyHero});
  return true;
}

}  // namespace Tovaru::Game
