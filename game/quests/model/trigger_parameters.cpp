/*
 * Picks the values of a trigger's level and converts single JSON items to numbers or text. The
 * conversions build on each other: int32_t narrows the int64_t result, which goes through double
 * for what is neither text nor an integer. What cannot be converted comes back as nullopt.
 */
#include "game/quests/model/trigger_parameters.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game::Quests {

using engine::Json;

std::span<const Json> LevelValues(const TriggerData& data, int32_t level, size_t count) {
  if (!data.values || level < 0 || size_t(level) >= data.values->size()) return {};
  const Json& entry = (*data.values)[size_t(level)];
  const auto values = entry.IsList() ? std::span(entry.AsList()) : std::span(&entry, 1);
  // Of [5, 7, 9], a count of 2 gives 5 and 7, but a count of 1 gives nothing.
  const bool fits = count == 1 ? values.size() == 1 : values.size() >= count;
  return fits ? values.first(count) : std::span<const Json>();
}

template <>
std::optional<double> TryConvertItem(const Json& value) {
  std::optional<double> number;
  if (value.IsBool()) number = value.AsBool() ? 1 : 0;
  if (value.IsNumber()) number = value.AsDouble();
  if (value.IsText()) number = engine::ParseNumber<double>(value.Text());
  // NaN must stop here, since it would slip past the range check of the int64_t conversion, where
  // comparing it gives false.
  return number && std::isfinite(*number) ? number : std::nullopt;
}

template <>
std::optional<int64_t> TryConvertItem(const Json& value) {
  if (value.IsText()) return engine::ParseNumber<int64_t>(value.Text());
  // Taken directly, because a double cannot hold every integer above 2^53 exactly.
  if (value.GetKind() == Json::Kind::Integer) return value.AsLong();
  const auto number = TryConvertItem<double>(value);
  // 2^63 itself does not fit into int64_t, and casting it would be undefined.
  if (!number || std::abs(*number) >= 0x1p63) return std::nullopt;
  return int64_t(engine::RoundHalfEven(*number));
}

template <>
std::optional<int32_t> TryConvertItem(const Json& value) {
  const auto number = TryConvertItem<int64_t>(value);
  if (!number || !std::in_range<int32_t>(*number)) return std::nullopt;
  return int32_t(*number);
}

template <>
std::optional<std::string> TryConvertItem(const Json& value) {
  if (value.IsBool()) return engine::ToText(value.AsBool());
  if (value.IsText() || value.IsNumber()) return value.AsText();
  return std::nullopt;
}

void LogUnreadableParameters(const TriggerData& data) {
  const bool namesItself = data.triggerType == QuestTriggerType::KillBossEnemyBattleLimit;
  DebugUtils::Error(data.id, "Слишком большое число" + (namesItself ? " triggerId = " + data.id : ""));
}

}  // namespace Tovaru::Game::Quests
