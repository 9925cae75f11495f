#pragma once
#include "engine/core/event.h"
#include "framework/backend/game_server/player_profile.h"

namespace Tovaru::GameServer {

// The part of the page for editing a profile in which a badge is chosen. It comes from the clans.
class IBadgeChooser {
 public:
  using Badge = GameCore::Adapters::ActiveBadge;
  virtual ~IBadgeChooser() = default;

  virtual void Initiate(ProfilePtr profile) = 0;
  virtual int32_t BadgesCount() const = 0;  // below 1 also when badges are switched off
  virtual const engine::Event<const Badge&>& OnBadgeSelected() const = 0;
  virtual void SetActiveBadge(const Badge& badge) = 0;
};

}  // namespace Tovaru::GameServer
