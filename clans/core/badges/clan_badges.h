#pragma once
#include "clans/core/badges/badges_storage.h"

namespace Tovaru::Clans::Badges {

// The file that the clans' configuration names as "clanBadgesConfig".
struct ClanBadgePackConfig {
  CoreBadgesConfig clanBadgesConfig, clanEventsBadgesConfig, clanTopBadgesConfig;

  static void Fields(auto& self, auto& field) {
    field("clanBadgesConfig", self.clanBadgesConfig);
    field("clanEventsBadgesConfig", self.clanEventsBadgesConfig);
    field("clanTopBadgesConfig", self.clanTopBadgesConfig);
  }
};

// Clans get their badges from the server. This tells the player, while he looks at the clans, of those that
// his own has gained since he last did.
class ClanBadgesStorage final : public IBadgesStorage {
 public:
  explicit ClanBadgesStorage(ClanCore& core);

  const std::vector<ClanBadge>* BadgeList() const;  // of the player's clan; none without one
  std::string ClanId() const;
  const IBadge* FindBadgeById(const std::string& id) const override;
  void UpdateBadges() override;
  void ShowBadgeAlert(const std::string& id, int32_t level, bool isNew = false) const override;

  std::string SaveKey() const override { return "clnbdgs"; }
  void OnGameConnected() override;
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override;

 private:
  std::vector<ActiveBadge> SaveNewBadges();

  ClanBadgePackConfig pack;
  std::string showedClanId;
  std::vector<ActiveBadge> showed;  // of that clan
  engine::Bag bag;
};

}  // namespace Tovaru::Clans::Badges
