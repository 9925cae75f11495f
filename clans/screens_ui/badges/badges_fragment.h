#pragma once
#include "clans/screens_ui/badges/badge_pages.h"
#include "clans/widgets/clan_screens.h"
#include "engine/ui/toggle.h"

namespace Tovaru::Clans::Badges {

// The player's badges in three tabs: those to wear, to earn and to buy.
class PlayerBadgesFragment final : public ClanFragment<ClanFragmentKind::PlayerBadges> {
 public:
  enum class TabType : int32_t { Undefined = -1, Badges, Get, Buy };

  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("badgesTab", self.tabs[0]);
    field("getTab", self.tabs[1]);
    field("buyTab", self.tabs[2]);
    field("badgesPage", self.pages[0]);
    field("getPage", self.pages[1]);
    field("buyPage", self.pages[2]);
    field("userMarkContainers", self.userMarkContainers);
    field("scrollShadow", self.scrollShadow);
    field("defaultTab", self.defaultTab);
  }

 private:
  void UpdatePages();
  void SelectTab(TabType tab);
  void UpdateShadow();

  std::array<engine::Ref<engine::ui::Toggle>, 3> tabs;
  std::array<engine::Ref<BasePageController>, 3> pages;
  std::vector<engine::Ref<engine::Object>> userMarkContainers;  // shown with the first tab
  engine::Ref<engine::ui::Group> scrollShadow;                  // between those and the list
  TabType defaultTab = TabType::Badges, currentTab = TabType::Undefined;
  bool hasShadow = false;
};

}  // namespace Tovaru::Clans::Badges
