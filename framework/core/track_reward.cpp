/*
 * Hands each reward in the framework's files to the reader that the game has put into the context,
 * and keeps the JSON itself unchanged.
 */
#include "framework/core/track_reward.h"

#include "engine/core/context.h"

using Tovaru::GameCore::GameRewards, Tovaru::GameCore::RewardData, Tovaru::GameCore::TrackReward;

namespace engine {

void Codec<RewardData>::Read(const Json& json, RewardData& value, Reading& reading) {
  value.json = json;
  const auto* game = FindThe<GameRewards>();
  if (!game || json.IsNothing()) return;
  // Rewards may also come as JSON within a text. One that cannot be parsed goes to the game as the
  // text it is.
  const Json rewards = json.IsText() ? Json::TryParse(json.Text()).value_or(json) : json;
  if (!rewards.IsList()) return game->read(rewards, reading);
  for (const Json& reward : rewards.AsList()) game->read(reward, reading);
}

void Codec<TrackReward>::Read(const Json& json, TrackReward& value, Reading& reading) {
  if (!json.IsObject()) return reading.Fail(json, "expected an object");
  RewardData info;
  FieldReader field(json, reading);
  field("type", value.type);
  field("additional_info", info);
  field.Finish();
  value.additionalInfo = info.json.Write();
}

}  // namespace engine
