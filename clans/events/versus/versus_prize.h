#pragma once
#include "clans/core/results.h"
#include "clans/events/versus/versus_data.h"
#include "framework/meta/events/events_feature.h"

namespace Tovaru::Clans {

class VersusEvent;

// The chest of the clan's place, which the player takes on the map or in the calendar. It is paid at once; an
// alert then presents it.
class VersusPrize final : public GameCore::Features::Events::IEventRewardHandler {
 public:
  using Calendar = GameCore::Features::Events::EventsFeature;
  using EventKey = GameCore::Features::Events::EventKey;

  explicit VersusPrize(VersusEvent& event) : event(event) {}
  ~VersusPrize() override;
  void Connect(engine::Ref<Calendar> next);  // which may be none

  // The result says whether there was one to pay. `onTaken` is for the player's answer to that alert.
  Reply<bool> GetReward(Block<> onTaken = {});
  Outcome GoOn(Deal deal);  // with a claim that was left
  bool IsRewardTaken(const EventKey& map) const {
    return calendar && calendar->IsContainsInRewardsTaken(map);
  }

  int32_t EventTypeId() const override { return Calendar::Constants::VersusEvent; }
  void TakeEventReward(const GameCore::Features::Events::EventsItemData& item) override;

 private:
  VersusDataPtr FindMap(const EventKey& key) const;  // none when it is not known any more
  bool PayClaim(const engine::Json& terms, VersusDataPtr map, Block<> onTaken);
  bool Pay(int32_t place, Block<> onTaken) const;
  void CountForBadges(const VersusDataPtr& map) const;

  VersusEvent& event;
  engine::Ref<Calendar> calendar;
};

}  // namespace Tovaru::Clans
