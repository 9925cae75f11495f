#pragma once
#include "clans/core/badges/player_badges.h"
#include "clans/widgets/parts/player_info.h"

namespace Tovaru::Clans::Badges {

// The player's name plate with a badge that he is offered, in the place of the one that he wears.
class PlayerInfoBadgeController final : public PlayerInfoController, public IBadgePlate {
 public:
  void SetData(AddressableSprite icon) override {
    badgeIcon = std::move(icon);
    UpdateView();
  }

 private:
  void UpdateBadgeView() override { ShowBadge(badgeIcon); }
  AddressableSprite badgeIcon;
};

}  // namespace Tovaru::Clans::Badges
