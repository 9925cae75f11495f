/*
 * Each config file that comes with the game is read into its record, and each fault found on the
 * way fails the test. ReadIncluded does the work for one file: it builds the path, reads strictly
 * and reports. The test itself only pairs record types with file names and drops the records that
 * come back.
 */
#include <gmock/gmock.h>

#include "engine/data/content.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/core/configs/camera_config.h"
#include "game/core/configs/cards_config.h"
#include "game/core/configs/chests_config.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/core/configs/clans_warehouse_config.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/hell_mode_config.h"
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/hub_config.h"
#include "game/core/configs/main_config.h"
#include "game/core/configs/prop_categories_config.h"
#include "game/core/configs/quests_config.h"
#include "game/core/configs/shop_config.h"
#include "game/core/configs/slots_config.h"
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {
namespace {

using testing::IsEmpty;

// The copy that comes with the game. What is wrong in it fails the test, with file and line.
template <class T>
T ReadIncluded(const std::string& name) {
  // Each call has a context of its own. It is declared first and so destroyed last, after the
  // reading and the record that are made while it exists.
  engine::Context context;
  auto& content = engine::The<engine::Content>();
  // With true, the reading also reports what a served file may contain, such as a "reward_type"
  // that no record has.
  engine::Reading reading(true);
  T record;
  engine::ReadInto(content.ReadJson("config/remote/" + name + ".json"), record, reading);
  // ADD_FAILURE does not stop the test, so one run lists the faults of all files. It also works in
  // a function that returns a value, which ASSERT macros do not.
  for (const engine::Fault& fault : reading.faults) ADD_FAILURE() << content.Where(fault);
  return record;
}

TEST(RemoteConfigsTest, TheIncludedCopiesHaveNoFaults) {
  // The type cannot be deduced from the name, so each line must pair the two correctly. A new
  // config is checked here only once it has its own line.
  ReadIncluded<MapsDataConfig>("wave_config");
  ReadIncluded<HubConfig>("hub_config");
  ReadIncluded<MainConfig>("main_config");
  ReadIncluded<HeroesConfig>("heroes_config");
  ReadIncluded<UpgradeHeroesConfig>("upgrade_heroes_config");
  ReadIncluded<SlotsConfig>("slots_config");
  ReadIncluded<ChestsConfig>("chests_config");
  ReadIncluded<CardsConfig>("cards_config");
  ReadIncluded<QuestsConfig>("quests_config");
  ReadIncluded<ShopConfig>("shop_config");
  ReadIncluded<UpgradePropertiesConfig>("upgrade_properties_config");
  ReadIncluded<UpgradeCategoriesConfig>("prop_categories_config");
  ReadIncluded<BattleRewardConfig>("battle_reward_config");
  ReadIncluded<HellModeConfig>("hell_mode_config");
  ReadIncluded<HardModeConfig>("hard_mode_config");
  ReadIncluded<CameraConfig>("camera_config");
  ReadIncluded<ClansVersusConfig>("clans_versus_config");
  ReadIncluded<ClansWarehouseConfig>("clans_warehouse_config");
}

}  // namespace
}  // namespace Tovaru::Game
