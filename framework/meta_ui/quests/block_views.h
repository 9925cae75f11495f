/*
 * Declares the three views beside a block's quests: a drawer, the chest inside it and a countdown.
 * The chest controller decides when the drawer should move, while the drawer alone keeps its
 * position, its timers and its drag state. The chest's SetData has to come before its take button
 * is used, because the click reads the members stored there. The timer needs no outside calls
 * after SetData, as it updates on each frame.
 */
#pragma once
#include "framework/meta_ui/quests/quest_row.h"

// What a block shows beside its quests.

namespace Tovaru::GameCore::Features::Quests {

// The drawer that the chest lies in. It rises by its own height: by its button, by a drag, and by itself when
// keys arrive.
class QuestsArrowViewController final : public engine::ui::RectComponent, public engine::ui::IDrag {
 public:
  bool IsOpen() const { return isOpen; }
  // Does nothing if the drawer is already open, so it neither restarts the animation nor sets a
  // new closing time.
  void StartShowAnimation(const ChestPtr& chest);  // it closes again unless the chest can be opened
  void StartHideAnimation();
  // Calling it again replaces the pending close and starts the delay afresh. It is ignored for a
  // closed drawer or an achieved chest.
  void StartHideAnimationWithDelay(const ChestPtr& chest);
  // Closes at once, without animation, and drops any pending close.
  void ResetAnimation();

  void OnCreated() override;
  void OnBeginDrag(const engine::ui::PointerEvent& event) override;
  void OnDrag(const engine::ui::PointerEvent& event) override;
  // The direction decides, not the distance: ending above the starting point opens the drawer,
  // while ending below or level with it closes it.
  void OnEndDrag(const engine::ui::PointerEvent&) override { MoveTo(dragged > 0); }

  static void Fields(auto& self, auto& field) {
    field("actionButton", self.actionButton);
    field("upArrowContainer", self.upArrowContainer);
    field("downArrowContainer", self.downArrowContainer);
    field("movableRect", self.movableRect);
    field("graphicsFade", self.graphicsFade);
    field("contentFade", self.contentFade);
    field("animationTime", self.animationTime, {.min = 0});
    field("waitTime", self.waitTime, {.min = 0});
    field("animationEase", self.animationEase);
  }

 private:
  void MoveTo(bool open);
  // Ends both the movement and the pending close, leaving the drawer at its present height.
  void Stop();
  // Switches only the flag and the arrows; the height is left to Place.
  void SetOpen(bool open);
  void Place(float share);
  float HeightOf(const engine::ui::PointerEvent& event) const;

  engine::Ref<engine::ui::Button> actionButton;
  engine::Ref<engine::Object> upArrowContainer, downArrowContainer, movableRect;
  std::vector<engine::Ref<engine::ui::Graphic>> graphicsFade;
  engine::Ref<engine::ui::Group> contentFade;
  // In real seconds, as both tweens run on real time.
  float animationTime = 1, waitTime = 3;
  engine::Ease animationEase = engine::Ease::OutQuart;

  // The state being moved to, set as the movement starts, so it can differ from risen during a
  // movement or a drag.
  bool isOpen = false;
  float risen = 0;  // from 0 to 1
  // Set anew by each drag: the pointer height and the share at its start, and the signed distance
  // since.
  float dragStart = 0, risenAtStart = 0, dragged = 0;
  engine::Tween move, closing;
};

// The chest of a block, and how many of its keys there are.
class QuestBlockChestController final : public engine::Component {
 public:
  // Why the data was set. Shown opens or closes the drawer to suit the chest, ChestTaken starts
  // the delayed close for the new chest, and QuestTaken leaves the drawer alone.
  enum class Cause : int32_t { Shown, QuestTaken, ChestTaken };

  void SetData(QuestsFeature& feature, ChestPtr shown, std::string block, Cause cause);
  // Does nothing before a chest has been set.
  void StartShowAnimation();
  void ForceHide() { arrowViewController->ResetAnimation(); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("takeButton", self.takeButton);
    field("progressSlider", self.progressSlider);
    field("sliderFillObject", self.sliderFillObject);
    field("progressLabel", self.progressLabel);
    field("takeContainer", self.takeContainer);
    field("progressContainer", self.progressContainer);
    field("lockedButtonObject", self.lockedButtonObject);
    field("counterLabel", self.counterLabel);
    field("chestRoot", self.chestRoot);
    field("rewardsController", self.rewardsController);
    field("keyIconView", self.keyIconView);
    field("arrowViewController", self.arrowViewController);
  }

 private:
  void MoveDrawer(Cause cause);
  void UpdateView();

  engine::Ref<engine::ui::Button> takeButton;
  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::ui::Label> progressLabel, counterLabel;
  engine::Ref<engine::Object> sliderFillObject, takeContainer, progressContainer, lockedButtonObject,
      chestRoot;
  engine::Ref<QuestsRewardsController> rewardsController;
  engine::Ref<AddressableSpriteView> keyIconView;
  engine::Ref<QuestsArrowViewController> arrowViewController;

  engine::Ref<QuestsFeature> quests;
  // Created under chestRoot by the first SetData.
  engine::Ref<BaseQuestChestController> chestController;
  ChestPtr chest;
  // Passed back to the feature with the chest when its reward is taken.
  std::string blockId;
};

// The time until a block is replaced. When all its quests are done it offers to do that at once.
class QuestBlockTimerController final : public engine::Component {
 public:
  void SetData(QuestsFeature& feature, BlockPtr timed);
  // Reads the block directly, so a caller needs SetData first.
  bool Extended() const { return block->AllQuestsCompleted(); }
  void OnFrame() override { UpdateView(); }

  static void Fields(auto& self, auto& field) {
    field("timeHeaders", self.timeHeaders, {.required = true});
    field("defaultContainer", self.defaultContainer);
    field("allCompletedContainer", self.allCompletedContainer);
  }

 private:
  void UpdateView();

  std::vector<engine::Ref<engine::ui::Label>> timeHeaders;
  engine::Ref<engine::Object> defaultContainer, allCompletedContainer;
  engine::Ref<QuestsFeature> quests;
  BlockPtr block;
  // The seconds now on the labels; empty until the first text is written.
  std::optional<int64_t> shownSeconds;
};

}  // namespace Tovaru::GameCore::Features::Quests
