#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "game/ui/kit/pages/home_widget.h"

namespace Tovaru::Game {

// A cloud that drifts over the page and fades.
class CloudItem final : public engine::Component {
 public:
  // It appears, drifts for its own time and the extra seconds, and fades.
  engine::Tween& StartAnimation(engine::Vec2 from, engine::Vec2 to, float extraSeconds);
  void Stop() { flight.Kill(); }

  static void Fields(auto& self, auto& field) {
    field("moveDuration", self.moveDuration, {.min = 6});
    field("fadeInDuration", self.fadeInDuration, {.min = 0});
    field("fadeOutDuration", self.fadeOutDuration, {.min = 0});
  }

 private:
  engine::Tween Fade(float from, float to, float seconds) const;

  float moveDuration = 20, fadeInDuration = 1, fadeOutDuration = 1;
  engine::Tween flight;
};

// A strip of sky. The clouds below it, anchored at its lower left corner, cross it for ever.
class CloudsContainer final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  void DisableOnHome() override;

 private:
  std::vector<CloudItem*> Clouds() const { return GetObject().AllBelow<CloudItem>(true); }
  void PlayAnimation(CloudItem& cloud);
  void UpdateSortOrder() const;
};

}  // namespace Tovaru::Game
