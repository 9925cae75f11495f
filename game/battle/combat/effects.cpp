/*
 * Keeps the list of effects on a target, in the order they came, and a second list that files them
 * by the stat they change. Marking a single-use effect as used finds it through the second list.
 * Removing an effect clears it from both.
 */
#include "game/battle/combat/effects.h"

#include "game/battle/combat/register.h"
#include "game/battle/ecs/ecs_component.h"

namespace Tovaru::Game::Components {

engine::NameTable<SkillEffectType> EnumNames(SkillEffectType) {
  return {{"Common", SkillEffectType::Common},
          {"Buff", SkillEffectType::Buff},
          {"Debuff", SkillEffectType::Debuff}};
}

void ActiveEffects::AddEffect(Entity effect) {
  if (effect.Has<EffectsContainer>()) effects.push_back(effect);
}

void ActiveEffects::AddEffect(std::type_index stat, Entity effect) {
  if (effect.Has<EffectsContainer>()) byStat.emplace_back(stat, effect);
}

void ActiveEffects::RemoveEffect(Entity effect) {
  std::erase(effects, effect);
  std::erase_if(byStat, [&](const auto& each) { return each.second == effect; });
}

// Entries are appended, so the first match is the oldest single-use effect on that stat.
void ActiveEffects::MarkAsUsed(std::type_index stat) {
  for (const auto& [type, effect] : byStat) {
    if (type != stat || !effect.Has<SingleUseEffectTag>()) continue;
    effect.Add<UsedEffectTag>();
    return;
  }
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterEffects() {
  using namespace Components;
  AddRecord<MuteResist>("MuteResist");
}

}  // namespace Tovaru::Game
