#pragma once
#include "clans/events/events_core.h"
#include "clans/widgets/clan_screens.h"
#include "framework/ui/widgets/landing_views.h"

// For a game that holds clan battles: it derives a card and a screen, names their templates in the
// configuration, and puts a container on one of its screens.

namespace Tovaru::Clans {

class EventCardsContainer;

class EventCard : public engine::Component {
 public:
  void Inject(EventCardsContainer& owner, ClanCore& clans, FragmentsSystem& system);
  virtual bool UpdateCardWithEvent(ClanEvent* event) = 0;           // false: it is not the card for this one
  virtual void ExternalCheck() = 0;                                 // its errors can be shown again
  const engine::Event<Block<>>& OnError() const { return failed; }  // with the way to try again

 protected:
  virtual void OnInjectFinish() {}
  void DestroyCard();
  void ShowError(Block<> repeat) { failed.Raise(std::move(repeat)); }
  ClanCore& Core() const { return *core; }
  FragmentsSystem& Fragments() const { return *fragments; }

 private:
  engine::Ref<EventCardsContainer> cardsContainer;
  ClanCore* core = nullptr;
  engine::Ref<FragmentsSystem> fragments;
  engine::EventSource<Block<>> failed;
};

// Holds the card of the event that runs, if there is one.
class EventCardsContainer final : public engine::Component {
 public:
  // To be called before it starts.
  void Inject(ClanCore& clans, FragmentsSystem& system, GameCore::ErrorController& errors);
  void OnStarted() override;
  bool IsCurrentCard(const EventCard* which) const { return card == which; }
  void DestroyCurrentCard();
  void BlockErrors() { isErrorsBlocked = true; }
  void UnblockErrors();

 private:
  void ShowCard(EventsCore& events);
  void ShowError(Block<> repeat);

  ClanCore* core = nullptr;
  engine::Ref<FragmentsSystem> fragments;
  engine::Ref<GameCore::ErrorController> errorController;
  engine::Ref<EventCard> card;
  engine::Subscription cardErrors;
  bool isErrorsBlocked = false;
};

// What the card and the screen of a clan battle share: a tick in each second, and the clans of the rating.
class BattleRatingView {
 public:
  virtual ~BattleRatingView() = default;

 protected:
  virtual void OnTick() {}
  virtual void OnStartLoadingRatingData() {}
  virtual void SetupClansData(const std::vector<BattleClanData>&) {}
  virtual void OnClanLoaded(int32_t /*position*/, const ClanPtr&, const BattleClanData&) {
  }  // unless that fails

  void CountFrame();
  void LoadRating(ClanCore& core, const BattleEvent& event, bool reloadsOwnClan);

 private:
  static engine::Task<> ShowClan(engine::Ref<BattleRatingView> self, Reply<ClanPtr> loading, int32_t position,
                                 BattleClanData data);
  float tickTimer = 1;
  int32_t serial = 0;  // of the rating
};

enum class CardState : int32_t { Undefined, CountDown, WaitBattle, InBattle, EndingBattle, EndBattle, Close };
CardState DetectCardState(const BattleEvent& event, int64_t now);

class BattleEventCard : public EventCard, public BattleRatingView {
 public:
  bool UpdateCardWithEvent(ClanEvent* given) override;
  void OnFrame() override { CountFrame(); }
  void OpenBattle() { Fragments().ShowFragment(ClanFragmentKind::BattleEvent); }
  CardState State() const { return state; }

 protected:
  void OnTick() override;  // call it where you override it
  virtual void OnStateChanged() {}
  engine::Ref<BattleEvent> event;

 private:
  static constexpr int32_t kSynchronizePeriod = 30;  // ticks
  void SetState(CardState next);
  void OnSynchronized();

  CardState state = CardState::Undefined;
  int32_t synchronizeTimer = kSynchronizePeriod;
};

class BattleEventFragment : public ClanFragment<ClanFragmentKind::BattleEvent>, public BattleRatingView {
 public:
  void Inject(ClanCore& clans, FragmentsSystem& system);
  void OnStarted() override;
  void OnFrame() override { CountFrame(); }
  void OpenClanFragment(ClanPtr clan);
  void OpenPlayerFragment(UserPtr user);

 protected:
  virtual void OnInjectFinished() {}
  virtual void OnEventSynchronized() { LoadRating(Core(), *event, true); }
  engine::Ref<BattleEvent> event;

 private:
  static engine::Task<> OpenPlayer(engine::Ref<BattleEventFragment> self, UserPtr user);
};

}  // namespace Tovaru::Clans
