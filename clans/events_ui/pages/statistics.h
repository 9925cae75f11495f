#pragma once
#include "clans/events_ui/parts/clan_views.h"
#include "clans/events_ui/parts/refresh_gate.h"
#include "clans/widgets/clan_screens.h"
#include "framework/ui/widgets/shown_copies.h"

namespace Tovaru::Clans {

// The time left and the three clans; after the end, how the player's clan has done and what it has won.
class VersusEventLeftBlockController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event);
  void UpdateTimer(int64_t seconds);

  engine::Ref<engine::ui::Button> additionalInfoButton, takeRewardButton;

  static void Fields(auto& self, auto& field) {
    field("additionalInfoButton", self.additionalInfoButton);
    field("activeEventContainer", self.activeEventContainer);
    field("timerText", self.timerText);
    field("clanPreviews", self.clanPreviews, {.required = true});
    field("inactiveEventContainer", self.inactiveEventContainer);
    field("podium", self.podium, {.required = true});
    field("placeText", self.placeText);
    field("starCountText", self.starCountText);
    field("heldCountText", self.heldCountText);
    field("heldWordText", self.heldWordText);
    field("chestRoot", self.chestRoot);
    field("takeRewardButton", self.takeRewardButton);
    field("takeRewardButtonText", self.takeRewardButtonText);
    field("canTakeRewardImageBG", self.canTakeRewardImageBG);
    field("canNotTakeRewardImageBG", self.canNotTakeRewardImageBG);
    field("canTakeRewardColor", self.canTakeRewardColor);
    field("canNotTakeRewardColor", self.canNotTakeRewardColor);
  }

 private:
  void ShowResult(const VersusEvent& event);
  void ShowRewardStatus(EventRewardStatus status);

  engine::Ref<engine::Object> activeEventContainer, inactiveEventContainer, chestRoot;
  engine::Ref<engine::Object> canTakeRewardImageBG, canNotTakeRewardImageBG;
  engine::Ref<engine::ui::Label> timerText, placeText, starCountText, heldCountText, heldWordText;
  engine::Ref<engine::ui::Label> takeRewardButtonText;
  ClanPreviews clanPreviews;
  Podium podium;
  engine::Color canTakeRewardColor = engine::kWhite, canNotTakeRewardColor = engine::kWhite;
};

// A point of the war's map, and the stars that it has brought.
class VersusEventCapturedPointController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event, int32_t pointId, int32_t stars);

  static void Fields(auto& self, auto& field) {
    field("pointNameText", self.pointNameText);
    field("starCountText", self.starCountText);
  }

 private:
  engine::Ref<engine::ui::Label> pointNameText, starCountText;
};

// A player's row in the statistics of a war: place, stars and share.
class VersusEventPlayerInfoController final : public VersusEventUserPreviewController {
 public:
  void SetLeader(const VersusEvent& event, const Leader& leader);

  static void Fields(auto& self, auto& field) {
    VersusEventUserPreviewController::Fields(self, field);
    field("playerPosText", self.playerPosText);
    field("contributionText", self.contributionText);
    field("defaultColor", self.defaultColor, {.required = true});
    field("playerNameSelectedColor", self.playerNameSelectedColor, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> playerPosText, contributionText;
  engine::Color defaultColor, playerNameSelectedColor;
};

// The points that the player's clan holds, and its players by their stars.
class VersusEventRightBlockController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event);

  static void Fields(auto& self, auto& field) {
    field("pointsTitle", self.pointsTitle, {.optional = true});
    field("pointRow", self.pointRows.pattern);
    field("leadersTitle", self.leadersTitle);
    field("leaderRow", self.leaderRows.pattern);
    field("withoutRewardText", self.withoutRewardText);
  }

 private:
  void ShowLeaders(const VersusEvent& event);

  engine::Ref<engine::Object> pointsTitle, leadersTitle;
  ShownCopies<VersusEventCapturedPointController> pointRows;
  ShownCopies<VersusEventPlayerInfoController> leaderRows;
  engine::Ref<engine::ui::Label> withoutRewardText;  // among the leaders, above those with too few stars
};

// The statistics of the map, where its prize is taken.
class VersusEventFragment final : public ClanFragment<ClanFragmentKind::VersusEvent> {
 public:
  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("leftBlock", self.leftBlock);
    field("rightBlock", self.rightBlock);
  }

 private:
  void UpdateData();
  static engine::Task<> Refresh(engine::Ref<VersusEventFragment> self);
  static engine::Task<> TakeReward(engine::Ref<VersusEventFragment> self);

  engine::Ref<VersusEventLeftBlockController> leftBlock;
  engine::Ref<VersusEventRightBlockController> rightBlock;

  engine::Ref<VersusEvent> event;
  RefreshGate gate;
  bool isTaking = false;  // the results stay behind the chest, though the next map may have begun
};

}  // namespace Tovaru::Clans
