#pragma once
#include "foundation/assets/addressable_sprite.h"

namespace Tovaru::GameCore {

// The countries that players and clans can be from: all that have a flag in content/art/flags. Names of
// countries are texts by the same codes.
//
//   const auto& countries = The<CountriesContainer>();
//   AddressableSprite flag = countries.Flag(player.country);
//
class CountriesContainer {
 public:
  static constexpr const char* kAnyCountry = "any";      // in searches
  static constexpr const char* kDefaultCountry = "unk";  // nobody knows

  CountriesContainer();
  explicit CountriesContainer(std::vector<std::string> codes);

  // Any and unknown, then the others by their codes.
  const std::vector<std::string>& Codes() const { return codes; }
  int32_t GetCountryIndex(std::string_view code) const { return GetCountryIndex(codes, code); }
  static int32_t GetCountryIndex(const std::vector<std::string>& codes, std::string_view code);  // or -1
  static bool IsAnyCountryFlag(std::string_view code) { return code == kAnyCountry; }
  static bool IsCountry(std::string_view code) {  // neither of those two, nor ""
    return !code.empty() && code != kAnyCountry && code != kDefaultCountry;
  }
  // Of the first one offered.
  static int32_t GetIndexOffset(bool needAnyCountry) { return needAnyCountry ? 0 : 1; }
  // The unknown flag for a country that has none.
  AddressableSprites::AddressableSprite Flag(std::string_view code) const;

  // The important ones, in their order, come before the others.
  std::vector<std::string> GetCountriesSorted(bool needAnyCountry,
                                              const std::vector<std::string>& important) const;
  // What servers call it.
  static std::string GetCountryCodeName(std::string_view code);

 private:
  std::vector<std::string> codes;
};

}  // namespace Tovaru::GameCore
