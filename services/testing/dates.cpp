/*
 * Sets the clock back, then searches the INTEGER columns of the database's tables for values that
 * did not move with it.
 */
#include "services/testing/dates.h"

#include <set>

#include "engine/core/format.h"

namespace services {

namespace {

constexpr int64_t kYear = 365 * 86400;

// A statement that is put together here stays where it is, as the database knows it by its address.
Sql Kept(std::string statement) {
  // A set never moves its elements, so the pointer outlives later inserts, and a repeated text
  // gets its first address back.
  static std::set<std::string> kept;
  Sql sql = "";
  sql.text = kept.insert(std::move(statement)).first->c_str();
  return sql;
}

}  // namespace

std::vector<std::string> DatesLeftAhead(Server& server) {
  auto& clock = engine::The<engine::WallClock>();
  const int64_t now = clock.UnixSeconds() - 10 * kYear;
  clock.Set(now * 1000);
  std::vector<std::string> ahead;
  server.Transact([&](Database& db) {
    const Json columns = db.Rows(R"(
        SELECT tables.name AS "table", columns.name AS "column"
        FROM sqlite_master tables JOIN pragma_table_info(tables.name) columns
        WHERE tables.type = 'table' AND columns.type = 'INTEGER')");
    for (const Json& each : columns.AsList()) {
      const std::string &table = each["table"].Text(), &column = each["column"].Text();
      const Sql find = Kept(engine::Format("SELECT 1 FROM {0} WHERE {1} BETWEEN ? AND ?", table, column));
      // A date left at the old present is now + 10 years and falls inside; one beyond 20 years is
      // passed over.
      if (!db.Row(find, now + 2 * kYear, now + 20 * kYear).IsNull()) ahead.push_back(table + "." + column);
    }
  });
  return ahead;
}

}  // namespace services
