/*
 * Shows the profile whose id was handed to Inject, and leads to the edit page when it is the
 * local, registered player's. The loading is a coroutine that holds a Ref to the page, so that it
 * can outlast it.
 */
#pragma once
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/profile_ui/player_fragment.h"
#include "framework/backend/profile_ui/profile_facts.h"
#include "framework/backend/profile_ui/submit_control.h"
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameServer {

// Anybody's profile. The player can go on to edit his own.
class PlayerInfoFragment final : public PlayerFragment<PlayerFragmentKind::Player> {
 public:
  void Inject(PlayerCore& playerCore, GameCore::Features::Screens::FragmentsSystem& system, std::string id);
  void OnStarted() override;
  // Asks for the profile again, so that the page can pick up what was changed on the edit page.
  void OnFocus() override { Load(this).Forget(); }

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("facts", self.facts);
    field("submitControl", self.submitControl);
  }

 private:
  static engine::Task<> Load(engine::Ref<PlayerInfoFragment> self);
  void ShowProfile(const IPlayerProfile& profile);
  void ShowFailure(const AsyncResult& failure);

  engine::Ref<ProfileFacts> facts;
  engine::Ref<SubmitControl> submitControl;

  engine::Ref<PlayerCore> core;
  // Needed only to open the edit page from the submit button.
  engine::Ref<GameCore::Features::Screens::FragmentsSystem> fragments;
  std::string playerId;
};

}  // namespace Tovaru::GameServer
