/*
 * Takes the country codes from the names of the flag files, keeps them sorted and looks them up.
 * An index is a position in one particular list: a list from GetCountriesSorted can have another
 * order, so its indices do not fit Codes.
 */
#include "framework/ui/widgets/countries.h"

#include "engine/core/text.h"
#include "engine/data/content.h"

namespace Tovaru::GameCore {

namespace {

const std::string kFlags = "flags/";

std::vector<std::string> CodesOfFlags() {
  std::vector<std::string> codes;
  for (const std::string& file : engine::The<engine::Content>().List("art/" + kFlags, ".svg")) {
    // "art/flags/de.svg" has its last slash at 9, so the code starts at 10 and is "de". Without a
    // slash, npos + 1 is 0 and the name is read from its beginning.
    const size_t start = file.rfind('/') + 1;
    codes.push_back(file.substr(start, file.rfind('.') - start));
  }
  return codes;
}

// The two that are no countries come first, then the important ones.
void Sort(std::vector<std::string>& codes, const std::vector<std::string>& important) {
  // With {"us", "gb"} as the important ones, "us" gets 0, "gb" gets 1 and each other country gets
  // 2, the size of the list. Equal places are then ordered by the code itself.
  auto place = [&](const std::string& code) {
    if (code == CountriesContainer::kAnyCountry) return ptrdiff_t(-2);
    if (code == CountriesContainer::kDefaultCountry) return ptrdiff_t(-1);
    return std::find(important.begin(), important.end(), code) - important.begin();
  };
  std::sort(codes.begin(), codes.end(),
            [&](auto& a, auto& b) { return std::pair(place(a), a) < std::pair(place(b), b); });
}

}  // namespace

CountriesContainer::CountriesContainer() : CountriesContainer(CodesOfFlags()) {}

CountriesContainer::CountriesContainer(std::vector<std::string> all) : codes(std::move(all)) {
  Sort(codes, {});
}

int32_t CountriesContainer::GetCountryIndex(const std::vector<std::string>& codes, std::string_view code) {
  // Only the code asked for is put in lower case, so the list has to hold lower case codes. "tw"
  // is looked up as "cn".
  auto at = std::find(codes.begin(), codes.end(), code == "tw" ? "cn" : engine::ToLower(code));
  return at == codes.end() ? -1 : int32_t(at - codes.begin());
}

AddressableSprites::AddressableSprite CountriesContainer::Flag(std::string_view code) const {
  const int32_t index = GetCountryIndex(code);
  return kFlags + (index < 0 ? kDefaultCountry : codes[size_t(index)]);
}

std::vector<std::string> CountriesContainer::GetCountriesSorted(
    bool needAnyCountry, const std::vector<std::string>& important) const {
  std::vector<std::string> sorted = codes;
  if (!needAnyCountry) std::erase(sorted, kAnyCountry);
  // Sorting adds nothing: an important code that is not in the list does not appear in the result.
  Sort(sorted, important);
  return sorted;
}

std::string CountriesContainer::GetCountryCodeName(std::string_view code) {
  return std::string(code == kDefaultCountry ? "tq" : code);
}

}  // namespace Tovaru::GameCore
