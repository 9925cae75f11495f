#include "game/app/game_state.h"

#include "framework/core/tqgc.h"
#include "game/core/asset_config.h"

namespace Tovaru::Game {

GameState::GameState(GameCore::Features::Save::ISaveProvider& saves, const IBattlePasses* passes)
    : tutorial(AssetConfig<TutorialConfig>(), saves),
      shop(The<ShopConfig>(), The<HubConfig>(), The<HeroesConfig>(), passes, FindThe<IRoulette>()),
      clansVersus(The<ClansVersusConfig>()),
      heroes(The<HeroesConfig>(), The<UpgradeHeroesConfig>(), shop.TemporaryHeroes()),
      slots(The<SlotsConfig>()),
      chests(The<ChestsConfig>()),
      hellMode(The<HellModeConfig>()) {}

void GameState::Init() {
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
  services += DI::Offer<BattleState>(&battle.emplace(activities.Storyline(), meta));
  services += DI::Offer<IGameState>(this);
  const auto unpaid = [this] { return battle->Info() ? battle->Info()->RewardInfo().Unpaid() : Earnings(); };
  currencies.CountInUnpaid(unpaid);
  shop.KeysBox().CountInUnpaid([unpaid] { return unpaid().Get(CurrencyType::Keys); });
}

}  // namespace Tovaru::Game
