/*
 * Connects the clans' versus event with the game: it answers how the war stands, runs its battles
 * on the game's stage and pays its chests. The constructor offers the manager to the game under
 * four interfaces and then hands it to the event, if there is one. A battle goes from
 * TryStartBattle to the stage, whose callbacks set and clear the two marks of a running battle:
 * currentPointId here and the battle id in the state. Ticks of the hub drive the regular reloads.
 */
#include "game/meta/versus/clans_versus_manager.h"

#include "clans/core/clan_core.h"
#include "clans/events/events_core.h"
#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"
#include "game/api/time_manager.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/chests/merge_chests.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/versus/versus_stage.h"

namespace Tovaru::Game {

using GameCore::Features::Events::EventsFeature;
using GameCore::Features::Events::EventsItemData;

namespace {

// Counted in ticks of the hub, not in clock time. FollowWars compares with "greater than", so the
// reload comes on tick 241 after the last one.
constexpr int32_t kReloadSeconds = 240;

// Null until the clans' core is initiated, so callers check it before they use it.
const Clans::IState* ClanState() {
  const Clans::ClanCore* core = GameCore::TQGC::IsInternalInitiated() ? Clans::Core() : nullptr;
  return core ? &core->State() : nullptr;
}

}  // namespace

ClansVersusManager::ClansVersusManager(ClansVersusState& state, const ActivitiesState& activities,
                                       const ClansVersusConfig& config, const ITimeManager& time)
    : state(state), activities(activities), config(config), versusEvent(Clans::FindVersusEvent()) {
  // Empty rewards are left out, so a chest may carry fewer rewards than its configuration lists.
  for (const VersusEventChest& configured : config.chests) {
    Clans::VersusChest& chest = chests.emplace_back(Clans::VersusChest{configured.clanPlace});
    for (const RewardPtr& reward : configured.rewards) {
      if (reward) chest.Rewards.push_back(std::make_shared<VersusReward>(reward));
    }
  }
  bag += DI::Offer<IClansVersusManager>(this);
  bag += DI::Offer<IClans>(this);
  bag += DI::Offer<IVersusSkinSource>(this);
  bag += DI::Offer<IHomeVersus>(this);
  bag += time.OnHubSecond().Subscribe([this] { FollowWars(); });
  // When somebody sets the clock, the servers' dates follow it.
  bag += The<Chronometer::TimeModule>().ChronometerUpdated().Subscribe([this](auto type) {
    // Only fills the counter: the next hub tick makes it 241 and reloads, so nothing is requested
    // from inside the clock's own callback.
    if (type == Chronometer::ChronometerEventType::Validated) secondsSinceReload = kReloadSeconds;
  });
  // The offers and the tick above stay in force without an event, so the calendar is still
  // reloaded.
  if (!versusEvent) return;
  const VersusTimeEvent& times = config.versusTime;
  versusEvent->Initialize(*this, {times.battleDelayTimer, times.repeatCounter, times.timeEnergyPrices});
  bag += versusEvent->OnEnergyStateChanged().Subscribe([this] { energyStateChanged.Raise(); });
  bag += versusEvent->OnEventStateChanged().Subscribe(
      [this](Clans::ClanEvent& event) { eventStateChanged.Raise(event); });
}

// ---- How things stand ----

bool ClansVersusManager::IsUserInClan() const { return ClanState() && ClanState()->IsUserInClan(); }

// No value means that no clan is known, which differs from a count of zero.
std::optional<int32_t> ClansVersusManager::UserCount() const {
  if (!ClanState() || !ClanState()->Clan()) return std::nullopt;
  return int32_t(ClanState()->Clan()->Users().size());
}

bool ClansVersusManager::IsAvailable() const { return versusEvent && versusEvent->EventInProcess(); }

int32_t ClansVersusManager::Stars() const {
  if (!IsAvailable()) return 0;
  // currentPointId names a point only between the stage's started callback and ForgetBattle;
  // outside a battle it is -1.
  return versusEvent->Data()->UserPoints.Of(ClanState()->Game()->PlayerId()).At(currentPointId);
}

// The event keeps the map of a clan that the player has left, also while he applies to another.
std::optional<IHomeVersus::Versus> ClansVersusManager::VersusData() const {
  if (!versusEvent || !versusEvent->Data()) return std::nullopt;
  const bool isMember = ClanState() && IsClanMember(ClanState()->Role());
  return Versus{.eventId = versusEvent->Data()->EventId,
                .endTime = versusEvent->Data()->EndTime,
                .energy = versusEvent->Energy().CurrentEnergy,
                .isRunning = IsAvailable() && !versusEvent->Data()->BattleFinished && isMember};
}

// An applicant may have been accepted meanwhile; then the map follows by itself.
void ClansVersusManager::ReloadVersus() {
  if (!versusEvent) return;
  if (IsUserInClan())
    IsClanMember(ClanState()->Role()) ? versusEvent->GetMainInfo().Forget()
                                      : versusEvent->Core().CheckCounters();
  // Outside the branch above, so it also runs for a player who is in no clan.
  versusEvent->Core().Deals().GoOn().Forget();
}

void ClansVersusManager::ReloadEvents() {
  // Reset here rather than in FollowWars, so that a reload asked for from elsewhere also puts off
  // the next regular one.
  secondsSinceReload = 0;
  if (auto* calendar = FindThe<EventsFeature>()) calendar->GetMainInfo().Forget();
  ReloadVersus();
}

// A war may have ended, which the calendar has the prize of, and the next one brings an offer.
void ClansVersusManager::FollowWars() {
  if (++secondsSinceReload > kReloadSeconds) ReloadEvents();
  const std::optional<Versus> war = VersusData();
  // The trigger is registered again on each tick while these conditions hold, not once per war.
  if (war && IsClansOpen() && IsUserInClan())
    OfferEvents::RegisterTriggerEvent(VersusEventTriggerEvent({war->eventId, war->endTime}));
}

int32_t ClansVersusManager::CountRewardAvailable() const {
  auto* calendar = FindThe<EventsFeature>();
  return calendar ? calendar->GetHistoryEventCounter() : 0;
}

bool ClansVersusManager::IsAnyOfCurrentsEventsStarted() const {
  const auto* calendar = FindThe<EventsFeature>();
  if (!calendar || !calendar->Data()) return false;
  // Server time, so that a wrong clock on the device does not shift the events. Both bounds are
  // exclusive: an event that starts at this very second does not count yet.
  const int64_t now = The<Chronometer::TimeModule>().ServerTime();
  return std::ranges::any_of(calendar->Data()->currentEvents, [now](const EventsItemData& event) {
    return event.startDate < now && event.endDate > now;
  });
}

// ---- The points ----

engine::Task<AsyncResultOf<Clans::IVersusGeneratedEventState*>> ClansVersusManager::GenerateEvent() {
  // Nothing is generated or awaited. The pointer leads to the object inside the state, which keeps
  // owning it.
  co_return &CreateStateInstance();
}

// Ids count from 1 and indexes from 0. With 10 points, ids 1, 0 and -1 all give the first point,
// id 10 the last, and id 11 gives null.
VersusPointInfo* ClansVersusManager::GetPointById(int32_t id) const {
  const auto index = size_t(std::max(id, 1) - 1);
  return index < state.Points().size() ? &state.Points()[index] : nullptr;
}

std::string ClansVersusManager::GetAttackRestrictLocalized(const Point& point) const {
  return GameCore::Localize("VERSUS_RESTRICTED", {point.RestrictValue()});
}

std::string ClansVersusManager::GetMapPointLocalization(const Point& point) const {
  return GameCore::Localize(engine::Format("VERSUS_MAP_POINT_{0}", point.Id()));
}

int32_t ClansVersusManager::GetPointsReward(const Point* point) const {
  // The cast also turns a null point into null, so that case yields 0 as well.
  const auto* own = dynamic_cast<const VersusPointInfo*>(point);
  if (!own) return 0;
  double stars = 0;
  for (const WaveData& wave : own->Data().waves) {
    for (const RewardPtr& reward : wave.rewards) {
      const auto* money = dynamic_cast<const CurrencyReward*>(reward.get());
      // Each amount is truncated before it is added: 2.7 and 1.6 stars make 3, not 4. ReportBattle
      // uses this sum as the upper limit of what a battle may earn.
      if (money && money->currency == CurrencyType::VersusStars) stars += engine::Truncate(money->amount);
    }
  }
  return engine::Saturate<int32_t>(stars);
}

// ---- Battles ----

void ClansVersusManager::TryStartBattle(int32_t pointId, const std::string& battleId,
                                        Clans::IVersusGeneratedEventState*) {
  // Reports the new battle as lost with no stars and leaves the marks of the running one alone. It
  // captures copies because the stage also gets it as its dropped callback, which may run after
  // this method has returned.
  const auto lose = [this, pointId, battleId] {
    if (versusEvent) versusEvent->Battles().SendBattleFinished(pointId, battleId, false, 0).Forget();
  };
  // StartBattle() starts nothing: it tells whether the state holds a battle id.
  if (StartBattle() || (versusEvent && versusEvent->Battles().LoadBattle())) return lose();
  VersusPointInfo* point = GetPointById(pointId);
  if (!point) return DebugUtils::Warning("ClansVersusManager", "Error Start Battle! Wrong pointType!");
  stage->StartBattle(
      *point, battleId,
      {.started =
           [this, battleId, id = point->Id()] {
             // Set only once the stage has really started, so a dropped battle does not overwrite
             // the point of the one being fought. The id comes from the point found, not from the
             // request: a request for 0 is fought and reported as point 1.
             currentPointId = id;
             state.StartBattle(battleId);
           },
       .ended = [this, battleId](bool isWon, double stars) { ReportBattle(battleId, isWon, stars); },
       .left = [this] { ForgetBattle(); },
       .dropped = lose,
       .winStars = IsAvailable() ? versusEvent->Data()->PointsScore.At(point->Id()) : 0});
}

void ClansVersusManager::ReportBattle(const std::string& battleId, bool isWon, double stars) {
  const auto earned = engine::Saturate<int32_t>(stars);
  // Stars above the limit are dropped, not capped: where the waves give 3 in all, a report of 3
  // sends 3, but a report of 4 sends 0. The win itself is sent unchanged.
  const bool isPossible = earned <= GetPointsReward(GetPointById(currentPointId));
  if (versusEvent)
    versusEvent->Battles()
        .SendBattleFinished(currentPointId, battleId, isWon, isPossible ? earned : 0)
        .Forget();
  The<AnalyticsManager>().ReportEndVersusBattlePoint(battleId);
  // Must come after the report, which still needs currentPointId; from here on it is -1.
  ForgetBattle();
  // Asked for after a defeat too, but not when the stage calls left, which only forgets the
  // battle.
  state.SetShowMapState(true);
}

void ClansVersusManager::ForgetBattle() {
  state.CompleteBattle();
  currentPointId = -1;
}

// ---- Chests ----

const Clans::VersusChest* ClansVersusManager::GetChestByPlace(int32_t place) const {
  return FindBy(chests, &Clans::VersusChest::ClanPlace, place);
}

// Pays at once and returns a block that only shows the result, so the rewards are granted even if
// the block is never run.
Block<> ClansVersusManager::ApplyReward(Clans::VersusChest& chest) {
  std::vector<ChestTakeResult> paid;
  for (auto& carried : chest.Rewards) {
    const auto* own = dynamic_cast<const VersusReward*>(carried.get());
    if (!own) continue;
    paid.push_back(Pay(*own->reward));
    // Replaces the carried reward with a marked copy, new if the payment gave at least one card.
    // The old object may die here, so own must not be used after this line.
    carried = std::make_shared<VersusReward>(own->reward, !paid.back().rewards.empty());
  }
  ChestTakeResult cards = MergeChests(paid);
  const VersusEventChest* look = FindBy(config.chests, &VersusEventChest::clanPlace, chest.ClanPlace);
  cards.chestId = look ? look->chestViewId : "";
  // The block holds its own copies of the cards and the stage instead of this, so it does not
  // depend on the manager or the chest living on.
  return [cards, stage = stage] {
    // With no cards the stage is not asked at all, yet the report below is still made, with a
    // count of 0.
    const bool isShown = !cards.rewards.empty() && stage->ShowChest(cards);
    The<AnalyticsManager>().ReportTakeVersusRewards(isShown, int32_t(cards.rewards.size()));
  };
}

// A skin that the player had before gets no card.
ChestTakeResult ClansVersusManager::Pay(const BaseReward& reward) const {
  const auto* skin = dynamic_cast<const CastleSkinReward*>(&reward);
  // Has to be asked before TakeReward, since afterwards a skin just granted could not be told from
  // an old one.
  const bool isOld = skin && The<UnitSkinManager>().Invoker().IsOwned(skin->skinId);
  const TakeResult result = The<RewardsManager>().TakeReward(reward);
  // A reward that opened a chest brings its own cards, which go on as they are.
  if (const auto* opened = std::get_if<ChestTakeResult>(&result)) return *opened;
  const auto card = The<ChestsManager>().GetRewardChestData(&reward);
  // The empty result for an old skin is also what keeps ApplyReward from marking it as new.
  return card && !isOld ? ChestTakeResult{.rewards = {*card}} : ChestTakeResult();
}

}  // namespace Tovaru::Game
