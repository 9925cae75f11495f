#include "game/app/game_manager.h"

#include "foundation/logger.h"
#include "foundation/pools.h"
#include "framework/features/tqgc.h"
#include "game/app/managers.h"
#include "game/app/player_manager.h"
#include "game/meta/common_condition_manager.h"
#include "game/meta/meta_currency_manager.h"

namespace Tovaru::Game {

using GameCore::TQGC;

namespace {

template <class T>
T& Need(const char* what) {
  if (T* found = DI::Get<T>()) return *found;
  throw std::logic_error(std::string("The managers need ") + what + ", which is not loaded");
}

}  // namespace

GameManager::~GameManager() {
  offers.Clear();
  while (!managers.empty()) managers.pop_back();  // the newest first: it may still use the others
}

template <class T, class As, class... Args>
T& GameManager::Make(const char* name, Args&&... args) {
  auto manager = std::make_shared<T>(std::forward<Args>(args)...);
  offers += DI::Offer<T>(manager.get());
  if constexpr (!std::is_same_v<T, As>) offers += DI::Offer<As>(manager.get());
  T& result = *manager;
  managers.push_back(std::move(manager));
  DebugUtils::Log(name, "Initialized");
  return result;
}

void GameManager::InitBaseManagers() {
  Make<SaveManager, ISaveManager>("SaveManager", saves);
  time = &Make<TimeManager>("TimeManager", state.Time());
  offersManager = &Make<OffersManager>("OffersManager");
  Make<PlayerManager>("PlayerManager");
  Make<NewBoardManager>("NewBoardManager");
  Make<BonusManager>("BonusManager");
  Make<AnalyticsManager>("AnalyticsManager");
  heroes = &Make<HeroesManager>("HeroesManager");
  Make<SlotManager>("SlotManager");
  Make<ClansVersusManager, IClansVersusManager>("ClansVersusManager");
}

void GameManager::PrePostInit() {
  state.Shop().ReadParts();
  Make<ShoppingManager>("ShoppingManager", state.Currencies());
}

void GameManager::PostInit() {
  const auto& config = Need<MainConfig>("the main configuration");
  auto& shopping = Need<ShoppingManager>("the shop");
  const StorylineState& storyline = state.Activities().Storyline();
  Make<CustomPool::PoolManager>("PoolManager");
  Make<MetaUpgradeManager, IMetaUpgradeManager>("MetaUpgradeManager");
  Make<LabsUpgradeManager, ILabsUpgradeManager>("LabsUpgradeManager");
  Make<GBonusUpgradeManager>("GBonusUpgradeManager");
  Make<GoldBonusManager>("GoldBonusManager");
  Make<HellModeManager>("HellModeManager");
  Make<ChestsManager>("ChestsManager");
  Make<StatusManager>("StatusManager");
  Make<MineManager>("MineManager");
  Make<RewardsManager>("RewardsManager");
  Make<CommonConditionManager, ICommonConditionManager>(
      "CommonConditionManager", Need<HubConfig>("the configuration of the hub").conditions, storyline);
  Make<CardsManager>("CardsManager");
  offersManager->PostInit();
  Make<MetaCurrencyManager>("MetaCurrencyManager", shopping, storyline, config);
  Make<CodesManager>("CodesManager");
  Make<TutorialManager>("TutorialManager");
  Make<QuestsManager>("QuestsManager");
  Make<UnitSkinManager>("UnitSkinManager");
  Make<BattlePassManager>("BattlePassManager", config, storyline, state.Shop().BattlePasses(),
                          TQGC::GetFeature<IBattlePasses>());
  heroes->PostInit();
}

}  // namespace Tovaru::Game
