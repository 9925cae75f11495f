#pragma once
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"

namespace Tovaru::Game::Systems {

// A skill's way through the frames: late in one its triggers pass, early in the next it is chosen, and from
// then on its actions run, until it is completed or another skill takes its place.

// Chooses, unit by unit, which ready skill starts.
class ActivateSkillsSystem final : public System {
 public:
  std::string_view Name() const override { return "ActivateSkillsSystem"; }
  void Run() override;

 private:
  Filter<Skills> units{Exclude<StunnedTag>()};
};

class CancelExecutingSkillSystem final : public System {
 public:
  std::string_view Name() const override { return "CancelExecutingSkillSystem"; }
  void Run() override;

 private:
  Filter<Skill, Invoker, CancelExecutingTag> skills{Exclude<StunnedTag>()};
};

class ExecutingSkillSystem final : public System {
 public:
  std::string_view Name() const override { return "ExecutingSkillSystem"; }
  void Run() override;

 private:
  Filter<Skill, Invoker, ExecutingTag> skills{Exclude<StunnedTag>()};
};

// Checks the triggers of waiting skills, and lets those begin anew that are completed.
class ActivationTriggersSystem final : public System {
 public:
  std::string_view Name() const override { return "ActivationTriggersSystem"; }
  void Run() override;

 private:
  void ResetTriggers(Entity skill);
  Filter<Skill, Invoker> waiting{Exclude<ReadyToActivateTag>()};
  Filter<Skill, Invoker, ResetTriggersTag> toReset;
  Filter<Skill, Invoker, ReadyToActivateTag> ready;
};

}  // namespace Tovaru::Game::Systems
