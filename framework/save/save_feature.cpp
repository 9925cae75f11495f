/*
 * Reads the player's progress when the game starts, hands it out, and gathers it again for each
 * save. InitProcess connects the cloud, loads the local save and lets ChooseSave weigh it against
 * the other services; ReadSave then gives the features their sections and makes the manager. Save
 * builds a new tree from the manager and the features, waits for the local write and passes the
 * same save to the other services. The manager's existence says that reading is over, hasBegun
 * that the game runs, and isOver that a last save has been written.
 */
#include "framework/save/save_feature.h"

#include "engine/core/format.h"
#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/question.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"

using engine::Json;
using engine::Preferences;
using engine::Task;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kConnectionStatus = "sch";

const Json& PartOf(const SavePtr& save, const char* name) {
  // The reference points into the save, so the caller has to hold the save while using it. Without
  // a save it is a shared empty value that can still be indexed.
  static const Json kNothing;
  return save ? save->Data()[name] : kNothing;
}

// Takes what is of a server out of a section.
Json TakeServersShare(const ICoreSaveable& saveable, Json& section) {
  if (!section.IsObject()) return {};
  // For {a: 1, b: 2} where b is the server's, section ends as {a: 1} and {b: 2} is returned.
  const Json whole = std::exchange(section, Json::Object());
  Json share = Json::Object();
  for (const auto& [member, value] : whole.AsObject())
    (saveable.IsOfServer(member) ? share : section).Set(member, value);
  return share;
}

// One that fails costs only its own section.
void Read(const ICoreSaveable& saveable, const Block<>& reading) {
  try {
    reading();
  } catch (const std::exception& error) {
    Logger::Exception("The section " + saveable.SaveKey() + " of the save cannot be read: " + error.what());
  }
}

Task<bool> AskToResetProgress() {
  using namespace Features::Alerts;
  auto* alerts = FindThe<AlertsFeature>();
  // Without alerts nobody can be asked. That counts as no, like a question that ends unanswered,
  // and ConnectCloud then quits without clearing anything.
  if (!alerts) co_return false;
  Question<bool> question;
  alerts->AddAlert<YesNoAlert>(AlertType::Destructive, "TQGC_WRONG_ACCOUNT_ALERT_HEADER",
                               "TQGC_WRONG_ACCOUNT_ALERT_MESSAGE", "TQGC_WRONG_ACCOUNT_ALERT_ACTION",
                               "TQGC_WRONG_ACCOUNT_ALERT_CLOSE", question.Answer(true),
                               question.Answer(false));
  const std::optional<bool> answer = co_await question.Wait();
  co_return answer.value_or(false);
}

Task<> HandOver(ISaveService* service, EncodedSavePtr save) {
  const AsyncResult result = co_await service->Save(std::move(save), false);
  if (result.Success()) co_return;
  Logger::Log("SaveFeature", engine::Format("Failed to export save {0}: {1}", result.ErrorCodeOrDefault(),
                                            result.ErrorMessage.value_or("")));
}

}  // namespace

const char* WhyNotSaved() { return engine::HasDiskRoom() ? "TQGC_NOT_SAVED" : "TQGC_NOT_SAVED_NO_ROOM"; }

SaveFeature::SaveFeature(SaveFeatureConfig config, AppEvents& events,
                         std::unique_ptr<CloudSaveProvider> provider)
    : Feature(FeatureDependencyType::Save, "Save Feature"),
      config(config),
      events(events),
      codec(SaveCodec::Create(config.type, SaveCodecKeys::FromSettings())),
      local(codec),
      cloud(provider ? std::move(provider) : std::make_unique<GameServicesCloudSaveProvider>(), codec) {}

std::vector<FeatureDependencyType> SaveFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {
      Ads,          Alerts,    Analytics,    AppTracking,        TQGames,    Chronometer, Clans,
      CoreDefaults, DebugMode, Localization, LocalNotifications, Offers,     Rate,        RemoteNotifications,
      Settings,     PELX,      Vibration,    BattlePass,         DailyLogin, Roulette,    Social};
}

void SaveFeature::AddSaveService(ISaveService& service) {
  // Adding a service twice does nothing. Bare pointers are kept, so a service has to outlive its
  // use here. The sort puts higher priorities first and leaves equal ones in the order they came.
  if (std::find(services.begin(), services.end(), &service) != services.end()) return;
  services.push_back(&service);
  std::stable_sort(services.begin(), services.end(),
                   [](auto* a, auto* b) { return a->LoadPriority() > b->LoadPriority(); });
}

// ---- Reading ----

Task<AsyncResult> SaveFeature::InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) {
  restarter = options.AppRestartController;
  core = storage.GetFeature<CoreDefaults::CoreDefaultsFeature>();
  given = options.SaveServices;
  AddSaveService(local);
  AddSaveService(cloud);
  for (auto& service : given) AddSaveService(*service);
  saveables.clear();
  for (auto& feature : storage.AllFeatures()) {
    if (auto* saveable = dynamic_cast<ICoreSaveable*>(feature.get())) saveables.push_back(saveable);
  }

  // Comes before the local load, since it may clear the local saves when the player agrees to
  // start anew.
  co_await ConnectCloud();
  resumes = events.OnResume(AppEventPriority::Save, [this] { OnResumed().Forget(); });

  loadStarted.Raise();
  const AsyncResultOf<SavePtr> onDevice = co_await local.Load("");
  Logger::Log("SaveFeature", onDevice.Success() ? "Local save loaded" : "Failed to load local save");
  cloud.Begin(onDevice.Result);
  std::vector<ISaveService*> others = services;
  std::erase(others, &local);
  loaded = co_await ChooseSave(onDevice.Result, others, codec);
  ReadSave();
  co_return {};
}

Task<> SaveFeature::ConnectCloud() {
  const auto lastStatus = SaveConnectionStatus(
      The<Preferences>().GetInt(kConnectionStatus, int32_t(SaveConnectionStatus::Unknown)));
  if (config.doNotReconnectToTheSaveCloud && lastStatus == SaveConnectionStatus::NotConnected) {
    SetConnectionStatus(SaveConnectionStatus::NotConnected);
    co_return;
  }
  const AsyncResult started = co_await cloud.Provider().Initialize();
  if (!started.Success()) {
    Logger::Log("SaveFeature", "SaveCloudHelper Init failed");
    SetConnectionStatus(SaveConnectionStatus::NotConnected);
    co_return;
  }
  Logger::Log("SaveFeature", "SaveCloudHelper Init success");
  // Suppose the last player was A and the account is now B. A yes clears the local saves and
  // forgets A, so the next check finds no conflict. When clearing fails A stays noted, and the
  // question comes again.
  while (!IsOwnAccount()) {
    const bool reset = co_await AskToResetProgress();
    if (!reset) {
      TQGC::Quit();
      // Nothing completes this, so starting stops here while the game quits. Going on would load
      // the save of A under the account of B.
      engine::Completion<> never;
      co_await never;
    }
    if (local.ClearSaves().Success()) CloudSaveService::SavePlayerId("");
  }
}

// Another player's account must neither get this save nor lose its own.
bool SaveFeature::IsOwnAccount() {
  const CloudSaveProvider& provider = cloud.Provider();
  const std::string account = provider.PlayerId(), last = CloudSaveService::GetSavedPlayerId();
  const bool isAnother =
      provider.RequiresPlayerIdCheck() && !account.empty() && !last.empty() && account != last;
  const bool isConnected = provider.RequiresPlayerIdCheck() ? !account.empty() : provider.Connected();
  SetConnectionStatus(isAnother     ? SaveConnectionStatus::InvalidAccount
                      : isConnected ? SaveConnectionStatus::Connected
                                    : SaveConnectionStatus::NotConnected);
  return !isAnother;
}

void SaveFeature::ReadSave() {
  const bool isValid = loaded.Status == SaveStatus::Valid;
  if (isValid) latest = loaded.Save;
  ofServer = Json::Object();
  for (ICoreSaveable* saveable : saveables) {
    Read(*saveable, [&] {
      // A copy, because the server's share is cut out of it and the save itself is shared and must
      // not change.
      Json section = PartOf(latest, "ftrs")[saveable->SaveKey()];
      // Three cases: no valid save at all, a valid save without this section, and a section to
      // read, even when the server's share has left it empty.
      if (!isValid) return saveable->SaveNotFound();
      if (section.IsAbsent()) return saveable->SaveableSaveNotFound();
      if (Json share = TakeServersShare(*saveable, section); share.Size() > 0)
        ofServer->Set(saveable->SaveKey(), std::move(share));
      saveable->PrepareFromSave(section);
    });
  }
  if (isValid) gameSave = latest->Data()["gm"];
  loadFinished.Raise();
  if (isValid) {
    const auto& meta = latest->MetaInfo();
    cloudSaveTimer = meta ? meta->CloudSaveTimer : latest->Data()["cst"].AsFloat();
    for (ISaveService* service : services) {
      if (service->RequiresLoadedDataSaving()) {
        HandOver(service, std::make_shared<EncodedSave>(latest, codec)).Forget();
      }
    }
  }
  // Made last, as Save, Tick and others take a manager as the sign that reading is over.
  // GetSave(true) moves the game's part out, so it is not kept here as well.
  manager = std::make_unique<SaveManager>(GetSave(true),
                                          [this](const SaveOptions& options) { return Save(options); });
  // Time between sessions counts as waiting: 300 left and 1000 away give -700, and the timer no
  // longer holds the cloud back.
  cloudSaveTimer -= manager->TimeBetweenSessions();
}

void SaveFeature::ReadServersShare() {
  // Takes the share out and leaves ofServer empty, so a second call has nothing to hand out.
  const Json share = std::exchange(ofServer, {}).value_or(Json());
  for (ICoreSaveable* saveable : saveables) {
    const Json& theirs = share[saveable->SaveKey()];
    if (theirs.IsObject()) Read(*saveable, [&] { saveable->PrepareFromSave(theirs); });
  }
}

Json SaveFeature::GetSave(bool clearSave) { return clearSave ? std::exchange(gameSave, {}) : gameSave; }

// ---- Writing ----

Json SaveFeature::GenerateSection(const ICoreSaveable& saveable) const {
  Json section = saveable.GenerateSaveData();
  if (HasServer()) return section;
  // With no server the feature's own values for those members are dropped and the loaded ones put
  // back. Having loaded b = 2, a generated {a: 5, b: 0} is written as {a: 5, b: 2}.
  TakeServersShare(saveable, section);
  for (const auto& [member, value] : (*ofServer)[saveable.SaveKey()].AsObject()) section.Set(member, value);
  return section;
}

SavePtr SaveFeature::GenerateSave() {
  // Holds the former save to the end, since parts of it are referred to below and latest is
  // replaced.
  const SavePtr before = latest;
  Json data = Json::Object();
  data.Set("gm", manager->ToJson(PartOf(before, "gm")));
  Json sections = Json::Object();
  for (ICoreSaveable* saveable : saveables) {
    try {
      sections.Set(saveable->SaveKey(), GenerateSection(*saveable));
    } catch (const std::bad_alloc&) {
      // Lack of memory has to fail the save as a whole, which Save turns into a result. Caught
      // below, it would leave old sections beside new ones.
      throw;
    } catch (const std::exception& error) {
      Logger::Exception("The section " + saveable->SaveKey() +
                        " cannot be saved, and stays as it was: " + error.what());
    }
  }
  // What belongs to features that are switched off, or come with another version, is not ours to throw away.
  for (auto& [key, section] : PartOf(before, "ftrs").AsObject()) {
    // A section that could not be generated above gets its former value here as well, as its key
    // is still free.
    if (!sections.Has(key)) sections.Set(key, section);
  }
  data.Set("ftrs", std::move(sections));
  const SaveMetaInfo meta{The<TimeModule>().TotalTime(), cloudSaveTimer, core ? core->PlayerId() : "",
                          cloud.Owner() == CloudOwner::AnotherGame};
  return latest = std::make_shared<const Features::Save::Save>(std::move(data), meta);
}

EncodedSavePtr SaveFeature::CurrentSave() { return std::make_shared<EncodedSave>(GenerateSave(), codec); }

// A part that somebody reads later would be saved as it was, beside a new time: it would lose that it has
// waited. So whatever is asked for until then is one save, and comes then.
Task<AsyncResult> SaveFeature::SaveOnceBegun() {
  // The first early request starts this and the others wait for the same task. Their own options
  // are not kept: one save to the default places is written once PostInit completes hasBegun.
  co_await hasBegun;
  co_return co_await Save({.IgnoreSaveTimer = true});
}

Task<AsyncResult> SaveFeature::Save(SaveOptions options) {
  if (!manager)
    co_return AsyncResult(kLocalFailure, "There is nothing to save before the save has been read");
  if (!hasBegun.IsDone() && !options.Override) {
    if (early.IsDone()) early = SaveOnceBegun();
    co_return co_await early;
  }
  if (isOver) co_return AsyncResult(kLocalFailure, "The last save of this run has been written");
  if (config.forwardSaveBlockers && !manager->SaveEnabled())
    co_return AsyncResult(kLocalFailure, "Saving is blocked");
  const TimeModule& clock = The<TimeModule>();
  if (!clock.IsValid() && !clock.IsOffline()) {  // its times could not be trusted
    saveFailed.Raise(kLocalFailure, {});
    co_return AsyncResult(kLocalFailure, {});
  }

  const bool hasLocal = HasLocationFlag(options.LocationFilters, SaveLocationType::Local);
  const bool hasCloud = HasLocationFlag(options.LocationFilters, SaveLocationType::Cloud);
  // An override, or a save that leaves out the device or the cloud, closes this run once it
  // succeeds, as a later ordinary save would undo it. OnExit alone does not.
  const bool isLast = options.Override || !hasLocal || !hasCloud;
  EncodedSavePtr save = options.Override;
  Task<AsyncResult> saving;
  try {
    // Lack of memory becomes a failed write and takes the same way below as any other. When it
    // struck in here save is still null, which is why that is tested before the save is passed on.
    if (!save) save = CurrentSave();
    if (hasLocal && options.ClearLocalSave) {
      saving = Task<AsyncResult>::Done(local.ClearSaves());
    } else if (hasLocal) {
      saving = local.Save(save, options.OnExit || isLast);
    }
  } catch (const std::bad_alloc&) {
    saving = Task<AsyncResult>::Done(kLocalFailure, "There is not enough memory for a save");
  }
  const AsyncResult result = co_await saving;
  if (isOver && !isLast) co_return result;  // another save has taken the place of this one meanwhile
  // failingChanged is raised when the state turns: ten failures in a row raise it once, but
  // saveFailed ten times.
  const bool wasFailing = std::exchange(isFailing, !result.Success());
  if (wasFailing != isFailing) failingChanged.Raise();
  if (result.Success()) {
    knowsOfFailure = false;
    if (isLast) isOver = true;
  } else {
    saveFailed.Raise(result.ErrorCodeOrDefault(), result.ErrorMessage);
    TellThatSavingFails();
    if (isLast || !save) co_return result;  // nobody else gets the last one before it is safe here
  }
  // Later than here, or who is killed between the two would be asked which of his games he wants.
  SaveElsewhere(save, options);
  co_return result;
}

void SaveFeature::SaveElsewhere(const EncodedSavePtr& save, const SaveOptions& options) {
  for (ISaveService* service : services) {
    if (service == &local || !service->Active()) continue;
    if (!HasLocationFlag(options.LocationFilters, service->LocationType())) continue;
    if (options.OnExit && service->SkipSavingOnExit()) continue;
    if (service->SaveOnTimerElapse()) {
      // With 40 seconds left an ordinary save skips this service and leaves the timer running;
      // IgnoreSaveTimer or an override writes now and starts the full wait again.
      if (cloudSaveTimer > 0 && !options.IgnoreSaveTimer && !options.Override) continue;
      cloudSaveTimer = core ? float(core->Params().CloudSaveTime) : 0;
    }
    service->Save(save, options.OnExit || isOver).Forget();
  }
}

// Once until it works again: the game goes on trying, and every attempt may fail alike.
void SaveFeature::TellThatSavingFails() {
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  // The flag is set only when there are alerts, so without them a later failure can still be
  // shown.
  if (!alerts || std::exchange(knowsOfFailure, true)) return;
  alerts->AddAlert<Alerts::ErrorAlert>(Localize("TQGC_SAVE_FAILED_TITLE"),
                                       engine::HasDiskRoom()
                                           ? Localize("TQGC_SAVE_REFUSED_DESC", {local.Path()})
                                           : Localize("TQGC_SAVE_FAILED_DESC"),
                                       Localize("TQGC_SAVE_FAILED_BTN"), [] {});
}

bool SaveFeature::SaveBeforeLeaving() {
  if (isOver || !hasBegun.IsDone()) return true;  // there is nothing new
  knowsOfFailure = true;                          // whoever asks tells him
  return Save({.OnExit = true}).Result().Success();
}

// ---- The cloud ----

Task<AsyncResult> SaveFeature::RestoreCloudConnection() {
  if (!manager) co_return AsyncResult(kLocalFailure, "The save has not been read yet");
  if (CloudConnected()) {
    SetConnectionStatus(SaveConnectionStatus::Connected);
    co_return {};
  }
  // Stands while the player chooses, so that with forwardSaveBlockers set no save of the running
  // game comes between.
  engine::Subscription blocking = manager->RegisterSaveBlocker();

  const bool connected = co_await cloud.Provider().RestoreConnection();
  if (!connected) co_return AsyncResult(kLocalFailure, {});
  const SaveSelectionType choice = co_await cloud.Resolve(GenerateSave());
  ReportSelectedSave(choice);

  if (choice == SaveSelectionType::UserSelectedService) {
    const AsyncResultOf<SavePtr> chosen = co_await cloud.Load(core ? core->PlayerId() : "");
    if (!chosen.Success()) co_return chosen;
    if (!IsValid(chosen.Result)) co_return AsyncResult(kLocalFailure, "The save in the cloud is damaged");
    // Save would refuse the override too while this blocker stands.
    blocking.End();
    // The features still hold the former game. The override ends saving for this run, and the
    // restart below has to read the new one.
    const AsyncResult saved =
        co_await Save({.Override = std::make_shared<EncodedSave>(chosen.Result, codec)});
    if (!saved.Success()) co_return saved;
    SetConnectionStatus(SaveConnectionStatus::Connected);
    if (restarter) restarter->TryToRestartGame();
    co_return {};
  }
  if (!CloudConnected())
    co_return AsyncResult(kLocalFailure, "The save in the cloud cannot be read just now");
  SetConnectionStatus(SaveConnectionStatus::Connected);
  // Goes straight to the cloud, past the blocker and the timer that Save would heed. The save is
  // made anew, as the one given to Resolve has aged while the player chose.
  cloud.Save(CurrentSave(), false).Forget();
  co_return {};
}

void SaveFeature::SetConnectionStatus(SaveConnectionStatus status) {
  if (std::exchange(connectionStatus, status) == status) return;
  The<Preferences>().SetInt(kConnectionStatus, int32_t(status));
  The<Preferences>().Flush();
  connectionStatusChanged.Raise();
}

void SaveFeature::ReportSelectedSave(SaveSelectionType choice) {
  auto* analytics = FindThe<IStartAnalytics>();
  if (analytics && IsUserSelection(choice))
    analytics->ReportSelectedSave(choice == SaveSelectionType::UserSelectedService);
}

// ---- The application ----

void SaveFeature::PostInit() {
  if (!manager) return;
  manager->PostInit();
  // Lets go the saves that waited for the start. It follows the manager's own PostInit, so they
  // are not made before that has run.
  hasBegun.Complete();
  ReportSelectedSave(loaded.SelectionType);
}

void SaveFeature::Tick(float scaledSeconds) {
  if (manager) manager->Tick(scaledSeconds);
  if (cloudSaveTimer > 0) cloudSaveTimer -= scaledSeconds;
}

void SaveFeature::SetFirstTouched(bool on) {
  if (manager) manager->SetFirstTouched(on);
}

Task<> SaveFeature::OnResumed() {
  if (!manager) co_return;
  cloudSaveTimer -= manager->TimeFromLastSave();
  co_await cloud.Provider().CheckConnection();
  // Only the loss of a connection is noted here; within a run the way back is
  // RestoreCloudConnection.
  if (!cloud.Active()) SetConnectionStatus(SaveConnectionStatus::NotConnected);
}

}  // namespace Tovaru::GameCore::Features::Save
