/*
 * Runs export and import against the test server and a real SaveFeature, with chosen replies put
 * in where a failure is wanted. The fixture wires up clock, core, exchange and saves, then plays
 * the start of the game up to PostInit, so that saves are written when asked for. The checks
 * compare the local file, the cloud's copy and what the server has kept.
 */
#include <gmock/gmock.h>

#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "engine/net/answers.h"
#include "engine/platform/games_service.h"
#include "framework/save/save_exchange_feature.h"
#include "framework/save/save_feature.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/chronometer_feature.h"
#include "services/commands.h"

using engine::Answers;
using engine::Json;
using engine::The;

namespace Tovaru::GameCore::Features::SaveExchange {
namespace {

class SaveExchangeTest : public FeatureTest {
 protected:
  SaveExchangeTest() {
    services::AddAllCommands(server);
    // This row makes the server want the save of that player, which state/check then tells.
    server.Transact([](services::Database& db) { db.Run("INSERT INTO awaited_saves VALUES ('player')"); });
    // Set before Start, because InitProcess copies the address once.
    The<engine::Settings>().Set("server_address", server.Start());
    The<engine::Http>().FinishBeforeFrame(true);
    The<engine::GamesService>().SignIn().Forget();
    Add<Chronometer::ChronometerFeature>(Chronometer::ChronometerFeatureConfig());
    core = &Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
    exchange = &Add<SaveExchangeFeature>(SaveExchangeFeatureConfig{.verboseLogging = true});
    saves = &Add<Save::SaveFeature>(Save::SaveFeatureConfig(), events);
    Start();
    core->ConnectWithGame(&game, nullptr);
    // Until this, Save puts requests off and Finish would find them waiting.
    saves->PostInit();
  }
  AsyncResult Finish(engine::Task<AsyncResult> task) {
    // Some frames for the replies and the worker, after which the task has to be done.
    Step(8);
    return task.Result();
  }
  std::string LocalSave() { return engine::ReadFile(folder.Path("main.state")).value_or(""); }
  std::string Kept(const std::string& name) {  // by the server, as it was sent
    Json kept;
    server.Transact(
        [&](services::Database& db) { kept = db.Value("SELECT archive FROM saves WHERE name = ?", name); });
    return kept.Text();
  }

  services::Server& server = The<services::Server>();
  CoreDefaults::CoreDefaultsFeature* core = nullptr;
  SaveExchangeFeature* exchange = nullptr;
  Save::SaveFeature* saves = nullptr;
};

TEST_F(SaveExchangeTest, ASaveGoesToTheServerAndComesBackInItsOwnPlace) {
  Wait(5);
  const Save::EncodedSavePtr early = saves->CurrentSave();
  const std::string name = "Bob's \"best\"\r\nsave";
  EXPECT_TRUE(Finish(exchange->ExportEncodedSave(early->Bytes(), name)).Success());
  Wait(100);
  EXPECT_TRUE(Finish(saves->Save({.IgnoreSaveTimer = true})).Success());
  // Otherwise the import could do nothing and still pass.
  EXPECT_NE(LocalSave(), early->Bytes());

  EXPECT_TRUE(Finish(exchange->ImportSave(name)).Success());
  EXPECT_EQ(LocalSave(), early->Bytes());
  // The override went on to the cloud as well, whatever its timer said.
  EXPECT_EQ(The<engine::GamesService>().Read({"saveName"}).Result().value, early->Bytes());
  EXPECT_TRUE(The<engine::Loop>().IsQuitting());
  // The override was the last save of this run, so this must leave the file alone.
  saves->SaveOnExit();  // as the game does on its way out
  EXPECT_EQ(LocalSave(), early->Bytes());
}

TEST_F(SaveExchangeTest, AFailedImportChangesNothing) {
  EXPECT_TRUE(Finish(saves->Save()).Success());
  const std::string before = LocalSave();
  auto archive = [](const char* name, const char* bytes) {
    return Answers::Text(engine::BuildZip({{name, bytes}}));
  };
  // The cases follow the import step by step: an empty body, no archive, an entry whose name
  // differs in case, an entry that is no save, and no reply.
  struct {
    engine::HttpReply answer;
    const char* message;
  } cases[] = {
      {Answers::Text(""), "empty file received"},
      {Answers::Text("no archive"), "Failed to unzip save"},
      {archive("MAIN.STATE", "x"), "Failed to unzip save"},
      {archive("main.state", "x"), "The save is damaged, or not from this game"},
      {Answers::NoConnection(), "There is no connection"},
  };
  for (auto& [answer, message] : cases) {
    The<Answers>().Replace("get-by-name", answer, 1);
    EXPECT_EQ(Finish(exchange->ImportSave("x")).ErrorMessage, message);
    EXPECT_EQ(LocalSave(), before);
  }
  EXPECT_EQ(Finish(exchange->ImportSave("unknown")).ErrorMessage, "empty file received");
  EXPECT_FALSE(The<engine::Loop>().IsQuitting());
  // The failed imports must not have ended saving for this run.
  EXPECT_TRUE(Finish(saves->Save()).Success());
}

TEST_F(SaveExchangeTest, TheServerSaysWhoseSaveItWaitsFor) {
  The<Answers>().Replace("state/check", Answers::NoConnection(), 1);
  // The lost question does not spoil the result, which comes from the local write.
  EXPECT_TRUE(Finish(saves->Save()).Success());
  EXPECT_EQ(Kept("save_idplayer"), "");
  // No time has to pass: the failed question left lastCheck empty.
  EXPECT_TRUE(Finish(saves->Save()).Success());
  const std::string first = Kept("save_idplayer");
  EXPECT_NE(first, "");
  Wait(5);
  EXPECT_TRUE(Finish(saves->Save()).Success());  // too early for another question
  // A second upload would differ, as the save's total time has moved on.
  EXPECT_EQ(Kept("save_idplayer"), first);
}

TEST_F(SaveExchangeTest, ARefusedUploadIsAFailure) {
  // An outright 0 fails; 2 passes, and so does a reply without a status, which is read as 1.
  struct {
    const char* response;
    bool success;
  } cases[] = {{R"({"status":0})", false}, {R"({"status":2})", true}, {"{}", true}};
  for (auto& [response, success] : cases) {
    The<Answers>().Replace("state/save", Answers::Text(R"({"response":)" + std::string(response) + "}"), 1);
    EXPECT_EQ(Finish(exchange->ExportCurrentSave("x")).Success(), success) << response;
  }
}

TEST_F(SaveExchangeTest, TheServerKnowsItsOwn) {
  // The key b is not the digest that SignedFields would make, so both commands have to turn the
  // request away.
  const engine::HttpFields fields{
      {"state_meta[name]", "x"}, {"state_meta[package_name]", "y"}, {"rand_key", "a"}, {"key", "b"}};
  for (const char* command : {"/state/save", "/state/get-by-name"}) {
    auto asking = The<engine::Http>().Fetch(engine::HttpRequest::Post(server.Address() + command, fields));
    Step(2);
    EXPECT_EQ(Json::Parse(asking.Result().body)["error_code"], Json(services::kForbidden)) << command;
  }
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::SaveExchange
