#pragma once
#include "clans/screens_ui/tops/top_list.h"
#include "clans/widgets/parts/choice_switch.h"
#include "clans/widgets/parts/clan_blocks.h"

namespace Tovaru::Clans {

// Switches a ranking between the player's country, the world and recommendations.
using TopSwitchController = ChoiceSwitch<TopType>;
// Switches a ranking between clans and players.
using TopTargetSwitchController = ChoiceSwitch<TopTargetType>;

// What stands around the list: it depends on the top, on the search, and on whether the player has a clan.
class ClanTopHeaderController final : public engine::Component {
 public:
  void Show(const IState& state, TopType type, bool isSearching);
  void UpdateCountriesTop(const std::vector<CountryTopEntry>& countries);

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText);
    field("playerCountry", self.playerCountry, {.optional = true});
    field("countryTopContainer", self.countryTopContainer);
    field("countryTopViews", self.countryTopViews);
    field("createClanContainer", self.createClanContainer);
    field("searchContainers", self.searchContainers);
    field("topContainersClan", self.topContainersClan);
    field("topContainersNoClan", self.topContainersNoClan);
  }

 private:
  using Objects = std::vector<engine::Ref<engine::Object>>;
  engine::Ref<engine::ui::Label> titleText;
  engine::Ref<CountryTopView> playerCountry;
  engine::Ref<engine::Object> countryTopContainer, createClanContainer;
  std::vector<engine::Ref<CountryTopView>> countryTopViews;
  // An object may be in both of the last two.
  Objects searchContainers, topContainersClan, topContainersNoClan;
  bool hasCountryTop = false, wantsCountryTop = false;
};

// Clans and players by their rank, and where a player without a clan finds one.
class ClanTopFragment final : public ClanFragment<ClanFragmentKind::ClanTop> {
 public:
  void Inject(const ShowClanTop& request) { topType = request.type, target = request.target; }
  void OnStarted() override;
  void OnDestroyed() override { clanTop.reset(), playerTop.reset(); }
  void OnFocus() override;
  bool BackRequest() override;
  bool ProcessBackPress() override { return BackRequest() || ClanFragment::ProcessBackPress(); }

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("header", self.header);
    field("view", self.view);
    field("searching", self.searching);
    field("tabs", self.tabs);
    field("topSwitch", self.topSwitch, {.optional = true});
    field("createClanButton", self.createClanButton);
  }

 private:
  void WireSearch();
  void OnTabChanged(TopTargetType next);
  void ShowTab();
  void SwitchToType(TopType type, bool force = false);
  void FollowPlayer();
  void OnCreateClanRequest();
  void UpdateHeader() { header->Show(State(), clanTop->CurrentType(), searching->IsSearchEnabled()); }
  std::string Standing() const;  // all of the player that the tops depend on

  engine::Ref<ClanTopHeaderController> header;
  engine::Ref<TopListView> view;
  engine::Ref<SearchingController> searching;
  engine::Ref<TopTargetSwitchController> tabs;
  engine::Ref<TopSwitchController> topSwitch;  // for a layout with toggles beside the drop-down
  engine::Ref<engine::ui::Button> createClanButton;

  TopType topType = TopType::Local;  // the player's choice, which a search only covers
  TopTargetType target = TopTargetType::Clans;
  std::string shownFor;
  std::unique_ptr<ClanTopListController> clanTop;
  std::unique_ptr<PlayerTopListController> playerTop;
};

void DeclareClanTops();

}  // namespace Tovaru::Clans
