#pragma once
#include "game/core/configs/slots_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// The slots from which heroes go into battle: who is in them, their levels, and the levels that they have
// in the battle that is on. Change them through the SlotManager. For an index without a slot the answers are
// false, -1 or none.
class SlotsState final : public StateOf<SlotsState> {
 public:
  explicit SlotsState(const SlotsConfig& config) : config(config) {}
  std::string Key() const override { return "slot_state"; }

  int32_t CountSlots() const { return std::max(0, config.countSlots); }
  int32_t IndexLastOpenSlot() const { return std::min(int32_t(heroes.size()), CountSlots()) - 1; }
  bool IsSlot(int32_t index) const { return index >= 0 && index < CountSlots(); }
  bool IsOpen(int32_t index) const { return index >= 0 && index <= IndexLastOpenSlot(); }
  int32_t GetPriceBuySlot(int32_t index) const;  // crystals
  bool BuySlot(int32_t index);                   // only the first closed one

  std::vector<std::string> HeroesSelect() const;  // one for each open slot; "" for an empty one
  int32_t GetSlotIndexByIdHero(const std::string& id) const { return id.empty() ? -1 : IndexOf(id); }
  bool SelectHero(const std::string& id, int32_t index);  // false for one who is in a slot already
  bool RemoveHeroFromSlot(int32_t index);
  void ForgetHero(const std::string& id);  // also in slots that today's configuration lacks

  int32_t MaxLvlUpgrade() const { return int32_t(config.levels.size()); }
  const SlotData* GetSlotDataUpgrade(int32_t level) const { return config.GetLevel(level); }
  int32_t GetLvlSlot(int32_t index) const;
  bool UpgradeSlot(int32_t index);

  // There are no battle levels before the first reset.
  void ResetBattleUpgrade();
  int32_t GetBattleLvlUpgradeSlot(int32_t index) const;
  int32_t GetBattleLvlPriceSlot(int32_t index) const;  // how often it was raised in this battle
  bool IsAvailableUpgradeBattleSlot(int32_t index) const;
  bool UpgradeBattleSlot(int32_t index);

  static void Fields(auto& self, auto& field) {
    field("heroes_select", self.heroes);
    field("lvl_upg_slots", self.levels);
  }

 protected:
  void AfterRead() override;

 private:
  struct SlotHero {
    std::string id;

    static void Fields(auto& self, auto& field) { field("id_hero", self.id); }
  };
  struct BattleUpgradeSlot {
    int32_t upgradeLvl = 0, priceLvl = 0;
  };
  int32_t IndexOf(const std::string& id) const;
  bool HasBattleLevel(int32_t index) const { return index >= 0 && size_t(index) < battleLevels.size(); }

  const SlotsConfig& config;
  std::vector<SlotHero> heroes;  // one for each slot that was ever bought
  ByPlace<SavedLevel> levels;
  std::vector<BattleUpgradeSlot> battleLevels;
};

}  // namespace Tovaru::Game
