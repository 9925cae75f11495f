#pragma once
#include "clans/core/model/clan.h"
#include "clans/screens_ui/badges/badge_pages.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

// The badges on the page of any clan. Both are given Modules().Find<ClanBadgesStorage>() once, and the clan
// each time it has been loaded.

namespace Tovaru::Clans::Badges {

// The tab; its template is "clans/badges/clan_tab".
class ClanBadgesController final : public BadgeListsController {
 public:
  void SetData(std::shared_ptr<const Model::Clan> next);

 private:
  bool Lists(BadgeType type, BadgeSpawnType list) const override;
  const IBadge* FindBadge(const std::string& id) const override;
  std::shared_ptr<const Model::Clan> clan;
};

// The strip in the header; its template is "clans/badges/clan_strip".
class ClanInfoBadgesController final : public BasePageController {
 public:
  void SetData(std::shared_ptr<const Model::Clan> next);
  // Shown for the player's own clan; the page lets it open the tab.
  engine::ui::Button& BadgesFragmentButton() const { return *badgesFragmentButton; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    BasePageController::Fields(self, field);
    field("scrollObject", self.scrollObject);
    field("badgesFragmentButton", self.badgesFragmentButton);
    field("clanIconView", self.clanIconView);
  }

 private:
  void SpawnBadges() override;
  engine::Ref<engine::Object> scrollObject;
  engine::Ref<engine::ui::Button> badgesFragmentButton;
  engine::Ref<GameServer::PredefinedIconView> clanIconView;
  std::shared_ptr<const Model::Clan> clan;
};

}  // namespace Tovaru::Clans::Badges
