/*
 * Copies the device into a numbered folder whenever its files or the servers' records are in a
 * state not seen before. File changes, frames and answers all lead to Take, which opens a server
 * transaction around TakeIfNew, so the records are read and the files copied within it.
 */
#include "tests/exchanges/album.h"

#include <filesystem>

#include "engine/core/format.h"
#include "services/core/server.h"
#include "tests/disk/disk_steps.h"

namespace app {

namespace fs = std::filesystem;

namespace {

// SQLite makes it anew.
bool IsLeftOut(const fs::path& file) { return file.filename() == "running" || file.extension() == ".db-shm"; }

// Paths and write times stand for the contents. The servers' files are passed over, since
// TakeIfNew adds the servers' own numbers to the key.
std::string StateOfFiles(const std::string& device) {
  std::string state;
  for (const auto& entry : fs::recursive_directory_iterator(device)) {
    if (!entry.is_regular_file() || entry.path().string().find("/servers/") != std::string::npos) continue;
    if (IsLeftOut(entry.path()) || entry.path().extension() == ".part") continue;
    state +=
        engine::Format("{0} {1};", entry.path().string(), entry.last_write_time().time_since_epoch().count());
  }
  return state;
}

}  // namespace

void CopyDevice(const std::string& from, const std::string& to) {
  // A folder is listed before what lies in it, so it exists by the time its files are copied.
  for (const auto& entry : fs::recursive_directory_iterator(from)) {
    const fs::path copy = fs::path(to) / fs::relative(entry.path(), from);
    if (entry.is_directory()) fs::create_directories(copy);
    if (entry.is_regular_file() && !IsLeftOut(entry.path()))
      fs::copy_file(entry.path(), copy, fs::copy_options::overwrite_existing);
  }
}

Album::Album(Trader& trader, std::string folder)
    : device(trader.device),
      folder(std::move(folder)),
      done(trader.exchange.done),
      player(*done.text ? trader.Id() : ""),
      clock(engine::The<engine::WallClock>()),
      server(engine::The<services::Server>()) {
  if (this->folder.empty()) return;
  disk::AtEachFile([this] { Take(); });
  bag += trader.OnFrame().Subscribe([this] { Take(); });
  bag += trader.OnAnswer().Subscribe([this](const std::string&) { Take(); });
}

// The hook holds this, so it must be cleared before the album is gone.
Album::~Album() { disk::AtEachFile({}); }

void Album::Take() {
  disk::WhileItRests([this] { server.Transact([this](services::Database& db) { TakeIfNew(db); }); });
}

void Album::TakeIfNew(services::Database& db) {
  const std::string deals = db.Value("SELECT max(number) FROM deals").AsText();
  const std::string given = *done.text ? db.Value(done, player).AsText() : "";
  if (!taken.insert(StateOfFiles(device) + deals + "," + given).second) return;
  // The state has already been inserted, so the first picture is 01.
  const std::string picture = engine::Format("{0}/{1:00}", folder, taken.size());
  CopyDevice(device, picture);
  GoOnAt(clock.UnixMilliseconds(), picture);
}

}  // namespace app
