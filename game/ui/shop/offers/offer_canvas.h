/*
 * Declares the screen of a single offer, which remembers that its offer is over instead of
 * reacting to the event alone. Going back is held off while the router loads, so the check is
 * repeated on each frame.
 */
#pragma once
#include "engine/scene/templates.h"
#include "framework/router/rout_container.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/shop/offers/offer_backgrounds.h"
#include "game/ui/shop/offers/offer_card.h"

namespace Tovaru::Game {

// One offer over the home page, before the background of its style. It leaves when the offer ends.
class OfferCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnFrame() override { LeaveIfOver(); }
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    field("backgroundPoint", self.backgroundPoint);
    field("card", self.card);
    field("topBar", self.topBar);
    field("close", self.close);
  }

 private:
  void ShowBackground(const RunningOffer& running);
  void ReleaseBackground();
  void LeaveIfOver();

  engine::Ref<engine::Object> backgroundPoint;
  engine::Ref<BaseOfferController> card;
  engine::Ref<BattleHubTopContainer> topBar;
  engine::Ref<UIButton> close;

  LazyInject<OffersManager> offers;
  std::string offerId;
  // Holds the instantiated background; its controller is told to hide before this is released.
  engine::Instance background;
  // isOpen lets the clean-up run once; isOver waits for the router to be free.
  bool isOpen = false, isOver = false;
};

}  // namespace Tovaru::Game
