/*
 * Checks clan names and writes places, tags, countries and dates for display. The functions keep
 * no state; only the date depends on the clock, the time zone and the language.
 */
#include "clans/core/model/validate_helper.h"

#include "clans/core/localization_keys.h"
#include "clans/core/services.h"
#include "engine/core/date.h"
#include "engine/core/names.h"
#include "engine/core/text.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans::ValidateHelper {

std::string GetClanNameValidationError(std::string_view name) {
  const size_t length = engine::Utf16Length(name);
  // This comes before the upper limit, so a text that is no name gets the "short" error even when
  // it is too long.
  if (length < ClanNameMinLength || !engine::IsName(name)) return LocalizationKeys::ErrorShortClanName;
  return length > ClanNameMaxLength ? LocalizationKeys::ErrorLongClanName : "";
}

std::string ToMessageDate(int64_t moment) {
  const engine::Date time = engine::LocalDate(moment), today = engine::LocalDate(ActualTime());
  // Calendar days are compared, not a span of 24 hours: at 00:05 a message from 23:55 already gets
  // its date.
  const bool isToday = time.year == today.year && time.month == today.month && time.day == today.day;
  return engine::ToText(time, isToday ? "HH:mm" : GameCore::Localize("CLANS_MESSAGE_DATE"));
}

std::string PlaceToString(int64_t place) { return "#" + PlaceToSlimString(place); }

std::string PlaceToSlimString(int64_t place) { return place < 1 ? "?" : std::to_string(place); }

std::string ValidateCountry(std::string_view country) {
  return std::string(country.empty() ? "unk" : country);
}

std::string FormatClanTag(std::string_view tag) {
  // A tag that has its "#" is left alone, so formatting twice does no harm.
  return (tag.empty() || tag.starts_with('#') ? "" : "#") + std::string(tag);
}

}  // namespace Tovaru::Clans::ValidateHelper
