/*
 * Runs one period's page of quests and the tab button that counts its waiting rewards. The page
 * picks the active quests out of the period's list, sets the hints and the reset block to match,
 * and leaves the list itself to a reload in the next frame. Events of the quests manager lead to
 * UpdateView, and OnFrame watches for the one change that has no event. Disable drops the
 * subscriptions and a pending reload, and empties the list.
 */
#include "game/ui/progression/quests/quests_tab.h"

#include "engine/core/wait.h"
#include "framework/localization/localization_feature.h"
#include "game/ui/progression/quests/quest_item.h"

namespace Tovaru::Game::Quests {

// ---- The button ----

void SelectTabButton::Init(QuestList ofPeriod, QuestPeriodType type) {
  quests = ofPeriod;
  period = type;
  UpdateView();
}

void SelectTabButton::UpdateView() {
  const int64_t ready = std::ranges::count_if(quests, &Quest::IsAvailableTakeRewards);
  counter->SetActive(ready > 0);
  counterText->SetText(std::to_string(ready));
  titleText->SetText(engine::ToUpper(GameCore::Localize(GetLocalizeKey(period))));
  if (const auto end = FindEndTime(quests)) timer->Init(*end);
}

void SelectTabButton::SwitchState(State state) {
  SetShown(selectState, state == State::Select);
  SetShown(notSelectState, state == State::NotSelect);
}

// ---- The reset ----

void QuestsResetContainer::Init(QuestPeriodType type, QuestList ofPeriod) {
  period = type;
  quests = ofPeriod;
}

void QuestsResetContainer::SwitchState(State next) {
  // One-time quests get None whatever is asked for, so their ads button is never set up below.
  if (period == QuestPeriodType::OneTime) next = State::None;
  looks.Show(next);
  if (const auto end = FindEndTime(quests)) timer->Init(*end);
  // The page calls this on every update. Only a change to Active gets past here, so a button in
  // use is not set up again.
  if (std::exchange(state, next) == next || next != State::Active) return;
  adsButton->Dispose();  // it has been asleep since it was hidden
  adsButton->Init("Tovaru.UI.Quests.QuestsResetContainer");
}

void QuestsResetContainer::Disable() {
  adsButton->Disable();
  adsButton->Dispose();
  timer->Disable();
  // Makes the next Active count as a change, which sets up the button disposed of above.
  state = State::None;
}

// ---- The page ----

void ScrollHandler::OnBeginDrag(const engine::ui::PointerEvent& event) {
  const engine::Vec2 way = event.point - event.pressPoint;
  // The search starts at the parent, or it could find this handler itself.
  auto* outer = GetObject().Parent()->FindAbove<engine::ui::IDrag>();
  // A way of 30 across and 10 down goes to the outer one. At equal lengths the list keeps the
  // drag.
  if (outer && std::abs(way.x) > std::abs(way.y))
    engine::The<engine::ui::Pointers>().HandOverDrag(event.pointer, *outer);
}

void QuestsTabItem::Init(QuestPeriodType type, QuestList ofPeriod) {
  period = type;
  quests = ofPeriod;
  resetContainer->Init(period, quests);
  UpdateView();
  const auto update = [this](auto&&...) { UpdateView(); };
  disp += manager->OnResetAdsQuests().Subscribe(update);
  disp += manager->OnResetQuests().Subscribe(update);
  disp += manager->OnCompletePhase().Subscribe(update);
  disp += manager->OnTakeReward().Subscribe(update);
  disp += resetContainer->OnSuccess().Subscribe([this] { manager->ResetQuestsByAds(period); });
  disp += scrollView->OnMoved().Subscribe([this](engine::Vec2) { TellScroll(); });
}

void QuestsTabItem::Activation(bool isActive) {
  GetObject().SetActive(isActive);
  isActive ? UpdateView() : resetContainer->Disable();
}

void QuestsTabItem::Disable() {
  reload.Cancel();
  // The cancelled reload may not get as far as clearing this flag, and while it is set UpdateView
  // starts no other.
  isReloadPending = false;
  disp.Clear();
  resetContainer->Disable();
  ShowInList({});
}

// The pause after a reset ends without an event.
void QuestsTabItem::OnFrame() {
  if (manager && manager->IsAvailableResetAds(period) != canReset) UpdateView();
}

void QuestsTabItem::UpdateView() {
  UpdateActiveQuests();
  canReset = manager->IsAvailableResetAds(period);
  // A page without active quests still counts as Active while a reset is on offer, with the hint
  // in the list's place.
  looks.Show(canReset || !activeQuests.empty() ? State::Active : State::NotQuests);
  SetShown(resetHint, canReset && activeQuests.empty());
  constexpr size_t kShortList = 3;
  const auto bringsPoints = [](const Quest* quest) { return quest->Reward().WithAdditionalReward(); };
  SetShown(passPoints, std::ranges::any_of(quests, bringsPoints));
  // The check for empty is needed because all_of holds for an empty list. The note goes by the
  // active quests, passPoints above by all quests of the period.
  SetShown(note, !activeQuests.empty() && activeQuests.size() <= kShortList &&
                     std::ranges::all_of(activeQuests, bringsPoints));
  resetContainer->SwitchState(canReset ? QuestsResetContainer::State::Active
                                       : QuestsResetContainer::State::InActive);
  if (!std::exchange(isReloadPending, true)) ReloadInNextFrame().Forget();
}

void QuestsTabItem::UpdateActiveQuests() {
  activeQuests.clear();
  std::ranges::copy_if(quests, std::back_inserter(activeQuests), &Quest::IsActiveQuest);
  // Ready quests move to the front and both groups keep their order: of 1, 2, 3, 4 with 2 and 4
  // ready comes 2, 4, 1, 3.
  std::ranges::stable_partition(activeQuests, &Quest::IsAvailableTakeRewards);
}

// One take raises several events, some of them inside each other.
engine::Task<> QuestsTabItem::ReloadInNextFrame() {
  const engine::Ref<QuestsTabItem> self = this;
  co_await engine::NextFrame(reload.Token());
  if (!self) co_return;
  isReloadPending = false;
  // Read after the wait, so one reload shows the outcome of all the updates before it.
  ShowInList(activeQuests);
  TellScroll();
}

void QuestsTabItem::ShowInList(std::vector<Quest*> listed) {
  using engine::ui::ListRow;
  // The rows keep their own copy of the list. UpdateView rebuilds activeQuests a frame before the
  // reload, and an index bound in between must still fit the count given below.
  const auto bind = [this, listed](ListRow& row) {
    Quest& quest = *listed[size_t(row.Index())];
    // A quest keeps its view model between reloads. Entries of a std::map do not move, so a row
    // can hold on to its model while others are added.
    row.Get<QuestItemContainer>().Init(quest, viewModels.try_emplace(&quest, quest).first->second);
  };
  listView->SetSource({.count = [count = int32_t(listed.size())] { return count; },
                       .bind = bind,
                       .unbind = [](ListRow& row) { row.Get<QuestItemContainer>().Disable(); }});
}

void QuestsTabItem::ScrollToTop() {
  if (listView->IsActive()) listView->ScrollTo(0, 0.1f, 0, engine::Ease::Linear);
}

float QuestsTabItem::GetCalcStepScroll() const {
  constexpr float kRow = 112, kWindow = 568;
  // With 10 quests and a position of 0.5 this is 0.5 * 10 * 112 / 568, or about 0.99.
  return !listView->IsActive() ? 0 : listView->Position() * float(activeQuests.size()) * kRow / kWindow;
}

void QuestsTabItem::TellScroll() {
  // Pages that are switched off stay silent, so the measure passed on is that of the open one.
  if (GetObject().IsSwitchedOn()) scrolled.Raise(GetCalcStepScroll());
}

}  // namespace Tovaru::Game::Quests
