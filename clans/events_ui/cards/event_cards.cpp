/*
 * Shows the card of the current clan event, keeps it in step with the clock and the server, and
 * opens the screens behind it. EventCardsContainer offers an event to the present card first and
 * builds a new card when that one refuses it. BattleEventCard works out its state from the time on
 * each tick, and a change decides whether it synchronizes, invalidates the event or destroys
 * itself. Inject has to come before a card or container is put to use.
 */
#include "clans/events_ui/cards/event_cards.h"

#include "clans/core/clan_cache.h"
#include "clans/core/localization_keys.h"
#include "engine/core/clock.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::Clans {

// ---- Any card ----

void EventCard::Inject(EventCardsContainer& owner, ClanCore& clans, FragmentsSystem& system) {
  cardsContainer = &owner;
  core = &clans;
  fragments = &system;
  OnInjectFinish();
}

void EventCard::DestroyCard() {
  if (HasEnded()) return;
  // Going through the container also ends its error subscription and clears its pointer to this
  // card.
  cardsContainer && cardsContainer->IsCurrentCard(this) ? cardsContainer->DestroyCurrentCard()
                                                        : GetObject().Destroy();
}

void EventCardsContainer::Inject(ClanCore& clans, FragmentsSystem& system,
                                 GameCore::ErrorController& errors) {
  core = &clans;
  fragments = &system;
  errorController = &errors;
}

void EventCardsContainer::OnStarted() {
  EventsCore* events = core ? FindEventsCore() : nullptr;
  if (!events) return;
  bag += events->OnEventStateChanged().Subscribe([this, events](EventType) { ShowCard(*events); });
  ShowCard(*events);
}

void EventCardsContainer::ShowCard(EventsCore& events) {
  ClanEvent* event = events.GetEventWithCard();
  if (card && card->UpdateCardWithEvent(event)) return;
  DestroyCurrentCard();
  const std::string look = events.GetCardPrefabForEvent(event);
  if (look.empty()) return;
  card = &engine::Instantiate(look, &GetObject()).Get<EventCard>();
  // Injecting and subscribing come before the update, which uses Core() and may already report an
  // error.
  card->Inject(*this, *core, *fragments);
  cardErrors = card->OnError().Subscribe([this](Block<> repeat) { ShowError(std::move(repeat)); });
  card->UpdateCardWithEvent(event);
}

void EventCardsContainer::DestroyCurrentCard() {
  cardErrors.End();
  if (card) std::exchange(card, nullptr)->GetObject().Destroy();
}

void EventCardsContainer::UnblockErrors() {
  if (std::exchange(isErrorsBlocked, false) && card) card->ExternalCheck();
}

void EventCardsContainer::ShowError(Block<> repeat) {
  if (isErrorsBlocked || !errorController) return;
  errorController->Show([view = errorController, repeat] {
    const Block<> tryAgain = repeat;  // hiding the view drops this callback
    view->Hide();
    DelegateUtils::SafeInvoke(tryAgain);
  });
}

// ---- The rating ----

void BattleRatingView::CountFrame() {
  tickTimer -= engine::The<engine::Clock>().UnscaledDelta();
  if (tickTimer > 0) return;
  // Adding 1 instead of setting it keeps the overshoot: -0.02 becomes 0.98. After a frame of
  // several seconds, OnTick runs on each following frame until the timer is positive again.
  tickTimer += 1;
  OnTick();
}

void BattleRatingView::LoadRating(ClanCore& core, const BattleEvent& event, bool reloadsOwnClan) {
  // Makes ShowClan drop the answers to earlier loads, even when there is no battle to show now.
  ++serial;
  OnStartLoadingRatingData();
  if (!event.Battle()) return;
  const std::vector<BattleClanData> clans = event.Battle()->ClansData();
  SetupClansData(clans);
  const IState& state = core.State();
  int32_t position = 0;
  for (const BattleClanData& data : clans) {
    // Other clans come through the cache; the player's own is requested again only if
    // reloadsOwnClan is set, and is otherwise ready at once.
    const Reply<ClanPtr> loading = !state.IsUserClan(data.id) ? state.ClanCache()->LoadClanAsync(data.id)
                                   : reloadsOwnClan           ? core.GetClan(state.Clan())
                                                              : Reply<ClanPtr>::Done(state.Clan());
    ShowClan(this, loading, ++position, data).Forget();
  }
}

engine::Task<> BattleRatingView::ShowClan(engine::Ref<BattleRatingView> self, Reply<ClanPtr> loading,
                                          int32_t position, BattleClanData data) {
  if (!self) co_return;
  const int32_t askedAt = self->serial;
  const AsyncResultOf<ClanPtr> clan = co_await loading;
  if (!clan.Success()) co_return LogFailure("LoadClan", clan);
  if (self && self->serial == askedAt) self->OnClanLoaded(position, clan.Result, data);
}

// ---- The card of a clan battle ----

CardState DetectCardState(const BattleEvent& event, int64_t now) {
  using enum CardState;
  const Battle* battle = event.Battle().get();
  if (battle && battle->IsOnProcess(now) && event.HaveBattle()) return InBattle;
  // The comparison is strict. With the next battle at 100, time 101 gives Close or WaitBattle
  // here. If neither test below applies, time 99 gives CountDown, and time 100 gives Undefined
  // when HaveBattle() is true.
  if (event.NextBattleTime() < now) return event.HaveBattle() ? Close : WaitBattle;
  if (battle && !battle->FinalBattleDataWasLoaded) return EndingBattle;
  // Tested after the final data is known to be loaded. The card stays in EndBattle until the
  // battle's reward is taken and no top reward is left.
  if (battle && (!event.IsBattleRewardTaken(battle->Id()) || event.CanTakeTopReward())) return EndBattle;
  return now == event.NextBattleTime() && event.HaveBattle() ? Undefined : CountDown;
}

namespace {
CardState CardStateNow(const BattleEvent& event) {
  return DetectCardState(event, engine::The<Chronometer::TimeModule>().ActualTime());
}
}  // namespace

bool BattleEventCard::UpdateCardWithEvent(ClanEvent* given) {
  auto* battle = dynamic_cast<BattleEvent*>(given);
  if (!battle) return false;
  if (!event) {
    event = battle;
    bag += event->OnSynchronizeFinished().Subscribe([this] { OnSynchronized(); });
  }
  // Set before OnTick, which then normally finds no change; otherwise a new card would take its
  // first state for a transition and, in Close, destroy itself.
  SetState(CardStateNow(*event));
  OnTick();
  LoadRating(Core(), *event, false);
  return true;
}

void BattleEventCard::OnTick() {
  if (!event) return;
  const CardState detected = CardStateNow(*event);
  if (detected == state && --synchronizeTimer > 0) return;
  synchronizeTimer = kSynchronizePeriod;
  if (detected == state || detected == CardState::EndingBattle) {
    // Passes true when the battle has just entered EndingBattle and false for the periodic call.
    event->SynchronizeBattle(detected != state);
  } else {
    event->Invalidate();
    // A countdown that follows another known state belongs to the next battle, so this card ends:
    // EndBattle to CountDown destroys it, while Undefined to CountDown keeps it.
    const bool isNextOne = detected == CardState::CountDown && state != CardState::Undefined;
    if (detected == CardState::Close || isNextOne) return DestroyCard();
  }
  SetState(detected);
}

void BattleEventCard::SetState(CardState next) {
  if (std::exchange(state, next) != next) OnStateChanged();
}

void BattleEventCard::OnSynchronized() {
  if (event->IsSynchronizeSuccess()) return LoadRating(Core(), *event, false);
  // The retry captures the event and not the card, so it does not need the card to exist any more.
  ShowError([battle = event] { battle->SynchronizeBattle(true); });
}

// ---- Its screen ----

void BattleEventFragment::Inject(ClanCore& clans, FragmentsSystem& system) {
  Connect(clans, system);
  event = &FindEventsCore()->BattleEvent();
  OnInjectFinished();
}

void BattleEventFragment::OnStarted() {
  ClanFragment::OnStarted();
  if (event) bag += event->OnSynchronizeFinished().Subscribe([this] { OnEventSynchronized(); });
}

void BattleEventFragment::OpenClanFragment(ClanPtr clan) {
  if (clan) Fragments().ShowFragment(ShowClanInfo{std::move(clan)});
}

void BattleEventFragment::OpenPlayerFragment(UserPtr user) {
  if (user) OpenPlayer(this, std::move(user)).Forget();
}

engine::Task<> BattleEventFragment::OpenPlayer(engine::Ref<BattleEventFragment> self, UserPtr user) {
  self->ShowLoader({.background = engine::Color{56 / 255.f, 86 / 255.f, 128 / 255.f, 1}});
  const AsyncResultOf<ClanPtr> clan = co_await self->State().ClanCache()->LoadClanAsync(user->ClanId);
  if (!clan.Success()) LogFailure("OpenPlayerFragment", clan);
  if (!self) co_return;
  if (clan.Success())
    self->Fragments().ShowFragment(Screens::ShowClanPlayer{user->Id, nullptr, user, clan.Result});
  // Also reached after a failed load, which leaves the player on this screen.
  self->HideLoader();
}

}  // namespace Tovaru::Clans
