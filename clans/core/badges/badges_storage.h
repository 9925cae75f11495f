#pragma once
#include "clans/core/badges/badge_config.h"
#include "clans/core/modules/clan_module.h"
#include "engine/core/event.h"

namespace Tovaru::Clans {
class ClanCore;
}

namespace Tovaru::Clans::Badges {

// What the badges of players and of clans have in common, and all that their views read. It knows no badge
// before the game has connected.
class IBadgesStorage : public ClanModule {
 public:
  using GameBadge = IGameBadgeConfiguration;

  const CoreBadgeDataContainer& BadgeDataContainer() const { return container; }
  const std::vector<std::shared_ptr<GameBadge>>& GameBadges() const { return gameBadges; }
  const GameBadge* FindGameBadgeById(const std::string& id) const;
  virtual const IBadge* FindBadgeById(const std::string& id) const = 0;  // until the next change
  // Of the reached level, or the goal of the next one. "" for an unknown badge.
  std::string GetLocalizedDescription(const std::string& id, BadgeOffsetType offset,
                                      int32_t badgeLevel) const;

  const engine::Event<>& OnBadgesUpdate() const { return updated; }
  virtual void UpdateBadges() = 0;
  virtual void ShowBadgeAlert(const std::string& id, int32_t level, bool isNew = false) const = 0;

 protected:
  explicit IBadgesStorage(ClanCore& core) : core(core) {}
  void Register(const IBadgeConfigurationRepository* config);  // of two with one id the first counts

  ClanCore& core;
  std::vector<std::shared_ptr<GameBadge>> gameBadges;
  engine::EventSource<> updated;

 private:
  CoreBadgeDataContainer container;
};

// The levels that a badge is shown at: each reached one when it splits them, or else the highest.
std::vector<int32_t> ShownLevels(const IGameBadgeConfiguration& definition, const IBadge* badge);

void DeclareBadges();

}  // namespace Tovaru::Clans::Badges
