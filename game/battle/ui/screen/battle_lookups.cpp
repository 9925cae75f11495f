/*
 * Answers what several parts of the battle screen ask: how a property looks, how much of a
 * currency there is, which world is played in and which castles still stand. Nothing is kept
 * between calls, so each answer holds for the moment of the call and should be asked for again
 * later.
 */
#include "game/battle/ui/screen/battle_lookups.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

const UnitPropertyView* FindPropertyView(const UnitPropertyKey& key) {
  return AssetConfig<UnitPropertiesConfig>().GetProperty(key);
}

void ShowPropertyIcon(engine::ui::Image& image, const UnitPropertyKey& key) {
  // A property without a view leaves the image as it was. Forget means that nobody waits for the
  // picture.
  if (const UnitPropertyView* view = FindPropertyView(key)) ShowPicture(image, view->icon).Forget();
}

double AmountInBattle(CurrencyType currency) {
  const BaseCurrencyManager& own = The<BattleCurrencyManager>();
  // A currency of the battle's own is complete here. The others add what is still unpaid: 120
  // owned and 30 unpaid give 150.
  if (own.HasCurrency(currency)) return own.GetCurrency(currency);
  const double owned = currency == CurrencyType::VersusStars
                           ? The<ClansVersusManager>().Stars()
                           : The<MetaCurrencyManager>().GetCurrency(currency);
  return owned + The<BattleState>().Unpaid().Get(currency);
}

World& BattleWorld() { return The<Systems::IGameController>().GetWorld(); }

std::vector<Entity> LivingCastles() {
  using namespace Components;
  std::vector<Entity> living;
  for (Entity castle : Filter<MainCastleTag, PlayerTag, Health, Power, Skills>(BattleWorld())) {
    // A dead castle can still match the filter, so the tag has to be checked as well.
    if (!castle.Has<DeadTag>()) living.push_back(castle);
  }
  return living;
}

}  // namespace Tovaru::Game
