#pragma once
#include "game/meta/open_actions/open_action_state.h"
#include "game/meta/skins/meta_player_state.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/upgrades/random_upgrades.h"

namespace Tovaru::Game {

namespace Components {
class ITowerLook;
}

// What a laboratory or a global bonus has saved. Only its owner knows what is in it.
template <class Id>
struct SavedNode {
  static Id Nobody() {
    if constexpr (std::is_integral_v<Id>) return -1;
    return {};
  }
  Id id = Nobody();
  engine::Json data;

  static void Fields(auto& self, auto& field) {
    field("key", self.id);
    field("array", self.data);
  }
};

// How far the player has raised the castle, and how it looks.
class MetaState final : public StateOf<MetaState>, public IPropertyLabels {
 public:
  struct Configs {
    const UnitPropertiesConfig& properties;
    const UpgradePropertiesConfig& levels;
    const UpgradeCategoriesConfig& categories;
    const MainConfig& main;
    const SkinCollection& skins;
    static Configs Loaded();  // those of the running game
  };
  explicit MetaState(const Configs& configs = Configs::Loaded());
  std::string Key() const override { return "meta_st"; }
  void Init() override;  // from then on its parts are found in "core"
  void SaveInfo() { Save(); }

  const UnitPropertiesConfig& PropertiesConfig() const { return config; }
  const std::shared_ptr<MetaPropertiesInfo>& PropertiesInfo() const { return propsInfo; }
  const PropertiesCategoriesInfo& CategoriesInfo() const { return categoriesInfo; }
  OpenActionState& OpenActions() { return openActions; }
  MetaPlayerState& PlayerState() { return playerState; }
  BattleSpeedInfo& BattleSpeed() { return battleSpeed; }
  RandomByHardUpgradePropertiesInfo& RandomHardUpgradeInfo() { return randomHardUpgrade; }
  RandomFreePropertiesUpgradeInfo& FreeUpgradesInfo() { return labs.freeUpgrades; }

  MetaProperties GetStorylineProperties() const;  // copies of those that are open
  Label LabelOf(const UnitPropertyKey& key) const override;

  // Laboratories and bonuses are made later, with the world. Their managers read their nodes then, and renew
  // them before each save. What nobody renews stays as it was:
  //
  //   bag += meta.OnBeforeSave().Subscribe([this] { meta.SavedLabs()[key].data = lab.CreateSaveData(); });
  ById<SavedNode<std::string>>& SavedLabs() { return labs.labs; }
  ById<SavedNode<int32_t>>& SavedMainLabs() { return labs.mainLabs; }
  ById<SavedNode<std::string>>& SavedBonuses() { return bonuses; }
  const engine::Event<>& OnBeforeSave() const { return beforeSave; }

  static void Fields(auto& self, auto& field) {
    field("props", self.savedProperties);
    field("cats", self.savedCategories);
    field("labs", self.labs);
    field("gBonus", self.bonuses);
    field(self.openActions);
    field(self.playerState);
    field("btl_spd", self.battleSpeed);
    field(self.randomHardUpgrade);
  }

 protected:
  void AfterRead() override;
  void BeforeWrite() override;

 private:
  struct LabsSection {
    ById<SavedNode<std::string>> labs;
    ById<SavedNode<int32_t>> mainLabs;
    RandomFreePropertiesUpgradeInfo freeUpgrades;

    static void Fields(auto& self, auto& field) {
      field("labs", self.labs);
      field("main_lab", self.mainLabs);
      field("rnd_fr_upgr", self.freeUpgrades);
    }
  };

  const UnitPropertiesConfig& config;
  SavedUpgrades savedProperties, savedCategories;
  PropertiesCategoriesInfo categoriesInfo;
  std::shared_ptr<MetaPropertiesInfo> propsInfo;
  LabsSection labs;
  ById<SavedNode<std::string>> bonuses;
  MetaPlayerState playerState;
  OpenActionState openActions;
  BattleSpeedInfo battleSpeed;
  RandomByHardUpgradePropertiesInfo randomHardUpgrade;
  engine::EventSource<> beforeSave;
  std::shared_ptr<Components::ITowerLook> towerLook;
  engine::Bag services;
};

}  // namespace Tovaru::Game
