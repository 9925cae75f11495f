#pragma once
#include "framework/save/save_service.h"

namespace Tovaru::GameCore::Features::Save {

// The save on this device, in files of the data folder:
//
//   main.state                 the save: always a whole one, the old or the new
//   main.state.backup          one that is just being written; a whole one stands in for a damaged save
//   main.state.lastvalidated   as the save was when the game last started well; for when it gets damaged
//   main.state.damaged-1       what was found damaged, for whoever wants to rescue it
//
class LocalSaveService final : public ISaveService {
 public:
  static constexpr const char* kFileName = "main.state";

  explicit LocalSaveService(SaveCodecPtr codec);

  SaveLocationType LocationType() const override { return SaveLocationType::Local; }
  SaveServiceLoadPriority LoadPriority() const override { return SaveServiceLoadPriority::Local; }
  engine::Task<AsyncResult> Save(EncodedSavePtr save, bool atOnce) override;
  // Delivers a damaged save too, when there is no better one. Throws when a file that it needs is there but
  // cannot be read: playing on without it would overwrite it.
  engine::Task<AsyncResultOf<SavePtr>> Load(std::string playerId) override;
  const std::string& Path() const;
  AsyncResult ClearSaves();
  // Writes this in place of the second copy, to try out a rescue. May throw.
  void BreakBackupSave(std::string_view bytes);

 private:
  struct Files;
  static engine::Task<> KeepValidated(std::shared_ptr<Files> files, std::string bytes);

  SaveCodecPtr codec;
  std::shared_ptr<Files> files;  // shared with the threads that write
};

}  // namespace Tovaru::GameCore::Features::Save
