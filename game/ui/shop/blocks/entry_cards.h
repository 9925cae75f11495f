#pragma once
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::GameCore::Features::DailyLogin {
class DailyLoginFeature;
}

// The blocks of the shop page that lead somewhere else. Each is hidden in a game without its feature.
namespace Tovaru::Game {

// Leads to the roulette, once the tutorial has got that far.
class RouletteContainer final : public engine::Component {
 public:
  void Init();
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("rigId", self.rigId, {.required = true});
    field("figure", self.rigContainer);
    field("open", self.activeButton);
    field("locked", self.lockedButton);
  }

 private:
  std::string rigId;
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<UIButton> activeButton, lockedButton;
  engine::CancelSource loading;
  engine::Bag disp;
};

// Counts the days of the daily rewards that wait, and opens their calendar.
class DailyRewardsContainer final : public engine::Component {
 public:
  void Init();
  void Disable();
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("info", self.infoButton);
    field("take", self.takeButton);
    field("lockButton", self.lockButton);
    field("lockText", self.lockText);
    field("content", self.content);
    field("timerText", self.timerText);
    field("notificationCounter", self.notificationCounter);
  }

 private:
  void UpdateView();

  engine::Ref<UIButton> infoButton, takeButton, lockButton;
  engine::Ref<engine::Object> content;
  engine::Ref<UIText> lockText;
  engine::Ref<engine::ui::Label> timerText, notificationCounter;
  GameCore::Features::DailyLogin::DailyLoginFeature* daily = nullptr;  // while it is bound
  int64_t shownSeconds = 0;
  engine::Bag disp;
};

// Says what an invited friend brings, and opens the invitations.
class ReferralInviteCardItem final : public engine::Component {
 public:
  void Init();
  void Disable() { clicks.End(); }

  static void Fields(auto& self, auto& field) {
    field("invite", self.button);
    field("rewardText", self.rewardText);
  }

 private:
  engine::Ref<UIButton> button;
  engine::Ref<engine::ui::Label> rewardText;
  engine::Subscription clicks;
};

}  // namespace Tovaru::Game
