#pragma once
#include "game/api/battle.h"
#include "game/meta/currencies/currencies_state.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// Everything about the game that outlives the process. Each state has its place in the save under its own
// key, and is found in "core" under its own type.
class GameState final : public IGameState {
 public:
  explicit GameState(const IBattlePasses* passes) : shop(passes) {}

  // Reads the save. A state may rely on those that are read before it, and learns here how long the player
  // was away.
  void Init();

  ActivitiesState& Activities() { return activities; }
  CurrenciesState& Currencies() { return currencies; }
  ShopState& Shop() { return shop; }
  TimeState& Time() { return time; }

  bool HasBattle() const override { return false; }
  const BattleProgress* GetBattleInfo() const override { return nullptr; }
  std::shared_ptr<IPropertiesInfo> BattleProperties() const override { return nullptr; }
  std::shared_ptr<IPropertiesInfo> MetaProperties() const override { return nullptr; }
  std::span<const TutorialEpisodeInfo> TutorialEpisodes() const override { return {}; }
  int32_t LastPassedLocation() const override { return activities.Storyline().LastPassedLocation(); }

 private:
  KeptState tutorial{"tutorial_state"};
  KeptState quests{"quests_stte"};
  ShopState shop;
  ActivitiesState activities;
  KeptState meta{"meta_st"};
  KeptState cards{"cards_state"};
  CurrenciesState currencies;
  KeptState mine{"mne"};
  TimeState time;
  KeptState player{"player_state"};
  KeptState clansVersus{"clans_versus"};
  KeptState heroes{"heroes_state"};
  KeptState slots{"slot_state"};
  KeptState chests{"chests_state"};
  KeptState offers{"offers_state"};
  KeptState goldBonus{"gld_bns"};
  KeptState hellMode{"hll_mdd"};
  KeptState newBoard{"new_board"};
  engine::Bag services;
};

}  // namespace Tovaru::Game
