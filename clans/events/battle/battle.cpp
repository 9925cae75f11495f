/*
 * Takes a battle's dates and clan list from an answer, keeps a clan's known entry where that is
 * newer, and ranks the result.
 */
#include "clans/events/battle/battle.h"

#include "clans/core/model/wire.h"

namespace Tovaru::Clans {

namespace {

// Of equal scores the one that was reached first counts more.
bool StandsHigher(const BattleClanData& a, const BattleClanData& b) {
  // Scores are compared crosswise to put the highest first; the id settles full ties.
  return std::tie(b.Score, a.UpdateTime, a.id) < std::tie(a.Score, b.UpdateTime, b.id);
}

}  // namespace

Battle::Battle(const engine::Json& data) : id(data["id"].AsLong()) { Update(data); }

bool Battle::Update(const engine::Json& data) {
  if (!data.IsObject() || data["id"].AsLong() != id) return false;
  StartDate = data["start_date"].AsLong();
  EndDate = data["end_date"].AsLong();
  auto next = Wire::Read<std::vector<BattleClanData>>(data["clans"]);
  for (BattleClanData& entry : next) {
    // NaN would break the strict ordering that sort relies on.
    if (std::isnan(entry.Score)) entry.Score = 0;
    const auto known = std::ranges::find(clans, entry.id, &BattleClanData::id);
    // A clan absent from the answer drops out of the list.
    if (known != clans.end() && known->UpdateTime > entry.UpdateTime) entry = *known;
  }
  std::ranges::sort(next, StandsHigher);
  clans = std::move(next);
  return true;
}

}  // namespace Tovaru::Clans
