/*
 * Builds the managers phase by phase, hands them the saved states they work on, and takes them
 * down in reverse. Each manager goes through one helper that creates it, offers it for lookup and
 * takes ownership. Later managers get earlier ones either as a direct reference or by looking them
 * up, so moving a line can leave a lookup with nothing to find. The pointers to time, offers and
 * heroes are set in the first phase and used without a check in the last.
 */
#include "game/app/game_manager.h"

#include "foundation/base/logger.h"
#include "foundation/base/pools.h"
#include "framework/core/tqgc.h"
#include "game/app/navigation.h"
#include "game/app/skin_navigation.h"
#include "game/app/versus_stage.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/bonuses/labs/lab_code_adapter.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/core/asset_config.h"
#include "game/core/game_configs.h"
#include "game/meta/battle_bonuses/bonus_manager.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/codes/codes_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/meta/tutorial/tutorial_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/quests/quests_manager.h"

namespace Tovaru::Game {

using GameCore::TQGC;

// A vector does not promise in which order it destroys its elements, hence the explicit loop.
GameManager::~GameManager() {
  // Lookups end first, so that no destructor below can find a manager that is already gone.
  offers.Clear();
  while (!managers.empty()) managers.pop_back();  // the newest first: it may still use the others
}

// The manager is offered under its own type T and, if As differs, under that interface too. The
// name serves the log alone. The returned reference holds until this GameManager is destroyed.
template <class T, class As, class... Args>
T& GameManager::Make(const char* name, Args&&... args) {
  auto manager = std::make_shared<T>(std::forward<Args>(args)...);
  // The offer carries a plain pointer; ownership lies with the list below.
  offers += DI::Offer<T>(manager.get());
  // SaveManager is offered twice, as itself and as ISaveManager. PlayerManager leaves As at its
  // default, so it is offered once.
  if constexpr (!std::is_same_v<T, As>) offers += DI::Offer<As>(manager.get());
  // Taken before the move, which leaves the local pointer null.
  T& result = *manager;
  // As shared_ptr<void> the list can hold unrelated types, and each still gets its proper
  // destructor, because the pointer was made as a shared_ptr<T>.
  managers.push_back(std::move(manager));
  DebugUtils::Log(name, "Initialized");
  return result;
}

// Runs before GameState::Init(), so the states passed here are built but not yet read from the
// save. Constructors in this phase may keep the references but must not rely on saved values.
void GameManager::InitBaseManagers() {
  Make<SaveManager, ISaveManager>("SaveManager", saves);
  Make<Navigation, INavigation>("Navigation");
  // Time() dereferences this pointer, so no tick may come before this line.
  time = &Make<TimeManager>("TimeManager", state.Time());
  offersManager = &Make<OffersManager, IOfferSales>("OffersManager", state.Offers());
  Make<PlayerManager>("PlayerManager", state.Player(), state.Activities());
  // Kept in a local because the heroes manager below takes it by reference, as it does the
  // analytics.
  auto& newBoard = Make<NewBoardManager>("NewBoardManager", state.NewBoard());
  Make<BonusManager>("BonusManager", AssetConfig<BonusConfig>());
  const auto& assets = The<Providers::Configs::IConfigsProvider>();
  auto& analytics = Make<AnalyticsManager>("AnalyticsManager", assets.GetConfig<UnitPropertiesConfig>());
  heroes = &Make<HeroesManager>("HeroesManager", state.Heroes(), state.Slots(), newBoard, analytics,
                                The<MainConfig>(), assets.GetConfig<Blueprints::BlueprintsConfig>());
  Make<SlotManager>("SlotManager", state.Slots(), state.Heroes(), analytics);
  Make<VersusStage, IVersusStage>("VersusStage");
  Make<ClansVersusManager>("ClansVersusManager", state.ClansVersus(), state.Activities(),
                           The<ClansVersusConfig>(), *time);
}

// The save has been read by now, and the shop is made first because the currencies take it.
void GameManager::PrePostInit() {
  auto& shopping = Make<ShoppingManager>("ShoppingManager", state.Shop(), *time, state.Player().Id);
  Make<MetaCurrencyManager>("MetaCurrencyManager", state.Currencies(), shopping,
                            state.Activities().Storyline(), The<MainConfig>());
}

// Needs both earlier phases: it uses the pointers set in the first and looks up the shopping and
// currency managers of the second.
void GameManager::PostInit() {
  time->Begin();
  const auto& config = The<MainConfig>();
  const StorylineState& storyline = state.Activities().Storyline();
  World& world = The<Systems::IGameController>().GetWorld();
  Make<CustomPool::PoolManager>("PoolManager");
  Make<MetaUpgradeManager, IMetaUpgradeManager>("MetaUpgradeManager", state.Meta(), The<AnalyticsManager>());
  // Kept for the codes manager further down, which reaches the labs through an adapter.
  auto& labs = Make<LabsUpgradeManager, ILabsUpgradeManager>(
      "LabsUpgradeManager", AssetConfig<LabPropertiesConfig>(), state.Meta(), world);
  Make<GBonusUpgradeManager, IGBonusUpgradeManager>(
      "GBonusUpgradeManager", AssetConfig<BonusPropertiesConfig>(), state.Meta(), world);
  auto& goldBonus = Make<GoldBonusManager>("GoldBonusManager", state.GoldBonus(), *time);
  Make<HellModeManager>("HellModeManager", state.HellMode(), *time);
  auto& chests = Make<ChestsManager>("ChestsManager", state.Chests(), state.Heroes(), storyline);
  Make<StatusManager>("StatusManager", state.Shop().Status(), *time);
  Make<MineManager, IMineManager>("MineManager", state.Mine(), The<HubConfig>().mining, storyline, *time);
  // Draws on all three phases: the heroes of the first, the currencies of the second, and the
  // chests and gold bonus made above.
  Make<RewardsManager>("RewardsManager", The<MetaCurrencyManager>(), state.Shop().TemporaryHeroes(), *heroes,
                       chests, goldBonus, config, The<BattleRewardConfig>());
  Make<CommonConditionManager, ICommonConditionManager>("CommonConditionManager", The<HubConfig>(),
                                                        state.Shop().Config(), storyline);
  Make<CardsManager>("CardsManager", state.Cards());
  // The second step of managers that were made in earlier phases, now that those above can be
  // found.
  offersManager->PostInit();
  The<ShoppingManager>().PostInit();
  // The manager receives ownership of the adapter. The labs were made earlier and so are destroyed
  // later than the adapter's owner.
  Make<CodesManager>("CodesManager", std::make_unique<LabCodeAdapter>(labs));
  Make<TutorialManager>("TutorialManager");
  Make<SkinNavigation, ISkinNavigation>("SkinNavigation");
  Make<UnitSkinManager>("UnitSkinManager", state.Meta().PlayerState());
  Make<BattlePassManager>("BattlePassManager", config, storyline, state.Shop().BattlePasses(),
                          FindThe<IBattlePasses>(), *time);
  // After all that rewards need: what has ended since the last time pays at once.
  Make<Quests::QuestsManager>("QuestsManager", The<Quests::QuestsState>(), *time);
  state.Shop().TemporaryHeroes().Init();
  // The flag is reversed: if "upgrade_heroes_config" has given way, the heroes get false,
  // otherwise true.
  heroes->PostInit(!The<GameConfigs>().HasGivenWay("upgrade_heroes_config"));
  The<PlayerManager>().PostInit();
}

}  // namespace Tovaru::Game
