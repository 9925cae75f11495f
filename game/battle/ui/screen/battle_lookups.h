#pragma once
#include "engine/ui/image.h"
#include "game/api/names.h"
#include "game/core/asset_config.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

// What the screens of a battle look up.

const UnitPropertyView* FindPropertyView(const UnitPropertyKey& key);  // logs when there is none
void ShowPropertyIcon(engine::ui::Image& image, const UnitPropertyKey& key);

World& BattleWorld();
double AmountInBattle(CurrencyType currency);  // with what the battle has earned and its end will pay
std::vector<Entity> LivingCastles();           // the player's main ones

}  // namespace Tovaru::Game
