#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/rewards/chest_info_rows.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

// What the chests of a tier hold where the player stands.
class ChestContentsView final : public engine::Component {
 public:
  void Show(ChestTier tier);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("chestImage", self.chestImage, {.required = true});
    field("chestEntities", self.chestEntities, {.required = true});
    field("chestName", self.chestName, {.required = true});
    field("gold", self.gold, {.required = true});
    field("goldAmount", self.goldAmount, {.required = true});
    field("cards", self.cards, {.required = true});
    field("resources", self.resources, {.required = true});
    field("resourceTemplate", self.resourceTemplate, {.required = true});
  }

 private:
  void ShowChest(const ChestData* chest) const;
  void ShowResources(std::span<const RewardPtr> rewards);

  engine::Ref<engine::ui::Image> chestImage;
  std::vector<ChestEntity> chestEntities;
  engine::Ref<engine::ui::Label> chestName, goldAmount;
  engine::Ref<engine::Object> gold, cards, resources;
  engine::Ref<ChestInfoResourceController> resourceTemplate;
  std::vector<engine::Ref<ChestInfoResourceController>> spawnedResources;
};

// The same as a screen of its own.
class ChestInfoCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("contents", self.contents, {.required = true});
    field("close", self.close, {.required = true});
    field("shade", self.shade, {.required = true});
  }

 private:
  engine::Ref<ChestContentsView> contents;
  engine::Ref<UIButton> close, shade;
};

}  // namespace Tovaru::Game
