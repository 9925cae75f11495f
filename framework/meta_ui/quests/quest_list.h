/*
 * Declares the scrolling list of quests and the controller that joins it with the block's timer
 * and chest. The controller makes an adapter for each block it shows and hands it to the scroll
 * view, which asks the adapter to bind and unbind rows. The scroll view's top edge moves down to
 * leave room for the timer.
 */
#pragma once
#include "framework/meta_ui/quests/block_views.h"
#include "framework/ui/lists/infinite_list.h"

namespace Tovaru::GameCore::Features::Quests {

// Lends quests to the rows that the list reuses. It owns the order of the quests, and a row knows
// its quest by the index in that order.
class QuestsInfiniteAdapter final : public InfiniteScroll::InfiniteAdapter {
 public:
  QuestsInfiniteAdapter(std::vector<QuestPtr> quests, QuestsFeature& feature)
      : feature(feature), quests(std::move(quests)) {}

  const std::vector<QuestPtr>& Quests() const { return quests; }
  void SetQuests(std::vector<QuestPtr> next);
  void UpdateQuestView(const std::string& id);
  void StartShowAnimation();

  // With three quests, 0 to 2 are valid and -1 and 3 are not; an empty list has no valid index.
  bool IsValidIndex(int32_t index) const override { return index >= 0 && size_t(index) < quests.size(); }
  void BindItem(engine::Object& view, int32_t index, int32_t type) override;
  void UnbindItem(engine::Object& view, int32_t index, int32_t type) override;

 private:
  void Show(ActiveQuestController& row, int32_t index) const;

  QuestsFeature& feature;
  std::vector<QuestPtr> quests;
  // Only the rows bound at present, so updates and animations reach no others.
  std::vector<engine::Ref<ActiveQuestController>> items;
};

// Makes room above itself for the timer, which rides on its upper edge.
class QuestsVerticalInfiniteController final : public InfiniteScroll::VerticalInfiniteController {
 public:
  void SetTopOffset(float offset);

  static void Fields(auto& self, auto& field) {
    VerticalInfiniteController::Fields(self, field);
    field("timerRect", self.timerRect);
    field("time", self.time, {.min = 0});
    field("ease", self.ease);
  }

 private:
  engine::Ref<engine::Object> timerRect;
  float time = 0.4f;
  engine::Ease ease = engine::Ease::OutQuart;
  // Kept so that the next SetTopOffset can stop a move that still runs.
  engine::Tween animation;
};

void ShowResetQuestsAlert(BlockPtr block);

// What lies under the chosen tab: timer, quests and chest.
class QuestTabListController final : public engine::Component {
 public:
  // Call it once: a second call would subscribe everything again.
  void Inject(QuestsFeature& feature);
  void SetData(BlockPtr shown, bool animate);  // none: an empty list
  void ReinitializeAdapter();                  // what has been taken keeps its place
  void ToTop() { verticalInfiniteController->ToTop(); }

  static void Fields(auto& self, auto& field) {
    field("timerController", self.timerController);
    field("chestController", self.chestController);
    field("resetQuestsButtons", self.resetQuestsButtons);
    field("verticalInfiniteController", self.verticalInfiniteController);
    field("defaultTopOffset", self.defaultTopOffset);
  }

 private:
  using Cause = QuestBlockChestController::Cause;
  std::vector<QuestPtr> SortedQuests() const;
  void UpdateView(Cause cause);
  void UpdateChest(Cause cause);
  engine::Routine StartList(bool animate);
  engine::Routine MakeRoomForTimer();

  engine::Ref<QuestBlockTimerController> timerController;
  engine::Ref<QuestBlockChestController> chestController;
  std::vector<engine::Ref<engine::ui::Button>> resetQuestsButtons;
  engine::Ref<QuestsVerticalInfiniteController> verticalInfiniteController;
  // The gap above the list when no timer is shown; the timer's height is added to it.
  float defaultTopOffset = 15;

  engine::Ref<QuestsFeature> quests;
  // Null when the chosen tab has no block, so it is tested before use.
  BlockPtr block;
  // Null until the first SetData, while feature events may already come in.
  std::shared_ptr<QuestsInfiniteAdapter> adapter;
};

}  // namespace Tovaru::GameCore::Features::Quests
