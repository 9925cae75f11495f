/*
 * Fills the scrolling list of one block's quests and keeps it, the timer and the chest in step
 * with the quests feature. Inject subscribes to the feature's events and has to run before
 * SetData, which uses the feature. SetData sorts the quests into a fresh adapter, and the list
 * starts with it a frame later. Progress redraws one row and the chest without sorting again, so
 * the rows keep their places.
 */
#include "framework/meta_ui/quests/quest_list.h"

#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/notices.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore::Features::Quests {

// ---- The rows ----

void QuestsInfiniteAdapter::BindItem(engine::Object& view, int32_t index, int32_t) {
  view.SetActive(true);
  Show(*items.emplace_back(&view.Get<ActiveQuestController>()), index);
}

// Rows whose object is gone are dropped along with this one.
void QuestsInfiniteAdapter::UnbindItem(engine::Object& view, int32_t, int32_t) {
  std::erase_if(items, [&](auto& row) { return !row || &row->GetObject() == &view; });
  view.SetActive(false);
}

// The most valuable ones give the most keys of all that are still to do.
void QuestsInfiniteAdapter::Show(ActiveQuestController& row, int32_t index) const {
  // Ties all count: with 5, 10 and 10 keys still to do, both tens are marked. A finished quest
  // with 20 keys passes the comparison too, but the row's UpdateView drops its mark.
  int32_t most = 0;
  for (const QuestPtr& quest : quests) {
    if (quest->RewardNotAchieved()) most = std::max(most, quest->KeysAmount());
  }
  const QuestPtr& quest = quests[size_t(index)];
  row.SetData(feature, quest, quest->KeysAmount() >= most, index);
}

void QuestsInfiniteAdapter::SetQuests(std::vector<QuestPtr> next) {
  quests = std::move(next);
  // Bound rows take the quest that now stands at their index. A row past the end of a shorter list
  // is skipped, as Show does not check the index.
  for (const auto& row : items) {
    if (IsValidIndex(row->Index())) Show(*row, row->Index());
  }
  if (Controller) Controller->ForceUpdateElements();
}

void QuestsInfiniteAdapter::UpdateQuestView(const std::string& id) {
  for (const auto& row : items) {
    // A quest without a bound row needs nothing here: binding reads it anew.
    if (row->Quest()->Id() == id) return row->UpdateView();
  }
}

void QuestsInfiniteAdapter::StartShowAnimation() {
  for (const auto& row : items) row->StartShowAnimation();
}

void QuestsVerticalInfiniteController::SetTopOffset(float offset) {
  // Two moves would write the same edge, so the old one is stopped first. The new one starts from
  // the present offset, without a jump.
  animation.Kill();
  animation = engine::Tween::Value(GetObject().Rect().OffsetMax().y, -offset, time, [this](float y) {
    engine::RectTransform& view = GetObject().Rect();
    view.SetOffsetMax({view.OffsetMax().x, y});
    timerRect->Rect().SetAnchoredPosition({0, y});
  });
  animation.SetEase(ease).SetRealTime().SetTarget(*this);
}

// ---- The tab ----

void ShowResetQuestsAlert(BlockPtr block) {
  const double price = The<QuestsFeature>().ResetPrice();
  The<Alerts::AlertsFeature>().AddAlert<Alerts::QuestsResetAlert>(std::move(block), price);
}

void QuestTabListController::Inject(QuestsFeature& feature) {
  quests = &feature;
  for (const auto& button : resetQuestsButtons) {
    bag += button->OnClick().Subscribe([this] {
      if (block && block->CanUserReset()) ShowResetQuestsAlert(block);
    });
  }
  bag += feature.OnQuestProgressChanged().Subscribe([this](const std::string& id) {
    if (adapter) adapter->UpdateQuestView(id);
    UpdateChest(Cause::Shown);
  });
  bag += feature.OnQuestRewardTaken().Subscribe([this](const QuestRewardTakeData& taken) {
    if (adapter) adapter->UpdateQuestView(taken.QuestId);
    if (block && block->Chest()) chestController->StartShowAnimation();
    UpdateView(Cause::QuestTaken);
  });
  bag += feature.OnChestRewardTaken().Subscribe([this](const std::string& id) {
    if (block && block->Id() == id) UpdateChest(Cause::ChestTaken);
  });
}

void QuestTabListController::SetData(BlockPtr shown, bool animate) {
  block = std::move(shown);
  adapter = std::make_shared<QuestsInfiniteAdapter>(SortedQuests(), *quests);
  StartRoutine(StartList(animate));
  UpdateView(Cause::Shown);
}

void QuestTabListController::ReinitializeAdapter() {
  if (!adapter) return;
  std::vector<QuestPtr> next = SortedQuests();
  const std::vector<QuestPtr>& before = adapter->Quests();
  // Sorting sends taken quests to the end, and this puts them back at their old index. From A, B,
  // C with B taken, the sort gives A, C, B and the loop A, B, C. The old order belongs to the
  // adapter, so SetQuests has to wait until the loop is done.
  for (size_t i = 0; i < before.size(); ++i) {
    if (!before[i]->RewardTaken()) continue;
    std::erase(next, before[i]);
    next.insert(next.begin() + ptrdiff_t(std::min(i, next.size())), before[i]);
  }
  adapter->SetQuests(std::move(next));
}

// What is nearest to its end comes first, then what gives the most keys; what has been taken comes last.
std::vector<QuestPtr> QuestTabListController::SortedQuests() const {
  // Tuples compare from the left, smallest first. Completed with 5 keys gives {0, 0, -5}, 0.8 done
  // {1, -0.8, 0}, not begun with 3 keys {1, 0, -3}. Equal ranks keep the block's order, as the
  // sort is stable.
  auto rank = [this](const IQuest& quest) -> std::tuple<int, double, int32_t> {
    if (quest.RewardTaken()) return {2, 0, 0};
    if (quests->IsQuestCompleted(quest.Id())) return {0, 0, -quest.KeysAmount()};
    return {1, -quest.Ratio(), quest.Ratio() == 0 ? -quest.KeysAmount() : 0};
  };
  std::vector<QuestPtr> sorted = block ? block->ActiveQuests() : std::vector<QuestPtr>();
  std::stable_sort(sorted.begin(), sorted.end(), [&](auto& a, auto& b) { return rank(*a) < rank(*b); });
  return sorted;
}

// The list has its size by then.
engine::Routine QuestTabListController::StartList(bool animate) {
  co_await engine::NextFrame();
  verticalInfiniteController->SetAdapter(adapter);
  verticalInfiniteController->Initiate(0);
  if (animate) adapter->StartShowAnimation();
}

void QuestTabListController::UpdateView(Cause cause) {
  // Casting a null block gives null, so without a block the timer is hidden.
  const bool isTimed = dynamic_cast<IQuestTimeBlock*>(block.get());
  if (isTimed) timerController->SetData(*quests, block);
  timerController->GetObject().SetActive(isTimed);
  UpdateChest(cause);
  StartRoutine(MakeRoomForTimer());
}

engine::Routine QuestTabListController::MakeRoomForTimer() {
  // The timer's height is read once the frame has run its course. With the default 15 and a timer
  // 60 high the list begins 75 down, without a timer 15.
  co_await engine::EndOfFrame();
  const engine::Object& timer = timerController->GetObject();
  verticalInfiniteController->SetTopOffset(defaultTopOffset +
                                           (timer.IsSwitchedOn() ? timer.Rect().Size().y : 0));
}

void QuestTabListController::UpdateChest(Cause cause) {
  const ChestPtr chest = block ? block->Chest() : nullptr;
  chestController->GetObject().SetActive(chest != nullptr);
  chest ? chestController->SetData(*quests, chest, block->Id(), cause) : chestController->ForceHide();
}

}  // namespace Tovaru::GameCore::Features::Quests
