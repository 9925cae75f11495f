/*
 * Plays the animation of one state and keeps its facing and speed fitted to the unit. Start()
 * leads to PlayAnimation(), which settles the facing, plays the clip for it on the skeleton that
 * is shown, and then chooses the speed. After that MainUpdate() advances the skeleton,
 * MainUpdateView() follows the unit's direction, and Hear() passes on the start and completion of
 * its own clips. StatesAdapter wraps this and marks the entity with the state and its tag.
 */
#include "game/battle/view/animation/base_state.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/battle_records.h"

namespace Tovaru::Game::Animation {

using namespace Components;

namespace {

// A direction along one axis, or none, keeps the facing, so a unit that stands or moves straight
// does not flip. (1, -2) gives RightBottom, (0, -2) changes nothing, and a unit without a facing
// gets LeftBottom.
UnitDirection FacingOf(Vec2 way, UnitDirection now) {
  if (way.x == 0 || way.y == 0) return now == UnitDirection::None ? UnitDirection::LeftBottom : now;
  if (way.y < 0) return way.x > 0 ? UnitDirection::RightBottom : UnitDirection::LeftBottom;
  return way.x > 0 ? UnitDirection::RightTop : UnitDirection::LeftTop;
}

// The action receives a tag object only so that it can take the type from it. For X it is not
// called.
template <class Action>
void WithTagOf(FSMState state, Action action) {
  if (state == FSMState::Init) action(InitAnimationStateTag());
  if (state == FSMState::SetSkin) action(SetSkinAnimationStateTag());
  if (state == FSMState::Idle) action(IdleAnimationStateTag());
  if (state == FSMState::Run) action(RunAnimationStateTag());
  if (state == FSMState::Attack) action(AttackAnimationStateTag());
  if (state == FSMState::Death) action(DeathAnimationStateTag());
}

}  // namespace

void BaseState::Start() {
  // Cleared first, because PlayAnimation() looks for a new facing only while nothing plays.
  isPlay = false;
  PlayAnimation();
}

void BaseState::Stop() {
  isPlay = false;
  // With -1 as the known speed, the change to 1 is never too small to be written, so both
  // skeletons are back at normal speed for the next state.
  currentTimeScale = kNoTimeScale;
  SetTimeScale(1);
}

void BaseState::OnDisable() {
  isPlay = false;
  currentTimeScale = kNoTimeScale;
}

void BaseState::MainUpdate(float seconds) {
  // Only the skeleton that is shown advances; the other stands still until Turn() shows it.
  if (engine::SkeletonPlayer* player = view.Shown().player.Get(); player && isPlay) player->Advance(seconds);
}

void BaseState::MainUpdateView() {
  if (isPlay && view.entity.IsAlive() && view.IsVisible()) AnimationViewUpdate();
}

// What it hears may still be about an earlier animation.
void BaseState::Hear(const engine::skeletal::TrackEvent& event) {
  using engine::skeletal::TrackMoment;
  if (event.moment != TrackMoment::Start && event.moment != TrackMoment::Complete) return;
  const auto own = view.namesDirection.find(type);
  if (own == view.namesDirection.end()) return;
  // The names of all directions are searched, since the unit may have turned after the clip began.
  if (std::find(own->second.begin(), own->second.end(), event.entry->animation->name) == own->second.end())
    return;
  event.moment == TrackMoment::Start ? AnimationStart() : AnimationComplete();
}

bool BaseState::PlayAnimation() {
  // While it plays, Turn() calls this with the facing just settled. Asking again would shift the
  // cached directions a second time.
  if (!isPlay) UpdateFacing();
  const auto names = view.namesDirection.find(type);
  if (names == view.namesDirection.end() || !view.Shown().IsReady()) return false;
  engine::SkeletonPlayer& player = *view.Shown().player;
  player.State().Play(0, GetDirectionAnimationName(names->second), isLoop);
  player.State().Apply(player.Skeleton());  // else it takes the pose early only where it is painted
  isPlay = true;
  FitTimeScale();
  return true;
}

// ---- Facing ----

void BaseState::AnimationViewUpdate() { UpdateFacing(); }

void BaseState::UpdateFacing() {
  const UnitDirection facing = FacingOf(GetDirectionView(), view.currentDirection);
  if (facing == view.currentDirection) return;
  view.prevDirection = std::exchange(view.currentDirection, facing);
  Turn();
}

// Each call moves the cached direction on by one, so it is not a plain getter. Without a mover the
// zero vector makes FacingOf() keep the facing.
Vec2 BaseState::GetDirectionView() {
  const IUnitMoveController* mover = view.Mover();
  view.prevDirectionCache = view.currentDirectionCache;
  return view.currentDirectionCache = mover ? mover->GetDirectionForView().Flat() : Vec2();
}

void BaseState::Turn() {
  // Both are mirrored, the hidden one too, so that it already faces the right way when it is
  // shown.
  for (const RenderDirectionData& each : view.skeletons)
    each.player->Skeleton().scale.x = IsRight(view.currentDirection) ? 1 : -1;
  const auto side = IsBottom(view.currentDirection) ? RenderDirectionType::Front : RenderDirectionType::Back;
  // From LeftBottom to RightBottom the mirroring is enough and the clip goes on. From LeftBottom
  // to LeftTop the back skeleton is shown and has to be started.
  if (side == view.currentRender) return;
  view.Show(side);
  if (isPlay) PlayAnimation();
}

std::string BaseState::GetDirectionAnimationName(const std::vector<std::string>& names) const {
  // Needs a name for each direction. UpdateFacing() never leaves the facing at None, so it must
  // have run before.
  return names[size_t(view.currentDirection)];
}

// ---- Speed ----

void BaseState::UpdateTimeScale(float timeScale) {
  if (timeScale >= 0) currentTimeScale = timeScale;
}

void BaseState::SetForceTimeScale(float timeScale) {
  if (type == AnimationType::Run) SetTimeScale(timeScale);
}

void BaseState::SetTimeScale(float timeScale) {
  constexpr float kSmallestChange = 0.01f;
  // Negative speeds and changes of up to 0.01 are ignored: from 1, 1.005 does nothing and 1.02 is
  // written to both skeletons.
  if (timeScale < 0 || std::abs(timeScale - currentTimeScale) <= kSmallestChange) return;
  currentTimeScale = timeScale;
  for (const RenderDirectionData& each : view.skeletons) {
    if (each.player) each.player->State().timeScale = timeScale;
  }
}

void BaseState::FitTimeScale() {
  const auto* group = view.entity.TryGet<GroupUnits>();
  // In a group the skill of the main entity sets the pace for the others.
  const Entity owner = group ? group->mainEntity : view.entity;
  if (!owner.IsAlive()) return;
  const float timeScale = TimeScaleOfSkill(owner).value_or(currentTimeScale);
  SetTimeScale(timeScale < 0 ? 1 : timeScale);
}

// A skill whose animations would last as long as its cooldown plays them in half of that.
std::optional<float> BaseState::TimeScaleOfSkill(Entity owner) const {
  const auto* skills = owner.TryGet<Skills>();
  const Entity current = skills ? skills->current.entity : Entity();
  const auto* skill = current.TryGet<Skill>();
  const auto* cooldown = current.TryGet<CooldownTrigger>();
  if (!skill || !cooldown || !skill->IsTimerActivate()) return std::nullopt;
  const auto types = skill->GetAnimationTypes();
  if (std::find(types.begin(), types.end(), type) == types.end()) return std::nullopt;

  float length = 0;
  for (AnimationType each : types) length += view.GetAnimationDuration(each);
  // Animations that fit into the cooldown keep their own speed. With a cooldown of 2, a length of
  // 1.5 ends here, while a length of 3 gets a cast time of 1 and so a scale of 3.
  if (length < cooldown->value) return std::nullopt;

  float castTime = cooldown->value * 0.5f;
  if (castTime <= 0) {
    DebugUtils::Error("BaseState", engine::Format("castTime {0} totalTimeRecharge={1} animationDuration={2}",
                                                  castTime, cooldown->value, length));
    // Reached only with a cooldown of 0 or less: -2 gives 1.98, and 0 stays 0, which the division
    // below replaces by 0.01.
    castTime = std::abs(cooldown->value * 0.99f);
  }
  const float timeScale = length / (castTime == 0 ? 0.01f : castTime);
  if (timeScale == 0) {
    DebugUtils::Error("BaseState", engine::Format("timeScale = 0 totalTimeRecharge={0} animationDuration={1}",
                                                  cooldown->value, length));
  }
  return timeScale;
}

// ---- On the entity ----

void StatesAdapter::EnterState(Entity entity) {
  // The state starts before the tag is added, so a system that finds the unit by its tag meets a
  // state that has started.
  state->Start();
  if (!entity.IsAlive()) return;
  entity.Replace(CurrentStateAdapter{this});
  WithTagOf(fsmState, [&](auto tag) { entity.Add<decltype(tag)>(); });
}

void StatesAdapter::ExitState(Entity entity) {
  state->Stop();
  WithTagOf(fsmState, [&](auto tag) { entity.Remove<decltype(tag)>(); });
}

StatesAdapter* CurrentStateOf(Entity unit) {
  const auto* current = unit.TryGet<CurrentStateAdapter>();
  return current ? current->currentState.Get() : nullptr;
}

// Init and SetSkin have no animation, so a unit in one of them gives None, like a unit without a
// state.
AnimationType CurrentAnimationOf(Entity unit) {
  const StatesAdapter* current = CurrentStateOf(unit);
  return current ? ConvertToAnimation(current->FsmState()) : AnimationType::None;
}

}  // namespace Tovaru::Game::Animation
