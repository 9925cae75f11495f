/*
 * Tracks which badge levels of his clan the player has already been shown, and raises alerts for
 * the new ones. Once the game connects, the definitions are registered; from then on a change of
 * clan or the opening of the clan screens leads to UpdateBadges, which compares the clan's list
 * with the remembered one. That list and the id of its clan are saved together, so the comparison
 * carries on after a restart.
 */
#include "clans/core/badges/clan_badges.h"

#include "clans/core/clan_core.h"
#include "engine/data/content.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans::Badges {

using engine::Json;

ClanBadgesStorage::ClanBadgesStorage(ClanCore& core) : IBadgesStorage(core) {
  const std::string& file = core.Configuration().clanBadgesConfig;
  if (!file.empty()) pack = The<engine::Content>().ReadRecord<ClanBadgePackConfig>(file);
}

void ClanBadgesStorage::OnGameConnected() {
  Register(core.State().Game()->ClanBadgesConfig());
  for (const auto* config : {&pack.clanBadgesConfig, &pack.clanTopBadgesConfig, &pack.clanEventsBadgesConfig})
    Register(config);
  bag += core.OnClansShowStateChanged().Subscribe([this](bool isShown) {
    if (isShown) UpdateBadges();
  });
  bag += core.State().OnClanChanged().Subscribe([this](const ClanPtr&) { UpdateBadges(); });
  UpdateBadges();
}

const std::vector<ClanBadge>* ClanBadgesStorage::BadgeList() const {
  return core.State().IsUserInClan() ? &core.State().Clan()->Badges() : nullptr;
}

std::string ClanBadgesStorage::ClanId() const {
  return core.State().IsUserInClan() ? core.State().Clan()->Id : "";
}

const IBadge* ClanBadgesStorage::FindBadgeById(const std::string& id) const {
  const std::vector<ClanBadge>* badges = BadgeList();
  if (!badges) return nullptr;
  const auto found = std::ranges::find(*badges, id, &ClanBadge::Id);
  return found == badges->end() ? nullptr : &*found;
}

void ClanBadgesStorage::UpdateBadges() {
  // While the clans are hidden nothing is marked as seen, so a level gained meanwhile is still new
  // when they are next shown.
  if (!core.IsClansShowed()) return;
  if (core.Initialized()) {
    for (const ActiveBadge& badge : SaveNewBadges()) {
      if (badge.Level > 0 && FindGameBadgeById(badge.Id)) ShowBadgeAlert(badge.Id, badge.Level, true);
    }
  }
  updated.Raise();
}

// What a clan had before he first saw it is no news.
std::vector<ActiveBadge> ClanBadgesStorage::SaveNewBadges() {
  // When this runs without a clan it stores an empty id, so rejoining the same clan later counts
  // as a new clan again.
  const bool isNewClan = std::exchange(showedClanId, ClanId()) != ClanId();
  if (isNewClan || !BadgeList()) showed.clear();
  if (!BadgeList()) return {};
  std::vector<ActiveBadge> news;
  for (const ClanBadge& badge : *BadgeList()) {
    const auto known = std::ranges::find(showed, badge.Id, &ActiveBadge::Id);
    // Any difference in level counts, not only a rise. With level 2 remembered, a current 2 is
    // skipped, while a 3 overwrites the record and is reported once.
    if (known != showed.end() && known->Level == badge.Level) continue;
    (known == showed.end() ? showed.emplace_back() : *known) = {badge.Id, badge.Level};
    if (!isNewClan) news.push_back({badge.Id, badge.Level});
  }
  return news;
}

void ClanBadgesStorage::ShowBadgeAlert(const std::string& id, int32_t level, bool isNew) const {
  using namespace GameCore::Features::Alerts;
  constexpr auto kReached = BadgeOffsetType::CurrentIcon;
  if (auto* alerts = FindThe<AlertsFeature>()) {
    alerts->AddAlert<ClanBadgeAlert>(BadgeDataContainer().GetLargeIcon(id, level, kReached),
                                     GetLocalizedDescription(id, kReached, level), isNew);
  }
}

Json ClanBadgesStorage::ToJson() const {
  Json section = Json::Object({{"clan_id", showedClanId}});
  if (!showed.empty()) section.Set("badges_list", engine::Write(showed));
  return section;
}

void ClanBadgesStorage::FromJson(const Json& section) {
  if (!section.IsObject()) return;
  showedClanId = section["clan_id"].AsText();
  showed = engine::Read<std::vector<ActiveBadge>>(section["badges_list"]);
}

}  // namespace Tovaru::Clans::Badges
