/*
 * Shows the enemies of the current battle, each in the slot meant for its class. Texts are set at
 * once, while the figures are gathered and awaited together at the end. The ways to close are
 * bound before that, so the player can leave while figures are loading.
 */
#include "game/battle/ui/alerts/wiki_canvas.h"

#include "engine/core/log.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/core/asset_config.h"

namespace Tovaru::Game {

engine::Task<> BattleWikiCanvas::Init() {
  co_await UICanvas::Init();
  disp += close->OnClick().Subscribe([this] { GoBack(); });
  disp += OnBack().Subscribe([this] { GoBack(); });
  const auto& units = AssetConfig<Blueprints::BlueprintsConfig>();
  std::vector<engine::Task<>> figures;
  for (const ArmyInfo::Unit& enemy : The<BattleState>().EnemyArmy().Units()) {
    // Slots go by class, not by unit; an enemy whose class has no slot is passed over.
    const WikiRigParam* slot = FindBy(rigsParams, &WikiRigParam::enemyType, enemy->Class());
    if (!slot) continue;
    const auto about = units.GetUnitDescriptionById(enemy->Id());
    slot->title->SetKey(about.title.Text());
    slot->note->SetKey(about.description.Text());
    // In the look that it has on this field, or the player would not know it again.
    const std::string look =
        enemy->rigId.empty() ? Blueprints::DefaultRigIdOf(enemy->blueprint.Data()) : enemy->rigId;
    // Gathered rather than awaited here, so the texts of the next enemies need not wait for this
    // figure.
    figures.push_back(slot->rigContainer->Init(look, token.Token(), false));
  }
  // A figure that fails must not fail the whole page, whose titles and notes are already set.
  try {
    co_await engine::All(figures);
  } catch (...) {
    engine::LogCaught("An enemy's figure cannot be shown");  // the others are there
  }
}

}  // namespace Tovaru::Game
