#pragma once
#include "framework/save/save_service.h"

namespace Tovaru::GameCore::Features::Save {

// What keeps a save for a player's account, wherever he plays.
class CloudSaveProvider {
 public:
  virtual ~CloudSaveProvider() = default;
  virtual std::string PlayerId() const = 0;        // of the account; "" without one
  virtual bool RequiresPlayerIdCheck() const = 0;  // whether another account must not get this save
  virtual bool RequiresTimerCheck() const = 0;     // whether it may be written only now and then
  virtual bool Connected() const = 0;
  virtual engine::Task<AsyncResult> Initialize() = 0;
  virtual engine::Task<> CheckConnection() = 0;        // afterwards Connected is right
  virtual engine::Task<bool> RestoreConnection() = 0;  // may ask the player to sign in

  virtual engine::Task<AsyncResult> Save(std::string bytes, int64_t saveTime) = 0;
  virtual engine::Task<AsyncResultOf<std::string>> Load() = 0;         // "" when there is none
  virtual engine::Task<AsyncResultOf<int64_t>> GetLastSaveTime() = 0;  // game seconds; -1 when there is none
  virtual engine::Task<AsyncResult> DeleteSave() = 0;
};

// The saved games of the platform's games service: one slot, "saveName".
class GameServicesCloudSaveProvider final : public CloudSaveProvider {
 public:
  std::string PlayerId() const override { return "1"; }  // the service knows who it is
  bool RequiresPlayerIdCheck() const override { return false; }
  bool RequiresTimerCheck() const override { return true; }
  bool Connected() const override;
  engine::Task<AsyncResult> Initialize() override;
  engine::Task<> CheckConnection() override { return engine::Task<>::Done(); }
  engine::Task<bool> RestoreConnection() override;

  engine::Task<AsyncResult> Save(std::string bytes, int64_t saveTime) override;
  engine::Task<AsyncResultOf<std::string>> Load() override;
  engine::Task<AsyncResultOf<int64_t>> GetLastSaveTime() override;
  engine::Task<AsyncResult> DeleteSave() override;

 private:
  bool initialized = false;
};

// Whose save the cloud holds, so whether it may be written. It may be the only one that a player has left, on
// a new device for example.
enum class CloudOwner : int32_t {
  Unknown,      // it has not been read in this run: every save looks again
  AnotherGame,  // this one began without it, or another device has gone on: only the player may replace it,
                // however long this one has been played since
  ThisGame,
};

// The save in the cloud.
class CloudSaveService final : public ISaveService {
 public:
  CloudSaveService(std::unique_ptr<CloudSaveProvider> provider, SaveCodecPtr codec)
      : provider(std::move(provider)), codec(std::move(codec)) {}

  CloudSaveProvider& Provider() const { return *provider; }
  static std::string GetSavedPlayerId();  // of the account that was written to last
  static void SavePlayerId(const std::string& id);

  SaveLocationType LocationType() const override { return SaveLocationType::Cloud; }
  SaveServiceLoadPriority LoadPriority() const override { return SaveServiceLoadPriority::Cloud; }
  bool Active() const override { return provider->Connected(); }
  bool SaveOnTimerElapse() const override { return provider->RequiresTimerCheck(); }
  engine::Task<AsyncResult> Save(EncodedSavePtr save, bool atOnce) override;
  engine::Task<AsyncResultOf<SavePtr>> Load(std::string playerId) override;

  void Begin(const SavePtr& onDevice);  // from which this run goes on; none for a new game
  CloudOwner Owner() const { return owner; }
  bool SupportsReset() const override { return true; }
  bool CanResolve() const override { return Active(); }
  engine::Task<SaveSelectionType> Resolve(SavePtr localSave) override;
  void Settle() override { owner = CloudOwner::ThisGame; }
  engine::Task<AsyncResult> DeleteSave();

 private:
  engine::Task<int64_t> Compare();  // finds the owner, and returns the time of its save

  std::unique_ptr<CloudSaveProvider> provider;
  SaveCodecPtr codec;
  uint64_t made = 0, written = 0;
  CloudOwner owner = CloudOwner::Unknown;
  int64_t beganAt = 0;  // game seconds of the save from which this run goes on
};

}  // namespace Tovaru::GameCore::Features::Save
