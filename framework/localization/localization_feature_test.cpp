/*
 * Runs the feature and its package localizator over texts written to a test folder, with prepared
 * answers in place of a server. The fixture loads two sources, game and framework, that share
 * English and French, while German is in the game's alone; the tests of language choice rest on
 * that gap. The later tests call PackageLocalizator directly to see when a sheet is fetched, what
 * the request names and how long it can take.
 */
#include "framework/localization/localization_feature.h"

#include "engine/core/date.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/preferences.h"
#include "engine/data/translations.h"
#include "engine/net/answers.h"
#include "framework/localization/package_localizator.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Localization {
namespace {

using Tovaru::Localization::PackageLocalizator;
using Tovaru::Localization::UpdateFrequency;

class LocalizationTest : public FeatureTest {
 protected:
  LocalizationTest() {
    WriteFileSafely(folder.Path("content/texts/game.json"), R"({"sheet": "http://texts.example/game.csv",
      "languages": [{"code": "en", "name": "English"}, {"code": "de", "name": "German"}, {"code": "fr", "name": "French"}],
      "terms": {"DAYS": {"en": "{0} of {1} days", "de": "{0} von {1} Tagen"}}})");
    // No sheet is named here, so updates concern the game's texts alone.
    WriteFileSafely(folder.Path("content/texts/framework.json"), R"({
      "languages": [{"code": "fr", "name": "French"}, {"code": "en", "name": "English"}], "terms": {}})");
    // Copied while the old root is still in use, because after SetRoot content is read from the
    // folder, which holds only what is written here.
    WriteFileSafely(folder.Path("content/config/application.json"),
                    The<Content>().Read("config/application.json"));
    The<Content>().SetRoot(folder.Path("content"));
    // The order counts: mending the language and listing the active ones start from the first
    // source.
    The<Translations>().Load({"game", "framework"});
  }
  // Has to come before Start, which reads this file.
  void SetDefaults(std::string text) {
    WriteFileSafely(folder.Path("content/config/remote/localization_defaults.json"), text);
  }
  LocalizationFeature& AddTexts() {
    return Add<LocalizationFeature>(
        LocalizationFeatureConfig{.localizator = std::make_shared<PackageLocalizator>()});
  }
};

TEST_F(LocalizationTest, FillsTextsAndChangesTheirLetters) {
  auto& texts = AddTexts();
  Start();
  EXPECT_EQ(Localize("DAYS", {5, "-7"}), "5 of -7 days");
  // The language given holds for this call only; the current one is still "en" below.
  EXPECT_EQ(texts.Get("DAYS", {5, 7}, Modificator::ToUpper, "de"), "5 VON 7 TAGEN");
  EXPECT_EQ(texts.Get("DAYS", {1, 2}, Modificator(9)), "1 of 2 days");
  EXPECT_EQ(texts.CurrentLanguageCode(), "en");
  // The order is that of the game's list, not of the framework's, and "de" is left out because
  // only one source has it.
  EXPECT_EQ(texts.GetActiveLanguageCodeList(), (std::vector<std::string>{"en", "fr"}));

  // Without a localizator the values are not filled in either.
  LocalizationFeature without({});
  EXPECT_EQ(without.Get("DAYS", {5}), "DAYS");
}

TEST_F(LocalizationTest, ALanguageThatOnlyTheGameHasIsMended) {
  // One source of two knows "de", so the start moves on to the game's first enabled language.
  The<Translations>().SetLanguage("de");
  AddTexts();
  Start();
  EXPECT_EQ(The<Translations>().Current().code, "en");
}

TEST_F(LocalizationTest, AsksForALanguageOnceWhereTheMakersWantIt) {
  SetDefaults(
      R"({"enable_language_button_in_settings": true, "regions_where_show_change_localization_on_start": ["ua"]})");
  auto& texts = AddTexts();
  Start();
  EXPECT_TRUE(texts.EnableLanguageSelection);
  EXPECT_FALSE(texts.IsChangeLanguageRequiredOnStartup("UA"));
  EXPECT_TRUE(texts.IsChangeLanguageRequiredOnStartup("ua"));
  texts.SetChangeLanguageWasShowed(true);
  EXPECT_FALSE(texts.IsChangeLanguageRequiredOnStartup("ua"));
  EXPECT_EQ(texts.GenerateSaveData().Write(), R"({"change_language_was_showed":true})");
  // The two calls differ: this one leaves the flag as it is, while SaveNotFound resets it.
  texts.SaveableSaveNotFound();
  EXPECT_TRUE(texts.ChangeLanguageWasShowed());
  texts.SaveNotFound();
  EXPECT_FALSE(texts.ChangeLanguageWasShowed());
}

TEST_F(LocalizationTest, BrokenDefaultsStopTheStartAndAreNamed) {
  SetDefaults("{ oops");
  AddTexts();
  EXPECT_FALSE(Start());
  EXPECT_TRUE(HasLogged("localization_defaults.json"));
}

TEST_F(LocalizationTest, NewerTextsAreThereBeforeTheGameIs) {
  SetDefaults(R"({"update_on_startup": true})");
  The<Answers>().Replace("game.csv", Answers::Text("key,English,German\nDAYS,{0}/{1},\n"));
  AddTexts();
  EXPECT_TRUE(Start());
  // The imported row has replaced "{0} of {1} days" by the time Start returns, because InitProcess
  // waits for the update.
  EXPECT_EQ(Localize("DAYS", {1, 2}), "1/2");
}

TEST_F(LocalizationTest, OnlyAForcedUpdateFetchesASheetThatItHasAlready) {
  auto update = [this](bool isForced) {
    log.clear();
    // Frequency 0 is Always, so the date of the last import holds nothing back and the version
    // alone decides what is sent.
    PackageLocalizator()
        .UpdateLanguages({.ForceUpdateLocalization = isForced, .LocalizationUpdateFrequency = 0})
        .Forget();
    Step(3);
  };
  const std::string sheet = "key,English\nDAYS,first";
  The<Answers>().Replace("game.csv", Answers::Text(sheet), 1);
  update(false);
  // The first update stored the digest of its sheet, so the second names it as its version. The
  // empty answer then means that nothing is newer, and nothing is logged.
  The<Answers>().Replace("version=" + Md5Hex(sheet), Answers::Text(""), 1);
  update(false);
  EXPECT_EQ(log, std::vector<std::string>());
  EXPECT_EQ(Translate("DAYS"), "first");
  The<Answers>().Replace("game.csv", Answers::Text(""), 1);  // no answer to one who names no version
  // A forced update names no version, so the empty answer is taken for a sheet and refused.
  update(true);
  EXPECT_TRUE(HasLogged("cannot be used"));
}

TEST_F(LocalizationTest, ASilentServerHoldsTheStartUpForTenSecondsAtMost) {
  The<Answers>().Replace("game.csv", Answers::Text(""));
  The<Answers>().Hold("game.csv");
  // The localizator is a temporary and gone before the task is done, which works because the
  // updates hold copies of what they need and no pointer to it.
  Task<> updating = PackageLocalizator().UpdateLanguages({});
  Wait(9);
  EXPECT_FALSE(updating.IsDone());
  Wait(2);
  EXPECT_TRUE(updating.IsDone());
}

TEST_F(LocalizationTest, LooksForNewerTextsNoMoreOftenThanItShould) {
  const TextSource& source = The<Translations>().Sources().front();
  auto isDue = [&](UpdateFrequency frequency, double daysAgo) {
    const int64_t then = The<WallClock>().UnixSeconds() - int64_t(daysAgo * 86400);
    The<Preferences>().SetText(Translations::ImportTimeKey("game"), ToText(LocalDate(then), kSortableDate));
    return PackageLocalizator::CheckCanUpdateSource(source, frequency);
  };
  EXPECT_TRUE(PackageLocalizator::CheckCanUpdateSource(source, UpdateFrequency::OnlyOnce));  // never yet
  EXPECT_FALSE(isDue(UpdateFrequency::OnlyOnce, 1000));
  // Weekly waits for eight days, 691,200 seconds; 7.96 days are about 687,744 and fall short.
  EXPECT_FALSE(isDue(UpdateFrequency::Weekly, 7.96));
  EXPECT_TRUE(isDue(UpdateFrequency::Weekly, 8));
  EXPECT_TRUE(isDue(UpdateFrequency::Never, 0));
  // A date in the future counts as due, or else a clock once set wrong would hold updates back for
  // 300 days.
  EXPECT_TRUE(isDue(UpdateFrequency::Daily, -300));  // the clock ran ahead then
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Localization
