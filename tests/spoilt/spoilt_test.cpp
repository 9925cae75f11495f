// A cheap cut of what `./check spoilt` tries.
#include <gtest/gtest.h>

#include "tests/spoilt/trial.h"

namespace app {
namespace {

void ExpectPlayable(std::deque<Trial> trials) {
  Trials().Run(trials, [](const Trial& trial, const std::string& failure) {
    EXPECT_EQ(failure, "") << trial.front().Name();
  });
}

TEST(Spoilt, AFieldIsSpoiltInEveryItemAndNothingElseIs) {
  const std::string text = R"({"a":[{"n":1,"m":2},{"n":"3"}],"b":{"5":{"n":4}}})";
  EXPECT_EQ((Spoiling{"/a/#/n", Harm::Zero}.Of(text)),
            R"({"a":[{"n":0,"m":2},{"n":"0"}],"b":{"5":{"n":4}}})");
  EXPECT_EQ((Spoiling{"/b/#", Harm::Null}.Of(text)), R"({"a":[{"n":1,"m":2},{"n":"3"}],"b":{"5":null}})");
}

TEST(Spoilt, AllFilesAtOnce) {
  std::deque<Trial> trials{{{Damage::kFiles, {Spoiling::kWhole, Harm::Cut}, &ErrandNamed("start")}}};
  for (const Harm harm : {Harm::WrongKind, Harm::Zero, Harm::Negative, Harm::Huge})
    trials.push_back({{Damage::kFiles, {Spoiling::kEverywhere, harm}, &ErrandNamed("start")}});
  ExpectPlayable(trials);
}

TEST(Spoilt, NumbersThatNoGameCanBePlayedWith) {
  const Errand* start = &ErrandNamed("start");
  ExpectPlayable(
      {{{"hub_config.json", {"/keys_box/max_keys", Harm::Zero}, start},
        {"upgrade_properties_config.json", {"/properties/#/levels/#/formatType", Harm::Huge}, start},
        {"slots_config.json", {"/count_slots", Harm::Huge}, start},
        {"wave_config.json", {"/locations/#/waves/#/steps/#/units/#/count", Harm::Huge}, start}}});
}

TEST(Spoilt, AllAnswersAtOnce) {
  std::deque<Trial> trials{{{Damage::kAnswers, {Spoiling::kWhole, Harm::Cut}, &ErrandNamed("start")}}};
  for (const Harm harm : {Harm::WrongKind, Harm::Negative, Harm::Huge})
    trials.push_back({{Damage::kAnswers, {Spoiling::kEverywhere, harm}, &ErrandNamed("chat")}});
  ExpectPlayable(trials);
}

}  // namespace
}  // namespace app
