/*
 * Runs a unit's animations as states over a front and a back skeleton, and looks after its bars,
 * its draw depth and the objects attached to it. InjectActivation binds it, clears what was
 * playing and sends the machine through Init and SetSkin to Idle. PlayAnimation only queues
 * orders; TrySwitchState is where one state is left and the next entered, and it shows the picture
 * once that is set up. Disable undoes the binding, so that the same object can serve another unit.
 */
#include "game/battle/view/units/unit_view_controller.h"

#include "game/battle/combat/units/battle_records.h"
#include "game/battle/view/animation/animation_events.h"

namespace Tovaru::Game::Animation {

namespace {
constexpr float kRatioYByDrawOrder = 0.01f;  // depth for a unit of height: who stands lower is in front
}

void UnitViewController::OnCreated() {
  view.renderSlot = rendererRoot;
  view.obstacleRoot = obstacle;
  size_t side = 0;
  // The order matters: the front skeleton gets index 0, which Reveal reads for the height of the
  // bars.
  for (const auto& player : {front, back}) {
    player->SetRunsByItself(false);
    view.skeletons[side++] = {player, &player->GetObject().Get<engine::SkeletonRenderer>()};
  }
  rendererRoot->SetActive(false);
}

// ---- Binding ----

void UnitViewController::InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp,
                                          std::shared_ptr<const AnimTempState> look) {
  view.entity = entity;
  view.setUp = std::move(setUp);
  view.look = std::move(look);
  machine = FSMSwitchService(entity);
  if (originalRigId.empty()) originalRigId = RigIdLast();
  // States made for an earlier binding are used again unless the skeleton has to be set up anew.
  if (view.IsReInitSkeleton()) CreateStates();

  // The queue and the current animation are reset separately. Both may still be in use when a
  // bound unit only changes its look.
  ResetAnimationState(true);
  ResetAnimationState(false);
  machine.RemoveAutoPermanentNext();
  machine.Init(*this);
  machine.SwitchState(FSMState::X, FSMState::Init);
  machine.AddAutoPermanentNext({{false, FSMState::SetSkin}, {true, FSMState::Idle}});

  if (health) health->Init(entity);
  if (lifetime) lifetime->Init(entity);
  // Defenders keep the depth that TryEquipObject gives them; for other units OnUpdate works it out
  // in each frame.
  saveDrawPosition = entity.Has<Components::GroupUnits>();
}

void UnitViewController::CreateStates() {
  allStates.clear();
  // Walks the enum by number, so a state has to lie between Init and Death to be made. Those for
  // which the initializer gives nothing get no entry.
  for (int32_t state = int32_t(FSMState::Init); state <= int32_t(FSMState::Death); ++state) {
    if (auto made = view.look->initializer->GetAnimationStatesAdapter(FSMState(state), view))
      allStates.emplace(FSMState(state), std::move(made));
  }
}

void UnitViewController::OnUpdate() {
  if (!saveDrawPosition) SetDrawPosition(rendererRoot->Position(), false);
  if (health) health->UpdateView();
  if (lifetime) lifetime->UpdateView();
}

void UnitViewController::Disable() {
  // The last state is left while the entity is still bound and its components are in place.
  if (auto last = std::exchange(currentState, nullptr)) last->ExitState(view.entity);
  for (const auto& [state, adapter] : allStates) adapter->State().OnDisable();
  for (const RenderDirectionData& each : view.skeletons) each.Forget();
  view.entity.Remove<EventListenerAdaptorContainer>();
  view.points = nullptr;
  view.ForgetFacing();
  // Goes straight to the view, because SetColor of this class does nothing while the picture is
  // not set up.
  view.SetColor(engine::kWhite);
  view.SetRecoil({});

  rendererRoot->SetActive(false);
  rendererRoot->SetRotation(Vec3());
  rendererRoot->SetLocalPosition({});
  // The list is emptied first, and objects that are gone by now are skipped. The others must leave
  // the root, which has just been switched off.
  for (const auto& object : std::exchange(view.equipSceneObjects, {})) {
    if (object) ResetEquip(*object);
  }
  if (health) health->Disable();
}

// ---- States ----

BaseState* UnitViewController::StateFor(FSMState state) const {
  const auto at = allStates.find(state);
  return at == allStates.end() ? nullptr : &at->second->State();
}

bool UnitViewController::TrySwitchState(FSMState next, FSMState) {
  const auto at = allStates.find(next);
  // A state that this unit lacks counts as switched to, so an order for it does not hold up the
  // queue; the current state simply goes on.
  if (at == allStates.end()) return true;
  // False leaves everything as it is while the current state has not finished.
  if (currentState && !currentState->State().IsCompleteState()) return false;
  // Taken before the switch, so that Reveal runs only on the one that completes the set-up.
  const bool wasDressed = IsAllInit();
  if (currentState) currentState->ExitState(view.entity);
  currentState = at->second;
  currentState->EnterState(view.entity);
  if (!wasDressed && IsAllInit()) Reveal();
  return true;
}

void UnitViewController::Reveal() {
  rendererRoot->SetActive(true);
  if (bars)
    bars->SetLocalPosition({0, view.skeletons[0].boundsAtRest.High().y * front->GetObject().Scale().y});
}

std::optional<AnimationType> UnitViewController::CurrentAnimationType() const {
  if (!currentState) return std::nullopt;
  return ConvertToAnimation(currentState->FsmState());
}

void UnitViewController::PlayAnimation(AnimationType type, int32_t repeatCount, float timeScale,
                                       bool subAnimation, bool forceAnimation, bool ignoreLastLoopTrack) {
  if (!view.entity.IsAlive()) return;
  if (forceAnimation) {
    // While permanent orders are waiting, such as those from InjectActivation, the current
    // animation is not reset, only the queue is cleared.
    if (!machine.HasFsmAutoPermanent()) ResetAnimationState(false);
    machine.RemoveAutoNextSwitch(true);
  }
  const FSMState target = ConvertToFSM(type);
  if (BaseState* state = StateFor(target)) state->UpdateTimeScale(timeScale);
  // With no repeats a sub-animation changes only the time scale, which has been set just above.
  if (subAnimation && repeatCount < 1) return;

  const bool breaksLoop =
      currentState && currentState->State().IsLoop() && !ignoreLastLoopTrack && !IsLoopAnimation(type);
  // One order for each repeat: 2 queues the same state twice, and 0 or less queues none.
  FSMOrders orders(size_t(std::max(repeatCount, 0)), {!ignoreLastLoopTrack, target});
  // Brings the unit back to a loop afterwards. An animation played once over a loop gives two
  // orders, itself and then that loop.
  if (forceAnimation || breaksLoop) orders.push_back({true, GetOptimalNextLoop()});
  machine.AddAutoNextState(orders);
}

bool UnitViewController::IsLoopAnimation(AnimationType type) const {
  return HasAnimation(type) && StateFor(ConvertToFSM(type))->IsLoop();
}

bool UnitViewController::CheckCurrentAnimation(AnimationType type, bool subAnimation) const {
  // A sub-animation is looked for among the waiting orders, any other in the state that is
  // playing.
  return subAnimation ? machine.HasFSMAutoNextState(ConvertToFSM(type)) : CurrentAnimationType() == type;
}

void UnitViewController::ResetSwitchService() {
  view.entity.Remove<EventSenderGroupAdapter>();
  machine.Reset();
}

FSMState UnitViewController::GetOptimalNextLoop() const {
  // The loop that is playing is preferred, then the first one among the states; X means that there
  // is none.
  if (currentState && currentState->State().IsLoop()) return currentState->FsmState();
  for (const auto& [state, adapter] : allStates) {
    if (adapter->State().IsLoop()) return state;
  }
  return FSMState::X;
}

void UnitViewController::ResetAnimationState(bool subAnimation) {
  if (subAnimation) {
    machine.RemoveAutoNextSwitch(true);
  } else if (currentState) {
    currentState->State().ResetAnimation();
  }
}

bool UnitViewController::TryResetCurrentAnimationState(AnimationType type) {
  if (!CheckCurrentAnimation(type, false)) return false;
  ResetAnimationState(false);
  return true;
}

bool UnitViewController::TryAddListenerEventAnimation(Entity listener) {
  if (!IsAllInit() || !view.entity.Has<EventListenerAdaptorContainer>()) return false;
  // A listener that has a state but no animation yet is turned down; one without a state is
  // accepted.
  if (CurrentStateOf(listener) && CurrentAnimationOf(listener) == AnimationType::None) return false;
  auto& listeners = view.entity.Get<EventSenderGroupAdapter>().entitiesListener;
  // Asking again is harmless, since a listener is entered once.
  if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
    listeners.push_back(listener);
  return true;
}

// ---- The picture ----

void UnitViewController::SetDrawPosition(Vec3 worldPosition, bool keep) {
  // When kept, OnUpdate no longer replaces the depth with one taken from the root's own height.
  saveDrawPosition = keep;
  const Vec3 now = rendererRoot->LocalPosition();
  // A height of 3 gives a depth of 0.03, and a unit at 1 gets 0.01 and so is in front of it.
  const float depth = worldPosition.y * kRatioYByDrawOrder;
  if (depth != now.z) rendererRoot->SetLocalPosition({now.Flat(), depth});
}

// Who has died fades as his fall has it, whatever tints him or ends.
void UnitViewController::SetColor(Color color) {
  const bool isFalling = CurrentAnimationType() == AnimationType::Death;
  if (IsAllInit()) view.SetColor(isFalling ? color.WithAlpha(view.GetColor().a) : color);
}

bool UnitViewController::TryEquipObject(engine::Object& object) {
  constexpr float kJustInFront = -0.0001f;  // of what is drawn before the separator, and behind the rest
  if (!view.entity.IsAlive()) return false;
  // Only the first slot counts, and it has to be of the right type and name a bone.
  const auto& bones = view.look->rigInfo->data.itemSlots.boneDatas;
  if (bones.empty() || bones[0].equipType != EquipBoneType::UnitToCastle || bones[0].equipBone.empty())
    return false;

  object.SetParent(rendererRoot.Get());
  object.SetLocalPosition({});
  // SetDrawPosition expects a height, so -0.0001 ends up as a depth of -0.000001. It is kept, or
  // the unit's next update would overwrite it.
  if (auto* unit = object.Find<UnitViewController>()) unit->SetDrawPosition({0, kJustInFront}, true);
  object.GetOrAdd<engine::BoneFollower>().Follow(*front, bones[0].equipBone);
  auto& equipped = view.equipSceneObjects;
  // An object that is equipped again follows the bone anew but is listed once, so Disable handles
  // it once.
  if (std::find(equipped.begin(), equipped.end(), &object) == equipped.end()) equipped.emplace_back(&object);
  return true;
}

// What has gone back to its pool before may stand somewhere else by now.
void UnitViewController::ResetEquip(engine::Object& object) const {
  if (object.Parent() != rendererRoot.Get()) return;
  if (auto* follower = object.Find<engine::BoneFollower>()) follower->Destroy();
  // Puts it beside this unit, below the same parent.
  object.SetParent(GetObject().Parent(), true);
}

}  // namespace Tovaru::Game::Animation
