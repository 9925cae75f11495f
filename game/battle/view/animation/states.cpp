/*
 * Builds the states that a unit's view goes through, and chooses them by whether the unit is a
 * castle. Init learns the animation names and SetSkin dresses the skeletons; the other states play
 * idle, run, attack and death. They work on one shared UnitViewState. Init has to come before
 * SetSkin: both ask IsReInitSkeleton, and SetSkin then records the new rig, after which the answer
 * changes and the old names would stay.
 */
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/animation/animation_events.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/animation/death_falls.h"
#include "game/core/configs/main_config.h"

namespace Tovaru::Game::Animation {

using namespace Components;

namespace {

// ---- Getting dressed ----

// Learns what the animations of its look are called.
class InitState final : public BaseState {
 public:
  explicit InitState(UnitViewState& view) : BaseState(view, AnimationType::None, false) {}
  void Start() override {
    if (!view.IsReInitSkeleton()) return;
    // Cleared first, so that a type which the new look lacks does not keep a name from the old
    // one.
    view.namesDirection.clear();
    for (const auto& [type, pattern] : view.look->rigInfo->animations) {
      // A type with an empty pattern gets no entry, and GetAnimationDuration then answers 0 for
      // it.
      if (!pattern.empty())
        view.namesDirection[type] = view.look->initializer->GetDirectionAnimationNames(pattern);
    }
  }
};

// Puts its look on. A view that has worn it before only changes its skin, if that.
class SetSkinState final : public BaseState {
 public:
  explicit SetSkinState(UnitViewState& view) : BaseState(view, AnimationType::None, false) {}
  void Start() override {
    if (!view.entity.IsAlive()) return;
    const RigInfo& rig = *view.look->rigInfo;
    // Both comparisons need the rig and skin of the last time, so those are overwritten only
    // below. New skeletons are given their skin as they are set, and need no SetSkin.
    if (view.IsReInitSkeleton()) {
      InitSkeletons(rig);
    } else if (view.lastSkinName != view.look->skinName) {
      SetSkin();
    }
    view.lastRigId = rig.data.id;
    view.lastSkinName = view.look->skinName;
    Align(rig.data.itemSlots);
    // The side does not change here, so nothing that plays is forgotten. The call only makes sure
    // that one skeleton is active and the other is not.
    view.Show(view.currentRender);
    view.entity.Replace(EventListenerAdaptorContainer(view));
    AddPoints(rig.data.initPointType);
  }

 private:
  void InitSkeletons(const RigInfo& rig) {
    view.skeletons[0].SetSkeleton(rig.frontSkeleton, view.look->skinName);
    view.skeletons[1].SetSkeleton(rig.backSkeleton, view.look->skinName);
    for (RenderDirectionData& each : view.skeletons) {
      // Layer and order are set before the slicing, because SliceMesh returns early when no
      // equipment divides the skeleton, and then these values remain.
      each.renderer->SetLayer("Agents");
      each.renderer->SetOrder(rig.data.itemSlots.renderIndex);
      each.SliceMesh(rig.data.itemSlots);
    }
    // Looks idle but is not: SetColor passes over skeletons that are not ready, so new ones have
    // yet to receive the colour that the view remembers.
    view.SetColor(view.GetColor());
    view.ForgetFacing();
    view.Show(RenderDirectionType::Front);
  }

  void SetSkin() {
    for (const RenderDirectionData& each : view.skeletons) {
      if (!each.player->Skeleton().SetSkin(view.look->skinName)) each.player->Skeleton().SetSkin("");
    }
  }

  void Align(const ItemSlotsData& slots) {
    // Only x and y are replaced. The depth of the object stays as it was.
    auto move = [](engine::Object& object, Vec2 to) {
      object.SetLocalPosition({to, object.LocalPosition().z});
    };
    move(*view.renderSlot, slots.centerOffset);
    // The obstacle moves by half the centre's offset plus its own: with a centre offset of (0, 1)
    // and an obstacle offset of (0, 0.2) it lands at (0, 0.7).
    if (view.obstacleRoot) move(*view.obstacleRoot, slots.centerOffset * 0.5f + slots.obstacleOffset);
  }

  // A building keeps those of its defenders.
  void AddPoints(SkeletonPointsType type) {
    view.points = MakeSkeletonPoints(view, type);
    // The view owns the points and the component only borrows them. One that is already filled is
    // left alone.
    auto& points = view.entity.Get<SkeletonPointsData>().points;
    if (!points) points = view.points.get();
  }
};

// ---- Figures ----

// Standing and running. After a turn it keeps its facing for a while, so that a crowd does not flicker.
class LoopAnimationState final : public BaseState {
 public:
  struct Hold {
    float horizontal = -1, vertical = -1;  // real seconds; below 0 it may turn
  };
  LoopAnimationState(UnitViewState& view, AnimationType type, Hold hold)
      : BaseState(view, type, true), hold(hold) {}

  void Start() override {
    // Begins with the direction last asked for, not with an older one that was still being held.
    view.prevDirectionCache = view.currentDirectionCache;
    BaseState::Start();
  }
  void OnDisable() override {
    // Puts both timers back to -1, so the next start may turn at once.
    left = {};
    BaseState::OnDisable();
  }

 private:
  void AnimationViewUpdate() override {
    const float seconds = view.setUp->time->DeltaTime();
    // A timer stops once it has gone below 0, which is the sign that turning is allowed.
    if (left.horizontal >= 0) left.horizontal -= seconds;
    if (left.vertical >= 0) left.vertical -= seconds;
    BaseState::AnimationViewUpdate();
  }

  Vec2 GetDirectionView() override {
    const IUnitMoveController* mover = view.Mover();
    const Vec2 wanted = view.currentDirectionCache = mover ? mover->GetDirectionForView().Flat() : Vec2();
    Vec2& held = view.prevDirectionCache;
    if (held.x == 0 || held.y == 0) held = wanted;  // along an axis there is no facing to hold
    // A negative part means that the wanted direction has crossed that axis. From a held (1, 1), a
    // wanted (-1, 1) gives (-1, 1) and asks the horizontal timer; (1, -1) gives (1, -1) and asks
    // the vertical one. If both cross, the vertical timer alone decides.
    const Vec2 agreement = wanted * held;
    const bool mayTurn =
        agreement.y < 0 ? left.vertical < 0 : agreement.x < 0 && agreement.y > 0 && left.horizontal < 0;
    // Also the way out for changes within the same quarter: the held vector stays as it is until
    // an axis is crossed.
    if (!mayTurn) return held;
    // Either kind of turn restarts both timers. A runner that has just turned waits 0.35 seconds
    // to turn sideways and 0.3 to turn up or down.
    left = hold;
    return held = wanted;
  }

  Hold hold, left;
};

// Played once, to its end, with the facing that it began with.
template <class Base>
class AttackState final : public Base {
 public:
  explicit AttackState(UnitViewState& view) : Base(view, AnimationType::Attack, false) {}
  bool IsCompleteState() const override { return isComplete; }
  void Start() override {
    this->isPlay = false;
    // When nothing could be played the attack counts as complete at once, since no animation will
    // come to an end and report it.
    isComplete = !this->PlayAnimation();
  }
  void ResetAnimation() override { isComplete = true; }

 private:
  void AnimationStart() override { isComplete = false; }
  void AnimationComplete() override { isComplete = true; }
  // Replaces the base's update with nothing, which is what keeps the facing from the start.
  void AnimationViewUpdate() override {}
  bool isComplete = false;
};

// Is never left. The body lies for a while after its animation, and then goes.
template <class Base>
class DyingState : public Base {
 public:
  DyingState(UnitViewState& view, int32_t MainConfig::*liveTime)
      : Base(view, AnimationType::Death, false), liveTime(liveTime) {}
  bool IsCompleteState() const override { return false; }
  void Start() override {
    this->isPlay = false;
    // Without an animation its end is declared here, so the body still gets its time and is then
    // removed.
    if (!this->PlayAnimation()) AnimationComplete();
  }
  void OnDisable() override {
    // Cancels the token that the wait in Remove was given.
    removal.Cancel();
    Base::OnDisable();
  }

 protected:
  // The setting is in milliseconds: 2500 becomes 2.5. The conversion to float comes before the
  // division and keeps the fraction.
  float LiveSeconds() const { return float((*config).*liveTime) / 1000; }

 private:
  void AnimationComplete() override { Remove(this->view.entity, LiveSeconds(), removal.Token()).Forget(); }
  void AnimationViewUpdate() override {}
  // Static, and with its own copy of the entity, so it does not reach into the state after the
  // wait. The body may have gone by then, hence the second look.
  static engine::Task<> Remove(Entity body, float seconds, engine::CancelToken token) {
    co_await engine::Delay(seconds, std::move(token));
    if (body.IsAlive()) body.Add<Destroy>();
  }

  LazyInject<MainConfig> config;
  int32_t MainConfig::*liveTime;
  engine::CancelSource removal;
};

// A figure also falls. Some only fall, and go as soon as that is over.
class DeathAnimationState final : public DyingState<BaseState> {
 public:
  explicit DeathAnimationState(UnitViewState& view)
      : DyingState(view, &MainConfig::battleBodyLiveTime), fall(view) {}

  void Start() override {
    const Entity unit = view.entity;
    const auto* death = unit.TryGet<DeathEffectData>();
    // Three things rule the death animation out: an entity that is no longer alive, a
    // LifeTimeDeadTag, or death data that says not to play it.
    isFadeDeadByTimer =
        !unit.IsAlive() || unit.Has<LifeTimeDeadTag>() || (death && !death->isPlayDeadAnimation);
    isPlay = isFadeDeadByTimer;  // then its skeleton goes on with what it played
    // Skipping this also skips the timed removal, so MainUpdateView has to remove the body once
    // the fall is complete.
    if (!isFadeDeadByTimer) DyingState::Start();
    const auto named = death ? FindDeathFall(death->typeDeath) : std::nullopt;
    // A fall named by the death data wins over the usual one. It is given half the time that the
    // body lies: 3000 milliseconds make 1.5 seconds.
    fall.Start(named.value_or(UsualFall(unit)), LiveSeconds() / 2);
  }
  void MainUpdateView() override {
    // Marks the entity here and not in MainUpdate, which may run on a worker thread.
    if (isFadeDeadByTimer && fall.IsComplete() && view.entity.IsAlive()) view.entity.Add<Destroy>();
  }
  void OnDisable() override {
    isFadeDeadByTimer = false;
    fall.Disable();
    DyingState::OnDisable();
  }

 private:
  static DeathFall UsualFall(Entity unit) {
    const bool fades =
        !unit.IsAlive() || unit.Has<LifeTimeDeadTag>() || unit.Has<BossTag>() || unit.Has<PlayerTag>();
    return fades ? DeathFall::Fade : DeathFall::Jump;
  }

  DeadBehaviour fall;
  bool isFadeDeadByTimer = false;
};

// ---- Buildings ----

// Has an animation for each facing in its front skeleton. It is never mirrored, nor fitted to a skill.
class CastleBaseState : public BaseState {
 public:
  using BaseState::BaseState;

 private:
  void Turn() override { view.Show(RenderDirectionType::Front); }
  void FitTimeScale() override {}
  std::string GetDirectionAnimationName(const std::vector<std::string>& names) const override {
    constexpr std::array<size_t, 5> kVariants{1, 3, 4, 1, 2};  // counted from the lower right, upwards first
    // Indexed by the facing: LeftBottom is 1 and takes names[3], RightTop is 4 and takes names[2].
    // None falls back to names[1], as RightBottom does. The list therefore needs five names.
    return names[kVariants[size_t(view.currentDirection)]];
  }
};

// ---- Which view has which ----

std::vector<std::string> FillPattern(const std::string& pattern, std::initializer_list<int32_t> variants) {
  // The pattern "run_{0}" with the variants 2 and 1 gives "run_2" and "run_1", in that order.
  std::vector<std::string> names;
  for (int32_t variant : variants) names.push_back(engine::Format(pattern, variant));
  return names;
}

class DefaultInitializer final : public IAnimationInitializer {
  std::unique_ptr<BaseState> GetAnimationState(AnimationType type, UnitViewState& view) const override {
    using Hold = LoopAnimationState::Hold;
    switch (type) {
      case AnimationType::Idle:
        return std::make_unique<LoopAnimationState>(view, type, Hold{1, 1});
      case AnimationType::Run:
        return std::make_unique<LoopAnimationState>(view, type, Hold{0.35f, 0.3f});
      case AnimationType::Attack:
        return std::make_unique<AttackState<BaseState>>(view);
      case AnimationType::Death:
        return std::make_unique<DeathAnimationState>(view);
      default:
        return nullptr;
    }
  }
  std::vector<std::string> GetDirectionAnimationNames(const std::string& pattern) const override {
    // In the order of UnitDirection: both lower facings get variant 1, both upper ones and None
    // get variant 2. Left and right share their names.
    return FillPattern(pattern, {2, 1, 2, 1, 2});
  }
};

class CastleInitializer final : public IAnimationInitializer {
  std::unique_ptr<BaseState> GetAnimationState(AnimationType type, UnitViewState& view) const override {
    switch (type) {
      case AnimationType::Idle:
      case AnimationType::Run:
        // Idle and run are the same plain state for a castle, without the timers that hold a
        // figure's facing.
        return std::make_unique<CastleBaseState>(view, type, true);
      case AnimationType::Attack:
        return std::make_unique<AttackState<CastleBaseState>>(view);
      case AnimationType::Death:
        // Uses the dying state directly, so a castle lies for its own length of time but has no
        // fall.
        return std::make_unique<DyingState<CastleBaseState>>(view, &MainConfig::battleBodyCastleLiveTime);
      default:
        return nullptr;
    }
  }
  std::vector<std::string> GetDirectionAnimationNames(const std::string& pattern) const override {
    // The first name repeats variant 1 for a view without a facing, so from there on the index
    // equals the variant: names[3] is variant 3.
    return FillPattern(pattern, {1, 1, 2, 3, 4});
  }
};

}  // namespace

std::shared_ptr<StatesAdapter> IAnimationInitializer::GetAnimationStatesAdapter(FSMState state,
                                                                                UnitViewState& view) const {
  // Gives null for a state without an animation of its own. Init and SetSkin are filled in below,
  // alike for figures and castles; for the rest the caller gets null and has to expect it.
  std::unique_ptr<BaseState> made = GetAnimationState(ConvertToAnimation(state), view);
  if (state == FSMState::Init) made = std::make_unique<InitState>(view);
  if (state == FSMState::SetSkin) made = std::make_unique<SetSkinState>(view);
  return made ? std::make_shared<StatesAdapter>(state, std::move(made)) : nullptr;
}

// Initializers hold no data, so one of each kind can serve many views.
const IAnimationInitializer& GetInitializer(bool isCastle) {
  if (isCastle) return The<CastleInitializer>();
  return The<DefaultInitializer>();
}

}  // namespace Tovaru::Game::Animation
