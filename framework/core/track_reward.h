#pragma once
#include "engine/data/fields.h"

namespace Tovaru::GameCore {

// A reward on the track of a battle pass or of the daily login. Only the game knows what it is.
struct TrackReward {
  int32_t type = 0;            // chooses its look
  std::string additionalInfo;  // JSON, handed to the game as it came
};

// Rewards of the game within a file of the framework: one, or a list of them. The game says here how they are
// read, so that what is wrong with one is found together with all else in that file.
struct GameRewards {
  std::function<void(const engine::Json& reward, engine::Reading& reading)> read;
};

struct RewardData {
  engine::Json json;
};

}  // namespace Tovaru::GameCore

namespace engine {

template <>
struct Codec<Tovaru::GameCore::RewardData> {
  static std::string Expected() { return "reward"; }
  static void Read(const Json& json, Tovaru::GameCore::RewardData& value, Reading& reading);
  static Json Write(const Tovaru::GameCore::RewardData& value) { return value.json; }
};

template <>
struct Codec<Tovaru::GameCore::TrackReward> {
  static void Read(const Json& json, Tovaru::GameCore::TrackReward& value, Reading& reading);
};

}  // namespace engine
