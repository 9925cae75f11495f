/*
 * Builds lists of badges out of a pool of views. UpdateBadges resets the count of views in use and
 * calls the page's SpawnBadges, which takes views through SpawnBadge; what is left over is cleared
 * and hidden. Pages differ in which badges they list and what a tap does. Inject has to come
 * first, since without a storage UpdateBadges does nothing.
 */
#include "clans/screens_ui/badges/badge_pages.h"

#include "clans/core/badges/player_badges.h"
#include "clans/core/clan_core.h"
#include "engine/scene/templates.h"

namespace Tovaru::Clans::Badges {

void BasePageController::Inject(ClanCore& clanCore, IBadgesStorage* from) {
  core = &clanCore;
  storage = from;
  if (!from) GetObject().SetActive(false);
}

void BasePageController::UpdateBadges() {
  if (!storage) return;
  spawned = 0;
  SpawnBadges();
  // The views before `spawned` are in use. If the last pass used five and this one three, the
  // views at 3 and 4 are cleared here and stay in the pool.
  for (size_t i = spawned; i < views.size(); ++i) {
    views[i]->Clear();
    views[i]->GetObject().SetActive(false);
  }
}

BaseBadgeController& BasePageController::SpawnBadge(engine::Object& root,
                                                    const IGameBadgeConfiguration& definition, int32_t level,
                                                    BadgeSpawnType type) {
  // The pool grows only when its views are all taken, so rebuilding a list of the same length
  // copies nothing.
  if (spawned == views.size())
    views.emplace_back(&engine::Copy(*badgeElement, &root).Get<BaseBadgeController>());
  BaseBadgeController& view = *views[spawned++];
  // A reused view may hang in the other list or at another position. Moving it to the end of its
  // root keeps the order on screen equal to the order of the calls.
  view.GetObject().SetParent(&root);
  view.GetObject().SetSiblingIndex(SIZE_MAX);
  view.GetObject().SetActive(true);
  view.SetData(*storage, definition, level, type);
  return view;
}

void ActiveBadgePageController::SpawnBadges() {
  // Throws std::bad_cast for another kind of storage, so this page can be injected only with the
  // player's own.
  auto& badges = dynamic_cast<PlayerBadgesStorage&>(*storage);
  for (const auto& definition : badges.GameBadges()) {
    const std::string& id = definition->Id();
    for (int32_t level : ShownLevels(*definition, badges.FindBadgeById(id))) {
      const bool isWorn = badges.ActiveBadge().Id == id && badges.ActiveBadge().Level == level;
      BaseBadgeController& view = SpawnBadge(*badgesRoot, *definition, level);
      view.SetMarked(isWorn);
      // Set after SpawnBadge, because SetData drops the old handler. A tap on the worn level sends
      // a default ActiveBadge, which takes it off; a tap on another level sends that one.
      view.OnButtonClicked = [&badges, next = isWorn ? ActiveBadge() : ActiveBadge{id, level}] {
        badges.SetActiveBadge(next.Id, next.Level);
      };
    }
  }
  if (nothingYet) nothingYet->SetActive(SpawnedCount() == 0);
  if (hint) hint->SetActive(SpawnedCount() > 0);
}

void BadgeListsController::SpawnBadges() {
  using enum BadgeSpawnType;
  bool canGet = false, hasAny = false;
  for (const auto& definition : storage->GameBadges()) {
    const IBadge* badge = FindBadge(definition->Id());
    const int32_t reached = badge ? badge->Level : 0;
    // A badge can be in both lists. With a maximum of 3 and level 1 reached, it is listed here
    // with level 1, and its view shows the next; at level 3 it is only in the list below.
    if (reached < definition->MaxLevel() && Lists(definition->BadgeType(), CanGetRoot)) {
      ProcessNewBadgeInstance(SpawnBadge(*badgesRoot, *definition, reached, CanGetRoot));
      canGet = true;
    }
    if (!Lists(definition->BadgeType(), AlreadyHaveRoot)) continue;
    for (int32_t level : ShownLevels(*definition, badge)) {
      ProcessNewBadgeInstance(SpawnBadge(*alreadyHaveListRoot, *definition, level));
      hasAny = true;
    }
  }
  for (const auto& part : {badgesRoot, canGetTitleText}) part->SetActive(canGet);
  for (const auto& part : {alreadyHaveListRoot, alreadyHaveTitleText}) part->SetActive(hasAny);
  // The gap is needed only between two lists that both show something.
  spaceObject->SetActive(canGet && hasAny);
}

bool BadgeInfoPageController::Lists(BadgeType type, BadgeSpawnType list) const {
  return list == BadgeSpawnType::CanGetRoot ? type == BadgeType::Achievable : type != BadgeType::Purchasable;
}

void BadgeBuyPageController::ProcessNewBadgeInstance(BaseBadgeController& view) {
  auto& ware = dynamic_cast<BuyBadgeController&>(view);
  ware.SetCurrency(core->FullSettings().hardCurPack);
  if (!ware.Locked()) return;
  // The id is copied into the handlers, as the view may be bound to another badge while one of
  // them runs. With level 1 reached, a tap tells about level 2.
  const std::string id = ware.BadgeId();
  ware.OnButtonClicked = [this, id, next = ware.CurrentLevel() + 1] { storage->ShowBadgeAlert(id, next); };
  ware.OnBuyClicked = [this, id] { dynamic_cast<PlayerBadgesStorage&>(*storage).BuyBadge(id).Forget(); };
}

}  // namespace Tovaru::Clans::Badges
