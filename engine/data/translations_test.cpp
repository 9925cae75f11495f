/*
 * Runs texts from files on disk through loading, lookup, plural choice, language choice and CSV
 * import. The fixture writes two sources into a temporary folder, and its start step builds a
 * fresh context over that same folder. Calling it again therefore acts as a restart of the game:
 * what a test still sees afterwards must have been kept on disk. The plural rules are checked
 * last, without a fixture.
 */
#include "engine/data/translations.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"

namespace engine {
namespace {

class TranslationsTest : public testing::Test {
 protected:
  TranslationsTest() {
    WriteFileSafely(folder.Path("content/texts/game.json"), R"({
      "languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"},
                    {"code": "de", "name": "German", "enabled": false}],
      "terms": {
        "BATTLE": {"en": "Battle", "ru": "В бой"},
        "ONLY_HERE": {"en": "Here"},
        "DAYS": {"en": "{0} days", "ru": "{0} дня"},
        "DAYS#one": {"en": "{0} day", "ru": "{0} день"},
        "DAYS#many": {"ru": "{0} дней"},
        "REST": {"ru": "{0}: {1} дня за {2}"},
        "REST#many": {"ru": "{0}: {1} дней за {2}"}
      }})");
    WriteFileSafely(folder.Path("content/texts/frame.json"), R"({
      "languages": [{"code": "ru", "name": "Russian"}], "terms": {"EXIT": {"ru": "Выход: {1}, {0}, {2}"}}})");
    Start();
  }
  // The data folder, content root and locale must be set before Load, which reads the sources and
  // settles the first language. The locale "ru_RU.UTF-8" finds "ru", so a test begins in Russian
  // unless an earlier choice was remembered.
  void Start() {
    context.reset();
    context.emplace();
    The<Content>().SetRoot(folder.Path("content"));
    The<DataFolder>().Set(folder.Path("data"));
    The<Translations>().SetDeviceLocale("ru_RU.UTF-8");
    The<Translations>().Load({"game", "frame"});
  }

  // Declared before the context, so it is destroyed after it and the files are there as long as
  // the services live.
  TemporaryFolder folder;
  std::optional<Context> context;
};

TEST_F(TranslationsTest, GivesTextsInTheRightLanguageAndForm) {
  EXPECT_EQ(Translate("BATTLE"), "В бой");
  EXPECT_EQ(Translate("ONLY_HERE"), "Here");
  EXPECT_EQ(Translate("UNKNOWN", 1), "UNKNOWN");
  // A placeholder without a value, here {2}, stays in the text as it stands.
  EXPECT_EQ(Translate("EXIT", 5, "-7"), "Выход: -7, 5, {2}");
  EXPECT_EQ(Translate("DAYS", 1), "1 день");
  // 22 takes the form few, which has no text of its own, so the plain "{0} дня" serves.
  EXPECT_EQ(Translate("DAYS", 22), "22 дня");
  // A number given as text counts too: "11" picks many.
  EXPECT_EQ(Translate("DAYS", std::string("11")), "11 дней");
  // The first value holds digits but is no number, so 5 decides and picks many.
  EXPECT_EQ(Translate("REST", "Локации 3–9", 5, 2), "Локации 3–9: 5 дней за 2");
  // "1.5К" settles on the plain form. Had the 5 after it decided, the text would read "дней".
  EXPECT_EQ(Translate("REST", "Ад", "1.5К", 5), "Ад: 1.5К дня за 5");
  const FormatValue one[] = {1}, five[] = {5};
  EXPECT_EQ(The<Translations>().Get("DAYS", one, "English"), "1 day");
  EXPECT_EQ(The<Translations>().Get("DAYS", five, "en"), "5 days");
  EXPECT_EQ(The<Translations>().Current().code, "ru");
  // Translate finds the English text for this key, but Has looks at the current language alone.
  EXPECT_FALSE(The<Translations>().Has("ONLY_HERE"));
}

TEST_F(TranslationsTest, RemembersWhatThePlayerChose) {
  int changes = 0;
  auto listening = The<Translations>().OnChanged().Subscribe([&] { ++changes; });
  // German is switched off, so it is refused and no change is announced; the count below stays at
  // 1.
  EXPECT_FALSE(The<Translations>().SetLanguage("de"));
  EXPECT_TRUE(The<Translations>().SetLanguage("en-GB"));
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Translate("BATTLE"), "Battle");
  Start();
  EXPECT_EQ(Translate("BATTLE"), "Battle");
  // With false the change lasts for this run only, so the next start returns to the remembered
  // English.
  The<Translations>().SetLanguage("ru", false);
  Start();
  EXPECT_EQ(Translate("BATTLE"), "Battle");
}

TEST_F(TranslationsTest, NewerTermsLastUntilTheGameBringsItsOwn) {
  int changes = 0;
  auto listening = The<Translations>().OnChanged().Subscribe([&] { ++changes; });
  // Columns are found by name or by code, and "Notes" matches no language. The quoted cells hold a
  // comma, doubled quotes and a line break, which must not split the row. NEW has no Russian text,
  // so its English one is shown later.
  const char* sheet =
      "Key,Notes,Russian,en\r\nBATTLE,\"a, b\",\"В \"\"бой\"\"\nсейчас\",\r\nNEW,,,Fresh\r\n\r\n";
  EXPECT_TRUE(The<Translations>().Import("game", sheet));
  // The same sheet again brings nothing new: false, and no second event.
  EXPECT_FALSE(The<Translations>().Import("game", sheet));
  EXPECT_EQ(changes, 1);
  EXPECT_THROW(The<Translations>().Import("game", "<html>Please log in</html>"), std::runtime_error);
  Start();
  EXPECT_EQ(Translate("BATTLE"), "В \"бой\"\nсейчас");
  EXPECT_EQ(Translate("NEW"), "Fresh");
  EXPECT_TRUE(The<Preferences>().Has(Translations::ImportTimeKey("game")));
  // Once the game's own file differs, the imported terms give way to it, although they were kept
  // through the restart before.
  WriteFileSafely(folder.Path("content/texts/game.json"), R"({
      "languages": [{"code": "ru", "name": "Russian"}], "terms": {"BATTLE": {"ru": "Битва"}}})");
  Start();
  EXPECT_EQ(Translate("BATTLE"), "Битва");
}

TEST_F(TranslationsTest, TopicsAreMergedAndATermThatStandsTwiceIsAFault) {
  // BATTLE already stands in game.json, so this copy is refused, while MINE from the same file is
  // taken.
  WriteFileSafely(folder.Path("content/texts/game/hub/mine.json"),
                  R"({"MINE": {"ru": "Шахта"}, "BATTLE": {"ru": "Нет"}})");
  WriteFileSafely(folder.Path("content/texts/game/hub/broken.json"), "{");
  WriteFileSafely(folder.Path("content/texts/frame/more.json"), R"({"MINE": {"ru": "Мой"}})");
  std::string errors;
  auto listening = The<Log>().OnLine().Subscribe([&](const LogLine& line) { errors += line.text; });
  // The files were written after the fixture had loaded, so they are read again, now with the log
  // listened to. MINE stands in both sources, and the one from "game", loaded first, wins.
  The<Translations>().Load({"game", "frame"});
  EXPECT_EQ(Translate("MINE"), "Шахта");
  EXPECT_EQ(Translate("BATTLE"), "В бой");
  for (const char* part :
       {"broken.json", "\"BATTLE\" stands in another file", "\"MINE\" stands in texts/game and"}) {
    EXPECT_NE(errors.find(part), std::string::npos) << part;
  }
}

// The numbers are picked where languages part: 0 is one in French but many in Russian, and 21 is
// one in Russian but many in Polish. In Arabic 102 is other, since its last two digits, 02, lie
// below the range of few, 3 to 10.
TEST(PluralForm, FollowsTheLanguage) {
  const struct {
    const char* language;
    std::vector<std::string> forms;  // of 0, 1, 2, 5, 11, 21, 102
  } cases[] = {
      {"en-US", {"other", "one", "other", "other", "other", "other", "other"}},
      {"fr", {"one", "one", "other", "other", "other", "other", "other"}},
      {"ru", {"many", "one", "few", "many", "many", "one", "few"}},
      {"pl", {"many", "one", "few", "many", "many", "many", "few"}},
      {"ar", {"zero", "one", "two", "few", "many", "many", "other"}},
      {"ja", {"other", "other", "other", "other", "other", "other", "other"}},
  };
  for (const auto& each : cases) {
    std::vector<std::string> forms;
    for (int64_t number : {0, 1, 2, 5, 11, 21, 102}) forms.emplace_back(PluralForm(each.language, number));
    EXPECT_EQ(forms, each.forms) << each.language;
  }
}

}  // namespace
}  // namespace engine
