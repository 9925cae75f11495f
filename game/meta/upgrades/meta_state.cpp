/*
 * Ties together the player's upgrades, categories, labs and skins, and offers parts of them to the
 * rest of the game as services. Loading goes from the saved copies into the live objects, and
 * saving goes back the same way.
 */
#include "game/meta/upgrades/meta_state.h"

#include "game/battle/combat/units/looks.h"
#include "game/core/asset_config.h"
#include "game/meta/skins/skin_collection.h"

namespace Tovaru::Game {

namespace {

// Asks the player each time, so a changed rig shows without a new look.
struct PlayerTowerLook final : Components::ITowerLook {
  explicit PlayerTowerLook(const MetaPlayerState& player) : player(player) {}
  std::string TowerRigId() const override { return player.TowerRigId(); }
  const MetaPlayerState& player;
};

}  // namespace

MetaState::Configs MetaState::Configs::Loaded() {
  return {AssetConfig<UnitPropertiesConfig>(), The<UpgradePropertiesConfig>(), The<UpgradeCategoriesConfig>(),
          The<MainConfig>(), AssetConfig<SkinCollection>()};
}

// Members are built in the order of their declaration, not of this list. As propsInfo is
// dereferenced for labs and randomHardUpgrade, it must be declared before both.
MetaState::MetaState(const Configs& configs)
    : config(configs.properties),
      categoriesInfo(config, configs.categories),
      propsInfo(std::make_shared<MetaPropertiesInfo>(configs.levels, config, categoriesInfo)),
      labs{.freeUpgrades{*propsInfo, config}},
      playerState(configs.skins),
      openActions(config, playerState),
      randomHardUpgrade(configs.main, configs.levels, *propsInfo),
      towerLook(std::make_shared<PlayerTowerLook>(playerState)) {}

void MetaState::Init() {
  BaseState::Init();
  // Drops earlier offers, so that a repeated Init does not pile them up.
  services.Clear();
  services += DI::Offer<IPropertyLabels>(this);
  services += DI::Offer<MetaPlayerState>(&playerState);
  services += DI::Offer<Components::ITowerLook>(towerLook.get());
  services += DI::Offer<BattleSpeedInfo>(&battleSpeed);
}

void MetaState::AfterRead() {
  categoriesInfo.Load(savedCategories);
  propsInfo->Load(savedProperties);
  labs.freeUpgrades.Init();
  randomHardUpgrade.VerifyUpgradeByCrystalsKey();
}

void MetaState::BeforeWrite() {
  propsInfo->Save(savedProperties);
  categoriesInfo.Save(savedCategories);
  // Raised after the copies are filled: what a listener changes in propsInfo or categoriesInfo
  // waits for the next write.
  beforeSave.Raise();
}

MetaProperties MetaState::GetStorylineProperties() const {
  MetaProperties open;
  for (const auto& [key, property] : propsInfo->Properties()) {
    // Only opened properties are given out, as clones instead of the live ones.
    if (propsInfo->IsOpened(key)) open.emplace_back(key, property->Clone());
  }
  return open;
}

IPropertyLabels::Label MetaState::LabelOf(const UnitPropertyKey& key) const {
  const UnitPropertyView* view = config.GetProperty(key);
  // An unknown key gives an empty label.
  return view ? Label{view->icon, view->NameKey()} : Label();
}

}  // namespace Tovaru::Game
