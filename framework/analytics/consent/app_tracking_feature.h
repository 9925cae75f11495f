/*
 * Declares the tracking consent feature with its settings, its result codes and what it remembers.
 * AppTrackingFeatureConfig is given at construction and picks the provider and the parameters
 * file; AppTrackingParameters come from that file during init and can be replaced by a patch. What
 * is remembered is split between the save section, through State, and the engine's preferences.
 */
#pragma once
#include "engine/data/fields.h"
#include "framework/analytics/consent/install_tracking.h"
#include "framework/analytics/consent/tracking_providers.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::AppTracking {

inline engine::NameTable<ProviderKind> EnumNames(ProviderKind) {
  return {
      {"always", ProviderKind::Always}, {"editor", ProviderKind::Editor}, {"consent", ProviderKind::Consent}};
}

struct AppTrackingFeatureConfig {
  std::string patchName = "att_patch";
  std::string paramsFileName = "app_tracking_defaults.json";
  ProviderKind provider = ProviderKind::Always;

  static void Fields(auto& self, auto& field) {
    field("patchName", self.patchName);
    field("paramsFileName", self.paramsFileName);
    field("provider", self.provider);
  }
};

// Times are seconds.
struct AppTrackingParameters {
  // Off until the file says otherwise, so missing parameters mean that nobody is asked.
  bool Enabled = false;
  std::string Version;
  // A zero sets no limit, since the checks only refuse times below these values.
  int64_t TimeBetweenAlerts = 0, MinOnlineTime = 0, MinOfflineTime = 0, MinSessionTime = 0;
  bool SkipGameAlert = false, RequestAuthorizationOnInit = false,
       RepeatAttributionCheckOnApprovedTracking = true;

  static void Fields(auto& self, auto& field) {
    field("enabled", self.Enabled);
    field("version", self.Version);
    field("time_between_alerts", self.TimeBetweenAlerts);
    field("min_online_time", self.MinOnlineTime);
    field("min_offline_time", self.MinOfflineTime);
    field("min_session_time", self.MinSessionTime);
    field("skip_game_alert", self.SkipGameAlert);
    field("request_on_init", self.RequestAuthorizationOnInit);
    field("repeat_attribution_check", self.RepeatAttributionCheckOnApprovedTracking);
  }
};

// The order matters: DisabledOrUserDecision takes everything from AppTrackingRestricted on as
// decided, with one exception. A new value has to go on the right side of that line.
enum class AppTrackingAlertRequestStatus : int32_t {
  Undefined,
  Disabled,
  NotEnoughOnlineTime,
  NotEnoughOfflineTime,
  NotEnoughSessionTime,
  NotEnoughTimePassedFromPreviousAttempt,
  StatusRequestFailed,
  AuthorizationRequestFailed,
  AppTrackingRestricted,
  AppTrackingDenied,
  AppTrackingDecisionDelayed,
  AppTrackingAuthorized,
  // From here on the player has been sent to the system settings, and the status was read after
  // that.
  StatusRequestFailedAfterSettings,
  AppTrackingAuthorizedAfterSettings,
  AppTrackingDeniedAfterSettings,
  AppTrackingRestrictedAfterSettings,
};
bool DisabledOrUserDecision(AppTrackingAlertRequestStatus status);
bool IsTrackingAuthorized(AppTrackingAlertRequestStatus status);  // also when nobody is asked

// Carries one alert's answer from its callbacks back to the request that waits for it. The flag is
// set before the alert is added and decides what a yes leads to.
struct AppTrackingAlertQuery {
  engine::Completion<AppTrackingAlertRequestStatus> CompletionSource;
  bool ShouldOpenSystemSettings = false;
};

// Decides when the player is asked whether advertisers may follow him, asks, and remembers.
class AppTrackingFeature final : public Feature, public ICoreSaveable, public ITrackingConsent {
 public:
  using RequestStatus = AppTrackingAlertRequestStatus;

  explicit AppTrackingFeature(AppTrackingFeatureConfig config = {});

  // The result is either the reason why nobody was asked or the outcome. With onInit the minimum
  // play times do not count.
  engine::Task<RequestStatus> TryToRequestAppTrackingAuthorization(bool onInit = false);
  engine::Task<AsyncResultOf<AppTrackingStatus>> GetAppTrackingStatus() {
    return provider->GetAppTrackingStatusAsync();
  }
  engine::Task<AsyncResultOf<std::string>> GetAdvertisingId() { return provider->GetAdvertisingIdAsync(); }
  engine::Task<bool> GetSettingsControlEnableStatus();  // a player who has refused may change his mind there
  void OpenSystemSettings() { provider->RequestAppTrackingSystemSettings(); }
  // Starts the gap between alerts with no alert shown, and from then on
  // AuthorizationRequestedEarlier sees a request as well.
  void ResetRequestTimer();
  // Stays true after a delayed alert; only a yes to the game's alert ends it.
  bool CanShowInTestMode() const { return !state.allowedEarlierInAlert; }

  // Also right before the save is read, as the constructor fetches the time from the preferences.
  bool AuthorizationRequestedEarlier() const override { return state.previousAlertTime > 0; }
  engine::Task<AppTrackingStatus> GetStatusAsync() override;
  std::string PatchName() const override { return config.patchName; }
  bool ApplyConfigurationPatch(const engine::Json& patch) override;
  engine::Task<> TryToStartInitRequest() override;

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "app_trckng"; }
  // Const, yet it writes and flushes the preferences besides returning the section.
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct State {
    int64_t previousAlertTime = 0;  // total time; 0 is never
    int32_t alertViewCount = 0;
    bool allowedEarlierInAlert = false;

    // The one list serves both writing and reading, so a field left out here is lost with the
    // save.
    static void Fields(auto& self, auto& field) {
      field("prvs_alrt_tm", self.previousAlertTime);
      field("alrt_vw_cnt", self.alertViewCount);
      field("allwd_earlr_in_alrt", self.allowedEarlierInAlert);
    }
  };

  using Query = std::shared_ptr<AppTrackingAlertQuery>;
  // Empty when the request may go on.
  std::optional<RequestStatus> CheckTimes(bool onInit) const;  // why it is too early
  engine::Task<RequestStatus> ShowAlert(bool shouldOpenSystemSettings);
  engine::Task<> OnAlertApproved(Query query);
  engine::Task<RequestStatus> RequestAppTrackingAuthorization();
  engine::Task<RequestStatus> ShowSystemSettings();
  void OnDecided(bool isAllowed, const std::string& where);
  engine::Task<> UpdateAppTrackingStatus();
  void UpdateTrackersStatus(bool enabled);
  void Report(const std::string& event, std::optional<bool> hasIdfa = {}) const;

  // Must stay before provider: members are initialised in the order of their declaration, and the
  // provider is made from config.provider.
  AppTrackingFeatureConfig config;
  std::unique_ptr<AppTrackingProvider> provider;
  std::vector<std::unique_ptr<IAppTracker>> trackers = CreateAppTrackers();
  InstallTracking::InstallTrackingManager installTrackingManager;
  // Not owned, and null until InitProcess, so its users check it first.
  Adapters::IAnalyticsAdapter* analytics = nullptr;
  // The file as it was read, kept because a patch is applied to the JSON and not to the parsed
  // parameters.
  engine::Json parametersFile;
  AppTrackingParameters parameters;

  State state;
  bool systemAlertShown = false;
  // Empty as long as no answer is stored or fetched, which makes the first one count as a change.
  std::optional<bool> hasAdvertisingId;
};

}  // namespace Tovaru::GameCore::Features::AppTracking
