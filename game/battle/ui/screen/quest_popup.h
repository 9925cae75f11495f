#pragma once
#include <deque>

#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/api/names.h"

namespace Tovaru::Game::Quests {
class Quest;
class IQuestView;
}  // namespace Tovaru::Game::Quests

namespace Tovaru::Game {

// Slides in when a quest is done, and once when it is more than half done. Popups wait for each other.
class BattleQuestProgressContainer final : public engine::Component {
 public:
  void Init();
  void Disable();  // also drops those that wait

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("mainBody", self.mainBody, {.required = true});
    field("startAnimationPos", self.startAnimationPos, {.required = true});
    field("endAnimationPos", self.endAnimationPos, {.required = true});
    field("rewardIcon", self.rewardIcon, {.required = true});
    field("rewardCount", self.rewardCount, {.required = true});
    field("questDesc", self.questDesc, {.required = true});
    field("questProgress", self.questProgress, {.required = true});
    field("percent", self.percent, {.required = true});
    field("questProgressSlider", self.questProgressSlider, {.required = true});
    field("completed", self.completed, {.required = true});
    field("notCompleted", self.notCompleted, {.required = true});
  }

 private:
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
  std::deque<Request> waiting;
  engine::Tween slides;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
