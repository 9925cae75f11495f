/*
 * Holds the references to every widget of the battle screen and names the key under which each is
 * bound. Fields is a template over both the screen and the visitor, so one list serves whatever
 * walks it, and a new widget needs both a member and an entry there. The containers have their own
 * Init or update methods and do not refer to each other here, which leaves starting and stopping
 * them to Init and OnHide.
 */
#pragma once
#include "framework/router/rout_container.h"
#include "game/battle/ui/field/click_target.h"
#include "game/battle/ui/field/damage_numbers.h"
#include "game/battle/ui/field/tap_rewards.h"
#include "game/battle/ui/screen/bonus_choice.h"
#include "game/battle/ui/screen/castle_panel.h"
#include "game/battle/ui/screen/countdowns.h"
#include "game/battle/ui/screen/quest_popup.h"
#include "game/battle/ui/screen/speed_container.h"
#include "game/battle/ui/screen/wave_container.h"
#include "game/ui/kit/currencies/currency_container.h"
#include "game/ui/kit/drops/flying_icons.h"
#include "game/ui/kit/properties/property_tabs.h"
#include "game/ui/kit/widgets/camera_position.h"
#include "game/ui/kit/widgets/tips.h"

namespace Tovaru::Game {

// Lies over the field while a battle is fought. It brings its containers up and stops them; each follows the
// battle by itself.
class BattleCanvas final : public Managers::Router::UICanvas, public ITutorialTarget {
 public:
  // The references have to be bound before this runs. The castle, summons and shield containers
  // skip their frame updates until their own Init has been called.
  engine::Task<> Init() override;
  // Whatever is stopped here must bear a second call. Disable of the quest popup and of the wave
  // container does, since it clears what is then already empty.
  void OnHide() override;  // also when the battle closes, so it may run twice
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    // The string is the key, not the member's name, and here the two differ.
    field("pause", self.back);
    field("castlePosition", self.castlePosition);
    field("speed", self.speed);
    field("currencies", self.currencies);
    field("wave", self.wave);
    field("castle", self.castle);
    field("upgrades", self.upgrades);
    field("tapRewards", self.tapRewards);
    field("unitsRewards", self.unitsRewards);
    field("rewardPanel", self.rewardPanel);
    field("damageNumbers", self.damageNumbers);
    field("bonusChoice", self.bonusChoice);
    field("tips", self.tips);
    field("heroes", self.heroes);
    field("summons", self.summons);
    field("quest", self.quest);
    field("drops", self.drops);
    field("clickTargets", self.clickTargets);
    field("shield", self.shield);
  }

 private:
  void Pause();

  engine::Ref<UIButton> back;
  engine::Ref<CameraPositionContainer> castlePosition;
  engine::Ref<BattleSpeedContainer> speed;
  engine::Ref<CurrencyContainer> currencies;
  engine::Ref<WaveContainer> wave;
  engine::Ref<HealthContainer> castle;
  engine::Ref<PropertyTabsContainer> upgrades;
  engine::Ref<TapRewardContainer> tapRewards;
  engine::Ref<UnitsRewardContainer> unitsRewards;
  engine::Ref<RewardPanel> rewardPanel;
  engine::Ref<DamageInfoContainer> damageNumbers;
  engine::Ref<BonusContainer> bonusChoice;
  engine::Ref<TipsAnimationContainer> tips;
  engine::Ref<SpawnHeroContainer> heroes;
  engine::Ref<SummonUnitsContainer> summons;
  engine::Ref<BattleQuestProgressContainer> quest;
  engine::Ref<DropContainer> drops;
  engine::Ref<ClickTargetContainer> clickTargets;
  engine::Ref<TimerShieldContainer> shield;
};

}  // namespace Tovaru::Game
