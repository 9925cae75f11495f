#pragma once
#include <memory_resource>

#include "game/api/unit_view.h"
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Blueprints {

class SkillBlueprintData;

// The higher number wins when several skills of a unit are ready.
enum class SkillType : int32_t { None = -1, Base = 0, Ultimate = 1, Passive = 2, Hidden = 3 };
engine::NameTable<SkillType> EnumNames(SkillType);

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game::Components {

struct ReadyToActivateTag {};      // all its triggers have passed
struct ExecutingTag {};            // its actions are run
struct CancelExecutingTag {};      // to be cancelled when the cancelling system runs next
struct ResetTriggersTag {};        // one of its triggers wants all of them to begin anew; one frame
struct SkipConditionsTag {};       // starts without its conditions; one frame
struct AutoActivateTag {};         // a hidden skill may start by itself, once
struct SkipAnimationTag {};        // goes on when another skill takes its place
struct ExecutablePostDeathTag {};  // runs only while its unit is dead
struct MutedTag {};                // is not chosen
struct StunnedTag {};              // on a unit: chooses no skill; on a skill: stands still

// A skill of a unit, on an entity of its own. The triggers say when it may start, the conditions hold it
// until they fit, then its actions run one by one, each until it is done, over as many frames as that takes.
//
// All operations take the unit, the skill's own entity and the world, and hand them to the tasks.
struct Skill {
  void Init(const SkillBlueprintData* data, SkillType kind, std::shared_ptr<TriggerTasksContainer> triggers,
            std::shared_ptr<ConditionTasksContainer> conditions,
            std::shared_ptr<ActionTasksContainer> onExecute, std::shared_ptr<ActionTasksContainer> onCancel);
  std::string_view Id() const;  // of its blueprint data; "" without any

  void CreateActivationTriggers(Entity invoker, Entity skill, World& world);
  bool StartActivationTriggersProcess(Entity invoker, Entity skill, World& world);  // whether all have passed
  void ResetActivationTriggers(Entity invoker, Entity skill, World& world);

  void PreExecute(Entity invoker, Entity skill, World& world);          // back to the first action
  void StartActionProcess(Entity invoker, Entity skill, World& world);  // one frame of it
  void StartCancelProcess(Entity invoker, Entity skill, World& world);
  void CancelExecute(Entity invoker, Entity skill, World& world);

  // Hands effect data to its tasks of exactly one type.
  template <class TTask>
  void ApplyActivationTriggerTasks(const EffectData& data) const {
    if (auto tasks = activationTriggerTasks) tasks->ApplyEffect<TTask>(data);
  }
  template <class TTask>
  void RemoveActivationTriggerTasks(const EffectData& data) const {
    if (auto tasks = activationTriggerTasks) tasks->RemoveEffect<TTask>(data);
  }
  template <class TTask>
  void ApplyExecuteConditionTasks(const EffectData& data) const {
    if (auto tasks = executionConditionTasks) tasks->ApplyEffect<TTask>(data);
  }
  template <class TTask>
  void RemoveExecuteConditionTasks(const EffectData& data) const {
    if (auto tasks = executionConditionTasks) tasks->RemoveEffect<TTask>(data);
  }
  template <class TTask>
  void ApplyActionExecuteEffect(const EffectData& data) const {
    if (auto tasks = actionsOnExecuteTasks) tasks->ApplyEffect<TTask>(data);
  }
  template <class TTask>
  void RemoveActionExecuteEffect(const EffectData& data) const {
    if (auto tasks = actionsOnExecuteTasks) tasks->RemoveEffect<TTask>(data);
  }
  void ReplaceActionExecuteTask(std::shared_ptr<ActionTask> task) const;

  // Puts each task that is given in place of the skill's first one of its type. No container changes nothing.
  void Replace(const std::shared_ptr<TriggerTasksContainer>& triggers,
               const std::shared_ptr<ConditionTasksContainer>& conditions,
               const std::shared_ptr<ActionTasksContainer>& onExecute,
               const std::shared_ptr<ActionTasksContainer>& onCancel);

  bool IsTimerActivate() const;                          // waits for a cooldown
  std::vector<AnimationType> GetAnimationTypes() const;  // of the animations that its actions play

  std::shared_ptr<TriggerTasksContainer> activationTriggerTasks;
  std::shared_ptr<ConditionTasksContainer> executionConditionTasks;
  std::shared_ptr<ActionTasksContainer> actionsOnExecuteTasks;
  std::shared_ptr<ActionTasksContainer> actionsOnCancelTasks;
  std::shared_ptr<ActionTasksContainer> currentActions;  // one of the two above
  bool waitsForRange = false;                            // until its unit has come near enough
  bool isExecuting = false;                              // its conditions have passed
  bool isCompleted = false;
  int32_t actionTaskIndex = 0;
  const SkillBlueprintData* blueprint = nullptr;
  SkillType type = SkillType::None;

 private:
  bool StartExecutionConditionsProcess(Entity invoker, Entity skill, World& world) const;
  void StartExecuteActionProcess(Entity invoker, Entity skill, World& world);
  bool NextActionTask(Entity invoker, Entity skill, World& world);
};

// The skills of a unit by their type, and the one it is busy with.
struct Skills {
  struct Current {
    SkillType type = SkillType::None;
    Entity entity;
  };
  using List = std::vector<Entity>;

  void Init() { ResetCurrentSkill(); }
  void Add(SkillType type, Entity skill);  // once
  void Remove(Entity skill);               // and forgets those that are gone
  void SetCurrentSkill(SkillType type, Entity skill) { current = {type, skill}; }
  void ResetCurrentSkill() { current = {}; }

  const List* Find(SkillType type) const;
  Entity TryGetSkill(SkillType type) const;  // the first one, or nobody; it may be gone
  Entity BaseSkill() const { return TryGetSkill(SkillType::Base); }
  Entity UltimateSkill() const { return TryGetSkill(SkillType::Ultimate); }
  // -1 when it is not there, 0 when there are none.
  int32_t GetSkillIndex(SkillType type, Entity skill) const;

  // Those that are being executed, in the order in which their types first came.
  List CurrentSkills() const;

  // Calls the action with every skill that is there, type by type in the order of their numbers.
  template <class Action>
  void ForEach(Action action) const {
    for (int32_t type = int32_t(SkillType::None); type <= int32_t(SkillType::Hidden); ++type) {
      const List* list = Find(SkillType(type));
      if (!list) continue;
      // A copy, since what an action does may add skills; on the stack, since this is asked in every frame.
      std::array<std::byte, 16 * sizeof(Entity)> room;
      std::pmr::monotonic_buffer_resource memory(room.data(), room.size());
      for (Entity skill : std::pmr::vector<Entity>(list->begin(), list->end(), &memory)) {
        if (skill.IsAlive()) action(skill);
      }
    }
  }

  std::vector<std::pair<SkillType, List>> dict;  // in the order in which the types first came
  Current current{SkillType::Base, {}};
};

// What a skill does; for views.
enum class SkillAction : int32_t { None = 0, RangeAttack = 1, Regeneration = 2, SummonAlly = 3 };
struct SkillActionTypeComp {
  SkillAction action = SkillAction::None;
};

// The skill that made this projectile, fixed point or skill.
struct ParentSkill {
  Entity skill;
};

// Does something for one skill. A failure is logged with the skill's id, and costs no other skill its frame.
void LogFailedSkill(Entity skill);
template <class Action>
bool TryForSkill(Entity skill, Action action) {
  try {
    action();
    return true;
  } catch (...) {
    LogFailedSkill(skill);
    return false;
  }
}

Entity GetRootInvoker(Entity entity);  // the unit behind whatever its skills have made; itself otherwise
Entity GetRootSkill(Entity skill);

}  // namespace Tovaru::Game::Components
