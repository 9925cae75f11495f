/*
 * Gives code one shared set of names for screens, scenes and loading screens, and typed keys for
 * what a screen is opened with. A RoutKey says which screen is meant; a RoutArgKey joins an
 * argument's name to the type of its value, so the opener and the screen agree on both by using
 * the same constant. The nested namespaces under RoutArgKeys follow the screens that the arguments
 * belong to.
 */
#pragma once
#include "foundation/base/keys.h"
#include "foundation/base/rout_args.h"

namespace Tovaru::Game {
// Declarations are enough here, since these types only appear as template arguments below. Code
// that makes or reads such a value has to include the full definition. The enums must be defined
// with the same int32_t base, or the compiler rejects them.
enum class ChestTier : int32_t;
enum class ToScroll : int32_t;
class IMineContainerViewModel;
class CastleSkinItemViewModel;
struct RewardChestData;
struct UnitPropertyAlertData;
struct ExtraMoneyAlertData;
struct HeroStatAlertData;
struct PropertyCategoryAlertData;
struct CardsAdditionalCanvasData;
}  // namespace Tovaru::Game

// The screens that code opens by name. Each has its record in content/config/routes/, in the file of its
// area.
namespace Tovaru::Managers::Router {

namespace RoutKeys {
inline const RoutKey back;  // equals no key

namespace Hub {
// The C++ name and the text may differ: gBonus stands for "global_bonus". The text is what has to
// match the screen's record, so renaming a constant is harmless, while changing its text means
// changing the record too.
inline const RoutKey hubBattlePage = "hub_battle_page", debug = "hub_debug", gBonus = "global_bonus",
                     hubCastlePage = "hub_castle_page", hubShopPage = "hub_shop_page",
                     hubHeroesPage = "hub_heroes_page", mining = "mining", keysAlert = "keys_alert",
                     offer = "offer", chestRewards = "chest_rewards", keysBoxAlert = "keys_box_alert",
                     keysBoxInfo = "keys_box_info", quests = "quests", playerStatus = "player_status",
                     hardModeInfo = "hard_mode_info", roulette = "roulette", cards = "cards";
}
namespace Battle {
// The debug key here is "battle_debug" and the one in Hub is "hub_debug", so the namespace decides
// which screen is meant. Code that pulls in both namespaces cannot use the bare name.
inline const RoutKey main = "battle", endBattle = "end_battle", pause = "pause", speedAlert = "speed_alert",
                     debug = "battle_debug";
}
namespace Alerts {
inline const RoutKey unitPropertyAlert = "unit_property_alert", extraMoneyAlert = "extra_money_alert",
                     heroStatAlert = "hero_stat_alert", propertyCategoryAlert = "property_category_alert",
                     chestInfoAlert = "chest_info_alert", skinAlert = "skin_alert",
                     dogMopsUpgradeInfoAlert = "dog_upgrade_info_alert",
                     heroHowToWorkAlert = "hero_how_to_work_alert", goldBonusAlert = "gold_bonus_alert",
                     battleWiki = "battle_wiki", cardDetail = "card_detail";
}
}  // namespace RoutKeys

namespace SceneKeys {
inline const SceneKey game = "game";
}

namespace LoadingScreenKeys {
inline const LoadingScreenKey start = "start", loading = "loading", shop = "shop", battle = "battle";
}

// What screens are opened with.
namespace RoutArgKeys {
namespace Hub::HubShopPage {
inline constexpr RoutArgKey<Game::ToScroll> toScrollObject{"shop_to_scroll"};
}
namespace Hub::Mining {
// Shared ownership keeps the view model alive for as long as anyone holds a copy of the pointer,
// even if the opener has let go of its own.
inline constexpr RoutArgKey<std::shared_ptr<Game::IMineContainerViewModel>> viewModel{"mining_view_model"};
}
namespace Hub::Offer {
inline constexpr RoutArgKey<std::string> offerId{"offer_id"};
}
namespace Hub::ChestRewards {
inline constexpr RoutArgKey<std::string> chestId{"chest_id"};
inline constexpr RoutArgKey<std::vector<Game::RewardChestData>> rewards{"chest_rewards_list"};
// The outer list keeps groups of rewards apart. Groups of 3 and 2 rewards are two inner lists
// here, whereas the flat list above would hold 5 in a row.
inline constexpr RoutArgKey<std::vector<std::vector<Game::RewardChestData>>> rewardsPack{
    "chest_rewards_pack"};
}  // namespace Hub::ChestRewards
namespace Battle::EndBattle {
inline constexpr RoutArgKey<bool> data{"battle_won"};
}
namespace Alerts::UnitPropertyAlert {
inline constexpr RoutArgKey<Game::UnitPropertyAlertData> unitPropertyKey{"unit_property"};
}
namespace Alerts::ExtraMoneyAlert {
inline constexpr RoutArgKey<Game::ExtraMoneyAlertData> currencyData{"missing_currency"};
}
namespace Alerts::HeroStatAlert {
inline constexpr RoutArgKey<Game::HeroStatAlertData> heroStatData{"hero_stat"};
}  // namespace Alerts::HeroStatAlert
namespace Alerts::PropertyCategoryAlert {
inline constexpr RoutArgKey<Game::PropertyCategoryAlertData> categoryKey{"property_category"};
}
namespace Alerts::CardDetail {
inline constexpr RoutArgKey<Game::CardsAdditionalCanvasData> request{"card_request"};
}
namespace Alerts::ChestInfoAlert {
inline constexpr RoutArgKey<Game::ChestTier> chestTier{"chest_tier"};
}
namespace Alerts::SkinAlert {
inline constexpr RoutArgKey<std::shared_ptr<Game::CastleSkinItemViewModel>> modelItem{"castle_skin"};
}
}  // namespace RoutArgKeys

}  // namespace Tovaru::Managers::Router
