#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"
#include "framework/save/save_codec.h"

namespace Tovaru::GameCore::Features::Save {

enum class SaveLocationFilters : int32_t {  // flags
  None = 0,
  Local = 1,
  Cloud = 2,
  Exchange = 4,
  External = 8,
  All = 15,
};
enum class SaveLocationType : int32_t { Local, Cloud, Exchange, External };
constexpr bool HasLocationFlag(SaveLocationFilters filters, SaveLocationType type) {
  return (int32_t(filters) >> int32_t(type) & 1) != 0;
}

enum class SaveServiceLoadPriority : int32_t { Undefined, Local, Cloud, Exchange };
enum class SavePriority : int32_t { Default, Important };
enum class SaveStatus : int32_t { NotFound, Corrupted, Valid, Discarded };
enum class SaveConnectionStatus : int32_t { NotConnected = 1, InvalidAccount, Connected, Unknown };
enum class SaveSelectionType : int32_t { None, LocalIsNewer, UserSelectedLocal, UserSelectedService };
constexpr bool IsUserSelection(SaveSelectionType type) {
  return type == SaveSelectionType::UserSelectedLocal || type == SaveSelectionType::UserSelectedService;
}

// How a save is written. Usually: what there is now, to everywhere.
struct SaveOptions {
  EncodedSavePtr Override;  // this one instead
  SaveLocationFilters LocationFilters = SaveLocationFilters::All;
  bool IgnoreSaveTimer = false;  // to the cloud as well, however recently that was written
  bool ClearLocalSave = false;   // deletes the local one, and writes the others
  bool OnExit = false;           // the program may end as soon as the call returns
};

// A place that keeps saves.
class ISaveService {
 public:
  virtual ~ISaveService() = default;

  virtual SaveLocationType LocationType() const = 0;
  virtual SaveServiceLoadPriority LoadPriority() const { return SaveServiceLoadPriority::Undefined; }
  virtual bool Active() const { return true; }
  virtual bool PreferOverLocal() const { return false; }
  virtual bool SaveOnTimerElapse() const { return false; }  // only now and then
  virtual bool SkipSavingOnExit() const { return false; }
  virtual bool RequiresLoadedDataSaving() const { return false; }  // is given the save of every start

  // At once means before the call returns, as far as that is possible at all.
  virtual engine::Task<AsyncResult> Save(EncodedSavePtr save, bool atOnce) = 0;
  virtual engine::Task<AsyncResultOf<SavePtr>> Load(std::string playerId) = 0;

  // Places that other devices write to as well. Such a place refuses a save until somebody has decided about
  // the one that it holds: either by comparing it, or because it was loaded and Settle called.
  virtual bool SupportsReset() const { return false; }  // players may refuse its save and start over
  virtual bool CanResolve() const { return false; }
  virtual engine::Task<SaveSelectionType> Resolve(SavePtr /*localSave*/) {
    return engine::Task<SaveSelectionType>::Done(SaveSelectionType::None);
  }
  virtual void Settle() {}
};

}  // namespace Tovaru::GameCore::Features::Save
