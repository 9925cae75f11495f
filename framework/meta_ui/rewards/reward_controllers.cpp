/*
 * Fills the views of rewards. SetReward stores the reward and its look, then calls the virtual
 * UpdateView, where derived classes run the base part first and add their amount or icon.
 * SpawnRewardViews makes a new view for each reward that has a look of the wanted type and passes
 * both to SetReward.
 */
#include "framework/meta_ui/rewards/reward_controllers.h"

#include "engine/scene/templates.h"
#include "foundation/base/amounts.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore::Features::Rewards {

void DecorController::SetDecorationsActive(bool isActive) {
  for (const auto& decoration : decorations) decoration->SetActive(isActive);
}

void BaseRewardController::OnCreated() {
  if (questionButton) bag += questionButton->OnClick().Subscribe([this] { ProcessQuestionButtonClick(); });
}

void BaseRewardController::SetReward(std::shared_ptr<const IReward> shown, const RewardViewConfig& config) {
  // Reward and look are stored before UpdateView, because the overrides read them back through
  // Reward() and the base part through `viewConfig`.
  reward = std::move(shown);
  viewConfig = config;
  UpdateView();
}

void BaseRewardController::UpdateView() {
  // These parts are optional, so each is tested. The mark and the button follow the same flag.
  if (questionMarkGraphics) questionMarkGraphics->SetActive(viewConfig.enableQuestionButton);
  if (questionButton) questionButton->SetInteractable(viewConfig.enableQuestionButton);
  if (decorController) decorController->SetDecorationsActive(viewConfig.enableDecorations);
}

void NumericRewardController::UpdateView() {
  BaseRewardController::UpdateView();
  // The cast gives null for no reward as well as for one without an amount; the label is then
  // emptied, which also clears the text of a reused view. An amount of 50 with multiplier 2 is
  // passed on as 100.
  const auto* counted = dynamic_cast<const IRewardWithAmount*>(Reward());
  countLabel->SetText(counted ? Utils::AmountUtils::ToPrettyString(counted->Amount() * counted->Multiplier(),
                                                                   false, "{0:0.##}{1}")
                              : "");
}

void IdRewardController::UpdateView() {
  BaseRewardController::UpdateView();
  const auto* numbered = dynamic_cast<const IRewardWithId*>(Reward());
  // Keeps the index within the list: with three icons, ids 0 to 2 pass and -1 or 3 do not.
  if (numbered && numbered->Id() >= 0 && size_t(numbered->Id()) < icons.size())
    icons[size_t(numbered->Id())]->SetActive(true);
}

void SpawnRewardViews(const RewardSet& rewards, std::string_view viewType, engine::Object& parent) {
  const auto* feature = FindThe<RewardsFeature>();
  for (const auto& reward : rewards.Rewards) {
    // Without the feature there is no look for any reward, so nothing is made.
    const RewardViewConfig* config = feature ? feature->GetRewardViewConfig(*reward, viewType) : nullptr;
    if (config)
      engine::Instantiate(config->view, &parent).Get<BaseRewardController>().SetReward(reward, *config);
  }
}

void DeclareRewards() {
  The<FeatureCatalogue>().Add<RewardsFeature, RewardsFeatureConfig>(FeatureDependencyType::Rewards);
  auto& types = The<engine::ComponentTypes>();
  types.Add<DecorController>("DecorController");
  types.Add<BaseRewardController>("BaseRewardController");
  types.Add<NumericRewardController>("NumericRewardController");
  types.Add<IdRewardController>("IdRewardController");
}

}  // namespace Tovaru::GameCore::Features::Rewards
