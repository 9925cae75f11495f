/*
 * Fills rows of shop cards from a list of items and keeps the bound ones for updates, the tutorial
 * and unbinding. The gold row adds a title that is checked once a second, while its countdown is
 * written in each frame.
 */
#include "game/ui/shop/cards/card_blocks.h"

#include "game/api/time_manager.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/passes.h"
#include "game/ui/kit/pages/page_canvas.h"

namespace Tovaru::Game {

void ShopCardsContainer::Init(std::span<ShopItem* const> items) {
  Disable();
  for (ShopCardItem* card : GetObject().AllBelow<ShopCardItem>(true)) {
    // The number of cards bound so far is also the index of the next item. With 3 items and 5
    // cards it stops at 3, so the last two hide.
    const size_t place = cardItems.size();
    card->GetObject().SetActive(place < items.size());
    if (place < items.size()) cardItems.emplace_back(card)->Init(*items[place]);
  }
}

void ShopCardsContainer::UpdateCards() const {
  for (const auto& card : cardItems) card->UpdateView();
}

void ShopCardsContainer::Disable() {
  // The list is emptied before the first card is disabled, so a second call finds nothing to do.
  for (const auto& card : std::exchange(cardItems, {})) card->Disable();
}

UIButton* ShopCardsContainer::GetTriggerTarget(TutorialTriggerKey key) {
  const bool isAsked = key == TutorialTriggerKey::OpenChest && !cardItems.empty();
  return isAsked ? cardItems.front()->GetTriggerTarget(key) : nullptr;
}

void GoldShopCardsContainer::Init(std::span<ShopItem* const> items) {
  ShopCardsContainer::Init(items);
  ShowTitle();
  seconds = The<ITimeManager>().OnSecondPassed().Subscribe([this] {
    // The title of madness is higher, and all below it moves.
    const bool wasMadness = goldMadnessTitleContainer->IsSwitchedOn();
    // The old state must be read before this call, which switches the titles, or a change would
    // never be noticed.
    ShowTitle();
    if (goldMadnessTitleContainer->IsSwitchedOn() != wasMadness) StartleWhoSees(*this);
  });
}

void GoldShopCardsContainer::ShowTitle() const {
  const bool isMadness = The<GBonusUpgradeManager>().GetGoldMadnessPercentFactor() > 0;
  defaultTitleContainer->SetActive(!isMadness);
  goldMadnessTitleContainer->SetActive(isMadness);
}

void GoldShopCardsContainer::OnFrame() {
  // Without a started pass the text stays as it was.
  if (const auto* pass = FindStartedPass(TypeOfBattlePass::GoldMadness))
    goldMadnessTimerText->SetText(CountdownText(double(pass->GetSecondsToEnd())));
}

}  // namespace Tovaru::Game
