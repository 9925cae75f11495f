/*
 * Tests the country list twice: with seven codes given out of order, to check sorting and lookup,
 * and with the codes of the real flag files, to check that each has a name in both languages.
 */
#include "framework/ui/widgets/countries.h"

#include <gmock/gmock.h>

#include "engine/data/translations.h"

using testing::ElementsAre;

namespace Tovaru::GameCore {
namespace {

TEST(CountriesTest, AreFoundAndSorted) {
  engine::Context context;
  const CountriesContainer countries({"ru", "any", "us", "de", "gb", "cn", "unk"});
  EXPECT_THAT(countries.Codes(), ElementsAre("any", "unk", "cn", "de", "gb", "ru", "us"));
  // The sorted list counts from "any" at 0, which puts "cn" at 2 and "ru" at 5.
  EXPECT_EQ(countries.GetCountryIndex("RU"), 5);
  EXPECT_EQ(countries.GetCountryIndex("tw"), 2);
  EXPECT_EQ(countries.GetCountryIndex("zz"), -1);
  EXPECT_EQ(countries.Flag("zz").Address(), "flags/unk");
  EXPECT_EQ(countries.Flag("DE").Address(), "flags/de");
  // Leaving out "any" does not leave out "unk", which still comes before the important ones.
  EXPECT_THAT(countries.GetCountriesSorted(false, {"us", "gb"}),
              ElementsAre("unk", "us", "gb", "cn", "de", "ru"));
  EXPECT_THAT(countries.GetCountriesSorted(true, {}),
              ElementsAre("any", "unk", "cn", "de", "gb", "ru", "us"));
}

TEST(CountriesTest, EachFlagHasAName) {
  engine::Context context;
  engine::The<engine::Translations>().Load({"countries"});
  const CountriesContainer countries;
  // If no flags were found, the loop below would pass without checking anything.
  EXPECT_GT(countries.Codes().size(), 50u);
  for (const char* language : {"en", "ru"}) {
    engine::The<engine::Translations>().SetLanguage(language);
    for (const std::string& code : countries.Codes())
      EXPECT_TRUE(engine::The<engine::Translations>().Has(code)) << code;
  }
}

}  // namespace
}  // namespace Tovaru::GameCore
