#pragma once
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/status/status_badge.h"

namespace Tovaru::Game {

// The player's tier and the next one, what it adds to packs of crystals, and its reward.
class PlayerStatusCanvas final : public PopUpCanvas {
 public:
  void OnFrame() override { UpdateRewardTimer(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PopUpCanvas::Fields(self, field);
    field("current", self.currentStatusContainer, {.required = true});
    field("next", self.nextStatusContainer, {.required = true});
    field("arrow", self.arrow);
    field("description", self.descText, {.required = true});
    field("progress", self.progressSlider, {.required = true});
    field("progressText", self.currencyText, {.required = true});
    field("packs", self.packsContainer, {.required = true});
    field("modifier", self.crystalsModificatorText, {.required = true});
    field("toPacks", self.toPacksButton, {.required = true});
    field("rewards", self.rewardsContainer, {.required = true});
    field("rewardIcon", self.rewardImage, {.required = true});
    field("rewardAmount", self.rewardAmount, {.required = true});
    field("take", self.takeRewardButton, {.required = true});
    field("wait", self.cantTakeRewardContainer, {.required = true});
    field("waitText", self.timerText, {.required = true});
  }

 private:
  void OnOpen() override;
  void UpdateInfo();
  void UpdatePerks(const StatusInfo& status);
  void UpdateRewardTimer() const;
  void OnTakeReward();
  void GoToPacks();

  engine::Ref<PlayerStatusContainer> currentStatusContainer, nextStatusContainer;
  engine::Ref<engine::Object> arrow, packsContainer, rewardsContainer, cantTakeRewardContainer;
  engine::Ref<engine::ui::Label> descText, currencyText, crystalsModificatorText, rewardAmount, timerText;
  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::ui::Image> rewardImage;
  engine::Ref<UIButton> toPacksButton, takeRewardButton;
};

}  // namespace Tovaru::Game
