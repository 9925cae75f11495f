/*
 * Reads the remote parameters, counts the player's sessions and passes the game's adapters on to
 * those who wait for them. Sessions are counted from two sides, when a save is read and when the
 * application resumes. Both end in CheckForNewSession, which compares the seconds away with a
 * remote parameter, so InitProcess has to come before PrepareFromSave.
 */
#include "framework/device/core_defaults_feature.h"

#include "engine/core/text.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "framework/core/remote_files.h"
#include "framework/time/time_module.h"

using engine::Json;
using Tovaru::Chronometer::ChronometerEventType;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::CoreDefaults {

namespace {

// As saves have it.
std::string CurrentVersion() { return The<engine::Application>().version + " (Android)"; }

// Without the time of the last save, the device's own clock says how long ago it was.
int64_t SecondsSince(int64_t lastSaveTime) {
  const TimeModule& clock = The<TimeModule>();
  // A last save at 4000 and an actual time of 4600 give 600 seconds.
  return lastSaveTime != 0 ? clock.ActualTime() - lastSaveTime : clock.TimeFromLastSave();
}

}  // namespace

CoreDefaultsFeature::CoreDefaultsFeature(CoreDefaultsFeatureConfig config, AppEvents& events)
    : Feature(FeatureDependencyType::CoreDefaults, "CoreDefaults Feature"),
      config(std::move(config)),
      events(events) {}

engine::Task<AsyncResult> CoreDefaultsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  backend = storage.GetFeature<IBackend>();
  params = ReadRemoteFile<CoreParams>(storage, config.configName);
  resumes = events.OnResume(AppEventPriority::CoreDefaults, [this] { OnResumed(); });
  co_return {};
}

std::string CoreDefaultsFeature::ShareLink() const {
  // Without a backend the locale is unknown, and the general link is given.
  const bool isRussian = backend && engine::EqualsIgnoringCase(backend->CurrentLocale(), "ru");
  return isRussian ? params.ShareUrlRu : params.ShareUrl;
}

// ---- The game ----

void CoreDefaultsFeature::ConnectWithGame(Adapters::IGameAdapter* game,
                                          Adapters::IAnalyticsAdapter* analytics) {
  // Fills an adapter once: the first that is not null stays, and a later one only causes a
  // warning.
  auto connect = [this](auto*& adapter, auto* next, const std::string& kind) {
    if (adapter) {
      Logger::Warning(Name(), "Second connect of " + kind + " adapter, don't do this.");
    } else if (!next) {
      Logger::Warning(Name(), "Don't send 'null' for " + kind + " adapter");
    } else {
      adapter = next;
    }
  };
  connect(gameAdapter, game, "game");
  connect(analyticsAdapter, analytics, "analytics");
  // The flag is set before the event, so listeners already see the game as connected. A later call
  // raises nothing, which is why the listeners can be dropped afterwards.
  if (std::exchange(gameConnected, true)) return;
  connected.Raise();
  connected.Clear();
}

// ---- Sessions ----

void CoreDefaultsFeature::OnResumed() {
  if (!gameAdapter) return;
  const TimeModule& clock = The<TimeModule>();
  // Taken at the moment of the return, so that the wait below still measures from this save.
  const int64_t lastSave = clock.LastSaveTime();
  if (clock.IsValid()) return CheckForNewSession(SecondsSince(lastSave));
  // Players could turn the device's clock: this waits for the time service.
  const int64_t away = clock.TimeFromLastSave();
  validation = clock.ChronometerUpdated().Subscribe([this, lastSave, away](ChronometerEventType type) {
    if (type != ChronometerEventType::Validated) return;
    validation.End();
    CheckForNewSession(lastSave != 0 ? The<TimeModule>().ActualTime() - lastSave : away);
  });
}

void CoreDefaultsFeature::CheckForNewSession(int64_t secondsAway) {
  // The limit itself still belongs to the old session: with 1800, an absence of 1800 seconds
  // changes nothing and 1801 begins a new one. A negative time, from a clock set back, ends here
  // too.
  if (secondsAway <= params.SessionOfflineTime) return;
  state.sessionCount += 1;
  The<TimeModule>().ResetSessionTime();
}

// ---- The save ----

void CoreDefaultsFeature::PrepareFromSave(const Json& section) {
  if (!section.IsNothing()) state = engine::Read<State>(section);
  // Filled only when missing, so the version with which the player began survives updates.
  if (state.startVersion.empty()) state.startVersion = CurrentVersion();
  // Comes after the state is read, which would otherwise overwrite the new count. Four saved
  // sessions and a long absence make five.
  CheckForNewSession(SecondsSince(The<TimeModule>().LastSaveTime()));
  Logger::Log(Name(), "Sessions: " + std::to_string(state.sessionCount));
}

}  // namespace Tovaru::GameCore::Features::CoreDefaults
