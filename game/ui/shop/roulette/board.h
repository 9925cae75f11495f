#pragma once
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::Game {

// The background of the slots of one rarity.
struct RouletteSlot {
  int32_t rarity = 0;
  engine::Asset<engine::Sprite> border;

  static void Fields(auto& self, auto& field) {
    field("rarity", self.rarity, {.required = true});
    field("border", self.border);
  }
};

// One field of the board.
class RouletteSlotController final : public engine::Component {
 public:
  void SetReward(const RouletteReward& next);
  const RouletteReward& Reward() const { return reward; }
  void TakenFromSlot(int32_t count, int32_t maxCount) { takenCount = count, maxTakenCount = maxCount; }
  int32_t TakenCount() const { return takenCount; }  // how often it can still be won
  int32_t MaxTakenCount() const { return maxTakenCount; }
  bool HasTakes() const { return takenCount > 0; }

  void UpdateContainers();
  void SetSlotState(bool resetScale);  // else it pulses, while it has takes
  void SetActivePortal(bool isShown) { portal->SetActive(isShown); }

  int32_t Id = 0;
  bool MainReward = true;
  bool MirrorSlot = false;  // in its row the way leads to the left

  static void Fields(auto& self, auto& field) {
    field("icon", self.rewardImage);
    field("amount", self.countReward);
    field("slotBackgrounds", self.slotBackgrounds);
    field("background", self.backgroundImage);
    field("taken", self.takenContainer);
    field("portal", self.portal);
  }

 private:
  engine::Ref<engine::ui::Image> rewardImage, backgroundImage;
  engine::Ref<engine::ui::Label> countReward;
  std::vector<RouletteSlot> slotBackgrounds;  // the first is for all that have none
  engine::Ref<engine::Object> takenContainer, portal;
  RouletteReward reward;
  int32_t takenCount = 0, maxTakenCount = 0;
  engine::Tween pulse;
};

using RouletteSlots = std::vector<engine::Ref<RouletteSlotController>>;  // along the way

size_t FirstWithTakes(const RouletteSlots& slots);  // 0 when none has any

// The dog that runs over the board.
class RouletteAnimationController final : public engine::Component {
 public:
  void Init();
  void Disable();
  void EnableSkeleton(bool isShown) { dog->GetObject().SetActive(isShown); }

  void PutOn(const RouletteSlotController& slot);  // at once
  void PlayAnimation(RouletteSlotController& nextSlot, float seconds);
  // Slot by slot, each in so many seconds, and through the portals from the last to the first.
  engine::Routine MoveToSlotAnimation(size_t startIndex, size_t endIndex, RouletteSlots slots, float seconds);
  void PlayStarsAnimation() { stars->Play(); }

  static void Fields(auto& self, auto& field) {
    field("rigId", self.rigId, {.required = true});
    field("dog", self.dog);
    field("trail", self.trail);
    field("stars", self.stars);
  }

 private:
  void Face(const RouletteSlotController& slot);
  engine::Tween MoveSkeleton(const RouletteSlotController& slot, float seconds);

  std::string rigId;
  engine::Ref<RigContainer> dog;
  engine::Ref<engine::ParticleEmitter> trail, stars;
  engine::CancelSource loading;
  engine::Tween tween;
  bool isRunning = false;
};

}  // namespace Tovaru::Game
