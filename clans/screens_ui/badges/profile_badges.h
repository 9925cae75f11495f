#pragma once
#include "clans/core/badges/player_badges.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/badge_chooser.h"
#include "framework/ui/lists/infinite_list.h"
#include "framework/ui/lists/scroll_paginator.h"
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::Clans::Badges {

class PlayerBadgeCollectionAdapter;

// Anybody's badges in a row that is turned badge by badge; empty places while he has none. The one at which
// it rests counts as selected.
class PlayerBadgeScroller final : public engine::Component {
 public:
  void Inject(PlayerBadgesStorage& from) { storage = &from; }
  void UpdateBadges(const GameServer::IPlayerProfile& profile);
  int32_t BadgeCount() const;  // -1 before it has had a profile
  const engine::Event<const ActiveBadge&>& OnBadgeSelected() const { return selected; }

  static void Fields(auto& self, auto& field) {
    field("infiniteController", self.infiniteController);
    field("paginator", self.paginator);
    field("focusedItemCount", self.focusedItemCount, {.min = 1});
    field("focusedItemOpacity", self.focusedItemOpacity, {.min = 0, .max = 1});
    field("unfocusedItemOpacity", self.unfocusedItemOpacity, {.min = 0, .max = 1});
    field("isForChoosing", self.isForChoosing);
  }

 private:
  friend class PlayerBadgeCollectionAdapter;
  void Select(int32_t index);

  // Its templates: badge, empty place.
  engine::Ref<InfiniteScroll::HorizontalInfiniteController> infiniteController;
  engine::Ref<GameCore::ScrollPaginator> paginator;
  int32_t focusedItemCount = 6;
  float focusedItemOpacity = 1, unfocusedItemOpacity = 0.5f;
  bool isForChoosing = false;  // it begins at the worn badge, and a tap on another one turns to that

  engine::Ref<PlayerBadgesStorage> storage;
  std::shared_ptr<PlayerBadgeCollectionAdapter> adapter;
  engine::Subscription pages;
  engine::EventSource<const ActiveBadge&> selected;
};

// The block of a profile; its template is "clans/badges/profile_block". It hides when badges are off.
class ProfileBadgesController final : public engine::Component {
 public:
  void Inject(const ClanCore& core, GameCore::Features::Screens::FragmentsSystem* fragments);
  void SetData(const GameServer::IPlayerProfile& profile);

  static void Fields(auto& self, auto& field) {
    field("badgesFragmentButton", self.badgesFragmentButton);
    field("badgesFragmentButtonText", self.badgesFragmentButtonText);
    field("scroller", self.scroller);
    field("titleText", self.titleText);
  }

 private:
  engine::Ref<engine::ui::Button> badgesFragmentButton;
  engine::Ref<engine::ui::Label> badgesFragmentButtonText, titleText;
  engine::Ref<PlayerBadgeScroller> scroller;
  bool badgesEnabled = false;
};

// Lets the player choose the badge that others see beside his name.
class PlayerEditBadgeController final : public engine::Component, public GameServer::IBadgeChooser {
 public:
  void Initiate(GameServer::ProfilePtr profile) override;
  int32_t BadgesCount() const override { return scroller->BadgeCount(); }
  const engine::Event<const Badge&>& OnBadgeSelected() const override { return scroller->OnBadgeSelected(); }
  void SetActiveBadge(const Badge& badge) override;

  static void Fields(auto& self, auto& field) { field("scroller", self.scroller); }

 private:
  engine::Ref<PlayerBadgeScroller> scroller;
  engine::Ref<PlayerBadgesStorage> storage;
};

}  // namespace Tovaru::Clans::Badges
