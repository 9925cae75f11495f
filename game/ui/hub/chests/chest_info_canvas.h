/*
 * Declares a contents view that can be shown repeatedly for different tiers, and a screen that
 * wraps such a view with two ways to close it.
 */
#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/rewards/chest_info_rows.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

// What the chests of a tier hold where the player stands.
class ChestContentsView final : public engine::Component {
 public:
  void Show(ChestTier tier);

  static void Fields(auto& self, auto& field) {
    field("chestImage", self.chestImage);
    // Required, because the chest's picture is looked up in this list by tier.
    field("chestEntities", self.chestEntities, {.required = true});
    field("chestName", self.chestName);
    field("gold", self.gold);
    field("goldAmount", self.goldAmount);
    field("cards", self.cards);
    field("resources", self.resources);
    field("resourceTemplate", self.resourceTemplate);
  }

 private:
  // Accepts null, and then hides both the cards and the gold.
  void ShowChest(const ChestData* chest) const;
  void ShowResources(std::span<const RewardPtr> rewards);

  engine::Ref<engine::ui::Image> chestImage;
  std::vector<ChestEntity> chestEntities;
  engine::Ref<engine::ui::Label> chestName, goldAmount;
  engine::Ref<engine::Object> gold, cards, resources;
  engine::Ref<ChestInfoResourceController> resourceTemplate;
  // Grows to the longest list shown so far; spare rows are switched off and kept.
  std::vector<engine::Ref<ChestInfoResourceController>> spawnedResources;
};

// The same as a screen of its own.
class ChestInfoCanvas final : public Managers::Router::UICanvas {
 public:
  // Waits for the base's Init() before it subscribes and reads the tier from the router.
  engine::Task<> Init() override;

  static void Fields(auto& self, auto& field) {
    field("contents", self.contents);
    field("close", self.close);
    field("shade", self.shade);
  }

 private:
  engine::Ref<ChestContentsView> contents;
  engine::Ref<UIButton> close, shade;
};

}  // namespace Tovaru::Game
