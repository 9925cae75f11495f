/*
 * Answers whether a skin stays locked, which texts tell the player why, and where to take him to
 * win it. Progress conditions give only IsReached here, and their base remembers a yes; prize
 * conditions ask the live events or the player's skins anew at each check. The battle pass
 * condition rests on LevelsWithSkin, which searches the stages once, so that its checks, its
 * action and the stage it scrolls to agree on the same levels.
 */
#include "game/meta/skins/skin_conditions.h"

#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/core/configs/rewards.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using GameCore::Localize;

namespace {

std::string TextOrNothing(const LocalizeKey& key) { return key.IsEmpty() ? "" : Localize(key.Text()); }

const StorylineState& StorySoFar() { return The<ActivitiesState>().Storyline(); }

bool HoldsSkin(const std::optional<GameCore::Features::BattlePass::RewardsConfig>& rewards,
               const std::string& skinId) {
  auto isSkin = [&](const std::optional<GameCore::TrackReward>& given) {
    // An absent reward gives null, which the cast passes on, so it simply holds no skin.
    const RewardPtr reward = given ? ParseReward(given->additionalInfo) : nullptr;
    const auto* skin = dynamic_cast<const CastleSkinReward*>(reward.get());
    return skin && skin->skinId == skinId;
  };
  return rewards && (isSkin(rewards->baseReward) || isSkin(rewards->alternateReward));
}

}  // namespace

std::string ProgressSkinCondition::GetTitleDescription() const { return TextOrNothing(titleKey); }

bool OpenLocationSkinCondition::IsReached() const {
  return StorySoFar().LastPassedLocation() >= locationIndex;
}

std::string OpenLocationSkinCondition::GetDescription() const {
  return Localize(descKey.Text(), {locationIndex});
}

bool UnitPropertySkinCondition::IsReached() const {
  return The<MetaState>().CategoriesInfo().IsAvailableProperty(propertyKey);
}

std::string UnitPropertySkinCondition::GetDescription() const {
  const UnitPropertyView* property = The<MetaState>().PropertiesConfig().GetProperty(propertyKey);
  // A property that the config lacks leaves the text without a name filled in.
  return property ? Localize(descKey.Text(), {Localize(property->NameKey())}) : TextOrNothing(descKey);
}

bool UnitPropertyGroupSkinCondition::IsReached() const {
  // An empty group id never counts as open, whatever the category.
  return !groupId.empty() && The<MetaState>().CategoriesInfo().IsOpenGroup(categoryKey, groupId);
}

std::string UnitPropertyGroupSkinCondition::GetDescription() const {
  const UnitPropertyCategory* category = The<MetaState>().PropertiesConfig().FindCategory(categoryKey);
  const UnitPropertyGroup* group =
      category ? FindBy(category->groups, &UnitPropertyGroup::id, groupId) : nullptr;
  return group ? Localize(descKey.Text(), {Localize(group->Name())}) : TextOrNothing(descKey);
}

// Asked anew each time, so a skin that is paid for unlocks at the next check.
bool PrizeSkinCondition::IsOwned() const { return The<MetaPlayerState>().Invoker().IsOwned(skinId); }

const IBattlePassInstance* BattlePassSkinCondition::Pass() const {
  const auto* passes = FindThe<IBattlePasses>();
  return passes ? passes->GetBattlePassInstance(battlePassId) : nullptr;
}

// Nothing is kept while there is no pass, so one that appears later is still searched. After that
// the levels stay as first found, even if the stages change. Levels count from 1, and a stage with
// the skin on both tracks gives two, free before paid.
auto BattlePassSkinCondition::LevelsWithSkin() const -> std::span<const Level> {
  if (!Pass()) return {};
  if (levels) return *levels;
  levels.emplace();
  int32_t number = 0;
  for (const auto& stage : Pass()->GetStagesList()) {
    ++number;
    if (HoldsSkin(stage.free, skinId)) levels->push_back({number, false});
    if (HoldsSkin(stage.paid, skinId)) levels->push_back({number, true});
  }
  return *levels;
}

// Not while the skin is still his to take: the home page hands out what a pass has left.
bool BattlePassSkinCondition::IsFinished() const {
  const IBattlePassInstance* pass = Pass();
  // A pass that is missing, running or has a second or more left is not over, so it goes on
  // locking.
  if (!pass || pass->IsBattlePassStarted() || pass->GetSecondsToEnd() >= 1) return false;
  if (std::ranges::any_of(LevelsWithSkin(), [pass](const Level& level) {
        return pass->CheckCanTakeReward({level.isPaid, level.number});
      }))
    return false;
  // An ended pass lets go only if the config has a trigger for it and the shop state holds its id.
  const auto& triggers = The<MainConfig>().battlePassTriggers;
  const bool hasTrigger = std::any_of(triggers.begin(), triggers.end(), [&](const BPTriggerPtr& trigger) {
    return trigger && trigger->battlePassId == battlePassId;
  });
  return hasTrigger && The<ShopState>().BattlePasses().Contains(battlePassId);
}

bool BattlePassSkinCondition::IsRewardTaken() const {
  // Without a pass there are no levels, so the null pass is not asked below.
  const auto withSkin = LevelsWithSkin();
  return std::any_of(withSkin.begin(), withSkin.end(), [&](const Level& level) {
    return Pass()->CheckRewardTaken({level.isPaid, level.number});
  });
}

std::string BattlePassSkinCondition::TextFor(const LocalizeKey& running, const LocalizeKey& waiting) const {
  return Pass() ? TextOrNothing(Pass()->IsBattlePassStarted() ? running : waiting) : "";
}

bool BattlePassSkinCondition::IsAvailableAction() const {
  // The order matters: there are levels only with a pass, so it is not null when it is asked.
  return !LevelsWithSkin().empty() && Pass()->IsBattlePassStarted() && Check();
}

void BattlePassSkinCondition::ExecuteAction() {
  if (!Pass()) return;
  const auto withSkin = LevelsWithSkin();
  // Levels count from 1 and stages from 0: level 2 scrolls to 1, and a pass without the skin
  // scrolls to 0.
  The<ISkinNavigation>().OpenBattlePass(battlePassId, withSkin.empty() ? 0 : withSkin.front().number - 1);
}

std::string VersusRewardsSkinCondition::GetDescription() const {
  if (!CanTakePart()) return TextOrNothing(descNotOpenKey);
  return IsOwned() ? "" : TextOrNothing(descRewardKey);
}

void VersusRewardsSkinCondition::ExecuteAction() { The<ISkinNavigation>().OpenEvents(); }

bool DailyLoginSkinCondition::IsTooEarly() {
  constexpr int32_t kOpensAtLocation = 2;
  // A next location of 1 is too early, 2 is not.
  return StorySoFar().GetNextLocation() < kOpensAtLocation;
}

bool DailyLoginSkinCondition::IsRunning() const {
  const auto* logins = FindThe<GameCore::Features::DailyLogin::DailyLoginFeature>();
  const auto* calendar = logins ? logins->CurrentElementConfig() : nullptr;
  // Another calendar's id does not count. Days not yet taken keep the right one running after the
  // login itself is no longer active.
  return calendar && calendar->id == dailyRewardId &&
         (logins->IsDailyLoginActive() || logins->CountUntakenDays() > 0);
}

std::string DailyLoginSkinCondition::GetTitleDescription() const {
  return IsTooEarly() || IsRunning() ? TextOrNothing(titleKey) : "";
}

std::string DailyLoginSkinCondition::GetDescription() const {
  if (IsTooEarly()) return TextOrNothing(descNotOpenKey);
  return IsRunning() ? TextOrNothing(descKey) : "";
}

void DailyLoginSkinCondition::ExecuteAction() { The<ISkinNavigation>().OpenDailyLoginPanel(); }

std::string RouletteSkinCondition::GetDescription() const { return TextOrNothing(descKey); }

}  // namespace Tovaru::Game
