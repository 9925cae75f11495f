// A cheap cut of what `./check spoilt` tries.
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

#include "app/testing/apart.h"
#include "tests/spoilt/trial.h"

namespace app {
namespace {

void ExpectPlayable(const std::vector<Trial>& trials) {
  // Run also tells kNotArrived of damage that has not reached the game, so a trial that tests
  // nothing fails here as well.
  Trials().Run(trials, [](const Trial& part, const std::string& failure) {
    EXPECT_EQ(failure, "") << part[0][0].Name();
  });
}

TEST(Spoilt, AFieldIsSpoiltInEveryItemAndNothingElseIs) {
  const std::string text = R"({"a":[{"n":1,"m":2},{"n":"3"}],"b":{"5":{"n":4}}})";
  EXPECT_EQ((Spoiling{"/a/#/n", Harm::Zero}.Of(text)),
            R"({"a":[{"n":0,"m":2},{"n":"0"}],"b":{"5":{"n":4}}})");
  EXPECT_EQ((Spoiling{"/b/#", Harm::Null}.Of(text)), R"({"a":[{"n":1,"m":2},{"n":"3"}],"b":{"5":null}})");
}

TEST(Spoilt, AllFilesAtOnce) {
  Trial trial{{{Damage::kFiles, {Spoiling::kWhole, Harm::Cut}, &ErrandNamed("start")}}};
  // With the one above these are five rounds in one life. Files are met at the start, so Play
  // restarts the game between them.
  for (const Harm harm : {Harm::WrongKind, Harm::Zero, Harm::Negative, Harm::Huge})
    trial.push_back({{Damage::kFiles, {Spoiling::kEverywhere, harm}, &ErrandNamed("start")}});
  ExpectPlayable({trial});
}

TEST(Spoilt, NumbersThatNoGameCanBePlayedWith) {
  const Errand* start = &ErrandNamed("start");
  // One round, with each damage in a file of its own, so that none hides another. If it fails, Run
  // halves it until the culprit is alone.
  ExpectPlayable(
      {{{{"hub_config.json", {"/keys_box/max_keys", Harm::Zero}, start},
         {"upgrade_properties_config.json", {"/properties/#/levels/#/formatType", Harm::Huge}, start},
         {"slots_config.json", {"/count_slots", Harm::Huge}, start},
         {"wave_config.json", {"/locations/#/waves/#/steps/#/units/#/count", Harm::Huge}, start}}}});
}

TEST(Spoilt, AllAnswersAtOnce) {
  Trial trial{{{Damage::kAnswers, {Spoiling::kWhole, Harm::Cut}, &ErrandNamed("start")}}};
  // Play goes by the first round, which names "start", so the game restarts before each of these
  // too and then runs "chat".
  for (const Harm harm : {Harm::WrongKind, Harm::Negative, Harm::Huge})
    trial.push_back({{Damage::kAnswers, {Spoiling::kEverywhere, harm}, &ErrandNamed("chat")}});
  ExpectPlayable({trial});
}

TEST(Spoilt, EveryCommandOfTheServersIsAskedOnAnErrand) {
  EXPECT_THAT(Trials().UnaskedCommands(), testing::IsEmpty());
}

// ---- The device ----

TEST(Spoilt, WhatTheDeviceKeepsMakesUpForOneDamagedFile) {
  std::vector<Trial> trials;
  // A trial for each file, so that the others are sound when the game has to do without it.
  for (const char* file : {"main.state", "preferences.json", "device/cloud.json", "servers/servers.db"})
    trials.push_back({{{Damage::kDevice + file, {Spoiling::kWhole, Harm::Cut}, &ErrandNamed("start")}}});
  ExpectPlayable(trials);
}

TEST(Spoilt, NumbersOfASaveThatHaveGrownToTheirEndsGoOn) {
  Round round;
  for (const char* number : {"meta_st/rnd_hrd_upgr/btl_cntr", "str_stt_im/rlt/rlt_spin_cnt",
                             "str_stt_im/ks_strg/ks_dl_tmr", "sadfsdf/stln/loc_s/#/btl_cnt"}) {
    const std::string field = std::string("/gm/save/#/data/") + number;
    round.push_back({Damage::kSave, {field, Harm::Vast}, &ErrandNamed("start")});
  }
  // The four fields of the other round have to arrive one by one, while this single damage changes
  // every number at once.
  const Round all{{Damage::kSave, {Spoiling::kEverywhere, Harm::Vast}, &ErrandNamed("start")}};
  ExpectPlayable({{round}, {all}});
}

// Nothing can be written any more: a full disk in all but its name.
class FullDisk {
 public:
  FullDisk() {
    // By default this signal ends the process. Ignored, it lets the write fail with an error
    // instead.
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    // The hard limit stays, as a process without privileges could not raise it again in the
    // destructor. Files can still be created or emptied but cannot grow, so a save overwritten in
    // place would be lost.
    const rlimit nothing{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &nothing);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

 private:
  rlimit before{};
};

constexpr double kLongestUnsaved = 6 * kMinute;

engine::Json PlayOnAFullDisk() {
  PlayedGame game({.player = TestPlayer::Late, .beforeStart = SkipPictures});
  game.AllowError("");
  const Tourist tourist(game);
  const auto saved = [&] { return engine::ReadFile(game.folder.Path("main.state")); };
  tourist.AwaitStart();
  const auto before = saved();
  {
    // Ends with this block, so that the save awaited below can be written.
    const FullDisk disk;
    tourist.PlayBattle();
    game.driver->Skip(kLongestUnsaved);
    game.driver->WaitForText("Cannot save");
    game.driver->TapText("Play on");
    tourist.PlayBattle();
    // Thrown, so that it comes back from the other process as the failure.
    if (saved() != before) throw std::runtime_error("The last good save is gone");
  }
  game.driver->Skip(kLongestUnsaved);
  game.driver->WaitUntil([&] { return saved() != before; }, "the next save");
  return {};
}

TEST(Spoilt, AFullDiskIsSaidAndThePlayerGoesOn) {
  std::string failure;
  std::deque<Work> waiting{{PlayOnAFullDisk, [&](const std::string& said, const auto&) { failure = said; }}};
  // The limit and the ignored signal hold for a whole process, so they are kept out of that of the
  // tests.
  RunApart(1, waiting);
  EXPECT_EQ(failure, "");
}

}  // namespace
}  // namespace app
