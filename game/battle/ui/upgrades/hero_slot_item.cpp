/*
 * Shows a hero's stats at the slot's present and next battle level, and sells that next level.
 * Init ties the row to a slot and a hero, after which UpdateView redraws it from SlotManager. An
 * empty heroKey switches the row off, which is the state Disable leaves behind.
 */
#include "game/battle/ui/upgrades/hero_slot_item.h"

#include "foundation/base/amounts.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

using Utils::AmountUtils::ToPrettyString;

void UpgradePropertyHeroSlotItem::Init(int32_t slot, std::string hero, engine::Bag& disp) {
  index = slot;
  heroKey = std::move(hero);
  // The stats are copied once, so a later change to the hero shows only after another Init.
  base = The<HeroesManager>().GetHeroState(heroKey);
  button->SetCurrency(CurrencyType::Battle);
  // The check is made anew at the click, because money or level may have changed since the last
  // redraw.
  disp += button->OnClick().Subscribe([this] {
    auto& slots = The<SlotManager>();
    BuyOrOffer(slots.CheckUpgradeBattleSlot(index), "upgrade",
               [&] { slots.UpgradeBattleSlot(index, heroKey); });
  });
  frame.Show(heroKey);
  ShowPortrait(*iconHero, heroKey);
}

void UpgradePropertyHeroSlotItem::UpdateView() const {
  if (heroKey.empty()) return;
  const auto& slots = The<SlotManager>();
  if (const SlotData* current = slots.GetCurrentBattleUpgradeData(index))
    ShowStats(*current, *attack, *health);
  const SlotData* next = slots.GetNextBattleUpgradeData(index);
  for (const auto& text : {nextAttack, nextHealth}) text->GetObject().Parent()->SetActive(next != nullptr);
  // Without a next level there is neither a price nor stats to read, so this has to end here.
  if (!next) return button->SetMaxLevelState();
  ShowStats(*next, *nextAttack, *nextHealth);
  const PurchaseCheck check = slots.CheckUpgradeBattleSlot(index);
  // The price is set even when the check fails, so the player still sees what the level costs.
  button->SetActive(bool(check));
  button->SetPrice(check.price.value);
}

bool UpgradePropertyHeroSlotItem::CanBeUpgraded() const {
  return !heroKey.empty() && The<SlotManager>().CheckUpgradeBattleSlot(index);
}

void UpgradePropertyHeroSlotItem::ShowStats(const SlotData& level, engine::ui::Label& attackText,
                                            engine::ui::Label& healthText) const {
  // The level's values are percentages of the base: a power of 200 with an attack of 15 shows 230.
  attackText.SetText(ToPrettyString(base.power + base.power / 100 * level.attack));
  healthText.SetText(ToPrettyString(base.health + base.health / 100 * level.health));
}

void UpgradePropertyHeroSlotItem::Disable() {
  heroKey.clear();
  ShowPicture(*iconHero, {}).Forget();  // calls off one that is still loading
  // The empty asset takes the place of the old sprite, so the image no longer holds on to it.
  iconHero->SetSprite(engine::Asset<engine::Sprite>());
}

}  // namespace Tovaru::Game
