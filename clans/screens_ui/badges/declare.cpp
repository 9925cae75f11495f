/*
 * Registers the badge components with the engine's component types under fixed string names, and
 * declares the badge fragment as a clan screen. It builds no view and reads no badge state itself.
 */
#include "clans/screens_ui/badges/declare.h"

#include "clans/screens_ui/badges/badges_fragment.h"
#include "clans/screens_ui/badges/clan_badge_views.h"
#include "clans/screens_ui/badges/name_plate.h"
#include "clans/screens_ui/badges/profile_badges.h"
#include "engine/scene/templates.h"

namespace Tovaru::Clans::Badges {

void DeclareBadgeScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  // The string is the key under which a component is registered, so a class can be renamed freely
  // while its string stays.
  types.Add<BaseBadgeController>("BadgeController");
  types.Add<BuyBadgeController>("BuyBadgeController");
  types.Add<ActiveBadgePageController>("ActiveBadgePageController");
  types.Add<BadgeInfoPageController>("BadgeInfoPageController");
  types.Add<BadgeBuyPageController>("BadgeBuyPageController");
  types.Add<ClanBadgesController>("ClanBadgesController");
  types.Add<ClanInfoBadgesController>("ClanInfoBadgesController");
  types.Add<PlayerInfoBadgeController>("PlayerInfoBadgeController");
  types.Add<PlayerBadgeScroller>("PlayerBadgeScroller");
  types.Add<ProfileBadgesController>("ProfileBadgesController");
  types.Add<PlayerEditBadgeController>("PlayerEditBadgeController");
  // A screen also needs its member of ClanFragments, which types.Add has no place for.
  DeclareClanScreen<PlayerBadgesFragment>("PlayerBadgesFragment", &ClanFragments::playerBadges);
}

}  // namespace Tovaru::Clans::Badges
