/*
 * Runs the start of the application as a chain of routines, each awaited before the next, and
 * afterwards ties the running game to the save and the analytics. Loading the bundles and starting
 * the game repeat until they succeed, with an alert between the attempts; an exception that gets
 * out of the chain leads to an alert and a restart of the application. The pointers to the save
 * and the analytics are filled in once the features are ready, and stay null where there is no
 * such feature, so their users check them first.
 */
#include "framework/app/app_controller.h"

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/platform/crash_reports.h"
#include "engine/render/window.h"
#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "foundation/base/native_utils.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/device/platform_services.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

using engine::Completion;
using engine::Routine;
using engine::Task;

namespace Tovaru::GameCore {

using Features::Alerts::AlertsFeature;
using Features::BackPress::BackPressFeature;
using Features::Localization::LocalizationFeature;

namespace {

constexpr const char* kLogTag = "AppController";

// Shows the error, and is done when the player wants to try again.
Task<> Apologise(const std::string& error, const std::string& reason = "") {
  Logger::Exception("ErrorAlert. AppController. " + error + (reason.empty() ? "" : " " + reason));
  // The callback completes a copy of `again` while the caller waits on this one, which works
  // because copies share their state. The wait is returned and not awaited here, so the two text
  // references are done with before the caller suspends.
  Completion<> again;
  AddInitErrorAlert(
      The<AlertsFeature>(), [again]() mutable { again.Complete(); }, 0, reason);
  return again.Wait();
}

Task<> PreloadAd() {
  auto* ads = FindThe<IAdsPreload>();
  if (!ads || ads->IsRewardedAdsAvailable()) co_return;
  co_await ads->TryToLoadRewardedAdsAsync();
}

}  // namespace

void AppController::OnCreated() { The<engine::Loop>().SetFrameRate(useRefreshRate ? 0 : frameRate); }

void AppController::OnStarted() {
  if (initOnStart) StartInitialize();
}

void AppController::StartInitialize(AppInitializationOptions options) {
  // The flag is set before the routine runs and is not cleared, so a second call does nothing and
  // its options are dropped, even after a failed start.
  if (!std::exchange(isStartInitialized, true)) StartRoutine(Start(std::move(options)));
}

// ---- The start ----

Routine AppController::Start(AppInitializationOptions options) {
  // The text is carried out of the handler because C++ allows no co_await inside a catch block.
  std::string error;
  try {
    co_await StartCore(std::move(options));
    co_await CacheBundles();
    co_await StartGame();
    co_await PrepareLaunch();
    co_await BeginGame();
    co_return;
  } catch (const std::exception& caught) {
    error = caught.what();
  }
  // Half of the game is there by now. Only a new process starts from nothing, and from the save as it was.
  saving = nullptr;
  // This wait can be long, and frames go on meanwhile. With `saving` null, neither OnFrame nor an
  // exit handler that is already subscribed touches the save.
  co_await Apologise("Error in the start:", error);
  NativeUtils::RestartApplication();
}

Routine AppController::PrepareLaunch() {
  co_await ChooseLanguage();
  if (auto* consent = FindThe<IConsentCheck>()) {
    // PlayerId asks the game adapter and is empty without one, so this step has to come after
    // StartGame.
    co_await consent->CheckForGDPR(PlayerId());
  }
  if (auto* chronometer = FindThe<IOfflineLimit>()) {
    co_await chronometer->CheckOffline();
  }
  co_await AskForTracking();
}

Routine AppController::StartCore(AppInitializationOptions options) {
  if (!options.SkipAppPlatformInitialization) {
    co_await The<AppPlatformService>().Initialize();  // a failure is in the log; the game can do without
  }
  FeaturesInitOptions features;
  features.Screens = {coreCanvas->CoreRootData(), coreCanvas->ClansRootData(), coreCanvas->GameRootData()};
  features.DropItemSystemsRoot = coreCanvas->DropItemSystemsRoot;
  features.AlertsRoot = coreCanvas->AlertsRoot;
  features.AppRestartController = this;
  features.OnError = [this](int64_t code, const ErrorMessage& message) {
    OnErrorInitializeCore(code, message);
  };
  features.SaveServices = std::move(options.SaveServices);
  features.AlertControllerFactories = std::move(options.AlertControllerFactories);

  // Initialize reports through a callback; the completion turns that into something the routine
  // can await.
  Completion<> ready;
  TQGC::Initialize(std::move(features), hub->WaitingCache(), [ready]() mutable { ready.Complete(); });
  co_await ready;
  if (auto* toasts = FindThe<Features::Notifications::NotificationsFeature>())
    toasts->SetNotificationController(coreCanvas->NotificationController);
  // The features can be found only from here on. Until then both pointers are null, and OnFrame
  // passes over the save.
  saving = FindThe<ISaving>();
  analytics = FindThe<IStartAnalytics>();
}

Routine AppController::CacheBundles() {
  // Without a bundler the loop is not entered. With one there is no limit to the attempts: if the
  // first fails, the player sees one alert, and accepting it leads to the second.
  while (bundler) {
    if (co_await bundler->CacheBundles()) break;
    co_await Apologise("Error loading bundles.");
  }
}

Routine AppController::StartGame() {
  if (auto* texts = FindThe<LocalizationFeature>()) {
    // Runs once for the present language and again whenever the texts change. A language without
    // "MULTIPLIERS" leaves the suffixes as they were.
    const auto takeSuffixes = [texts] {
      if (texts->HasTranslation("MULTIPLIERS"))
        Utils::AmountUtils::SetupMultipliersFromString(texts->Get("MULTIPLIERS"));
    };
    takeSuffixes();
    otherLanguage = texts->OnTextsChanged().Subscribe(takeSuffixes);
  }
  while (true) {
    AsyncResultOf<IGameAdapter*> result;
    // InitGame can fail by its result or by throwing, and both end up in `result`. Were the
    // exception let through, Start would catch it and restart the application instead of offering
    // another attempt.
    try {
      result = co_await InitGame();
    } catch (const std::exception& error) {
      result = {kLocalFailure, error.what()};
    }
    if (result.Success()) {
      gameAdapter = result.Result;
      co_return;
    }
    Logger::Log(kLogTag, engine::Format("GameFullInitialize error. Code - \"{0}\"; Message - \"{1}\"",
                                        result.ErrorCodeOrDefault(), result.ErrorMessage.value_or("")));
    co_await Apologise("Error in InitGame.", result.ErrorMessage.value_or(""));
    // Done before the next attempt, so that InitGame runs after the fetch. An exception from here
    // is not caught by this loop and goes up to Start.
    if (const auto* files = FindThe<IRemoteFiles>()) co_await files->FetchNewest();
  }
}

Routine AppController::ChooseLanguage() {
  auto* texts = FindThe<LocalizationFeature>();
  auto* backend = FindThe<IBackend>();
  auto* screens = FindThe<IScreens>();
  if (!texts || !backend || !screens) co_return;
  if (!texts->IsChangeLanguageRequiredOnStartup(backend->CurrentLocale())) co_return;
  // Set before the wait, so it does not depend on the player ever closing the screen.
  texts->SetChangeLanguageWasShowed(true);
  co_await screens->OpenLanguages();
}

Routine AppController::AskForTracking() {
  auto* tracking = FindThe<ITrackingConsent>();
  if (!tracking) co_return;
  auto* tests = FindThe<ISplitTesting>();
  // Without experiments the patch is not even looked up, so a value published under that name has
  // no effect on such a player.
  if (auto patch = tests && tests->HasExperiments() ? tests->GetValue(tracking->PatchName()) : std::nullopt) {
    if (auto json = engine::Json::TryParse(*patch)) {
      tracking->ApplyConfigurationPatch(*json);
    } else {
      Logger::Error(kLogTag, "The patch for tracking is no JSON and counts for nothing");
    }
  }
  // The patch has to be applied by now, or the request would start with the unpatched
  // configuration.
  co_await tracking->TryToStartInitRequest();
  if (CanLoadAds(co_await tracking->GetStatusAsync())) PreloadAd().Forget();  // the game does not wait for it
}

Routine AppController::BeginGame() {
  // Set before the event is raised, so that a listener who asks IsInitialized gets true.
  isInitialized = true;
  initializeComplete.Raise();
  // Application events are heard only from here, so a pause during the earlier steps neither saves
  // nor calls AppPaused.
  ListenToApplication();
  if (auto* core = FindThe<IGameConnection>()) {
    core->ConnectWithGame(gameAdapter, FindThe<Adapters::IAnalyticsAdapter>());
  }
  ReportStart();
  co_await LaunchGame();
  // Reached only when LaunchGame has finished; if it throws, Start drops the save instead.
  if (saving) saving->PostInit();
}

void AppController::ListenToApplication() {
  AppEvents& events = The<AppEvents>();
  bag += events.OnPause(AppEventPriority::Game, [this] {
    SaveOnExit();
    AppPaused();
  });
  bag += events.OnResume(AppEventPriority::Game, [this] { AppResumed(); });
  bag += events.OnQuit(AppEventPriority::Game, [this] { SaveOnExit(); });
  if (auto* backPress = FindThe<BackPressFeature>()) {
    backPress->Enable();
    bag += backPress->OnExit().Subscribe([this] { SaveOnExit(); });
  }
  // Input is watched only while a first touch is still to be noted, and without a save there is
  // nowhere to note it.
  if (!saving || saving->FirstTouched()) return;
  bag += The<engine::Window>().OnInput().Subscribe([this](const engine::InputEvent& input) {
    // `|=` keeps a press when other input, such as a pointer movement, follows in the same frame.
    // The report itself is left to OnFrame, so ten presses in one frame lead to one call.
    wasTouched |= input.kind == engine::InputKind::PointerDown || input.kind == engine::InputKind::KeyDown;
  });
}

void AppController::ReportStart() {
  const std::string player = PlayerId();
  // Crash reports get the player even when there is no analytics feature, hence the order of these
  // checks.
  if (!player.empty()) The<engine::CrashReports>().SetUser(player);
  if (!analytics) return;
  if (!player.empty()) analytics->SetUserProfileId(player);
  analytics->ReportHardware();
  if (saving && saving->IsFirstLaunch()) analytics->ReportPostInstall();
}

// ---- While the game runs ----

void AppController::OnFrame() {
  if (saving) saving->Tick(The<engine::Clock>().Delta());
  // The flag is cleared whether or not a report follows. A press that comes while the player's id
  // is empty is lost, and the next press tries again.
  if (std::exchange(wasTouched, false)) ReportFirstTouch();
}

void AppController::ReportFirstTouch() {
  const std::string player = PlayerId();
  // The input subscription outlives the first report, so later presses come here too and are
  // stopped by FirstTouched.
  if (!saving || !analytics || player.empty() || saving->FirstTouched()) return;
  saving->SetFirstTouched(true);
  analytics->ReportFirstTouch(player);
}

void AppController::SaveOnExit() {
  if (saving) saving->SaveOnExit();
}

void AppController::TryToRestartGame() { NativeUtils::RestartApplication(); }

}  // namespace Tovaru::GameCore
