/*
 * Opens and closes the panels of the core, the clans and the game, which are three panel
 * controllers sharing one fragment factory. A request names a kind or a small Show value, the
 * factory's catalogue finds the fragment for it, and the core controller opens that. The core's
 * own rows enter the catalogue at construction; the game, the clans and the players add theirs
 * when they connect. The feature is a thin front that builds the controller at its start and
 * passes calls on to it.
 */
#include "framework/ui/panels/screens_feature.h"

#include "framework/core/question.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/panels_controller.h"
#include "framework/ui/settings/declare.h"

namespace Tovaru::GameCore::Features::Screens {

class ScreensController final : public ICoreScreensSystem {
 public:
  // The factory gets its provider before it is injected, and the core rows go in last. The
  // external fragments are copied into a shared object, so the factory does not depend on the
  // lifetime of the configuration.
  ScreensController(const CoreScreensConfiguration& config, const ScreensFeatureInitOptions& roots)
      : panels(config.corePanels), gameRoot(roots.GameRootData), core(panels.fragmentsPanel) {
    factory.AddCustomFragmentProvider(std::make_shared<ExternalFragments>(config.externalFragments));
    core.Inject(factory, roots.CoreRootData);
    clanPanels.Inject(factory, roots.ClansRootData);
    AddCoreFragments(config.coreFragments);
  }

  // The game's fragments are connected even when it brings no panels of its own: the block runs
  // before the null check. Without panels the game pointer stays empty, which the queries below
  // allow for.
  void ConnectGame(std::shared_ptr<GamePanelsController> given,
                   const Block<FragmentsSystemFactory&>& connect) {
    DelegateUtils::SafeInvoke(connect, factory);
    if (!given) return;
    game = std::move(given);
    game->Inject(factory, gameRoot);
  }

  // ---- Clans ----

  void ConnectClans(ClansConnection connection) override {
    // Stored first, since the next two lines and the later calls read the stored connection and
    // not the moved-from argument.
    clans = std::move(connection);
    factory.AddCustomFragmentProvider(clans.externalFragments);
    DelegateUtils::SafeInvoke(clans.addFragments, Catalogue());
  }
  bool IsClansShowed() const override { return clanPanels.IsShowed(); }
  const engine::Event<bool>& ClansShowStateChanged() const override {
    return clanPanels.OnShowStateChanged();
  }

  // Does nothing until the clans are connected. An unregistered player gets the registration panel
  // in the core controller instead, and the landing panel follows from its success handler.
  void OpenClans() override {
    if (!clans.isRegistered) return;
    if (!clans.isRegistered()) {
      PlayerRegisterPanelOptions options;
      // This runs later, when the player has finished, so the clans are asked again and the
      // landing opens only if they agree that the player is registered.
      options.RegistrationSuccessHandler = [this] {
        if (clans.isRegistered()) OpenLanding();
      };
      core.OpenPanelWithOptions(players.registerPanel, std::move(options));
      return;
    }
    clanPanels.ShowRoot();
    OpenLanding();
  }
  void OpenGlobalChat() override { clanPanels.OpenPanel(clans.globalChatPanel, clans.injectPanel); }
  void CloseClans() override { clanPanels.CloseCurrentPanel(); }
  engine::Subscription HideClans() override { return clanPanels.HideRoot(); }
  void CloseClanPanels(const std::function<bool(const CorePanel&)>& which) override {
    clanPanels.ClosePanels(which);
  }

  // ---- The core ----

  bool HasOpenedPanels() const override {
    // The game's controller is tested for null first, as it is empty until ConnectGame brings one.
    // This asks whether a controller is shown, while IsAnyPanelOpened asks about the panels
    // inside.
    return core.IsShowed() || clanPanels.IsShowed() || (game && game->IsShowed());
  }
  bool IsAnyPanelOpened() const override {
    return core.IsAnyPanelOpened() || clanPanels.IsAnyPanelOpened() || (game && game->IsAnyPanelOpened());
  }
  const engine::Event<bool>& CorePanelsShowStateChanged() const override { return core.OnShowStateChanged(); }
  bool CloseCurrentFragment() override { return core.CloseCurrentFragment(); }
  void CloseCurrentPanel() override { core.DestroyCurrentPanel(); }
  engine::Subscription HideFragments() override { return core.HideRoot(); }

  // Refuses while the core is already shown, so a second request does not stack a fragment over
  // the first. The result tells whether something opened, which OpenLanguages needs before it
  // waits for a close.
  bool TryOpen(CoreFragmentKind kind, const FragmentOptions& options) {
    return !core.IsShowed() && OpenAsScreen(kind, options);
  }
  void OpenFragment(CoreFragmentKind kind, const FragmentOptions& options) override {
    TryOpen(kind, options);
  }
  void OpenSettings(const SettingsFragmentOptions& options) override {
    TryOpen(CoreFragmentKind::Settings, options);
  }
  // Unlike TryOpen, this leaves the choice to the caller. With the core shown,
  // ReturnIfAlreadyShown set means nothing happens; with it unset the fragment opens all the same.
  void OpenCustomFragment(const std::string& key, const CustomFragmentOptions& options) override {
    if (core.IsShowed() && options.ReturnIfAlreadyShown) return;
    core.OpenFragment(core.FindCustomFragment(key, options), options, true);
  }

  // Player fragments skip the check in TryOpen, so they can open from a screen that is already up.
  void OpenFragment(PlayerFragmentKind kind, const FragmentOptions& options) override {
    OpenAsScreen(kind, options);
  }
  void OpenPlayerInfo(const std::string& playerId, const FragmentOptions& options) override {
    OpenAsScreen(ShowServerPlayer{playerId}, options);
  }
  void OpenPlayerInfo(std::shared_ptr<const GameServer::ServerPlayer> player, UserPtr user, ClanPtr clan,
                      const FragmentOptions& options) override {
    // The player comes as a ready object here, so the id is left empty. The overload that takes an
    // id together with a user and a clan does the reverse and passes a null player.
    OpenAsScreen(ShowClanPlayer{{}, std::move(player), std::move(user), std::move(clan)}, options);
  }
  // The core is marked as shown only after the panel has really opened. Marking it regardless
  // would make HasOpenedPanels report a screen that is not there, and TryOpen refuse the next one.
  void OpenDailyLoginPanel() override {
    if (core.OpenPanel(panels.dailyLoginPanel)) core.SetShowed(true);
  }

  // Clan fragments go through Open and not OpenAsScreen, so the core controller gets false as its
  // last argument.
  void OpenFragment(ClanFragmentKind kind, const FragmentOptions& options) override { Open(kind, options); }
  void OpenClanUpgrades(const FragmentOptions& options) override { Open(ShowClanUpgrades{}, options); }
  void OpenPlayerInfo(const std::string& playerId, UserPtr user, ClanPtr clan,
                      const FragmentOptions& options) override {
    Open(ShowClanPlayer{playerId, nullptr, std::move(user), std::move(clan)}, options);
  }
  void OpenCouponPanel() override { core.OpenPanel(panels.couponPanel); }
  void OpenPVPArenaLeaguesPanel(PVPArenaLeaguesPanelOptions options) override {
    core.OpenPanelWithOptions(panels.pvpArenaLeaguesPanel, options);
  }
  // False means that no panel came up, either because the player is already registered or because
  // the panel did not open. The handlers in the options then have no panel to call them, so a
  // caller must not wait for them.
  bool TryOpenRegistration(PlayerRegisterPanelOptions options) {
    return !IsPlayerRegistered() && core.OpenPanelWithOptions(players.registerPanel, std::move(options));
  }
  void OpenRegistration(PlayerRegisterPanelOptions options) override {
    TryOpenRegistration(std::move(options));
  }

  void ConnectPlayers(PlayersConnection connection) override {
    players = std::move(connection);
    DelegateUtils::SafeInvoke(players.addFragments, Catalogue());
  }
  // Reads as not registered until the players connect, because the callback is empty before that.
  bool IsPlayerRegistered() const override { return players.isRegistered && players.isRegistered(); }
  FragmentCatalogue& Catalogue() override { return factory.Catalogue(); }

 private:
  // Settings and languages go in together through the settings helper, and the other three get one
  // row apiece.
  void AddCoreFragments(const CoreScreensConfiguration::CoreFragments& templates) {
    Settings::AddSettingsFragments(Catalogue(), templates.settings, templates.languages);
    Catalogue().Add(CoreFragmentKind::DebugMode, templates.devMode);
    Catalogue().Add(CoreFragmentKind::Events, templates.events);
    Catalogue().Add(CoreFragmentKind::Quests, templates.quests);
  }
  // Takes a kind or a Show value alike, since the catalogue looks up both. It differs from
  // OpenAsScreen only in the last argument, and the options serve both the lookup and the opening.
  template <class What>
  bool Open(const What& what, const FragmentOptions& options) {
    return core.OpenFragment(Catalogue().Find(what, options), options, false);
  }
  template <class What>
  bool OpenAsScreen(const What& what, const FragmentOptions& options) {
    return core.OpenFragment(Catalogue().Find(what, options), options, true);
  }
  // With the clans already shown, the current panel is refreshed, whichever it is, and no second
  // landing is opened. Otherwise the landing opens, and the shown state is set only if that
  // worked.
  void OpenLanding() {
    if (clanPanels.IsShowed()) {
      if (CorePanel* panel = clanPanels.CurrentPanel()) panel->Refresh();
    } else if (clanPanels.OpenPanel(clans.landingPanel, clans.injectPanel)) {
      clanPanels.SetShowed(true);
    }
  }

  // Members are built in this order, so panels must stay above core, whose constructor argument is
  // read from it. The factory stands above the controllers it is injected into and is therefore
  // destroyed after them.
  CoreScreensConfiguration::CorePanels panels;
  PanelRootData gameRoot;
  FragmentsSystemFactory factory;
  CorePanelsController core;
  PanelsController clanPanels;
  std::shared_ptr<GamePanelsController> game;
  ClansConnection clans;
  PlayersConnection players;
};

// ---- The feature ----

ScreensFeature::ScreensFeature(ScreensFeatureConfig config)
    : Feature(FeatureDependencyType::Screens, "Screens Feature"), config(std::move(config)) {}

// Defined here because the header only forward-declares the controller, and unique_ptr needs the
// complete type to delete it.
ScreensFeature::~ScreensFeature() = default;

engine::Task<AsyncResult> ScreensFeature::InitProcess(FeaturesInitOptions options, IFeatureStorage&) {
  controller = std::make_unique<ScreensController>(config.coreScreens, options.Screens);
  co_return {};
}

ICoreScreensSystem* ScreensFeature::CoreScreensSystem() const { return controller.get(); }

// A call made before the start is dropped and not kept for later, so the order of the calls
// matters.
void ScreensFeature::ConnectGame(std::shared_ptr<GamePanelsController> panels,
                                 const Block<FragmentsSystemFactory&>& connect) {
  if (controller) controller->ConnectGame(std::move(panels), connect);
}

void ScreensFeature::OpenClans() {
  if (controller) controller->OpenClans();
}

// Before the start the caller still gets a subscription, an empty one.
engine::Subscription ScreensFeature::HideClans() {
  return controller ? controller->HideClans() : engine::Subscription();
}

void ScreensFeature::CloseClans() {
  if (controller) controller->CloseClans();
}

// True means that the player registered through this very panel. Someone already registered gets
// false at once, as does a panel that fails to open. After that a success gives true, a cancel
// gives false, and a wait that ends with no answer falls back to false.
engine::Task<bool> ScreensFeature::OpenRegistration() {
  Question<bool> hasRegistered;
  if (!controller ||
      !controller->TryOpenRegistration({.RegistrationSuccessHandler = hasRegistered.Answer(true),
                                        .RegistrationCancelHandler = hasRegistered.Answer(false)}))
    co_return false;
  const std::optional<bool> answer = co_await hasRegistered.Wait();  // none when others take the panel away
  co_return answer.value_or(false);
}

// Waits only if the fragment opened; otherwise there would be nothing to close and the task would
// hang. The options are a local of the coroutine, so they live until the wait is over.
engine::Task<> ScreensFeature::OpenLanguages() {
  engine::Completion<> closed;
  LanguagesFragmentOptions options;
  options.OnCloseAction = [closed]() mutable { closed.Complete(); };
  if (controller && controller->TryOpen(CoreFragmentKind::Languages, options)) co_await closed;
}

// Null both when the feature does not exist and when it has not started, so callers have to check.
ICoreScreensSystem* CoreScreens() {
  const auto* feature = FindThe<ScreensFeature>();
  return feature ? feature->CoreScreensSystem() : nullptr;
}

// The component names are plain strings, so renaming a class leaves its registered name as it was.
void DeclareScreens() {
  The<FeatureCatalogue>().Add<ScreensFeature, ScreensFeatureConfig>(FeatureDependencyType::Screens);
  auto& types = The<engine::ComponentTypes>();
  types.Add<FragmentsPanel>("FragmentsPanel");
  types.Add<PVPArenaLeaguesPanel>("PVPArenaLeaguesPanel");
  types.Add<FragmentsController>("FragmentsController");
  types.Add<FragmentControls>("FragmentControls");
  types.Add<ScrollButtonControl>("ScrollButtonControl");
  types.Add<FragmentLoaderController>("FragmentLoaderController");
  types.Add<FragmentErrorController>("FragmentErrorController");
}

}  // namespace Tovaru::GameCore::Features::Screens
