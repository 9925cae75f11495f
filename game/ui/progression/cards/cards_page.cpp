/*
 * Runs the page of cards and the view opened over it to show one card or confirm a purchase.
 * CardsCanvas turns its containers' events into requests: Confirm hands the check and the opening
 * of the view to BuyOrOffer, and OpenDetail packs the card, the price and both containers into the
 * route's arguments. CardsAdditionalCanvas reads that request in Init and draws it. On accept it
 * calls back into the page's collection, which makes the purchase.
 */
#include "game/ui/progression/cards/cards_page.h"

#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

using CardRequest = CardsAdditionalCanvasType;

engine::Task<> CardsCanvas::Init() {
  co_await UICanvas::Init();
  auto& wallet = The<MetaCurrencyManager>();
  currencyContainer->Init();
  collection->Init();
  equipped->Init();
  InitCheat(addCrystalsButton, CurrencyType::Hard);
  InitCheat(addSoftButton, CurrencyType::Soft);

  const auto showCard = [this](CardInfo& card) {
    OpenDetail(CardRequest::DetailedCardInfo, &card, {}).Forget();
  };
  disp += OnBack().Subscribe([this] { GoBack(); });
  disp += close->OnClick().Subscribe([this] { GoBack(); });
  disp += collection->OnCardClick().Subscribe([this](CardInfo& card) { equipped->EquipCard(card); });
  disp += collection->OnCardLongClick().Subscribe(showCard);
  disp += collection->OnBuyCardClick().Subscribe(
      [this] { Confirm(CardRequest::AcceptBuyCard, nullptr, cards->CheckBuyRandomCard()); });
  disp += collection->OnLevelUpCardClick().Subscribe(
      [this](CardInfo& card) { Confirm(CardRequest::AcceptLevelUp, &card, cards->CheckLevelUp(card)); });
  disp += equipped->OnCardLongClick().Subscribe(showCard);
  disp += equipped->OnChanged().Subscribe([this] { collection->UpdateView(); });
  disp += wallet.OnCurrencyUpdated().Subscribe([this](CurrencyType) {
    // Changes to the wallet are not drawn while the page is inactive.
    if (!IsActive()) return;
    collection->UpdateView();
    equipped->UpdateView();
  });
}

// Outside debug mode the button is hidden and gets no handler; in debug mode each click adds 500
// of the given currency.
void CardsCanvas::InitCheat(const engine::Ref<UIButton>& button, CurrencyType type) {
  constexpr double kAmount = 500;
  const bool isDebug = The<MainConfig>().debugMode;
  SetShown(button, isDebug);
  if (isDebug)
    disp += button->OnClick().Subscribe([type] { The<MetaCurrencyManager>().AddCurrency(type, kAmount); });
}

void CardsCanvas::Confirm(CardRequest type, CardInfo* card, const PurchaseCheck& check) {
  // The lambda holds references to this call's parameters, so it must run before Confirm returns.
  BuyOrOffer(check, "", [&] { OpenDetail(type, card, check.price).Forget(); });
}

// The price comes by value because the coroutine may outlive the check it was taken from.
engine::Task<> CardsCanvas::OpenDetail(CardRequest type, CardInfo* card, Price price) {
  using namespace Managers::Router;
  RoutArgs arguments{RoutArgKeys::Alerts::CardDetail::request({type, card, price, collection, equipped})};
  try {
    // A double tap would ask twice, and the second time for what has been done by then.
    if (!router->IsOrderLoading())
      co_await router->GoToAsync(RoutKeys::Alerts::cardDetail, {}, false, std::move(arguments));
  } catch (...) {
    // The callers forget the task, so a failure has to end here; the page simply stays as it was.
    engine::LogCaught("The card's details did not open");
  }
}

engine::Task<> CardsAdditionalCanvas::Init() {
  co_await UICanvas::Init();
  request = router->GetRoutArgData(Managers::Router::RoutArgKeys::Alerts::CardDetail::request);
  ShowRequest();
  const auto close = [this] { GoBack(); };
  disp += OnBack().Subscribe(close);
  disp += closeButton->OnClick().Subscribe(close);
  disp += shade->OnClick().Subscribe(close);
  disp += acceptButton->OnClick().Subscribe([this] { Accept(); });
}

void CardsAdditionalCanvas::ShowRequest() const {
  const CardInfo* card = request.card;
  const bool isLevelUp = request.type == CardRequest::AcceptLevelUp;
  // A missing card stands for the purchase of one not yet known: the mystery card takes its place,
  // and the method returns before anything reads `card`.
  SetShown(cardViewItem, card != nullptr);
  SetShown(mysteryCard, card == nullptr);
  SetShown(propertyValuesText, card != nullptr);
  SetShown(acceptButton, request.type != CardRequest::DetailedCardInfo);
  acceptButton->SetCurrency(request.price.currency);
  acceptButton->SetPrice(request.price.value);
  if (!card) {
    heading->SetKey("CARDS_NEW");
    return description->SetKey("CARDS_NEW_INFO");
  }
  cardViewItem->ShowCard(request.card);
  heading->SetKey(card->Name());
  propertyValuesText->SetText(isLevelUp ? CardGainText(*card) : engine::Format("+{0}", card->Value()));
  const UnitPropertyView* view = The<MetaState>().PropertiesConfig().FindProperty(card->PropertyKey());
  if (isLevelUp) {
    // Names the level being bought: a card at level 3 passes 4.
    description->SetKey("CARDS_LEVEL_UP_INFO", card->Level() + 1);
  } else {
    // A property without a view in the config leaves only the card's name to show.
    description->SetKey(view ? view->descriptionKey.Text() : card->Name());
  }
}

void CardsAdditionalCanvas::Accept() {
  const CardsAdditionalCanvasData accepted = std::exchange(request, {});  // a second tap finds nothing
  // The emptied request holds no containers, so a repeated call skips both purchases and the
  // redraw and only goes back.
  if (accepted.collection) {
    if (accepted.type == CardRequest::AcceptBuyCard) accepted.collection->BuyCard();
    if (accepted.type == CardRequest::AcceptLevelUp) accepted.collection->LevelUpCard(*accepted.card);
  }
  // The card just levelled may stand in one of the slots.
  if (accepted.equipped) accepted.equipped->UpdateView();
  GoBack();
}

}  // namespace Tovaru::Game
