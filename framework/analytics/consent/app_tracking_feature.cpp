/*
 * Asks the player for leave to track him and passes his answer on to the trackers and analytics. A
 * request passes the time checks and the provider's present status, then goes to the system's
 * question, either directly or through the game's own alert. A player who refused before is led to
 * the system settings instead. Both ways end in OnDecided once there is a clear yes or no.
 * InitProcess has to come first: until it has read the parameters, requests are answered with
 * Disabled.
 */
#include "framework/analytics/consent/app_tracking_feature.h"

#include "engine/core/wait.h"
#include "engine/data/preferences.h"
#include "foundation/base/json_patch.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::AppTracking {

using engine::Task;
using enum AppTrackingAlertRequestStatus;

namespace {

// Values are stored under these keys, so a changed key loses what players already have. The last
// one also names a field in the events.
constexpr const char *kAlertTimeKey = "prvs_alrt_tm", *kSystemAlertKey = "sstm_alrt_shwn",
                     *kHasIdfa = "has_idfa";

const Chronometer::TimeModule& GameTime() { return The<Chronometer::TimeModule>(); }

}  // namespace

// Leans on the order of the enum: AuthorizationRequestFailed lies just before
// AppTrackingRestricted and gives false, while all from there on give true.
// StatusRequestFailedAfterSettings lies in that range without being a decision, hence the
// exception. A delayed answer counts as one.
bool DisabledOrUserDecision(AppTrackingAlertRequestStatus status) {
  return status == Disabled ||
         (status >= AppTrackingRestricted && status != StatusRequestFailedAfterSettings);
}

bool IsTrackingAuthorized(AppTrackingAlertRequestStatus status) {
  return status == Disabled || status == AppTrackingAuthorized ||
         status == AppTrackingAuthorizedAfterSettings;
}

AppTrackingFeature::AppTrackingFeature(AppTrackingFeatureConfig settings)
    : Feature(FeatureDependencyType::AppTracking, "AppTracking Feature"),
      config(std::move(settings)),
      provider(CreateAppTrackingProvider(config.provider)) {
  engine::Preferences& preferences = The<engine::Preferences>();
  state.previousAlertTime = engine::Json(double(preferences.GetFloat(kAlertTimeKey))).AsLong();
  systemAlertShown = preferences.GetInt(kSystemAlertKey) == 1;
  // The default of -1 tells "never stored" from a stored 0, and then hasAdvertisingId stays empty.
  if (const int32_t has = preferences.GetInt(kHasIdfa, -1); has != -1) hasAdvertisingId = has == 1;
}

std::vector<FeatureDependencyType> AppTrackingFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Alerts, Kind::Analytics, Kind::Chronometer, Kind::CoreDefaults, Kind::PELX, Kind::PELXFiles};
}

Task<AsyncResult> AppTrackingFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  analytics = storage.GetFeature<Adapters::IAnalyticsAdapter>();
  // Comes before the status update below, whose events carry the version from the parameters.
  parameters = ReadRemoteFile<AppTrackingParameters>(storage, config.paramsFileName, &parametersFile);
  installTrackingManager.ProcessAttribution();
  // Not awaited, so the start of the feature does not wait for the provider.
  UpdateAppTrackingStatus().Forget();
  co_return {};
}

bool AppTrackingFeature::ApplyConfigurationPatch(const engine::Json& patch) {
  const auto patched = JsonPatching::JsonPatcher::ApplyTo(parametersFile, patch);
  // The patch is read into a fresh object first, so a bad one leaves the present parameters
  // untouched.
  AppTrackingParameters next;
  const bool isSound = patched.IsSuccess() && engine::ReadSound(patched.Result, next).empty();
  if (isSound) {
    parameters = std::move(next);
  } else {
    Logger::Error(Name(), "Failed to apply configuration patch.");
  }
  return isSound;
}

Task<AppTrackingStatus> AppTrackingFeature::GetStatusAsync() {
  const auto status = co_await GetAppTrackingStatus();
  // A failed query looks the same as an undecided player to the caller.
  co_return status.Success() ? status.Result : AppTrackingStatus::Undefined;
}

Task<bool> AppTrackingFeature::GetSettingsControlEnableStatus() {
  if (!parameters.Enabled) co_return false;
  co_return co_await GetStatusAsync() == AppTrackingStatus::Denied;
}

Task<> AppTrackingFeature::TryToStartInitRequest() {
  const auto status = co_await GetAppTrackingStatus();
  if (!status.Success()) co_return;
  bool isAuthorized = status.Result == AppTrackingStatus::Authorized;
  if (parameters.RequestAuthorizationOnInit && ShouldRequestAuthorization(status.Result)) {
    // Disabled counts as authorized here, so with Enabled off the trackers are switched on without
    // a question.
    isAuthorized = IsTrackingAuthorized(co_await TryToRequestAppTrackingAuthorization(true));
  }
  // Only switches on; a refusal reaches the trackers through OnDecided.
  if (isAuthorized) UpdateTrackersStatus(true);
}

std::optional<AppTrackingAlertRequestStatus> AppTrackingFeature::CheckTimes(bool onInit) const {
  const Chronometer::TimeModule& time = GameTime();
  // A request at the start skips these three minimums, but not the gap between alerts below. The
  // first check that fails gives the reason.
  if (!onInit) {
    if (time.OnlineTime() < parameters.MinOnlineTime) return NotEnoughOnlineTime;
    if (time.TotalTime() < parameters.MinOfflineTime) return NotEnoughOfflineTime;
    if (time.SessionTime() < parameters.MinSessionTime) return NotEnoughSessionTime;
  }
  // With a gap of 86400 and the last alert at 100000, a request at 150000 is too early and one at
  // 186400 passes. A time of 0 means no alert yet, so there is no gap to keep.
  if (state.previousAlertTime >= 1 &&
      time.TotalTime() - state.previousAlertTime < parameters.TimeBetweenAlerts)
    return NotEnoughTimePassedFromPreviousAttempt;
  return std::nullopt;
}

Task<AppTrackingAlertRequestStatus> AppTrackingFeature::TryToRequestAppTrackingAuthorization(bool onInit) {
  if (!parameters.Enabled) co_return Disabled;
  if (const auto tooEarly = CheckTimes(onInit)) co_return *tooEarly;
  const auto status = co_await GetAppTrackingStatus();
  if (!status.Success()) co_return StatusRequestFailed;
  if (status.Result == AppTrackingStatus::Authorized) co_return AppTrackingAuthorized;
  if (status.Result == AppTrackingStatus::Restricted) co_return AppTrackingRestricted;
  const bool isDenied = status.Result == AppTrackingStatus::Denied;
  // The gap starts with the question and not with its answer, so a delayed or failed request holds
  // back the next one too.
  ResetRequestTimer();
  // SkipGameAlert does not help after a denial: the way to the settings still leads through the
  // alert.
  if (!isDenied && parameters.SkipGameAlert) co_return co_await RequestAppTrackingAuthorization();
  co_return co_await ShowAlert(isDenied);
}

void AppTrackingFeature::ResetRequestTimer() { state.previousAlertTime = GameTime().TotalTime(); }

Task<AppTrackingAlertRequestStatus> AppTrackingFeature::ShowAlert(bool shouldOpenSystemSettings) {
  // Counted before the report, so that try_count includes this view.
  ++state.alertViewCount;
  Report("app_tracking_alert_view");
  // Shared, because the answer may come long after this function has returned.
  auto query = std::make_shared<AppTrackingAlertQuery>();
  query->ShouldOpenSystemSettings = shouldOpenSystemSettings;
  The<Alerts::AlertsFeature>().AddAlert<Alerts::AppTrackingAlert>(
      query, [this](Query answered) { OnAlertApproved(answered).Forget(); },
      [this](Query answered) {
        Report("app_tracking_alert_delayed");
        answered->CompletionSource.Complete(AppTrackingDecisionDelayed);
      });
  return query->CompletionSource.Wait();
}

// The query is taken by value: the coroutine keeps its own reference while it waits for the
// system.
Task<> AppTrackingFeature::OnAlertApproved(Query query) {
  // Records the yes to the game's alert, whatever the system's question then brings.
  state.allowedEarlierInAlert = true;
  Report("app_tracking_alert_allowed");
  query->CompletionSource.Complete(
      co_await (query->ShouldOpenSystemSettings ? ShowSystemSettings() : RequestAppTrackingAuthorization()));
}

Task<AppTrackingAlertRequestStatus> AppTrackingFeature::RequestAppTrackingAuthorization() {
  const auto answer = co_await provider->RequestAppTrackingAuthorizationAsync();
  if (answer.Success()) systemAlertShown = true;
  // Runs after a failure too. An answer may have changed whether there is an advertising id.
  UpdateAppTrackingStatus().Forget();
  if (!answer.Success()) co_return AuthorizationRequestFailed;
  // Neither this nor a restriction is a choice of the player, so the trackers keep their setting.
  if (answer.Result == AppTrackingStatus::Undefined) co_return Undefined;
  if (answer.Result == AppTrackingStatus::Restricted) co_return AppTrackingRestricted;
  const bool isAllowed = answer.Result == AppTrackingStatus::Authorized;
  OnDecided(isAllowed, "system_alert");
  co_return isAllowed ? AppTrackingAuthorized : AppTrackingDenied;
}

Task<AppTrackingAlertRequestStatus> AppTrackingFeature::ShowSystemSettings() {
  OpenSystemSettings();
  co_await engine::Delay(0.4f);  // the game stands still while the player is away
  // Opening the settings gives no answer, so the status is read anew to learn what the player did
  // there.
  const auto status = co_await GetAppTrackingStatus();
  if (!status.Success()) co_return StatusRequestFailedAfterSettings;
  if (status.Result == AppTrackingStatus::Undefined) co_return Undefined;
  if (status.Result == AppTrackingStatus::Restricted) co_return AppTrackingRestrictedAfterSettings;
  const bool isAllowed = status.Result == AppTrackingStatus::Authorized;
  OnDecided(isAllowed, "settings");
  co_return isAllowed ? AppTrackingAuthorizedAfterSettings : AppTrackingDeniedAfterSettings;
}

void AppTrackingFeature::OnDecided(bool isAllowed, const std::string& where) {
  // For instance, "settings" and a refusal give app_tracking_settings_denied.
  Report("app_tracking_" + where + (isAllowed ? "_allowed" : "_denied"));
  UpdateTrackersStatus(isAllowed);
  if (isAllowed && parameters.RepeatAttributionCheckOnApprovedTracking)
    installTrackingManager.SendAttributionToTrackingServices();
}

Task<> AppTrackingFeature::UpdateAppTrackingStatus() {
  // Taken before the first wait, as the field is overwritten below and the comparison at the end
  // needs the old value.
  const std::optional<bool> before = hasAdvertisingId;
  const auto availability = co_await provider->GetAdvertisingIdAvailability();
  // A failed query counts as having no id.
  const bool has = availability.Success() && availability.Result;
  hasAdvertisingId = has;
  const auto status = co_await GetAppTrackingStatus();
  constexpr const char* kNames[] = {"Undefined", "Restricted", "Denied", "Authorized"};
  if (status.Success() && analytics)
    analytics->AddStringToUserProfile("att_status", kNames[size_t(status.Result)]);
  const bool isUndecided = !has && status.Success() && status.Result == AppTrackingStatus::Undefined;
  // Reports changes only: from empty to true sends an event, from true to true none. A missing id
  // is not reported while the player is still undecided.
  if (before != has && !isUndecided) Report("has_advertising_id", has);
}

void AppTrackingFeature::UpdateTrackersStatus(bool enabled) {
  for (const auto& tracker : trackers) tracker->SetTrackingStatus(enabled);
}

void AppTrackingFeature::Report(const std::string& event, std::optional<bool> hasIdfa) const {
  constexpr int64_t kDay = 86400;
  // Without analytics the event is dropped, not kept for later.
  if (!analytics) return;
  engine::Json data = engine::Json::Object({{"alert_version", parameters.Version},
                                            {"try_count", state.alertViewCount},
                                            {"online_time", GameTime().OnlineTime() / kDay},
                                            {"offline_time", GameTime().TotalTime() / kDay}});
  if (hasIdfa) data.Set(kHasIdfa, *hasIdfa);
  analytics->PostEvent(event, std::move(data), Adapters::AdditionalProps{.currentSession = true});
}

engine::Json AppTrackingFeature::GenerateSaveData() const {
  engine::Preferences& preferences = The<engine::Preferences>();
  // The alert time goes both here and into the save; the two values below go here alone.
  preferences.SetFloat(kAlertTimeKey, float(state.previousAlertTime));
  preferences.SetInt(kSystemAlertKey, systemAlertShown);
  // An unknown answer is not written, so the next start still finds the -1 default.
  if (hasAdvertisingId) preferences.SetInt(kHasIdfa, *hasAdvertisingId);
  preferences.Flush();
  return engine::Write(state);
}

void AppTrackingFeature::PrepareFromSave(const engine::Json& section) {
  if (section.IsNothing()) return;
  // The constructor has read this from the preferences. The later time wins, so an older save
  // cannot bring the next alert forward: 5000 here and 3000 in the save leave 5000.
  const int64_t known = state.previousAlertTime;
  state = engine::Read<State>(section);
  state.previousAlertTime = std::max(state.previousAlertTime, known);
}

}  // namespace Tovaru::GameCore::Features::AppTracking
