#pragma once
#include "game/core/configs/content_rules.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/view_config/battle_pass_view_config.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

// The tuning files beside the assets of properties, skins and screens.
struct MetaContent : GameContent {
  UnitPropertiesConfig definitions;
  SkinCollection skins;
  UiConfig ui;
  BattlePassViewConfig passLooks;
  engine::Json offers, passes;  // the framework's files
  std::set<std::string> pictures, templates;
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindMetaFaults(const MetaContent& content);
std::vector<std::string> FindOfferFaults(const MetaContent& content);  // a part of those

}  // namespace Tovaru::Game
