/*
 * Declares the screen that reveals a chest's rewards, and the data it is set up with: rigs by
 * tier, and particles by tier and step. The canvas settles on one tier from the chest's id, and
 * uses it both for the rig and to ask the effects container for matching particles.
 */
#pragma once
#include "engine/render/particles.h"
#include "engine/render/skeletons.h"
#include "framework/router/rout_container.h"
#include "game/ui/hub/chests/chest_rewards_container.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// Each step is paired with a name in the table below, so a new step needs an entry there as well.
enum class ChestEffectStep : int32_t { Open = 0, CardReceive = 1, LastCardReceive = 2 };
inline engine::NameTable<ChestEffectStep> EnumNames(ChestEffectStep) {
  using enum ChestEffectStep;
  return {{"Open", Open}, {"CardReceive", CardReceive}, {"LastCardReceive", LastCardReceive}};
}

struct ParticleStepParam {
  ChestTier chestTier{};
  ChestEffectStep step = ChestEffectStep::Open;
  // Either may be absent; Play() skips the missing one.
  engine::Ref<engine::ParticleEmitter> particles, frontParticles;

  static void Fields(auto& self, auto& field) {
    field("chestTier", self.chestTier, {.required = true});
    field("step", self.step, {.required = true});
    field("particles", self.particles, {.optional = true});
    field("frontParticles", self.frontParticles, {.optional = true});
  }
};

// The effects of a chest, for each step of its opening.
class ChestEffectsContainer final : public engine::Component {
 public:
  void Play(ChestTier tier, ChestEffectStep step) const;

  static void Fields(auto& self, auto& field) { field("stepParams", self.stepParams); }

 private:
  // The first entry that matches both tier and step is played, so a second one for the same pair
  // has no effect.
  std::vector<ParticleStepParam> stepParams;
};

struct ChestRigParam {
  ChestTier tier{};
  engine::Asset<engine::skeletal::SkeletonData> rig;

  static void Fields(auto& self, auto& field) {
    field("tier", self.tier, {.required = true});
    field("rig", self.rig, {.required = true});
  }
};

// Shows what a chest has held, a card for each tap. It pays nothing: the player has it all already.
class ChestRewardsCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    field("continue", self.continueButton);
    field("close", self.closeButton);
    field("title", self.title);
    field("effects", self.effects);
    field("cards", self.cards);
    field("counter", self.counter);
    field("counterText", self.counterText);
    field("rig", self.rig);
    field("chest", self.chest);
    // Needs at least one entry, since the last one serves chests that are unknown or whose tier
    // has no rig.
    field("rigParams", self.rigParams, {.required = true});
  }

 private:
  using Pack = std::vector<RewardChestData>;
  void ShowChest(const std::string& id);
  // Starts packs.front() from its first entry, so the queue must not be empty.
  void BeginPack();
  void OnContinue();
  void RevealCard();
  void ShowEndAnimation();
  void UpdateView() const;

  engine::Ref<UIButton> continueButton, closeButton;
  engine::Ref<engine::ui::Label> title, counterText;
  engine::Ref<ChestEffectsContainer> effects;
  engine::Ref<ChestRewardsContainer> cards;
  engine::Ref<engine::Object> counter;
  engine::Ref<engine::SkeletonPlayer> rig;
  engine::Ref<engine::ui::Group> chest;
  std::vector<ChestRigParam> rigParams;

  // The tier of the chosen rig, which is not the chest's own when the last rig had to step in.
  ChestTier tier{};
  std::deque<Pack> packs;  // the first one is being shown
  // Counts the entries revealed in the front pack, from 0 up to its size; once there, the next tap
  // moves on.
  size_t currentCardIndex = 0;
  engine::Tween finishAnimation;
};

}  // namespace Tovaru::Game
