/*
 * Holds the views that present a player's facts and fills them all in a single call to Show. It
 * keeps no profile, so after a change Show has to be called again.
 */
#pragma once
#include "engine/ui/label.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::GameServer {

// What every page about a player says of him: name, picture, score, country and time in the game.
class ProfileFacts final : public engine::Component {
 public:
  // The score is handed over apart from the profile, so a caller may show a different one from
  // profile.Score().
  void Show(const IPlayerProfile& profile, double score, const GameCore::PredefinedIconsContainer& icons);

  static void Fields(auto& self, auto& field) {
    field("scoreImages", self.scoreImages);
    field("nicknameText", self.nicknameText);
    field("scoreText", self.scoreText);
    field("countryText", self.countryText);
    field("inGameText", self.inGameText);
    field("countryImage", self.countryImage);
    field("countryContainer", self.countryContainer);
    field("playerIconView", self.playerIconView);
  }

 private:
  std::vector<engine::Ref<GameCore::SpritePackView>> scoreImages;
  engine::Ref<engine::ui::Label> nicknameText, scoreText, countryText, inGameText;
  engine::Ref<GameCore::AddressableSpriteView> countryImage;
  engine::Ref<engine::Object> countryContainer;
  // They all get the same icon; each picks the big or small picture by its own setting.
  std::vector<engine::Ref<PredefinedIconView>> playerIconView;
};

}  // namespace Tovaru::GameServer
