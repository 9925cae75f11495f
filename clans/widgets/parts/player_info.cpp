/*
 * Fills a view with the local player's name, picture and worn badge, read from the profile cache.
 * The whole view is filled at the start and when a caller asks again, while a badge update redraws
 * just the badge. The badge module is looked up anew at each use; where it is absent, the rest
 * still shows.
 */
#include "clans/widgets/parts/player_info.h"

#include "clans/core/clan_core.h"
#include "clans/core/modules/module_roles.h"
#include "engine/core/text.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

namespace {
IPlayerBadges* FindPlayerBadges() {
  return Core() ? Core()->State().Modules().Find<IPlayerBadges>() : nullptr;
}
}  // namespace

AddressableSprites::AddressableSprite WornBadgeIcon(const GameServer::IPlayerProfile& profile) {
  const GameCore::Adapters::ActiveBadge worn = profile.ActiveBadge();
  if (worn.Id.empty() || !FindPlayerBadges()) return {};
  return FindPlayerBadges()->BadgeDataContainer().GetSmallIcon(worn.Id, worn.Level,
                                                               GameCore::Adapters::BadgeOffsetType(-1));
}

void PlayerInfoController::OnStarted() {
  if (IPlayerBadges* badges = FindPlayerBadges())
    bag += badges->OnBadgesUpdate().Subscribe([this] { UpdateBadgeView(); });
  UpdateView();
}

void PlayerInfoController::UpdateView() {
  // Without the core or its cache the view keeps what it has; a later UpdateView can fill it.
  const GameServer::PlayerProfileCache* profiles = Core() ? Core()->State().ProfileCache() : nullptr;
  if (!profiles) return;
  const std::string name = profiles->LocalPlayer()->ShownName();
  nickname->SetText(engine::Literal(toUpper ? engine::ToUpper(name) : name));
  profileIcon->SetIcon(profiles->LocalPlayer()->Icon(), &Core()->ProfileIcons());
  // Without the module neither the badge image nor its placeholder is touched, so both stay as
  // they were.
  if (FindPlayerBadges()) UpdateBadgeView();
}

void PlayerInfoController::UpdateBadgeView() {
  ShowBadge(WornBadgeIcon(*Core()->State().ProfileCache()->LocalPlayer()));
}

void PlayerInfoController::ShowBadge(const AddressableSprites::AddressableSprite& icon) {
  const bool exists = icon.Exists();
  badgeIconImage->GetObject().SetActive(exists);
  if (exists) badgeIconImage->SetSprite(icon).Forget();
  if (badgePlaceholderContainer) badgePlaceholderContainer->SetActive(!exists);
}

}  // namespace Tovaru::Clans
