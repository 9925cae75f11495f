/*
 * Plays the chronometer and the core defaults against a server that the fixture starts and a
 * device clock that the tests move themselves. A test starts its features, changes the clock or
 * the answers, and then runs frames to let answers arrive and seconds tick. What the clock raises
 * is gathered in ticks and updates. The device begins at 1'700'000'000 Unix seconds and an uptime
 * of 1000, so a verified clock reads 1'700'000'010, by the default delay of 10.
 */
#include <gmock/gmock.h>

#include "engine/data/settings.h"
#include "engine/net/answers.h"
#include "engine/platform/device.h"
#include "framework/core/remote_files.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/testing/alert_testing.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/chronometer_feature.h"
#include "framework/time/moment.h"
#include "services/commands.h"

using engine::Answers;
using engine::Json;
using engine::The;
using testing::ElementsAre;
using Tovaru::Chronometer::ChronometerEventType;
using Tovaru::Chronometer::TickEventArgs;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features {
namespace {

using Chronometer::ChronometerFeature;
using CoreDefaults::CoreDefaultsFeature;

class TimeTest : public FeatureTest {
 protected:
  TimeTest() {
    services::AddTimeCommands(server);
    The<engine::Settings>().Set("server_address", server.Start());
    The<engine::Http>().FinishBeforeFrame(true);
    bag += clock.Ticked().Subscribe([this](const TickEventArgs& tick) {
      ticks.push_back((tick.OfflineTick ? -1 : 1) * tick.DeltaSeconds);
    });
    bag += clock.ChronometerUpdated().Subscribe(
        [this](ChronometerEventType type) { updates += NameOf(type) + " "; });
  }
  // Other features must be added before, as this starts them all. It drops the ticks of the start
  // but keeps its updates, so tests that compare those clear them first.
  ChronometerFeature& Run(bool workWithoutInternet = true) {
    auto& feature = Add<ChronometerFeature>(
        Chronometer::ChronometerFeatureConfig{{.workWithoutInternet = workWithoutInternet}});
    started = Start();
    ticks.clear();
    return feature;
  }
  void LoseConnection() { The<Answers>().Replace("gettime", Answers::NoConnection()); }

  services::Server& server = The<services::Server>();
  TimeModule& clock = The<TimeModule>();
  std::vector<int64_t> ticks;  // those that caught up a pause below 0
  std::string updates;
  bool started = false;
  engine::Bag bag;
};

TEST_F(TimeTest, GoesByTheTimeServiceAndTicksInWholeSeconds) {
  Run();
  EXPECT_TRUE(clock.IsValid());
  EXPECT_EQ(clock.ActualTime(), 1'700'000'010);
  // Makes 1.2 seconds: one ticks and 0.2 is kept. After the hitch 0.9 is left, and the last frame
  // fills it to 1.1.
  Step(3, 0.4f);
  Step(1, 2.7f);  // a hitch: 2.9 seconds are waiting now
  Step(1, 0.2f);
  EXPECT_THAT(ticks, ElementsAre(1, 2, 1));
  EXPECT_EQ(clock.ActualTime(), 1'700'000'014);
}

TEST_F(TimeTest, AShortPauseIsCaughtUpALongOneAsksAgain) {
  Run();
  updates.clear();
  PauseFor(119);
  EXPECT_THAT(ticks, ElementsAre(-119));
  EXPECT_EQ(clock.AfterResumeTime(), 119);
  EXPECT_EQ(updates, "");
  // The limit itself is already too long: 119 is under 120 and just ticks, while 120 also makes
  // the clock invalid.
  PauseFor(120);
  EXPECT_THAT(ticks, ElementsAre(-119, -120));
  EXPECT_FALSE(clock.IsValid());
  Step(3);
  EXPECT_EQ(updates, "Invalidated Validated ");
  PauseFor(-500);  // somebody has turned the device's clock
  Step(2, 1);
  EXPECT_THAT(ticks, ElementsAre(-119, -120, 1, 1));
}

TEST_F(TimeTest, FollowsTheDeviceWhoseClockIsSet) {
  Run();
  engine::WallClock& device = The<engine::WallClock>();
  for (const int64_t change : {30 * 86400, -30 * 86400}) {
    // This moves the computed start of the device by 30 days, far over the 30 seconds allowed, so
    // the next frame asks the service again. Total time goes by frames, and three of them are less
    // than a second.
    device.Set((device.UnixSeconds() + change) * 1000);
    Step(3);
    EXPECT_EQ(clock.ActualTime(), device.UnixSeconds() + 10);
    EXPECT_EQ(clock.TotalTime(), 0);
  }
}

TEST_F(TimeTest, AMomentOfASaveSaysWhatItIs) {
  using Tovaru::Chronometer::Moment;
  constexpr int64_t kSinceTheSeventies = 1'700'000'000;
  auto& feature = Run();
  // Once the total itself is past 1'000'000'000, a plain number of that size can be a total too
  // and is taken as it stands. Read as a date, 1'700'003'600 would be cut down to the present
  // total.
  feature.PrepareFromSave(Json::Object({{"tt", kSinceTheSeventies}}));  // the clock was wrong once
  for (const int64_t total : {int64_t(-1), int64_t(60), kSinceTheSeventies + 3600}) {
    EXPECT_EQ(engine::Read<Moment>(engine::Write(Moment(total))), total);
    EXPECT_EQ(engine::Read<Moment>(total), total) << "as the last version has written it";
  }
}

TEST_F(TimeTest, ADateOfTheOldestSavesIsNeverInTheFuture) {
  Run();
  Step(1, 500);
  const int64_t now = clock.ActualTime();
  // The total is 500 here and now is 1'700'000'510. Numbers under 1'000'000'000 stay as they are;
  // a date 100 seconds ago becomes 500 - 100 = 400, one from before the first start goes below
  // zero, and a future one becomes 500.
  const std::pair<int64_t, int64_t> cases[] = {
      {-1, -1}, {0, 0}, {900, 900}, {now - 100, 400}, {now - 9000, -8500}, {now + 30 * 86400, 500}};
  for (const auto& [saved, moment] : cases)
    EXPECT_EQ(engine::Read<Tovaru::Chronometer::Moment>(saved), moment) << saved;
}

TEST_F(TimeTest, ASleepingDeviceNeedNotSayThatItSleeps) {
  Run();
  // No pause is reported, but a frame of 1/60 second finds 3600 gone by, over the 30 it tolerates,
  // and catches up as after a long pause.
  The<engine::WallClock>().Advance(3600);
  Step(3);
  EXPECT_THAT(ticks, ElementsAre(-3600));
  EXPECT_TRUE(clock.IsValid());
}

TEST_F(TimeTest, AnswersHaveToBeProved) {
  struct {
    const char* body;
    const char* update;
  } cases[] = {
      {R"({"response":{"time":"1700000000","out_key":"2ba18dbc2ae123e1f5c6571373a29eb2"}})",
       "ServerAnswerNotCorrect "},
      {"<html>", "ServerAnswerNotCorrect "},
      {"{}", "ServerAnswerNotCorrect "},
  };
  // If the game could do without the service, each of these would be reported as ValidatedOffline
  // and the reason would be lost.
  Run(false);
  for (auto& [body, update] : cases) {
    updates.clear();
    The<Answers>().Replace("gettime", Answers::Text(body), 1);
    clock.Validate().Forget();
    Step(3);
    EXPECT_EQ(updates, update) << body;
    EXPECT_FALSE(clock.IsValid());
  }
}

TEST_F(TimeTest, OnlyTheNewestQuestionCounts) {
  Run();
  updates.clear();
  The<Answers>().Hold("gettime");
  auto first = clock.Validate();
  Step(2);
  // Less than the 30 seconds that a frame takes for sleep, or the clock would ask once more by
  // itself.
  The<engine::WallClock>().Advance(20);
  auto second = clock.Validate();
  Step(2);
  // The older question is answered first. It is no longer the newest, so it waits for the second
  // and returns that result, and one update is raised for both.
  The<Answers>().Release("gettime", 1);
  Step(2);
  The<Answers>().Release("gettime");
  Step(2);
  EXPECT_EQ(updates, "Validated ");
  EXPECT_EQ(first.Result(), ChronometerEventType::Validated);
  EXPECT_EQ(clock.ActualTime(), 1'700'000'030);
}

TEST_F(TimeTest, WithoutTheServiceTheDeviceCountsOrTheStartFails) {
  LoseConnection();
  Run();
  EXPECT_TRUE(started);
  EXPECT_EQ(clock.ActualTime(), 1'700'000'000);
}

TEST_F(TimeTest, TheStartTriesAgainWhereTheServiceIsNeeded) {
  LoseConnection();
  Run(false);
  EXPECT_FALSE(started);
  EXPECT_TRUE(HasLogged("code:3 message:Chronometer Feature: ServerNotAvailable"));
  The<Answers>().Restore("gettime");
  EXPECT_TRUE(Start());
  EXPECT_FALSE(HasLogged("Повторная попытка"));
  // Over the limit of 120, so the clock turns invalid and has to ask again to recover.
  PauseFor(600);
  Step(3);
  EXPECT_TRUE(clock.IsValid());  // or nothing could be saved any more
}

TEST_F(TimeTest, TheTimeAwayCountsHoweverItWasMeasured) {
  // Now is 1'700'000'010 with an uptime of 1000. A usable date wins: 100 seconds ago gives 600.
  // One 9989 seconds ahead is dropped for the uptime, 1000 - 10 = 990. If the saved uptime is
  // ahead as well, both differences are compared: -3000 and -4000 disagree, so the device has
  // restarted and its 1000 seconds count; -4000 twice means that both clocks were ahead, and
  // nothing is added.
  struct Case {
    const char* section;
    int64_t total;
  } cases[] = {
      {R"({"tt":"500","ltsvtm":"1699999910","ltsvtmsss":"10"})", 600},    // 100 seconds ago
      {R"({"tt":"500","ltsvtm":"1700009999","ltsvtmsss":"10"})", 1490},   // in the future
      {R"({"tt":"500","ltsvtm":"1700000015","ltsvtmsss":"1005"})", 500},  // by a hair: it was just made
      {R"({"tt":"500","ltsvtm":"NULL","ltsvtmsss":"930"})", 570},    // 1000 seconds after the device started
      {R"({"tt":"500","ltsvtm":"NULL","ltsvtmsss":"1000"})", 500},   // this very second
      {R"({"tt":"500","ltsvtm":"NULL","ltsvtmsss":"5000"})", 1500},  // it has been restarted since
      {R"({"tt":"500","ltsvtm":"1700003010","ltsvtmsss":"5000"})", 1500},
      {R"({"tt":"500","ltsvtm":"1700004010","ltsvtmsss":"5000"})", 500},  // by the clocks of a script
      {R"({"tt":"500"})", 500},
  };
  auto& feature = Run();
  for (auto& [section, total] : cases) {
    feature.PrepareFromSave(Json::Parse(section));
    EXPECT_EQ(clock.TotalTime(), total) << section;
  }
  LoseConnection();
  // An unverified clock leaves no date in the save, so the next load has to measure by uptime.
  clock.Validate().Forget();
  Step(3);
  EXPECT_EQ(feature.GenerateSaveData()["ltsvtm"].Text(), "NULL");
  EXPECT_EQ(clock.LastSaveTime(), 0);
}

TEST_F(TimeTest, TooLongWithoutTheServiceStopsTheStart) {
  auto player = std::make_shared<Alerts::AlertPlayer>();
  auto& alerts = Add<Alerts::AlertsFeature>();
  LoseConnection();
  auto& feature = Run();
  alerts.AddFactory(player);
  alerts.SetRoot(&engine::CreateObject("Alerts"));

  // One second short of the limit: 172899 - 100 = 172799, and the check is done at once. With
  // 172900 it reaches 172800 and the alert is shown.
  feature.PrepareFromSave(Json::Parse(R"({"tt":"172899","stofft":100})"));
  EXPECT_TRUE(feature.CheckOffline().IsDone());
  feature.PrepareFromSave(Json::Parse(R"({"tt":"172900","stofft":100})"));
  auto checking = feature.CheckOffline();
  player->Answer(&Alerts::ErrorAlert::AcceptHandler);
  Step(3);
  EXPECT_FALSE(checking.IsDone());
  The<Answers>().Restore("gettime");
  // The first answer led to another failed question and a new alert; with the service back, this
  // one ends the loop.
  player->Answer(&Alerts::ErrorAlert::AcceptHandler);
  Step(3);
  EXPECT_TRUE(checking.IsDone());
  // Saving notes the verified clock again, so the start of the offline time moves up to the
  // present total.
  Step(1, 50);  // it is played on with the service, so all that counts too
  EXPECT_EQ(feature.GenerateSaveData()["stofft"], Json(clock.TotalTime()));
}

// ---- Core defaults ----

struct RemoteFiles final : Feature, IRemoteFiles, IBackend {
  explicit RemoteFiles(std::string text)
      : Feature(FeatureDependencyType::PELXFiles, "Files"), text(std::move(text)) {}
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
  std::string TextByName(const std::string&) const override { return text; }
  std::string CurrentLocale() const override { return locale; }
  bool NeedForceUpdate() const override { return false; }
  bool RatingEnabled() const override { return false; }
  int64_t DayXTimestamp() const override { return 0; }
  std::string text, locale = "RU";
};

class CoreDefaultsTest : public TimeTest {
 protected:
  CoreDefaultsFeature& RunWith(std::string params) {
    files = &Add<RemoteFiles>(std::move(params));
    auto& core = Add<CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
    chronometer = &Run();
    return core;
  }
  RemoteFiles* files = nullptr;
  ChronometerFeature* chronometer = nullptr;
};

TEST_F(CoreDefaultsTest, ReadsItsParameters) {
  auto& core = RunWith(R"({"cloud_save_time":null,"time_between_tqgames_icon_updates":3600,
                           "share_url":"world","share_url_ru":"russia"})");
  EXPECT_EQ(core.Params().CloudSaveTime, 0);
  EXPECT_EQ(core.Params().TqGamesTimeToLive, 3600);
  EXPECT_EQ(core.ShareLink(), "russia");
  // The locale is looked up when the link is asked for, so no new start is needed.
  files->locale = "en";
  EXPECT_EQ(core.ShareLink(), "world");
}

TEST_F(CoreDefaultsTest, CountsSessionsByTheTimeAway) {
  auto& core = RunWith(R"({"session_offline_time":600})");
  EXPECT_EQ(core.GenerateSaveData(), Json::Parse(R"({"sncnt":"1","strt_vrsn":""})"));
  PauseFor(601);  // the game has not begun
  EXPECT_EQ(core.SessionsCount(), 1);
  core.ConnectWithGame(&game, nullptr);

  Step(3);
  chronometer->GenerateSaveData();
  PauseFor(600);
  Step(3);
  EXPECT_EQ(core.SessionsCount(), 1);
  // Stamps the save with the present, so that TimeFromLastSave covers the coming pause and not the
  // one before. Exactly 600 seconds away kept the session; 601 begins another.
  chronometer->GenerateSaveData();
  PauseFor(601);
  EXPECT_EQ(core.SessionsCount(), 1);  // not before the time is certain
  Step(3);
  EXPECT_EQ(core.SessionsCount(), 2);
  // The three pauses have ticked 1802 seconds, which no longer belong to this session.
  EXPECT_LT(clock.SessionTime(), 2);

  // Loading counts as a new session: 7 becomes 8, and an empty section adds one to the count
  // already there.
  core.PrepareFromSave(Json::Parse(R"({"sncnt":"7","strt_vrsn":""})"));
  EXPECT_EQ(core.SessionsCount(), 8);
  EXPECT_EQ(core.StartVersion(), The<engine::Application>().version + " (Android)");
  core.PrepareFromSave(Json());
  EXPECT_EQ(core.SessionsCount(), 9);
  core.PrepareFromSave(Json::Parse(R"({"sncnt":"many"})"));
  EXPECT_EQ(core.SessionsCount(), 1) << "none, and this one";
}

TEST_F(CoreDefaultsTest, WhoNeedsTheGameHearsOnceThatItIsThere) {
  auto& core = RunWith("");
  std::string heard;
  bag += core.OnGameConnectedToCore().Subscribe([&] {
    heard += core.PlayerId();
    // Subscribed while the event is being raised, so it is not called for that one; the second
    // connect raises none.
    bag += core.OnGameConnectedToCore().Subscribe([&] { heard += " late"; });
  });
  EXPECT_EQ(core.PlayerId(), "");
  core.ConnectWithGame(&game, nullptr);
  core.ConnectWithGame(&game, nullptr);
  EXPECT_EQ(heard, "player");
  EXPECT_TRUE(HasLogged("Second connect of game adapter"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features
