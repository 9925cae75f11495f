#include "services/core/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/data/files.h"

namespace services {

namespace {

// Before SQLite sees it: its journals take their rights from this file.
void MakePrivateFile(const std::string& path) {
  std::error_code failure;  // which SQLite words, when it cannot open the file
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), failure);
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (file >= 0) close(file);
  chmod(path.c_str(), 0600);
}

Json ReadColumn(sqlite3_stmt* row, int column) {
  const char* declared = sqlite3_column_decltype(row, column);
  const std::string_view type = declared ? declared : "";
  switch (sqlite3_column_type(row, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER: {
      const int64_t number = sqlite3_column_int64(row, column);
      return type == "BOOLEAN" ? Json(number != 0) : Json(number);
    }
    case SQLITE_FLOAT:
      return sqlite3_column_double(row, column);
    default: {
      const auto* data = static_cast<const char*>(sqlite3_column_blob(row, column));
      const std::string_view bytes(data, size_t(sqlite3_column_bytes(row, column)));
      if (type != "JSON TEXT") return bytes;
      Json tree = Json::Parse(bytes);
      return IsShallow(tree) ? tree : Json();  // or an older server's deep one would spoil whole answers
    }
  }
}

Json ReadRow(sqlite3_stmt* statement) {
  Json row = Json::Object();
  for (int column = 0; column < sqlite3_column_count(statement); ++column) {
    row.Set(sqlite3_column_name(statement, column), ReadColumn(statement, column));
  }
  return row;
}

}  // namespace

bool IsShallow(const Json& tree, int32_t levels) {
  const auto fits = [levels](const Json& child) { return IsShallow(child, levels - 1); };
  return levels > 0 && std::ranges::all_of(tree.AsList(), fits) &&
         std::ranges::all_of(tree.AsObject(), fits, &Json::Member::value);
}

Database::Database(std::string path, const engine::WallClock& clock, Reporter report)
    : path(std::move(path)), clock(clock), report(std::move(report)) {}

Database::~Database() { Close(); }

void Database::Declare(Schema schema) {
  schemas.push_back(std::move(schema));
  lastCommand = kNotReady;
}

// ---- Statements ----

int Database::Parameter::BindTo(sqlite3_stmt* statement, int index) const {
  if (bytes) {  // no address would be NULL
    return sqlite3_bind_blob64(statement, index, bytes->empty() ? "" : bytes->data(), bytes->size(),
                               SQLITE_STATIC);
  }
  if (value.IsNothing()) return sqlite3_bind_null(statement, index);
  if (value.IsBool()) return sqlite3_bind_int(statement, index, value.AsBool());
  if (value.GetKind() == Json::Kind::Integer) return sqlite3_bind_int64(statement, index, *value.Whole());
  if (value.IsNumber()) return sqlite3_bind_double(statement, index, value.AsDouble());
  const std::string text = value.IsText() ? value.Text() : value.Write();
  return sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

Json Database::Query(Sql sql, std::initializer_list<Parameter> parameters) {
  Begin();
  sqlite3_stmt*& statement = prepared[sql.text];
  if (!statement) Check(sqlite3_prepare_v2(connection, sql.text, -1, &statement, nullptr));
  if (size_t(sqlite3_bind_parameter_count(statement)) != parameters.size()) {
    throw std::logic_error(std::string("This takes another number of parameters: ") + sql.text);
  }
  const auto reset = engine::Subscription::Do([statement] { sqlite3_reset(statement); });
  int index = 0;
  for (const Parameter& parameter : parameters) Check(parameter.BindTo(statement, ++index));

  Json rows = Json::List();
  int result = 0;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) rows.Add(ReadRow(statement));
  Check(result);
  return rows;
}

Json Database::FirstOf(Json values) {
  if (values.Size() == 0) return {};
  return std::move(values.IsList() ? *values.FindAt(0) : values.At(values.AsObject().front().name));
}

int64_t Database::Changes() const { return sqlite3_changes(connection); }

void Database::Execute(const char* statements) {
  Check(sqlite3_exec(connection, statements, nullptr, nullptr, nullptr));
}

void Database::Check(int result) {
  if (result == SQLITE_OK || result == SQLITE_DONE) return;
  isDamaged |= result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
  throw std::runtime_error("The database " + path + " says: " + sqlite3_errmsg(connection));
}

// ---- Transactions ----

void Database::Begin() {
  if (connection && !sqlite3_get_autocommit(connection)) return;
  try {
    if (!connection) Open();
  } catch (const std::exception&) {
    isDamaged ? SetAside() : Close();
    if (!std::exchange(isDamaged, false)) throw;
    Open();
  }
  const int64_t now = clock.UnixSeconds();
  if (now < lastCommand) {  // by itself, so that a refused command does not take it back
    Execute("BEGIN IMMEDIATE; CREATE TABLE IF NOT EXISTS versions (area TEXT PRIMARY KEY, version INTEGER)");
    for (const Schema& schema : schemas) Migrate(schema);
    SetDatesRight(now);
    Commit();
  }
  lastCommand = now;
  Execute("BEGIN IMMEDIATE");
}

void Database::Commit() {
  if (connection && !sqlite3_get_autocommit(connection)) Execute("COMMIT");
}

void Database::TakeBack() {
  if (std::exchange(isDamaged, false)) return SetAside();
  if (!connection || sqlite3_get_autocommit(connection)) return;
  if (sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr) != SQLITE_OK) Close();
}

// ---- The file ----

void Database::Open() {
  // Pages are taken as they are needed. Or else every scratch table of a query would begin with twenty, which
  // doubles the time of many commands.
  [[maybe_unused]] static const int once = sqlite3_config(SQLITE_CONFIG_PAGECACHE, nullptr, 0, 0);
  if (!path.empty()) MakePrivateFile(path);
  Check(sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &connection));
  sqlite3_busy_timeout(connection, 2000);
  // A commit does not wait for the disk. A failing power may cost the latest commands, but never half of one.
  Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
  // The command that fills the log waits for the disk. With the usual 1000 pages too many of them do.
  Execute("PRAGMA wal_autocheckpoint = 4000");
  auto isNotSound = [](void*, int, char** verdict, char**) { return std::strcmp(verdict[0], "ok"); };
  const int result = sqlite3_exec(connection, "PRAGMA quick_check(1)", isNotSound, nullptr, nullptr);
  Check(result == SQLITE_ABORT ? SQLITE_CORRUPT : result);
}

void Database::Migrate(const Schema& schema) {
  const auto version = size_t(Value("SELECT version FROM versions WHERE area = ?", schema.area).AsLong());
  if (version > schema.steps.size()) {
    throw std::runtime_error("A newer version of the servers has written " + path +
                             ": use that one, or another data folder");
  }
  for (size_t step = version; step < schema.steps.size(); ++step) Execute(schema.steps[step].text);
  if (version < schema.steps.size())
    Run("REPLACE INTO versions VALUES (?, ?)", schema.area, schema.steps.size());
  if (schema.seed) schema.seed(*this);
}

void Database::SetDatesRight(int64_t now) {
  int64_t latest = now;
  const auto note = [](void* latest, int, char** row, char**) {
    int64_t& moment = *static_cast<int64_t*>(latest);
    if (row[0]) moment = std::max<int64_t>(moment, std::atoll(row[0]));
    return 0;
  };
  const auto forEach = [this](const auto& work) {
    for (const Schema& schema : schemas) std::ranges::for_each(schema.dates, work);
  };
  forEach([&](const Dates& dates) {
    const std::string sql = engine::Format("SELECT max({0}) FROM {1}", dates.moment.text, dates.table.text);
    Check(sqlite3_exec(connection, sql.c_str(), note, &latest, nullptr));
  });
  if (latest == now) return;

  forEach([&](const Dates& dates) {
    const std::string moment = dates.moment.text, period = dates.period.text;
    const std::string back = period.empty()
                                 ? std::to_string(latest - now)
                                 : engine::Format("(({0} - {1} - 1) / {2} + 1) * {2}", moment, now, period);
    std::string moves = engine::Format("{0} = {0} - {1}", moment, back);
    for (const Sql& other : dates.others) moves += engine::Format(", {0} = {0} - {1}", other.text, back);
    Execute(
        engine::Format("UPDATE {0} SET {1} WHERE {2} > {3}", dates.table.text, moves, moment, now).c_str());
  });
}

void Database::SetAside() {
  // Closing would otherwise write the journal into it.
  if (connection) sqlite3_db_config(connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
  Close();
  const std::string aside = engine::SetFileAside(path);
  for (const char* journal : {"-wal", "-shm"})
    std::rename((path + journal).c_str(), (aside + journal).c_str());
  report("The database of the local servers is damaged. It has been kept as " + aside +
         ", and they start anew");
}

void Database::Close() {
  for (const auto& [text, statement] : std::exchange(prepared, {})) sqlite3_finalize(statement);
  sqlite3_close(std::exchange(connection, nullptr));
  lastCommand = kNotReady;
}

}  // namespace services
