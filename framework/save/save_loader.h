#pragma once
#include "framework/save/save_service.h"

namespace Tovaru::GameCore::Features::Save {

struct SaveLoadResult {
  SavePtr Save;
  SaveStatus Status = SaveStatus::NotFound;
  SaveSelectionType SelectionType = SaveSelectionType::None;
};

// Decides which save the game goes on with: the local one, or one that another service has. The services are
// asked in their order. Where both may be wanted, the player says which.
engine::Task<SaveLoadResult> ChooseSave(SavePtr localSave, std::vector<ISaveService*> services,
                                        SaveCodecPtr codec);

}  // namespace Tovaru::GameCore::Features::Save
