/*
 * Picks pictures for money and shows what the player's status adds to a pack.
 */
#include "game/ui/shop/cards/card_parts.h"

#include "engine/core/numbers.h"
#include "game/core/asset_config.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

Picture GetMoneyPicture(const BaseReward& money) {
  const std::optional<CurrencyType> currency = CurrencyOf(&money);
  if (!currency) return {};
  // The picture for the amount goes first, then the icon of the currency. If there is neither, the
  // result is empty and callers must cope with that.
  if (Picture heap = BaseRewardExtension::GetSpriteRewardIcon(&money); heap != Picture()) return heap;
  const CurrencyView* view = FindCurrencyView(*currency);
  return view ? view->icon : Picture();
}

engine::Task<> CurrencyIconByCountContainer::InitAsync(const BaseReward& money) {
  return ShowPicture(*icon, GetMoneyPicture(money));
}

void PlayerStatusBonusController::Init(const ShopItemData& item) {
  const StatusInfo& status = The<ShopState>().Status();
  const auto* view = AssetConfig<PlayerStatus::PlayerStatusViewConfig>().Find(status.CurrentStatus());
  const auto* money = dynamic_cast<const CurrencyReward*>(item.FirstAward());
  // Past the return below, view and money are used unchecked, so both belong to this condition. A
  // first award that is missing or not money leaves money null and hides the bonus.
  const bool isShown = status.CurrentStatus() != StatusType::None && status.CurrentItem() && view && money;
  GetObject().SetActive(isShown);
  if (!isShown) return;

  // Only the surplus is shown: a pack of 100 that comes to 120 reads "+20".
  const double bonus = The<ShoppingManager>().AmountInPack(*money) - money->amount;
  bonusText->SetText(engine::Format("+{0}", engine::Saturate<int64_t>(bonus)));
  bonusText->SetColor(view->upperText);
  bonusBg->SetColor(view->bonusBackground);
  ShowPicture(*playerStatusImage, view->sprite).Forget();
}

}  // namespace Tovaru::Game
