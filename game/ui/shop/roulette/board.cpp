/*
 * Draws the slots of the roulette and moves the dog along them. A slot keeps its reward and the
 * takes left, and derives its look and its pulse from them. The dog has one movement tween at a
 * time: each hop goes through MoveSkeleton, which kills the former tween before it starts the
 * next. The long run awaits hop after hop, and at its end puts slots, portals, dog and trail back
 * to rest.
 */
#include "game/ui/shop/roulette/board.h"

#include "engine/audio/play.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void RouletteSlotController::SetReward(const RouletteReward& next) {
  reward = next;
  const RewardPtr own = ConvertToBaseReward(reward);
  ShowPicture(*rewardImage, CurrencyOf(own.get()) ? BaseRewardExtension::GetSpriteRewardIcon(own.get())
                                                  : BaseRewardExtension::GetSpriteRewardIconOne(own.get()))
      .Forget();
  const bool isSkin = own && own->Type() == RewardType::CastleSkin;
  // The empty text also makes UpdateContainers keep the label hidden for a skin.
  countReward->SetText(isSkin ? "" : BaseRewardExtension::GetAmountFormat(own.get()));

  // Needed for front() below, which serves both a rarity without an entry and an entry without a
  // border.
  if (slotBackgrounds.empty()) return;
  const RouletteSlot* look = FindBy(slotBackgrounds, &RouletteSlot::rarity, reward.Rarity);
  backgroundImage->SetSprite(look && look->border ? look->border : slotBackgrounds.front().border);
}

void RouletteSlotController::UpdateContainers() {
  takenContainer->SetActive(!HasTakes());
  SetShown(countReward, HasTakes() && !countReward->Text().empty());
}

void RouletteSlotController::SetSlotState(bool resetScale) {
  constexpr float kSeconds = 0.4f, kSmallest = 0.7f;
  pulse.Kill();
  if (resetScale || !HasTakes()) return GetObject().SetScale(1);
  // The low point is taken from the present scale: from 1 it shrinks to 0.7, but when called again
  // at 0.8 it goes down to 0.56. Either way it ends at 1.
  pulse = engine::Sequence()
              .Append(engine::Tween::Scale(GetObject(), kSmallest * GetObject().Scale().x, kSeconds))
              .Append(engine::Tween::Scale(GetObject(), 1, kSeconds));
}

size_t FirstWithTakes(const RouletteSlots& slots) {
  const auto at = std::ranges::find_if(slots, [](const auto& slot) { return slot->HasTakes(); });
  return at == slots.end() ? 0 : size_t(at - slots.begin());
}

void RouletteAnimationController::Init() {
  isRunning = false;
  dog->Init(rigId, loading.Token()).Forget();
}

void RouletteAnimationController::Disable() {
  loading.Cancel();
  tween.Kill();
  dog->Disable();
}

void RouletteAnimationController::PutOn(const RouletteSlotController& slot) {
  // A hop still under way would otherwise pull the dog off the slot he is put on.
  tween.Kill();
  GetObject().SetPosition(slot.GetObject().Position());
  Face(slot);
}

void RouletteAnimationController::PlayAnimation(RouletteSlotController& nextSlot, float seconds) {
  nextSlot.SetSlotState(false);
  MoveSkeleton(nextSlot, seconds);
}

engine::Routine RouletteAnimationController::MoveToSlotAnimation(size_t index, size_t endIndex,
                                                                 RouletteSlots slots, float seconds) {
  // With 10 slots, all with takes, a run from 8 to 2 visits 8 and 9, wraps to 0, goes on to 1 and
  // leaves the last hop to the line after the loop. The wrap lands on the first slot with takes,
  // so from there endIndex is met only if it does not lie before that slot.
  for (; index != endIndex; ++index) {
    if (index >= slots.size()) {
      index = FirstWithTakes(slots);
      PutOn(*slots[index]);
      slots.front()->SetActivePortal(true);
      slots.back()->SetActivePortal(true);
      if (index == endIndex) break;
    }
    slots[index]->SetSlotState(false);
    co_await MoveSkeleton(*slots[index], seconds).SetEase(engine::Ease::Linear).Done();
  }
  // The last hop is left without the linear ease of those before it.
  co_await MoveSkeleton(*slots[endIndex], seconds).Done();

  for (const auto& slot : slots) {
    slot->SetSlotState(true);
    slot->SetActivePortal(false);
  }
  isRunning = false;
  dog->SetAnimation(AnimationType::Idle, true);
  trail->Stop();
}

void RouletteAnimationController::Face(const RouletteSlotController& slot) {
  dog->GetObject().SetScale({slot.MirrorSlot ? -1.0f : 1.0f, 1, 1});
}

engine::Tween RouletteAnimationController::MoveSkeleton(const RouletteSlotController& slot, float seconds) {
  Face(slot);
  // Begun anew at each hop, his legs would never get through a stride.
  if (!std::exchange(isRunning, true)) dog->SetAnimation(AnimationType::Run, true);
  engine::audio::PlaySound("tick");
  if (!trail->IsPlaying()) trail->Play();
  tween.Kill();
  // Also kept in the member, so that PutOn and Disable can stop a hop that a routine is still
  // awaiting.
  return tween = engine::Tween::Move(GetObject(), slot.GetObject().Position().Flat(), seconds);
}

}  // namespace Tovaru::Game
