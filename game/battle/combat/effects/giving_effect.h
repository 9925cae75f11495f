#pragma once
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/stats/stats.h"

namespace Tovaru::Game::Components {

// Whom an effect is about.
struct EffectSides {
  Entity target, invoker, skill, effect;
  World& world;
};

// On an effect's entity: what its tasks have given to the target.
template <class TGift>
struct Gifts {
  std::vector<std::pair<const EffectTask*, TGift>> byTask;
};

// An effect task that takes back exactly what it gave, whatever has become of its skill by then. When it
// gives nothing, because another effect already does, it takes nothing back either.
//
//   class ShieldTask final : public GivingEffectTask<AbsoluteData> {
//     std::optional<AbsoluteData> Give(const EffectSides& of) override { ... }
//     void TakeBack(const EffectSides& of, const AbsoluteData& given) override { ... }
//   };
template <class TGift>
class GivingEffectTask : public EffectTask {
 public:
  bool Apply(Entity target, Entity invoker, Entity skill, Entity effect, World& world) final {
    if (std::optional<TGift> gift = Give({target, invoker, skill, effect, world}))
      effect.Get<Gifts<TGift>>().byTask.emplace_back(this, std::move(*gift));
    return true;
  }

  void Revoke(Entity target, Entity invoker, Entity skill, Entity effect, World& world) final {
    auto* gifts = effect.TryGet<Gifts<TGift>>();
    if (!gifts) return;
    const auto at = std::find_if(gifts->byTask.begin(), gifts->byTask.end(),
                                 [&](const auto& each) { return each.first == this; });
    if (at == gifts->byTask.end()) return;
    const TGift gift = std::move(at->second);
    gifts->byTask.erase(at);
    TakeBack({target, invoker, skill, effect, world}, gift);
  }

 private:
  virtual std::optional<TGift> Give(const EffectSides& of) = 0;
  virtual void TakeBack(const EffectSides& of, const TGift& given) = 0;
};

// On a target: the effects that each set the same value of it. The newest one counts, and when it ends, the
// one before it does again.
template <class TValue>
class Setters {
 public:
  void Add(Entity effect, TValue value) { all.emplace_back(effect, value); }
  std::optional<TValue> Remove(Entity effect) {  // what holds from now on
    std::erase_if(all, [&](const auto& each) { return each.first == effect || !each.first.IsAlive(); });
    return all.empty() ? std::nullopt : std::optional(all.back().second);
  }

 private:
  std::vector<std::pair<Entity, TValue>> all;
};

// For those of whom it is enough to know that they gave.
struct Given {};

// The skill's own percent, which most effects go by.
inline float PercentOf(Entity skill) {
  const auto* percent = skill.TryGet<Percent>();
  return percent ? percent->value : 0;
}

}  // namespace Tovaru::Game::Components
