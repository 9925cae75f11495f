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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("badgesTab", self.tabs[0], {.required = true});
    field("getTab", self.tabs[1], {.required = true});
    field("buyTab", self.tabs[2], {.required = true});
    field("badgesPage", self.pages[0], {.required = true});
    field("getPage", self.pages[1], {.required = true});
    field("buyPage", self.pages[2], {.required = true});
    field("userMarkContainers", self.userMarkContainers);
    field("scrollShadow", self.scrollShadow, {.required = true});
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
