#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/meta/events/events_data.h"

namespace Tovaru::GameCore {
class IClanCalendarServer;
namespace Adapters {
class IGameAdapter;
}
}  // namespace Tovaru::GameCore

namespace Tovaru::GameCore::Features::Events {

struct EventsFeatureConfig {
  struct EventContainer {
    int32_t eventId = 0;  // a type of events
    bool isRare = false;
    std::string nameLoc;
    AddressableSprites::AddressableSprite sprite;

    static void Fields(auto& self, auto& field) {
      field("eventId", self.eventId, {.required = true});
      field("isRare", self.isRare);
      field("nameLoc", self.nameLoc, {.required = true});
      field("sprite", self.sprite);
    }
  };

  bool useNetworkMock = false;
  AddressableSprites::AddressableSprite bgSprite, gameSprite;
  std::vector<EventContainer> eventContainerList;

  const EventContainer* Find(int32_t eventType) const;  // or none

  static void Fields(auto& self, auto& field) {
    field("useNetworkMock", self.useNetworkMock);
    field("bgSprite", self.bgSprite);
    field("gameSprite", self.gameSprite);
    field("eventContainerList", self.eventContainerList);
  }
};

// In the order in which they were added.
struct EventsState {
  std::vector<EventKey> viewedEvents, eventsWithTakenRewards;

  static void Fields(auto& self, auto& field) {
    field("viewed_events", self.viewedEvents);
    field("events_with_taked_rewards", self.eventsWithTakenRewards);
  }
};

// Whoever registers a handler unregisters it before it ends.
class IEventRouteHandler {
 public:
  virtual ~IEventRouteHandler() = default;
  virtual int32_t EventTypeId() const = 0;
  virtual bool IsRouteAvailable() const = 0;
  virtual void OpenEvent(const EventsItemData& event) = 0;
};

class IEventRewardHandler {
 public:
  virtual ~IEventRewardHandler() = default;
  virtual int32_t EventTypeId() const = 0;
  virtual void TakeEventReward(const EventsItemData& event) = 0;
};

// The events that the clan server schedules: those that have ended, run now, and are to come. What an event
// is, it leaves to the handlers of its type, or else to the game.
class EventsFeature final : public Feature, public ICoreSaveable {
 public:
  struct Constants {
    static constexpr int32_t VersusEvent = 0, DailyEvent = 1;
  };

  explicit EventsFeature(EventsFeatureConfig config = {})
      : Feature(FeatureDependencyType::Events, "Events Feature"), config(std::move(config)) {}

  const EventsFeatureConfig& Config() const { return config; }
  const EventsState& State() const { return state; }
  const std::optional<EventsData>& Data() const { return data; }  // none until the first answer
  engine::Task<AsyncResult> GetMainInfo();                        // a failure keeps the data
  bool IsPlayerInClan() const;
  bool CanBattle(const EventsItemData& event) const;  // as the game says

  void OpenEvent(const EventsItemData& event);

  engine::Task<AsyncResult> TakeReward(EventsItemData event);  // that the server owes

  void SetEventViewed(const EventKey& event);
  void SetRewardTaken(const EventKey& event);
  bool IsContainsInRewardsTaken(const EventKey& event) const;

  // Rewards that wait, and events that the player has not seen. Each forgets the marks of unlisted events.
  int32_t GetHistoryEventCounter();
  int32_t GetCurrentEventCounter();
  int32_t GetFutureEventCounter();

  void RegisterRouteHandler(IEventRouteHandler* handler);
  void RegisterRewardHandler(IEventRewardHandler* handler);
  void UnregisterRouteHandler(IEventRouteHandler* handler) { std::erase(routeHandlers, handler); }
  void UnregisterRewardHandler(IEventRewardHandler* handler) { std::erase(rewardHandlers, handler); }

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "evnts"; }
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override;
  bool IsOfServer(std::string_view) const override { return true; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  Adapters::IGameAdapter* Game() const;  // none before it connects
  std::string PlayerId() const;
  void Grant(const EventsItemData& event);
  int32_t CountUnviewed(const std::vector<EventsItemData>& events);
  void ClearViewedEvents();
  void LogFailure(std::string_view operation, const AsyncResult& failure) const;

  EventsFeatureConfig config;
  EventsState state;
  std::optional<EventsData> data;
  const IFeatureStorage* features = nullptr;
  std::unique_ptr<IEventsNetworkModule> network;
  std::vector<IEventRouteHandler*> routeHandlers;
  std::vector<IEventRewardHandler*> rewardHandlers;
};

}  // namespace Tovaru::GameCore::Features::Events
