/*
 * Decides when to ask the player for a rating and leads them through the alerts that follow.
 * TryToOpenRate checks the gates and raises the first question; a good answer goes on, past a
 * reward if one is due, to the request for a store review, and a bad one offers a message to the
 * support. The final answers end in Record, which keeps either the date of a rating or the date of
 * a postponement and saves it. Those two dates steer the gates next time.
 */
#include "framework/ui/rate/rate_feature.h"

#include "engine/platform/app_updates.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/rate/rate_alerts.h"

namespace Tovaru::GameCore::Features::Rate {

namespace {

using CoreDefaults::CoreDefaultsFeature;

const Chronometer::TimeModule& GameTime() { return The<Chronometer::TimeModule>(); }

// Without the alerts feature the question is silently dropped.
template <class T, class... Args>
void Ask(Args&&... args) {
  if (auto* alerts = FindThe<Alerts::AlertsFeature>()) alerts->AddAlert<T>(std::forward<Args>(args)...);
}

void SaveTheAnswer() {
  if (auto* saving = FindThe<ISaving>()) saving->SaveNow();
}

}  // namespace

// The store page is the fallback for when the in-app review cannot be asked for.
void RequestInAppReview(const RateData& store) {
  if (The<engine::AppReview>().Ask()) return;
  Logger::Log("AndroidInAppReviewRateRequester",
              "Error: [-1] No in-app review installed, falling back to opening store");
  NativeUtils::OpenRate(store);
}

std::vector<FeatureDependencyType> RateFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Alerts, Kind::Chronometer, Kind::CoreDefaults, Kind::PELX, Kind::PELXFiles};
}

engine::Task<AsyncResult> RateFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  params = ReadRemoteFile<RateParams>(storage, config.paramsFileName);
  co_return {};
}

// The makers can let everybody who answered before a certain day be asked again.
void RateFeature::PrepareFromSave(const engine::Json& section) {
  // A section that is not an object, as with a new player, leaves the state untouched.
  if (section.IsObject()) state = engine::Read<State>(section);
  const auto* backend = FindThe<IBackend>();
  // A negative date means that there is no such answer. With a day of 200, a rating at 150 is
  // reset, while one at 200 is kept.
  if (!backend || state.RateDate < 0 || state.RateDate >= backend->DayXTimestamp() || state.LateDate >= 0)
    return;
  // The old rating becomes a postponement from now, so CheckGates still lets LateMinSpan pass
  // before the player is asked again.
  state.RateDate = kNever;
  state.LateDate = GameTime().TotalTime();
}

bool RateFeature::IsRatingEnabledOnPELX() const {
  const auto* backend = FindThe<IBackend>();
  return backend && backend->RatingEnabled();
}

// The first gate that fails gives the status, so the order decides what is reported: a player who
// has already rated but has just started gets NotEnoughSessionTime.
RateRequestStatus RateFeature::CheckGates() const {
  using enum RateRequestStatus;
  const auto* core = FindThe<CoreDefaultsFeature>();
  const Chronometer::TimeModule& time = GameTime();
  if (!core || !core->GameConnected()) return GameNotConnected;
  if (!IsRatingEnabledOnPELX()) return DisabledInPelx;
  if (time.SessionTime() < params.MinSessionTime) return NotEnoughSessionTime;
  // The same minimum also counts from the last resume. With a minimum of 60, a session of 300 that
  // was resumed 20 ago is still refused.
  if (time.AfterResumeTime() < params.MinSessionTime) return NotEnoughTimeAfterResume;
  if (time.OnlineTime() < params.MinOnlineTime) return NotEnoughOnlineTime;
  if (core->SessionsCount() < params.MinSessionsCount) return NotEnoughSessionsCount;
  // The span must be exceeded, not just reached: after postponing at 500 with a span of 100, 600
  // is refused and 601 passes.
  if (state.LateDate >= 0 && time.TotalTime() - state.LateDate <= params.LateMinSpan)
    return NotEnoughTimePassedAfterPreviousRate;
  return state.RateDate > 0 ? AlreadyRated : ShowingAlert;
}

// ForceShowRate skips the gates altogether, even the one for players who have rated. The handlers
// capture this, so the feature must outlive the alert.
RateRequestStatus RateFeature::TryToOpenRate() {
  const RateRequestStatus status = params.ForceShowRate ? RateRequestStatus::ShowingAlert : CheckGates();
  if (status == RateRequestStatus::ShowingAlert) {
    Ask<Alerts::RateAlert>([this] { OnRateApp(false); }, [this] { Continue(); }, [this] { Postpone(); });
  }
  return status;
}

void RateFeature::Continue() {
  if (!GetCanTakeReward()) return AskForReview();
  Ask<Alerts::RewardRateAlert>([this] { TakeReward(); }, params.RateRewardCount);
}

// The conditions are checked again, as time has passed since the alert was raised. If they fail,
// Rewarded keeps its value.
void RateFeature::TakeReward() {
  const auto* core = FindThe<CoreDefaultsFeature>();
  if (!GetCanTakeReward() || !core || !core->GameAdapter()) return;
  state.Rewarded = true;  // first, as paying may save
  core->GameAdapter()->GiveRateReward(engine::Json(params.RateRewardCount).AsLong());
  AskForReview();
  // Saves the payment at once, without waiting for the answer to the review alert just raised.
  SaveTheAnswer();
}

void RateFeature::AskForReview() {
  Ask<Alerts::ReviewRateAlert>([this] { OnRateApp(true); }, [this] { Postpone(); });
}

// Good and bad answers both count as rated, so the question does not return after either. The
// answer is recorded even when the core defaults are absent and the store cannot be opened.
void RateFeature::OnRateApp(bool isGood) {
  if (!isGood) {
    Ask<Alerts::BadRateAlert>();
  } else if (const auto* core = FindThe<CoreDefaultsFeature>()) {
    NativeUtils::OpenRate(core->RateData());
  }
  Record(GameTime().ActualTime(), kNever, isGood);
}

void RateFeature::Postpone() { Record(kNever, GameTime().TotalTime(), false); }

// Both dates are overwritten together, so one answer replaces the other. They come from different
// clocks, ActualTime for a rating and TotalTime for a postponement, and must not be compared.
// Lacking analytics skips the event but not the save.
void RateFeature::Record(int64_t rateDate, int64_t lateDate, bool isGood) {
  state.RateDate = rateDate;
  state.LateDate = lateDate;
  const auto* core = FindThe<CoreDefaultsFeature>();
  if (auto* analytics = core ? core->AnalyticsAdapter() : nullptr) {
    analytics->PostEvent("рейтилка", engine::Json::Object({{"оценка", isGood ? "понравилось" : "позже"}}),
                         Adapters::AdditionalProps{.day = true, .currentSession = true});
  }
  SaveTheAnswer();
}

// Declares the alerts along with the feature, so callers need just this one call.
void DeclareRate() {
  The<FeatureCatalogue>().Add<RateFeature, RateFeatureConfig>(FeatureDependencyType::Rate);
  Alerts::DeclareRateAlerts();
}

}  // namespace Tovaru::GameCore::Features::Rate
