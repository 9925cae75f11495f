/*
 * Drives the clans' opening panel from the shared state. On start it subscribes to changes, wires
 * the buttons, places the game's section and then asks the server; a successful answer leads to
 * ShowClanActualState, which brings the views up to date and chooses between the feed and the ways
 * into a clan. Later redraws come from a changed clan or from the last fragment closing. A failed
 * answer leaves the views alone and offers another try.
 */
#include "clans/screens_ui/landing/landing_panel.h"

#include "clans/core/localization_keys.h"
#include "engine/data/preferences.h"
#include "engine/render/rich_text.h"
#include "engine/ui/input_field.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

// ---- Setting up ----

void LandingClanPanel::OnConnected() {
  // The bar serves the upright layout only; the same test guards its update in
  // ShowClanActualState.
  if (tabBarController && !InLandscapeOrientation()) tabBarController->Inject(*this);
  if (cards) cards->Inject(*this);
  noClan->Inject(*this);
  feed->Inject(*this, *loader);
}

void LandingClanPanel::OnStarted() {
  bag += State().OnClanChanged().Subscribe([this](const ClanPtr& clan) {
    if (clan) TryShowChatMentionAlert();
    // What a page has asked for may come true after that has closed.
    if (!isAsking && !HasFragments() && shown != Standing(State())) ShowClanActualState();
  });
  bag += fragmentsController->FragmentsCountChanged().Subscribe([this](int32_t count) {
    // Only the closing of the last fragment counts: 1 to 0 refreshes, while 2 to 1 and 0 to 0 do
    // not.
    if (std::exchange(previousFragmentsCount, count) > 0 && count == 0) Refresh();
  });
  bag += The<engine::ui::ScreenKeyboard>().OnHeightRatio().Subscribe([this](float ratio) {
    const float offset = MakeRoomForKeyboard(ratio, *contentRect, *keyboardOffsetRect);
    if (headerController && !InLandscapeOrientation()) headerController->UpdateActualButton(offset);
  });
  WireButtons();
  MakeGameSection();
  // Comes last, so that the subscriptions above already hear whatever the request changes. A state
  // that another panel has initialized is only validated.
  Ask(this, {.isFirst = !State().Initialized()}).Forget();
}

void LandingClanPanel::WireButtons() {
  // Each button gets its own copy of the action, and an empty list simply wires nothing.
  auto wire = [this](const Buttons::List& list, const Block<>& action) {
    for (const auto& button : list) bag += button->OnClick().Subscribe(action);
  };
  // The target is captured by value, because the returned action outlives this call.
  auto opening = [this](auto what) { return [this, what] { Fragments()->ShowFragment(what); }; };
  // The clan is looked up at each click, not at wiring, so the same button leads to the clan's
  // page or to recommendations as membership changes.
  auto openClan = [this] {
    State().Clan() ? Fragments()->ShowFragment(ShowClanInfo{State().Clan()})
                   : Fragments()->ShowFragment(ShowClanTop{.type = TopType::Recommendations});
  };
  wire(buttons.close, [this] { CloseRequest(); });
  wire(buttons.badges, opening(ClanFragmentKind::PlayerBadges));
  wire(buttons.profile, [this] {
    // Read at the click as well, so that the page opens with the player and clan of that moment.
    const std::string id = State().ProfileCache()->LocalPlayer()->Id();
    Fragments()->ShowFragment(Screens::ShowClanPlayer{id, nullptr, State().User(), State().Clan()});
  });
  wire(buttons.profileEdit, opening(Screens::PlayerFragmentKind::PlayerEdit));
  wire(buttons.clan, openClan);
  wire(buttons.clans, opening(ShowClanTop{}));
  wire(buttons.games, opening(ClanFragmentKind::Games));
  wire(buttons.support, opening(ClanFragmentKind::Support));
  wire(buttons.globalChat, [this] { Core().ShowGlobalChat(); });
  // Whether the chat buttons are seen is settled here, once for the panel's run.
  for (const auto& button : buttons.globalChat)
    button->GetObject().SetActive(State().Modules().IsGlobalChatModuleActive());
  if (!InLandscapeOrientation()) return;
  wire(buttons.wideClan, openClan);
  wire(buttons.wideClanTop, opening(ShowClanTop{}));
  wire(buttons.widePlayerTop, opening(ShowClanTop{.target = TopTargetType::Players}));
  wire(buttons.wideRecommendations, opening(ShowClanTop{.type = TopType::Recommendations}));
}

void LandingClanPanel::MakeGameSection() {
  // Without a usable template gameSection stays null, which is why RefreshGameSection tests it.
  if (!Screens::IsScreenTemplate(Configuration().landingGameSection)) return;
  gameSection =
      &engine::Instantiate(Configuration().landingGameSection, gameSectionRoot.Get()).Get<GameSection>();
  // Subscribed before SetData, so that a section which hides or shows itself while taking its data
  // is heard. The last line then covers one that raised no event.
  bag += gameSection->OnHide().Subscribe([this] { ShowUnderSection(true); });
  bag += gameSection->OnShow().Subscribe([this] { ShowUnderSection(false); });
  gameSection->SetData(*this);
  ShowUnderSection(!gameSection->GetObject().IsSwitchedOn());
}

void LandingClanPanel::ShowUnderSection(bool on) {
  for (const auto& object : underGameSectionObjects) object->SetActive(on);
}

// ---- The state ----

Outcome LandingClanPanel::Ask(engine::Ref<LandingClanPanel> self, Request request) {
  // An error from an earlier try must not stay in sight during this one.
  self->error->Hide();
  if (request.showLoader) self->ShowLoader(self.Get());
  // Held across the wait, so that a clan change raised by the request itself does not redraw the
  // panel halfway.
  self->isAsking = true;
  const AsyncResult result =
      co_await (request.isFirst ? self->Core().FullStateInitialize() : self->Core().Validate());
  // The panel can be destroyed while the answer is under way. The caller still gets the result,
  // but no member may be touched.
  if (!self) co_return result;
  self->isAsking = false;
  // Runs even when no loader was asked for; the panel names itself as requester both here and when
  // showing.
  self->HideLoader(self.Get());
  if (result.Success()) {
    self->ShowClanActualState();
  } else {
    LogFailure("RevalidateClan", result);
    // The retry repeats the same request, so a first start that failed is again a full
    // initialization and not a mere validation.
    self->error->Show([self, request] { Ask(self, request).Forget(); }, result);
  }
  co_return result;
}

// Who comes back to an error need not ask to try again, and must not find his chat below it.
void LandingClanPanel::Refresh() { error->Showed() ? RevalidateClan(true).Forget() : ShowClanActualState(); }

void LandingClanPanel::RefreshGameSection() {
  if (!gameSection) return;
  // The section can go away during this call, hence the second test below.
  gameSection->UpdateInfo();
  if (gameSection) ShowUnderSection(!gameSection->GetObject().IsSwitchedOn());  // it may have come back
}

void LandingClanPanel::ShowClanActualState() {
  if (!State().Initialized()) return;  // nothing is known of him yet; the loader or the error says so
  const bool isMember = IsClanMember(State().Role());
  // Noted before the views are updated: a clan change raised by one of them then finds an equal
  // standing and starts no second redraw.
  shown = Standing(State());
  RefreshGameSection();
  introductionController->CheckIntroduction(*this);
  playerInfo->UpdateView();
  if (clanName)
    isMember ? clanName->SetText(engine::Literal(State().Clan()->Title))
             : clanName->SetKey(LocalizationKeys::NotInClan);
  // The crest and the icon exclude each other, and either may be absent from a layout.
  if (clanCrest) clanCrest->SetActive(isMember);
  if (noClanIcon) noClanIcon->SetActive(!isMember);
  // The plate belongs to the layout on its side and the tab bar to the upright one, so at most one
  // of them is updated.
  if (clanPlate && InLandscapeOrientation()) clanPlate->Validate();
  if (tabBarController && !InLandscapeOrientation()) tabBarController->Validate();
  if (cards) cards->UpdateCards();
  if (pushSettings) pushSettings->UpdateView(Core());
  if (isMember) {
    feed->Show();
    return noClan->Hide();
  }
  feed->Hide();
  // Hiding is not enough: a former member's feed is emptied too, so that nothing of the old clan
  // is left for the next time it shows.
  feed->Clear();
  noClan->Show();
}

void LandingClanPanel::Showed() {
  LandingPanelBase::Showed();
  // Tried here and again on a clan change, since the player may join only after the panel has been
  // shown. The stored preference keeps the second try from repeating the alert.
  TryShowChatMentionAlert();
}

void LandingClanPanel::TryShowChatMentionAlert() const {
  using namespace GameCore::Features::Alerts;
  auto& preferences = The<engine::Preferences>();
  // An applicant has no chat yet, and would not be told a second time.
  if (!IsClanMember(State().Role()) || preferences.GetInt("mention_showed") == 1) return;
  The<AlertsFeature>().AddAlert<ChatMentionAlert>();
  preferences.SetInt("mention_showed", 1);
}

// Ties each component class to a name. The names are independent of the C++ ones, as the games
// link shows, so renaming a class need not change its string.
void DeclareClanLanding() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<LandingClanPanel>("LandingClanPanel");
  types.Add<NoClanController>("NoClanController");
  types.Add<ClansIntroductionController>("ClansIntroductionController");
  types.Add<ActivityMark>("ActivityMark");
  types.Add<TabBarController>("TabBarController");
  types.Add<TabBarShadowController>("TabBarShadowController");
  types.Add<ClanTabButton>("ClanTabButton");
  types.Add<ClanTopLink>("ClanTopLink");
  types.Add<GlobalChatTabButton>("GlobalChatTabButton");
  types.Add<ScreenLink<ClanFragmentKind::Games>>("GamesTabButton");  // leads to the maker's other games
  types.Add<UnsupportedLink>("UnsupportedLink");
  types.Add<ClanInfoPlate>("ClanInfoPlate");
  types.Add<ClanRequestController>("ClanRequestController");
  types.Add<JoinRequestsGlareController>("JoinRequestsGlareController");
  types.Add<ClanPlateDataFoldController>("ClanPlateDataFoldController");
  types.Add<FixedCloseKeyboardButton>("FixedCloseKeyboardButton");
  types.Add<FloatingCloseKeyboardButton>("FloatingCloseKeyboardButton");
  types.Add<ProfileIconView>("ProfileIconView");
}

}  // namespace Tovaru::Clans
