/*
 * Finds out whether the player has to consent to the use of personal data, and holds the caller's
 * task until the check is over. GDPRFeature builds its modules at the first check and runs the one
 * with the highest priority, with no fallback to the other. The mediation module compares the game
 * time with a stored one and shows the library's form. The default module looks the country up,
 * shows an alert for countries on the list, signs the player up and remembers him. Both keep their
 * state in the preferences, so it lasts over restarts.
 */
#include "framework/analytics/consent/gdpr_feature.h"

#include "engine/data/preferences.h"
#include "engine/platform/consent.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/notices.h"
#include "framework/backend/sdk/privacy.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::GDPR {

using engine::Task;

namespace {

// The ads' library knows the region and has a form of its own.
class MediationSdkGDPRModule final : public GDPRModule {
 public:
  explicit MediationSdkGDPRModule(const GDPRFeatureConfig& config) : config(config) {}
  int32_t Priority() const override { return 1; }

  Task<> CheckForGDPR() override {
    if (The<engine::Consent>().Region() != engine::ConsentRegion::Gdpr) co_return Say("Not in GDPR region");
    const std::string stored = The<engine::Preferences>().GetText(GdprShowTime);
    // The first check in the region only starts the clock. With 1000 stored and the default
    // interval, the form comes from a game time of 26266601 on, since an elapsed 26265600 is still
    // refused.
    if (stored.empty()) {
      Say("First GDPR Region set Total Time");
      co_return StoreTime();
    }
    const int64_t elapsed = The<Chronometer::TimeModule>().TotalTime() - engine::Json(stored).AsLong();
    if (elapsed <= config.timeForGDPRAppear) {
      co_return Say(engine::Format("Not enough time for GDPR Show; TimeDelta: {0}; NeedTime: {1};", elapsed,
                                   config.timeForGDPRAppear));
    }
    const engine::Consent::Answer answer = co_await The<engine::Consent>().ShowForm();
    // A failed form leaves the old time in place, so the next check tries again.
    if (answer.isDone) StoreTime();
    Say(answer.isDone ? "The consent has been renewed"
                      : engine::Format("The form failed: {0}, {1}", answer.code, answer.error));
  }

 private:
  static constexpr const char* GdprShowTime = "TQGC_GDPR_SHOW_TIME";
  static void Say(const std::string& line) { Logger::Log("MediationSdkGDPRModule", "[GDPR] " + line); }
  static void StoreTime() {
    The<engine::Preferences>().SetText(GdprShowTime,
                                       std::to_string(The<Chronometer::TimeModule>().TotalTime()));
    The<engine::Preferences>().Flush();  // he would be asked again after a kill
  }

  // Refers to the feature's own config, so the module must not outlive the GDPRFeature that owns
  // it.
  const GDPRFeatureConfig& config;
};

// Looks the country up, asks with the framework's alert, and has the back end record the answer.
class DefaultGDPRModule final : public GDPRModule {
 public:
  DefaultGDPRModule(const GDPRFeatureConfig& config, std::string playerId)
      : config(config), playerId(std::move(playerId)) {}
  int32_t Priority() const override { return 0; }

  Task<> CheckForGDPR() override {
    // One id is kept, so another player on the same device goes through the check again.
    if (The<engine::Preferences>().GetText(GdprShowedKey) == playerId) co_return;
    AsyncResultOf<std::string> lookup = co_await GetCountryAsync();
    while (!lookup.Success() && !config.workWithoutInternet) {
      co_await OfferRetry(lookup);
      lookup = co_await GetCountryAsync();
    }
    // Without the lookup nothing is recorded, so the next start asks again.
    const std::string country = lookup.Success() ? lookup.Result : The<engine::Locale>().Country();
    // When the country is only the device's, or there is no player id, the alert is still shown
    // but its answer is not sent to the back end.
    if (IsGDPRCountry(country)) co_await Ask(country, lookup.Success() && !playerId.empty());
    if (!lookup.Success() || playerId.empty()) co_return;
    // Countries off the list get here too, so they are not looked up again for this player. Where
    // the alert was shown, Ask has returned only after a successful sign-up, so a failed one
    // leaves nothing recorded.
    The<engine::Preferences>().SetText(GdprShowedKey, playerId);
    The<engine::Preferences>().Flush();
  }

 private:
  static constexpr const char* GdprShowedKey = "TQGC_GDPR_SHOWED";
  static Alerts::AlertsFeature& Queue() { return The<Alerts::AlertsFeature>(); }

  static bool IsGDPRCountry(const std::string& country) {
    const auto* core = FindThe<CoreDefaults::CoreDefaultsFeature>();
    // The match is exact, so "de" is not found in a list with "DE". Without the core defaults no
    // country counts as one that needs consent.
    return core && std::count(core->Params().Countries.begin(), core->Params().Countries.end(), country) > 0;
  }

  Task<AsyncResultOf<std::string>> GetCountryAsync() const {
    const AsyncResultOf<std::string> country = co_await PELX::GetCountry(config.url);
    // An empty name is made a failure, or it would pass for a country off the list and the player
    // would be recorded without being asked.
    if (country.Success() && country.Result.empty()) co_return {kLocalFailure, "The answer names no country"};
    co_return country;
  }

  static Task<> OfferRetry(const AsyncResult& failure) {
    Logger::Exception(engine::Format("ErrorAlert. CheckForGDPR. code:{0} message:{1}",
                                     failure.ErrorCodeOrDefault(), failure.ErrorMessage.value_or("")));
    // The alert gets a copy and the caller waits on this one, so both must share their state.
    // Completing it lets the loop in CheckForGDPR look the country up again.
    engine::Completion<> again;
    Alerts::AddInitErrorAlert(Queue(), [again]() mutable { again.Complete(); });
    return again.Wait();
  }

  Task<> Ask(const std::string& country, bool signsUp) const {
    engine::Completion<> accepted;
    Queue().AddAlert<Alerts::GDPRAlert>([=, player = signsUp ? playerId : ""](Block<> close, FailBlock fail) {
      // The completion is reached only on success. After a failure the alert gets the result
      // through fail and can be tapped again, while whoever awaits Ask is still held.
      ApplyGDPR(
          player, country, [close, accepted = accepted]() mutable { close(), accepted.Complete(); }, fail)
          .Forget();
    });
    return accepted.Wait();
  }

  // The strings are taken by value because the task is let go with Forget and may run on after the
  // alert's callback has returned.
  static Task<> ApplyGDPR(std::string player, std::string country, Block<> onSuccess, FailBlock onFail) {
    auto* backend = FindThe<PELX::IPrivacySignUp>();
    AsyncResult result;
    // Without a back end or a player the untouched result counts as success, so the alert closes
    // and the check goes on.
    if (backend && !player.empty()) result = co_await backend->SignUpPrivacyPolicy(player, country);
    result.Success() ? onSuccess() : DelegateUtils::SafeInvoke(onFail, result);
  }

  const GDPRFeatureConfig& config;
  const std::string playerId;
};

}  // namespace

std::vector<FeatureDependencyType> GDPRFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Alerts, Kind::CoreDefaults, Kind::Localization, Kind::PELX};
}

Task<> GDPRFeature::CheckForGDPR(std::string playerId) {
  if (modules.empty()) {
    // Added in either case, so max_element below has something to point to. With priorities 1 and
    // 0 the mediation module wins whenever it is there.
    modules.push_back(std::make_unique<DefaultGDPRModule>(config, std::move(playerId)));
    if (config.useMediationSdk) modules.push_back(std::make_unique<MediationSdkGDPRModule>(config));
  }
  auto isLower = [](auto& a, auto& b) { return a->Priority() < b->Priority(); };
  return (*std::max_element(modules.begin(), modules.end(), isLower))->CheckForGDPR();
}

}  // namespace Tovaru::GameCore::Features::GDPR
