#pragma once

namespace Tovaru::Utils {

// Steps an index through a list of so many items, on from its end to the other one when it wraps. False:
// there was nowhere to go, and the index stays at the end.
inline bool Next(size_t count, int32_t& index, bool wrap = false) {
  if (count == 0) return false;
  if (++index < int32_t(count)) return true;
  index = wrap ? 0 : int32_t(count) - 1;
  return wrap;
}

inline bool Prev(size_t count, int32_t& index, bool wrap = false) {
  if (count == 0) return false;
  if (--index >= 0) return true;
  index = wrap ? int32_t(count) - 1 : 0;
  return wrap;
}

}  // namespace Tovaru::Utils
