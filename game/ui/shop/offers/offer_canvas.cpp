/*
 * Opens the screen for the offer id found in the route, fills the card and background from the
 * running offer, and goes back once that offer has ended. OnHide undoes this and reports the
 * closing to the offers manager.
 */
#include "game/ui/shop/offers/offer_canvas.h"

#include "game/api/routes.h"

namespace Tovaru::Game {

engine::Task<> OfferCanvas::Init() {
  co_await UICanvas::Init();
  offerId = router->GetRoutArgData(Managers::Router::RoutArgKeys::Hub::Offer::offerId);
  const std::optional<RunningOffer> running = offers->FindRunning(offerId);
  isOpen = true;
  isOver = !running;
  for (const auto* closing : {&close->OnClick(), &OnBack()}) disp += closing->Subscribe([this] { GoBack(); });
  // The event is just a cue: this offer is looked up again by its id, so the end of another one
  // leaves the screen open.
  disp += offers->OnEnded().Subscribe([this] {
    isOver = !offers->FindRunning(offerId);
    LeaveIfOver();
  });
  topBar->Init(disp);
  card->GetObject().SetActive(running.has_value());
  // The card stays hidden and isOver is already true, so LeaveIfOver, called on later frames,
  // closes the screen.
  if (!running) co_return;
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
  // The controller must get OnHide while its object still exists, hence before Release.
  if (auto* controller =
          background.Get() ? background.Get()->Find<OfferAlertBackgroundController>() : nullptr)
    controller->OnHide();
  background.Release();
}

void OfferCanvas::LeaveIfOver() {
  if (isOver && !router->IsOrderLoading()) GoBack();  // which it cannot while it is still opening
}

void OfferCanvas::OnHide() {
  // A second call, or one before Init has set isOpen, does nothing, so OfferClosed is reported
  // once per opening.
  if (!std::exchange(isOpen, false)) return;
  disp.Clear();
  ReleaseBackground();
  if (offers) offers->OfferClosed(offerId);
}

}  // namespace Tovaru::Game
