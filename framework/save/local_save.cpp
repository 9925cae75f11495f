#include "framework/save/local_save.h"

#include <filesystem>

#include "engine/core/workers.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"

using engine::Task;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kLocalLogTag = "LocalSaveService";
constexpr int32_t kPrivate = 0600;

std::optional<std::string> ReadState(const std::string& path) {
  try {
    return engine::ReadFile(path);
  } catch (const std::exception& error) {
    Logger::Warning("LocalSaveStorage", std::string("Read failed: ") + error.what());
    throw;
  }
}

struct Found {
  std::string path, bytes;
  SavePtr save;

  int Quality() const { return IsValid(save) ? 2 : int(save->IsReadable()); }
};

}  // namespace

struct LocalSaveService::Files {
  explicit Files(std::string path)
      : main(std::move(path)), backup(main + ".backup"), lastValidated(main + ".lastvalidated") {}

  // Saves are numbered in the order of their making. When a later one was faster, the earlier is out of date.
  void Write(uint64_t number, const std::string& bytes) {
    std::lock_guard lock(turn);
    if (number < written) return;
    engine::WriteFileSafely(main, bytes, {.mode = kPrivate, .temporary = backup});
    written = number;
  }

  // Sets the damaged ones aside, and puts what the game plays on with into the save's place: it may be killed
  // before it saves. At each moment that stands somewhere.
  void Repair(const std::vector<Found>& found, const Found& best) const {
    try {
      if (best.Quality() > 0) engine::WriteFileSafely(backup, best.bytes, {.mode = kPrivate});
      for (const Found& each : found) {
        if (IsValid(each.save) || each.path == backup) continue;
        const std::string aside = engine::SetFileAside(each.path);
        Logger::Warning(kLocalLogTag,
                        "Validation failed: " + each.path + " is damaged, and has been kept as " + aside);
      }
      if (best.Quality() > 0) std::filesystem::rename(backup, main);
    } catch (const std::exception& error) {
      Logger::Error(kLocalLogTag, std::string("A save is damaged: ") + error.what());
    }
  }

  const std::string main, backup, lastValidated;
  uint64_t made = 0;
  std::mutex turn;
  uint64_t written = 0;
};

LocalSaveService::LocalSaveService(SaveCodecPtr codec)
    : codec(std::move(codec)),
      files(std::make_shared<Files>(engine::The<engine::DataFolder>().Path(kFileName))) {}

const std::string& LocalSaveService::Path() const { return files->main; }

Task<AsyncResult> LocalSaveService::Save(EncodedSavePtr save, bool atOnce) {
  auto write = [files = files, number = ++files->made, save] { files->Write(number, save->Bytes()); };
  try {
    if (atOnce) {
      write();
    } else {
      co_await engine::OnWorker(write);
    }
    co_return {};
  } catch (const std::exception& error) {
    const std::string message = std::string("Save failed: ") + error.what();
    Logger::Warning(kLocalLogTag, message);
    co_return AsyncResult(kLocalFailure, message);
  }
}

Task<AsyncResultOf<SavePtr>> LocalSaveService::Load(std::string) {
  std::vector<Found> found;
  for (const std::string& path : {files->main, files->backup, files->lastValidated}) {
    std::optional<std::string> bytes = ReadState(path);
    if (!bytes) continue;
    const SavePtr save = codec->Decode(*bytes);
    if (path == files->backup && !save->IsReadable()) continue;  // the game was killed while it wrote it
    found.push_back({path, std::move(*bytes), save});
    if (IsValid(save)) break;
  }
  if (found.empty()) {
    Logger::Log(kLocalLogTag, "No local save");
    co_return AsyncResultOf<SavePtr>(kLocalFailure, "No local save");
  }
  const Found& best = *std::ranges::max_element(found, {}, &Found::Quality);
  if (best.path == files->main && IsValid(best.save)) {
    KeepValidated(files, best.bytes).Forget();
  } else {
    files->Repair(found, best);
  }
  co_return best.save;
}

Task<> LocalSaveService::KeepValidated(std::shared_ptr<Files> files, std::string bytes) {
  try {
    co_await engine::OnWorker([files, bytes = std::move(bytes)] {
      engine::WriteFileSafely(files->lastValidated, bytes, {.mode = kPrivate});
    });
  } catch (const std::exception& error) {
    Logger::Error(kLocalLogTag, std::string("There is no second copy of the save: ") + error.what());
  }
}

void LocalSaveService::BreakBackupSave(std::string_view bytes) {
  engine::The<engine::Workers>().Finish();  // the copy of this start may still be on its way
  engine::WriteFileSafely(files->lastValidated, bytes, {.mode = kPrivate});
}

AsyncResult LocalSaveService::ClearSaves() {
  engine::The<engine::Workers>().Finish();  // or what is just being written would come back
  try {
    // The save itself goes last: when the game breaks off before that, everything is as it was.
    for (const std::string& path : {files->lastValidated, files->backup, files->main})
      engine::DeleteFile(path);
    return {};
  } catch (const std::exception& error) {
    Logger::Warning(kLocalLogTag, error.what());
    return {kLocalFailure, error.what()};
  }
}

}  // namespace Tovaru::GameCore::Features::Save
