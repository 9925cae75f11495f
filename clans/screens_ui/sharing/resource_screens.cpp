/*
 * Runs the screen that asks the clan for a resource and the one that takes the gifts which have
 * come. Asking sends one request, then closes the screen or unlocks it again after a failure.
 * Taking first validates the warehouse with the server, then loads the givers' profiles and builds
 * the rows, oldest first, with timers that tick. The button sends everything to the game at once;
 * the animation that follows reads from the warehouse which gifts were kept. Coroutines test their
 * Ref after an await before they touch the screen again.
 */
#include "clans/screens_ui/sharing/resource_screens.h"

#include "clans/core/localization_keys.h"
#include "clans/widgets/parts/player_rows.h"
#include "engine/audio/play.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/countdown_text.h"
#include "framework/time/time_module.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/widgets/loaders.h"

using engine::Tween;

namespace Tovaru::Clans {

using GameCore::Features::Alerts::UpperText;

namespace {
// Speeds are in layout units a second. A scroll of 96 units takes 96 / 320 = 0.3 s, and from 192
// units on it is held at 0.6 s.
constexpr float kScrollSpeed = 320, kLongestScroll = 0.6f, kRowSpeed = 240, kDropSeconds = 0.2f;

std::string PrettyAmount(double amount) { return Core()->State().Game()->AmountToPrettyString(amount); }
}  // namespace

// ---- Asking ----

void GameResourceItem::SetData(const Warehouse::GameResource& resource, double current, double request,
                               Block<> onClick) {
  nameText->SetText(UpperText(resource.nameKey.Text()));
  // Compared as text further down, because what counts is whether the player would see a
  // difference, not whether the numbers differ.
  const std::string before = PrettyAmount(current), after = PrettyAmount(current + request);
  currentAmountText->SetText(before);
  // Beside millions a gift makes no difference that short numbers could show.
  resultAmountText->SetText(after == before ? "+" + PrettyAmount(request) : after);
  resourceImage->SetSprite(resource.icon).Forget();
  // One subscription is held, not a bag of them: the list recycles its rows, and a row that is
  // bound anew must answer for its new resource alone.
  clicks = button->OnClick().Subscribe(std::move(onClick));
}

void ResourceRequestFragment::OnStarted() {
  ClanFragment::OnStarted();
  const Warehouse* warehouse = State().Warehouse();
  if (!warehouse) return CloseRequest();
  const auto resources = warehouse->GenerateAvailableResourcesList();
  // The list calls this after OnStarted has returned, so the resources are captured by copy; a
  // reference to the local would dangle.
  auto bind = [this, warehouse, resources](engine::ui::ListRow& row) {
    const Warehouse::GameResource& resource = resources[size_t(row.Index())];
    // Worked out once for each binding and captured by the click, so that a tap asks for the very
    // amount the row shows.
    const double amount = warehouse->GetRequestingAmountOfResources(resource);
    row.Get<GameResourceItem>().SetData(resource, warehouse->GetCurrentAmountOfResources(resource), amount,
                                        [=, this] { Request(this, resource, amount).Forget(); });
  };
  list->SetSource({.count = [count = int32_t(resources.size())] { return count; }, .bind = bind});
}

// The resource comes by value, as the coroutine goes on after the click handler that started it
// has returned.
engine::Task<> ResourceRequestFragment::Request(engine::Ref<ResourceRequestFragment> self,
                                                Warehouse::GameResource resource, double amount) {
  // Sets the lock and reads its old value in one step, so a tap on another row ends here too.
  // Success leaves it set, as the screen is about to close.
  if (std::exchange(self->requestsLocked, true)) co_return;
  self->ShowPageLoader();
  const AsyncResult result = co_await self->State().Warehouse()->RequestResource(resource, amount);
  if (!result.Success() && co_await ClosesWithoutClan(self, result)) co_return;
  // Comes before the test of self, so the failure is reported even if the screen has gone in the
  // meantime.
  if (!result.Success()) ReportFailure("OnResourceSelected", result, LocalizationKeys::ErrorCommonTitle);
  if (!self) co_return;
  if (result.Success()) co_return self->CloseRequest();
  self->requestsLocked = false;
  self->HidePageLoader();
}

// ---- A gift ----

void ResourceTakeItem::SetData(IncomingDonation shown) {
  donation = std::move(shown);
  const IState& state = Core()->State();
  // Load has asked the cache for the givers before it makes the rows, so this only reads.
  ShowNameAndIcon(*state.ProfileCache()->GetCachedPlayer(donation.playerId), *nicknameText, *playerIcon);
  amountText->SetText("+" + PrettyAmount(donation.value));
  const auto resource =
      state.Warehouse()->GetResourceWithTypeById(donation.resourceType, donation.resourceId);
  // An unknown resource costs the row its picture only; giver, amount and timer are still shown.
  resourceImage->GetObject().SetActive(bool(resource));
  if (resource) resourceImage->SetSprite(resource->icon).Forget();
  UpdateTimer();
}

void ResourceTakeItem::UpdateTimer() {
  // With a forget time of 3600 and a gift grabbed 3000 ago, 600 is left. At exactly 0 the row
  // still shows; below 0 it switches itself off, and TakeResources later drops it by that sign.
  const int64_t left =
      Core()->Params().warehouse.incomeDonationForgetTime - (TotalTime() - donation.grabTime);
  if (left < 0) return GetObject().SetActive(false);
  timerText->SetText(GameCore::CountdownText(double(left)));
}

Tween ResourceTakeItem::Lock() {
  // Happens at the call, while the fades wait for their turn in the sequence that the caller
  // builds.
  lockedCanvas->GetObject().SetActive(true);
  return engine::Sequence()
      .Append(GameCore::FadeTo(*defaultCanvas, 0))
      .Join(GameCore::FadeTo(*lockedCanvas, 1));
}

// ---- Taking ----

void ResourceTakeFragment::OnStarted() {
  ClanFragment::OnStarted();
  if (!State().Warehouse()) return CloseRequest();
  bag += takeActiveButton->OnClick().Subscribe([this] { TakeResources(); });
  Load(this).Forget();
}

// Neither failure keeps the player from his gifts.
engine::Task<> ResourceTakeFragment::Load(engine::Ref<ResourceTakeFragment> self) {
  const IState& state = self->State();
  self->ShowLoader(
      {UpperText(LocalizationKeys::resourceTakeTitle), self->loaderColor, self->loaderTextColor});
  const AsyncResult validated = co_await state.Warehouse()->ValidateWithServer();
  if (!validated.Success()) LogFailure("OnValidateFailed", validated);
  if (!self) co_return;

  // Only now, as some may just have come: the button takes those as well.
  std::vector<IncomingDonation> donations = state.Warehouse()->IncomingDonations();
  // ShowDonations relies on this order: only in a sorted list is there a single border between old
  // gifts and new. Gifts with equal times keep their order.
  std::stable_sort(donations.begin(), donations.end(),
                   [](auto& a, auto& b) { return a.grabTime < b.grabTime; });
  std::vector<std::string> givers;
  for (const IncomingDonation& donation : donations) givers.push_back(donation.playerId);
  co_await state.ProfileCache()->LoadPlayersAsync(givers);
  if (self) self->ShowDonations(donations);
}

void ResourceTakeFragment::ShowDonations(const std::vector<IncomingDonation>& donations) {
  HideLoader();
  const int64_t recent = TotalTime() - Core().Params().warehouse.incomeDonationOldTime;
  for (size_t i = 0; i < donations.size(); ++i) {
    // With grab times 10, 20 and 90 and recent at 50, this holds at i = 2 alone, and the divider
    // goes in after two rows. If all are old or all are new, it never holds.
    if (i > 0 && donations[i - 1].grabTime < recent && donations[i].grabTime >= recent) {
      divider->GetObject().SetActive(true);
      divider->GetObject().SetSiblingIndex(i);
    }
    items.emplace_back(&engine::Instantiate(itemTemplate, list->Content()).Get<ResourceTakeItem>())
        ->SetData(donations[i]);
  }
  ticks = engine::The<Chronometer::TimeModule>().Ticked().Subscribe([this](auto&) {
    for (const auto& item : items) item->UpdateTimer();
  });
}

void ResourceTakeFragment::TakeResources() {
  takeActiveButton->GetObject().SetActive(false);
  takeInactiveButton->SetActive(true);
  // The timers stop before the hidden rows are dropped, so that no row can hide itself in the
  // middle of the animation.
  ticks.End();
  std::erase_if(items, [](auto& item) { return !item->GetObject().IsSwitchedOn(); });
  // CloseRowsUp reads the first item, so an empty list must not get past this line.
  if (items.empty()) return Closing();
  list->GetObject().Get<engine::ui::Group>().SetBlocksTouches(false);
  // Sent before anything moves; CloseRowsUp asks the warehouse afterwards what has stayed.
  State().Warehouse()->SendAllIncomingDonationsToGame();
  engine::audio::PlaySound("reward");

  // The same time serves the scroll and the wait, so the rows close up only when the list is back
  // at its top. If it is there already, both are 0.
  const float seconds =
      std::min(std::abs(list->Content()->Rect().AnchoredPosition().y) / kScrollSpeed, kLongestScroll);
  list->MoveTo({}, seconds);
  Tween::After(seconds, [this] { CloseRowsUp(); }).SetRealTime().SetTarget(*this);
}

void ResourceTakeFragment::CloseRowsUp() {
  // The layout has to let go of the rows first, or it would set them back in place while the
  // tweens move them.
  list->Content()->Get<engine::ui::ContentFitter>().SetEnabled(false);
  list->Content()->Get<engine::ui::ColumnLayout>().SetEnabled(false);
  GameCore::FadeTo(*divider, 0);
  const float room = list->Rect().Size().y, start = items.front()->GetObject().Rect().AnchoredPosition().y;
  float top = start;
  for (const auto& item : items) {
    engine::Object& row = item->GetObject();
    engine::Sequence steps;
    // A row at -170 that has to rise to a top of -50 goes 120 units in 120 / 240 = 0.5 s, so rows
    // further down arrive later.
    steps.Append(Tween::MoveAnchoredY(row, top, (top - row.Rect().AnchoredPosition().y) / kRowSpeed)
                     .SetEase(engine::Ease::Linear));
    const bool isKept = State().Warehouse()->HasIncomingDonation(item->Donation().id);
    if (isKept) {
      steps.Append(item->Lock());
      // Only a kept row uses up room at the top. After one that drops out, the next rises to the
      // same place.
      top -= row.Rect().Size().y;
    } else {
      steps.Append(
          Tween::MoveAnchoredX(row, -list->Rect().Size().x, kDropSeconds).SetEase(engine::Ease::InQuad));
    }
    // With room for 300 and kept rows of 100, three make 300, which is not yet over; the fourth
    // makes 400. The loop then ends, as further rows would stop below the visible part.
    const bool fillsTheList = start - top > room;
    if (isKept ? fillsTheList : item == items.back()) steps.Call([this] { Closing(); });
    steps.SetRealTime().SetTarget(*this);
    if (fillsTheList) return;
  }
}

void ResourceTakeFragment::Closing() {
  if (std::exchange(isClosing, true)) return;
  Tween::MoveAnchoredY(*takeContainer, -takeContainer->Rect().Size().y, 0.2f)
      .SetEase(engine::Ease::InQuad)
      .SetRealTime();
  // The container slides out in 0.2 s, so it is gone before the screen is asked to close at 0.4 s.
  Tween::After(0.4f, [this] { CloseRequest(); }).SetRealTime().SetTarget(*this);
}

}  // namespace Tovaru::Clans
