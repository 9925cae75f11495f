#pragma once
#include "engine/tween/tween.h"
#include "game/battle/view/animation/view_state.h"

namespace Tovaru::Game::Animation {

enum class DeathFall : int32_t {
  Jump,  // is thrown back in two hops, and fades
  Fade,
  Boom,  // is gone at once
};
// By the name that blueprints give it: "JumpToDeadState", "FadeToDeadState", "BoomToDeadState".
std::optional<DeathFall> FindDeathFall(std::string_view name);

// Lets the body of a view fall.
class DeadBehaviour {
 public:
  explicit DeadBehaviour(UnitViewState& view) : view(view) {}
  DeadBehaviour(const DeadBehaviour&) = delete;
  ~DeadBehaviour() { Disable(); }

  void Start(DeathFall fall, float seconds);  // in place of one that is under way
  void Disable() { running.Kill(); }          // the body stays as it is
  bool IsComplete() const { return !running.IsActive(); }

 private:
  engine::Tween Jump(float seconds);
  engine::Tween FadeUnit(float seconds);

  UnitViewState& view;
  engine::Tween running;
};

}  // namespace Tovaru::Game::Animation
