/*
 * Runs the screen with the tops of clans and of players. It makes one list controller for each,
 * passes every change of type or period to both, and shows the one whose tab is chosen.
 * SwitchToType keeps the optional switch, both lists and the header in step. When the player's
 * clan or home country changes, FollowPlayer drops the cached clan tops and offers the filters
 * anew. The controllers exist only from OnStarted on, so focus that comes earlier is ignored.
 */
#include "clans/screens_ui/tops/top_fragment.h"

#include "clans/core/localization_keys.h"
#include "engine/core/text.h"
#include "engine/render/rich_text.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

// ---- The header ----

namespace {

void ShowCountry(CountryTopView& view, const std::string& code) {
  view.SetView(engine::The<GameCore::CountriesContainer>().Flag(code),
               engine::Literal(GameCore::Localize(code)));
}

}  // namespace

void ClanTopHeaderController::Show(const IState& state, TopType type, bool isSearching) {
  const bool inClan = state.IsUserInClan();
  const Objects& navigation = inClan ? topContainersClan : topContainersNoClan;
  // An object can belong to both sets. One that the coming set also holds is passed over, so it is
  // not switched off just to be switched on again.
  for (const auto& object : inClan ? topContainersNoClan : topContainersClan) {
    if (std::find(navigation.begin(), navigation.end(), object) == navigation.end()) object->SetActive(false);
  }
  for (const auto& object : navigation) object->SetActive(!isSearching);
  for (const auto& object : searchContainers) object->SetActive(isSearching);
  createClanContainer->SetActive(!inClan && !isSearching);
  // Remembered, because the countries can arrive before or after the header is shown. Each of the
  // two methods stores its half and shows the container only if both halves agree.
  wantsCountryTop = type == TopType::World && !isSearching;
  countryTopContainer->SetActive(wantsCountryTop && hasCountryTop);
  // For a member of a clan that has a country this is the clan's, not the player's own.
  if (playerCountry) ShowCountry(*playerCountry, HomeCountry(state, TopTargetType::Clans));
  // The rest concerns the landscape title; anything added below this line would be skipped in
  // portrait.
  if (!InLandscapeOrientation()) return;
  titleText->GetObject().SetActive(!isSearching);
  titleText->SetText(
      engine::ToUpper(GameCore::Localize(inClan ? LocalizationKeys::Tops : LocalizationKeys::Clans)));
}

void ClanTopHeaderController::UpdateCountriesTop(const std::vector<CountryTopEntry>& countries) {
  // Goes by the views, not the countries: three views and five countries show the first three,
  // while two countries leave the third view hidden.
  for (size_t i = 0; i < countryTopViews.size(); ++i) {
    countryTopViews[i]->GetObject().SetActive(i < countries.size());
    if (i < countries.size()) ShowCountry(*countryTopViews[i], countries[i].name);
  }
  hasCountryTop = !countries.empty() && !countryTopViews.empty();
  countryTopContainer->SetActive(wantsCountryTop && hasCountryTop);
}

// ---- The screen ----

void ClanTopFragment::OnStarted() {
  ClanFragment::OnStarted();
  // Taken before the subscriptions, so that a first clan event that brings nothing new is
  // recognised as such.
  shownFor = Standing();
  // Both controllers must exist before the handlers below are wired and before SwitchToType, as
  // these use them without a test.
  clanTop = std::make_unique<ClanTopListController>(*this, *view);
  playerTop = std::make_unique<PlayerTopListController>(*this, *view);

  bag += clanTop->OnCountries().Subscribe(
      [this](const auto& countries) { header->UpdateCountriesTop(countries); });
  bag += tabs->OnChosen().Subscribe([this](TopTargetType next) { OnTabChanged(next); });
  bag += view->filters->TopTypeChanged().Subscribe([this](TopType type) { SwitchToType(type); });
  if (topSwitch) bag += topSwitch->OnChosen().Subscribe([this](TopType type) { SwitchToType(type); });
  bag += view->filters->DateTypeChanged().Subscribe([this](DateType type) {
    clanTop->SwitchToDateType(type);
    playerTop->SwitchToDateType(type);
  });
  bag += createClanButton->OnClick().Subscribe([this] { OnCreateClanRequest(); });
  bag += State().OnClanChanged().Subscribe([this](const ClanPtr&) { FollowPlayer(); });
  WireSearch();

  SwitchToType(topType);
  // Silent, since ShowTab is called below in any case.
  tabs->ChooseSilently(target);
  ShowPageLoader(true);
  ShowTab();
}

void ClanTopFragment::WireSearch() {
  searching->Inject(State());
  bag += searching->OnSearchingStarted().Subscribe([this] {
    UpdateHeader();
    clanTop->OnStartSearching();
  });
  bag += searching->OnSearchParamsChanged().Subscribe(
      [this](const ClanSearch& search) { clanTop->Search(search); });
  bag += searching->OnSearchingFinished().Subscribe([this] {
    clanTop->OnFinishSearching();
    // The type is the one from before the search, hence the force.
    SwitchToType(topType, true);
  });
}

bool ClanTopFragment::BackRequest() {
  // The first back closes the search and is used up by that; the next finds it closed and returns
  // false.
  if (!searching->IsSearchEnabled()) return false;
  searching->CloseSearch();
  return true;
}

void ClanTopFragment::OnTabChanged(TopTargetType next) {
  if (!clanTop->CanChangeController() && !playerTop->CanChangeController())
    return tabs->ChooseSilently(target);
  target = next;
  ShowTab();
}

void ClanTopFragment::ShowTab() {
  const bool ofClans = target == TopTargetType::Clans;
  view->filters->OfferFor(State(), target);
  searching->SetAvailable(ofClans);
  // Both controllers were made on the same view, so the one that leaves hides before the other
  // shows.
  ofClans ? playerTop->HideRoot() : clanTop->HideRoot();
  ofClans ? clanTop->ShowRoot() : playerTop->ShowRoot();
}

void ClanTopFragment::SwitchToType(TopType type, bool force) {
  topType = type;
  // Silent, or the switch would raise its own event and call this method again.
  if (topSwitch) topSwitch->ChooseSilently(type);
  clanTop->SwitchToType(type, force);
  playerTop->SwitchToType(type, force);
  UpdateHeader();
}

std::string ClanTopFragment::Standing() const {
  // The clan and both home countries make one string, so a single comparison covers them. Joining
  // a clan from another country changes the first two parts; moving to another clan of the same
  // country changes only the first.
  const std::string clanId = State().Clan() ? State().Clan()->Id : "";
  return engine::Format("{0} {1} {2}", clanId, HomeCountry(State(), TopTargetType::Clans),
                        HomeCountry(State(), TopTargetType::Players));
}

// Every validation tells of the clan, mostly of the same one.
void ClanTopFragment::FollowPlayer() {
  // Stores the new standing and compares the old one in one step. Without this test, each
  // validation would drop the cache and load the top again.
  if (std::exchange(shownFor, Standing()) == Standing()) return;
  clanTop->InvalidateCache();
  view->filters->OfferFor(State(), target);
  // Closing the search raises its finished event, whose handler makes the same forced switch, so
  // either way it happens once.
  searching->IsSearchEnabled() ? searching->CloseSearch() : SwitchToType(topType, true);
}

void ClanTopFragment::OnCreateClanRequest() {
  if (State().IsUserInClan()) return;
  // The callback can come long after this call, when the screen may be gone, so it holds a Ref and
  // tests it.
  Fragments().ShowFragment(ShowClanEdit{[self = engine::Ref<ClanTopFragment>(this)] {
    if (self) self->CloseRequest();
  }});
}

void ClanTopFragment::OnFocus() {
  if (!clanTop) return;  // it was covered before it has started
  // Only changes of the clan are subscribed to; a change of the player's own country is noticed
  // here at the latest.
  FollowPlayer();
  clanTop->OnFocus();
  playerTop->OnFocus();
}

void DeclareClanTops() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ClanTopHeaderController>("ClanTopHeaderController");
  types.Add<TopListView>("TopListView");
  types.Add<TopSwitchController>("TopSwitchController");
  types.Add<TopTargetSwitchController>("TopTargetSwitchController");
  types.Add<ClanTopFilterSelectorController>("ClanTopFilterSelectorController");
  types.Add<SearchingController>("SearchingController");
  // The screen and the request ShowClanTop are both declared with the same member of
  // ClanFragments, so the two have to be changed together.
  DeclareClanScreen<ClanTopFragment>("ClanTopFragment", &ClanFragments::clanTop);
  DeclareClanRequest<ClanTopFragment, ShowClanTop>(&ClanFragments::clanTop);
}

}  // namespace Tovaru::Clans
