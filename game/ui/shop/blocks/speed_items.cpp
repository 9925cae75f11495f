/*
 * Offers packages of time at double speed, each for a price or for an ad. The container hands the
 * configured packages to the items below it by index, and each item picks its button by the cost.
 * Afterwards the container only decides what is visible, anew in each frame, as the time left and
 * the tutorial can change while the page is open.
 */
#include "game/ui/shop/blocks/speed_items.h"

#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/api/battle.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

// A package needs both a cost and a time, so the shorter list sets the number: 4 costs and 3 times
// make 3 packages.
size_t CountSpeedPackages(const BattleRewardConfig& config) {
  return std::min(config.speedX2Cost.size(), config.speedX2Time.size());
}

}  // namespace

bool IsSpeedEpisodeComplete() {
  const auto episodes = The<IGameState>().TutorialEpisodes();
  const auto at =
      std::ranges::find(episodes, The<BattleRewardConfig>().x2TutorialBlockId, &TutorialEpisodeInfo::id);
  // An episode that is not in the list cannot hold anything back, so it counts as complete.
  return at == episodes.end() || at->isComplete;
}

// The package indexes both config lists unchecked, so it must be below CountSpeedPackages, as the
// container ensures.
void SpeedItemController::Init(int32_t package, engine::Ref<TipsAnimationContainer> tips) {
  const auto& config = The<BattleRewardConfig>();
  const bool isSold = config.speedX2Cost[size_t(package)] > 0;
  OnHide();
  const int64_t seconds = config.speedX2Time[size_t(package)];
  timeText->SetText(TextOf(seconds, Modificator::ToUpper));
  // Captured by value, since the subscriptions keep a copy after Init has returned.
  const auto tell = [this, seconds] {
    GameCore::ShowToast(GameCore::NotificationType::Information,
                        GameCore::Localize("SHOP_SPEED_ADDED", {TextOf(seconds, Modificator::DontModify)}));
  };
  SetShown(adsButton, !isSold);
  SetShown(hardButton, isSold);
  if (isSold) {
    hardButton->Init([package] { return The<ShoppingManager>().CheckBuySpeed(package); },
                     [package] { The<ShoppingManager>().BuySpeed(package); });
    disp += hardButton->OnSuccess().Subscribe(tell);
  } else {
    adsButton->Init("speed_boost_shop_0", std::move(tips), AdsStatesType::BattleSpeed);
    disp += adsButton->OnSuccess().Subscribe([package, tell] {
      // The ad button brings no time by itself, so it is added here, before the toast. A priced
      // package goes through ShoppingManager, and success only shows the toast.
      The<BattleSpeedInfo>().AddTime(The<BattleRewardConfig>(), package);
      tell();
    });
  }
}

void SpeedItemController::OnHide() {
  disp.Clear();
  adsButton->Disable();
  adsButton->Dispose();
  hardButton->Disable();
}

std::string SpeedItemController::TextOf(int64_t seconds, Modificator letters) const {
  const int32_t hours = Utils::DateUtils::SecondsToFullHours(double(seconds));
  // Only one unit is shown: 7200 seconds give 2 with the hours key, while 1800 hold no full hour
  // and give 30 with the minutes key.
  const int32_t number = hours > 0 ? hours : Utils::DateUtils::SecondsToFullMinutes(double(seconds));
  return GameCore::Localize((hours > 0 ? hoursKey : minutesKey).Text(), {number}, letters);
}

void SpeedItemContainer::Init() {
  const auto& config = The<BattleRewardConfig>();
  buttons = GetObject().AllBelow<SpeedItemController>(true);
  for (size_t i = 0; i < std::min(buttons.size(), CountSpeedPackages(config)); ++i)
    buttons[i]->Init(int32_t(i), tips);
  UpdateView();
}

void SpeedItemContainer::OnHide() const {
  for (SpeedItemController* button : buttons) button->OnHide();
}

void SpeedItemContainer::UpdateView() const {
  const auto& config = The<BattleRewardConfig>();
  const bool hasTime = The<BattleSpeedInfo>().Timer() > 0;  // then none is given for an ad
  GetObject().SetActive(config.useSpeedX2Timer && IsSpeedEpisodeComplete() &&
                        The<ICommonConditionManager>().IsVisibleSpeedButton());
  for (size_t i = 0; i < buttons.size(); ++i)
    buttons[i]->GetObject().SetActive(i < CountSpeedPackages(config) &&
                                      (config.speedX2Cost[i] > 0 || !hasTime));
}

}  // namespace Tovaru::Game
