/*
 * Reads and writes the reward of a roulette slot as JSON, and looks up seasons by id and weights
 * by rarity in the roulette's config. A missing season gives null, which callers have to check,
 * while a missing rarity simply weighs 0.
 */
#include "framework/meta/roulette/roulette_config.h"

#include "framework/core/track_reward.h"

using Tovaru::GameCore::Features::Roulette::RouletteReward;

void engine::Codec<RouletteReward>::Read(const Json& json, RouletteReward& value, Reading& reading) {
  Tovaru::GameCore::RewardData reward;
  FieldReader field(json, reading);
  field("base_type", value.BaseRewardType);
  field("concret_type", value.ConcretType);
  field("rarity", value.Rarity);
  field("additional_info", reward);
  field.Finish();
  const Json& info = reward.json;
  // A text is taken as it is, since Write would put it in quotes. An object such as {"amount": 5}
  // is kept as the text {"amount":5}.
  value.AdditionalInfo = info.IsText() || info.IsNothing() ? info.Text() : info.Write();
}

engine::Json engine::Codec<RouletteReward>::Write(const RouletteReward& value) {
  // The text is parsed back so that an object is written as an object and not as a quoted text;
  // one that does not parse is written as null.
  return Json::Object({{"base_type", value.BaseRewardType},
                       {"concret_type", value.ConcretType},
                       {"rarity", value.Rarity},
                       {"additional_info", Json::TryParse(value.AdditionalInfo).value_or(nullptr)}});
}

namespace Tovaru::GameCore::Features::Roulette {

std::vector<std::string> RouletteConfig::FindFaults() const {
  // TriggerRoulette falls back on this season for an unknown id, so the config has to have it.
  if (FindSeason(IRoulette::DefaultSeason)) return {};
  return {"it has no first season"};
}

const RouletteElementConfig* RouletteConfig::FindSeason(int32_t id) const {
  const auto at = std::ranges::find(ElementConfigs, id, &RouletteElementConfig::Id);
  return at == ElementConfigs.end() ? nullptr : &*at;
}

float RouletteConfig::WeightOf(int32_t rarity) const {
  const auto at = std::ranges::find(ProbabilityConfigs, rarity, &ProbabilityElementConfig::Rarity);
  // A negative weight counts as 0, because the draw subtracts the weights one by one from their
  // sum.
  return at == ProbabilityConfigs.end() ? 0 : std::max(at->Probability, 0.0f);
}

}  // namespace Tovaru::GameCore::Features::Roulette
