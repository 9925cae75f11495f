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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("additionalInfoButton", self.additionalInfoButton, {.required = true});
    field("activeEventContainer", self.activeEventContainer, {.required = true});
    field("timerText", self.timerText, {.required = true});
    field("clanPreviews", self.clanPreviews, {.required = true});
    field("inactiveEventContainer", self.inactiveEventContainer, {.required = true});
    field("podium", self.podium, {.required = true});
    field("placeText", self.placeText, {.required = true});
    field("starCountText", self.starCountText, {.required = true});
    field("heldCountText", self.heldCountText, {.required = true});
    field("heldWordText", self.heldWordText, {.required = true});
    field("chestRoot", self.chestRoot, {.required = true});
    field("takeRewardButton", self.takeRewardButton, {.required = true});
    field("takeRewardButtonText", self.takeRewardButtonText, {.required = true});
    field("canTakeRewardImageBG", self.canTakeRewardImageBG, {.required = true});
    field("canNotTakeRewardImageBG", self.canNotTakeRewardImageBG, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("pointNameText", self.pointNameText, {.required = true});
    field("starCountText", self.starCountText, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> pointNameText, starCountText;
};

// A player's row in the statistics of a war: place, stars and share.
class VersusEventPlayerInfoController final : public VersusEventUserPreviewController {
 public:
  void SetLeader(const VersusEvent& event, const Leader& leader);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    VersusEventUserPreviewController::Fields(self, field);
    field("playerPosText", self.playerPosText, {.required = true});
    field("contributionText", self.contributionText, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("pointsTitle", self.pointsTitle);
    field("pointRow", self.pointRows.pattern, {.required = true});
    field("leadersTitle", self.leadersTitle, {.required = true});
    field("leaderRow", self.leaderRows.pattern, {.required = true});
    field("withoutRewardText", self.withoutRewardText, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("leftBlock", self.leftBlock, {.required = true});
    field("rightBlock", self.rightBlock, {.required = true});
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
