#pragma once
#include "clans/screens_ui/badges/badge_views.h"

namespace Tovaru::Clans {
class ClanCore;
}

namespace Tovaru::Clans::Badges {

// A list of badges that is built anew at each change, out of the same views.
class BasePageController : public engine::Component {
 public:
  void Inject(ClanCore& clanCore, IBadgesStorage* from);  // none: its module is off, and the page is hidden
  void UpdateBadges();

  static void Fields(auto& self, auto& field) {
    field("badgeElement", self.badgeElement);
    field("badgesRoot", self.badgesRoot);
  }

 protected:
  virtual void SpawnBadges() = 0;
  BaseBadgeController& SpawnBadge(engine::Object& root, const IGameBadgeConfiguration& definition,
                                  int32_t level, BadgeSpawnType type = BadgeSpawnType::AlreadyHaveRoot);
  size_t SpawnedCount() const { return spawned; }

  ClanCore* core = nullptr;
  engine::Ref<IBadgesStorage> storage;
  engine::Ref<engine::Object> badgesRoot;

 private:
  engine::Ref<engine::Object> badgeElement;  // switched off
  std::vector<engine::Ref<BaseBadgeController>> views;
  size_t spawned = 0;  // the others wait
};

// What the player has. A tap puts a badge on, or takes it off.
class ActiveBadgePageController final : public BasePageController {
 public:
  static void Fields(auto& self, auto& field) {
    BasePageController::Fields(self, field);
    field("nothingYet", self.nothingYet, {.optional = true});
    field("hint", self.hint, {.optional = true});
  }

 private:
  void SpawnBadges() override;
  engine::Ref<engine::Object> nothingYet, hint;
};

// The next levels that can be had in one way, and below them what has been reached.
class BadgeListsController : public BasePageController {
 public:
  static void Fields(auto& self, auto& field) {
    BasePageController::Fields(self, field);
    field("alreadyHaveListRoot", self.alreadyHaveListRoot);
    field("canGetTitleText", self.canGetTitleText);
    field("alreadyHaveTitleText", self.alreadyHaveTitleText);
    field("spaceObject", self.spaceObject);
  }

 protected:
  void SpawnBadges() override;
  virtual bool Lists(BadgeType type, BadgeSpawnType list) const = 0;
  virtual const IBadge* FindBadge(const std::string& id) const { return storage->FindBadgeById(id); }
  virtual void ProcessNewBadgeInstance(BaseBadgeController&) {}

 private:
  engine::Ref<engine::Object> alreadyHaveListRoot, canGetTitleText, alreadyHaveTitleText, spaceObject;
};

// The badges that are won by playing: those the player has, and those he can still get.
class BadgeInfoPageController final : public BadgeListsController {
  bool Lists(BadgeType type, BadgeSpawnType list) const override;
};

// The badges that money buys.
class BadgeBuyPageController final : public BadgeListsController {
  bool Lists(BadgeType type, BadgeSpawnType) const override { return type == BadgeType::Purchasable; }
  void ProcessNewBadgeInstance(BaseBadgeController& view) override;
};

}  // namespace Tovaru::Clans::Badges
