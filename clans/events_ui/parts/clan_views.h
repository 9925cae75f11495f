#pragma once
#include "clans/events/versus/standings.h"
#include "clans/events/versus/versus_event.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

// The clans and players of a map, as its screens show them. Each is given an event that has data.

namespace Tovaru::Clans {

// What all views of a clan have: its crest, and marks for the player's own and for one that is gone.
class VersusClanView : public engine::Component {
 public:
  static void Fields(auto& self, auto& field) {
    field("clanImage", self.clanImage);
    field("clanNameText", self.clanNameText, {.optional = true});
    field("starCountText", self.starCountText, {.optional = true});
    field("starImage", self.starImage, {.optional = true});
    field("ownMarks", self.ownMarks);
    field("otherMarks", self.otherMarks);
    field("deletedMarks", self.deletedMarks);
    field("clanColorImages", self.clanColorImages);
    field("blockedColor", self.blockedColor);
  }

 protected:
  bool ShowClan(const VersusEvent& event, const Clan* clan);  // without one it is hidden, and says no
  void ShowColor(const VersusEvent& event, const Clan& clan);
  engine::Ref<engine::ui::Label> starCountText;

 private:
  engine::Ref<GameServer::PredefinedIconView> clanImage;
  engine::Ref<engine::ui::Label> clanNameText;
  engine::Ref<engine::ui::Image> starImage;
  std::vector<engine::Ref<engine::Object>> ownMarks, otherMarks, deletedMarks;
  std::vector<engine::Ref<engine::ui::Image>> clanColorImages;
  engine::Color blockedColor{0.6f, 0.6f, 0.6f, 1};
  std::optional<engine::Color> nameColor;  // as the template has it
};

// With all the stars that it would have if the map ended now.
class VersusEventClanTopElementController final : public VersusClanView {
 public:
  void SetData(const VersusEvent& event, const Clan* clan);
};
using TopBarClans = std::vector<engine::Ref<VersusEventClanTopElementController>>;
void ShowTopBar(const TopBarClans& elements, const VersusEvent& event);

// With its stars on one point.
class VersusEventClanAdditionalController final : public VersusClanView {
 public:
  void SetData(const VersusEvent& event, const Clan* clan, const IVersusEventMapPoint& point);
};

// In the preview of a war. Its stars decide its place there, so they have the bonus in them.
class VersusEventClanPreviewController final : public VersusClanView {
 public:
  void SetData(const VersusEvent& event, const Clan* clan);

  static void Fields(auto& self, auto& field) {
    VersusClanView::Fields(self, field);
    field("bonusText", self.bonusText, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Label> bonusText;
};
using ClanPreviews = std::vector<engine::Ref<VersusEventClanPreviewController>>;
void ShowPreviews(const ClanPreviews& previews, const VersusEvent& event);

// One step of the podium.
class VersusEventClanRewardPosController final : public VersusClanView {
 public:
  void SetData(const VersusEvent& event, const PodiumStep& step);

  static void Fields(auto& self, auto& field) {
    VersusClanView::Fields(self, field);
    field("posImage", self.posImage);
    field("positionText", self.positionText);
    field("firstPosHeight", self.firstPosHeight, {.min = 0});
    field("secondPosHeight", self.secondPosHeight, {.min = 0});
    field("thirdPosHeight", self.thirdPosHeight, {.min = 0});
    field("defaultColor", self.defaultColor);
    field("selectedColor", self.selectedColor);
  }

 private:
  engine::Ref<engine::ui::Image> posImage;  // with a layout element
  engine::Ref<engine::ui::Label> positionText;
  float firstPosHeight = 0, secondPosHeight = 0, thirdPosHeight = 0;
  engine::Color defaultColor = engine::kWhite, selectedColor = engine::kWhite;
};
using Podium = std::vector<engine::Ref<VersusEventClanRewardPosController>>;
void ShowPodium(const Podium& steps, const VersusEvent& event);

// A player with his stars in a war; the viewer's own row looks different.
class VersusEventUserPreviewController : public engine::Component {
 public:
  // Returns whether it is the player himself.
  bool SetData(const VersusEvent& event, const GameServer::ServerPlayer& player, std::string stars);

  static void Fields(auto& self, auto& field) {
    field("userImage", self.userImage);
    field("userNameText", self.userNameText);
    field("starCountText", self.starCountText);
    field("selectedBG", self.selectedBG);
  }

 protected:
  engine::Ref<engine::ui::Label> userNameText;

 private:
  engine::Ref<GameServer::PredefinedIconView> userImage;
  engine::Ref<engine::ui::Label> starCountText;
  engine::Ref<engine::Object> selectedBG;
};

}  // namespace Tovaru::Clans
