/*
 * Makes the body of a view fall by running one tween at a time on its position and alpha. Start()
 * ends the running tween before it begins another, and IsComplete() only asks whether one is still
 * active.
 */
#include "game/battle/view/animation/death_falls.h"

#include "engine/core/random.h"

namespace Tovaru::Game::Animation {

using engine::Tween;

std::optional<DeathFall> FindDeathFall(std::string_view name) {
  if (name == "JumpToDeadState") return DeathFall::Jump;
  if (name == "FadeToDeadState") return DeathFall::Fade;
  if (name == "BoomToDeadState") return DeathFall::Boom;
  return std::nullopt;
}

namespace {

struct Throw {
  float range = 0, height = 0;
};

Throw ChooseThrow(UnitDirection facing) {
  auto& random = The<engine::Random>();
  if (facing == UnitDirection::LeftBottom) return {random.Range(3.0f, 4.0f), random.Range(0.3f, 0.5f)};
  // RightTop is thrown up to 3 far, these two only up to 2.
  const bool isShort = facing == UnitDirection::LeftTop || facing == UnitDirection::RightBottom;
  return {random.Range(1.0f, isShort ? 2.0f : 3.0f), 0.5f};
}

}  // namespace

void DeadBehaviour::Start(DeathFall fall, float seconds) {
  Disable();
  seconds = std::max(seconds, 0.0f);
  switch (fall) {
    case DeathFall::Jump:
      // The throw needs the mover's rotation. Without a mover nothing starts and the fall counts
      // as complete.
      if (view.Mover()) running = Jump(seconds);
      break;
    case DeathFall::Fade:
      running = FadeUnit(seconds);
      break;
    case DeathFall::Boom:
      view.SetColor(view.GetColor().WithAlpha(0));
      // The body is invisible already; the wait only keeps IsComplete() false for the given time.
      running = engine::Sequence().Wait(seconds);
      break;
  }
}

Tween DeadBehaviour::Jump(float seconds) {
  constexpr float kSecondJumpMultiplier = 2.5f;
  const float flight = std::min(The<engine::Random>().Range(0.5f, 1.0f), seconds);
  const auto [range, height] = ChooseThrow(view.currentDirection);
  const float angle = (view.Mover()->Rotation() + 180) * engine::kDegrees;
  engine::Object& body = *view.renderSlot;
  // Half a turn was added, so the throw goes backwards: rotation 0 and range 2 end at (0, -2),
  // with the first hop landing at (0, -1).
  const Vec2 start = body.Position().Flat(), way = Vec2{-std::sin(angle), std::cos(angle)} * range;
  return engine::Sequence()
      .Append(Tween::Jump(body, start + way / 2, height, flight * 0.4f).SetEase(engine::Ease::Linear))
      .Append(Tween::Jump(body, start + way, height / kSecondJumpMultiplier, flight * 0.6f)
                  .SetEase(engine::Ease::Linear))
      .Append(FadeUnit((seconds - flight) * 0.1f));
}

Tween DeadBehaviour::FadeUnit(float seconds) {
  // The tween holds this object, so the destructor must end it. The colour is read anew at each
  // step, so only alpha changes.
  return Tween::Value(view.GetColor().a, 0, seconds,
                      [this](float alpha) { view.SetColor(view.GetColor().WithAlpha(alpha)); });
}

}  // namespace Tovaru::Game::Animation
