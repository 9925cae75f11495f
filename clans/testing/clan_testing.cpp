/*
 * Sets up a test in two stages around a fake game and real servers. The constructor starts the
 * servers and makes the fake game's player known to them, and leaves config, params and saved open
 * to changes. Begin then hands these to the features and starts the screens. From there on core is
 * set, and Respond and Refuse can replace answers of the server.
 */
#include "clans/testing/clan_testing.h"

#include "engine/data/bundles.h"
#include "engine/data/settings.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/time/chronometer_feature.h"
#include "services/commands.h"

namespace Tovaru::Clans {

using engine::Json;
using engine::The;

namespace {

class PlainPlayers final : public GameServer::PlayersManager {
  GameServer::ServerPlayerPtr CreateInstance() const override {
    return std::make_shared<GameServer::ServerPlayer>();
  }
};

// Called while the member clans is being initialised, because ClanDriver wraps only routes that
// exist when it is made.
engine::Driver& WithServers(engine::Driver& driver) {
  auto& server = The<services::Server>();
  services::AddAllCommands(server);
  The<engine::Settings>().Set("server_address", server.Start());
  return driver;
}

}  // namespace

ClanCoreTest::ClanCoreTest()
    : config(configs.Read<ClansFeatureConfig>("clans")),
      params(Json::Parse(backend.IncludedText(config.paramsFileName))),
      clans(WithServers(driver)),
      players(std::make_unique<PlainPlayers>()) {
  engine::DeclareBundles();
  clans.KeepSeededPlayersStill();
  game.score = 50;
  // The score is set before this call, so that the game and the servers agree on it. The id and
  // key they give him go back into the fake game.
  game.playerId = clans.AddPlayer(game.nickname, game.score);
  auto& server = The<services::Server>();
  server.Transact(
      [&](services::Database&) { game.playerKey = server.GetPlayers().PrivateKey(game.playerId); });
}

void ClanCoreTest::Begin() {
  using namespace GameCore::Features::Chronometer;
  // Written out as text here, so changes to params after Begin no longer reach the clans.
  backend.files[config.paramsFileName] = params.Write();
  Add<ChronometerFeature>(configs.Read<ChronometerFeatureConfig>("chronometer"));
  Add<Referrals::ReferralsFeature>();
  auto& gameServer =
      Add<GameServer::GameServerFeature>(configs.Read<GameServer::GameServerFeatureConfig>("game_server"));
  auto& feature = Add<ClansFeature>(config);
  // Subscribed before ScreensTest::Begin, so that an initialisation during it is not missed.
  bag += feature.FeatureInitialized().Subscribe([&] {
    gameServer.Inject(*players);
    feature.PrepareFromSave(saved);
  });
  ScreensTest::Begin(applicationSettings, &analytics);
  core = feature.Core();
  driver.WaitUntil([] { return The<Chronometer::TimeModule>().IsValid(); }, "the time service");
}

void ClanCoreTest::PassTime(int64_t seconds) {
  PauseFor(double(seconds));
  driver.Step(3);  // after a long pause the time is asked for
}

// The text must be JSON: "{}" is sent as {"response":{}}, while Refuse with code 7 sends
// {"error_code":7}.
void ClanCoreTest::Respond(const std::string& command, std::string_view response, int32_t times) {
  answers.Replace(command, engine::Answers::Text(Json::Object({{"response", Json::Parse(response)}}).Write()),
                  times);
}

void ClanCoreTest::Refuse(const std::string& command, int64_t code, int32_t times) {
  answers.Replace(command, engine::Answers::Text(Json::Object({{"error_code", code}}).Write()), times);
}

}  // namespace Tovaru::Clans
