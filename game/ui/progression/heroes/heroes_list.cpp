/*
 * Makes the hero cards, groups them into open and closed, and keeps at most one selected. Events
 * that change who is open or lent lead to ResetHeroItems, which unselects and regroups; an update
 * of one hero or of a slot only redraws cards where they are. heroItems keeps its order, as
 * sorting is done on a copy.
 */
#include "game/ui/progression/heroes/heroes_list.h"

#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/heroes/temporary_heroes.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/progression/basics/copies.h"

namespace Tovaru::Game {

void HeroesContainer::Init() {
  if (heroItems.empty()) CreateHeroItems();
  ResetHeroItems();
  for (const HeroSaveData& hero : heroes->State().HeroesOpen())  // he has seen them now
    The<NewBoardManager>().Delete(RewardType::Hero, hero.keyHero);
  disp.Clear();
  disp += heroes->OnUpdateHero().Subscribe([this](const std::string& key) {
    for (const auto& card : heroItems) {
      if (card->IdHero() == key) card->UpdateView();
    }
  });
  disp += heroes->OnRemoveHero().Subscribe([this](const std::string&) { ResetHeroItems(); });
  disp += heroes->OnAddedTemporaryHero().Subscribe([this](const std::string&) { ResetHeroItems(); });
  disp += heroes->OnOpenHero().Subscribe([this] { ResetHeroItems(); });
  disp += The<SlotManager>().OnUpdateSlot().Subscribe([this](int32_t) { UpdateHeroItems(); });
  disp += The<engine::ui::Layouts>().OnFinished().Subscribe([this] { FitSheet(); });
}

void HeroesContainer::CreateHeroItems() {
  for (const HeroData* hero : heroes->State().HeroesAvailable()) {
    // All cards start among the closed ones, and ResetHeroItems moves them. The tap handler below
    // refers to the card itself and not to its place in heroItems, so it stays valid as the vector
    // grows.
    HeroItem& card = *heroItems.emplace_back(&ShownCopy(*heroItemTemplate, *unavailableParent));
    card.Init();
    card.SetNewHeroData(hero->key);
    clicks += card.OnTap().Subscribe([this, &card] { SelectHero(card); });
  }
}

void HeroesContainer::ResetHeroItems() {
  // Comes before the reordering, since a selected card remembers a sibling index that would no
  // longer fit afterwards.
  UnselectHeroItem();
  UpdateHeroItems();
  std::vector<engine::Ref<HeroItem>> cards = heroItems;
  // The partition puts the open cards in front and returns the range of the closed ones, so
  // closed.begin() is also the end of the open. Only the open are sorted, highest rarity first,
  // and equals keep their order. With A closed, B of rarity 1 and C of rarity 3, the cards go from
  // A, B, C to B, C, A and then to C, B, A.
  const auto closed = std::ranges::stable_partition(cards, [](const auto& card) { return card->IsOpen(); });
  std::ranges::stable_sort(cards.begin(), closed.begin(), std::greater(),
                           [](const auto& card) { return RarityOfHero(card->IdHero()); });
  for (const auto& card : cards) {
    engine::Object& parent = card->IsOpen() ? *availableParent : *unavailableParent;
    if (card->GetObject().Parent() != &parent) card->GetObject().SetParent(&parent);
    // Each card in turn is sent behind its siblings, which leaves them in the order of this loop.
    card->GetObject().SetSiblingIndex(parent.Children().size());
  }
  // Fewer closed cards than cards means that at least one is open.
  availableParent->SetActive(closed.size() < cards.size());
  unavailableParent->SetActive(!closed.empty());
  SetShown(unavailableTitle, !closed.empty());
  heroes->State().ResetCounterNewHero();
  heroes->State().ResetCounterRemoveHero();
}

void HeroesContainer::FitSheet() const {
  constexpr float kBelowCards = 26;  // more of the list's end than of the sheet's edges: buttons unfold there
  auto& sheet = GetObject().Get<engine::ui::LayoutElement>();
  const float height = scroll->Content()->Rect().Size().y - kBelowCards;
  // This runs when a layout pass has finished, so setting an unchanged height could call for one
  // pass after another. Content 500 high gives a sheet of 474.
  if (sheet.Preferred().y != height) sheet.SetPreferred({-1, height});
}

void HeroesContainer::UpdateHeroItems() {
  for (const auto& card : heroItems) card->UpdateView();
}

void HeroesContainer::SelectHero(HeroItem& card) {
  constexpr float kScrollSeconds = 0.3f, kShareAbove = 0.3f;  // leaves room for its buttons
  // Read before UnselectHeroItem clears it. A second tap on the selected card therefore folds it,
  // where it would otherwise unfold again at once.
  const bool wasSelected = card.IsSelected();
  UnselectHeroItem();
  if (!card.IsOpen()) {
    // A closed card is not selected; the tap tells where its hero is found, with a hint of its own
    // for those left out of the chests.
    const auto notInChests = heroes->State().TemporaryInfo().GetExcludeHeroForChestFilter();
    return TellWhatOpens(std::ranges::count(notInChests, card.IdHero()) ? "HERO_FROM_PASS"
                                                                        : "HERO_WHERE_FOUND");
  }
  if (!wasSelected) card.Select();
  scroll->ScrollTo(card.GetObject(), kScrollSeconds, kShareAbove);
}

void HeroesContainer::UnselectHeroItem() {
  for (const auto& card : heroItems) card->UnSelectHero();
}

// clicks is left alone: the cards are made once, so the next Init would not subscribe to their
// taps again.
void HeroesContainer::Disable() {
  disp.Clear();
  for (const auto& card : heroItems) card->Disable();
}

UIButton* HeroesContainer::GetTriggerTarget(TutorialTriggerKey key) {
  // The first in the order of heroItems, which need not be the top card on the screen, as that one
  // is chosen by rarity.
  const auto first = std::ranges::find_if(heroItems, [](const auto& card) { return card->IsOpen(); });
  return first == heroItems.end() ? nullptr : (*first)->GetTriggerTarget(key);
}

}  // namespace Tovaru::Game
