#pragma once
#include "engine/data/fields.h"

namespace Tovaru::GameCore {

// A reward on the track of a battle pass or of the daily login. Only the game knows what it is.
struct TrackReward {
  int32_t type = 0;            // chooses its look
  std::string additionalInfo;  // JSON, handed to the game as it came
};

}  // namespace Tovaru::GameCore

namespace engine {

template <>
struct Codec<Tovaru::GameCore::TrackReward> {
  static void Read(const Json& json, Tovaru::GameCore::TrackReward& value, Reading&) {
    value = {json["type"].AsInt(), json["additional_info"].Write()};
  }
};

}  // namespace engine
