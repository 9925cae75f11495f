#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Chronometer {

// Seconds of the game's total time, as a field of a save: for the end of a wait, or for what is forgotten
// after a while. A plain number there comes from an older save.
struct Moment {
  Moment(int64_t totalTime = 0) : totalTime(totalTime) {}
  operator int64_t() const { return totalTime; }

  int64_t totalTime;
};

}  // namespace Tovaru::Chronometer

template <>
struct engine::Codec<Tovaru::Chronometer::Moment> {
  static void Read(const Json& json, Tovaru::Chronometer::Moment& moment, Reading& reading);
  static Json Write(const Tovaru::Chronometer::Moment& moment);
};
