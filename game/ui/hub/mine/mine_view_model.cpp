/*
 * Turns the mine manager's numbers into observable values and texts.
 */
#include "game/ui/hub/mine/mine_view_model.h"

#include "foundation/base/amounts.h"
#include "game/meta/mine/mine_manager.h"

namespace Tovaru::Game {

// 250 of 1000 gives 0.25. Without a capacity nothing is divided: any gold counts as full, none as
// empty.
float IMineContainerViewModel::Share() const {
  const double gold = CurrentSoft(), capacity = CurrentSoftCapacity();
  return capacity > 0 ? float(gold / capacity) : float(gold > 0);
}

std::string IMineContainerViewModel::GoldOfCapacity() const {
  using Utils::AmountUtils::ToPrettyString;
  return ToPrettyString(std::floor(CurrentSoft())) + "/" + ToPrettyString(CurrentSoftCapacity());
}

void MineContainerViewModel::Init(IMineManager& mine) {
  // Set before the gold, whose subscribers read the share and need the new capacity for it.
  capacity = mine.SoftCurrentMaxCapacity();
  gold.SetAndNotify(mine.SoftCurrent());  // its share of the capacity may be new
  tickTime = engine::ToText(mine.SoftCurrentTickTime());
  const auto follow = [this, &mine](float now) {
    gold = now;
    tickSize = Utils::AmountUtils::ToPrettyString(mine.SoftCurrentTickSize());  // bonuses end meanwhile
  };
  follow(mine.SoftCurrent());
  payouts = mine.OnRewardsUpdate().Subscribe(follow);
}

}  // namespace Tovaru::Game
