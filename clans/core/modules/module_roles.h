#pragma once
#include "foundation/adapters/badges.h"
#include "framework/alerts/clan_alerts.h"

// What the core and its modules ask of the modules that are made elsewhere; see ClanExtensions.

namespace Tovaru::Clans {

// The module of the player's badges.
class IPlayerBadges {
 public:
  using NewPlayerBadgeAlert = GameCore::Features::Alerts::NewPlayerBadgeAlert;
  virtual ~IPlayerBadges() = default;

  virtual void UpdateTotalMessagesBadgeProgress() = 0;    // he has written in one of the chats
  virtual void UpdateClanCreatedBadgeProgress() = 0;      // he has founded a clan
  virtual void UpdateBecameModeratorBadgeProgress() = 0;  // his role may have changed
  virtual void UpdateRequestBadgeProgress() = 0;          // he has asked for a resource
  virtual void UpdateRequestAnswerBadgeProgress() = 0;    // he has given one
  virtual void UpdatePerksXpGainProgress(int64_t gainedSpheres) = 0;

  // For whoever shows one.
  virtual const engine::Event<>& OnBadgesUpdate() const = 0;
  virtual const GameCore::Adapters::IBadgeDataContainer& BadgeDataContainer() const = 0;

  // For the alert that offers a new badge.
  virtual AddressableSprites::AddressableSprite GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const = 0;
  virtual std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const = 0;
  virtual void ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) = 0;
  virtual void SetActiveBadge(const std::string& id, int32_t level) = 0;
};

// The module of the clans' events.
class IClanEvents {
 public:
  virtual ~IClanEvents() = default;
  virtual void UpdateBattleData(int64_t battleId, int64_t nextBattleTime, bool haveBattle) = 0;  // -1: none
  virtual void OnClanLeaved() = 0;
};

}  // namespace Tovaru::Clans
