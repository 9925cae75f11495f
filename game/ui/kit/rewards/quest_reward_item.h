#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/api/reward_item.h"

namespace Tovaru::Game {

// The card of an amount of money that a quest pays.
class QuestRewardItem final : public engine::Component, public IRewardItem {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const AddressableSprites::AddressableSprite& picture, const std::string& text) override;
  void SetState(RewardItemParamState state) override;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("amount", self.amount);
    field("shade", self.shade);
  }

 private:
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> amount;
  engine::Ref<engine::Object> shade;  // over what is not available
};

}  // namespace Tovaru::Game
