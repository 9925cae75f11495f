#pragma once
#include "engine/scene/templates.h"
#include "game/ui/kit/pages/home_widget.h"
#include "game/ui/shop/offers/offer_card.h"

namespace Tovaru::Game {

// Counts an offer down, and opens its screen.
class MiniOfferController final : public engine::Component {
 public:
  void Init(const OfferActivation& activation);

  static void Fields(auto& self, auto& field) {
    field("timerText", self.timerText);
    field("button", self.button);
  }

 private:
  engine::Ref<OfferCountdown> timerText;
  engine::Ref<UIButton> button;
  engine::Subscription clicks;
};

// A button on the home page for each running offer, in its mini style.
class MiniOffersContainer final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  void UpdateOffers();

 private:
  struct Spawned {
    OfferActivation activation;
    engine::Instance button;
  };
  void SpawnMiniOffer(const RunningOffer& running);

  LazyInject<OffersManager> offers;
  std::vector<Spawned> spawned;
};

}  // namespace Tovaru::Game
