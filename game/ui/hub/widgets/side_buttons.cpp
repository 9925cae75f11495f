/*
 * Sets up the buttons and signs that lead from the home page to events, hell mode, laboratories
 * and other screens. InitOnHome subscribes a widget's redraw to what can change it and, where
 * there is such a redraw, also runs it once by hand so that the first view does not wait for an
 * event. The events and hell mode buttons return before they subscribe when they are hidden, so
 * they stay hidden until InitOnHome runs again. ShowVersusMap and ShowHellModeAlert open something
 * without a tap and return whether they did, and both keep a flag in shared state so as not to
 * repeat themselves.
 */
#include "game/ui/hub/widgets/side_buttons.h"

#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta/events/events_feature.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/hub_pages.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/core/asset_config.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/core/configs/hell_mode_config.h"
#include "game/core/configs/main_config.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/ui/hub/modes/hell_alerts.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

using GameCore::Features::Screens::CoreScreens;

namespace {

// Null when there is no events feature, which is why the callers test it before use.
auto* Calendar() { return FindThe<GameCore::Features::Events::EventsFeature>(); }

bool IsHellModeOpen() { return The<ActivitiesState>().Storyline().IsOpen(BattleType::HellMode); }

// Follows the two conditions that UpdateView sets for the button. If clans are open, what is
// lacking is membership; otherwise it is the location, which goes on as an index counted from 0.
void TellWhatOpensEvents() {
  if (The<ClansVersusManager>().IsClansOpen()) return TellWhatOpens("EVENTS_JOIN_CLAN");
  TellLocationThatOpens("COMPLETE_LOCATION_EVENTS", The<ClansVersusConfig>().openClansId);
}

// Goes from the main laboratory to its opening condition and from there to the group of properties
// that the condition names. A gap at any step leaves the group null, and the player gets the
// general answer.
void TellWhatOpensLabs() {
  using namespace Blueprints;
  const auto* building = The<LabsUpgradeManager>().MainLab();
  const auto* condition =
      building ? FindTask<UnitPropertyLabConditionTask>(building->ConditionsOpen()) : nullptr;
  const auto* group =
      condition ? AssetConfig<UnitPropertiesConfig>().FindGroupWith(condition->PropertyKey()) : nullptr;
  group ? TellWhatOpens("LAB_UNLOCK_GROUP", {GameCore::Localize(group->Name())})
        : TellWhatOpens("LAB_OPENS_LATER");
}

engine::Task<> OpenLabs() {
  using namespace Managers::Router;
  // The castle page is looked up only after the navigation has finished, as it may not exist
  // earlier. If it is still not found, the player simply stays where the navigation has led.
  co_await The<INavigation>().Open(RoutKeys::Hub::hubCastlePage, {}, LoadingScreenKeys::loading);
  if (auto* castle = FindThe<ICastlePage>()) castle->SwitchToLabTab();
}

}  // namespace

// ---- Events ----

void CalendarEventsButton::InitOnHome(engine::Bag& disp) {
  auto* screens = CoreScreens();
  GetObject().SetActive(Calendar() && screens);
  if (!GetObject().IsSwitchedOn()) return;
  // Behind any panel the player may have joined or left a clan.
  disp += screens->CorePanelsShowStateChanged().Subscribe([this](bool isShown) {
    if (!isShown) Reload();
  });
  disp += screens->ClansShowStateChanged().Subscribe([this](bool) { Reload(); });
  const ClansVersusManager& clans = The<ClansVersusManager>();
  // Takes whatever arguments an event brings and drops them, so one handler serves all three.
  const auto update = [this](auto&&...) { UpdateView(); };
  disp += clans.OnEventStateChange().Subscribe(update);
  disp += clans.OnEnergyStateChanged().Subscribe(update);
  disp += clans.OnStartEvent().Subscribe(update);
  disp += button->OnClick().Subscribe([this, screens] {
    CompleteFlyingIcons();
    if (war) war->ReloadVersus();  // the calendar may list a newer map, and only a known one can be entered
    screens->OpenFragment(GameCore::Features::Screens::CoreFragmentKind::Events);
  });
  disp += button->OnClickWhileOff().Subscribe(TellWhatOpensEvents);
  Reload();
}

// Redraws at once with what is known now. Later changes arrive through the subscriptions and
// through OnFixedStep.
void CalendarEventsButton::Reload() const {
  The<ClansVersusManager>().ReloadEvents();
  UpdateView();
}

void CalendarEventsButton::UpdateView() const {
  if (!Calendar()) return;
  const ClansVersusManager& clans = The<ClansVersusManager>();
  const bool isEnabled = clans.IsClansOpen() && Calendar()->IsPlayerInClan();
  button->SetInteractableState(isEnabled);
  enableContainer->SetActive(isEnabled);
  disableContainer->SetActive(!isEnabled);

  int32_t count = 0;
  // Without versus data, or while the button is disabled, the count stays 0 and the counter is
  // hidden, even if there are rewards to collect.
  if (const auto versus = war && isEnabled ? war->VersusData() : std::nullopt) {
    const bool isPlayable = versus->energy > 0 && versus->isRunning && clans.IsAnyOfCurrentsEventsStarted();
    // A battle that can be played adds one to the rewards: two rewards and a playable battle show
    // 3.
    count = clans.CountRewardAvailable() + isPlayable;
  }
  counterContainer->SetActive(count > 0);
  counterText->SetText(engine::ToText(count));
}

bool CalendarEventsButton::ShowVersusMap() const {
  ClansVersusState& state = The<ClansVersusState>();
  if (!state.ShowVersusMap()) return false;
  // The request is used up before the other checks, so a map that cannot open now is not tried
  // again at the next call.
  state.SetShowMapState(false);
  const auto versus = war ? war->VersusData() : std::nullopt;
  if (!versus || !versus->isRunning) return false;
  // The war is surely there, since without it there would have been no versus data above.
  war->ReloadVersus();
  CompleteFlyingIcons();  // the battle's gold would fly over the map
  auto* calendar = Calendar();
  if (!calendar || !calendar->Data() || calendar->Data()->currentEvents.empty()) return false;
  calendar->OpenEvent(calendar->Data()->currentEvents.front());
  return true;
}

// ---- Hell mode ----

void HellModeButtonView::InitOnHome(engine::Bag& disp) {
  auto* screens = CoreScreens();
  GetObject().SetActive(screens && IsHellModeOpen());
  if (!GetObject().IsSwitchedOn()) return;
  disp += button->OnClick().Subscribe([screens] {
    screens->OpenCustomFragment(
        kFragmentKey, GameCore::Features::Screens::CustomFragmentOptions().WithAlreadyShownCheckSkip());
  });
  disp += screens->CorePanelsShowStateChanged().Subscribe([this](bool) { UpdateCounter(); });
  // The energy is read anew each second, so a change shows without an event of its own.
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { UpdateCounter(); });
  // The record is read only here, so a new one appears the next time InitOnHome runs. With a
  // record of 12 the wave text gets "12", and with 0 the mode's plain title stands instead.
  const int32_t record = The<HellModeState>().WaveRecord();
  record > 0 ? waveText->SetLocalizeKey(waveLocalizeKey, {engine::ToText(record)})
             : waveText->SetLocalizeKey("HOME_HELL_MODE");
  UpdateCounter();
}

void HellModeButtonView::UpdateCounter() const {
  const HellModeState& state = The<HellModeState>();
  counterContainer->SetActive(state.HasEnergyToAttack());
  counterText->SetText(engine::ToText(state.EnergyCount()));
}

bool HellModeButtonView::ShowHellModeAlert() const {
  HellModeState& state = The<HellModeState>();
  auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>();
  if (!alerts || !IsHellModeOpen() || state.FirstInfoAlertShowed()) return false;
  alerts->AddAlert<HellModeInfoAlert>();
  // Set only once the alert has been added. A call that finds no alerts feature leaves it unset,
  // and a later one can still show the alert.
  state.SetFirstInfoAlertShowed(true);
  return true;
}

// ---- Signs and plain buttons ----

void LabButton::InitOnHome(engine::Bag& disp) {
  const ILabsUpgradeManager& labs = The<ILabsUpgradeManager>();
  // The open parameter list lets the same function serve the upgrade event and the direct call
  // below, which passes nothing.
  const auto show = [this, &labs](const auto&...) {
    const bool isOpen = labs.IsAvailableLabButton();
    button->SetInteractableState(isOpen);
    activeState->SetActive(isOpen);
    notActiveState->SetActive(!isOpen);
  };
  disp += labs.OnUpgradeLab().Subscribe(show);
  disp += button->OnClick().Subscribe([] { OpenLabs().Forget(); });
  disp += button->OnClickWhileOff().Subscribe(TellWhatOpensLabs);
  show();
}

void SpeedTimeSign::InitOnHome(engine::Bag& disp) {
  // The subscription belongs to the bag and not to the sign's visibility, so a hidden sign comes
  // back when time is added.
  const auto show = [this] {
    const double left = The<BattleSpeedInfo>().Timer();
    GetObject().SetActive(left > 0 && The<BattleRewardConfig>().useSpeedX2Timer);
    GetObject().Get<WordTimerController>().SetTime(left);
  };
  disp += The<ITimeManager>().OnSecondPassed().Subscribe(show);  // a reward may add to it
  show();
}

void HomeRouteButton::InitOnHome(engine::Bag& disp) {
  using namespace Managers::Router;
  // An ordinary button is shown in either mode, one for debugging only in debug mode.
  GetObject().SetActive(!isForDebug || The<MainConfig>().debugMode);
  disp += GetObject().Get<UIButton>().OnClick().Subscribe(
      [this] { The<IRouter>().GoTo(rout, LoadingScreenKeys::loading); });
}

}  // namespace Tovaru::Game
