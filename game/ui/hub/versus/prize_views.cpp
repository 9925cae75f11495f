/*
 * Shows the prizes of a clans' war: the contents of a chest, a castle skin that comes with it, and
 * the cards of single rewards. IsOldSkin decides for both skins and cards whether a prize is one
 * the player had before; a skin is then greyed and a card hidden. A tap on a skin runs a coroutine
 * that opens the skin's screen above the alerts and gives it back its own order when it is left.
 */
#include "game/ui/hub/versus/prize_views.h"

#include "engine/ui/canvas.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/router/router.h"
#include "framework/ui/widgets/loaders.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {

namespace {

// One that the player had before: a prize brings him nothing with it.
bool IsOldSkin(const Clans::IVersusEventRewardConfig& reward) {
  // The cast to a reference would throw for another class, so it comes after the pointer check. A
  // skin marked as new does not count as old, though the player owns it by now.
  const auto* skin = VersusReward::As<CastleSkinReward>(reward);
  return skin && !dynamic_cast<const VersusReward&>(reward).isNew &&
         The<UnitSkinManager>().Invoker().IsOwned(skin->skinId);
}

}  // namespace

void ClansVersusChestInfoAlertCanvas::ProcessShow() {
  NoticeAlertController::ProcessShow();
  const auto& rewards = Payload().ChestEntity.Rewards;
  // Only the first reward is looked at. An empty list, or a first reward that is no chest, shows
  // the default tier.
  const auto* first = rewards.empty() ? nullptr : VersusReward::As<ChestReward>(*rewards.front());
  contents->Show(first ? first->chestTier : ChestTier{});
}

void VersusCastleSkinViewController::Initialize(const Clans::VersusChest& shown) {
  VersusEventChestViewController::Initialize(shown);
  // Hidden first, so that a chest without a skin shows none left from an earlier call.
  skinInfo->GetObject().SetActive(false);
  for (const auto& reward : chest.Rewards) {
    const auto* skin = VersusReward::As<CastleSkinReward>(*reward);
    if (!skin) continue;
    const bool isOwned = IsOldSkin(*reward);
    skinInfo->GetObject().SetActive(true);
    skinIcon->SetColor(isOwned ? disableColor : enableColor);
    acceptedRewardIcon->SetActive(isOwned);
    // The id is copied, as the tap comes long after this loop. With several skins the last one
    // wins, since each replaces the subscription before it.
    taps = skinInfo->OnClick().Subscribe([this, id = skin->skinId] {
      // A second tap does nothing while the screen of the first is still open.
      if (visit.IsDone()) visit = ShowSkinAbove(id);
    });
  }
}

// Routed screens lie below the clans' pages and alerts, so this one is lifted for as long as it is open.
engine::Task<> VersusCastleSkinViewController::ShowSkinAbove(std::string skinId) {
  using namespace Managers::Router;
  constexpr int32_t kAboveAlerts = 1000;
  auto& backPress = The<GameCore::Features::BackPress::BackPressFeature>();
  const auto model = std::make_shared<CastleSkinItemViewModel>(std::move(skinId));
  model->SetActionState(false);
  const RoutArgs arguments{RoutArgKeys::Alerts::SkinAlert::modelItem(model)};
  const RoutRef screen = co_await The<IRouter>().GoToAsync(RoutKeys::Alerts::skinAlert,
                                                           LoadingScreenKeys::loading, false, arguments);
  // Nothing has been changed yet, so a screen that failed to open needs no undoing.
  if (!screen) co_return;
  const int32_t order = screen->Canvas().Order();
  screen->SetSortOrder(kAboveAlerts);
  screen->CanvasGroup().SetAlpha(0);
  GameCore::FadeTo(screen->CanvasGroup(), 1);
  // The back key would otherwise close what lies below it.
  const engine::Subscription backKey = backPress.AddListener([screen] {
    if (screen) screen->RequestBack();
    return true;
  });
  // The coroutine holds backKey during this wait, so the back key is released once the screen is
  // left.
  co_await The<INavigation>().WaitUntilLeft(RoutKeys::Alerts::skinAlert);
  if (screen) screen->SetSortOrder(order);
}

void ChestRewardChestContainer::Show(const RewardChestData& data) {
  if (const ChestData* opened = The<ChestsConfig>().GetChest(data.keyReward))
    ShowPicture(*icon, FindChestPicture(chestEntities, opened->tier)).Forget();
}

// A card without chest data is hidden and keeps its old contents; an old skin hides it too.
void VersusRewardCardView::SetData(const Clans::IVersusEventRewardConfig& reward) {
  const auto card = The<ChestsManager>().GetRewardChestData(VersusReward::As(reward));
  GetObject().SetActive(card && !IsOldSkin(reward));
  if (card) GetObject().Get<ChestRewardItem>().SetRewardData(*card);
}

}  // namespace Tovaru::Game
