#pragma once
#include "clans/core/clans_feature.h"
#include "clans/testing/clan_driver.h"
#include "engine/net/answers.h"
#include "foundation/testing/fake_analytics.h"
#include "framework/backend/game_server/server_player.h"
#include "framework/ui/testing/alerts_testing.h"

namespace Tovaru::Clans {

// The real core and the framework's screens, with the real servers in this process. Only the game is a fake
// one, whose player the servers know. The seeded players keep still.
//
//   TEST_F(ClanCoreTest, ALateAnswer) {
//     Begin();                       // before it: declare extensions, change config, params or saved
//     clans.Join(SeededClan::Open);
//     answers.Hold("clan/view");
//     const Outcome validation = core->Validate();
//     ...
class ClanCoreTest : public GameCore::ScreensWithAlertsTest {
 protected:
  ClanCoreTest();
  void Begin();

  template <class T>
  T Await(engine::Task<T> task) {
    return clans.Await(std::move(task));
  }
  const IState& State() const { return core->State(); }
  void PassTime(int64_t seconds);  // at once, for the game and the servers
  // The next requests for a command get this from the server: a response, or the code of a refusal.
  void Respond(const std::string& command, std::string_view response, int32_t times = 1);
  void Refuse(const std::string& command, int64_t code, int32_t times = 1);

  ClansFeatureConfig config;  // the game's
  engine::Json params;        // the game's
  engine::Json saved;         // the section of the clans
  GameCore::Adapters::FakeAnalytics analytics;
  engine::Answers& answers = engine::The<engine::Answers>();
  ClanDriver clans;
  ClanCore* core = nullptr;

 private:
  std::unique_ptr<GameServer::PlayersManager> players;
};

}  // namespace Tovaru::Clans
