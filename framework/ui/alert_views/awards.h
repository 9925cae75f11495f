#pragma once
#include "engine/scene/component.h"
#include "framework/alerts/notices.h"

namespace Tovaru::GameCore::Features::Alerts {

// Shows one kind of reward on the alert that tells what was given.
class BaseAwardObject : public engine::Component {
 public:
  virtual void SetData(const std::string& rewardId, const RewardAdditionalData& received) {
    id = rewardId;
    data = received;
  }

 protected:
  std::string id;
  RewardAdditionalData data;
};

void DeclareAwardAlerts();

}  // namespace Tovaru::GameCore::Features::Alerts
