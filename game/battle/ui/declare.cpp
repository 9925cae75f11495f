/*
 * Enters the component classes of the battle's screens into the engine's shared registry, each
 * under a text name equal to its class name. Nothing is created or shown here; the one function
 * just adds types, and calls DeclareBattleUpgrades for those of the upgrades.
 */
#include "game/battle/ui/declare.h"

#include "engine/scene/templates.h"
#include "game/battle/ui/alerts/dog_alert.h"
#include "game/battle/ui/alerts/pause_canvas.h"
#include "game/battle/ui/alerts/wiki_canvas.h"
#include "game/battle/ui/end/end_battle_canvas.h"
#include "game/battle/ui/screen/battle_canvas.h"
#include "game/battle/ui/upgrades/declare.h"

namespace Tovaru::Game {

void DeclareBattleScreens() {
  // Held by reference: with a plain auto the names would go into a local copy and be lost on
  // return.
  auto& types = engine::The<engine::ComponentTypes>();
  // The text is given apart from the class, so renaming a class leaves its registered name as it
  // was until the text is changed too.
  types.Add<BattleCanvas>("BattleCanvas");
  types.Add<BattleSpeedContainer>("BattleSpeedContainer");
  types.Add<HealthContainer>("HealthContainer");
  types.Add<TimerShieldContainer>("TimerShieldContainer");
  types.Add<WaveContainer>("WaveContainer");
  types.Add<WaveItem>("WaveItem");
  types.Add<WaveProgressBarContainer>("WaveProgressBarContainer");
  types.Add<CountdownItem>("CountdownItem");
  types.Add<SpawnHeroContainer>("SpawnHeroContainer");
  types.Add<SummonUnitsContainer>("SummonUnitsContainer");
  types.Add<BonusContainer>("BonusContainer");
  types.Add<BonusChoiceItem>("BonusChoiceItem");
  types.Add<BattleQuestProgressContainer>("BattleQuestProgressContainer");
  DeclareBattleUpgrades();

  types.Add<BattleRewardViews>("BattleRewardViews");
  types.Add<DamageInfoContainer>("DamageInfoContainer");
  types.Add<DamageInfoItem>("DamageInfoItem");
  types.Add<CriticalViewItem>("CriticalViewItem");
  types.Add<ClickTargetContainer>("ClickTargetContainer");
  types.Add<ClickTarget>("ClickTarget");
  types.Add<UnitsRewardContainer>("UnitsRewardContainer");
  types.Add<UnitRewardItem>("UnitRewardItem");
  // RewardPanel copies a template and then looks up ContainerReward on the copy, so the two belong
  // together here.
  types.Add<RewardPanel>("RewardPanel");
  types.Add<ContainerReward>("ContainerReward");
  types.Add<TapRewardContainer>("TapRewardContainer");
  types.Add<TapRewardItem>("TapRewardItem");

  types.Add<PauseCanvas>("PauseCanvas");
  types.Add<BattleWikiCanvas>("BattleWikiCanvas");
  types.Add<DogMopsAlertCanvas>("DogMopsAlertCanvas");
  types.Add<PropertyFreeMopsUpgradeItem>("PropertyFreeMopsUpgradeItem");
  types.Add<PropertyAdsMopsUpgradeItem>("PropertyAdsMopsUpgradeItem");
  types.Add<CastleHealthRestoreItem>("CastleHealthRestoreItem");

  // EndBattleCanvas holds references to the two types that follow it.
  types.Add<EndBattleCanvas>("EndBattleCanvas");
  types.Add<RewardContainer>("RewardContainer");
  types.Add<TakeButton>("TakeButton");
}

}  // namespace Tovaru::Game
