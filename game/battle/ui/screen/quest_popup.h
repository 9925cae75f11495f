/*
 * Declares the popup that reports on quests during a battle, together with the queue, the tween
 * and the subscriptions that it needs between calls.
 */
#pragma once
#include <deque>

#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/api/names.h"

namespace Tovaru::Game::Quests {
// Named only, which is enough for references; the source file includes what defines them.
class Quest;
class IQuestView;
}  // namespace Tovaru::Game::Quests

namespace Tovaru::Game {

// Slides in when a quest is done, and once when it is more than half done. Popups wait for each other.
class BattleQuestProgressContainer final : public engine::Component {
 public:
  void Init();
  void Disable();  // also drops those that wait

  static void Fields(auto& self, auto& field) {
    field("mainBody", self.mainBody);
    // The popup rests at this position and slides from it to the other and back.
    field("startAnimationPos", self.startAnimationPos, {.required = true});
    field("endAnimationPos", self.endAnimationPos, {.required = true});
    field("rewardIcon", self.rewardIcon);
    field("rewardCount", self.rewardCount);
    field("questDesc", self.questDesc);
    field("questProgress", self.questProgress);
    field("percent", self.percent);
    field("questProgressSlider", self.questProgressSlider);
    field("completed", self.completed);
    field("notCompleted", self.notCompleted);
  }

 private:
  // isCompleted also decides which check the request must pass when its turn comes.
  struct Request {
    engine::Ref<Quests::Quest> quest;
    bool isCompleted = false;
  };
  void ShowQuestProgress(Request request);
  void ShowNext();
  void Fill(const Quests::IQuestView& quest, bool isCompleted) const;

  engine::Ref<engine::Object> mainBody, completed, notCompleted;
  Vec2 startAnimationPos, endAnimationPos;
  engine::Ref<engine::ui::Image> rewardIcon;
  engine::Ref<engine::ui::Label> rewardCount, questDesc, questProgress, percent;
  engine::Ref<engine::ui::Slider> questProgressSlider;
  // Oldest first. The request on show has already been taken out.
  std::deque<Request> waiting;
  engine::Tween slides;
  // The handlers capture this, so they have to be dropped when the popup is disabled.
  engine::Bag disp;
};

}  // namespace Tovaru::Game
