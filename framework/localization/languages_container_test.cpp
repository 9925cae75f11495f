/*
 * Checks that a code in capitals or mixed case is mapped to the main code of the group that lists
 * it, and that an unlisted one merely becomes lower case.
 */
#include "framework/localization/languages_container.h"

#include <gtest/gtest.h>

namespace Tovaru::GameCore {
namespace {

TEST(LanguagesContainerTest, ALanguageStandsForItsRelatives) {
  const LanguagesContainer languages{{{"en", {"en-gb"}}, {"pt-br", {"pt", "pt-pt"}}}};
  for (auto& [code, shown] : std::vector<std::pair<std::string, std::string>>{
           {"PT", "pt-br"}, {"en-GB", "en"}, {"EN", "en"}, {"XX", "xx"}, {"", ""}}) {
    EXPECT_EQ(languages.GetLanguageCode(code), shown);
  }
  // With no groups at all the code comes back untouched, capitals included.
  EXPECT_EQ(LanguagesContainer().GetLanguageCode("PT"), "PT");
}

}  // namespace
}  // namespace Tovaru::GameCore
