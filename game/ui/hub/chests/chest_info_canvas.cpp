/*
 * Shows what a chest of one tier holds at the player's location. The canvas takes the tier from
 * its rout argument and passes it to the contents view, which sets the picture and name, then the
 * chest's own rewards, then the random ones of the tier. A missing chest or an empty random list
 * is logged, and its section is hidden.
 */
#include "game/ui/hub/chests/chest_info_canvas.h"

#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "game/api/routes.h"
#include "game/meta/chests/chests_manager.h"

namespace Tovaru::Game {

engine::Task<> ChestInfoCanvas::Init() {
  co_await UICanvas::Init();
  for (const engine::Event<>* closing : {&close->OnClick(), &shade->OnClick(), &OnBack()})
    disp += closing->Subscribe([this] { GoBack(); });
  contents->Show(router->GetRoutArgData(Managers::Router::RoutArgKeys::Alerts::ChestInfoAlert::chestTier));
}

void ChestContentsView::Show(ChestTier tier) {
  const Picture picture = FindChestPicture(chestEntities, tier);
  SetShown(chestImage, picture.Exists());
  ShowPicture(*chestImage, picture).Forget();
  chestName->SetKey(engine::Format("CHEST_TIER_{0}", int32_t(tier)));

  const auto& config = The<ChestsConfig>();
  const ChestData* chest = config.GetChest(The<ChestsManager>().GetLocationChestId(tier));
  const std::span<const RewardPtr> random = config.GetRandomRewards(tier);
  if (!chest)
    DebugUtils::Error("ChestInfoCanvas", engine::Format("No chest here has the tier {0}", int32_t(tier)));
  if (random.empty())
    DebugUtils::Warning("ChestInfoCanvas",
                        engine::Format("The tier {0} has no random rewards", int32_t(tier)));
  ShowChest(chest);
  ShowResources(random);
}

void ChestContentsView::ShowChest(const ChestData* chest) const {
  cards->SetActive(chest && !chest->rarities.empty());
  gold->SetActive(false);
  if (!chest) return;
  for (const auto* row : cards->AllBelow<ChestInfoCardController>(true)) row->Init(*chest);
  // Only the first reward in soft currency is shown. The gold was hidden above, so a chest without
  // such a reward does not keep the amount of an earlier tier.
  for (const RewardPtr& reward : chest->rewards) {
    const auto* money = dynamic_cast<const CurrencyReward*>(reward.get());
    if (!money || money->currency != CurrencyType::Soft) continue;
    goldAmount->SetText(RewardAmountText(money->amount));
    return gold->SetActive(true);
  }
}

void ChestContentsView::ShowResources(std::span<const RewardPtr> rewards) {
  resources->SetActive(!rewards.empty());
  engine::Object& pattern = resourceTemplate->GetObject();
  // Rows are copied only when there are too few, and are never removed: after a tier with 3
  // rewards, one with 2 uses two rows again and hides the third.
  while (spawnedResources.size() < rewards.size())
    spawnedResources.emplace_back(
        &engine::Copy(pattern, pattern.Parent()).Get<ChestInfoResourceController>());
  for (size_t i = 0; i < spawnedResources.size(); ++i) {
    SetShown(spawnedResources[i], i < rewards.size());
    if (i < rewards.size()) spawnedResources[i]->Init(rewards[i].get());
  }
}

}  // namespace Tovaru::Game
