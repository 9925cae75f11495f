/*
 * Puts the one TimeModule to work as a feature. The start passes when the time service has been
 * heard or the game may do without it, CheckOffline keeps the player at an alert while the clock
 * has been unverified for too long, and saving goes straight to the module, which holds the state.
 */
#include "framework/time/chronometer_feature.h"

#include "engine/data/settings.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/question.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"

using engine::Task;
using Tovaru::Chronometer::ChronometerEventType;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::Chronometer {

Task<AsyncResult> ChronometerFeature::InitProcess(FeaturesInitOptions, IFeatureStorage&) {
  TimeModule& clock = The<TimeModule>();
  if (!std::exchange(hasStartedClock, true)) clock.Start(config.timeModuleParams);
  const ChronometerEventType result = co_await clock.Validate();
  using enum ChronometerEventType;
  if (result == Validated || result == ValidatedOffline) co_return {};
  co_return AsyncResult(int64_t(result), Name() + ": " + NameOf(result));
}

Task<> ChronometerFeature::CheckOffline() {
  TimeModule& clock = The<TimeModule>();
  while (clock.IsOfflineTooLong()) {
    Logger::Exception("ErrorAlert. TimeModule. Offline time exceeded.");
    if (auto* alerts = FindThe<Alerts::AlertsFeature>()) {
      Question<bool> question;
      const std::string& servers = The<engine::Settings>().Text("server_address");
      AddInitErrorAlert(*alerts, question.Answer(true), 0, Localize("TQGC_SERVERS_AWAY", {servers}));
      co_await question.Wait();
    }
    // A correct answer makes the clock valid and ends the loop; ValidatedOffline leaves it
    // invalid, and the alert comes back.
    co_await clock.Validate();
  }
  // Changes nothing on an unverified clock, so its offline time counts on.
  clock.NoteVerified();
}

engine::Json ChronometerFeature::GenerateSaveData() const { return The<TimeModule>().ToJson(); }

void ChronometerFeature::PrepareFromSave(const engine::Json& section) { The<TimeModule>().FromJson(section); }

}  // namespace Tovaru::GameCore::Features::Chronometer
