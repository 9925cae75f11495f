/*
 * Keeps one home page button for each running offer whose mini style is known. InitOnHome
 * subscribes to changes of the offers and does a first update; UpdateOffers then compares the
 * spawned buttons with the running offers, and a click on a button opens the offer's screen.
 */
#include "game/ui/shop/offers/mini_offers.h"

#include "foundation/base/logger.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

void MiniOfferController::Init(const OfferActivation& activation) {
  timerText->Show(activation);
  // The id is copied, since the click comes long after the activation passed in here may be gone.
  clicks = button->OnClick().Subscribe([id = activation.Id] {
    using namespace Managers::Router;
    The<IRouter>().GoTo(RoutKeys::Hub::offer, LoadingScreenKeys::loading, false,
                        {RoutArgKeys::Hub::Offer::offerId(id)});
  });
}

void MiniOffersContainer::InitOnHome(engine::Bag& disp) {
  disp += offers->OnChanged().Subscribe([this] { UpdateOffers(); });
  UpdateOffers();
}

void MiniOffersContainer::UpdateOffers() {
  // Also drops the button of an offer that has ended and started again. This must come first: the
  // loop below compares ids only and would take the old button for the new run.
  std::erase_if(spawned, [this](const Spawned& each) {
    const std::optional<RunningOffer> running = offers->FindRunning(each.activation.Id);
    return !running || !running->activation.IsSameRun(each.activation);
  });
  for (const RunningOffer& running : offers->Running()) {
    auto showsIt = [&running](const Spawned& each) { return each.activation.Id == running.activation.Id; };
    if (std::none_of(spawned.begin(), spawned.end(), showsIt)) SpawnMiniOffer(running);
  }
}

void MiniOffersContainer::SpawnMiniOffer(const RunningOffer& running) {
  const MixedOffer& offer = *running.offer;
  const auto* style = GetShopViews().GetMiniOfferStyleConfig(offer.MiniStyleId);
  // Nothing is added to spawned, so the warning comes again at each update while the offer runs.
  if (!style) {
    return DebugUtils::Warning("MiniOffersContainer", engine::Format("{0} has the unknown mini style \"{1}\"",
                                                                     offer.Id, offer.MiniStyleId));
  }
  engine::Object& button = engine::Instantiate(style->offerStyleTemplate, &GetObject());
  spawned.push_back({running.activation, engine::Instance(button)});
  button.Get<MiniOfferController>().Init(running.activation);
}

}  // namespace Tovaru::Game
