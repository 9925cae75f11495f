/*
 * Registers what the clan event screens are built from, so that templates and the clan core can
 * find it by name or kind. DeclareClanEventScreens is the one entry: it declares the two versus
 * screens, queues the battle screen until there is a catalogue and a core to add it with, pairs
 * the versus alerts with their views, and adds the component types. It has to run before a
 * template that names one of these types is instantiated.
 */
#include "clans/events_ui/declare.h"

#include "clans/events_ui/alerts/alert_views.h"
#include "clans/events_ui/cards/event_cards.h"
#include "clans/events_ui/map/map_fragment.h"
#include "clans/events_ui/pages/section.h"
#include "clans/events_ui/pages/statistics.h"

namespace Tovaru::Clans {

namespace {

// The map screen raises the tutorial and energy purchase alerts by type alone; the pairing made
// here leads from an alert to its controller.
void DeclareVersusAlerts() {
  using Alerts::DeclareAlertView;
  DeclareAlertView<VersusEventChestAlert, VersusEventChestAlertController>("VersusEventChestAlertController",
                                                                           "versusEventChestAlertController");
  DeclareAlertView<VersusEventChestsAlert, VersusEventChestsAlertController>(
      "VersusEventChestsAlertController", "versusEventChestsAlertController");
  DeclareAlertView<VersusEventEnergyPurchaseAlert, VersusEventEnergyPurchaseAlertController>(
      "VersusEventEnergyPurchaseAlertController", "versusEventEnergyPurchaseAlertController");
  DeclareAlertView<VersusEventTutorialAlert, VersusEventTutorialAlertController>(
      "VersusEventTutorialAlertController", "versusEventTutorialAlertController");
}

// The game brings its template, if it has clan battles.
void AddBattleScreen(Screens::FragmentCatalogue& catalogue, ClanCore& core) {
  // The template name is read when this runs, so the configuration must be set by then. The lambda
  // holds the core by reference, so the core has to outlive the catalogue's use of it.
  catalogue.Add<BattleEventFragment>(
      ClanFragmentKind::BattleEvent, core.Configuration().externalFragments.battleEvent,
      [&core](BattleEventFragment& view, FragmentsSystem& system, auto&) { view.Inject(core, system); },
      [](auto&) {
        // Looked up at each call, since there may be no events core; the null test has to come
        // before its settings are read.
        return FindEventsCore() && FindEventsCore()->EventSettings().IsEventSupported(EventType::Battle);
      });
}

}  // namespace

void DeclareClanEventScreens() {
  DeclareClanScreen<VersusEventMapFragment>("VersusEventMapFragment", &ClanFragments::versusEventMapFragment);
  DeclareClanScreen<VersusEventFragment>("VersusEventFragment", &ClanFragments::versusEventFragment);
  // Appended, not replaced: a second call of this function would put the battle screen in the list
  // twice.
  engine::The<ClanExtensions>().fragments.push_back(AddBattleScreen);
  DeclareVersusAlerts();
  auto& types = engine::The<engine::ComponentTypes>();
  // The string is the type that a component in a template names, so changing one means changing
  // the templates too. The battle card and screen are left to the game, which registers its
  // derived classes itself.
  types.Add<VersusEventClanTopElementController>("VersusEventClanTopElementController");
  types.Add<VersusEventClanAdditionalController>("VersusEventClanAdditionalController");
  types.Add<VersusEventClanPreviewController>("VersusEventClanPreviewController");
  types.Add<VersusEventClanRewardPosController>("VersusEventClanRewardPosController");
  types.Add<VersusEventUserPreviewController>("VersusEventUserPreviewController");
  types.Add<VersusEventChestViewController>("VersusEventChestViewController");
  types.Add<VersusEventAwardsSpawnController>("VersusEventAwardsSpawnController");
  types.Add<VersusEventMapController>("VersusEventMapController");
  types.Add<VersusEventPointController>("VersusEventPointController");
  types.Add<VersusEventPointViewController>("VersusEventPointViewController");
  types.Add<BuyEnergyButtonView>("BuyEnergyButtonView");
  types.Add<VersusEventSubMenuContainer>("VersusEventSubMenuContainer");
  types.Add<VersusEventSubMenuExpandController>("VersusEventSubMenuExpandController");
  types.Add<VersusEventAttackSubMenuController>("VersusEventAttackSubMenuController");
  types.Add<VersusEventSectionController>("VersusEventSectionController");
  types.Add<VersusEventBattleRootController>("VersusEventBattleRootController");
  types.Add<VersusEventRewardRootController>("VersusEventRewardRootController");
  types.Add<VersusEventLeftBlockController>("VersusEventLeftBlockController");
  types.Add<VersusEventRightBlockController>("VersusEventRightBlockController");
  types.Add<VersusEventCapturedPointController>("VersusEventCapturedPointController");
  types.Add<VersusEventPlayerInfoController>("VersusEventPlayerInfoController");
  types.Add<VersusEventChestController>("VersusEventChestController");
  types.Add<VersusEventEnergyPurchaseItem>("VersusEventEnergyPurchaseItem");
  types.Add<VersusEventTutorialElementController>("VersusEventTutorialElementController");
  types.Add<EventCardsContainer>("EventCardsContainer");
}

}  // namespace Tovaru::Clans
