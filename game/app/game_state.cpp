/*
 * Builds the states from the loaded configuration, reads them from the save and offers them for
 * lookup. The battle state comes last, as it builds on the storyline and the meta state. Finally
 * the counters for currencies, keys and passes learn to include what a battle has earned but not
 * yet paid.
 */
#include "game/app/game_state.h"

#include "framework/core/tqgc.h"
#include "framework/meta/passes/battle_pass_feature.h"
#include "game/bonuses/global/gold_madness.h"
#include "game/core/asset_config.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

namespace {

// Looks the battle up at each call; without one the earnings are empty.
Earnings UnpaidByBattle() {
  const auto* battle = FindThe<BattleState>();
  return battle ? battle->Unpaid() : Earnings();
}

// Only the gold madness pass gains from unpaid earnings: their soft currency is converted to
// points. For other passes the answer is 0.
int32_t PointsInUnpaid(int32_t pass) {
  return IsGoldMadnessPass(pass)
             ? MetaCurrencyManager::MadnessPointsOf(UnpaidByBattle().Get(CurrencyType::Soft))
             : 0;
}

}  // namespace

// Members are built in the order the class declares them, whatever this list says. The shop must
// stay declared before the heroes, which take its temporary heroes.
GameState::GameState(GameCore::Features::Save::ISaveProvider& saves, const IBattlePasses* passes)
    : tutorial(AssetConfig<TutorialConfig>(), saves),
      shop(The<ShopConfig>(), The<HubConfig>(), The<HeroesConfig>(), passes, FindThe<IRoulette>()),
      clansVersus(The<ClansVersusConfig>()),
      heroes(The<HeroesConfig>(), The<UpgradeHeroesConfig>(), shop.TemporaryHeroes()),
      slots(The<SlotsConfig>()),
      chests(The<ChestsConfig>()),
      hellMode(The<HellModeConfig>()) {}

void GameState::Init() {
  // A new state must be entered here too, or its Init() is not called.
  const std::initializer_list<BaseState*> inOrder{
      &tutorial, &quests,      &shop,   &activities, &meta,   &cards,  &currencies, &mine,     &time,
      &player,   &clansVersus, &heroes, &slots,      &chests, &offers, &goldBonus,  &hellMode, &newBoard};
  for (BaseState* state : inOrder) state->Init();
  services += DI::Offer<TutorialState>(&tutorial);
  services += DI::Offer<Quests::QuestsState>(&quests);
  services += DI::Offer<ActivitiesState>(&activities);
  services += DI::Offer<CurrenciesState>(&currencies);
  services += DI::Offer<ShopState>(&shop);
  services += DI::Offer<MetaState>(&meta);
  services += DI::Offer<CardsState>(&cards);
  services += DI::Offer<PlayerState>(&player);
  services += DI::Offer<MineState>(&mine);
  services += DI::Offer<ClansVersusState>(&clansVersus);
  services += DI::Offer<HeroesState>(&heroes);
  services += DI::Offer<SlotsState>(&slots);
  services += DI::Offer<ChestsState>(&chests);
  services += DI::Offer<OffersState>(&offers);
  services += DI::Offer<GoldBonusState>(&goldBonus);
  services += DI::Offer<HellModeState>(&hellMode);
  services += DI::Offer<NewBoardState>(&newBoard);
  // Until this line there is no battle, and HasBattle() answers false.
  services += DI::Offer<BattleState>(&battle.emplace(activities.Storyline(), meta));
  services += DI::Offer<IGameState>(this);
  // The function itself is handed over, not its result, since the unpaid amount changes during a
  // battle.
  currencies.CountInUnpaid(&UnpaidByBattle);
  shop.KeysBox().CountInUnpaid([] { return UnpaidByBattle().Get(CurrencyType::Keys); });
  if (auto* passes = FindThe<GameCore::Features::BattlePass::BattlePassFeature>())
    passes->CountInUnpaid(&PointsInUnpaid);
}

}  // namespace Tovaru::Game
