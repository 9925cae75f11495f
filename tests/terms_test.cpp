/*
 * Checks the loaded texts of a started game: terms need a text in each language with matching
 * placeholders and complete plural forms, and templates may name just the terms that exist.
 */
#include <gmock/gmock.h>

#include <set>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/data/translations.h"
#include "engine/testing/screen_faults.h"

namespace app {
namespace {

using namespace engine;

// Collects the forms by trying the numbers 0 to 199, which is enough for plural rules that look at
// the last two digits, as where 11 differs from 21.
std::set<std::string> PluralFormsOf(const Language& language) {
  std::set<std::string> forms;
  for (int64_t number = 0; number < 200; ++number) forms.emplace(PluralForm(language.code, number));
  return forms;
}

// A language words a term so that one text does for every number, or else has all its forms; the plain text
// stands for one of them. A form may leave out the number itself: "a day".
void CheckPlurals(const TextSource& source, const std::string& key, size_t column) {
  const Language& language = source.languages[column];
  const std::set<std::string> forms = PluralFormsOf(language);
  // Placeholder 0 is the number itself and is dropped, since a form may leave it out; the others
  // must agree with the plain text.
  auto otherValues = [](const std::string& text) {
    std::vector<int32_t> numbers = PlaceholdersOf(text);
    std::erase(numbers, 0);
    return numbers;
  };
  size_t written = 0;
  for (const std::string& form : forms) {
    const auto term = source.Terms().find(key + "#" + form);
    if (term == source.Terms().end() || term->second[column].empty()) continue;
    ++written;
    EXPECT_EQ(otherValues(term->second[column]), otherValues(source.Terms().at(key)[column]))
        << term->first << " has other placeholders than " << key << " in " << language.name;
  }
  // One form may be missing because the plain text stands for it: of three forms either none or at
  // least two have to be written.
  EXPECT_TRUE(written == 0 || written + 1 >= forms.size())
      << key << " lacks a plural form in " << language.name;
}

TEST(TermsContent, EachHasEveryLanguageAndTheSamePlaceholders) {
  PlayedGame game;  // it logs a term that stands in two files
  const std::set<std::string> forms{"zero", "one", "two", "few", "many"};
  for (const TextSource& source : The<Translations>().Sources()) {
    for (const auto& [key, texts] : source.Terms()) {
      if (const size_t mark = key.find('#'); mark != key.npos) {
        EXPECT_TRUE(source.Terms().contains(key.substr(0, mark))) << key << " has no plain form";
        EXPECT_TRUE(forms.contains(key.substr(mark + 1))) << key << " is no plural form";
        // The texts of a form are compared from its plain term, in CheckPlurals.
        continue;
      }
      for (size_t i = 0; i < texts.size(); ++i) {
        const std::string& language = source.languages[i].name;
        EXPECT_NE(texts[i], "") << key << " has no text in " << language;
        // The first language is the measure for the others.
        EXPECT_EQ(PlaceholdersOf(texts[i]), PlaceholdersOf(texts[0]))
            << key << " has other placeholders in " << language;
        CheckPlurals(source, key, i);
      }
    }
  }
}

void CheckKeys(const Json& object, const std::string& path) {
  const Json& key = object["text"]["key"];
  // An empty key passes, as such an object names no term.
  if (!key.Text().empty() && !The<Translations>().Has(key.Text()))
    ADD_FAILURE() << path << ":" << key.Line() << ": there is no term " << key.Text();
  for (const Json& child : object["children"].AsList()) CheckKeys(child, path);
}

// Also on what no sample shows.
TEST(TermsContent, TemplatesNameOnlyThoseThatExist) {
  PlayedGame game;
  for (const std::string& path : The<Content>().List("templates", ".json"))
    CheckKeys(The<Content>().ReadJson(path), path);
}

}  // namespace
}  // namespace app
