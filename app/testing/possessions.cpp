/*
 * Boils down what the player owns to one flat object of numbers, asked from the managers of the
 * running game. Currencies stand under their own names, while heroes, passes and upgrades are
 * added up into single figures. It needs a game whose managers are all there.
 */
#include "app/testing/possessions.h"

#include "app/testing/other_passes.h"
#include "framework/core/tqgc.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/skins/skin_item.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_state.h"

namespace app {

using namespace Tovaru::Game;

engine::Json Possessions() {
  engine::Json all = engine::Json::Object();
  for (const auto& [name, type] : EnumNames(CurrencyType()))
    all.Set(name, engine::The<MetaCurrencyManager>().GetCurrency(type));
  double heroes = 0, stages = 0, passes = 0, levels = 0;
  // A level weighs as much as 10000 cards, so one gained outweighs the cards spent on it: level 3
  // with 25 cards gives 30025.
  for (const HeroSaveData& hero : engine::The<HeroesManager>().State().HeroesOpen())
    heroes += 10000 * hero.level + hero.countCards;
  for (const int32_t id : {1, 2}) {
    stages += PassWithId(id).Level();
    passes += PassWithId(id).Purchased();
  }
  const auto& castle = engine::The<MetaState>();
  for (const auto& [key, property] : castle.PropertiesInfo()->Properties()) levels += property->Level();
  for (const auto& [key, category] : castle.CategoriesInfo().Categories()) levels += category->Level();
  // Each value below -1 counts as -1, so that the sum stays the same when the first check raises
  // it to that.
  for (const auto& lab : engine::The<LabsUpgradeManager>().Labs())
    levels += std::max(-1, lab.info->LevelGlobalUpgrade());  // below that it has not been checked yet
  const auto& skins = engine::The<UnitSkinManager>().Invoker().Skins();
  const auto& roulette = engine::The<Tovaru::GameCore::Features::Roulette::RouletteFeature>();
  return all.Set("heroes", heroes)
      .Set("levels", levels)
      .Set("stages of passes", stages)
      .Set("passes", passes)
      .Set("skins", std::ranges::count_if(skins, [](const auto& skin) { return skin->IsPay(); }))
      .Set("spins", roulette.RewardWasTaken() ? 0 : 1)
      .Set("seconds of double speed", engine::The<MetaState>().BattleSpeed().Timer());
}

}  // namespace app
