#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "foundation/base/object_pool.h"

namespace Tovaru::Game {

// One bubble. It pops up, stays and goes, in real time.
class TipContainer final : public engine::Component {
 public:
  void ShowTips(std::string text, float seconds);
  void PointAt(engine::Vec2 worldPoint);       // with its tail; the bubble itself keeps within its parent
  float Duration() const { return duration; }  // of the last showing, with its coming and going

  static void Fields(auto& self, auto& field) {
    field("text", self.topText);
    field("tail", self.tail);
    field("show", self.show, {.min = 0});
    field("hide", self.hide, {.min = 0});
  }

 private:
  engine::Ref<engine::ui::Label> topText;
  engine::Ref<engine::Object> tail;
  float show = 0.2f, hide = 0.15f;
  float duration = 0;
  engine::Tween sequence;
};

// The layer of a screen on which tips appear. They go when a battle starts or closes.
class TipsAnimationContainer final : public engine::Component {
 public:
  void ShowUITips(std::string text, const engine::Object& at, bool hideOther, float timeShow);
  void ForceHideTips();

  static void Fields(auto& self, auto& field) { field("hintTemplate", self.hintTemplate); }

 private:
  void WatchBattles();
  void Release(engine::Ref<TipContainer> tip);

  engine::Ref<TipContainer> hintTemplate;  // its copies lie beside it
  ObjectPool<TipContainer> pool{{.create = [this] { return &MakeTip(); }}};
  TipContainer& MakeTip() const;
  std::vector<std::pair<engine::Ref<TipContainer>, engine::Tween>> shown;
  engine::Bag battles;
};

}  // namespace Tovaru::Game
