/*
 * Sets up the screens around a battle: the fight itself, its boss wave, bonus choice, pause,
 * results and chests. Most entries start a real battle through Fight and then tap, or change the
 * battle's state directly, to reach the moment wanted. Where the picture would move on, the battle
 * is paused last.
 */
#include "tests/screens/sample.h"

#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/screen_containers.h"
#include "game/battle/ui/screen/bonus_choice.h"
#include "game/core/configs/chests_config.h"
#include "game/meta/battle_bonuses/bonus_config.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/story/storyline_state.h"

using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Managers::Router;

namespace {

// The location follows from the player's story, so the same entry can show different places for
// different players.
void Fight(app::PlayedGame& game) {
  game.StartBattle(The<ActivitiesState>().Storyline().GetNextLocation());
  game.driver->Skip(1);
}

// The battle must be running first, since the rewards go into its info, and they must be there
// before ShowReward builds the panel. That call is not awaited, hence the wait for the panel at
// the end.
void Finish(app::PlayedGame& game, BattleResult result) {
  Fight(game);
  BattleInfo& info = *The<BattleState>().Info();
  info.AddBattleReward(CurrencyType::Soft, 4800);
  info.AddBattleReward(CurrencyType::Keys, 6);
  info.RewardInfo().AddSkillReward(EndBattleRewardType::Alchemy, CurrencyType::Soft2, 12);
  info.RewardInfo().AddChestReward(std::make_shared<ChestTakeResult>());
  The<BattleController>().SetBattleResult(result);
  The<BattleController>().ShowReward(0).Forget();
  game.driver->WaitFor("EndBattle/Stage/Panel");
}

}  // namespace

SCREEN(BattleHeroes, "battle/screen", .players = {app::TestPlayer::Late}) {
  Fight(game);
  game.driver->Tap("SlotsTab/Button");
  game.driver->Wait(2);
}

SCREEN(Battle, "battle/screen") {
  Fight(game);
  game.driver->Skip(12);
  The<BattleManager>().SetPauseState(true);
}

SCREEN(BossWave, "battle/screen", .players = {TestPlayer::Late}) {
  using namespace Components;
  // Changes the loaded config in place, so it has to happen before StartBattle reads the location.
  std::vector<WaveData>& waves = The<MapsDataConfig>().locations[2].waves;
  // The first two waves get a single short step without enemies, so the third, with its 12 + 4 + 1
  // = 17 units, comes almost at once.
  for (size_t i = 0; i < 2; ++i) waves[i].steps = {{0.2f, {}}};
  waves[2].steps = {{30, {{ClassType::Meele, 12}, {ClassType::Tank, 4}, {ClassType::Boss, 1}}}};
  waves[2].properties = {{"health", "", 320}, {"damage", "", 45}, {"moveSpeed", "", 1.5f}};
  game.StartBattle(2);
  game.driver->Skip(7);
  // There may be no hero to find, so the entity is checked before its health is set to 0.
  const auto hero = Filter<HeroTag, Health>(The<Systems::IGameController>().GetWorld()).First();
  if (hero.IsAlive()) hero.Get<Health>().SetValue(0);
  game.driver->Skip(2);
  game.driver->WaitForNo("Quest/MainBody");
  // Reports 120 kills without any enemy dying, which moves only what listens to the event.
  for (int kill = 0; kill < 120; ++kill) The<IKillEnemyEvents>().OnEvent(false);
  The<ITapRewardContainer>().CreateTapItem({CurrencyType::Soft, 1, 5, 6}, {3, 2, 0});
  The<IRewardPanel>().StartView({std::make_shared<CurrencyReward>(CurrencyType::Keys, 2)}, {360, 700});
  // Long enough for the reward views to be under way; the pause then holds them there.
  game.driver->Wait(0.8f);
  The<BattleManager>().SetPauseState(true);
}

SCREEN(BonusChoice, "battle/screen", .players = {TestPlayer::Late}) {
  Fight(game);
  // Kept as a reference because ShowBonus gets pointers to its elements, which must not point into
  // a local copy. The calls to at throw if fewer than three are configured.
  const auto& offer =
      The<Providers::Configs::IConfigsProvider>().GetConfig<BonusConfig>()->bonusItems.at(0).rewards;
  The<IBonusContainer>().ShowBonus({&offer.at(0), &offer.at(1), &offer.at(2)},
                                   The<Systems::IGameController>().GetWorld());
}

SCREEN(Pause, "battle/pause", .players = {TestPlayer::Late}) {
  Fight(game);
  game.driver->Tap("Page/Pause");
}

SCREEN(Enemies, "battle/wiki") {
  Fight(game);
  game.driver->Tap("Page/Pause");
  game.driver->Tap("More/Wiki");
}

SCREEN(Dog, "battle/dog") {
  Fight(game);
  BattleState& state = The<BattleState>();
  // Past the first location the player already owns two damage upgrades and gets the same two as a
  // free offer.
  if (state.Info()->CurrentLocation() > 1) {  // the other player is offered the repair
    The<BattleUpgradeManager>().GiveUpgrades("damage", 2);
    state.Info()->DogUpgrades().AddFreeUpgrade({"damage", state.PropertiesInfo()->GetProperty("damage"), 2});
  }
  The<IRouter>().GoTo(RoutKeys::Alerts::dogMopsUpgradeInfoAlert);
}

SCREEN(Victory, "battle/end") { Finish(game, BattleResult::Win); }
SCREEN(Defeat, "battle/end", .players = {TestPlayer::Late}) { Finish(game, BattleResult::Defeat); }

SCREEN(ChestOpening, "hub/chests/opening", .players = {TestPlayer::Late}) {
  namespace Args = RoutArgKeys::Hub::ChestRewards;
  // Mixes currencies, heroes and a skin, with amounts from 1 to 8500, to cover the different kinds
  // of card.
  const std::vector<RewardChestData> rewards{{RewardType::Currency, CurrencyType::Soft, 8500},
                                             {RewardType::Currency, CurrencyType::Hard, 40},
                                             {RewardType::Hero, "archer", 12},
                                             {RewardType::Hero, "paladin", 1},
                                             {RewardType::CastleSkin, "gold", 1},
                                             {RewardType::Hero, "wizard", 3}};
  The<IRouter>().GoTo(
      RoutKeys::Hub::chestRewards, {}, false,
      {Args::chestId(The<ChestsConfig>().GetLocationChest(1, ChestTier::Tier5)), Args::rewards(rewards)});
  // Five taps for six rewards, one fewer than there are cards, so the opening is not tapped away
  // at its end.
  for (int card = 0; card < 5; ++card) {
    game.driver->Tap("ChestRewards/Continue");
    game.driver->Wait(0.9f);
  }
}

SCREEN(ChestInfo, "hub/chests/info", .players = {TestPlayer::Late}) {
  The<IRouter>().GoTo(RoutKeys::Alerts::chestInfoAlert, {}, false,
                      {RoutArgKeys::Alerts::ChestInfoAlert::chestTier(ChestTier::Tier5)});
}
