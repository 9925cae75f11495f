/*
 * Fills the type tables that let the skin collection, its conditions, actions and payments be
 * found by a text name. DeclareSkins has to run before anything looks one of these names up. The
 * names are plain strings, independent of the class names, so renaming a class leaves its key as
 * it was.
 */
#include "game/meta/skins/declare.h"

#include "game/meta/skins/skin_actions.h"
#include "game/meta/skins/skin_conditions.h"

namespace Tovaru::Game {

namespace {

// Wraps T in a Prototype, unlike the payment types, which go into their table directly.
template <class T>
void AddSkinCondition(std::string name) {
  The<engine::TypeTable<SkinCondition>>().Add<Prototype<SkinCondition, T>>(std::move(name));
}

template <class T>
void AddSkinAction(std::string name) {
  The<engine::TypeTable<SkinExecuteAction>>().Add<Prototype<SkinExecuteAction, T>>(std::move(name));
}

}  // namespace

void DeclareSkins() {
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<SkinCollection>("SkinCollection");

  AddSkinCondition<OpenLocationSkinCondition>("OpenLocationSkinConditionComponent");
  AddSkinCondition<UnitPropertySkinCondition>("UnitPropertySkinConditionComponent");
  AddSkinCondition<UnitPropertyGroupSkinCondition>("UnitPropertyGroupSkinConditionComponent");
  AddSkinCondition<BattlePassSkinCondition>("OlympusBattlePassSkinComponent");
  AddSkinCondition<VersusRewardsSkinCondition>("VersusRewardsSkinComponent");
  AddSkinCondition<DailyLoginSkinCondition>("BeerDailyRewardSkinComponent");
  // The key is spelled differently from the class and has to match, letter for letter, what is
  // looked up.
  AddSkinCondition<RouletteSkinCondition>("RoulettSkinComponent");

  AddSkinAction<SetAbsBonusPropertySkinAction>("SetAbsBonusPropertySkinComponent");
  AddSkinAction<SetBonusPropertySkinAction>("SetBonusPropertySkinActionComponent");
  // Two names share one action class, so a change to that class affects both.
  AddSkinAction<SetBonusPropertySkinAction>("SetBonusPropSkinWithRatioActionComponent");
  AddSkinAction<SetPlayerCastleSkinAction>("SetPlayerCastleSkinActionComponent");  // the look of the castle
  AddSkinAction<SetPlayerTowerSkinAction>("SetPlayerTowerSkinActionComponent");    // the look of the towers
  AddSkinAction<SpawnVFXEffectSkinAction>("SpawnVFXEffectSkinActionComponent");
  AddSkinAction<TimerSkinAction>("TimerSkinActionComponent");

  auto& payments = The<engine::TypeTable<SkinPaymentAction>>();
  payments.Add<OnePaymentSkinComponent>("OnePaymentSkinComponent");
  payments.Add<RealPaymentSkinComponent>("RealPaymentSkinComponent");
}

}  // namespace Tovaru::Game
