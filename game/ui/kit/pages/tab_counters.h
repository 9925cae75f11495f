#pragma once
#include "engine/core/reactive.h"
#include "engine/scene/routine.h"
#include "engine/ui/label.h"
#include "foundation/base/di.h"

namespace Tovaru::GameCore::Features::DailyLogin {
class DailyLoginFeature;
}

namespace Tovaru::Game {

class ShopState;
class MetaCurrencyManager;
struct ShopItemData;

const ShopItemData* FindPayableChest();  // the cheapest of the shop, if the player's keys pay for it; or none

// How many things wait in the shop: a chest that the keys pay for, the status reward, gifts, the daily
// reward.
class StoreCounterViewModel {
 public:
  StoreCounterViewModel();
  const engine::Observable<int32_t>& Count() const { return count; }
  void UpdateCount();

 private:
  void WatchGifts();

  ShopState& shop;
  const GameCore::Features::DailyLogin::DailyLoginFeature* daily;  // may be none
  engine::Property<int32_t> count;
  engine::Bag bag, gifts;
};

// How many upgrades the laboratories have won or could begin.
class CastleCounterViewModel {
 public:
  CastleCounterViewModel();
  const engine::Observable<int32_t>& Count() const { return count; }
  void UpdateCount();
  void UpdateCountAsync();  // in the next frame, when the laboratories have heard of the change too

 private:
  engine::Routine Recount();

  engine::Property<int32_t> count;
  engine::RoutineSet recounts;
  engine::Bag bag;
};

// The badge of a tab. It is shown while there is something to count.
class TabCounter final : public engine::Component {
 public:
  [[nodiscard]] engine::Subscription Init(const engine::Observable<int32_t>& count);

  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("most", self.most, {.min = 1});
  }

 private:
  engine::Ref<engine::ui::Label> text;
  int32_t most = 9;
};

}  // namespace Tovaru::Game
