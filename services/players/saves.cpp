#include "engine/data/settings.h"
#include "services/core/area.h"
#include "services/players/commands.h"

namespace services {

namespace {

// Whole saves by the name under which games have sent them, and the players whose saves are wanted to look
// into a problem. Those may be players whom the game server has never met.
constexpr Sql kSaveTables = R"(
  CREATE TABLE saves (name TEXT PRIMARY KEY, archive BLOB NOT NULL);
  CREATE TABLE awaited_saves (player_id TEXT PRIMARY KEY))";

constexpr const char *kName = "state_meta[name]", *kPackage = "state_meta[package_name]";

constexpr int kKeptSaves = 20;  // of all games: whoever wants one fetches it soon

enum class Status : int32_t { Error, NewState, Overwritten };

}  // namespace

void AddSaveCommands(Server& server) {
  Database& db = server.Keep({"saves", {kSaveTables}});
  const std::string secret = engine::The<engine::Settings>().Text("save_exchange_secret");
  Area saves(server, {"/state", [secret](const Signature& of) { return of.randKey + of.fields + secret; }});

  saves.Open("/check", [&db](const Request& request) {
    const Json awaited = db.Row("SELECT 1 FROM awaited_saves WHERE player_id = ?", request.Need("player_id"));
    return Json::Object({{"need_save", !awaited.IsNull()}});
  });

  saves.Signed("/save", {kPackage, kName}, [&db](const Request& request) {
    const bool wasThere = db.Run("DELETE FROM saves WHERE name = ?", request.Need(kName)) > 0;
    db.Run("INSERT INTO saves VALUES (?, ?)", request.Need(kName), Blob{request.File("state_file").data});
    db.Run("DELETE FROM saves WHERE rowid <= (SELECT rowid FROM saves ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
           kKeptSaves);
    return Json::Object({{"status", wasThere ? Status::Overwritten : Status::NewState}});
  });

  // The archive itself; nothing at all when there is none of this name.
  saves.Signed("/get-by-name", {kName, kPackage}, [&db](const Request& request) {
    return Answer::Bytes(db.Value("SELECT archive FROM saves WHERE name = ?", request.Need(kName)).Text());
  });
}

}  // namespace services
