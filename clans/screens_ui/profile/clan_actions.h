#pragma once
#include "clans/core/clan_core.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/backend/game_server/player_profile.h"

namespace Tovaru::Clans {

// A button below a player's profile, which can be locked for some time.
class ProfileClanActionButtonController final : public engine::Component {
 public:
  void SetUsable(bool on);
  void SetLockedTimeView(std::string time);  // in the place of its word
  const engine::Event<>& OnButtonClicked() const { return button->OnClick(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("icon", self.icon);
    field("text", self.text);
    field("timerText", self.timerText, {.optional = true});
    field("normalBackgroundObject", self.normalBackgroundObject);
    field("lockedBackgroundObject", self.lockedBackgroundObject);
    field("normalColor", self.normalColor);
    field("lockedColor", self.lockedColor);
  }

 private:
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> text, timerText;
  engine::Ref<engine::Object> normalBackgroundObject, lockedBackgroundObject;
  engine::Color normalColor = engine::kWhite, lockedColor = engine::kWhite;
};

// Pings one player, and counts down until that can be done again.
class PingView : public engine::Component {
 public:
  void SetTarget(GameServer::ProfilePtr player, ClanPtr hisClan);
  void OnFrame() override;

 protected:
  // Neither available nor with a time: it cannot be done at all.
  virtual void ShowPing(bool available, const std::optional<std::string>& time) = 0;
  void PingPlayer() { Send(this).Forget(); }

 private:
  void Update();
  static engine::Task<> Send(engine::Ref<PingView> self);

  GameServer::ProfilePtr profile;
  ClanPtr clan;
  std::optional<int64_t> timeLeft;
  bool isPinging = false;  // one tap is one ping, however late the answer
};

// "clans/profile/ping": the ping alone, for any screen.
class ProfilePingController final : public PingView {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("pingRoot", self.pingRoot);
    field("pingAvailableObjects", self.pingAvailableObjects);
    field("pingUnavailableObjects", self.pingUnavailableObjects);
    field("timerText", self.timerText);
    field("pingButton", self.pingButton);
  }

 private:
  void ShowPing(bool available, const std::optional<std::string>& time) override;

  engine::Ref<engine::Object> pingRoot;
  std::vector<engine::Ref<engine::Object>> pingAvailableObjects, pingUnavailableObjects;
  engine::Ref<engine::ui::Label> timerText;
  engine::Ref<engine::ui::Button> pingButton;
};

// What the player may do with another one of his own clan.
class ProfileClanActionsController final : public PingView {
 public:
  void SetData(const ClanPtr& clan, const UserPtr& otherUser, GameServer::ProfilePtr profile);
  const engine::Event<>& OnPromote() const { return promoteButton->OnButtonClicked(); }
  const engine::Event<>& OnDemote() const { return demoteButton->OnButtonClicked(); }
  const engine::Event<>& OnKick() const { return kickButton->OnButtonClicked(); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("buttonsRoot", self.buttonsRoot);
    field("pingButton", self.pingButton);
    field("promoteButton", self.promoteButton);
    field("demoteButton", self.demoteButton);
    field("kickButton", self.kickButton);
  }

 private:
  void ShowPing(bool available, const std::optional<std::string>& time) override;

  engine::Ref<engine::Object> buttonsRoot;
  engine::Ref<ProfileClanActionButtonController> pingButton, promoteButton, demoteButton, kickButton;
};

}  // namespace Tovaru::Clans
