#include "game/ui/shop/offers/offers_container.h"

#include "engine/ui/pointer.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/shop/offers/offer_card.h"

namespace Tovaru::Game {

void OffersContainer::Init(engine::Bag& disp) {
  disp += offers->OnChanged().Subscribe([this] { Follow(); });
  disp += The<HeroesManager>().OnOpenHero().Subscribe([this] { scroller->Reload(); });  // one may be offered
  shown.clear();  // crystals may be worth more gold than when the cards were bound
  UpdateOffers();
}

void OffersContainer::Follow() {
  const std::string before = First();
  const bool wasScrolled = !before.empty() && scroller->Position() > 0;
  UpdateOffers();
  if (First() == before && !wasScrolled) return;
  // Another one lies there, as the strip begins anew; or that has come or gone, and all below it has jumped.
  The<engine::ui::Pointers>().LetGoOf(GetObject());
  StartleWhoSees(*this);
}

void OffersContainer::UpdateOffers(std::string_view offerToShowId) {
  std::vector<RunningOffer> next = offers->Running();
  if (!offerToShowId.empty())
    std::erase_if(next, [&](const RunningOffer& each) { return each.offer->Id != offerToShowId; });
  GetObject().SetActive(!next.empty());

  auto isSameRun = [](const RunningOffer& a, const RunningOffer& b) {
    return a.activation.IsSameRun(b.activation);
  };
  if (!shown.empty() && std::equal(next.begin(), next.end(), shown.begin(), shown.end(), isSameRun))
    return scroller->SetPosition(0);
  shown = std::move(next);
  scroller->SetSource({.count = [this] { return int32_t(shown.size()); },
                       .bind =
                           [this](engine::ui::ListRow& row) {
                             row.Get<BaseOfferController>().Init(shown[size_t(row.Index())]);
                           }});
}

}  // namespace Tovaru::Game
