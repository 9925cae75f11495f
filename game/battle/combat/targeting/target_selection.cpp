/*
 * Fills a skill's SelectedTargets, on which its following actions work. Most tasks only answer
 * GetTargets, and a common Execute turns no answer into a wait, swaps units for their skills if
 * asked and stores the result; two simple tasks copy a ready list instead. The units come from the
 * invoker, from the list in the skill's Targets or from the invoker's victims, and circles, cones
 * and strips narrow that list. Some circles are centred on the selection already there, so the
 * order of such tasks in a skill matters.
 */
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/targeting/declare.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components {
namespace {

using Selection = std::optional<std::vector<Entity>>;

bool Contains(const std::vector<Entity>& entities, Entity entity) {
  return std::find(entities.begin(), entities.end(), entity) != entities.end();
}

// None for an entity without a Position. Callers then pass over it rather than treat it as
// standing at the origin.
std::optional<Vec3> FindPosition(Entity entity) {
  const auto* position = entity.TryGet<Position>();
  return position ? std::optional(position->value) : std::nullopt;
}

enum class TargetEntityType : int32_t { Main = 0, BaseSkill = 1, UltimateSkill = 2 };
engine::NameTable<TargetEntityType> EnumNames(TargetEntityType) {
  return {{"Main", TargetEntityType::Main},
          {"BaseSkill", TargetEntityType::BaseSkill},
          {"UltimateSkill", TargetEntityType::UltimateSkill}};
}

// Chooses whom the next actions of the same frame work on. Without a choice the skill waits at this action.
class BaseSelectTargetsTask : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("entityType", self.entityType); }
  // No answer and an empty one differ: without an answer the old selection stays and false makes
  // the skill wait, while an empty list replaces the selection and the skill goes on.
  bool Execute(Entity invoker, Entity skill, World&) final {
    Selection selection = GetTargets(invoker, skill);
    if (!selection) return false;
    // Swapped in place, so length and order stay. A target without Skills leaves an empty Entity
    // in its slot when one of its skills is asked for.
    for (Entity& entity : *selection) entity = GetEntity(entity);
    skill.Replace(SelectedTargets{std::move(*selection)});
    return true;
  }

 protected:
  virtual Selection GetTargets(Entity invoker, Entity skill) = 0;

 private:
  Entity GetEntity(Entity target) const {
    const auto* skills = target.TryGet<Skills>();
    if (entityType == TargetEntityType::BaseSkill) return skills ? skills->BaseSkill() : Entity();
    if (entityType == TargetEntityType::UltimateSkill) return skills ? skills->UltimateSkill() : Entity();
    return target;
  }
  TargetEntityType entityType = TargetEntityType::Main;
};

enum class TargetCountType : int32_t { Count = 0, All = 1 };
engine::NameTable<TargetCountType> EnumNames(TargetCountType) {
  return {{"Count", TargetCountType::Count}, {"All", TargetCountType::All}};
}

// For those that look only at the best ones of the skill's list.
class CountedSelectTargetsTask : public BaseSelectTargetsTask {
 public:
  static void Fields(auto& self, auto& field) {
    BaseSelectTargetsTask::Fields(self, field);
    field("targetCountType", self.countType);
    field("count", self.count);
  }

 protected:
  // A negative count becomes 0. Cast directly to size_t, -1 would turn into the largest number and
  // select everybody.
  size_t GetTargetsCount() const {
    switch (countType) {
      case TargetCountType::Count:
        return size_t(std::max(count, 0));
      case TargetCountType::All:
        return SIZE_MAX;
    }
    // Reached only when the field holds a number that is none of the enumerators.
    throw std::invalid_argument("A selection of targets has an unknown count type");
  }

  // None before the skill's first search.
  Selection FirstTargets(Entity skill) const {
    const auto* targets = skill.TryGet<Targets>();
    // HasList tells a search that found nobody, which gives an empty selection, from one that has
    // not run yet, which makes SelectTargets wait.
    if (!targets || !targets->HasList()) return std::nullopt;
    return targets->Best(GetTargetsCount());
  }

  // Those of them who live and stand near a point.
  std::vector<Entity> FirstTargetsNear(Entity skill, Vec3 center, float range) const {
    // The count cuts the list before distances are looked at: with a count of 3 and only the
    // fourth unit in range, nobody is left. Before the first search this is an empty list, so the
    // tasks built on it do not wait.
    std::vector<Entity> near = FirstTargets(skill).value_or(std::vector<Entity>());
    std::erase_if(near, [&](Entity target) {
      const auto position = FindPosition(target);
      // Somebody exactly at the range is outside: with a range of 3 and the center at x = 5, a
      // target at 7 stays and one at 8 goes.
      return !position || IsDead(target) || !PositionUtils::InRange(center.Flat(), position->Flat(), range);
    });
    return near;
  }

  TargetCountType countType = TargetCountType::Count;
  int32_t count = 0;
};

enum class TargetType : int32_t { Invoker = 0, Target = 1 };
engine::NameTable<TargetType> EnumNames(TargetType) {
  return {{"Invoker", TargetType::Invoker}, {"Target", TargetType::Target}};
}

// Selects the unit itself, or the skill's first targets.
class SelectTargetsTask final : public CountedSelectTargetsTask {
 public:
  // The base starts with 0, which would select nobody. Without a count in its data this task takes
  // the best target.
  SelectTargetsTask() { count = 1; }
  // Goes past the Fields of the direct base, because the count type is called countType here and
  // targetCountType there. Data for this task has to use the former.
  static void Fields(auto& self, auto& field) {
    BaseSelectTargetsTask::Fields(self, field);
    field("who", self.type, {.key = "type"});
    field("countType", self.countType);
    field("count", self.count);
  }

 private:
  Selection GetTargets(Entity invoker, Entity skill) override {
    switch (type) {
      case TargetType::Invoker:
        // Neither the count nor the skill's list plays a part here, so this never waits for a
        // search.
        return Selection({invoker});
      case TargetType::Target:
        return FirstTargets(skill);
    }
    return std::nullopt;
  }
  TargetType type = TargetType::Target;
};

// Whom the invoker has just killed.
class SelectDeathTargetsByInvokerTask final : public CountedSelectTargetsTask {
  Selection GetTargets(Entity invoker, Entity) override {
    std::vector<Entity> killed;
    const auto* deaths = invoker.TryGet<DeathTargetsByInvoker>();
    // No record of victims is an empty choice, so the skill goes on instead of waiting for a kill.
    if (!deaths) return killed;
    for (const auto& victim : deaths->victims) {
      // Victims that no longer exist do not use up the count: with a count of 1 and the first
      // victim gone, the second is taken. Without a count in the data the limit is 0 and nobody is
      // selected.
      if (victim.entity.IsAlive() && killed.size() < GetTargetsCount()) killed.push_back(victim.entity);
    }
    return killed;
  }
};

// Those around the first one that is selected already, or around the invoker.
class RangeAreaByRangeSelectTargetTask : public CountedSelectTargetsTask {
 protected:
  Selection GetTargets(Entity invoker, Entity skill) override {
    return TargetsAround(invoker, skill, ValueOf<Range>(skill));
  }

  std::vector<Entity> TargetsAround(Entity invoker, Entity skill, float range) const {
    const auto center = FindCenter(invoker, skill);
    // When neither a selected one nor the invoker has a place, there is no circle and nobody is in
    // it.
    return center ? FirstTargetsNear(skill, *center, range) : std::vector<Entity>();
  }

 private:
  static std::optional<Vec3> FindCenter(Entity invoker, Entity skill) {
    // Selected ones without a Position are passed over, and if none has one, the invoker is the
    // center. Execute replaces the selection afterwards, so a second area task in a row is centred
    // on what the first one found.
    if (const auto* selected = skill.TryGet<SelectedTargets>()) {
      for (Entity entity : selected->entities) {
        if (auto position = FindPosition(entity)) return position;
      }
    }
    return FindPosition(invoker);
  }
};

// Those around the first selected one, without all that are selected already.
class SelectAreaByRangeExcludeCurrentTargetTask final : public RangeAreaByRangeSelectTargetTask {
 public:
  static void Fields(auto& self, auto& field) {
    CountedSelectTargetsTask::Fields(self, field);
    field("range", self.customRange);
  }

 private:
  Selection GetTargets(Entity invoker, Entity skill) override {
    // A custom range of 0 or less gives way to the skill's own Range. The center has to be found
    // while the old selection is still on the skill, which holds because Execute replaces it only
    // after this method returns.
    std::vector<Entity> around =
        TargetsAround(invoker, skill, customRange > 0 ? customRange : ValueOf<Range>(skill));
    // The selected ones leave after the count was applied, so they use up places in it: with a
    // count of 3 and the selected one at the head of the list, at most two others remain.
    if (const auto* selected = skill.TryGet<SelectedTargets>())
      std::erase_if(around, [&](Entity target) { return Contains(selected->entities, target); });
    return around;
  }
  float customRange = -1;  // in place of the skill's own
};

// Those around the place where the invoker's latest victim fell.
class RangeAreaByDeathTargetSelectTargetsTask final : public CountedSelectTargetsTask {
  Selection GetTargets(Entity invoker, Entity skill) override {
    const auto* deaths = invoker.TryGet<DeathTargetsByInvoker>();
    if (!deaths) return std::vector<Entity>();
    for (const auto& [victim, place] : deaths->victims) {
      // The first victim that still exists decides alone, since the loop returns with its circle
      // even if nobody stands there.
      if (!victim.IsAlive()) continue;
      // The center comes from the record, so the victim needs no Position any more. The victim
      // itself still goes into the range, because its own bonuses can widen the circle.
      const Range range = PositionUtils::GetUpgradeRange(Range(ValueOf<Range>(skill)), skill, victim);
      return FirstTargetsNear(skill, place.value, range.value);
    }
    return std::vector<Entity>();
  }
};

// Those of the skill's list who stand in an area before the invoker. Whoever has no place in the scene is in
// none.
class AreaSelectTargetsTask : public BaseSelectTargetsTask {
 public:
  static void Fields(auto& self, auto& field) {
    BaseSelectTargetsTask::Fields(self, field);
    field("targetPointType", self.targetPointType);
    field("range", self.range, {.min = 0});
  }

 protected:
  struct Candidate {
    Entity entity;
    Vec3 position;
  };
  // Erases from the list in place and has to keep the order of the rest, which becomes the order
  // of the selection. On entry the first candidate is the best one that is shown, and the cone
  // relies on that.
  virtual void KeepThoseInside(std::vector<Candidate>& candidates, Entity invoker, Vec3 origin) const = 0;

  float range = 0;

 private:
  Selection GetTargets(Entity invoker, Entity skill) final {
    std::vector<Candidate> candidates;
    const auto* targets = skill.TryGet<Targets>();
    const auto origin = FindPosition(invoker);
    // Without a list this selects nobody and the skill goes on, unlike SelectTargets, which waits.
    if (!targets || !origin) return std::vector<Entity>();
    // No count applies to these areas: the whole list is looked at, and everybody inside is
    // selected.
    for (Entity target : targets->All()) {
      const auto position = FindPosition(target);
      if (position && IsShown(target)) candidates.push_back({target, *position});
    }
    KeepThoseInside(candidates, invoker, *origin);

    std::vector<Entity> inside;
    for (const Candidate& candidate : candidates) inside.push_back(candidate.entity);
    return inside;
  }

  // Itself or through whoever made it.
  static bool IsShown(Entity entity) {
    // Climbs from an entity to its invoker until one has a UnitController. An entity that is its
    // own invoker would keep the climb going forever, so it ends there as not shown.
    while (!entity.Has<UnitController>()) {
      const auto* invoker = entity.TryGet<Invoker>();
      if (!invoker || invoker->entity == entity) return false;
      entity = invoker->entity;
    }
    return true;
  }

  TargetPointType targetPointType = TargetPointType::Root;  // all points are measured at the unit's feet
};

// Selects all in a circle.
class RangeAreaSelectTargetsTask final : public AreaSelectTargetsTask {
  void KeepThoseInside(std::vector<Candidate>& candidates, Entity, Vec3 origin) const override {
    std::erase_if(candidates, [&](const Candidate& candidate) {
      return !PositionUtils::InRange(origin.Flat(), candidate.position.Flat(), range);
    });
  }
};

enum class TargetDirectionType : int32_t { Forward = 0, Back = 1 };
engine::NameTable<TargetDirectionType> EnumNames(TargetDirectionType) {
  return {{"Forward", TargetDirectionType::Forward}, {"Back", TargetDirectionType::Back}};
}

// Those in a cone, which opens towards the best target.
class ConeAreaSelectTargetsTask final : public AreaSelectTargetsTask {
 public:
  static void Fields(auto& self, auto& field) {
    AreaSelectTargetsTask::Fields(self, field);
    field("directionType", self.directionType);
    field("angle", self.angle, {.min = 0, .max = 360});
  }

 private:
  void KeepThoseInside(std::vector<Candidate>& candidates, Entity, Vec3 origin) const override {
    // The axis needs a first candidate, and front() of an empty vector is undefined.
    if (candidates.empty()) return;
    // The axis runs to the first candidate, who is thus at about 0 degrees to it and passes unless
    // it is out of range or the angle is close to 0.
    const Vec3 axis = (candidates.front().position - origin).Normalized();
    std::erase_if(candidates, [&](const Candidate& candidate) {
      // The cone opens by half the angle to each side, without its border: with 90 degrees a
      // target 44.9 degrees off the axis is in and one at 45 is out. With an angle of 0 nobody
      // passes, as not even 0 is less than 0.
      return !PositionUtils::InRange(origin.Flat(), candidate.position.Flat(), range) ||
             !(AngleBetween((candidate.position - origin).Normalized(), axis) < angle / 2);
    });
  }

  static float AngleBetween(Vec3 a, Vec3 b) {  // in degrees; 0 when one of them has no direction
    const float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    // A target on the invoker's own spot has no direction and counts as straight ahead. If the
    // best one stands there, the axis has none either, and everybody in range passes when the
    // angle is above 0.
    if (lengths < 1e-15f) return 0;
    const float cosine = (a.x * b.x + a.y * b.y + a.z * b.z) / lengths;
    // Rounding can push the cosine slightly past 1, where acos would return NaN.
    return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * 57.29578f;
  }

  TargetDirectionType directionType = TargetDirectionType::Forward;  // the best target gives the direction
  float angle = 0;                                                   // of the whole cone, in degrees
};

// A strip of the ground before the invoker, as long as its range, measured in x and z.
class SquareAreaSelectTargetsTask final : public AreaSelectTargetsTask {
 public:
  static void Fields(auto& self, auto& field) {
    AreaSelectTargetsTask::Fields(self, field);
    field("directionType", self.directionType);
    field("width", self.width, {.min = 0});
  }

 private:
  void KeepThoseInside(std::vector<Candidate>& candidates, Entity invoker, Vec3 origin) const override {
    // Begins at the invoker and lies half the width to each side of its z. With the invoker at x =
    // 10, a range of 2, a width of 1 and a facing of 1 it covers x from 10 to 12 and z up to 0.5
    // away. The y of a target is not looked at.
    const engine::Rect area{origin.x, origin.z - width / 2, GetDirection(invoker) * range, width};
    std::erase_if(candidates, [&](const Candidate& candidate) {
      return !area.Contains({candidate.position.x, candidate.position.z});
    });
  }

  // Nobody stands before a unit that looks to the left: the strip only reaches to the right.
  float GetDirection(Entity invoker) const {
    const auto* unit = invoker.TryGet<UnitController>();
    // Without a controller or a view the facing is 0, which leaves the strip without length.
    const float facing = unit && unit->view ? unit->view->ScaleX() : 0;
    switch (directionType) {
      case TargetDirectionType::Forward:
        return facing;
      case TargetDirectionType::Back:
        return -facing;
    }
    throw std::invalid_argument("A selection of targets has an unknown direction type");
  }

  TargetDirectionType directionType = TargetDirectionType::Forward;
  float width = 0;
};

// Those who are seen for the first time.
class SelectNewTargetsTask final : public ActionTask {
  bool Execute(Entity, Entity skill, World&) override {
    const auto* buffer = skill.TryGet<NewTargetsBuffer>();
    // Copies the buffer and leaves it on the skill, so running this twice selects the same ones
    // until the buffer is replaced. No buffer means nobody new.
    skill.Replace(SelectedTargets{buffer ? buffer->entities : std::vector<Entity>()});
    return true;
  }
};

// Those who have just hurt the invoker.
class SelectTakenDamageTargetsTask final : public ActionTask {
  bool Execute(Entity invoker, Entity skill, World&) override {
    const auto* attackers = invoker.TryGet<TakenDamageTargets>();
    // A missing record is an error in the skill's data and stops here, while a record without
    // attackers is a valid, empty selection.
    if (!attackers)
      throw std::logic_error("SelectTakenDamageTargets needs the trigger TakenDamage in the same skill");
    skill.Replace(SelectedTargets{attackers->entities});
    return true;
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// The strings are what skill data gives as "type", so they must stay the same when a class is
// renamed. The abstract bases are absent because they cannot be created.
void DeclareTargetSelection() {
  using namespace Components;
  AddTask<SelectTargetsTask>("SelectTargets");
  AddTask<SelectDeathTargetsByInvokerTask>("SelectDeathTargetsByInvoker");
  AddTask<RangeAreaSelectTargetsTask>("RangeAreaSelectTargets");
  AddTask<RangeAreaByRangeSelectTargetTask>("RangeAreaByRangeSelectTarget");
  AddTask<SelectAreaByRangeExcludeCurrentTargetTask>("SelectAreaByRangeExcludeCurrentTarget");
  AddTask<RangeAreaByDeathTargetSelectTargetsTask>("RangeAreaByDeathTargetSelectTargets");
  AddTask<ConeAreaSelectTargetsTask>("ConeAreaSelectTargets");
  AddTask<SquareAreaSelectTargetsTask>("SquareAreaSelectTargets");
  AddTask<SelectNewTargetsTask>("SelectNewTargets");
  AddTask<SelectTakenDamageTargetsTask>("SelectTakenDamageTargets");
}

}  // namespace Tovaru::Game
