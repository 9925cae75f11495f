#pragma once
#include "foundation/base/di.h"
#include "foundation/base/object_pool.h"
#include "game/battle/view/base_controller.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/meta/story/battle_result_info.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

class IconReceiver;

// What a battle shows of a reward at the moment it is gained.
enum class BattleRewardKind : int32_t {
  Soft = 0,
  Battle = 1,
  Hard = 2,
  Scroll = 3,
  PropLuck = 4,
  Keys = 5,
  BattlePassExp = 6,
  Stars = 7
};
engine::NameTable<BattleRewardKind> EnumNames(BattleRewardKind);

struct BattleGain {
  BattleRewardKind kind = BattleRewardKind::Soft;
  double amount = 0;
};
using BattleGains = std::vector<BattleGain>;

CurrencyType CurrencyOf(BattleRewardKind kind);  // gold for those that are no currency
BattleRewardKind BattleKindOf(CurrencyType currency);
BattleGains GainsOf(const Earnings& currencies);
BattleGains GainsOf(const std::vector<RewardPtr>& rewards);  // what has no kind of its own counts as 0 gold

// Lets the icon of a currency fly to its counter, or to this one. The other kinds have none that flies.
void SpawnDropRewards(BattleRewardKind kind, Vec2 from, IconReceiver* counter = nullptr);

// What the marker of a wave promises.
enum class WaveRewardKind : int32_t {
  CurrencySoft2 = 0,
  CurrencyKeys = 1,
  CurrencyPack = 2,
  BattlePassExp = 3,
  CurrencyStars = 4,
  CurrencyHard = 5,
  Chest = 6,
  CurrencySoft = 7,
  None = 8
};
engine::NameTable<WaveRewardKind> EnumNames(WaveRewardKind);

// Cells of rewards, in one pool for each template.
class RewardCells {
 public:
  explicit RewardCells(engine::Object& container);

  // What its cells are copies of. None, and one line in the log, when that is no IRewardItem or cannot be
  // loaded.
  engine::Object* GetTemplate(const std::string& address);
  IRewardItem* Rent(const std::string& address, engine::Object& parent);  // shown; or none
  bool Release(IRewardItem& cell);                                        // false for one that is not rented

 private:
  struct Kind {
    engine::Ref<engine::Object> pattern;
    std::optional<ObjectPool<engine::Object>> pool;
  };
  engine::Ref<engine::Object> shelf;
  std::map<std::string, Kind> kinds;
  std::vector<std::pair<engine::Ref<engine::Object>, Kind*>> rented;
};

struct RewardConfig {
  BattleRewardKind rewardType = BattleRewardKind::Soft;
  std::string go;      // its line in a stack that rises from the field
  std::string specGo;  // its cell in the panel at the side
  bool isSpecialView = false;

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("go", self.go, {.required = true});
    field("specGo", self.specGo);
    field("isSpecialView", self.isSpecialView);
  }
};

struct EndBattleRewardConfig {
  EndBattleRewardType rewardType = EndBattleRewardType::Currency;
  std::string go;
  LocalizeKey description;

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("go", self.go, {.required = true});
    field("description", self.description);
  }
};

struct WaveRewardConfig {
  WaveRewardKind rewardType = WaveRewardKind::None;
  std::string go;

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("go", self.go, {.required = true});
  }
};

// How the screens of a battle show each kind of reward. It is a part of the game's scene, so its cells
// outlive those screens. Found in "core".
class BattleRewardViews final : public BaseController, public IBattleScreensPreload {
 public:
  void Init() override;
  engine::Task<> Preload() override;

  const std::vector<RewardConfig>& BattleRewards() const { return battleRewardConfig; }
  const EndBattleRewardConfig* Find(EndBattleRewardType type) const;
  engine::Object* GetTemplate(const RewardConfig& kind) { return cells->GetTemplate(kind.go); }

  // Each is none for a kind that has no such cell.
  IRewardItem* GetSpecInstance(const RewardConfig& kind, engine::Object& parent);
  IRewardItem* GetInstance(EndBattleRewardType type, engine::Object& parent);
  IRewardItem* GetInstance(WaveRewardKind kind, engine::Object& parent);
  bool Release(IRewardItem& cell) { return cells->Release(cell); }

  static void Fields(auto& self, auto& field) {
    field("battleRewardConfig", self.battleRewardConfig, {.required = true});
    field("endBattleScreenConfig", self.endBattleScreenConfig, {.required = true});
    field("waveContainerConfig", self.waveContainerConfig, {.required = true});
  }

 private:
  std::vector<RewardConfig> battleRewardConfig;
  std::vector<EndBattleRewardConfig> endBattleScreenConfig;
  std::vector<WaveRewardConfig> waveContainerConfig;
  std::optional<RewardCells> cells;
};

}  // namespace Tovaru::Game
