/*
 * Shows the badges of a clan, either as lists of reached and obtainable ones or as a plain row
 * beside its crest. SetData keeps a shared hold on the clan and rebuilds the page, which reads the
 * badges through BadgesOf.
 */
#include "clans/screens_ui/badges/clan_badge_views.h"

#include "clans/core/clan_core.h"

namespace Tovaru::Clans::Badges {

namespace {

// Of the player's own clan the state has the newest.
std::span<const ClanBadge> BadgesOf(const ClanCore& core, const Model::Clan* clan) {
  if (!clan) return {};
  return (core.State().IsUserClan(clan) ? *core.State().Clan() : *clan).Badges();
}

}  // namespace

void ClanBadgesController::SetData(std::shared_ptr<const Model::Clan> next) {
  clan = std::move(next);
  UpdateBadges();
}

bool ClanBadgesController::Lists(BadgeType type, BadgeSpawnType list) const {
  // Without a clan neither list takes anything. Reached badges are listed whatever their type.
  return clan && (list == BadgeSpawnType::AlreadyHaveRoot || type == BadgeType::Achievable);
}

const IBadge* ClanBadgesController::FindBadge(const std::string& id) const {
  // An id may occur more than once and the last entry wins: after levels 1 and 2 of one badge,
  // level 2 is returned.
  const IBadge* last = nullptr;
  for (const ClanBadge& badge : BadgesOf(*core, clan.get())) {
    if (badge.Id == id) last = &badge;
  }
  return last;
}

void ClanInfoBadgesController::OnCreated() {
  // A clan set before creation has already decided what is visible.
  if (clan) return;
  scrollObject->SetActive(false);
  badgesFragmentButton->GetObject().SetActive(false);
}

void ClanInfoBadgesController::SetData(std::shared_ptr<const Model::Clan> next) {
  if (!storage) return;
  clan = std::move(next);
  badgesFragmentButton->GetObject().SetActive(core->State().IsUserClan(clan.get()));
  clan ? clanIconView->SetIcon(clan->Icon, &core->ClanIcons()) : clanIconView->ClearIcon();
  UpdateBadges();
}

void ClanInfoBadgesController::SpawnBadges() {
  for (const ClanBadge& badge : BadgesOf(*core, clan.get())) {
    const IGameBadgeConfiguration* definition = storage->FindGameBadgeById(badge.Id);
    // A badge the configuration does not know is left out.
    if (!definition) continue;
    for (int32_t level : ShownLevels(*definition, &badge)) SpawnBadge(*badgesRoot, *definition, level);
  }
  scrollObject->SetActive(SpawnedCount() > 0);
}

}  // namespace Tovaru::Clans::Badges
