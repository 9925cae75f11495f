/*
 * Sells a shop item for real money and shows its price and discount. A tap starts a coroutine that
 * marks the button as loading, asks for the shared cover, waits for the shop's answer, then lifts
 * the cover and raises success or failure. The cover outlives the button, so it comes off even if
 * the button has gone meanwhile.
 */
#include "game/ui/kit/purchases/real_button.h"

#include "engine/core/numbers.h"
#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/offers/offer_shop_item.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/ui/kit/pages/tab_bar.h"

namespace Tovaru::Game {

namespace {

// The loading screen that all purchases share. What is asked for while it comes or goes is done afterwards.
class PurchaseCover {
 public:
  void Want(bool isWanted) {
    wanted = isWanted;
    // A running Follow needs no second start: it compares wanted again after each transition.
    if (transitions.IsDone()) transitions = Follow();
  }

 private:
  engine::Task<> Follow() {
    using Managers::Router::LoadingScreenKeys::shop;
    The<TabSwitches>().isPurchasePending = true;
    // If the cover is unwanted while still appearing, the first pass finishes showing it and the
    // second hides it.
    while (router && shown != wanted) {
      // Set before the wait, so that a failed transition counts as made and is not repeated
      // endlessly.
      shown = wanted;
      input = shown ? router->HoldInput() : engine::Subscription();
      try {
        co_await (shown ? router->ShowLoadingScreen(shop, true) : router->HideLoadingScreen(shop));
      } catch (...) {
        engine::LogCaught("The cover of a purchase failed");
      }
    }
    The<TabSwitches>().isPurchasePending = false;
  }

  LazyInject<Managers::Router::IRouter> router;
  bool wanted = false, shown = false;
  engine::Subscription input;  // held while it is shown
  engine::Task<> transitions;
};

}  // namespace

void SaleContainer::Show(const PELX::PELXShopItem& item) const {
  constexpr float kLeastShare = 0.001f;
  const auto* offer = dynamic_cast<const GameCore::Features::Offers::OfferShopItem*>(&item);
  const float discount = offer ? offer->Discount.value_or(0) : 0;
  viewParams.Show(discount > 0 ? SaleState::Active : SaleState::NotActive);
  if (discount <= 0) return;

  // A discount of 0.25 gives 1 / 0.75, so a price of 3 was 4 before. Near a full discount the
  // factor is fixed at 1000, which avoids dividing by zero.
  const double multiplier = 1 - discount < kLeastShare ? 1000 : 1 / double(1 - discount);
  oldPrice->SetText({PELX::ReplaceLocalizedPriceWithMultiplier(&item, multiplier)});
  const std::string percent = Utils::AmountUtils::ToPrettyString(engine::RoundHalfEven(discount * 100));
  discountPercent->SetText({profitKey.IsEmpty() ? percent : GameCore::Localize(profitKey.Text(), {percent})});
}

void RealButton::Init(PELX::PELXShopItem& item, std::string info) {
  shopItem = &item;
  additionalInfo = std::move(info);
  loadingState->SetActive(false);
  disp.Clear();
  disp += button->OnClick().Subscribe([this] { BuyShopItem(this).Forget(); });
  disp += item.OnUpdated().Subscribe([this] { UpdateView(); });
  UpdateView();
}

void RealButton::UpdateView() const {
  if (!shopItem) return;
  text->SetText(shopItem->LocalizedPrice());
  if (saleContainer) saleContainer->Show(*shopItem);
}

engine::Task<> RealButton::BuyShopItem(engine::Ref<RealButton> self) {
  // The loading object doubles as the busy flag, so a second tap during a purchase does nothing.
  if (self->loadingState->IsSwitchedOn()) co_return;
  self->loadingState->SetActive(true);
  The<PurchaseCover>().Want(true);
  // Kept aside because Init may bind another item during the wait; the comparison below then
  // leaves the new item's loading state alone.
  PELX::PELXShopItem* const item = self->shopItem;
  const AsyncResult bought = co_await The<ShoppingManager>().BuyShopItem(*item, self->additionalInfo);
  The<PurchaseCover>().Want(false);
  if (!self || self->shopItem != item) co_return;  // it sells something else by now
  self->loadingState->SetActive(false);
  (bought.Success() ? self->succeeded : self->failed).Raise();
}

}  // namespace Tovaru::Game
