#include "framework/meta_ui/tracks/reward_view.h"

#include "engine/core/clock.h"

namespace Tovaru::GameCore::Features::Tracks {

namespace {

// Not a tween: that would go on for all the icons of a long list, also for those that are switched off.
class IconSway final : public engine::Component {
 public:
  void OnFrame() override {
    constexpr float kSwell = 0.05f, kDegrees = 2;
    time = std::fmod(time + engine::The<engine::Clock>().Delta(), 4 * kBeat);
    GetObject().SetScale(1 + kSwell * Swing());
    GetObject().SetRotation(kDegrees * Swing());
  }

  float time = 0;

 private:
  static constexpr float kBeat = 0.8f;

  float Swing() const {  // to 1, over to -1 and back, slowing down before each turn
    const auto eased = [](float share) { return share * (2 - share); };
    const float beats = time / kBeat;
    if (beats < 1) return eased(beats);
    return beats < 3 ? 1 - 2 * eased((beats - 1) / 2) : eased(beats - 3) - 1;
  }
};

}  // namespace

void RunIconAnimation(engine::Object& icon) { icon.GetOrAdd<IconSway>().time = 0; }

}  // namespace Tovaru::GameCore::Features::Tracks
