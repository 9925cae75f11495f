#pragma once
#include "clans/widgets/clan_screens.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"
#include "framework/ui/lists/country_selector.h"
#include "framework/ui/widgets/state_widgets.h"

// How the player says which clans or players he wants to see.

namespace Tovaru::Clans {

enum class DateType : int32_t { AllTime, Weekly, Daily };

inline engine::NameTable<DateType> EnumNames(DateType) {
  return {{"all_time", DateType::AllTime}, {"weekly", DateType::Weekly}, {"daily", DateType::Daily}};
}
const char* GetTimeKey(DateType type);  // as the servers call it

// Whose top is the local one: the country of the player, or among clans that of his clan.
std::string HomeCountry(const IState& state, TopTargetType target);
// Players are not recommended, and whoever has no country has no local top.
bool HasTop(const IState& state, TopTargetType target, TopType type);

// The two drop-downs: which top, and of which period.
class ClanTopFilterSelectorController final : public engine::Component {
 public:
  template <class Type>
  struct Option {
    Type type{};
    std::string textLabel;  // a key; the local top has the name and the flag of its country instead
    engine::Asset<engine::Sprite> picture;

    static void Fields(auto& self, auto& field) {
      field("type", self.type, {.required = true});
      field("textLabel", self.textLabel);
      field("picture", self.picture);
    }
  };

  void OfferFor(const IState& state, TopTargetType target);
  void ResetTopType(TopType type);  // which tells nobody
  const engine::Event<TopType>& TopTypeChanged() const { return topTypeChanged; }
  const engine::Event<DateType>& DateTypeChanged() const { return dateTypeChanged; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("topTypeSelector", self.topTypeSelector);
    field("dateSelector", self.dateSelector);
    field("places", self.places, {.required = true});
    field("dates", self.dates, {.required = true});
  }

 private:
  engine::Ref<engine::ui::DropDown> topTypeSelector, dateSelector;
  std::vector<Option<TopType>> places;
  std::vector<Option<DateType>> dates;

  std::vector<TopType> offered;
  TopType topType = TopType::Local;
  engine::EventSource<TopType> topTypeChanged;
  engine::EventSource<DateType> dateTypeChanged;
};

// The search for clans. Its buttons open it, and then run it; typing alone searches nothing.
class SearchingController final : public engine::Component {
 public:
  void Inject(const IState& state);
  bool IsSearchEnabled() const { return isOpen; }
  void SetAvailable(bool on);  // without it there are no buttons, in either look
  void CloseSearch();

  const engine::Event<>& OnSearchingStarted() const { return started; }
  const engine::Event<>& OnSearchingFinished() const { return finished; }
  const engine::Event<const ClanSearch&>& OnSearchParamsChanged() const { return searches; }

  static void Fields(auto& self, auto& field) {
    field("searchButtons", self.searchButtons, {.required = true});
    field("inactiveSearchButtons", self.inactiveSearchButtons);
    field("clanNameInput", self.clanNameInput);
    field("closedClansToggle", self.closedClansToggle);
    field("demandingClansToggle", self.demandingClansToggle);
    field("countrySelector", self.countrySelector);
  }

 private:
  void EnableSearch();
  ClanSearch Wanted() const;
  bool CanSearch() const;
  void UpdateButtons();

  std::vector<engine::Ref<engine::ui::Button>> searchButtons;
  std::vector<engine::Ref<engine::Object>> inactiveSearchButtons;
  engine::Ref<GameCore::StateExtendedInputField> clanNameInput;
  engine::Ref<engine::ui::Toggle> closedClansToggle, demandingClansToggle;  // on: those are found too
  engine::Ref<GameCore::SearchCountrySelector> countrySelector;

  const IState* state = nullptr;
  bool isOpen = false, isAvailable = true;
  engine::EventSource<> started, finished;
  engine::EventSource<const ClanSearch&> searches;
};

}  // namespace Tovaru::Clans
