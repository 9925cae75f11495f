/*
 * Fills a card from a running offer: price, reward tiles, texts, colours and countdown. The
 * strip's rows call Init again on a card that has shown another offer, so the buy button and the
 * reward factories are cleared before they are filled. The style is looked up once and may be
 * null; painting is then skipped and the texts do without the style's own description.
 */
#include "game/ui/shop/offers/offer_card.h"

#include "foundation/base/logger.h"
#include "framework/time/time_module.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

using Shop::UI::OfferStyleConfig;

const OfferStyleConfig* FindOfferStyle(const MixedOffer& offer) {
  const OfferStyleConfig* style = GetShopViews().GetOfferStyleConfig(offer.StyleId);
  if (!style)
    DebugUtils::Warning("Offers",
                        engine::Format("{0} has the unknown style \"{1}\"", offer.Id, offer.StyleId));
  return style;
}

void OfferCountdown::Show(const OfferActivation& activation) {
  endTime = activation.EndTime();
  // Forgetting the last written second makes OnFrame write at once, even if another offer was
  // shown within the same second.
  shownAt.reset();
  OnFrame();
}

void OfferCountdown::OnFrame() {
  const int64_t now = engine::The<Chronometer::TimeModule>().TotalTime();
  // Nothing is written before Show has set an end, and then just when the clock's value changes.
  // With an end of 160, the first frame at 100 writes the text for 60 seconds, further frames at
  // 100 return here, and 101 writes 59.
  if (!endTime || std::exchange(shownAt, now) == now) return;
  GetObject().Get<engine::ui::Label>().SetText(CountdownText(double(*endTime) - double(now)));
}

void BaseOfferController::Init(const RunningOffer& running) {
  const OfferStyleConfig* style = FindOfferStyle(*running.offer);
  ShowPrice(running);
  ShowRewards(running);
  ShowTexts(running, style);
  if (style) Paint(*style);
  timerText->Show(running.activation);
}

void BaseOfferController::ShowPrice(const RunningOffer& running) const {
  // The button is disposed of first because the next offer on this card may have no shop item, in
  // which case it is hidden and not initialised again.
  realBuyButton->Dispose();
  realBuyButton->GetObject().SetActive(running.shopItem);
  if (running.shopItem) realBuyButton->Init(*running.shopItem, running.activation.Id);
}

void BaseOfferController::ShowRewards(const RunningOffer& running) const {
  // The former offer may have used another factory than the one chosen below, so all of them are
  // emptied, not just the chosen one.
  for (const OfferFabricData& each : rewardFactory) {
    if (each.fabric) each.fabric->ReleaseAllRewards();
  }
  const auto* chosen = FindBy(rewardFactory, &OfferFabricData::fabricRewardType, running.offer->FabricReward);
  if (!chosen || !chosen->fabric) return DebugUtils::Error("BaseOfferController", "fabric is null");
  for (const RewardPtr& reward : running.rewards) chosen->fabric->GetRewardController(*reward);
}

void BaseOfferController::ShowTexts(const RunningOffer& running, const OfferStyleConfig* style) const {
  const MixedOffer& offer = *running.offer;
  const bool hasOwnWords = style && !style->descriptionKey.IsEmpty();
  offerNameText->SetTextParams(LocalizeKey(offer.Name));
  if (offerDescText) {
    // A description equal to the name would show the same words twice, so it is hidden.
    offerDescText->GetObject().SetActive(offer.Description != offer.Name);
    offerDescText->SetKey(offer.Description);
  }
  const auto* hero = FindReward<HeroReward>(running.rewards);
  const bool isNewHero = hero && !The<HeroesManager>().CheckOpenHero(hero->heroKey);
  // The new-hero mark gives way to the style's own words, and a template without customDescText
  // does not show it at all.
  if (offerNewHero) offerNewHero->SetActive(isNewHero && !hasOwnWords && customDescText);
  if (!customDescText) return;
  (customTag ? *customTag : customDescText->GetObject()).SetActive(hasOwnWords);
  if (hasOwnWords) customDescText->SetKey(style->descriptionKey.Text());
}

void BaseOfferController::Paint(const OfferStyleConfig& style) const {
  if (!isAlert) offerNameText->SetColor(style.offerNameTextColor);
  if (offerDescText) offerDescText->SetColor(style.offerDescTextColor);
  if (backgroundImage) ShowPicture(*backgroundImage, style.backgroundImage).Forget();
  if (directBackgroundImage) directBackgroundImage->SetColor(style.alertBackgroundColor);
}

}  // namespace Tovaru::Game
