/*
 * Draws the row of army slots and turns taps into purchases, upgrades and removals.
 * SlotContainer::Init makes the slots that are still lacking and subscribes to slot, money and
 * hero events; each of these leads to SlotItem::UpdateView, which reads the slot afresh from
 * SlotManager and goes on to ShowOpen or ShowClosed. The button handlers change the manager and do
 * not redraw, so the new look arrives through those events. SlotItem::Init must come before
 * UpdateView, since index tells which slot is meant.
 */
#include "game/ui/progression/heroes/hero_slots.h"

#include "foundation/base/amounts.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/progression/basics/copies.h"

namespace Tovaru::Game {

// The two optionals work apart: own picks the form of both texts, nextPercent decides whether gain
// and next are seen. With own 200, percent 10 and nextPercent 15 the values are 200 + 2 * 10 = 220
// and 230; without own they are the bare bonuses 10 and 15.
void SlotStat::Show(std::optional<float> own, float percent, std::optional<float> nextPercent) {
  const auto text = [own](float bonus) {
    return own ? Utils::AmountUtils::ToPrettyString(*own + *own / 100 * bonus)
               : engine::Format("+{0}%", bonus);
  };
  now->SetText(text(percent));
  gain->SetActive(nextPercent.has_value());
  SetShown(next, nextPercent.has_value());
  if (nextPercent) next->SetText(text(*nextPercent));
}

// The subscriptions are added without clearing disp, so a second call would make one tap buy or
// upgrade twice.
void SlotItem::Init(int32_t slot) {
  index = slot;
  btnUpg->SetCurrency(CurrencyType::Soft);
  btnBuy->SetCurrency(CurrencyType::Hard);
  disp += btnUpg->OnClick().Subscribe([this] {
    BuyOrOffer(slots->CheckUpgradeSlot(index), "upgrade", [this] { slots->UpgradeSlot(index); });
  });
  disp += btnBuy->OnClick().Subscribe([this] {
    const PurchaseCheck check = slots->CheckBuySlot(index);
    // Closed gets a hint instead of an offer; the other refusals go on to BuyOrOffer together with
    // the check.
    if (check.refusal == Refusal::Closed) return TellWhatOpens("SLOT_LATER");
    BuyOrOffer(check, "unlock", [this] { slots->BuySlot(index); });
  });
  // A tap on a closed slot explains it, a tap on a filled one takes the hero out, and a tap on an
  // empty open one does nothing.
  disp += btnSlot->OnClick().Subscribe([this] {
    if (!slots->CheckIsOpenSlot(index))
      return TellWhatOpens(slots->CheckIsNextBuySlot(index) ? "HEROES_SLOT_FOR_SALE" : "SLOT_LATER");
    if (slots->GetSelectHeroByIndex(index)) slots->RemoveHeroFromSlot(index);
  });
}

void SlotItem::UpdateView() {
  const bool isOpen = slots->CheckIsOpenSlot(index);
  const HeroData* hero = slots->GetSelectHeroByIndex(index);
  SetShown(btnUpg, isOpen);
  SetShown(btnBuy, !isOpen);
  SetShown(frame, hero != nullptr);
  // Hidden until ShowOpen finds a saved level, so an empty slot does not keep the level of the
  // hero who has left.
  SetShown(levelHero, false);
  emptyMark->SetActive(isOpen && !hero);
  lockMark->SetActive(!isOpen);
  if (hero) frame->Show(BaseRewardExtension::GetHeroDescription(hero->key).portrait, RarityOfHero(hero->key));
  isOpen ? ShowOpen(hero) : ShowClosed();
}

// Previews the first level: there is no hero to count with, so the bonuses appear as percentages,
// and without a next value the gain stays hidden.
void SlotItem::ShowClosed() {
  const SlotBonus first = slots->GetFirstUpgradeData();
  levelSlot->UpdateViewLevel(1);
  attack->Show({}, first.attack, {});
  health->Show({}, first.health, {});
  btnBuy->SetPrice(double(slots->GetPriceBuySlot(index)));
  const PurchaseCheck check = slots->CheckBuySlot(index);
  using enum UpgradePropertyButton::State;
  // A check that passes gives Active. Among the refusals, Closed takes the Max look and the others
  // NotActive, in line with the handler, which answers Closed with a hint.
  btnBuy->SwitchState(check ? Active : check.refusal == Refusal::Closed ? Max : NotActive);
}

void SlotItem::ShowOpen(const HeroData* hero) {
  const SlotData *current = slots->GetCurrentUpgradeData(index), *next = slots->GetNextUpgradeData(index);
  if (!current) return;
  const HeroStats own = hero ? heroes->GetHeroState(hero->key) : HeroStats();
  // Without a hero, own holds only default stats, so base is dropped and the stat falls back to
  // the bare bonus.
  const auto show = [&](SlotStat& stat, float base, float SlotData::*bonus) {
    stat.Show(hero ? std::optional(base) : std::nullopt, current->*bonus,
              next ? std::optional(next->*bonus) : std::nullopt);
  };
  show(*attack, own.power, &SlotData::attack);
  show(*health, own.health, &SlotData::health);
  levelSlot->UpdateViewLevel(current->level);
  if (!next) return btnUpg->SetMaxLevelState();

  btnUpg->SetPrice(double(next->priceGold));
  btnUpg->SetActive(bool(slots->CheckUpgradeSlot(index)));
  if (const auto saved = hero ? heroes->GetSaveDataHero(hero->key) : std::nullopt) {
    levelHero->UpdateViewLevel(saved->level);
    SetShown(levelHero, true);
  }
}

void SlotContainer::Init() {
  const SlotManager& manager = The<SlotManager>();
  // Counting from slots.size() makes this safe to repeat: with 5 slots in the state, the first
  // opening makes 0 to 4 and the next makes none.
  for (auto index = int32_t(slots.size()); index < manager.State().CountSlots(); ++index)
    slots.emplace_back(&ShownCopy(*slotItemTemplate, *row))->Init(index);
  const auto update = [this](auto&&...) { UpdateSlots(); };
  disp.Clear();
  // This event names its slot, so one redraw is enough; the subscriptions below redraw the whole
  // row whatever their arguments. at() throws if the index has no slot here.
  disp += manager.OnUpdateSlot().Subscribe([this](int32_t index) { slots.at(size_t(index))->UpdateView(); });
  disp += manager.OnBuyOrUpgradeSlot().Subscribe(update);
  disp += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe(update);
  disp += The<HeroesManager>().OnUpdateHero().Subscribe(update);
  disp += The<HeroesManager>().OnOpenHero().Subscribe(update);  // one who was lent begins anew
  UpdateSlots();
}

void SlotContainer::UpdateSlots() {
  for (const auto& slot : slots) slot->UpdateView();
}

// The slots keep their button subscriptions, because Init does not run again on a slot that
// exists.
void SlotContainer::Disable() {
  disp.Clear();
  for (const auto& slot : slots) slot->Disable();
}

}  // namespace Tovaru::Game
