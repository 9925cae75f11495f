/*
 * Loads and saves the client's own state as named entries in one file. Load reads the entries that
 * the constructor takes, GetSave hands them out by key, and Clean drops them. SaveState builds the
 * file anew from the registered savables alone, so an entry that no savable writes is gone after
 * the next save.
 */
#include "framework/backend/sdk/state_file.h"

#include "engine/core/workers.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/backend/sdk/sdk_state.h"

namespace Tovaru::PELX::Saving {

namespace {

constexpr const char* kStateFile = "state.dic";

}  // namespace

engine::Task<std::vector<Save>> SaveManager::Load() {
  SdkLog::Message("Trying to load state file...");
  try {
    const std::optional<std::string> bytes =
        co_await engine::OnWorker([path = StoragePath(kStateFile)] { return engine::ReadFile(path); });
    std::vector<Save> saves = bytes ? ReadStateStream(*bytes) : std::vector<Save>();
    SdkLog::Message(bytes ? "Save State deserialized" : "Save State initialized");
    SdkLog::Message(bytes ? "State file successfully loaded" : "Can't find state file. New state created");
    co_return saves;
  } catch (const std::runtime_error& error) {
    // A damaged file costs the saved state but not the start: the caller gets the same empty list
    // as without a file.
    Logger::Exception(std::string("SerializationException in PELX; ") + error.what());
    SdkLog::Message("Can't deserialize state file. New state created");
    co_return {};
  }
}

// The result is null also when the entry's text is no JSON. Of two entries with the same key the
// first counts.
engine::Json SaveManager::GetSave(std::string_view key) const {
  const auto at = std::find_if(loaded.begin(), loaded.end(), [key](auto& each) { return each.key == key; });
  return at == loaded.end() ? engine::Json() : engine::Json::TryParse(at->data).value_or(engine::Json());
}

void SaveManager::Clean() {
  loaded.clear();
  SdkLog::Message("Save State cleaned");
}

bool SaveManager::SaveState() {
  SdkLog::Message("Trying to save state");
  try {
    std::vector<Save> saves;
    // ToSave runs inside the try, so an exception there also ends as a failed save, before the
    // file is touched.
    for (const ISavable* savable : savables) saves.push_back(savable->ToSave());
    const std::string path = StoragePath(kStateFile);
    engine::WriteFileSafely(path, WriteStateStream(saves), {.temporary = path + ".tmp"});
  } catch (const std::exception&) {
    failed.Raise();
    return false;
  }
  SdkLog::Message("State saved");
  return true;
}

}  // namespace Tovaru::PELX::Saving
