/*
 * Keeps the tabs and their marks in step with the player's clan. The bar injects the panel into
 * each link, switched off or not, and the links then subscribe to the state themselves; Validate
 * sets them right again and spaces the bar.
 */
#include "clans/screens_ui/landing/tab_bar.h"

#include "foundation/base/logger.h"

namespace Tovaru::Clans {

void ActivityMark::SetEventsCount(int32_t count) {
  // The new count is stored either way, but an equal one changes nothing and raises no event.
  if (std::exchange(eventsCount, count) == count) return;
  mark->SetActive(MarkActive());
  if (counter) counter->SetText(count > 9 ? "!" : std::to_string(count));
  changed.Raise();
}

void PanelLink::Inject(ClanPanel& owner) {
  panel = &owner;
  bag += GetObject().Get<engine::ui::Button>().OnClick().Subscribe([this] { OnClick(); });
  OnInjected();
}

void PanelLink::SetCount(int32_t count) const {
  if (Mark()) Mark()->SetEventsCount(count);
}

void PanelLink::FollowClan(const Block<>& show) {
  bag += State().OnClanChanged().Subscribe([show](auto&) { show(); });
  show();
}

void UnsupportedLink::OnClick() { Logger::Log(GetObject().Name(), answer); }

void ClanTabButton::OnInjected() {
  bag += State().OnJoinRequestsCountChanged().Subscribe([this] { Validate(); });
  FollowClan([this] {
    GetObject().SetActive(State().Clan() != nullptr);
    Validate();
  });
}

void TabBarController::Inject(ClanPanel& panel) {
  defaultSpacing = layoutGroup->Spacing();
  for (PanelLink* tab : GetObject().AllBelow<PanelLink>(true)) tab->Inject(panel);
}

void TabBarController::Validate() {
  for (PanelLink* tab : GetObject().AllBelow<PanelLink>(true)) tab->Validate();
  // Counts only the tabs that are on. With the default limit, 4 still stand at fullSpacing and 5
  // move together to the layout's own spacing.
  const bool isCrowded = int32_t(GetObject().AllBelow<PanelLink>().size()) > childCountToFullSpacing;
  layoutGroup->SetSpacing(isCrowded ? defaultSpacing : fullSpacing);
}

}  // namespace Tovaru::Clans
