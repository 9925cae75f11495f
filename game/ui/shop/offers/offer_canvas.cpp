#include "game/ui/shop/offers/offer_canvas.h"

#include "game/api/routes.h"

namespace Tovaru::Game {

engine::Task<> OfferCanvas::Init() {
  co_await UICanvas::Init();
  offerId = router->GetRoutArgData(Managers::Router::RoutArgKeys::Hub::Offer::offerId);
  Open();
}

// The router only shows a screen that the player comes back to.
void OfferCanvas::OnActivated() {
  if (!isOpen && !offerId.empty()) Open();
}

void OfferCanvas::Open() {
  const std::optional<RunningOffer> running = offers->FindRunning(offerId);
  isOpen = true;
  isOver = !running;
  for (const auto* closing : {&close->OnClick(), &OnBack()}) disp += closing->Subscribe([this] { GoBack(); });
  disp += offers->OnEnded().Subscribe([this] {
    isOver = true;
    LeaveIfOver();
  });
  topBar->Init(disp);
  card->GetObject().SetActive(running.has_value());
  if (!running) return;
  ShowBackground(*running);
  card->Init(*running);
}

void OfferCanvas::ShowBackground(const RunningOffer& running) {
  ReleaseBackground();
  const auto* style = FindOfferStyle(*running.offer);
  if (!style || style->alertBackgroundContainer.empty()) return;
  background = engine::Instance(engine::Instantiate(style->alertBackgroundContainer, backgroundPoint.Get()));
  if (auto* controller = background.Get()->Find<OfferAlertBackgroundController>())
    controller->SetViewRewards(running.rewards);
}

void OfferCanvas::ReleaseBackground() {
  if (auto* controller =
          background.Get() ? background.Get()->Find<OfferAlertBackgroundController>() : nullptr)
    controller->OnHide();
  background.Release();
}

// Going back closes whatever is on top, so it waits for its turn.
void OfferCanvas::LeaveIfOver() {
  if (isOver && !router->IsOrderLoading() && router->CurrentRout().Get().Get() == this) GoBack();
}

void OfferCanvas::OnHide() {
  if (!std::exchange(isOpen, false)) return;
  disp.Clear();
  ReleaseBackground();
  if (offers) offers->OfferClosed(offerId);
}

}  // namespace Tovaru::Game
