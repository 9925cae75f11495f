#pragma once
#include "clans/core/clan_core.h"
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "framework/ui/widgets/sprite_views.h"

// The player's clan at a glance, for a panel that lies on its side, and the small things around it.

namespace Tovaru::Clans {

// Pushes the plate aside to show how many want to join.
class ClanRequestController final : public engine::Component {
 public:
  void SetRequests(int32_t count, bool canShow);
  bool CanShowRequests() const { return canShowRequests && requestsCount > 0; }
  void OnCreated() override { ShowLook(); }

  static void Fields(auto& self, auto& field) {
    field("clanInfoRect", self.clanInfoRect);
    field("backgroundImage", self.backgroundImage);
    field("animationImage", self.animationImage);
    field("requestCountText", self.requestCountText);
    field("buttonHorizontalShift", self.buttonHorizontalShift);
    field("noRequestsColor", self.noRequestsColor);
    field("hasRequestsColor", self.hasRequestsColor);
  }

 private:
  void UpdateView();
  void ShowLook();

  engine::Ref<engine::Object> clanInfoRect, animationImage;
  engine::Ref<engine::ui::Image> backgroundImage;
  engine::Ref<engine::ui::Label> requestCountText;
  int32_t buttonHorizontalShift = 0;
  engine::Color noRequestsColor = engine::kWhite, hasRequestsColor = engine::kWhite;
  bool moved = false, canShowRequests = false;
  int32_t requestsCount = 0;
  engine::Tween slide;
};

// The clan in short: its name, place, score, requests and new messages.
class ClanInfoPlate final : public engine::Component {
 public:
  void Validate();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText, {.required = true});
    field("scoreText", self.scoreText, {.optional = true});
    field("scoreImage", self.scoreImage, {.optional = true});
    field("placeText", self.placeText, {.required = true});
    field("playerPlaceText", self.playerPlaceText, {.required = true});
    field("playerTopText", self.playerTopText, {.required = true});
    field("requestCountText", self.requestCountText, {.required = true});
    field("chatNewMessagesText", self.chatNewMessagesText, {.required = true});
    field("clanRequestController", self.clanRequestController, {.optional = true});
    field("placeChangeIcon", self.placeChangeIcon, {.optional = true});
    field("placeBlock", self.placeBlock);
    field("requestsBlock", self.requestsBlock);
    field("chatBlock", self.chatBlock);
    field("newMessagesBlock", self.newMessagesBlock);
    field("noClanObjects", self.noClanObjects);
    field("clanObjects", self.clanObjects);
  }

 private:
  using Label = engine::Ref<engine::ui::Label>;
  void ShowMembership(bool isMember);
  void ShowUpright(const IState& state);
  void ShowOnItsSide(const IState& state);
  static engine::Task<> LoadPlayerPlace(Label label);
  static engine::Task<> LoadClanPlace(Label label);

  Label nameText, scoreText, placeText, playerPlaceText, playerTopText, requestCountText, chatNewMessagesText;
  engine::Ref<GameCore::SpritePackView> scoreImage;
  engine::Ref<ClanRequestController> clanRequestController;
  engine::Ref<engine::Object> placeChangeIcon, placeBlock, requestsBlock, chatBlock, newMessagesBlock;
  std::vector<engine::Ref<engine::Object>> noClanObjects, clanObjects;
};

// Sweeps its object over a button, the first time one period after its start.
class JoinRequestsGlareController final : public engine::Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("period", self.period, {.min = 0.01});
    field("animateTime", self.animateTime, {.min = 0});
    field("from", self.from);
    field("to", self.to);
  }

 private:
  float period = 2, animateTime = 0.3f;
  engine::Vec2 from{0, -55}, to{0, 55};
};

// Moves its object to the right by a share of its width.
class ClanPlateDataFoldController final : public engine::ui::RectComponent {
 public:
  void MoveToOrigin(float origin);
  void ResetToStart();
  void OnStarted() override { start = Rect().AnchoredPosition(); }

 private:
  engine::Vec2 start;
};

// Takes the place of a close button while a keyboard covers the screen.
class FixedCloseKeyboardButton final : public engine::Component {
 public:
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("closeKeyboardButton", self.closeKeyboardButton);
    field("closeButton", self.closeButton);
  }

 private:
  engine::Ref<engine::Object> closeKeyboardButton, closeButton;
  bool keyboardOpened = false;
};

// Stays in sight on a panel that a keyboard has lifted.
class FloatingCloseKeyboardButton final : public engine::Component {
 public:
  void UpdatePosition(float verticalOffset);

  static void Fields(auto& self, auto& field) {
    field("container", self.container);
    field("appearTime", self.appearTime, {.min = 0});
  }

 private:
  engine::Ref<engine::Object> container;
  float appearTime = 0.2f;
  engine::Tween appearing;
};

// Shows an icon and a turning gear by turns.
class ProfileIconView final : public engine::Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("iconGroup", self.iconGroup);
    field("gearGroup", self.gearGroup);
    field("pauseTime", self.pauseTime, {.min = 0.01});
    field("gearTime", self.gearTime, {.min = 0});
    field("switchTime", self.switchTime, {.min = 0});
  }

 private:
  engine::Ref<engine::ui::Group> iconGroup, gearGroup;
  float pauseTime = 2, gearTime = 0.4f, switchTime = 0.2f;
};

}  // namespace Tovaru::Clans
