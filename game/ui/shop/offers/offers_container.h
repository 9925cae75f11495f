#pragma once
#include "engine/ui/recycling_list.h"
#include "game/meta/offers/offers_manager.h"

namespace Tovaru::Game {

// The shop's strip of all running offers. It hides itself when there is none.
class OffersContainer final : public engine::Component {
 public:
  void Init(engine::Bag& disp);  // of its screen; it follows the offers for as long as that lasts
  void UpdateOffers(std::string_view offerToShowId = {});  // with an id: only that one

  static void Fields(auto& self, auto& field) { field("scroller", self.scroller); }

 private:
  void Follow();
  std::string First() const { return shown.empty() ? "" : shown.front().activation.Id; }

  engine::Ref<engine::ui::RecyclingList> scroller;
  LazyInject<OffersManager> offers;
  std::vector<RunningOffer> shown;
};

}  // namespace Tovaru::Game
