#pragma once
#include "foundation/base/di.h"
#include "game/ui/kit/currencies/currency_container.h"

namespace Tovaru::Game {

class IBattleFlow;

// The player's money. What he gains flies in and is counted up as soon as he can see that: not below another
// screen, and not before a chest has been opened.
class CurrencyContainerDrop final : public CurrencyContainer {
 public:
  void Init();
  void OnLateFrame() override;    // late, so that what opens upon a reward has begun to open
  void OnDeactivated() override;  // icons in the air land

  CurrencyItem* FindItem(CurrencyType type) const override;
  const engine::Event<CurrencyType>& OnGain() const { return gained; }  // its icons are on their way
  // Nothing comes in while it is false.
  void SetAdditionConditionUpdate(std::function<bool()> condition) { mayUpdate = std::move(condition); }

  static void Fields(auto& self, auto& field) {
    CurrencyContainer::Fields(self, field);
    field("currencyInVisible", self.currencyInVisible);
    field("spawnPoint", self.spawnPoint, {.optional = true});
    field("spawnPointHell", self.spawnPointHell, {.optional = true});
    field("icons", self.icons);
    field("seconds", self.seconds, {.min = 0});
  }

 private:
  // The counter of a currency that is shown only while it changes.
  struct Guest {
    engine::Ref<CurrencyItem> item;
    float width = 0, share = 0;  // how far it has slid in
    float stays = 0;             // seconds, once it is in
  };

  void ShowAmounts() override;
  bool IsInFront() const;
  void ShowGains();
  bool MakeRoom(CurrencyType type);
  void MoveGuests();
  static void Place(const Guest& guest);
  Guest* FindGuest(CurrencyType type);
  engine::Vec2 StartOfIcons() const;

  Types currencyInVisible;
  engine::Ref<engine::Object> spawnPoint;      // of icons; none: at the last click
  engine::Ref<engine::Object> spawnPointHell;  // after a battle in hell
  IconCount icons{7, 10};                      // of more than a handful
  float seconds = 1;
  std::map<CurrencyType, Guest> guests;
  int32_t framesInFront = 0;
  std::function<bool()> mayUpdate;
  LazyInject<IBattleFlow> battles;
  engine::CancelSource flights;
  engine::EventSource<CurrencyType> gained;
};

}  // namespace Tovaru::Game
