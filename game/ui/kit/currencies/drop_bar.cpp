/*
 * Runs the bar that counts up the player's gains while icons fly to its counters. Each late frame
 * checks whether the bar is in front, starts the gains not yet seen, moves the visiting counters
 * in or out, and then writes the amounts. These come from the shared ShownMoney, so counting up
 * there is what changes the counters here. Fixed counters belong to the base class, visiting ones
 * to guests, and FindItem looks in both.
 */
#include "game/ui/kit/currencies/drop_bar.h"

#include "engine/core/clock.h"
#include "engine/tween/ease.h"
#include "engine/ui/layout.h"
#include "framework/router/rout_container.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/battle_flow.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/currencies/shown_money.h"

namespace Tovaru::Game {

void CurrencyContainerDrop::Init() {
  CurrencyContainer::Init([](CurrencyType type) { return The<ShownMoney>().Amount(type); });
  for (const CurrencyType type : currencyInVisible) {
    if (guests.contains(type)) continue;
    Guest& guest = guests[type];
    guest.item = &MakeItem();
    // Read before Place, which overwrites the preferred width with 0 for a visitor that is out.
    guest.width = guest.item->GetObject().Get<engine::ui::LayoutElement>().Preferred().x;
    Show(*guest.item, type);
    Place(guest);
  }
}

void CurrencyContainerDrop::OnLateFrame() {
  constexpr int32_t kSettled = 3;  // frames: whoever comes from one chest may be sent on to the next
  // One frame behind something else starts the count again from 0.
  framesInFront = IsInFront() ? framesInFront + 1 : 0;
  if (framesInFront >= kSettled) ShowGains();
  MoveGuests();
  ShowAmounts();
}

void CurrencyContainerDrop::OnDeactivated() {
  flights.Cancel();
  CompleteFlyingIcons();
  for (auto& [type, guest] : guests) {
    guest.share = guest.stays = 0;
    Place(guest);
  }
}

bool CurrencyContainerDrop::IsInFront() const {
  const LazyInject<Managers::Router::IRouter> router;
  const auto screen = router ? router->CurrentRout().Get() : Managers::Router::RoutRef();
  return screen && GetObject().IsBelow(screen->GetObject()) && !router->IsLoadingActive() &&
         !router->IsOrderLoading() && (!mayUpdate || mayUpdate());
}

void CurrencyContainerDrop::ShowGains() {
  auto& money = The<ShownMoney>();
  const auto* screens = GameCore::Features::Screens::CoreScreens();
  if (screens && screens->HasOpenedPanels()) return money.Settle();  // they show themselves what they give

  constexpr double kHandful = 5;
  bool isAllSeen = true;
  for (const auto& [name, type] : EnumNames(CurrencyType())) {
    const double gain = money.Unseen(type);
    if (gain <= 0 || !FindItem(type)) continue;
    isAllSeen = false;
    // A visitor still sliding in is asked again in a later frame; until then its gain waits.
    if (!MakeRoom(type)) continue;
    money.CountUp(type, seconds);
    const auto whole = int32_t(std::min(gain, kHandful));
    // A gain of 3 sends 3 icons and one of 5.5 sends 5, while from 6 on the range in icons
    // decides.
    DropIcons(type, StartOfIcons(), gain < kHandful + 1 ? IconCount{whole, whole} : icons, ReceiverOf(type),
              flights.Token())
        .Forget();
    gained.Raise(type);
  }
  // Kept until nothing waits, so that gains delayed by a visitor start from the same place.
  if (isAllSeen) money.origin.reset();
}

// Whether its counter is there. One that only visits comes in first.
bool CurrencyContainerDrop::MakeRoom(CurrencyType type) {
  constexpr float kStays = 3.3f;
  // The base's search, as the override would also find a visitor that is still out.
  if (CurrencyContainer::FindItem(type)) return true;
  Guest* guest = FindGuest(type);
  if (guest) guest->stays = kStays;
  return guest && guest->share == 1;
}

void CurrencyContainerDrop::MoveGuests() {
  const float passed = The<engine::Clock>().UnscaledDelta();
  for (auto& [type, guest] : guests) {
    if (guest.share == 0 && guest.stays <= 0) continue;  // or the screen would be laid out in each frame
    // The stay runs only while it is fully in; after that the share falls from 1 to 0 within a
    // second.
    if (guest.share == 1) guest.stays -= passed;
    guest.share = engine::Clamp01(guest.share + (guest.stays > 0 ? passed : -passed));
    Place(guest);
  }
}

void CurrencyContainerDrop::Place(const Guest& guest) {
  if (!guest.item) return;  // they end together
  // Halfway, a share of 0.5 gives 0.75 of the width and an alpha of about 0.56.
  const auto width = float(engine::Eased(engine::Ease::OutQuad, double(guest.share)));
  engine::Object& object = guest.item->GetObject();
  object.SetActive(guest.share > 0);
  object.Get<engine::ui::LayoutElement>().SetPreferred({guest.width * width, -1});
  object.Get<engine::ui::Group>().SetAlpha(width * width);  // it is not seen while it is too narrow
}

void CurrencyContainerDrop::ShowAmounts() {
  CurrencyContainer::ShowAmounts();
  for (const auto& [type, guest] : guests) guest.item->SetValue(amounts(type));
}

CurrencyContainerDrop::Guest* CurrencyContainerDrop::FindGuest(CurrencyType type) {
  const auto at = guests.find(type);
  return at == guests.end() ? nullptr : &at->second;
}

CurrencyItem* CurrencyContainerDrop::FindItem(CurrencyType type) const {
  CurrencyItem* item = CurrencyContainer::FindItem(type);
  const auto guest = guests.find(type);
  return item || guest == guests.end() ? item : guest->second.item.Get();
}

engine::Vec2 CurrencyContainerDrop::StartOfIcons() const {
  // First a place that was set for the gain, then a spawn point, then the last click.
  if (const auto& origin = The<ShownMoney>().origin) return *origin;
  const bool isAfterHell = spawnPointHell && battles && battles->CurrentBattleType() == BattleType::HellMode;
  const auto& start = isAfterHell ? spawnPointHell : spawnPoint;
  return start ? start->Position().Flat() : UIButton::ClickPositionLast();
}

}  // namespace Tovaru::Game
