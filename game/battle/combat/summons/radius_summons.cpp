/*
 * Tops up a side's units of one kind to a set number and places the new ones around one point.
 * Execute counts those already there and summons the shortfall one by one, listing the positions
 * anew before each so that a unit takes account of the one before it. LastTag marks the newest
 * unit between two listings, and each listing uses the mark up. An upgraded number travels from
 * Upgrade through the skill to ApplyEffect, which stores it and runs Execute at once.
 */
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/summons/declare.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components {
namespace {

// Keeps so many units of a kind on a side, spread around one point.
class SummonUnitRadiusLimitTask final : public ActionTask, public IChangeableByEffect, public ISummonsUnit {
 public:
  const UnitBlueprintData* SummonedKind() const override { return unit; }
  static void Fields(auto& self, auto& field) {
    field("unit", self.unit);
    field("count", self.originalCount, {.min = 0});
    field("radiusSpawnMin", self.radiusMin);
    field("radiusSpawnMax", self.radiusMax);
    field("radiusAlly", self.radiusAlly);
  }
  void OnCreated(const OverridesContainer&) { count = originalCount; }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    if (!unit) return true;
    // Never empty, because the invoker stands in when no target is left; points[0] and the
    // remainder below depend on that.
    const auto points = FindSpawnPoints(invoker, skill);
    // The first point only tells the side. Units count however they came, so with two of the kind
    // present and a count of 3 one is summoned, and with three or more none.
    const int32_t present = int32_t(FindAllies(points[0], world).size());
    // Chosen once for the whole run: with two units present and three points, all the new ones
    // gather around points[2].
    const Entity around = points[size_t(present) % points.size()];
    for (int32_t i = present; i < count; ++i) {
      // The listing takes LastTag off the previous unit, so the mark has to be set again on each
      // new one.
      const Vec2 position = ChoosePosition(around, FindAllies(points[0], world));
      Summon(*unit, position, invoker, skill, world).Add<LastTag>();
    }
    return true;
  }

  // The units that an upgrade adds come at once.
  void ApplyEffect(const EffectData& data) override {
    const auto* change = std::any_cast<ExactDataEntity>(&data);
    if (!change) {
      DebugUtils::Error("SummonUnitRadiusLimitTask", "Not provided");
      return;
    }
    const Entity skill = change->entity;
    if (!skill.IsAlive()) return;
    // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
    count = int32_t(engine::RoundHalfEven(change->value));
    // The task doesn't know its invoker, so it asks the skill. Without a living one the new count
    // is kept for the next run.
    const auto* invoker = skill.TryGet<Invoker>();
    if (invoker && invoker->entity.IsAlive()) Execute(invoker->entity, skill, *skill.GetWorld());
  }
  // Only later runs see the lower count; units that have already come stay.
  void RemoveEffect(const EffectData&) override { count = originalCount; }

  // Changes nothing in this object. The value goes to the tasks of this type among the skill's
  // execute actions, and an entity without a Skill is passed over.
  void Upgrade(Entity entity, float value, bool isApplied) const {
    const auto* skill = entity.TryGet<Skill>();
    if (!skill) return;
    const ExactDataEntity data{entity, value};
    if (isApplied) {
      skill->ApplyActionExecuteEffect<SummonUnitRadiusLimitTask>(data);
    } else {
      skill->RemoveActionExecuteEffect<SummonUnitRadiusLimitTask>(data);
    }
  }

 private:
  struct Units {
    Filter<UnitData, Position> all;
  };

  // Where those of this kind stand that fight on the same side as the reference. The last one to come is the
  // last of the list, and loses its mark.
  std::vector<Vec2> FindAllies(Entity reference, World& world) const {
    // The side is told by PlayerTag alone: two entities that both lack it are on the same side.
    const bool isPlayer = reference.Has<PlayerTag>();
    std::vector<Vec2> allies;
    std::optional<Vec2> last;
    for (auto entity : world.Shared<Units>().all) {
      const auto& info = entity.Get<UnitData>().unitInfo;
      if (entity.Has<PlayerTag>() != isPlayer || !info || info->Id().empty() || info->Id() != unit->id)
        continue;
      const Vec2 position = entity.Get<Position>().value.Flat();
      if (entity.Has<LastTag>()) {
        last = position;
        entity.Remove<LastTag>();
      } else {
        allies.push_back(position);
      }
    }
    // Put at the end because ChooseBesideAllies turns from allies.back() when no other place is
    // free.
    if (last) allies.push_back(*last);
    return allies;
  }

  Vec2 ChoosePosition(Entity around, const std::vector<Vec2>& allies) const {
    const Vec2 center = GetPosition(around).Flat();
    auto& random = The<engine::Random>();
    // With y at 0, normalizing leaves only left or right: a draw of 0.2 gives -0.3 and so {-1, 0}.
    // The first unit therefore stands level with the center.
    const Vec2 side = Vec2{random.Value() - 0.5f, 0}.Normalized();
    const float radius = random.Range(radiusMin, radiusMax);
    return allies.empty() ? center + side * radius : ChooseBesideAllies(center, allies);
  }

  // A quarter turn from some ally, or opposite it.
  Vec2 ChooseBesideAllies(Vec2 center, const std::vector<Vec2>& allies) const {
    std::vector<Vec2> free;
    for (Vec2 ally : allies) {
      // With the center at {5, 5}, both radii 2 and an ally at {7, 5}, these turns give {5, 3} and
      // {3, 5}.
      for (float degrees : {90.0f, 180.0f}) {
        const Vec2 position = TurnTwice(ally, center, degrees);
        // Equal radii put everyone on one circle, where quarter turns from different allies meet
        // in the same place; without this check units would stand inside each other.
        if (!Contains(allies, position) && !Contains(free, position)) free.push_back(position);
      }
    }
    if (!free.empty()) return free[size_t(The<engine::Random>().Range(0, int32_t(free.size())))];
    // Reached when the quarter places are taken. With four allies the next unit stands 360 / 8 =
    // 45 degrees from the last one, between two of them; an odd number sends it opposite the last.
    const size_t count = allies.size();
    return TurnTwice(allies.back(), center, count % 2 == 1 ? 180.0f : 360.0f / float(2 * count));
  }
  static bool Contains(const std::vector<Vec2>& list, Vec2 position) {
    return std::any_of(list.begin(), list.end(),
                       [&](Vec2 each) { return Distance(each, position) < 0.001f; });
  }

  // The second try counts, however near it is.
  Vec2 TurnTwice(Vec2 ally, Vec2 center, float degrees) const {
    const Vec2 first = Turn(ally, center, degrees);
    // Turn draws new radii on each call, so the retry aims at the same angle but may lie farther
    // out.
    return (first - center).LengthSquared() >= radiusAlly * radiusAlly ? first : Turn(ally, center, degrees);
  }
  // A point around the center, turned clockwise from the direction to the ally.
  Vec2 Turn(Vec2 ally, Vec2 center, float degrees) const {
    const Vec2 direction = (ally - center).Normalized();
    // With x given first, the angle is measured from the y axis, which is why the sine belongs to
    // x and the cosine to y below.
    const float angle = std::atan2(direction.x, direction.y) + degrees * engine::kDegrees;
    auto& random = The<engine::Random>();
    // Each axis has its own radius, so the direction may stray a little from the angle, but the
    // distance stays between the two limits.
    const float x = random.Range(radiusMin, radiusMax);
    const float y = random.Range(radiusMin, radiusMax);
    return center + Vec2{x * std::sin(angle), y * std::cos(angle)};
  }

  const UnitBlueprintData* unit = nullptr;
  int32_t originalCount = 1;
  float radiusMin = 0;
  float radiusMax = 0;
  float radiusAlly = 0;  // how far from the center they should be at least
  int32_t count = 1;     // with upgrades
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareRadiusSummons() {
  using namespace Components;
  AddTask<SummonUnitRadiusLimitTask>("SummonUnitRadiusLimit");
}

}  // namespace Tovaru::Game
