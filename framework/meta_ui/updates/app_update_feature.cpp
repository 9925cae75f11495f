/*
 * Holds up the start when the backend demands an update that can be found, and otherwise shows
 * news once the app's version has changed. The version last noted comes from the save and is
 * compared with the running one as soon as the game is connected, at most once for each feature
 * object. While a gift in the news is still to be taken, no version is noted, so the news comes
 * again at the next start.
 */
#include "framework/meta_ui/updates/app_update_feature.h"

#include "engine/core/wait.h"
#include "engine/platform/app_updates.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/core/start_services.h"
#include "framework/meta_ui/updates/app_update_news.h"

namespace Tovaru::GameCore::Features::AppUpdate {

std::vector<FeatureDependencyType> AppUpdateFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Alerts, Kind::PELX, Kind::PELXFiles, Kind::Rewards};
}

engine::Task<AsyncResult> AppUpdateFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  if (const auto* game = storage.GetFeature<IGameConnection>()) {
    // Subscribed before the update is awaited, so a connection made meanwhile is not missed. The
    // handler repeats the check with the kind of save noted by the last call.
    connection = game->OnGameConnectedToCore().Subscribe([this] {
      gameConnected = true;
      CheckBundleVersion(newSave);
    });
  }
  params = ReadRemoteFile<AppUpdateFeatureParams>(storage, "app_update_defaults.json");
  if (const auto* backend = storage.GetFeature<IBackend>(); backend && backend->NeedForceUpdate())
    co_await DemandUpdate();
  co_return {};
}

engine::Task<> AppUpdateFeature::DemandUpdate() {
  using Found = engine::AppUpdates::Found;
  engine::AppUpdates& updates = The<engine::AppUpdates>();
  Logger::Log("AppUpdateFeature", "Checking for updates");
  // Starts as failed, so a platform without an update service is logged like a failed check.
  Found found = Found::Failed;
  if (updates.IsThere()) found = co_await updates.Check();
  if (found == Found::Failed) Logger::Log("AppUpdateFeature", "Failed to check app update");
  // Any outcome but a found update lets the start go on.
  if (found != Found::Update) co_return;

  if (auto* alerts = FindThe<Alerts::AlertsFeature>()) alerts->AddAlert(Alerts::AppUpdateAlert::Instance());
  if (config.autoStartUpdate && updates.CanStart()) {
    const std::string problem = co_await updates.Start();
    if (!problem.empty())
      Logger::Log(Name(), engine::Format("Failed to update app: {0}, {1}", kLocalFailure, problem));
  }
  // The condition never becomes true, so InitProcess never finishes and the start stays blocked,
  // even when starting the update reported a problem.
  co_await engine::Until([] { return false; });
}

engine::Json AppUpdateFeature::GenerateSaveData() const {
  // "0" stands for no noted version; it differs from any real version, so the next start counts as
  // an update.
  return engine::Json::Object({{"bundle_ver", lastBundleVersion.empty() ? "0" : lastBundleVersion}});
}

void AppUpdateFeature::PrepareFromSave(const engine::Json& section) {
  lastBundleVersion = section["bundle_ver"].AsText("0");
  CheckBundleVersion(false);
}

// The save is mostly read before the game is there; then this waits for the game.
void AppUpdateFeature::CheckBundleVersion(bool isNewSave) {
  const std::string& version = The<engine::Application>().version;
  newSave = isNewSave;
  if (isNewSave) lastBundleVersion = version;  // or a first start that is cut short would look like an update
  // The connection is tested first, so a call made before it does not use up the one check.
  if (!gameConnected || std::exchange(alertCheckTriggered, true)) return;
  // A new save has just been given the running version, so comparing would never find news for it;
  // its own parameter decides instead.
  const bool isNews = params.ShowNewUpdateAlert &&
                      (newSave ? params.ShowNewUpdateAlertForNewUsers : lastBundleVersion != version);
  // Going from 1.4 to 1.5, news with a gift leaves the version open until NoteGiftTaken, while
  // news without one notes 1.5 at once and is not repeated.
  lastBundleVersion = isNews && ShowNews() ? "" : version;
}

void AppUpdateFeature::NoteGiftTaken() { lastBundleVersion = The<engine::Application>().version; }

// Gives true only when an alert with a gift was added. Without the alerts feature it gives false,
// and the caller notes the version although nothing was shown.
bool AppUpdateFeature::ShowNews() const {
  Rewards::RewardSet gift;
  if (const auto* rewards = FindThe<Rewards::RewardsFeature>(); rewards && !params.Rewards.json.IsNothing()) {
    gift = rewards->GenerateRewardsFromJson(params.Rewards.json, Rewards::AppUpdateContext);
  }
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  if (!alerts) return false;
  // Read before the gift is moved into the alert, after which its contents can't be relied on.
  const bool hasGift = !gift.Rewards.empty();
  alerts->AddAlert<Alerts::AppUpdateNewsAlert>(params.HeaderKey, params.DescriptionKey, params.ChangeKeysList,
                                               std::move(gift));
  return hasGift;
}

void DeclareAppUpdate() {
  The<FeatureCatalogue>().Add<AppUpdateFeature, AppUpdateFeatureConfig>(FeatureDependencyType::AppUpdate);
  Alerts::DeclareAppUpdateNews();
}

}  // namespace Tovaru::GameCore::Features::AppUpdate
