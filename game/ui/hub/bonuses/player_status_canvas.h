/*
 * Declares the status pop-up: Fields() ties its references to names, OnOpen() fills them, and
 * OnFrame() keeps the reward's timer going.
 */
#pragma once
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/status/status_badge.h"

namespace Tovaru::Game {

// The player's tier and the next one, what it adds to packs of crystals, and its reward.
class PlayerStatusCanvas final : public PopUpCanvas {
 public:
  // Only the timer moves while the screen is open; UpdateInfo() runs once, from OnOpen().
  void OnFrame() override { UpdateRewardTimer(); }

  static void Fields(auto& self, auto& field) {
    // The base lists its own fields here; without this call they would be left out.
    PopUpCanvas::Fields(self, field);
    field("current", self.currentStatusContainer);
    field("next", self.nextStatusContainer);
    // The only optional reference of this class, which is why it is handed to SetShown() and not
    // dereferenced.
    field("arrow", self.arrow, {.optional = true});
    field("description", self.descText);
    field("progress", self.progressSlider);
    field("progressText", self.currencyText);
    field("packs", self.packsContainer);
    field("modifier", self.crystalsModificatorText);
    field("toPacks", self.toPacksButton);
    field("rewards", self.rewardsContainer);
    field("rewardIcon", self.rewardImage);
    field("rewardAmount", self.rewardAmount);
    field("take", self.takeRewardButton);
    field("wait", self.cantTakeRewardContainer);
    field("waitText", self.timerText);
  }

 private:
  void OnOpen() override;
  void UpdateInfo();
  void UpdatePerks(const StatusInfo& status);
  // It can be const because it changes only the objects behind the references.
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
