#pragma once
#include "foundation/base/keys.h"

// The screens that code opens by name. Each has its record in content/config/routes/, in the file of its
// area.
namespace Tovaru::Managers::Router {

namespace RoutKeys {
inline const RoutKey back;  // equals no key

namespace Hub {
inline const RoutKey hubBattlePage = "hub_battle_page", debug = "hub_debug", gBonus = "global_bonus",
                     hubCastlePage = "hub_castle_page", hubShopPage = "hub_shop_page",
                     hubHeroesPage = "hub_heroes_page", mining = "mining", keysAlert = "keys_alert",
                     offer = "offer", chestRewards = "chest_rewards", keysBoxAlert = "keys_box_alert",
                     keysBoxInfo = "keys_box_info", quests = "quests", playerStatus = "player_status",
                     hardModeInfo = "hard_mode_info", roulette = "roulette";
}
namespace Battle {
inline const RoutKey main = "battle", endBattle = "end_battle", pause = "pause", speedAlert = "speed_alert",
                     debug = "battle_debug";
}
namespace Alerts {
inline const RoutKey unitPropertyAlert = "unit_property_alert", extraMoneyAlert = "extra_money_alert",
                     heroStatAlert = "hero_stat_alert", propertyCategoryAlert = "property_category_alert",
                     chestInfoAlert = "chest_info_alert", skinAlert = "skin_alert",
                     dogMopsUpgradeInfoAlert = "dog_upgrade_info_alert",
                     heroHowToWorkAlert = "hero_how_to_work_alert", goldBonusAlert = "gold_bonus_alert",
                     battleWiki = "battle_wiki";
}
}  // namespace RoutKeys

namespace SceneKeys {
inline const SceneKey game = "game";
}

namespace LoadingScreenKeys {
inline const LoadingScreenKey start = "start", loading = "loading", shop = "shop", battle = "battle";
}

// What screens are opened with: the name of an argument, and beside it the type of its value.
namespace RoutArgKeys {
namespace Hub {
namespace HubShopPage {
inline const RoutArgKey toScrollObject = "shop_to_scroll";  // ToScroll
}
namespace Mining {
inline const RoutArgKey viewModel = "mining_view_model";  // IMineContainerViewModel
}
namespace Offer {
inline const RoutArgKey offerId = "offer_id";  // std::string
}
namespace ChestRewards {
inline const RoutArgKey chestId = "chest_id",  // std::string
    rewards = "chest_rewards_list",            // a list of RewardChestData
    rewardsPack = "chest_rewards_pack";        // a list of such lists
}
}  // namespace Hub
namespace Battle::EndBattle {
inline const RoutArgKey data = "battle_won";  // bool
}
namespace Alerts {
namespace UnitPropertyAlert {
inline const RoutArgKey unitPropertyKey = "unit_property";  // UnitPropertyAlertData
}
namespace ExtraMoneyAlert {
inline const RoutArgKey currencyData = "missing_currency";  // ExtraMoneyAlertData
}
namespace HeroStatAlert {
inline const RoutArgKey heroStatData = "hero_stat",   // HeroStatAlertData
    isNotResetLocation = "hero_stat_keeps_location";  // bool
}
namespace PropertyCategoryAlert {
inline const RoutArgKey categoryKey = "property_category";  // PropertyCategoryAlertData
}
namespace ChestInfoAlert {
inline const RoutArgKey chestTier = "chest_tier";  // ChestTier
}
namespace SkinAlert {
inline const RoutArgKey modelItem = "castle_skin";  // CastleSkinItemViewModel
}
}  // namespace Alerts
}  // namespace RoutArgKeys

}  // namespace Tovaru::Managers::Router
