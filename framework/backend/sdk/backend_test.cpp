// The back end's client against the local server, which was written apart from it.
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "engine/net/answers.h"
#include "engine/platform/device.h"
#include "framework/backend/files/files_feature.h"
#include "framework/backend/sdk/fail_code.h"
#include "framework/backend/sdk/manager.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/backend/shop/shop_item.h"
#include "framework/device/sessions_feature.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "services/backend/commands.h"

namespace Tovaru::PELX {
namespace {

using engine::Answers;
using engine::Json;
using engine::The;
using testing::ElementsAre;
using testing::IsEmpty;

// The time 5000000000 does not fit into 32 bits, so a narrower type on the way would show. OLD
// ended one second into Unix time and is expired on any clock that is set.
constexpr const char* kSeed = R"({
  "flags": {"show_rating": true, "time_rating_reset": 5000000000},
  "files": {"version": 3, "player_group": 1},
  "codes": [{"code": "NOW", "action_data": {"gift": 1}}, {"code": "LATER", "action_data": {"gift": 2, "restart": true}},
            {"code": "OLD", "action_data": {}, "expires_at": 1}]})";

// Notes the gift before it calls onApply, so an adapter whose onApply throws has still recorded
// what it was given.
struct Gifts final : ICodesAdapter {
  bool RequiresRestart(const BonusCode& code) const override { return code.Data["restart"].AsBool(); }
  BonusData ApplyCode(const BonusCode& code) override {
    given.push_back(code.Data["gift"].AsInt());
    if (onApply) onApply();
    return {};
  }
  std::vector<int32_t> given;
  Block<> onApply;
};

// One run of the game with a server of its own, in folders that outlive it.
class Session final : public GameCore::FeatureTest {
 public:
  Session(const std::string& data, const std::string& content, Configuration config) {
    The<engine::DataFolder>().Set(data);
    The<engine::Settings>().Set("backend_secret", "s3cret");
    The<engine::Settings>().Set("backend_file_salt", "0123456789abcdef0123456789abcd");
    // Read before the content root moves to the test's folder, where the name is not to be found.
    const std::string name = The<engine::Application>().name;  // it stands in the game's own content
    EXPECT_FALSE(name.empty());
    The<engine::Content>().SetRoot(content);
    The<engine::Http>().FinishBeforeFrame(true);
    auto& server = The<services::Server>();
    services::AddBackendCommands(server);
    services::AddCountryCommands(server);
    for (auto [path, route] : server.Routes()) {
      // Every route is wrapped to note the request before the first handler runs. The handler is
      // copied into the lambda, as the wrapper takes its place in the route.
      route.run = [this, run = route.run](const services::Request& request) {
        requests.push_back(request);
        return run(request);
      };
      server.AddRoute(path, route);
    }
    // The server starts after its routes are wrapped, and its address is set before the features
    // are added.
    The<engine::Settings>().Set("server_address", server.Start());
    backend = &Add<PELXFeature>(PELXFeatureConfig{std::move(config)}, events);
    files = &Add<PELXFilesFeature>(PELXFilesFeatureConfig{.defaultAssetsFolderName = "included"});
    Add<GameCore::Features::Sessions::SessionsFeature>();
    toasts = &Add<GameCore::Features::Notifications::NotificationsFeature>();
  }
  // googletest leaves TestBody pure virtual. A session is driven from the tests below and has no
  // body of its own.
  void TestBody() override {}
  using FeatureTest::HasLogged, FeatureTest::PauseFor, FeatureTest::Start, FeatureTest::Step,
      FeatureTest::Wait;

  // The last part of each path asked for in this run, in order: "/backend/version/check" becomes
  // "check". Answers that a test has replaced do not reach the server and are missing here.
  std::vector<std::string> Asked() {
    Step(2);
    std::vector<std::string> commands;
    for (const auto& each : requests) commands.push_back(each.path.substr(each.path.rfind('/') + 1));
    return commands;
  }
  int64_t Redeem(const std::string& code) {  // 0, or how it failed
    return Await(backend->RequestCode(code)).ErrorCodeOrDefault();
  }
  // The task has to finish within three frames. For longer waits a test steps or waits itself
  // first.
  template <class T>
  T Await(engine::Task<T> task) {
    Step(3);
    return task.Result();
  }

  PELXFeature* backend;
  PELXFilesFeature* files;
  GameCore::Features::Notifications::NotificationsFeature* toasts;
  std::vector<services::Request> requests;
};

struct BackendTest : testing::Test {
  BackendTest() {
    // Each source of a.json has a text of its own, so Text() tells whether the downloaded or the
    // included copy is in use.
    Put("servers/backend.json", kSeed);
    Put("config/remote/a.json", "first");
    Put("included/a.json", "included");
  }
  void Put(const std::string& path, const std::string& text) {
    engine::WriteFileSafely(content.Path(path), text, {.flush = false});
  }
  // The run before it is killed: nothing more is written.
  Session& Next() {
    run.reset();
    return run.emplace(data.Path(), content.Path(), config);
  }
  // Ends the run before in good order, unlike Next, and then starts a new one. The first call has
  // nothing to end.
  Session& Restart() {
    if (run) The<engine::Loop>().Quit();
    EXPECT_TRUE(Next().Start());
    return *run;
  }
  std::string Text() { return run->files->TextByName("a.json"); }

  // The server offers this archive as a newer version.
  void Offer(const std::string& archive, const std::string& hashed) {
    // The prefix before the dash is hashed again together with the backend secret and the digest
    // of the archive. "s3cret" has to match what Session sets.
    const std::string hash = "f00d12-" + engine::Md5Hex("f00d12s3cret" + engine::Md5Hex(hashed));
    const Json files =
        Json::Object({{"version", 4}, {"player_group", 1}, {"zip", "/offered"}, {"hash", hash}});
    auto& server = The<services::Server>();
    server.Add("/backend/version/check", [=](auto&) {
      return Json::Object({{"q", Json::Object({{"files", files}})}});
    });
    server.Add("/offered", [=](auto&) { return services::Answer::Bytes(archive); });
  }

  engine::TemporaryFolder data, content;
  // Files are stored plainly by default, so that tests can compare them on disk.
  Configuration config{
      .version = "2", .apiUrl = "/backend", .apiKeySetting = "backend_api_key", .encryptionFiles = false};
  Gifts game, other;
  // Last of the members, so it is destroyed first, while the folders and adapters that it uses
  // still exist.
  std::optional<Session> run;
};

// ---- The start ----

TEST_F(BackendTest, OnlyTheFirstStartDownloads) {
  // The second round repeats everything with encoded files. The data folder is emptied in between,
  // after the run is gone, so that it begins as a first launch again.
  for (const bool encodes : {false, true}) {
    run.reset();
    std::filesystem::remove_all(data.Path());
    config.encryptionFiles = encodes;
    EXPECT_THAT(Restart().Asked(), ElementsAre("firstcheck", "check", "files.zip", "appcheck"));
    const services::Request& first = run->requests[1];
    // The flag for a first launch is 1 and the version is 0, as nothing has been downloaded yet.
    EXPECT_EQ(first.Text("first") + first.Text("ver") + first.Text("mods") + first.Text("os"), "10fcand");
    EXPECT_EQ(Text(), "first");
    // The folder is named after version 3 and player group 1 of the seed. The file there reads
    // "first" just when it is not encoded.
    EXPECT_EQ(engine::ReadFile(data.Path("pelx/files/3_1/Resources/a.json")) == "first", !encodes);
    EXPECT_TRUE(run->backend->RatingEnabled());
    EXPECT_EQ(run->backend->DayXTimestamp(), 5000000000);

    // The version in use is still current, so one check is enough: no download, and the request
    // now names version 3.
    EXPECT_THAT(Restart().Asked(), ElementsAre("check"));
    EXPECT_FALSE(run->requests[0].Has("first"));
    EXPECT_EQ(run->requests[0].Text("ver"), "3");
    EXPECT_EQ(Text(), "first");
  }
}

TEST_F(BackendTest, AnEditedFileArrivesAndANewAppVersionStartsAfresh) {
  config.versionCheckOnResume = true;
  Restart();
  Put("config/remote/a.json", "second");
  Restart();
  EXPECT_EQ(Text(), "second");
  Put("config/remote/a.json", "thírd");
  // No restart this time: coming back from the pause triggers the check, and a few frames later
  // the new file is in use.
  run->PauseFor(1);
  run->Step(5);
  EXPECT_EQ(Text(), "thírd");
  // The raw text turns the accented letter, two bytes in UTF-8, into a single question mark.
  EXPECT_EQ(run->files->RawByName("a.json"), "th?rd");

  Next();
  // Another app version drops the downloaded files. With no connection to fetch new ones, the
  // included copy is what remains.
  The<engine::Application>().version = "2.0";
  The<Answers>().Replace("check", Answers::NoConnection());
  EXPECT_TRUE(run->Start());
  EXPECT_TRUE(run->backend->NoInternetConnection());
  EXPECT_EQ(Text(), "included");
}

// Id 3 stands in the included file and gives POORGUY, id 2 in the remote one and gives MEANIE. The
// first start downloads the remote file but still decides by the included one.
TEST_F(BackendTest, TheNextStartReadsTheDownloadedSegments) {
  Put("config/remote/pelx_defaults.json", R"({"purchasers": [{"id": 2}]})");
  Put("included/pelx_defaults.json", R"({"purchasers": [{"id": 3}]})");
  EXPECT_EQ(Restart().backend->GetPurchaserType(), PurchaserType::POORGUY);
  EXPECT_EQ(Restart().backend->GetPurchaserType(), PurchaserType::MEANIE);
}

TEST_F(BackendTest, AnArchiveThatIsOfNoUseLeavesTheFilesInUse) {
  const std::string good = engine::BuildZip({{"Resources/a.json", "new"}});
  const std::string leaving = engine::BuildZip({{"Resources/a.json", "new"}, {"../../../main.state", "x"}});
  // The pause lets the state be written, as Next kills the run and would lose it.
  Restart().PauseFor(1);
  // Three ways to be useless: a proper archive under a wrong hash, a right hash over something
  // that is no archive, and an archive with an entry that climbs out of its folder.
  for (const auto& [archive, hashed] :
       {std::pair<std::string, std::string>(good, "other"), {"no zip", "no zip"}, {leaving, leaving}}) {
    Next();
    Offer(archive, hashed);
    EXPECT_TRUE(run->Start());
    EXPECT_FALSE(run->backend->NoInternetConnection());
    EXPECT_TRUE(run->HasLogged("the old ones stay"));
    EXPECT_EQ(Text(), "first");
  }
  // From a version folder such as pelx/files/4_1, three steps up lead to the data folder, where
  // the entry would have landed.
  EXPECT_FALSE(std::filesystem::exists(data.Path("main.state")));
  // The same for reading: from Resources in the version folder, three steps up lead to pelx, where
  // state.dic does exist.
  EXPECT_EQ(run->files->GetFileFromPELX("../../../state.dic"), std::nullopt);

  // When the game may not work without the server, the same bad hash fails the start. A good
  // archive then lets a second start in the same run succeed.
  config.workWithoutInternet = false;
  Next();
  Offer(good, "other");
  EXPECT_FALSE(run->Start());
  EXPECT_TRUE(run->HasLogged("10: There is difference in hashes"));
  Offer(good, good);
  EXPECT_TRUE(run->Start());
  run->PauseFor(1);  // the manager of the failed attempt would write version 3 now
  Next();
  // A check that names no files leaves those in use, so "new" shows that version 4 was recorded
  // before the kill.
  The<Answers>().Replace("check", Answers::Text(R"({"error_code":0,"response":{}})"));
  EXPECT_TRUE(run->Start());
  EXPECT_EQ(Text(), "new");
}

TEST_F(BackendTest, WhereNothingCanBeDownloadedTheFilesInUseStay) {
  Restart().PauseFor(1);
  std::filesystem::remove_all(data.Path("downloads"));
  // A plain file now has the name of the download folder, so that the folder cannot be made.
  engine::WriteFileSafely(data.Path("downloads"), "no folder");
  Put("config/remote/a.json", "second");
  Put("servers/backend.json", R"({"files": {"version": 4, "player_group": 1}})");
  Restart();
  EXPECT_FALSE(run->backend->NoInternetConnection());
  EXPECT_EQ(Text(), "first");
}

TEST_F(BackendTest, TheServerCanSendGamesBackToTheirOwnFiles) {
  Put("servers/backend.json", R"({"flags": {"use_local_files": true}, "files": {"version": 1}})");
  Restart();
  EXPECT_EQ(Text(), "included");
  EXPECT_EQ(run->files->TextByName("unknown.json"), "");

  // With encoding on, the plain included copy is passed over until an encoded one lies under
  // _PELXEncryptFiles, with the extension .txt.
  config.encryptionFiles = true;
  Restart();
  EXPECT_EQ(Text(), "") << "the plain copy does not count";
  run->backend->Files()->Codec().EncryptFile(content.Path("included/a.json"),
                                             content.Path("_PELXEncryptFiles/a.txt"));
  EXPECT_EQ(Text(), "included");

  Put("bundles/pack/art/wave.svg", "wave");
  // "Wave" finds art/wave.svg: the folder and extension may be left out, and case does not matter.
  EXPECT_EQ(run->files->GetAssetFromBundleByName("pack", "Wave"), "wave");
  EXPECT_EQ(run->files->GetAssetFromBundleByName("none", "Wave"), std::nullopt);
}

TEST_F(BackendTest, AFailedFirstCheckIsNotRepeatedAndAWrongKeyIsRefused) {
  Next();
  The<Answers>().Replace("firstcheck", Answers::NoConnection());
  EXPECT_TRUE(run->Start());
  // The only call was answered in the server's place, so the server saw nothing, and without a
  // first check no further one followed.
  EXPECT_THAT(run->Asked(), IsEmpty());
  // The failed attempt counts: the next start goes straight to the check and catches up on the
  // download.
  EXPECT_THAT(Restart().Asked(), ElementsAre("check", "files.zip", "appcheck"));

  config.workWithoutInternet = false;
  // Any setting with another text will do as a wrong key. An empty setting name fails earlier,
  // with its own code.
  config.apiKeySetting = "store_name";
  run->PauseFor(1);
  EXPECT_FALSE(Next().Start());
  EXPECT_TRUE(run->HasLogged("code:403"));
  config.apiKeySetting = "";
  EXPECT_FALSE(Next().Start());
  EXPECT_TRUE(run->HasLogged("2: There is no apiKey provided at."));
}

TEST_F(BackendTest, TheLogHoldsNoSecrets) {
  config.verboseLogging = true;
  Restart().backend->SubscribeForBonusData(game);
  run->Redeem("NOW");
  run->Await(run->backend->SignUpPrivacyPolicy("42", "DE"));
  // Shows that the log does describe the requests, as otherwise the search below would pass on an
  // empty log.
  EXPECT_TRUE(run->HasLogged("code/use"));
  for (const services::Request& request : run->requests) {
    // Looks for the very values that were sent, in every request, so a secret shows up wherever it
    // was logged.
    for (const char* name : {"pelx_key", "key", "rand_key", "session_id", "udid", "code"})
      EXPECT_FALSE(request.Has(name) && run->HasLogged(request.Text(name))) << name;
  }
}

TEST_F(BackendTest, PrivacyAndCountry) {
  // A fixed result for fixed input: a change to how the key is made would cut the client off from
  // its server.
  EXPECT_EQ(GetServerKey(EditorAdapter().DeviceId() + "42", "a1b2c3", "s3cret"),
            "365a205a3569f6f62ea1745f7c85bf91");
  PELXFeature& backend = *Next().backend;
  // Before the start the call fails at once, so its result can be read without a frame in between.
  EXPECT_EQ(backend.SignUpPrivacyPolicy("42", "DE").Result().ErrorCode, -1);
  run->Start();
  EXPECT_EQ(run->Await(backend.SignUpPrivacyPolicy("42", "DE")).Result, GDPRStatus::Success);
  EXPECT_EQ(run->Await(backend.SignUpPrivacyPolicy("42", "DE")).Result, GDPRStatus::Duplicate);

  EXPECT_EQ(run->Await(backend.GetCountry()).Result.size(), 2u);
  The<engine::Settings>().Set("country_service_key", "wrong");
  const auto refused = run->Await(backend.GetCountry());
  EXPECT_EQ(refused.ErrorCode, -1);
  EXPECT_THAT(*refused.ErrorMessage, testing::HasSubstr("403"));
}

// ---- Promo codes ----

TEST_F(BackendTest, EveryCodeIsAnsweredOnce) {
  // Both failures come before the code is used up: it still works further down, once adapters are
  // there.
  EXPECT_EQ(Next().Redeem("NOW"), -1);
  run->Start();
  EXPECT_EQ(run->Redeem("NOW"), -1) << "nobody could apply it";
  // One adapter that throws must not keep the others from their gift.
  other.onApply = [] { throw std::runtime_error("broken"); };
  run->backend->CoreSubscribeForBonusData(other);
  run->backend->SubscribeForBonusData(game);
  // Order matters: "now" succeeds whatever its case, and the 409 for "NOW" shows that both are the
  // same code.
  for (const auto& [code, answer] :
       {std::pair("", 13), {"OLD", 404}, {"NONE", 404}, {"now", 0}, {"NOW", 409}})
    EXPECT_EQ(run->Redeem(code), answer) << code;
  EXPECT_THAT(game.given, ElementsAre(1));
  EXPECT_EQ(run->toasts->Queue().size(), 1u) << "it has nothing to show, but it counted";
}

TEST_F(BackendTest, AChangedListOfCodesHoldsAndWhoHasUsedOneHasUsedIt) {
  // Replaces the server's list of codes and starts on the same data folder. What was used before
  // has to outlast this.
  const auto startWith = [&](const std::string& codes) {  // after the run before was killed
    Put("servers/backend.json", R"({"files": {"version": 3}, "codes": [)" + codes + "]}");
    EXPECT_TRUE(Next().Start());
    run->backend->SubscribeForBonusData(game);
    run->Step(3);
  };
  startWith(R"({"code": "WRONG", "action_data": {"gift": 1}}, {"code": "USED", "action_data": {"gift": 2}},
               {"code": "GOT-OUT", "action_data": {"gift": 3}}, {"code": "LOST", "action_data": {"gift": 4}})");
  EXPECT_EQ(run->Redeem("USED"), 0);
  // The answer to LOST is held back, so the run is killed after the request went out but before
  // the game knew of it.
  The<Answers>().Hold("code/use");
  run->backend->RequestCode("LOST").Forget();
  run->Step(2);

  startWith(
      R"({"code": "WRONG", "action_data": {"gift": 10}}, {"code": "Used", "action_data": {"gift": 20}})");
  // LOST is no longer on the list, yet the new start asks for it again and gets gift 4 as the
  // server first granted it.
  EXPECT_THAT(game.given, testing::Contains(4)) << "what he was given before the code ended is his";
  // WRONG was never used and gives its new gift, 10. USED stays used although the list now spells
  // it "Used", and the other two are not on this list.
  for (const auto& [code, answer] : {std::pair("WRONG", 0), {"USED", 409}, {"GOT-OUT", 404}, {"LOST", 404}})
    EXPECT_EQ(run->Redeem(code), answer) << code;
  EXPECT_EQ(game.given.back(), 10);

  startWith(
      R"({"code": "GOT-OUT", "action_data": {"gift": 30}}, {"code": "LOST", "action_data": {"gift": 40}})");
  // Back on the list with a new gift, LOST is still used up, while GOT-OUT was never redeemed and
  // works.
  EXPECT_EQ(run->Redeem("LOST"), 409);
  EXPECT_EQ(run->Redeem("GOT-OUT"), 0);
}

TEST_F(BackendTest, ACodeThatNeedsARestartIsAppliedOnceWheneverTheGameIsKilled) {
  // Joins as the game does: the core's adapter first, then a pause while loading, and the game's
  // own adapter last.
  auto join = [&] {
    run->backend->CoreSubscribeForBonusData(other);
    run->PauseFor(1);  // on the loading screen
    run->Step(3);
    run->backend->SubscribeForBonusData(game);
  };
  Restart();
  join();
  run->Step();
  EXPECT_EQ(run->Redeem("LATER"), 0);

  // Kills the run and starts again with the given save. The save is read before the adapters join,
  // so it is known when a waiting code is applied.
  auto goOn = [&](const Json& gamesSave) {
    EXPECT_TRUE(Next().Start());
    run->backend->PrepareFromSave(gamesSave);
    join();
    run->Step();
  };
  EXPECT_TRUE(Next().Start());
  join();
  EXPECT_THAT(game.given, IsEmpty()) << "not in the frame in which the game registers";
  // This save was made before the gift and the one below after it. Which of them a later run loads
  // decides whether the gift was lost.
  const Json before = run->backend->GenerateSaveData();
  run->Step();
  EXPECT_THAT(game.given, ElementsAre(2));
  EXPECT_THAT(other.given, ElementsAre(2));
  const Json after = run->backend->GenerateSaveData();

  goOn(before);
  EXPECT_THAT(game.given, ElementsAre(2, 2)) << "what it gave was lost with the game's save";
  // The save made after the gift confirms it and settles the code. After that even the older save
  // does not bring it a third time.
  for (const Json& save : {after, before}) goOn(save);
  EXPECT_THAT(game.given, ElementsAre(2, 2));
}

TEST_F(BackendTest, ACodeThatEndsTheGameIsGivenUpAndThePlayerIsTold) {
  Restart().backend->SubscribeForBonusData(game);
  run->Step(2);
  run->Redeem("LATER");
  // Each round kills the run after the code was applied. Three attempts are made, the fourth start
  // gives the code up with one notification, and the fifth is silent.
  for (const bool isGivenUp : {false, false, false, true, false}) {
    EXPECT_TRUE(Next().Start());
    run->backend->SubscribeForBonusData(game);
    run->Step(3);
    EXPECT_EQ(run->toasts->Queue().size(), isGivenUp);
  }
  EXPECT_THAT(game.given, ElementsAre(2, 2, 2));
  // Once given up, the code's data must be gone from the state file as well.
  EXPECT_THAT(*engine::ReadFile(data.Path("pelx/state.dic")), testing::Not(testing::HasSubstr("gift")));
}

TEST_F(BackendTest, ACodeWaitsHoweverOftenTheGameEndsInOrderBeforeItHasSaved) {
  Restart().backend->SubscribeForBonusData(game);
  run->Step(2);
  run->Redeem("LATER");
  for (int start = 0; start < 5; ++start) {
    // Restart ends each run in order, so these attempts do not count towards the limit of three
    // that kills have. Five starts apply the gift five times.
    Restart().backend->SubscribeForBonusData(game);
    run->Step(3);
  }
  EXPECT_THAT(game.given, testing::SizeIs(5));
}

TEST_F(BackendTest, TheCodeOfALinkIsKeptWhenItsAnswerComesLate) {
  Restart();
  // The escape %4F is the letter O, so the code is NOW. What follows the # does not belong to it.
  The<engine::Device>().launchLink = "game://bonus?code=N%4FW#top";
  The<Answers>().Hold("code/use");
  run->backend->SubscribeForBonusData(game);
  run->Wait(6);
  The<Answers>().Restore("code/use");
  run->Step(3);
  // The answer came after the wait, so nothing is applied in this run. The code is kept for the
  // next start.
  EXPECT_THAT(game.given, IsEmpty());

  Next().Start();
  The<engine::Device>().launchLink = "game://bonus?code=LATER";
  run->backend->SubscribeForBonusData(game);
  run->Step(3);
  // Gift 1 is the one kept from the late answer. Gift 2 needs a restart, but as its link launched
  // the game it is applied right away.
  EXPECT_THAT(game.given, ElementsAre(1, 2)) << "a start is restart enough";
}

TEST_F(BackendTest, ACodeIsNotLostWithTheAnswerThatUsedItUp) {
  Restart().backend->SubscribeForBonusData(game);
  run->Step(2);
  The<Answers>().Hold("code/use");
  run->backend->RequestCode("NOW").Forget();
  run->backend->RequestCode("NONE").Forget();
  run->Step(2);
  EXPECT_TRUE(Next().Start());  // it is killed before the answer
  run->backend->SubscribeForBonusData(game);
  run->Step(3);
  // The code is asked for again at the next start and still brings its gift, although the server
  // had seen it before the kill.
  EXPECT_THAT(game.given, ElementsAre(1));
  // A code that turned out not to exist must not be kept and asked for again at every start.
  EXPECT_THAT(*engine::ReadFile(data.Path("pelx/state.dic")), testing::Not(testing::HasSubstr("NONE")));

  The<Answers>().Hold("code/use");
  run->backend->RequestCode("LATER").Forget();
  run->Wait(30);  // the game gives it up, and goes on
  The<Answers>().Restore("code/use");
  // Entering the code again gets the lost answer anew: 0 and not the 409 of a used code.
  EXPECT_EQ(run->Redeem("LATER"), 0);
}

TEST_F(BackendTest, ACodeThatCouldNotBeKeptIsNotUsedUp) {
  Restart().backend->SubscribeForBonusData(game);
  run->Step(2);
  const std::string disk = data.Path("pelx/state.dic.tmp");
  // A folder in the place of the temporary file makes writing the state fail.
  std::filesystem::create_directory(disk);  // as good as a full one
  // The code is saved before it is asked for. Had the server been asked first, the second try
  // would bring 409 instead of 0.
  EXPECT_EQ(run->Redeem("NOW"), int64_t(FailCode::NotSaved));
  EXPECT_THAT(game.given, IsEmpty());
  std::filesystem::remove(disk);
  EXPECT_EQ(run->Redeem("NOW"), 0);
}

TEST_F(BackendTest, WhoEntersACodeAgainWhileItIsOnItsWayHearsThatItWorked) {
  Restart().backend->SubscribeForBonusData(game);
  run->Step(2);
  The<Answers>().Hold("code/use");
  // Both requests wait for the same code. The second must not come back as already used, and the
  // gift must come once.
  const auto first = run->backend->RequestCode("NOW"), second = run->backend->RequestCode("NOW");
  run->Step(2);
  The<Answers>().Restore("code/use");
  EXPECT_TRUE(run->Await(first).Success() && run->Await(second).Success());
  EXPECT_THAT(game.given, ElementsAre(1));
}

TEST(BonusDataTest, CurrencyHidesOtherStuff) {
  // The flag stays true when a sum without it is added, and goes false as soon as there is
  // currency. Values under the same id are collected in order.
  BonusData sum(0, "1", 50, true);
  sum += BonusData(0, "1", 7, false);
  EXPECT_TRUE(sum.HasOtherStuff);
  EXPECT_THAT(sum.DataContainer->GetAdditionalData("1")->Data, ElementsAre(Json("50"), Json("7")));
  sum += BonusData(100, std::nullopt, false);
  EXPECT_EQ(sum.Currency, 100);
  EXPECT_FALSE(sum.HasOtherStuff);
}

TEST(BonusCodeValidatorTest, TellsLinksFromCodes) {
  using enum BonusCodeValidator::DataValidationType;
  // One pattern for links, one for codes, and a list of fixed codes whose empty entry must not
  // make an empty text valid.
  const BonusCodeValidator validator({"code", {"go\\?code=(?<code>\\w*)"}, {"[A-Z]{4}"}, {"", "Hi"}});
  // "xABCD" shows that a pattern may match anywhere, "hI" that fixed codes ignore case.
  // "go?code=ABCD" fits both patterns and counts as a link, and so does a link with an empty code.
  for (const auto& [text, kind] : {std::pair("", None),
                                   {"abcd", None},
                                   {"xABCD", Code},
                                   {"hI", Code},
                                   {"go?code=ABCD", Link},
                                   {"go?code=", Link}})
    EXPECT_EQ(validator.ValidateCodeOrLink(text), kind) << text;
  // The group takes word characters only, so the code ends at the &.
  EXPECT_EQ(validator.ParseCodeFromLink("see go?code=ABCD&x=1"), "ABCD");
  EXPECT_EQ(validator.ParseCodeFromLink("go?code="), "");
}

// ---- Files ----

TEST(FileCodecTest, OnlyWhatHasItsTagIsRead) {
  const FileCodec codec("0123456789abcdef0123456789abcd");
  // A tag of 32 hexadecimal digits, then the content in Base64.
  EXPECT_EQ(codec.Encode(R"({"a":1})"), "7667156A7FA55C39680FD6554131B6BCeyJhIjoxfQ==");
  // The length is given because of the zero byte in the middle. The leading byte order mark has to
  // survive as well.
  const std::string bytes("\xEF\xBB\xBF\0\xFF", 5);
  EXPECT_EQ(codec.DecodeFile(codec.Encode(bytes)), bytes);
  // Nothing at all, a tag in lower case, and content with one character changed under the old tag.
  for (const char* wrong :
       {"", "7667156a7fa55c39680fd6554131b6bceyJhIjoxfQ==", "7667156A7FA55C39680FD6554131B6BCeyJhIjoyfQ=="})
    EXPECT_EQ(codec.DecodeFile(wrong), std::nullopt);
}

TEST(StateStreamTest, ReadsItsOwnGraphAndNothingElse) {
  using namespace Saving;
  // A very long text and empty ones, as lengths are where such a format breaks most easily.
  const std::vector<Save> saves{{"state", "{}"}, {"files_state", std::string(20000, 'x')}, {"", ""}};
  EXPECT_EQ(ReadStateStream(WriteStateStream(saves)), saves);
  EXPECT_THAT(ReadStateStream(WriteStateStream({})), IsEmpty());

  const std::string stream = WriteStateStream({saves[0], saves[2]});
  // Another library version in the stream is accepted, but another type name is not.
  EXPECT_EQ(ReadStateStream(engine::Replace(stream, "0.0.0.0", "9.1.0.0")).size(), 2u);
  EXPECT_THROW(ReadStateStream(engine::Replace(stream, "Saving.SaveState", "Saving.EvilState")),
               std::runtime_error);
  // Every shortened stream must throw. With one byte replaced the result may be an error or at
  // most the two saves, but a different exception fails the test.
  for (size_t i = 0; i < stream.size(); ++i) {
    EXPECT_THROW(ReadStateStream(stream.substr(0, i)), std::runtime_error);
    for (const char wrong : {'\0', '\1', '\x7F', '\xFF'}) {
      try {  // anything but a crash
        EXPECT_LE(ReadStateStream(std::string(stream).replace(i, 1, 1, wrong)).size(), 2u);
      } catch (const std::runtime_error&) {
      }
    }
  }
}

TEST_F(BackendTest, AnUnreadableStateFileMeansAFirstLaunch) {
  Restart();
  Next();
  // Written after Next, when the old run can no longer overwrite it, and before Start reads it.
  engine::WriteFileSafely(data.Path("pelx/state.dic"), "nonsense");
  EXPECT_TRUE(run->Start());
  EXPECT_EQ(run->Asked().at(0), "firstcheck");
}

// ---- The catalogue ----

TEST(ShopItemTest, AnOldPriceIsWrittenAsTheCountryWritesIt) {
  // 4.99 doubled is 9.98 and appears as $10.00, while 5.90 doubled stays at 11.80. Sign, spacing
  // and decimal mark follow the given price, and a text without a number comes back unchanged.
  const std::array<const char*, 3> cases[] = {{"en_US", "$4.99", "$10.00"},
                                              {"fr_FR", "2,49 €", "5,00 €"},
                                              {"pt_BR", "R$ 5,90", "R$ 11,80"},
                                              {"ja_JP", "¥1,200", "¥2,400"},
                                              {"ru_RU", "1\u00A0299,00 ₽", "2598,00 ₽"},
                                              {"es_CL", "$1.250", "$2,500"},
                                              {"en_GB", "£1,000.25", "£2000.50"},
                                              {"en_US", "free", "free"}};
  for (const auto& [locale, price, doubled] : cases) {
    // A context for each case, so that its locale replaces that of the case before.
    engine::Context context;
    context.Put(std::make_unique<engine::Locale>(locale));
    const PELXShopItem item(Json::Object({{"default_price", price}}), "7");
    EXPECT_EQ(ReplaceLocalizedPriceWithMultiplier(&item, 2), doubled);
  }
}

TEST(PurchaserSegmentsTest, TheLastThatFitsWinsAndSleepersDrop) {
  engine::Context context;
  auto setTime = [](int64_t seconds) {
    The<Chronometer::TimeModule>().FromJson(Json::Object({{"tt", seconds}}));
  };
  using enum PurchaserType;
  PurchaserSegments segments;
  // By price, 5 or more gives id 4, 20 or more id 5 and 100 or more id 3, while id 2 needs two
  // days. Id 5 is the one that sleeps, after 1000 seconds.
  segments.SetDefaults({{{2, "", 0, 2}, {4, "", 5, 0}, {5, "", 20, 0}, {3, "", 100, 0}}, {5}, 1000});
  EXPECT_EQ(segments.GetPurchaserType(), NEWBIE);
  setTime(2 * 86400);
  EXPECT_EQ(segments.GetPurchaserType(), MEANIE);
  segments.AddPurchase(20);
  // The highest price counts, so the purchase of 1 does not undo that of 20.
  segments.AddPurchase(1);
  // At exactly 1000 seconds id 5 still holds and at 1001 it drops to id 4, which is no sleeper and
  // stays even after 9000.
  for (const auto& [pause, type] : {std::pair(1000, DOLPHIN), {1001, MINNOW}, {9000, MINNOW}}) {
    setTime(2 * 86400 + pause);
    segments.CheckSleepMode();
    EXPECT_EQ(segments.GetPurchaserType(), type) << pause;
  }
  segments.FromJson(Json::Object({{"max_purchased_price", 100}}));
  EXPECT_EQ(segments.GetPurchaserType(), POORGUY);
  // The loaded save names no time of purchase, and the present moment stands in its place: two
  // days and 9000 seconds.
  EXPECT_EQ(segments.ToJson()["last_purchase_timestamp"].AsLong(), 2 * 86400 + 9000);
}

}  // namespace
}  // namespace Tovaru::PELX
