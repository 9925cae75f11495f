/*
 * Works out which tops suit the player, offers them in drop-downs, and runs the controls of the
 * clan search. OfferFor must run before a top can be picked, as it fills both the options and the
 * list that turns a picked index back into a type. The search starts closed: a press opens it, and
 * later presses raise a ClanSearch read from the controls. Choices leave as events, and the
 * listeners do the loading.
 */
#include "clans/screens_ui/tops/top_filters.h"

#include "clans/core/model/validate_helper.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

using engine::ui::DropDown;
using GameCore::CountriesContainer;

const char* GetTimeKey(DateType type) {
  return type == DateType::Daily ? "daily" : type == DateType::Weekly ? "weekly" : "all_time";
}

std::string HomeCountry(const IState& state, TopTargetType target) {
  // A clan without a country falls back on the player's. For a player from DE in a clan from FR,
  // Clans gives FR and Players gives DE.
  const bool byClan =
      target == TopTargetType::Clans && state.IsUserInClan() && !state.Clan()->Country.empty();
  return ValidateHelper::ValidateCountry(byClan ? state.Clan()->Country
                                                : state.ProfileCache()->LocalPlayer()->Country());
}

bool HasTop(const IState& state, TopTargetType target, TopType type) {
  if (type == TopType::Recommendations) return target == TopTargetType::Clans;
  return type != TopType::Local || CountriesContainer::IsCountry(HomeCountry(state, target));
}

// ---- The drop-downs ----

void ClanTopFilterSelectorController::OnCreated() {
  // The index counts the offered tops, not the configured places. With World, Local and
  // Recommendations configured and no home country, index 1 among clans is Recommendations. The
  // type is stored before the event is raised, so listeners find it current.
  bag += topTypeSelector->OnChanged().Subscribe(
      [this](int32_t index) { topTypeChanged.Raise(topType = offered[size_t(index)]); });
  bag += dateSelector->OnChanged().Subscribe(
      [this](int32_t index) { dateTypeChanged.Raise(dates[size_t(index)].type); });
}

void ClanTopFilterSelectorController::OfferFor(const IState& state, TopTargetType target) {
  const std::string homeCountry = HomeCountry(state, target);
  const std::string flag = engine::The<CountriesContainer>().Flag(homeCountry).Address();
  const DropDown::Option home{engine::Literal(GameCore::Localize(homeCountry)),
                              engine::The<engine::Assets<engine::Sprite>>().LoadNow(flag)};
  std::vector<DropDown::Option> tops, periods;
  offered.clear();
  for (const auto& [type, textLabel, picture] : places) {
    if (!HasTop(state, target, type)) continue;
    // Grows in step with tops, so that one index fits both.
    offered.push_back(type);
    tops.push_back(type == TopType::Local ? home : DropDown::Option{GameCore::Localize(textLabel), picture});
  }
  for (const auto& date : dates) periods.push_back({GameCore::Localize(date.textLabel), date.picture});
  topTypeSelector->SetOptions(std::move(tops));
  dateSelector->SetOptions(std::move(periods));
  ResetTopType(topType);
}

void ClanTopFilterSelectorController::ResetTopType(TopType type) {
  // Kept even when this target does not offer it. A local top that is missing for one target is
  // selected again once OfferFor runs for a target that has it.
  topType = type;
  const auto at = std::find(offered.begin(), offered.end(), type);
  if (at != offered.end()) topTypeSelector->SetValueSilently(int32_t(at - offered.begin()));
}

// ---- The search ----

void SearchingController::Inject(const IState& given) {
  // Only the address is kept, so the state must outlive this controller. EnableSearch reads it,
  // which is why Inject has to come first.
  state = &given;
  clanNameInput->SetLimit(ValidateHelper::ClanNameMaxLength);

  // No test of CanSearch is needed here, since UpdateButtons hides these buttons while an open
  // search has nothing to go by. Submitting from the keyboard passes no button and tests for
  // itself.
  for (const auto& button : searchButtons)
    bag += button->OnClick().Subscribe([this] { isOpen ? searches.Raise(Wanted()) : EnableSearch(); });
  bag += clanNameInput->OnSubmitted().Subscribe([this](const std::string&) {
    if (CanSearch()) searches.Raise(Wanted());
  });
  const auto update = [this](const auto&) { UpdateButtons(); };
  bag += clanNameInput->OnChanged().Subscribe(update);
  bag += closedClansToggle->OnChanged().Subscribe(update);
  bag += demandingClansToggle->OnChanged().Subscribe(update);
  bag += countrySelector->OnCountryChange().Subscribe(update);
}

void SearchingController::EnableSearch() {
  // Set before the controls change, because their events lead to UpdateButtons, which reads it.
  isOpen = true;
  closedClansToggle->SetOn(true);
  demandingClansToggle->SetOn(true);
  started.Raise();  // which brings its controls into sight
  engine::The<engine::ui::Layouts>().FinishNow();
  clanNameInput->SetText("");
  clanNameInput->Focus();
  const std::string home = HomeCountry(*state, TopTargetType::Players);
  countrySelector->Inject(engine::The<CountriesContainer>(),
                          {home, HomeCountry(*state, TopTargetType::Clans)});
  // A home country already narrows the search, so it can run before a name is typed. With any
  // country, the name has to be valid first.
  countrySelector->Select(CountriesContainer::IsCountry(home) ? home : CountriesContainer::kAnyCountry);
}

void SearchingController::CloseSearch() {
  // A second close does nothing, so finished is raised once for each search, and its listeners
  // already find the search closed.
  if (!std::exchange(isOpen, false)) return;
  finished.Raise();
  UpdateButtons();
}

ClanSearch SearchingController::Wanted() const {
  const std::string& country = countrySelector->Selected();
  // The toggles widen the search while the fields narrow it, hence the negations: both toggles on
  // give publicOnly and canJoin as false.
  return {.search = clanNameInput->Text(),
          .country = CountriesContainer::IsAnyCountryFlag(country) ? "" : country,
          .publicOnly = !closedClansToggle->IsOn(),
          .canJoin = !demandingClansToggle->IsOn()};
}

// Something has to narrow it: a filter, or else a name.
bool SearchingController::CanSearch() const {
  const ClanSearch wanted = Wanted();
  return wanted.publicOnly || wanted.canJoin || !wanted.country.empty() ||
         ValidateHelper::GetClanNameValidationError(wanted.search).empty();
}

void SearchingController::SetAvailable(bool on) {
  isAvailable = on;
  UpdateButtons();
}

void SearchingController::UpdateButtons() {
  // A closed search can be opened at any time, so its buttons stay usable. Once open, with both
  // toggles on, any country and no valid name, the inactive look takes their place.
  const bool usable = !isOpen || CanSearch();
  for (const auto& button : searchButtons) button->GetObject().SetActive(isAvailable && usable);
  for (const auto& look : inactiveSearchButtons) look->SetActive(isAvailable && !usable);
}

}  // namespace Tovaru::Clans
