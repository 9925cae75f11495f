#pragma once
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/profile_ui/player_fragment.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/backend/profile_ui/submit_control.h"
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameServer {

// Anybody's profile. The player can go on to edit his own.
class PlayerInfoFragment final : public PlayerFragment<PlayerFragmentKind::Player> {
 public:
  void Inject(PlayerCore& playerCore, GameCore::Features::Screens::FragmentsSystem& system, std::string id);
  void OnStarted() override;
  void OnFocus() override { Load(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("scoreImages", self.scoreImages);
    field("nicknameText", self.nicknameText, {.required = true});
    field("scoreText", self.scoreText, {.required = true});
    field("countryText", self.countryText, {.required = true});
    field("inGameText", self.inGameText, {.required = true});
    field("countryImage", self.countryImage, {.required = true});
    field("countryContainer", self.countryContainer, {.required = true});
    field("playerIconView", self.playerIconView);
    field("submitControl", self.submitControl, {.required = true});
  }

 private:
  void Load();
  void ShowProfile(const IPlayerProfile& profile);
  void ShowFailure();

  std::vector<engine::Ref<GameCore::SpritePackView>> scoreImages;
  engine::Ref<engine::ui::Label> nicknameText, scoreText, countryText, inGameText;
  engine::Ref<GameCore::AddressableSpriteView> countryImage;
  engine::Ref<engine::Object> countryContainer;
  std::vector<engine::Ref<PredefinedIconView>> playerIconView;
  engine::Ref<SubmitControl> submitControl;

  engine::Ref<PlayerCore> core;
  engine::Ref<GameCore::Features::Screens::FragmentsSystem> fragments;
  std::string playerId;
};

}  // namespace Tovaru::GameServer
