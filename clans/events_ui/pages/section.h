#pragma once
#include "clans/events_ui/parts/clan_views.h"
#include "clans/events_ui/parts/refresh_gate.h"
#include "clans/widgets/clan_screens.h"

namespace Tovaru::Clans {

// While the map runs: the energy, or the time until there is some again, and the three clans.
class VersusEventBattleRootController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event);
  void UpdateTimer(const VersusEvent& event);

  static void Fields(auto& self, auto& field) {
    field("clanPreviews", self.clanPreviews, {.required = true});
    field("energyText", self.energyText);
    field("timerText", self.timerText);
  }

 private:
  ClanPreviews clanPreviews;
  engine::Ref<engine::ui::Label> energyText, timerText;
};

// After it: the podium, and whether a prize waits.
class VersusEventRewardRootController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event);

  static void Fields(auto& self, auto& field) {
    field("podium", self.podium, {.required = true});
    field("takeReward", self.takeReward);
    field("additionalInfo", self.additionalInfo);
    field("clanPosInfoText", self.clanPosInfoText);
  }

 private:
  Podium podium;
  engine::Ref<engine::Object> takeReward, additionalInfo;
  engine::Ref<engine::ui::Label> clanPosInfoText;
};

// The versus event on the clans' landing panel; a tap leads to the map. It is there for a member, until he
// has taken the prize of this map.
class VersusEventSectionController final : public GameSection {
 public:
  const engine::Event<>& OnHide() const override { return hidden; }
  void SetData(LandingPanelBase& host) override;
  void UpdateInfo() override { Validate(this).Forget(); }
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("battleRoot", self.battleRoot);
    field("rewardRoot", self.rewardRoot);
    field("buttons", self.buttons, {.required = true});
  }

 private:
  using SelfRef = engine::Ref<VersusEventSectionController>;
  static engine::Task<> Validate(SelfRef self);
  static Outcome RequestUpdateInfo(SelfRef self);
  static engine::Task<> GoToMap(SelfRef self);
  bool IsEventAvailable() const;
  void UpdateView();

  engine::Ref<VersusEventBattleRootController> battleRoot;
  engine::Ref<VersusEventRewardRootController> rewardRoot;
  std::vector<engine::Ref<engine::ui::Button>> buttons;

  engine::Ref<LandingPanelBase> panel;
  engine::Ref<VersusEvent> event;
  engine::Subscription results;  // while it shows them
  RefreshGate gate;
  bool isValidationActive = false, isLeaving = false;
  engine::EventSource<> hidden;
};

}  // namespace Tovaru::Clans
