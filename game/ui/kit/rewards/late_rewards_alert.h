#pragma once
#include "framework/ui/alert_views/awards.h"

namespace Tovaru::Game {

// Tells the player what he was given without a tap; see LateRewards.
void TellOfLateRewards();

// Any of the game's rewards on the framework's alert, each on a card of its own.
class RewardAwardsController final : public GameCore::Features::Alerts::BaseAwardObject {
 public:
  void SetData(const std::string& rewardId,
               const GameCore::Features::Alerts::RewardAdditionalData& received) override;

  static void Fields(auto& self, auto& field) { field("card", self.cardTemplate, {.required = true}); }

 private:
  std::string cardTemplate;  // with a RewardItem
};

}  // namespace Tovaru::Game
