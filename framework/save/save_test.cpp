/*
 * Drives the save feature through whole runs of a small game, on real files in a temporary folder
 * and with a games service that the tests steer by hand. A Session is one run: it builds the
 * features, Begin starts them up to the first question, Play passes the time and Write saves.
 * SaveTest owns the folder and one Session at a time, so replacing the session stands for quitting
 * and starting again, while the files stay. Most of these tests save, change something behind the
 * game's back, start again and compare the coins, which lie in a feature's section, or the hero's
 * level, which lies in the game's own section. The codec and format tests at the top need no
 * session, and the last test kills a real process while it writes.
 */
#include <gmock/gmock.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "engine/core/format.h"
#include "engine/data/digest.h"
#include "engine/data/preferences.h"
#include "engine/net/answers.h"
#include "engine/platform/games_service.h"
#include "framework/core/remote_files.h"
#include "framework/device/social_feature.h"
#include "framework/save/deals.h"
#include "framework/save/save_feature.h"
#include "framework/testing/alert_testing.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/chronometer_feature.h"

using engine::GamesService;
using engine::GamesStatus;
using engine::Json;
using engine::Preferences;
using engine::The;
using testing::ElementsAre;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::Save {
namespace {

// ---- What a game is made of here ----

struct Vault final : Feature, ICoreSaveable {
  Vault() : Feature(FeatureDependencyType::Rate, "Vault") {}
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
  std::string SaveKey() const override { return "vlt"; }
  Json GenerateSaveData() const override {
    // The two failures have different consequences. A part that is merely broken keeps the section
    // it had and the rest is saved, while a lack of memory has to fail the save as a whole.
    if (isBroken) throw std::runtime_error("broken");
    if (lacksMemory) throw std::bad_alloc();
    return Json(coins);
  }
  void PrepareFromSave(const Json& section) override { coins = section.AsLong(); }
  // Play in these tests doesn't lead to negative coins, so the number tells how the start went: -1
  // is what a player without a save gets, and -2 would show that the other callback came last.
  void SaveNotFound() override { coins = -1; }
  void SaveableSaveNotFound() override { coins = -2; }
  int64_t coins = 0;
  bool isBroken = false, lacksMemory = false;
};

// The counterpart to Vault: its data lies in the list under "gm" and "save", as the entry with the
// key "r", and not under "ftrs". Nothing hands the level back to it, so BeginGame has to fetch it.
struct Hero final : engine::Referable, ISaveable {
  SaveData ToSaveData() override {
    if (lacksMemory) throw std::bad_alloc();
    return {"r", Json::Object({{"level", level}})};
  }
  int64_t level = 0;
  bool lacksMemory = false;
};

struct RemoteFiles final : Feature, IRemoteFiles {
  RemoteFiles() : Feature(FeatureDependencyType::PELXFiles, "Files") {}
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
  // Any name gets the same answer. The 100 is the number of seconds that
  // TheCloudIsWrittenOnlyNowAndThen counts on between two ordinary writes to the cloud.
  std::string TextByName(const std::string&) const override { return R"({"cloud_save_time":100})"; }
};

// A cloud that minds whose account it is.
struct OtherCloud final : CloudSaveProvider {
  std::string PlayerId() const override { return "other"; }
  // With this and an id of its own, a save that was made under the games service's account is met
  // as one of another player, which gives InvalidAccount at the start.
  bool RequiresPlayerIdCheck() const override { return true; }
  bool RequiresTimerCheck() const override { return false; }
  bool Connected() const override { return false; }
  engine::Task<AsyncResult> Initialize() override { co_return {}; }
  engine::Task<> CheckConnection() override { co_return; }
  engine::Task<bool> RestoreConnection() override { co_return false; }
  engine::Task<AsyncResult> Save(std::string, int64_t) override { co_return {}; }
  engine::Task<AsyncResultOf<std::string>> Load() override { co_return {}; }
  engine::Task<AsyncResultOf<int64_t>> GetLastSaveTime() override { co_return {}; }
  engine::Task<AsyncResult> DeleteSave() override { co_return {}; }
};

// Counts the requests and restarts nothing, so a test can see whether a restart was asked for and
// still go on with the same session.
struct Restarter final : IAppRestartController {
  void TryToRestartGame() override { ++restarts; }
  int restarts = 0;
};

// One run of the game, in a data folder that outlives it.
class Session final : public FeatureTest {
 public:
  explicit Session(const std::string& data, SaveFeatureConfig config = {},
                   std::unique_ptr<CloudSaveProvider> cloud = {}) {
    // This comes before the features are built, so that whatever they read already comes from the
    // folder of this run.
    The<engine::DataFolder>().Set(data);
    // Requests for the time fail in each session, so no test depends on a server's clock.
    The<engine::Answers>().Replace("gettime", engine::Answers::NoConnection());
    std::vector<std::unique_ptr<Feature>> features;
    // Moves the feature into the list and returns a plain pointer of its own type. The pointer
    // stays good when the list grows, since that moves the unique_ptrs and not the features.
    auto add = [&](auto feature) {
      return static_cast<decltype(feature.get())>(features.emplace_back(std::move(feature)).get());
    };
    add(std::make_unique<Alerts::AlertsFeature>());
    add(std::make_unique<Chronometer::ChronometerFeature>(Chronometer::ChronometerFeatureConfig()));
    add(std::make_unique<RemoteFiles>());
    core = add(std::make_unique<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(),
                                                                   events));
    add(std::make_unique<SocialFeature::SocialFeature>(SocialFeature::SocialConfig()));
    vault = add(std::make_unique<Vault>());
    save = add(std::make_unique<SaveFeature>(config, events, std::move(cloud)));
    TQGC::InternalInit(std::move(features));
  }
  // Up to the first question, or until the game runs.
  Session& Begin() {
    FeaturesInitOptions options;
    options.AlertsRoot = &engine::CreateObject("Alerts");
    options.AlertControllerFactories = {player};
    options.AppRestartController = &restarter;
    // The callback comes when the start has got through. While an alert still waits for its
    // answer, running stays false, and that is how the tests notice that the game was held up.
    TQGC::Initialize(options, {}, [this] { BeginGame(); });
    Step(20);
    return *this;
  }
  void BeginGame() {
    running = true;
    save->ReadServersShare();
    save->PostInit();
    save->Provider()->AddSaveable(hero);
    // A new session's hero has level 0. Without this line the next save would write that 0 over
    // the level that was loaded.
    hero.level = save->Provider()->GetSaveDataByKey("r")["level"].AsLong();
  }
  // The task gets three steps to finish, then its result is read. A failed write comes back in
  // that result, so callers have to look at it.
  AsyncResult Write(SaveOptions options = {}) {
    engine::Task<AsyncResult> saving = save->Save(options);
    Step(3);
    return saving.Result();
  }
  // Time passes in ticks of one second and not in one leap, so timers inside the feature run out
  // in the middle of it, as they do in a game.
  void Play(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      save->Tick(1);
      Step(1, 1);
    }
  }
  // The description ends with the time played, as in "Save v2.0;time:60", which shows whose save
  // the cloud holds without decoding it. No slot gives an empty text.
  std::string CloudSlot() {
    auto slots = The<GamesService>().List().Result().value;
    return slots.empty() ? "" : slots[0].description;
  }
  void TestBody() override {}
  using FeatureTest::HasLogged;
  using FeatureTest::PauseFor;
  using FeatureTest::Step;

  std::shared_ptr<Alerts::AlertPlayer> player = std::make_shared<Alerts::AlertPlayer>();
  Restarter restarter;
  Hero hero;
  // These three only look at the features, whose ownership the constructor has passed on to
  // TQGC::InternalInit.
  CoreDefaults::CoreDefaultsFeature* core = nullptr;
  Vault* vault = nullptr;
  SaveFeature* save = nullptr;
  bool running = false;
};

class SaveTest : public testing::Test {
 protected:
  // Ends the run before it, without a save.
  Session& Start(SaveFeatureConfig config = {}) {
    // The old session must be gone first. The assignment alone would build the new one before it
    // destroys the old one, and two games would share the folder.
    run.reset();
    run = std::make_unique<Session>(data.Path(), config);
    return run->Begin();
  }
  // Another device of this player has played for so long. It got so many coins.
  void PlayElsewhere(int64_t coins, int64_t seconds) {
    run->vault->coins = coins;
    // The current run stands in for the other device and plays just the rest: with 500 seconds
    // behind it and 600 wanted, that is 100. The time wanted must not be less than what was played
    // already.
    run->Play(int(seconds - The<TimeModule>().TotalTime()));
    const std::string description = "Save v2.0;time:" + std::to_string(seconds);
    // The save goes straight into the service's slot, past the save feature, so this game does not
    // learn of it and its local files are not written by this call.
    The<GamesService>().CommitElsewhere({"saveName", description, seconds},
                                        run->save->CurrentSave()->Bytes());
  }
  // Leaves 5 coins and 500 seconds here, 6 coins and 600 seconds in the cloud.
  void PlayOnTwoDevices() {
    Start().Play(500);
    run->vault->coins = 5;
    EXPECT_TRUE(run->Write().Success());
    PlayElsewhere(6, 600);
  }
  std::string Path(std::string_view name) const { return data.Path(name); }
  // A file that is missing reads as an empty text, which the counting in
  // TheGameSavesByItselfButNotTooOften relies on.
  std::string Read(std::string_view name) const { return engine::ReadFile(Path(name)).value_or(""); }
  // Has to agree with the codec the feature uses, because the tests read the game's files with it
  // and also put files of their own in their place.
  static SaveCodecPtr Codec() {
    return SaveCodec::Create(SaveCodecType::Blowfish, SaveCodecKeys::FromSettings());
  }

  // Declared before the session on purpose: members are destroyed in reverse order, so the last
  // run ends while its folder still exists.
  engine::TemporaryFolder data;
  std::unique_ptr<Session> run;
};

// ---- The format ----

TEST(SaveCodecTest, WritesWhatEarlierVersionsRead) {
  engine::Context context;
  const std::string text = R"({"gm":{}})", fixedSalt = "0123456789abcdef0123456789abcdef";
  const auto blowfish =
      SaveCodec::Create(SaveCodecType::Blowfish, {"0123456789abcdef", "", "\1\2\3\4\5\6\7\10"});
  const auto base64 = SaveCodec::Create(SaveCodecType::Base64Obsolete, {"salt", fixedSalt, ""});
  // The expected texts are literals. If encoding and decoding changed together, a round trip would
  // still succeed, but saves already on players' devices could no longer be read.
  EXPECT_EQ(blowfish->EncodeState(text), "mjR6HdGvu2wC+zqt78NQHA==");
  EXPECT_EQ(base64->EncodeState(text), "B0B5676416516C51643AF8D4C0555B2EeyJnbSI6e319");
  EXPECT_TRUE(blowfish->Decode("mjR6HdGvu2wC+zqt78NQHA==")->IsValid());
  // Decode takes the raw bytes as well as their Base64 text.
  EXPECT_TRUE(blowfish->Decode(*engine::FromBase64("mjR6HdGvu2wC+zqt78NQHA=="))->IsValid());
  EXPECT_TRUE(base64->Decode("B0B5676416516C51643AF8D4C0555B2EeyJnbSI6e319")->IsValid());
}

TEST(SaveCodecTest, WhatItDidNotWriteIsNoSave) {
  engine::Context context;
  The<engine::Log>().SilenceConsole();
  const SaveCodecKeys keys{"salt", "0123456789abcdef0123456789abcdef", "12345678"};
  for (auto type : {SaveCodecType::Base64Obsolete, SaveCodecType::Blowfish}) {
    const auto codec = SaveCodec::Create(type, keys);
    const std::string good = codec->EncodeState(R"({"gm":{"save":[{"key":"r","data":{"level":1}}]}})");
    EXPECT_TRUE(codec->Decode(good)->IsValid());
    // Bad input is reported by a save that is not valid, not by an exception or a null pointer, so
    // the result can be asked at once.
    EXPECT_FALSE(codec->Decode(good.substr(0, good.size() / 2))->IsValid());
    EXPECT_FALSE(codec->Decode("")->IsValid());
    // Just the first of the three keys differs here, and for both codecs that has to be enough to
    // reject the text.
    EXPECT_FALSE(SaveCodec::Create(type, {"other", keys.fixedSalt, keys.vector})->Decode(good)->IsValid());
  }
  // Blowfish takes keys of up to 56 bytes. One byte more, no key at all or an unknown type fails
  // when the codec is created, not at the first save.
  const std::string longest(56, 'k');
  EXPECT_NO_THROW(SaveCodec::Create(SaveCodecType::Blowfish, {longest, "", "12345678"}));
  EXPECT_ANY_THROW(SaveCodec::Create(SaveCodecType::Blowfish, {longest + "k", "", "12345678"}));
  EXPECT_ANY_THROW(SaveCodec::Create(SaveCodecType::Blowfish, {"", "", "12345678"}));
  EXPECT_ANY_THROW(SaveCodec::Create(SaveCodecType(7), keys));
}

TEST(SaveCodecTest, NoChangedBitPassesForOtherProgress) {
  engine::Context context;
  The<engine::Log>().SilenceConsole();
  const auto codec = SaveCodec::Create(SaveCodecType::Blowfish, {"salt", "", "12345678"});
  // Damage that falls inside a text can leave JSON that still parses, so parsing alone would not
  // reveal it.
  const Json game = Json::Parse(R"({"note":"long enough to hide a garbled block","gold":123456789})");
  const SavePtr save = Save(Json::Object({{"gm", game}}), {77}).ExtendWithServiceMetaInfo("theirs");
  const std::string good = EncodedSave(save, codec).Bytes();
  ASSERT_TRUE(codec->Decode(good)->IsValid());
  EXPECT_EQ(codec->Decode(good)->AsString(), save->AsString());
  EXPECT_EQ(codec->Decode(good)->ServiceMetaInfo(), Json("theirs"));
  for (size_t bit = 0; bit < good.size() * 8; ++bit) {
    std::string bytes = good;
    // Flips one bit at a time: bit 13 lies in byte 1, and 13 % 8 = 5 gives the mask 32.
    bytes[bit / 8] ^= char(1 << bit % 8);
    const SavePtr read = codec->Decode(bytes);
    // A flip may go unnoticed as long as the game's section and the save time come back unchanged.
    // What must not happen is a valid save with other progress in it.
    EXPECT_TRUE(!read->IsValid() || (read->Data()["gm"] == game && read->SaveTime() == 77)) << bit;
  }
}

TEST(SaveFormatTest, OldSavesTellTheirTimeToo) {
  // The time is found in "save_meta", in "saveTime" or in the chronometer's section, where it may
  // even be a text such as "77"; without any of them it is 0. An entry with the key "r" must have
  // an object as its data, while "shop" may hold a plain 5.
  struct {
    const char* text;
    bool isValid;
    int64_t time;
    bool hasMeta;
  } cases[] = {
      {R"({"gm":{},"save_meta":{"save_time":9}})", true, 9, true},
      {R"({"gm":{},"saveTime":1234,"cst":50})", true, 1234, false},
      {R"({"gm":{},"ftrs":{"chrnmtr":{"tt":"77"}}})", true, 77, false},
      {R"({"gm":{}})", true, 0, false},
      {R"({"gm":{"save":[{"key":"r","data":{}},{"key":"shop","data":5}]}})", true, 0, false},
      {R"({"gm":{"save":[{"key":"r","data":5}]}})", false, 0, false},
      {R"({"gm":null})", false, 0, false},
      {R"([])", false, 0, false},
  };
  for (auto& [text, isValid, time, hasMeta] : cases) {
    const SavePtr save = Save::Parse(text);
    EXPECT_EQ(save->IsValid(), isValid) << text;
    EXPECT_EQ(save->SaveTime(), time) << text;
    EXPECT_EQ(save->MetaInfo().has_value(), hasMeta) << text;
  }
}

// ---- From one run to the next ----

TEST_F(SaveTest, ANewPlayerIsNewOnlyOnce) {
  Start();
  // There are no files yet, so Vault was told SaveNotFound.
  EXPECT_EQ(run->vault->coins, -1);
  EXPECT_TRUE(run->save->IsFirstLaunch());
  EXPECT_TRUE(run->save->Provider()->LaunchedOnNewDevice());
  const int64_t firstLaunch = run->save->Provider()->FirstLaunchTime();
  run->vault->coins = 5;
  run->hero.level = 3;
  run->save->SetFirstTouched(true);
  run->Play(100);
  run->save->SaveOnExit();
  // The id lies in the preferences, outside the save. It is compared again after the second run
  // has saved, so neither a start nor a save may replace it.
  const std::string device = The<Preferences>().GetText("deviceId");

  Start();
  EXPECT_EQ(run->vault->coins, 5);
  EXPECT_EQ(run->hero.level, 3);
  EXPECT_TRUE(run->save->FirstTouched());
  EXPECT_FALSE(run->save->IsFirstLaunch());
  EXPECT_FALSE(run->save->Provider()->LaunchedOnNewDevice());
  EXPECT_EQ(run->save->Provider()->FirstLaunchTime(), firstLaunch);
  EXPECT_GE(The<TimeModule>().TotalTime(), 100);
  run->save->SaveOnExit();
  EXPECT_EQ(The<Preferences>().GetText("deviceId"), device);
}

TEST_F(SaveTest, PartsWithoutAnOwnerLiveOn) {
  Start();
  const auto codec = Codec();
  run->save->SaveOnExit();
  Json tree = codec->Decode(Read("main.state"))->Data();
  tree.At("ftrs").Set("off", Json::Parse(R"({"gems":[1,2]})"));
  // No feature is called "off" and no saveable has the key "shop". Both have to survive loading
  // and saving, including the extra "note" beside the data.
  tree.At("gm").At("save").Add(Json::Parse(R"({"key":"shop","data":{"day":4},"note":1})"));
  engine::WriteFileSafely(Path("main.state"), codec->EncodeState(tree.Write()));

  for (int times = 0; times < 2; ++times) {
    Start();
    run->vault->isBroken = true;  // it keeps what it had
    run->hero.level = 8;
    run->save->SaveOnExit();
    // The second save of a run is built after the first one, so the parts without an owner must
    // not be used up by the first.
    run->save->SaveOnExit();
  }
  const SavePtr save = codec->Decode(Read("main.state"));
  EXPECT_EQ(save->Data()["ftrs"]["off"], tree["ftrs"]["off"]);
  EXPECT_EQ(save->Data()["ftrs"]["vlt"], Json(-1));
  // The entry "r" is updated in its place: there is no second one, and the order of the list stays
  // as it was.
  EXPECT_EQ(save->Data()["gm"]["save"],
            Json::Parse(R"([{"key":"r","data":{"level":8}},{"key":"shop","data":{"day":4},"note":1}])"));
}

TEST_F(SaveTest, ASaveBeforeTheGameHasReadItsPartDoesNotLoseIt) {
  Start();
  run->hero.level = 6;
  run->save->SaveOnExit();
  run.reset();
  run = std::make_unique<Session>(data.Path());
  engine::Bag bag;
  // Subscribed before Begin, which is why the session is built by hand. The event comes during the
  // start, when the hero has not been added yet, and the save made then has to carry over the
  // level 6 it finds in the file.
  bag += run->save->FeatureInitialized().Subscribe([this] { run->save->SaveOnExit(); });
  run->Begin();
  EXPECT_EQ(run->hero.level, 6);
  // This ends the run without another save, so the level now comes from the file that the early
  // save has written.
  Start();
  EXPECT_EQ(run->hero.level, 6);
}

// Whatever has become of its three files, it goes on from the best of them, also when it is killed before its
// first save.
TEST_F(SaveTest, DamagedFilesCostNothingThatIsStillThere) {
  enum State : int32_t { Sound, Altered, Damaged, Gone };
  struct File {
    const char* name;
    std::string sound, altered;
    int64_t coins;  // 5 more when it is altered
  } files[] = {
      {"main.state", {}, {}, 3}, {"main.state.backup", {}, {}, 2}, {"main.state.lastvalidated", {}, {}, 1}};
  Start();
  // Signed out, so that no coins can come from the cloud or end up there.
  The<GamesService>().SignOut();
  for (File& file : files) {
    run->vault->coins = file.coins;
    run->save->SaveOnExit();
    file.sound = Read("main.state");
    std::string text = Codec()->DecodeState(file.sound);
    // The search text has 6 characters, so this hits the digit behind it: '3' becomes '8'. It
    // works because the coins here have a single digit.
    text[text.find("\"vlt\":") + 6] += 5;
    // Encoded properly again, so it can be read, but its content is no longer what the game wrote.
    // That sets Altered apart from Damaged, which is cut off.
    file.altered = Codec()->EncodeState(text);
  }

  // Each number from 0 to 63 gives the three files one state each, as digits to the base 4. For
  // example, 27 is 1, 2, 3: the first altered, the second damaged, the third gone, and the coins
  // expected are 3 + 5 = 8.
  for (int32_t all = 0; all < 64; ++all) {
    const State states[] = {State(all / 16), State(all / 4 % 4), State(all % 4)};
    int64_t coins = -1;
    for (const State wanted : {Altered, Sound}) {  // the first sound one, or else the first that can be read
      // The last assignment wins, so the loops run from the least wanted to the most wanted:
      // altered before sound, and the last file before the first. If nothing can be read, -1
      // remains, as for a new player.
      for (size_t i = std::size(files); i-- > 0;) {
        if (states[i] == wanted) coins = files[i].coins + (wanted == Altered ? 5 : 0);
      }
    }
    SCOPED_TRACE(engine::Format("{0} {1} {2}", states[0], states[1], states[2]));
    run.reset();
    for (const std::string& name : engine::ListFiles(data.Path())) {
      // Copies named "damaged" begin with the same name and go too, so their numbers start at 1 in
      // each round.
      if (name.starts_with("main.state")) std::filesystem::remove(Path(name));
    }
    for (size_t i = 0; i < std::size(files); ++i) {
      const std::string& bytes = states[i] == Altered ? files[i].altered : files[i].sound;
      if (states[i] != Gone)
        engine::WriteFileSafely(Path(files[i].name), states[i] == Damaged ? bytes.substr(0, 40) : bytes);
    }
    const std::string found = Read("main.state");
    // Neither start is followed by a save from the test. The second one shows that the first has
    // not spoiled the files it recovered from.
    for (int run = 0; run < 2; ++run) EXPECT_EQ(Start().vault->coins, coins);
    if (states[0] == Altered || states[0] == Damaged) {
      // A main file that is not sound is set aside byte for byte, even when its content was good
      // enough to go on with.
      EXPECT_EQ(Read("main.state.damaged-1"), found);
    }
    The<GamesService>().SignOut();
    run->vault->coins = 4;
    run->save->SaveOnExit();
    EXPECT_EQ(Codec()->Decode(Read("main.state"))->Data()["ftrs"]["vlt"], Json(4));
  }
}

TEST_F(SaveTest, ASaveThatCannotBeReadStopsTheStartUntilItCan) {
  for (const std::string name : {"main.state", "main.state.lastvalidated"}) {
    Start().vault->coins = 7;
    run->save->SaveOnExit();
    Start();
    run.reset();
    std::filesystem::rename(Path(name), Path("away"));
    // In the second round this is the sound main file, which has to go so that the load turns to
    // the other one. In the first round it has been moved already, and removing nothing is no
    // error.
    std::filesystem::remove(Path("main.state"));
    std::filesystem::create_directory(Path(name));  // reading it fails, whoever runs the test
    Start();
    // A missing file would mean a new player. One that exists but cannot be read must not, or the
    // new game would be saved over the old progress.
    EXPECT_FALSE(run->running) << name;
    EXPECT_FALSE(run->Write().Success());

    std::filesystem::remove(Path(name));
    std::filesystem::rename(Path("away"), Path(name));
    // Accepting the alert tries the load again in the same session, once the file is back.
    run->player->Answer(&Alerts::ErrorAlert::AcceptHandler);
    run->Step(20);
    EXPECT_EQ(run->vault->coins, 7) << name;
  }
}

TEST_F(SaveTest, TheLoadIsAnnouncedAndTheProviderTakesTheGamesSection) {
  Start().hero.level = 4;
  run->Play(30);
  run->save->SaveOnExit();
  run.reset();
  run = std::make_unique<Session>(data.Path());
  std::vector<std::string> times;
  auto note = [&] { times.push_back(run->save->GetSave(false)["time"].AsText()); };
  engine::Bag bag;
  bag += run->save->SaveLoadStarted().Subscribe(note);
  bag += run->save->SaveLoadFinished().Subscribe(note);
  run->Begin();
  note();
  // The loaded tree can be seen between the two events and is let go afterwards: nothing when the
  // load starts, 30 seconds when it has finished, nothing again once the game runs.
  EXPECT_THAT(times, ElementsAre("", "30", ""));

  ISaveProvider& provider = *run->save->Provider();
  EXPECT_EQ(provider.PrevSessionTime(), 30);
  provider.Unload();
  EXPECT_TRUE(provider.GetSaveDataByKey("r").IsNull());
  // Now nobody owns "r", so the save carries over the loaded level 4, and the 5 set below goes
  // nowhere.
  provider.SetSaveables({});
  run->hero.level = 5;
  run->save->SaveOnExit();
  run->save->BreakBackupSave("broken");
  EXPECT_EQ(Read("main.state.lastvalidated"), "broken");
  EXPECT_EQ(Start().hero.level, 4);
}

TEST_F(SaveTest, AFailedWriteIsToldAndNeitherHarmsNorSilencesAnything) {
  Start();
  std::vector<int64_t> failures;
  engine::Bag bag;
  bag +=
      run->save->SaveFailed().Subscribe([&](int64_t code, const ErrorMessage&) { failures.push_back(code); });
  run->vault->coins = 1;
  EXPECT_TRUE(run->Write().Success());
  std::filesystem::create_directory(Path("main.state.backup"));  // as good as a full disk
  run->vault->coins = 2;
  EXPECT_FALSE(run->Write().Success());
  // Holds the state with 2 coins, and those are what the last start finds.
  const EncodedSavePtr other = run->save->CurrentSave();
  EXPECT_FALSE(run->Write({.Override = other}).Success());
  // Both failures are announced to subscribers, although the player sees one alert for the two.
  EXPECT_THAT(failures, ElementsAre(-1, -1));
  run->player->Answer(&Alerts::ErrorAlert::AcceptHandler);
  EXPECT_EQ(run->player->Asked(), nullptr);  // once is enough
  EXPECT_EQ(Codec()->Decode(Read("main.state"))->Data()["ftrs"]["vlt"], Json(1));

  std::filesystem::remove(Path("main.state.backup"));
  // A write that succeeds ends the silence, so the next failure asks the player again.
  EXPECT_TRUE(run->Write().Success());
  std::filesystem::create_directory(Path("main.state.backup"));
  EXPECT_FALSE(run->Write().Success());
  run->player->Answer(&Alerts::ErrorAlert::AcceptHandler);  // another failure is news again

  std::filesystem::remove(Path("main.state.backup"));
  // Once a save from elsewhere has been written, this run writes no state of its own any more.
  // Otherwise the 3 coins below would replace what was just brought in.
  EXPECT_TRUE(run->Write({.Override = other}).Success());
  run->vault->coins = 3;
  run->save->SaveOnExit();  // too late: that was the last one
  Start();
  EXPECT_EQ(run->vault->coins, 2);
}

TEST_F(SaveTest, WithoutMemoryForEachPartNoneIsWritten) {
  Start();
  run->save->SaveOnExit();
  const std::string before = Read("main.state");
  run->vault->coins = run->hero.level = 7;
  for (bool* lacksMemory : {&run->vault->lacksMemory, &run->hero.lacksMemory}) {
    *lacksMemory = true;
    EXPECT_FALSE(run->Write().Success());
    run->player->Answer(&Alerts::ErrorAlert::AcceptHandler);
    EXPECT_FALSE(run->save->SaveBeforeLeaving());
    EXPECT_EQ(Read("main.state"), before);
    *lacksMemory = false;
    // The memory is back, yet the feature counts as failing until a save has really succeeded.
    EXPECT_TRUE(run->save->IsFailing());
    EXPECT_TRUE(run->save->SaveBeforeLeaving());
    EXPECT_FALSE(run->save->IsFailing());
    // The successful save has written the 7s. The old bytes go back so that the second round can
    // compare with them too.
    engine::WriteFileSafely(Path("main.state"), before);
  }
}

TEST_F(SaveTest, ADealThatIsNotOnTheDiskIsNotAskedFor) {
  Start();
  Deals deals;
  int asked = 0, paid = 0;
  deals.Handle("gift", [&](Deal deal) {
    ++asked;
    // The first two payments owe the deal again and the third does not, so the count has to stop
    // at 3.
    return deals.End(deal, {}, [&] { ++paid < 3 ? deals.Owe(deal) : void(); });
  });
  std::filesystem::create_directory(Path("main.state.backup"));  // as good as a full disk
  const auto open = [&] {
    const auto opening = deals.Open("gift", Json::Object({{"to", "Ann"}}));
    run->Step(3);
    return opening.Result();
  };
  EXPECT_FALSE(open().Success());
  // The failed Open must not leave a deal behind for GoOn to take up, since nothing on the disk
  // would remember it after a crash.
  deals.GoOn().Forget();
  run->Step(3);
  EXPECT_EQ(asked, 0);

  std::filesystem::remove(Path("main.state.backup"));
  const AsyncResultOf<Deal> deal = open();
  EXPECT_TRUE(deal.Success());
  deals.Leave(deal.Result, {});
  // More rounds than payments, so that a fourth payment would show.
  for (int times = 0; times < 5; ++times) {
    // What is still owed has to survive the way through JSON, as it would from one run to the
    // next.
    deals.FromJson(deals.ToJson());  // another run
    deals.GoOn().Forget();
    run->Step(3);
  }
  EXPECT_EQ(paid, 3) << "he owed it twice";
}

TEST_F(SaveTest, ADealWaitsForTheServerThatKnowsIt) {
  Start();
  Deals deals;
  int paid = 0;
  AsyncResultOf<bool> isMade(404, "There is no such player");
  // Answers with whatever isMade holds at that moment: first the error, then true.
  deals.CloseWith([&](std::string) { return engine::Task<AsyncResultOf<bool>>::Done(isMade); });
  deals.Handle("prize", [&](Deal deal) { return deals.End(deal, deal.LastAnswer(), [&paid] { ++paid; }); });
  deals.Add({"a", "prize", Json::Object({{"place", 1}})});
  for (const bool knowsHim : {false, true}) {
    if (knowsHim) isMade = true;
    deals.GoOn().Forget();
    run->Step(3);
    // After an error the deal is neither paid nor dropped but waits. The next GoOn asks again and
    // pays once.
    EXPECT_EQ(paid, int(knowsHim));
    EXPECT_EQ(deals.IsEmpty(), knowsHim);
  }
}

TEST_F(SaveTest, TheGameSavesByItselfButNotTooOften) {
  Start();
  int saves = 0;
  auto count = [&] {
    saves += !Read("main.state").empty();
    // Removing the file makes the next count see only what was written after this one.
    std::filesystem::remove(Path("main.state"));
  };
  ISaveProvider& provider = *run->save->Provider();
  run->Play(70);
  provider.TryToSave();
  run->Step(3);
  count();
  EXPECT_EQ(saves, 1);
  run->Play(10);
  // Only 10 seconds after the last save an ordinary request is passed over, while an important one
  // below goes through.
  provider.TryToSave();
  run->Step(3);
  count();
  EXPECT_EQ(saves, 1);
  provider.Save(SavePriority::Important);
  run->Step(3);
  count();
  EXPECT_EQ(saves, 2);

  engine::Subscription blocker = provider.RegisterSaveBlocker(), another = provider.RegisterSaveBlocker();
  // Ending one blocker must not lift the other: the 305 seconds that follow pass without a save,
  // and the same time after the last one has ended brings one.
  another.End();
  run->Play(305);
  count();
  EXPECT_EQ(saves, 2);
  blocker.End();
  run->Play(305);
  count();
  EXPECT_EQ(saves, 3);
}

TEST_F(SaveTest, AnEarlierSaveNeverReplacesALaterOne) {
  Start();
  for (int64_t coins = 1; coins <= 50; ++coins) {
    run->vault->coins = coins;
    // No step is taken in the loop, so saves that are still under way pile up. The 50th is one on
    // exit, and the older ones that finish during the steps below must not land on top of it.
    coins % 5 ? run->save->SaveNow() : run->save->SaveOnExit();
  }
  run->Step(5);
  Start();
  EXPECT_EQ(run->vault->coins, 50);
}

// ---- The cloud ----

TEST_F(SaveTest, WhatIsBeingSavedDoesNotFollowAnImportedSave) {
  Start().Play(10);
  run->vault->coins = 7;
  const EncodedSavePtr imported = run->save->CurrentSave();
  run->Play(100);
  run->vault->coins = 8;
  run->save->Provider()->Save(SavePriority::Important);
  run->save->Save({.Override = imported}).Forget();
  run->Step(5);
  // The slot's description has to come from the save that is written, made at 10 seconds, and not
  // from the clock, which stands at 110.
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:10");
  Start();
  EXPECT_TRUE(run->running) << "nobody asks which one he wants";
  EXPECT_EQ(run->vault->coins, 7);
}

TEST_F(SaveTest, TheCloudIsWrittenOnlyNowAndThen) {
  Start().Play(10);
  run->Write();
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:10");
  run->Play(50);
  run->Write();
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:10");
  run->save->Provider()->Save(SavePriority::Important);
  run->Step(3);
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:60");
  // The cloud was last written at 60 seconds. At 159 only 99 have passed and it is left alone; at
  // 160 it is written, and a save on exit keeps to the same limit.
  run->Play(99);
  run->Write();
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:60");
  run->Play(1);
  run->save->SaveOnExit();
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:160");
}

TEST_F(SaveTest, ThePlayerChoosesWhenTheCloudIsAhead) {
  for (bool cloud : {false, true}) {
    run.reset();
    // The simulated cloud keeps its slots in this folder too, so each round starts without any
    // save at all.
    std::filesystem::remove_all(data.Path());
    PlayOnTwoDevices();
    Start();
    EXPECT_FALSE(run->running);
    auto* question = run->player->Asked<Alerts::SaveSelectAlert>();
    ASSERT_NE(question, nullptr);
    EXPECT_EQ(question->LocalSaveTime, 500);
    EXPECT_EQ(question->CloudSaveTime, 600);
    run->player->Answer(cloud ? &Alerts::SaveSelectAlert::CloudSelectedHandler
                              : &Alerts::SaveSelectAlert::LocalSelectedHandler);
    run->Step(5);
    EXPECT_TRUE(run->running);
    EXPECT_EQ(run->vault->coins, cloud ? 6 : 5);
    // The choice reaches the cloud without a further save from the test, also when the older save
    // with 500 seconds replaces the one with 600.
    EXPECT_EQ(run->CloudSlot(), cloud ? "Save v2.0;time:600" : "Save v2.0;time:500");
  }
}

TEST_F(SaveTest, ACloudThatCouldNotBeReadIsNeverReplacedUnasked) {
  PlayOnTwoDevices();
  run.reset();
  for (const char* name : {"main.state", "main.state.lastvalidated"}) std::filesystem::remove(Path(name));

  for (int times = 0; times < 2; ++times) {  // a new device with a bad connection outplays the cloud's game
    run.reset();
    run = std::make_unique<Session>(data.Path());
    The<GamesService>().Fail(GamesStatus::TimedOut);
    run->Begin();
    EXPECT_TRUE(run->running);
    EXPECT_EQ(run->vault->coins, -1);
    // The cloud answers again from here on. What holds the writes back is that nobody has decided
    // yet about the save it keeps.
    The<GamesService>().Fail(GamesStatus::Success);
    run->Play(400);
    run->save->Provider()->Save(SavePriority::Important);
    run->Step(3);
    run->save->SaveOnExit();
    EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:600");
  }

  Start();
  run->player->Answer(&Alerts::SaveSelectAlert::CloudSelectedHandler);
  run->Step(5);
  EXPECT_EQ(run->vault->coins, 6);

  Start();  // the game broke off before it had saved that choice
  run->player->Answer(&Alerts::SaveSelectAlert::LocalSelectedHandler);
  run->Step(5);
  run->save->SaveOnExit();
  // The two rounds of 400 seconds make 800. The player has now chosen this game, so it may replace
  // the one with 600.
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:800");
  EXPECT_TRUE(Start().running);
}

TEST_F(SaveTest, OneTimeOutAtTheStartDoesNotEndTheSavesInTheCloud) {
  struct Case {
    bool isAhead;  // somebody has played on another device
    int seconds;   // until the player asks for the connection; the last time before the first save
  };
  // If nobody has played elsewhere, the cloud still holds this device's own save, and the next
  // write goes through unasked: 500 + 400 = 900. Otherwise it stays at 600 until the player has
  // chosen.
  for (const auto& [isAhead, seconds] : {Case{false, 400}, {true, 400}, {true, 200}}) {
    run.reset();
    std::filesystem::remove_all(data.Path());
    Start().Play(500);
    run->Write();
    if (isAhead) PlayElsewhere(6, 600);

    run.reset();
    run = std::make_unique<Session>(data.Path());
    The<GamesService>().Fail(GamesStatus::TimedOut);
    run->Begin();
    EXPECT_FALSE(run->save->CloudConnected()) << "the settings would say that the progress is safe";
    The<GamesService>().Fail(GamesStatus::Success);
    run->Play(seconds);
    // With 200 seconds no save is requested, so the connection is restored before this run has
    // tried to write.
    if (seconds == 400) run->save->Provider()->Save(SavePriority::Important);
    run->Step(3);
    EXPECT_EQ(run->save->CloudConnected(), !isAhead);
    EXPECT_EQ(run->CloudSlot(), isAhead ? "Save v2.0;time:600" : "Save v2.0;time:900");
    if (!isAhead) continue;
    const auto restoring = run->save->RestoreCloudConnection();
    run->Step(1);
    ASSERT_TRUE(run->player->Asked<Alerts::SaveSelectAlert>());
    run->player->Answer(&Alerts::SaveSelectAlert::LocalSelectedHandler);
    run->Step(3);
    EXPECT_TRUE(restoring.Result().Success() && run->save->CloudConnected());
    EXPECT_EQ(run->CloudSlot(), engine::Format("Save v2.0;time:{0}", 500 + seconds));
  }
}

TEST_F(SaveTest, ACloudSlotWithoutAVersionIsNone) {
  // Written before the first session exists: a slot that is listed but has no content. It must
  // neither raise a question nor stop the first write.
  engine::WriteFileSafely(Path("device/cloud.json"), R"({"slots":{"saveName":[]}})");
  EXPECT_TRUE(Start().running);
  run->Write();
  EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:0");
}

TEST_F(SaveTest, ANewDeviceOffersTheCloudsSave) {
  for (bool restore : {true, false}) {
    run.reset();
    std::filesystem::remove_all(data.Path());
    PlayOnTwoDevices();
    run.reset();
    for (const char* name : {"main.state", "main.state.lastvalidated"}) std::filesystem::remove(Path(name));
    Start();
    // Without a local save there is nothing to compare, so a different alert asks. Refusing it
    // starts a new game and marks the save as Discarded.
    run->player->Answer(restore ? &Alerts::SaveRestoreAlert::AcceptHandler
                                : &Alerts::SaveRestoreAlert::CancelHandler);
    run->Step(5);
    EXPECT_EQ(run->vault->coins, restore ? 6 : -1);
    EXPECT_EQ(run->save->Status(), restore ? SaveStatus::Valid : SaveStatus::Discarded);
  }
}

TEST_F(SaveTest, SigningInAgainCanBringBackTheCloudsSave) {
  PlayOnTwoDevices();
  // The full disk comes first, since a failed restore has to leave the local save as it was; the
  // second round again expects 5 coins.
  for (bool diskIsFull : {true, false}) {
    run.reset();
    run = std::make_unique<Session>(data.Path(), SaveFeatureConfig{.forwardSaveBlockers = true});
    The<GamesService>().RefuseSignIn("No account");
    run->Begin();
    EXPECT_EQ(run->vault->coins, 5);
    EXPECT_EQ(run->save->ConnectionStatus(), SaveConnectionStatus::NotConnected);
    EXPECT_FALSE(run->save->RestoreCloudConnection().Result().Success());

    The<GamesService>().RefuseSignIn("");
    auto restoring = run->save->RestoreCloudConnection();
    if (diskIsFull) std::filesystem::create_directory(Path("main.state.backup"));
    run->player->Answer(&Alerts::SaveSelectAlert::CloudSelectedHandler);
    run->Step(5);
    EXPECT_EQ(restoring.Result().Success(), !diskIsFull);
    // The restart would load from the disk, so it may be asked for only after the chosen save has
    // been written there.
    EXPECT_EQ(run->restarter.restarts, diskIsFull ? 0 : 1);
    std::filesystem::remove(Path("main.state.backup"));
    run->save->SaveOnExit();  // as it is when the game restarts, and when it goes on
    // In both rounds the save on exit must keep this run's 5 coins away from the cloud's save.
    EXPECT_EQ(run->CloudSlot(), "Save v2.0;time:600");
  }
  Start();
  EXPECT_EQ(run->vault->coins, 6);
}

TEST_F(SaveTest, AnotherAccountStartsAnewOnlyWhenThePlayerSaysSo) {
  PlayOnTwoDevices();
  run.reset();
  run = std::make_unique<Session>(data.Path(), SaveFeatureConfig(), std::make_unique<OtherCloud>());
  run->Begin();
  EXPECT_EQ(run->save->ConnectionStatus(), SaveConnectionStatus::InvalidAccount);
  // Until the player has agreed, the other account's start must leave the local progress on the
  // disk.
  EXPECT_FALSE(Read("main.state").empty());
  run->player->Answer(&Alerts::YesNoAlert::ActionHandler);
  run->Step(5);
  EXPECT_EQ(run->vault->coins, -1);
  EXPECT_EQ(run->save->ConnectionStatus(), SaveConnectionStatus::Connected);
}

// ---- The plug is pulled ----

// Plays in a process of its own until that is killed: noting the coins of every save that was reported safe.
[[noreturn]] void PlayUntilKilled(const std::string& data, std::atomic<int64_t>& safe) {
  Session run(data);
  The<GamesService>().RefuseSignIn("No account");
  run.Begin();
  while (true) {
    ++run.vault->coins;
    // The two numbers lie in different sections. Keeping them equal lets the test notice a save
    // that was put together from two moments.
    run.hero.level = run.vault->coins;
    if (run.vault->coins % 3 == 0) {
      run.save->SaveOnExit();
      // Noted after the save has returned, not before. A kill in between leaves the disk one ahead
      // of this number, but not behind it.
      safe = run.vault->coins;
    } else {
      auto saving = run.save->Save({.IgnoreSaveTimer = true});
      while (!saving.IsDone()) run.Step();
      if (saving.Result().Success()) safe = run.vault->coins;
    }
  }
}

TEST_F(SaveTest, NoProgressIsLostWhenThePlugIsPulled) {
  // Shared memory, because after the fork an ordinary variable would be a separate copy in each
  // process and the test would not see what the game has noted.
  void* shared = mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto& safe = *new (shared) std::atomic<int64_t>(0);
  // Replaces the -1 of a new player, so that the save on the disk agrees with the 0 that safe
  // starts from.
  Start().vault->coins = 0;
  run->Write();
  // No session may be open here when the process forks, or the child would inherit a copy of a
  // running game.
  run.reset();
  std::minstd_rand chance(7);
  // Each fourth round, beginning with the first, kills the game without waiting for any save. The
  // others wait until two more coins have been noted.
  for (int times = 0; times < 60; ++times) {
    const int64_t before = safe;
    const pid_t game = fork();
    if (game == 0) PlayUntilKilled(data.Path(), safe);
    // Some end while they start, most while they write.
    while (times % 4 != 0 && safe < before + 2) usleep(100);
    usleep(useconds_t(chance() % 20'000));
    kill(game, SIGKILL);
    // The killed process must be gone before the next session opens the same files.
    waitpid(game, nullptr, 0);

    Session next(data.Path());
    The<GamesService>().RefuseSignIn("No account");
    next.Begin();
    ASSERT_TRUE(next.running);
    ASSERT_EQ(next.save->Status(), SaveStatus::Valid);
    ASSERT_GE(next.vault->coins, safe);
    // With 7 noted, the file may hold 7, or 8 if the kill came between the write and the note. It
    // cannot hold 9, because the game moves on only after 8 has been noted.
    ASSERT_LE(next.vault->coins, safe + 1);
    ASSERT_EQ(next.hero.level, next.vault->coins);
    safe = next.vault->coins;  // the next one goes on from here
  }
  munmap(shared, 4096);
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Save
