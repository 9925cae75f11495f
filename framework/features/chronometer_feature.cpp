/*
 * Starts and validates the shared TimeModule, and holds its caller in CheckOffline while the clock
 * has been offline too long. The feature's save data is that of the TimeModule, written and read
 * through ToJson and FromJson.
 */
#include "framework/features/chronometer_feature.h"

#include "foundation/logger.h"
#include "framework/features/alerts_feature.h"
#include "framework/features/question.h"
#include "framework/features/tqgc.h"

using engine::Task;
using engine::The;
using Tovaru::Chronometer::ChronometerEventType;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::Chronometer {

Task<AsyncResult> ChronometerFeature::InitProcess(FeaturesInitOptions, IFeatureStorage&) {
  TimeModule& clock = The<TimeModule>();
  clock.Start(config.timeModuleParams);
  Task<ChronometerEventType> validating = clock.Validate();
  const ChronometerEventType result = co_await validating;
  using enum ChronometerEventType;
  // A time validated offline is enough to start with; another result becomes the error code.
  if (result == Validated || result == ValidatedOffline) co_return {};
  co_return AsyncResult(int64_t(result), Name() + ": " + NameOf(result));
}

Task<> ChronometerFeature::CheckOffline() {
  TimeModule& clock = The<TimeModule>();
  // Each round asks the player to try again, if there is an alerts feature, and validates once
  // more. The result of that validation is not looked at; the loop ends when the clock itself no
  // longer reports too long a time.
  while (clock.IsOfflineTooLong()) {
    Logger::Exception("ErrorAlert. TimeModule. Offline time exceeded.");
    if (auto* alerts = TQGC::GetFeature<Alerts::AlertsFeature>()) {
      Question<bool> question;
      AddInitErrorAlert(*alerts, question.Answer(true));
      Task<std::optional<bool>> pressed = question.Wait();
      co_await pressed;
    }
    Task<ChronometerEventType> validating = clock.Validate();
    co_await validating;
  }
  clock.NoteVerified();
}

engine::Json ChronometerFeature::GenerateSaveData() const { return The<TimeModule>().ToJson(); }

void ChronometerFeature::PrepareFromSave(const engine::Json& section) { The<TimeModule>().FromJson(section); }

}  // namespace Tovaru::GameCore::Features::Chronometer
