#pragma once
#include "foundation/base/app_events.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/save/cloud_save.h"
#include "framework/save/local_save.h"
#include "framework/save/save_loader.h"
#include "framework/save/save_manager.h"

namespace Tovaru::GameCore::Features::Save {

// The key of a sentence for the player whose game cannot save.
const char* WhyNotSaved();

struct SaveFeatureConfig {
  SaveCodecType type = SaveCodecType::Blowfish;
  bool doNotReconnectToTheSaveCloud = false;  // once it was not connected, not before the player says so
  bool forwardSaveBlockers = false;           // blockers hold up every save, not only those of the game

  static void Fields(auto& self, auto& field) {
    field("type", self.type);
    field("doNotReconnectToTheSaveCloud", self.doNotReconnectToTheSaveCloud);
    field("forwardSaveBlockers", self.forwardSaveBlockers);
  }
};
inline engine::NameTable<SaveCodecType> EnumNames(SaveCodecType) {
  return {{"base64", SaveCodecType::Base64Obsolete}, {"blowfish", SaveCodecType::Blowfish}};
}

// Keeps the player's progress: reads it when the game starts, and gives every feature its section; writes it
// when the player leaves, after important changes and every five minutes; to this device and, now and then,
// to the cloud.
class SaveFeature final : public Feature, public ISaving {
 public:
  SaveFeature(SaveFeatureConfig config, AppEvents& events, std::unique_ptr<CloudSaveProvider> cloud = {});

  // Writes to the places that the options name. The result is that of the local save. A save that leaves out
  // a place, or puts another save in the place of this one, is the last of this run of the game.
  engine::Task<AsyncResult> Save(SaveOptions options = {});
  EncodedSavePtr CurrentSave();  // made now
  SavePtr Decode(std::string_view bytes) const { return codec->Decode(bytes); }

  ISaveProvider* Provider() const { return manager.get(); }  // none before the save has been read
  SaveStatus Status() const { return loaded.Status; }
  // The game's section as it was read, until the provider takes it; null before and after.
  engine::Json GetSave(bool clearSave);
  const engine::Event<>& SaveLoadStarted() const { return loadStarted; }
  // The features have their sections.
  const engine::Event<>& SaveLoadFinished() const { return loadFinished; }

  // ---- What belongs to a server (ICoreSaveable::IsOfServer) ----
  // As long as no server has said who the player is there, it stays unread, and in the save as it was.
  bool HasServer() const { return !ofServer; }
  void ReadServersShare();
  // Before that: it is another server than the last time. Takes what he had left there, or null, and returns
  // what he leaves at the last one.
  engine::Json ChangeServer(engine::Json left) { return std::exchange(ofServer.value(), std::move(left)); }

  void BreakBackupSave(std::string_view bytes) { local.BreakBackupSave(bytes); }

  // Services take part in the reading of the save when they come before it. They live as long as this.
  void AddSaveService(ISaveService& service);

  // ---- The cloud ----
  // And it is kept up.
  bool CloudConnected() const { return cloud.Active() && cloud.Owner() == CloudOwner::ThisGame; }
  SaveConnectionStatus ConnectionStatus() const { return connectionStatus; }
  const engine::Event<>& OnConnectionStatusChanged() const { return connectionStatusChanged; }
  // Signs in again. When the cloud's save is ahead the player chooses; choosing it restarts the game.
  engine::Task<AsyncResult> RestoreCloudConnection();
  engine::Task<AsyncResult> DeleteCloudSave() { return cloud.DeleteSave(); }

  const engine::Event<int64_t, const ErrorMessage&>& SaveFailed() const { return saveFailed; }
  bool IsFailing() const { return isFailing; }  // the last save on this device has
  const engine::Event<>& OnFailingChanged() const { return failingChanged; }

  // ---- For the start of the application ----
  void Tick(float scaledSeconds) override;
  void PostInit() override;
  void SaveOnExit() override { Save({.OnExit = true}).Forget(); }
  void SaveNow() override { Save().Forget(); }
  bool SaveBeforeLeaving() override;
  bool IsFirstLaunch() const override { return manager && manager->IsFirstLaunch(); }
  bool FirstTouched() const override { return manager && manager->FirstTouched(); }
  void SetFirstTouched(bool on) override;

  std::vector<FeatureDependencyType> DependencyMask() const override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  engine::Task<> ConnectCloud();
  bool IsOwnAccount();
  void ReadSave();
  SavePtr GenerateSave();
  engine::Json GenerateSection(const ICoreSaveable& saveable) const;
  engine::Task<AsyncResult> SaveOnceBegun();
  void SaveElsewhere(const EncodedSavePtr& save, const SaveOptions& options);
  void TellThatSavingFails();
  void SetConnectionStatus(SaveConnectionStatus status);
  void ReportSelectedSave(SaveSelectionType choice);
  engine::Task<> OnResumed();

  SaveFeatureConfig config;
  AppEvents& events;
  SaveCodecPtr codec;
  LocalSaveService local;
  CloudSaveService cloud;
  std::vector<ISaveService*> services;  // the first to be asked first
  std::vector<std::shared_ptr<ISaveService>> given;
  std::vector<ICoreSaveable*> saveables;
  CoreDefaults::CoreDefaultsFeature* core = nullptr;
  IAppRestartController* restarter = nullptr;

  std::unique_ptr<SaveManager> manager;
  SaveLoadResult loaded;
  SavePtr latest;                   // read or made last; parts whose owners are not there live on from it
  engine::Completion<> hasBegun;    // the game: everybody has read his part
  engine::Task<AsyncResult> early;  // asked for before that
  bool isOver = false;              // the last save of this run has been written
  bool isFailing = false;
  bool knowsOfFailure = false;  // the player does
  engine::Json gameSave;
  std::optional<engine::Json> ofServer = engine::Json();  // by section, until it has been read
  float cloudSaveTimer = 0;
  SaveConnectionStatus connectionStatus = SaveConnectionStatus::Unknown;
  engine::EventSource<> connectionStatusChanged, failingChanged, loadStarted, loadFinished;
  engine::EventSource<int64_t, const ErrorMessage&> saveFailed;
  engine::Subscription resumes;
};

}  // namespace Tovaru::GameCore::Features::Save
