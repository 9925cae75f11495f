/*
 * Answers the game's backend requests: first launch, application data, version check with the
 * tuning files, promo codes and privacy agreement, and separately a country. AddBackendCommands
 * reads the seed once and gives the handlers copies of it, while what they have to remember goes
 * into one database. The version check packs the tuning files and leaves the archive for the
 * download command, so both work on one RemoteFiles. The seed says which promo codes are offered,
 * and used_codes what each device got for them.
 */
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "engine/platform/device.h"
#include "services/backend/commands.h"
#include "services/core/area.h"

namespace services {

namespace {

using engine::The;

// The tables as the first step leaves them. The statements below depend on their order: one adds
// deal to used_codes, the next fills it, and the last copies it over and drops promo_codes.
constexpr Sql kBackendTables = R"(
  CREATE TABLE first_launches (session_id TEXT PRIMARY KEY, os TEXT NOT NULL, app_version TEXT NOT NULL);
  CREATE TABLE devices (udid TEXT PRIMARY KEY, model TEXT NOT NULL, app_version TEXT NOT NULL);
  CREATE TABLE applications (app_id TEXT PRIMARY KEY, name TEXT NOT NULL, url_scheme TEXT NOT NULL);
  CREATE TABLE promo_codes (
    code TEXT PRIMARY KEY COLLATE NOCASE, action_data JSON TEXT NOT NULL, expires_at INTEGER);
  CREATE TABLE used_codes (
    code TEXT NOT NULL REFERENCES promo_codes, udid TEXT NOT NULL, PRIMARY KEY (code, udid));
  CREATE TABLE privacy_agreements (player_id TEXT PRIMARY KEY, country TEXT NOT NULL, agreed_at INTEGER NOT NULL))";

// What used the code. Nobody proves here who he is, so the server does not know a repeated request by itself.
constexpr Sql kCodeDeals = "ALTER TABLE used_codes ADD COLUMN deal TEXT";
// An earlier version noted such deals as nobody's, with its answers.
constexpr Sql kNobodysCodeDeals = R"(
  UPDATE used_codes SET deal = (
    SELECT id FROM deals JOIN promo_codes ON answer -> '$.response.action_data' = json(action_data)
    WHERE sender = '' AND code = used_codes.code)
  WHERE deal IS NULL)";
// Which codes there are, and what they give today, only the file says; here stands what each has given.
constexpr Sql kGivenByCodes = R"(
  CREATE TABLE given_by_codes (code TEXT NOT NULL COLLATE NOCASE, udid TEXT NOT NULL, deal TEXT,
    action_data JSON TEXT NOT NULL, PRIMARY KEY (code, udid));
  INSERT INTO given_by_codes SELECT code, udid, deal, action_data FROM promo_codes JOIN used_codes USING (code);
  DROP TABLE used_codes;
  DROP TABLE promo_codes;
  ALTER TABLE given_by_codes RENAME TO used_codes)";

constexpr const char *kBackendPath = "/backend", *kArchivePath = "/files.zip";

struct BackendSeed {
  struct Flags {
    bool needForcedUpdate = false, showRating = false, isProduction = false, useLocalFiles = false;
    int64_t timeRatingReset = 0;

    static void Fields(auto& self, auto& field) {
      field("need_forced_update", self.needForcedUpdate);
      field("show_rating", self.showRating);
      field("time_rating_reset", self.timeRatingReset);
      field("is_prod", self.isProduction);
      field("use_local_files", self.useLocalFiles);
    }
  };
  struct Files {
    int32_t version = 0, group = 0;

    static void Fields(auto& self, auto& field) {
      field("version", self.version, {.required = true, .min = 1});
      field("player_group", self.group);
    }
  };
  struct Code {
    std::string code;
    Json actionData;
    std::optional<int64_t> expiresAt;  // Unix seconds

    static void Fields(auto& self, auto& field) {
      field("code", self.code, {.required = true});
      field("action_data", self.actionData, {.required = true});
      field("expires_at", self.expiresAt);
    }
  };

  Flags flags;
  Files files;
  std::vector<Code> codes;

  static void Fields(auto& self, auto& field) {
    field("flags", self.flags);
    field("files", self.files, {.required = true});
    field("codes", self.codes);
  }
};

// The tuning files, packed anew for each version check: so one that was edited fails the game's check of its
// copy, and arrives at its next start.
class RemoteFiles {
 public:
  RemoteFiles(std::string folder, std::string secret)
      : folder(std::move(folder)), secret(std::move(secret)) {}

  // Leaves the packed archive behind besides describing it, and replaces the one of the call
  // before. The zip hash therefore belongs to the archive of the latest call.
  Json Describe(const BackendSeed::Files& version) {
    std::vector<engine::ZipItem> items;
    Json resources = Json::List();
    for (const std::string& file : engine::ListFiles(folder)) {
      if (!file.ends_with(".json")) continue;
      const std::string name = file == "main_config.json" ? "main_config" : file;  // as games ask for it
      items.push_back({"Resources/" + name, engine::ReadFile(folder + "/" + file).value_or("")});
      // Hashed from the very bytes that go into the zip, so the list and the archive agree even if
      // a file changes meanwhile.
      resources.Add(Json::Object({{"filename", name}, {"hash", HashOf(items.back().bytes)}}));
    }
    archive = engine::BuildZip(items, {.level = 1});
    return engine::Write(version)
        .Set("zip", std::string(kBackendPath) + kArchivePath)
        .Set("hash", HashOf(archive))
        .Set("resources_list", std::move(resources));
  }
  const std::string& Archive() {
    // A download that comes before any version check packs the files itself. Only the archive is
    // needed here, so the empty version does not matter.
    if (archive.empty()) Describe({});
    return archive;
  }

 private:
  // The prefix is cut from the digest, not drawn at random, so equal bytes give an equal hash
  // under one secret: a digest that starts with 3fa9c1 gives 3fa9c1, a dash and 32 more hex
  // digits.
  std::string HashOf(std::string_view bytes) const {
    const std::string digest = engine::Md5Hex(bytes), rand = digest.substr(0, 6);
    return rand + "-" + engine::Md5Hex(rand + secret + digest);
  }

  std::string folder, secret, archive;
};

// An answer that was lost is given again, also after the code has been changed or has ended.
Json UseCode(Database& db, const std::vector<BackendSeed::Code>& codes, const Request& request, int64_t now) {
  const std::string code = engine::ToUpper(request.Need("code")), &udid = request.Need("udid"),
                    deal = request.Text("deal_id", 0, 64);
  const Json used =
      db.Row("SELECT deal, action_data FROM used_codes WHERE code = ? AND udid = ?", code, udid);
  // This comes before the look at the offered codes, so a repeated deal gets its stored answer
  // even when the code is gone. An empty deal never counts as repeated.
  if (!deal.empty() && used["deal"] == Json(deal))
    return Json::Object({{"action_data", used["action_data"]}});
  // A code ends at its very second: with expiresAt 1000 it still works at 999 and no longer at
  // 1000. Without expiresAt it does not end.
  const auto offered = std::ranges::find_if(codes, [&](const BackendSeed::Code& each) {
    return engine::ToUpper(each.code) == code && (!each.expiresAt || *each.expiresAt > now);
  });
  // In this order, a used code that has ended is reported as unknown, not as used.
  if (offered == codes.end()) throw Refusal(kUnknown, "There is no such code");
  if (!used.IsNull()) throw Refusal(kConflict, "This code has been used on this device");
  // The action data is stored as it is now, which is what a repeated deal reads back. An empty
  // deal becomes NULL.
  db.Run("INSERT INTO used_codes VALUES (?, ?, nullif(?, ''), ?)", code, udid, deal, offered->actionData);
  return Json::Object({{"action_data", offered->actionData}});
}

}  // namespace

void AddBackendCommands(Server& server) {
  const auto seed = The<engine::Content>().ReadRecord<BackendSeed>("servers/backend.json");
  const std::string secret = The<engine::Settings>().Text("backend_secret");
  // The handlers hold references to the server and this database, so both have to outlive them.
  Database& db = server.Keep({"backend",
                              {kBackendTables, kCodeDeals, kNobodysCodeDeals, kGivenByCodes},
                              {{"privacy_agreements", "agreed_at"}}});

  const auto admit = [key = The<engine::Settings>().Text("backend_api_key"),
                      appId = The<engine::Application>().identifier](const Request& request) {
    if (request.Need("pelx_key") != key || request.Need("app_id") != appId)
      throw Refusal(kForbidden, "This application is not known here");
  };
  // Commands of this area take a signature made of the fields, the random key and the secret, and
  // admit compares the key and the application.
  Area backend(server, {kBackendPath,
                        [secret](const Signature& of) { return of.fields + of.randKey + secret; }, admit});
  Area anybody(server, {kBackendPath});

  // Games send it without their key; one that is sent has to be right.
  anybody.Open("/firstcheck", [&db, admit](const Request& request) {
    // Sending either field leads to the full check, which asks for both, so one alone is not
    // enough.
    if (request.Has("pelx_key") || request.Has("app_id")) admit(request);
    db.Run("INSERT OR IGNORE INTO first_launches VALUES (?, ?, ?)", request.Need("session_id"),
           request.Need("os"), request.Need("rev"));
    return Json::Object();
  });

  backend.Open("/appcheck", [&db](const Request& request) {
    // The newest name and address win. Once this row exists, the version check no longer sets
    // need_appinfo.
    db.Run("INSERT OR REPLACE INTO applications VALUES (?, ?, ?)", request.Need("app_id"),
           request.Need("app_name"), request.Text("app_url"));
    return Json::Object();
  });

  const auto files = std::make_shared<RemoteFiles>(The<engine::Content>().Root() + "/config/remote", secret);
  // The tuning files are read again at each check, whereas the flags and the version stay as they
  // were when the commands were added.
  backend.Open("/version/check", [&db, seed, files](const Request& request) {
    db.Run("INSERT OR REPLACE INTO devices VALUES (?, ?, ?)", request.Need("udid"), request.Text("res"),
           request.Need("rev"));
    const Json application = db.Row("SELECT 1 FROM applications WHERE app_id = ?", request.Need("app_id"));
    Json answer = engine::Write(seed.flags);
    answer.Set("need_appinfo", application.IsNull()).Set("files", files->Describe(seed.files));
    return Json::Object({{"q", answer}});
  });
  anybody.Open(kArchivePath,
               [files](const Request&) { return Answer::Bytes(files->Archive(), "application/zip"); });

  backend.Open("/code/use", [&db, &server, codes = seed.codes](const Request& request) {
    return UseCode(db, codes, request, server.UnixSeconds());
  });

  backend.Signed("/privacy/agreement", {"udid", "game_player_id"}, [&db, &server](const Request& request) {
    request.Need("udid");
    // A second agreement changes nothing: the first country and time stay, and the status is 2
    // instead of 1.
    const bool isNew = db.Run("INSERT OR IGNORE INTO privacy_agreements VALUES (?, ?, ?)",
                              request.Need("game_player_id"), request.Text("country"), server.UnixSeconds());
    return Json::Object({{"status", isNew ? 1 : 2}});
  });
}

// In the place of a service that knows where an address lies: everybody lives where this machine does.
void AddCountryCommands(Server& server) {
  const std::string country = The<engine::Locale>().Country();
  server.Add("/country",
             [key = The<engine::Settings>().Text("country_service_key"), country](const Request& request) {
               if (request.Text("key") != key) return Answer::Status(int32_t(kForbidden));
               // A machine that names no country counts as US.
               return Answer::Whole(Json::Object({{"countryCode", country.empty() ? "US" : country}}));
             });
}

}  // namespace services
