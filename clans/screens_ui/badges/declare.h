/*
 * Offers the one call that registers the badge components and their screen.
 */
#pragma once

namespace Tovaru::Clans::Badges {

void DeclareBadgeScreens();

}  // namespace Tovaru::Clans::Badges
