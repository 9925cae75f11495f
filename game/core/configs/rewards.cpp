#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

namespace {

constexpr const char* kType = "reward_type";

struct Row {
  RewardType type;
  RewardPtr (*read)(const engine::Json&, engine::Reading&);
  engine::Json (*write)(const BaseReward&);
};

template <class T>
Row RowOf() {
  return {T().Type(),
          [](const engine::Json& json, engine::Reading& reading) -> RewardPtr {
            auto reward = std::make_shared<T>();
            RewardType type{};
            engine::FieldReader reader(json, reading);
            reader(kType, type);
            T::Fields(*reward, reader);
            reader.Finish();
            return reward;
          },
          [](const BaseReward& reward) { return engine::Write(static_cast<const T&>(reward)); }};
}

const Row* Find(RewardType type) {
  static const Row rows[]{RowOf<CurrencyReward>(),
                          RowOf<ChestReward>(),
                          RowOf<HeroReward>(),
                          RowOf<PropertyUpgradeReward>(),
                          RowOf<CategoryUpgradeReward>(),
                          RowOf<CurrencyRandomReward>(),
                          RowOf<BattleSpeedReward>(),
                          RowOf<BattlePassExperienceReward>(),
                          RowOf<SoftCurrencyReward>(),
                          RowOf<CastleSkinReward>(),
                          RowOf<GoldBonusReward>(),
                          RowOf<TemporaryHeroReward>()};
  auto at = std::find_if(std::begin(rows), std::end(rows), [&](const Row& row) { return row.type == type; });
  return at == std::end(rows) ? nullptr : at;
}

}  // namespace

}  // namespace Tovaru::Game

namespace engine {

using namespace Tovaru::Game;

void Codec<RewardPtr>::Read(const Json& json, RewardPtr& value, Reading& reading) {
  const Row* row = json.IsObject() ? Find(RewardType(json[kType].AsInt())) : nullptr;
  value = row ? row->read(json, reading) : nullptr;
}

Json Codec<RewardPtr>::Write(const RewardPtr& value) {
  const Row* row = value ? Find(value->Type()) : nullptr;
  if (!row) return Json();
  Json object = row->write(*value);
  object.Set(kType, value->Type());
  return object;
}

}  // namespace engine
