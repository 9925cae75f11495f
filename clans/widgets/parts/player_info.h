#pragma once
#include "engine/ui/label.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::Clans {

// The small picture of the badge that he wears; it names nothing when he has none, or badges are off.
AddressableSprites::AddressableSprite WornBadgeIcon(const GameServer::IPlayerProfile& profile);

// The player's own name, picture and badge.
class PlayerInfoController : public engine::Component {
 public:
  void UpdateView();
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("nickname", self.nickname);
    field("profileIcon", self.profileIcon);
    field("toUpper", self.toUpper);
    field("badgeIconImage", self.badgeIconImage);
    field("badgePlaceholderContainer", self.badgePlaceholderContainer, {.optional = true});
  }

 protected:
  virtual void UpdateBadgeView();  // the one that he wears
  void ShowBadge(const AddressableSprites::AddressableSprite& icon);

 private:
  engine::Ref<engine::ui::Label> nickname;
  engine::Ref<GameServer::PredefinedIconView> profileIcon;
  bool toUpper = false;
  engine::Ref<GameCore::AddressableSpriteView> badgeIconImage;
  engine::Ref<engine::Object> badgePlaceholderContainer;
};

}  // namespace Tovaru::Clans
