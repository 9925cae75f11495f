/*
 * Ties three toggles to three badge pages that share one scroll view. On start the pages get the
 * player's storage, then they are rebuilt at each of its updates, whichever tab is open.
 */
#include "clans/screens_ui/badges/badges_fragment.h"

#include "clans/core/badges/player_badges.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans::Badges {

void PlayerBadgesFragment::OnStarted() {
  ClanFragment::OnStarted();
  if (!Stack()) return;
  auto* storage = State().Modules().Find<PlayerBadgesStorage>();
  if (!storage) return CloseRequest();
  // The index is also cast to TabType, so both arrays must keep the order of that enum.
  for (size_t i = 0; i < tabs.size(); ++i) {
    pages[i]->Inject(Core(), storage);
    bag += tabs[i]->OnChanged().Subscribe([this, i](bool isOn) {
      if (isOn) SelectTab(TabType(i));
    });
  }
  tabs[size_t(TabType::Buy)]->GetObject().SetActive(storage->Params().StoreEnabled);
  bag += storage->OnBadgesUpdate().Subscribe([this] { UpdatePages(); });
  bag += Scroll()->OnMoved().Subscribe([this](engine::Vec2) { UpdateShadow(); });
  UpdatePages();
  SelectTab(defaultTab);
}

void PlayerBadgesFragment::UpdatePages() {
  for (const auto& page : pages) page->UpdateBadges();
}

void PlayerBadgesFragment::SelectTab(TabType tab) {
  // The new tab is stored before SetOn below, so a toggle that reports back ends here instead of
  // starting over.
  if (std::exchange(currentTab, tab) == tab) return;
  for (size_t i = 0; i < tabs.size(); ++i) {
    pages[i]->GetObject().SetActive(TabType(i) == tab);
    if (TabType(i) == tab) tabs[i]->SetOn(true);
  }
  for (const auto& part : userMarkContainers) part->SetActive(tab == TabType::Badges);
  Scroll()->SetNormalizedPosition({0, 1});
  UpdateShadow();
}

void PlayerBadgesFragment::UpdateShadow() {
  const bool isScrolled = currentTab == TabType::Badges && Scroll()->NormalizedPosition().y < 0.95f;
  // Runs at every scroll movement, so a fade starts only when the state flips, as when y falls
  // from 0.96 to 0.94.
  if (std::exchange(hasShadow, isScrolled) != isScrolled) GameCore::FadeTo(*scrollShadow, isScrolled ? 1 : 0);
}

}  // namespace Tovaru::Clans::Badges
