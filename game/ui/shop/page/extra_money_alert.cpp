/*
 * Shows how much of a currency is lacking for a request handed over by the router, and offers the
 * shop items that give only lacking currencies. Init reads the request, writes its texts and
 * builds the cards; PostInit starts a routine that, from the next frame on, works out the
 * shortfall anew at each currency update. While something is lacking the texts are refreshed,
 * otherwise the page goes back. Subscriptions are kept in disp and the building of cards hangs on
 * a cancel source; OnHide ends both.
 */
#include "game/ui/shop/page/extra_money_alert.h"

#include <cmath>

#include "engine/scene/templates.h"
#include "engine/ui/pointer.h"
#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

namespace {

// Those that give nothing but what is missing.
std::vector<ShopItem*> GetShopItems(const ExtraMoneyAlertData& request) {
  const auto isMissing = [&](const RewardPtr& award) {
    const std::optional<CurrencyType> currency = CurrencyOf(award.get());
    return currency && FindBy(request.dataEnough, &Price::currency, *currency);
  };
  std::vector<ShopItem*> items;
  for (ShopItem& item : The<ShopState>().ShopItems()) {
    // The first award is tested beforehand because all_of is true of an empty list.
    // PrepareItemsAsync relies on this when it dereferences the currency of that award.
    if (item.Data().FirstAward() && std::ranges::all_of(item.Data().awards, isMissing))
      items.push_back(&item);
  }
  return items;
}

}  // namespace

engine::Task<> ExtraMoneyAlert::Init() {
  const engine::Ref<ExtraMoneyAlert> self = this;
  co_await UICanvas::Init();
  co_await GetUiConfig().shopConfig.Preload();
  // The component may have gone during the two waits above, so no member is touched before this
  // test.
  if (!self) co_return;
  topContainer->Init(disp);
  request = router->GetRoutArgData(Managers::Router::RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData);
  ShowRequest();
  co_await PrepareItemsAsync();

  disp += closeButton->OnClick().Subscribe([this] { GoBack(); });
  disp += OnBack().Subscribe([this] { GoBack(); });
}

engine::Task<> ExtraMoneyAlert::PostInit() {
  StartRoutine(FollowBalance());
  return engine::Task<>::Done();
}

// The request may have been met before it was open, or since he has left it for another one. Only in the next
// frame can it be left.
engine::Routine ExtraMoneyAlert::FollowBalance() {
  co_await engine::NextFrame();
  disp += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe([this](CurrencyType) { CheckBalance(); });
  CheckBalance();
}

void ExtraMoneyAlert::GoBack() {
  // The close button, the back event and a met request all come through here, so in a tutorial
  // none of them leaves the page.
  if (!IsTutorialActive()) UICanvas::GoBack();
}

void ExtraMoneyAlert::OnHide() {
  disp.Clear();
  building.Cancel();
  cardsContainer->Disable();
}

void ExtraMoneyAlert::ShowRequest() const {
  if (request.dataEnough.empty()) return;
  const CurrencyType currency = request.dataEnough.front().currency;
  const CurrencyView* view = FindCurrencyView(currency);
  if (!view) return;
  ShowPicture(*currencyIcon, view->icon).Forget();
  // Rounded up, so that a shortfall of 0.2 is given as 1 and not as 0 while the page still stays
  // open.
  amountText->SetText(Utils::AmountUtils::ToPrettyString(std::ceil(Missing())));
  const auto [title, description] = GetShopViews().GetLocalize(currency);
  if (title.IsEmpty()) return;
  titleText->SetKey(title);
  descriptionText->SetKey(description, GameCore::Localize(view->Name()));
}

engine::Task<> ExtraMoneyAlert::PrepareItemsAsync() {
  constexpr size_t kCardsInRow = 3;
  building.Cancel();
  // Taken after the cancel, so it belongs to this run, while an earlier run still waiting for a
  // card stops at its own check.
  const engine::CancelToken own = building.Token();
  cardsContainer->Disable();

  // The earlier cards stay until all of these are there, or the panel would twitch.
  std::vector<ShopItem*> items;
  std::vector<engine::Instance> made;
  for (ShopItem* item : GetShopItems(request)) {
    if (const auto card = co_await GetShopViews().GetInstance(*CurrencyOf(item->Data().FirstAward()))) {
      card->SetActive(false);
      // Card and item are added together, so both lists keep the same length and order even when a
      // view yields no card.
      made.emplace_back(*card);
      items.push_back(item);
    }
    own.ThrowIfCancelled();
  }
  cards = std::move(made);
  engine::Object& rows = cardsContainer->GetObject();
  while (!rows.Children().empty()) rows.Child(0).Destroy();
  for (size_t i = 0; i < cards.size(); ++i) {
    // A new row is begun at every third card: 7 cards open rows at 0, 3 and 6, which then hold 3,
    // 3 and 1.
    if (i % kCardsInRow == 0) engine::Copy(*row, &rows).SetActive(true);
    cards[i].Get()->SetParent(rows.Children().back().get());
  }
  cardsContainer->Init(items);
}

double ExtraMoneyAlert::Missing() const {
  if (request.dataEnough.empty()) return 0;
  const double held = The<MetaCurrencyManager>().GetCurrency(request.dataEnough.front().currency);
  // With 100 held at the request and 50 lacking, a balance of 120 gives 100 - 120 + 50 = 30.
  // Spending meanwhile raises the result in the same way.
  double sum = request.currentCurrency - held;  // what he has gained since
  for (const Price& missing : request.dataEnough) sum += missing.value;
  return sum;
}

void ExtraMoneyAlert::CheckBalance() {
  // Further updates may arrive while the page is already leaving; they must not send it back
  // twice.
  if (request.dataEnough.empty() || IsGoingBack()) return;
  if (Missing() > 0) return ShowRequest();
  auto& pointers = The<engine::ui::Pointers>();
  const bool hasBought = FindBy(pointers.Touches(), &engine::ui::Touch::phase, engine::ui::TouchPhase::Ended);
  if (!hasBought) pointers.Startle();  // it leaves by itself
  GoBack();
}

}  // namespace Tovaru::Game
