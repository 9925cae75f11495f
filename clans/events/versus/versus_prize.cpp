/*
 * Pays the chest of a clan's place, whichever way the player takes it. GetReward opens a deal
 * whose terms hold the map's key and the place, asks the server under the deal's id and pays as
 * the deal ends; GoOn finishes a deal that was left, from its saved terms. Both go through
 * PayClaim, which checks and sets the calendar's mark. TakeEventReward goes straight to Pay and
 * leaves that mark alone.
 */
#include "clans/events/versus/versus_prize.h"

#include "clans/core/badges/player_badges.h"
#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "clans/events/versus/standings.h"
#include "clans/events/versus/versus_alerts.h"
#include "clans/events/versus/versus_event.h"
#include "framework/alerts/alerts_feature.h"

namespace Tovaru::Clans {

using engine::Json;

VersusPrize::~VersusPrize() {
  if (calendar) calendar->UnregisterRewardHandler(this);
}

void VersusPrize::Connect(engine::Ref<Calendar> next) {
  calendar = std::move(next);
  if (calendar) calendar->RegisterRewardHandler(this);
}

Reply<bool> VersusPrize::GetReward(Block<> onTaken) {
  if (!event.IsAtWork()) co_return Failed<bool>(event.Disabled());
  // The last claim ends the map: by the time of the answer, the data may be those of the next one.
  const VersusDataPtr map = event.Data();
  if (!map) co_return Failed<bool>();
  ClanCore& core = event.Core();
  // The terms carry all that PayClaim needs, so GoOn can still pay the place held at the time of
  // the claim after the standings have changed.
  const AsyncResultOf<Deal> deal = co_await core.Deals().Open(
      DealKind::Prize, engine::Write(map->Key()).Set("place", event.GetCurrentPlaceByClan()));
  if (!deal.Success()) co_return Failed<bool>(deal);
  const AsyncResultOf<bool> reply =
      co_await core.Connection().VersusEventGrabReward(event.PlayerId(), deal.Result.id);
  if (!reply.Success()) LogFailure("VersusEvent GetReward", reply);
  bool isPaid = false;
  // The payment is handed to End and writes isPaid by reference, which outlives the wait. It stays
  // false when the calendar's mark was already set or the place has no chest.
  const AsyncResult taken = co_await core.Deals().End(
      deal.Result, OnlyYes(reply), [&] { isPaid = PayClaim(deal.Result.terms, map, std::move(onTaken)); });
  if (!taken.Success()) co_return Failed<bool>(taken);
  co_return isPaid;
}

Outcome VersusPrize::GoOn(Deal deal) {
  const VersusDataPtr map = FindMap(engine::Read<EventKey>(deal.terms));
  // One without an id comes from an earlier version. It was there to be taken; nobody can be asked more.
  const AsyncResult answer = deal.id.empty() ? AsyncResult() : deal.LastAnswer();
  return event.Core().Deals().End(deal, answer, [this, deal, map] { PayClaim(deal.terms, map, {}); });
}

void VersusPrize::TakeEventReward(const GameCore::Features::Events::EventsItemData& item) {
  Pay(item.place, {});
  CountForBadges(FindMap(item.Key()));
  event.GetMainInfo().Forget();
}

VersusDataPtr VersusPrize::FindMap(const EventKey& key) const {
  return event.Data() && event.Data()->Key().IsSameAs(key) ? event.Data() : nullptr;
}

// The calendar may have paid it.
bool VersusPrize::PayClaim(const Json& terms, VersusDataPtr map, Block<> onTaken) {
  const auto key = engine::Read<EventKey>(terms);
  bool isPaid = false;
  if (!IsRewardTaken(key)) {
    // Marked before Pay, so a claim that comes again finds the mark and pays nothing.
    if (calendar) calendar->SetRewardTaken(key);
    isPaid = Pay(terms["place"].AsInt(), std::move(onTaken));
    CountForBadges(map);
  }
  event.GetMainInfo().Forget();
  return isPaid;
}

// The alerts of badges queue behind the chest.
bool VersusPrize::Pay(int32_t place, Block<> onTaken) const {
  IVersusEventGameModule* game = event.GameModule();
  const VersusChest* chest = game ? game->GetChestByPlace(place) : nullptr;
  if (!chest) return false;
  const auto alert = std::make_shared<VersusEventChestAlert>(
      *chest, [onTaken = std::move(onTaken)] { DelegateUtils::SafeInvoke(onTaken); });
  // The reward is applied before the alert is queued and does not depend on it: without an alerts
  // feature it is still paid and the result is still true.
  alert->ShowPaid = game->ApplyReward(alert->ChestEntity);
  if (auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>()) alerts->AddAlert(alert);
  return true;
}

// Who was best on an earlier map is not known any more.
void VersusPrize::CountForBadges(const VersusDataPtr& map) const {
  auto* badges = event.Core().State().Modules().Find<Badges::PlayerBadgesStorage>();
  if (!badges) return;
  badges->IncrementEventsEnterProgress();
  const std::vector<Leader> leaders = map ? LeadersOf(*map) : std::vector<Leader>();
  const auto isPlayerAndBest = [&](const Leader& each) {
    // Ties count as best: with 12, 12 and 9 stars, either of the first two players does. The list
    // has to start with the best; front() is not reached when it is empty.
    return each.player->Id == event.PlayerId() && each.stars == leaders.front().stars;
  };
  if (std::ranges::any_of(leaders, isPlayerAndBest)) badges->IncrementEventTopProgress();
}

}  // namespace Tovaru::Clans
