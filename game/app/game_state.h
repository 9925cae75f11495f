#pragma once
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/cards/cards_state.h"
#include "game/meta/chests/chests_state.h"
#include "game/meta/currencies/currencies_state.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/offers/offers_state.h"
#include "game/meta/player/player_state.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/versus/clans_versus_state.h"
#include "game/quests/quests_state.h"

namespace Tovaru::Game {

// Everything about the game that outlives the process. Each state has its place in the save under its own
// key, and is found in "core" under its own type.
class GameState final : public IGameState {
 public:
  // The configuration is loaded by now.
  GameState(GameCore::Features::Save::ISaveProvider& saves, const IBattlePasses* passes);

  // Reads the save. A state may rely on those that are read before it, and learns here how long the player
  // was away.
  void Init();

  ActivitiesState& Activities() { return activities; }
  CurrenciesState& Currencies() { return currencies; }
  ShopState& Shop() { return shop; }
  MetaState& Meta() { return meta; }
  CardsState& Cards() { return cards; }
  TimeState& Time() { return time; }
  PlayerState& Player() { return player; }
  MineState& Mine() { return mine; }
  ClansVersusState& ClansVersus() { return clansVersus; }
  HeroesState& Heroes() { return heroes; }
  SlotsState& Slots() { return slots; }
  ChestsState& Chests() { return chests; }
  OffersState& Offers() { return offers; }
  GoldBonusState& GoldBonus() { return goldBonus; }
  HellModeState& HellMode() { return hellMode; }
  NewBoardState& NewBoard() { return newBoard; }

  bool HasBattle() const override { return GetBattleInfo() != nullptr; }
  const BattleProgress* GetBattleInfo() const override {
    return battle && battle->Info() ? &battle->Info()->Progress() : nullptr;
  }
  std::shared_ptr<IPropertiesInfo> BattleProperties() const override {
    return battle ? battle->PropertiesInfo() : nullptr;
  }
  std::shared_ptr<IPropertiesInfo> MetaProperties() const override { return meta.PropertiesInfo(); }
  std::span<const TutorialEpisodeInfo> TutorialEpisodes() const override { return tutorial.EpisodeInfos(); }
  int32_t LastPassedLocation() const override { return activities.Storyline().LastPassedLocation(); }

 private:
  TutorialState tutorial;
  Quests::QuestsState quests;
  ShopState shop;
  ActivitiesState activities;
  MetaState meta;
  CardsState cards;
  CurrenciesState currencies;
  MineState mine;
  TimeState time;
  PlayerState player;
  ClansVersusState clansVersus;
  HeroesState heroes;
  SlotsState slots;
  ChestsState chests;
  OffersState offers;
  GoldBonusState goldBonus;
  HellModeState hellMode;
  NewBoardState newBoard;
  std::optional<BattleState> battle;  // the only one that is not saved
  engine::Bag services;
};

}  // namespace Tovaru::Game
