#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "foundation/base/entity.h"
#include "foundation/base/json_values.h"
#include "foundation/base/lists.h"
#include "foundation/base/random_items.h"
#include "foundation/base/security.h"
#include "foundation/base/simple_timer.h"
#include "foundation/base/text_utils.h"

namespace Tovaru::Utils {
namespace {

TEST(RandomItem, FollowsTheWeights) {
  engine::Context context;
  engine::The<engine::Random>().Seed(1);
  const std::map<std::string, float> chests{{"gold", 3}, {"iron", 0}, {"wood", 1}};
  std::map<std::string, int> drawn;
  for (int i = 0; i < 4000; ++i) ++drawn[RandomItem(chests, [](auto& chest) { return chest.second; })->first];
  EXPECT_EQ(drawn.size(), 2u);
  EXPECT_NEAR(drawn["gold"], 3000, 150);

  drawn.clear();
  for (int i = 0; i < 3000; ++i) ++drawn[RandomItem(chests)->first];
  for (auto& [name, count] : drawn) EXPECT_NEAR(count, 1000, 120) << name;

  std::vector<int> none, two{7, 8};
  EXPECT_EQ(RandomItem(none), nullptr);
  EXPECT_EQ(RandomItem(none, [](int) { return 1; }), nullptr);
  EXPECT_EQ(RandomItem(two, [](int) { return 0; }), &two[0]);
}

TEST(Security, MakesTheDigestsThatServersKnow) {
  EXPECT_EQ(Security::GetMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
  EXPECT_EQ(Security::GetMD5Hash("abc", Security::MD5Format::Lower), "900150983cd24fb0d6963f7d28e17f72");

  engine::TemporaryFolder folder;
  engine::WriteFileSafely(folder.Path("a.zip"), "abc");
  EXPECT_EQ(Security::GetFileTag("12ab", "secret", folder.Path("a.zip")),
            "12ab-" + Security::GetMD5Hash("12absecret900150983cd24fb0d6963f7d28e17f72",
                                           Security::MD5Format::Lower));
  EXPECT_THROW(Security::GetFileTag("12ab", "secret", folder.Path("b.zip")), std::runtime_error);

  const std::string key = Security::GetRandKey();
  EXPECT_EQ(key.size(), 6u);
  EXPECT_EQ(key.find_first_not_of("0123456789abcdef"), std::string::npos);
}

TEST(TextUtils, WrapsAndParses) {
  EXPECT_EQ(ToUpperFirst("hELLO wORLD"), "Hello world");
  EXPECT_EQ(ToUpperFirst("жУК"), "Жук");
  EXPECT_EQ(ToUpperFirst(""), "");
  EXPECT_EQ(Wrap("one  two three four", 10), "one two\nthree\nfour");
  EXPECT_EQ(Wrap("a verylongword b", 5), "a\nverylongword\nb");
  EXPECT_EQ(IntParse("12x"), 0);
  EXPECT_EQ(IntParse(" -12 "), -12);
  EXPECT_EQ(FloatParse("1,5"), 1.5f);
  EXPECT_EQ(FloatParse("-2.5e1"), -25);
  EXPECT_EQ(FloatParse("1,000.5"), 0);
}

TEST(SimpleTimer, CompletesOnceForEachRun) {
  SimpleTimer timer(1);
  int completed = 0;
  auto listening = timer.OnComplete().Subscribe([&] { ++completed; });
  for (int i = 0; i < 4; ++i) timer.Tick(0.4f);
  EXPECT_EQ(completed, 1);
  EXPECT_TRUE(timer.IsCompleted());

  timer.SetTimeLeft(10);
  EXPECT_EQ(timer.TimeLeft(), 1);
  timer.Timescale = 2;
  timer.Tick(0.25f);
  EXPECT_EQ(timer.Percent(), 0.5f);
  timer.SetPauseState(true);
  timer.Tick(9);
  EXPECT_EQ(timer.TimeLeft(), 0.5f);
  timer.SetTotalTime(8);  // goes on with what is left
  EXPECT_EQ(timer.TimeLeft(), 0.5f);
  timer.Tick(9);
  EXPECT_EQ(completed, 2);
}

enum class Place : int32_t { Hub, Battle, Tower = 7 };
engine::NameTable<Place> EnumNames(Place) { return {{"hub", Place::Hub}, {"battle", Place::Battle}}; }

TEST(JsonValues, ReadsNamesWhateverTheirCase) {
  const std::pair<engine::Json, Place> cases[] = {{"Battle", Place::Battle},
                                                  {"7", Place::Tower},
                                                  {1, Place::Battle},
                                                  {"shop", Place::Hub},
                                                  {engine::Json(), Place::Hub}};
  for (auto& [json, place] : cases) EXPECT_EQ(EnumValueOrDefault(json, Place::Hub), place) << json.Write();
}

TEST(Entity, ClonesHaveAnIdOfTheirOwn) {
  engine::Context context;
  engine::The<engine::Log>().SilenceConsole();
  Entity archer;
  archer.title = "Archer";
  archer.GenerateId();
  const std::string id = archer.id;
  archer.GenerateId();
  EXPECT_EQ(archer.id, id);
  Entity clone = Clone(Clone(archer));
  EXPECT_FALSE(clone == archer);
  EXPECT_EQ(clone.title, "Archer (Clone) (Clone)");
  clone.RemoveCloneSuffix();
  EXPECT_EQ(clone.title, "Archer");
}

TEST(Lists, StepsThroughAListAndRound) {
  int32_t index = 1;
  EXPECT_TRUE(Next(3, index));
  EXPECT_FALSE(Next(3, index));
  EXPECT_EQ(index, 2);
  EXPECT_TRUE(Next(3, index, true));
  EXPECT_EQ(index, 0);
  EXPECT_FALSE(Prev(3, index));
  EXPECT_EQ(index, 0);
  EXPECT_TRUE(Prev(3, index, true));
  EXPECT_EQ(index, 2);
  EXPECT_FALSE(Next(0, index, true));
  EXPECT_EQ(index, 2);
}

}  // namespace
}  // namespace Tovaru::Utils
