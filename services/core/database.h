#pragma once
#include "engine/core/clock.h"
#include "engine/data/json.h"

struct sqlite3;
struct sqlite3_stmt;

namespace services {

using engine::Json;

// Only what stands in the source can be a statement. Whatever came with a request is a parameter.
struct Sql {
  consteval Sql(const char* text) : text(text) {}
  const char* text;
};

struct Blob {
  std::string_view bytes;
};

// Whether a tree may be stored. Games read no more than 512 levels, and an answer has a few of its own.
bool IsShallow(const Json& tree, int32_t levels = 32);

// The one SQLite database of all areas. It is opened by the first command that needs it, and all that a
// command does to it is one transaction.
//
//   db.Run("UPDATE clans SET title = ? WHERE id = ?", title, id);
//   const Json clan = db.Row("SELECT id, title, is_public FROM clans WHERE id = ?", id);
//   return db.Rows("SELECT id, nick FROM players WHERE id IN (SELECT value FROM json_each(?))", ids);
//
// A parameter is a Blob or whatever a Json can be made of; lists and objects go in as their text. A row is an
// object with the columns' names, so it is an answer as it stands, or a record by engine::Read. Columns that
// are declared BOOLEAN come back as flags, those declared JSON TEXT as trees. Every failure is thrown.
class Database {
 public:
  // A column of Unix seconds, with moments that had come when they were written. Once they lie in the future,
  // the clock ran ahead and has been set back: then the next command finds them as far back as the clock.
  struct Dates {
    Sql table, moment;
    std::vector<Sql> others = {};  // dates of the same row, also later ones, that keep their distance to it
    Sql period = "";               // its seconds, for the beginning of a day or a week: that becomes this one
  };
  // An area's tables. Its version is the number of its steps, so a change is a new step at the end.
  struct Schema {
    std::string area;
    std::vector<Sql> steps;
    std::vector<Dates> dates = {};
    std::function<void(Database&)> seed = {};  // adds what is missing, whenever the database is opened
  };
  using Reporter = std::function<void(std::string)>;

  // Without a path it lives in memory.
  Database(std::string path, const engine::WallClock& clock, Reporter report);
  ~Database();
  void Declare(Schema schema);

  // How many rows were changed.
  int64_t Run(Sql sql, const auto&... values) {
    Rows(sql, values...);
    return Changes();
  }
  Json Rows(Sql sql, const auto&... values) { return Query(sql, {Parameter(values)...}); }
  Json Row(Sql sql, const auto&... values) { return FirstOf(Rows(sql, values...)); }   // null without one
  Json Value(Sql sql, const auto&... values) { return FirstOf(Row(sql, values...)); }  // its first column

  // The end of a command.
  void Commit();
  void TakeBack();

 private:
  struct Parameter {
    Parameter(const auto& value) : value(value) {}
    Parameter(Blob blob) : bytes(blob.bytes) {}
    int BindTo(sqlite3_stmt* statement, int index) const;
    Json value;
    std::optional<std::string_view> bytes;
  };
  static Json FirstOf(Json values);

  Json Query(Sql sql, std::initializer_list<Parameter> parameters);
  int64_t Changes() const;
  void Begin();
  void Open();
  void Migrate(const Schema& schema);
  void SetDatesRight(int64_t now);
  void Execute(const char* statements);
  void Check(int result);
  void SetAside();
  void Close();

  static constexpr int64_t kNotReady = INT64_MAX;

  std::string path;
  const engine::WallClock& clock;
  Reporter report;
  std::vector<Schema> schemas;
  sqlite3* connection = nullptr;
  std::unordered_map<const char*, sqlite3_stmt*> prepared;
  int64_t lastCommand = kNotReady;  // Unix seconds
  bool isDamaged = false;
};

}  // namespace services
