/*
 * Looks for data that reads without error but contradicts itself. FindFaults picks the check by
 * the real type of the data. The check flattens each piece of the blueprint into Parts, a list of
 * everything that has a "type", and asks which types occur together and with which values. Faults
 * keeps a sentence for each rule that does not hold. Overrides are worked into the parts of a
 * skill first, so that the rules judge the values that count.
 */
#include "game/battle/testing/content_rules.h"

#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/entity_blueprints.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using engine::Json;

// What a file says at some place, with all that stands inside it. Other files that it names are left out.
class Parts {
 public:
  // Missing data gives empty Parts, so callers need no null check: every question about a type is
  // then answered with no. The overrides used are the outer ones together with those of the data
  // itself.
  template <class TData>
  static Parts Of(const TData* data, const OverridesContainer& outer = {}) {
    Parts parts;
    if (data) parts.Collect(engine::Write(data->components), Blueprint<TData>(data, outer).Overrides());
    return parts;
  }
  // The first part of a type wins, outer before inner. The pointer leads into this object and must
  // not outlive it.
  const Json* Find(std::string_view type) const {
    auto at =
        std::find_if(all.begin(), all.end(), [&](const Json& part) { return part["type"].Text() == type; });
    return at == all.end() ? nullptr : &*at;
  }
  bool Has(std::string_view type) const { return Find(type) != nullptr; }
  template <class Test>
  bool Any(Test test) const {
    return std::any_of(all.begin(), all.end(),
                       [&](const Json& part) { return test(part, part["type"].Text()); });
  }

 private:
  // Goes depth first and stores a copy of each part. Overrides are matched by the part's id and
  // the member's name and change only the copy: a part "p" with value 20 and an override of 0.5 is
  // stored with 0.5. The descent follows the unchanged JSON, so parts inside an overriding value
  // are not collected.
  void Collect(const Json& json, const OverridesContainer& overrides) {
    if (json.Has("type")) {
      all.push_back(json);
      for (const auto& member : json.AsObject()) {
        if (const auto* other = overrides.Find(json["id"].Text(), member.name))
          all.back().Set(member.name, other->value);
      }
    }
    for (const Json& item : json.AsList()) Collect(item, overrides);
    for (const auto& member : json.AsObject()) Collect(member.value, overrides);
  }
  std::vector<Json> all;
};

class Faults {
 public:
  // Takes what should be true and the sentence for when it is not. Nothing stops at a fault, so
  // one blueprint can gather several.
  void Expect(bool isRight, std::string otherwise) {
    if (!isRight) found.push_back(std::move(otherwise));
  }
  std::vector<std::string> found;
};

bool StartsWith(const std::string& text, std::string_view start) {
  return text.compare(0, start.size(), start) == 0;
}

void CheckSkill(const SkillBlueprintData& skill, const OverridesContainer& outer, Faults& faults) {
  // The components belong to the skill, so Parts::Of merges its overrides itself and gets only the
  // outer ones. Triggers, conditions and actions are data of their own and need the merged set
  // passed on.
  const OverridesContainer own = Blueprint(&skill, outer).Overrides();
  const Parts components = Parts::Of(&skill, outer), triggers = Parts::Of(skill.activationTriggers, own),
              conditions = Parts::Of(skill.executionConditions, own),
              actions = Parts::Of(skill.actionsOnExecute, own);
  const Json* find = components.Find("FindTarget");

  // The rules have the form "not A, or B" and hold whenever A is absent. Here the test of find
  // must stay before it is read.
  faults.Expect(!triggers.Has("HasTargets") || (find && (*find)["permanentUpdate"].AsBool()),
                "Its trigger HasTargets waits for ever unless FindTarget has permanentUpdate");
  faults.Expect(!conditions.Has("InRange") || conditions.Has("TargetsCount"),
                "Without a condition TargetsCount it is also in range of nobody");
  if (components.Has("ExecutablePostDeathTag")) {
    const Json* status = triggers.Find("LivingStatus");
    faults.Expect(
        status && engine::Read<LivingStatusType>((*status)["statusType"]) == LivingStatusType::OnlyDead,
        "What is done after death needs a trigger LivingStatus with OnlyDead");
  }
  faults.Expect(!actions.Has("SelectTakenDamageTargets") || triggers.Has("TakenDamage"),
                "Only a trigger TakenDamage tells SelectTakenDamageTargets who it was");

  const bool shoots = actions.Any([](const Json&, const std::string& type) {
    return type == "CreateProjectile" || type == "CreateProjectileInversePosition";
  });
  // One sentence for each missing component, so a shot that lacks all three gives three faults.
  for (const char* needed : {"MovementSpeed", "Range", "DamageTypeInfo"}) {
    faults.Expect(!shoots || components.Has(needed),
                  std::string("It shoots, and so needs a component ") + needed);
  }

  const bool heals = actions.Any([](const Json& part, const std::string& type) {
    return type == "ChangeHealth" &&
           engine::Read<ChangeStatType>(part["changeStatType"]) == ChangeStatType::Add;
  });
  faults.Expect(!heals || components.Has("IgnoreArmorTag"), "It heals nobody without IgnoreArmorTag");

  const Json* percent = components.Find("Percent");
  // Without a Percent the share is 0, which passes both rules below. They differ in scale: 0.2 is
  // right for a shield and a fault for a buff, 20 the other way round, and exactly 1 passes only
  // for the shield.
  const float share = percent ? (*percent)["value"].AsFloat() : 0;
  faults.Expect(!actions.Has("Shield") || share <= 1,
                "The Percent of a shield is a fraction: above 1 it heals");
  // Any action whose type begins with "Buff" counts, so a new one of that name falls under the
  // rule by itself.
  const bool buffs =
      actions.Any([](const Json&, const std::string& type) { return StartsWith(type, "Buff"); });
  faults.Expect(!buffs || share == 0 || share > 1, "The Percent of a buff is in per cent: 20, not 0.2");

  const bool summonsForNoTime = actions.Any([](const Json& part, const std::string& type) {
    return type == "SummonUnit" && !part["disableLifetime"].AsBool() && part["lifetime"].AsFloat() <= 0;
  });
  faults.Expect(!summonsForNoTime, "What it summons dies at once without a lifetime or disableLifetime");
}

void CheckUnit(const UnitBlueprintData& unit, Faults& faults) {
  const Parts components = Parts::Of(&unit);
  faults.Expect(!unit.inGame || components.Has("Description"), "Units of the game have a Description");
  faults.Expect(!components.Has("Lifetime"), "A Lifetime in a unit kills it at once");
  if (!unit.skills.empty()) {
    faults.Expect(components.Has("Health"), "It fights, and so needs Health");
    faults.Expect(unit.skills[0], "Its first skill is the base one, and may not be empty");
  }
  for (const SkillBlueprintData* skill : unit.skills) {
    // Checked again only if the unit overrides something. Otherwise the result would be what
    // FindFaults says of the skill alone.
    if (skill && !unit.overrides.empty()) CheckSkill(*skill, OverridesContainer(unit.overrides), faults);
  }
  for (size_t i = 0; i < unit.skills.size(); ++i) {
    // The type of a skill follows from its slot, so empty slots are skipped but still counted in
    // i.
    if (!unit.skills[i] || UnitBlueprint::GetSkillType(i) != SkillType::Hidden) continue;
    const Parts triggers = Parts::Of(unit.skills[i]->activationTriggers);
    faults.Expect(!triggers.Has("Cooldown") && !triggers.Has("CooldownNotPercent"),
                  "Skill " + unit.skills[i]->id + " repeats itself, but runs only once behind slot 15");
  }
}

void CheckProjectile(const ProjectileBlueprintData& projectile, Faults& faults) {
  const Parts flight = Parts::Of(projectile.actionsOnMove), ends = Parts::Of(projectile.destroyConditions);
  // A projectile without a skill gives empty Parts here and passes the first rule.
  const Parts inner = Parts::Of(projectile.skill);
  faults.Expect(flight.Has("Circle") || !inner.Has("FindTarget"), "Its skill looks for a target of its own");
  faults.Expect(!flight.Has("Beam") || !ends.Has("HitCheck"),
                "A beam that ends with its first hit goes no further");
}

}  // namespace

// A skill is checked here without outer overrides; those of a unit come in through CheckUnit. Data
// of another type gives an empty list.
std::vector<std::string> FindFaults(const BlueprintData& data) {
  Faults faults;
  if (const auto* skill = dynamic_cast<const SkillBlueprintData*>(&data)) CheckSkill(*skill, {}, faults);
  if (const auto* unit = dynamic_cast<const UnitBlueprintData*>(&data)) CheckUnit(*unit, faults);
  if (const auto* shot = dynamic_cast<const ProjectileBlueprintData*>(&data)) CheckProjectile(*shot, faults);
  return faults.found;
}

}  // namespace Tovaru::Game
