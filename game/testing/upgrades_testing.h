#pragma once
#include "game/battle/ecs/game_systems.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {

// Properties, cards and skins beside the economy, in a world that never runs. A test defines its own
// UnitPropertiesConfig and SkinCollection first; otherwise they are empty.
class UpgradesTest : public EconomyTest {
 protected:
  UpgradesTest();

  template <class T>
  T& Asset(std::string_view json) {  // read strictly, as content is
    auto asset = std::make_shared<T>();
    engine::Reading reading(true);
    engine::ReadInto(engine::Json::ParseContent(json), *asset, reading);
    for (const engine::Fault& fault : reading.faults) ADD_FAILURE() << fault.line << ": " << fault.message;
    assets.push_back(asset);
    DI::Add<T>(asset.get());
    return *asset;
  }

  MetaState& Meta();
  MetaUpgradeManager& Upgrades();
  CardsManager& Cards();
  UnitSkinManager& Skins();

  // Takes those of the world's entities away that carry a T, and gives what they carried, in their order.
  template <class T>
  std::vector<T> TakePosted() {
    std::vector<T> posted;
    for (Entity each : Filter<T>(systems->GetWorld())) {
      posted.push_back(each.Get<T>());
      each.Remove<T>();
    }
    return posted;
  }

  std::optional<Systems::GameSystems> systems;

 private:
  template <class T>
  T& AssetOrEmpty() {
    return FindThe<T>() ? The<T>() : Asset<T>("{}");
  }
  std::vector<std::shared_ptr<void>> assets;
};

}  // namespace Tovaru::Game
