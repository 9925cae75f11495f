#pragma once
#include "game/core/configs/quests_config.h"

// Reading the "count" of a trigger, which has one entry for each level.
namespace Tovaru::Game::Quests {

// The values of one level, if it has as many: just one, or at least two or three. Empty if not.
std::span<const engine::Json> LevelValues(const TriggerData& data, int32_t level, size_t count);

// As int32_t, int64_t, double or std::string. Whole numbers round halves to even. None for what is no such
// value, or out of range.
template <class T>
std::optional<T> TryConvertItem(const engine::Json& value);
template <>
std::optional<int32_t> TryConvertItem(const engine::Json& value);
template <>
std::optional<int64_t> TryConvertItem(const engine::Json& value);
template <>
std::optional<double> TryConvertItem(const engine::Json& value);
template <>
std::optional<std::string> TryConvertItem(const engine::Json& value);

template <class T>
T ConvertItem(const engine::Json& value) {
  return TryConvertItem<T>(value).value_or(T{});
}

void LogUnreadableParameters(const TriggerData& data);

}  // namespace Tovaru::Game::Quests
