#pragma once
// How every screen checks and writes what belongs to a clan.
namespace Tovaru::Clans::ValidateHelper {

// In units of UTF-16, as the server counts.
constexpr size_t ClanNameMinLength = 3, ClanNameMaxLength = 25, ClanDescMaxLength = 255;

std::string GetClanNameValidationError(std::string_view name);  // the key of a text; "" for a good name
// A moment in Unix seconds by the player's own clock: "22:13" of today, before that "14.11, 22:13", as his
// language writes it.
std::string ToMessageDate(int64_t moment);
std::string PlaceToString(int64_t place);               // "#3"; "#?" below 1
std::string PlaceToSlimString(int64_t place);           // "3"; "?" below 1
std::string ValidateCountry(std::string_view country);  // "unk" for none
std::string FormatClanTag(std::string_view tag);        // with its "#"

}  // namespace Tovaru::Clans::ValidateHelper
