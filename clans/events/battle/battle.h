#pragma once
#include "engine/data/json.h"

namespace Tovaru::Clans {

struct BattleClanData {
  std::string id;
  double Score = 0;
  int64_t UpdateTime = 0;  // of its last change of score

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("score", self.Score);
    field("time_upd", self.UpdateTime);
  }
};

// A period in which clans collect score. Screens keep it while it is read again.
class Battle {
 public:
  explicit Battle(const engine::Json& data);
  bool Update(const engine::Json& data);  // false, and nothing changes, when that is not this battle

  int64_t Id() const { return id; }
  bool IsOnProcess(int64_t now) const { return StartDate <= now && now <= EndDate; }
  const std::vector<BattleClanData>& ClansData() const { return clans; }  // the first place first

  int64_t StartDate = 0, EndDate = 0;
  bool FinalBattleDataWasLoaded = false;

 private:
  int64_t id = 0;
  std::vector<BattleClanData> clans;
};

}  // namespace Tovaru::Clans
