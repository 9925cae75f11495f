/*
 * Takes a skill from its triggers through its conditions to its actions, and keeps the skills of a
 * unit by type. PreExecute sets currentActions to the normal list and has to come before a run,
 * since without it there is nothing to work through. StartActionProcess then resumes at
 * actionTaskIndex in each frame. Cancelling switches currentActions to the cancel list, whose end
 * leads back to PreExecute. The free functions at the end follow ParentSkill links back to where a
 * chain of skills began.
 */
#include "game/battle/combat/skills/skill.h"

#include "engine/core/log.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/units/unit_blueprint.h"

namespace Tovaru::Game::Blueprints {

engine::NameTable<SkillType> EnumNames(SkillType) {
  return {{"None", SkillType::None},
          {"Base", SkillType::Base},
          {"Ultimate", SkillType::Ultimate},
          {"Passive", SkillType::Passive},
          {"Hidden", SkillType::Hidden}};
}

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game::Components {

namespace {

// A skill that was never set up has no lists.
template <class TKind>
const TasksContainer<TKind>& OrEmpty(const std::shared_ptr<TasksContainer<TKind>>& tasks) {
  // Callers get a reference, so the container must outlive its use; the static one serves for
  // null.
  static const TasksContainer<TKind> none;
  return tasks ? *tasks : none;
}

}  // namespace

void Skill::Init(const SkillBlueprintData* data, SkillType kind,
                 std::shared_ptr<TriggerTasksContainer> triggers,
                 std::shared_ptr<ConditionTasksContainer> conditions,
                 std::shared_ptr<ActionTasksContainer> onExecute,
                 std::shared_ptr<ActionTasksContainer> onCancel) {
  blueprint = data;
  type = kind;
  activationTriggerTasks = std::move(triggers);
  executionConditionTasks = std::move(conditions);
  actionsOnExecuteTasks = std::move(onExecute);
  actionsOnCancelTasks = std::move(onCancel);
  const auto& waits = OrEmpty(executionConditionTasks);
  // The dynamic_cast also accepts classes derived from InRangeTask.
  waitsForRange = std::any_of(waits.begin(), waits.end(), [](const auto& condition) {
    return dynamic_cast<const InRangeTask*>(condition.get());
  });
}

std::string_view Skill::Id() const {
  // The view points into the blueprint data and is valid only as long as that is.
  return blueprint ? std::string_view(blueprint->id) : std::string_view();
}

void Skill::CreateActivationTriggers(Entity invoker, Entity skill, World& world) {
  for (const auto& trigger : OrEmpty(activationTriggerTasks)) trigger->Create(invoker, skill, world);
}

bool Skill::StartActivationTriggersProcess(Entity invoker, Entity skill, World& world) {
  for (const auto& trigger : OrEmpty(activationTriggerTasks)) {
    // The first trigger that does not succeed ends the check, and those after it are not asked in
    // this frame. Reset also counts as not passed, and leaves the tag that asks for all triggers
    // to begin anew. A skill without triggers passes.
    const TriggerTaskResult result = trigger->Check(invoker, skill, world);
    if (result == TriggerTaskResult::Reset) skill.Add<ResetTriggersTag>();
    if (result != TriggerTaskResult::Success) return false;
  }
  return true;
}

void Skill::ResetActivationTriggers(Entity invoker, Entity skill, World& world) {
  OrEmpty(activationTriggerTasks).Reset(invoker, skill, world);
}

void Skill::PreExecute(Entity invoker, Entity skill, World& world) {
  OrEmpty(actionsOnExecuteTasks).Reset(invoker, skill, world);
  // Shares the container instead of copying it, so an effect applied to the execute tasks reaches
  // a run that is already under way.
  currentActions = actionsOnExecuteTasks;
  actionTaskIndex = 0;
  isExecuting = isCompleted = false;
}

void Skill::StartActionProcess(Entity invoker, Entity skill, World& world) {
  // The conditions guard only the start. Once isExecuting is set they are neither reset nor
  // checked again, so a target that steps out of range cannot by itself halt a run through them.
  const bool mayStart =
      isExecuting || skill.Has<SkipConditionsTag>() || StartExecutionConditionsProcess(invoker, skill, world);
  if (!mayStart) return;
  isExecuting = true;
  StartExecuteActionProcess(invoker, skill, world);
}

void Skill::StartCancelProcess(Entity invoker, Entity skill, World& world) {
  // The order matters: this undoes the current run and selects the cancel list, which the next
  // call works through. Even an empty cancel list passes through NextActionTask, which brings the
  // skill back to its first action.
  CancelExecute(invoker, skill, world);
  StartExecuteActionProcess(invoker, skill, world);
  ResetActivationTriggers(invoker, skill, world);
}

void Skill::CancelExecute(Entity invoker, Entity skill, World& world) {
  if (OrEmpty(currentActions).Count() > 0) {
    // Undoes the actions from the current one back to the first. At index 2 it cancels 2, 1 and 0;
    // those not yet reached are left alone. The index ends at -1 and is set to 0 below.
    for (; actionTaskIndex >= 0; --actionTaskIndex) {
      currentActions->Item(size_t(actionTaskIndex)).Cancel(invoker, skill, world);
    }
  }
  OrEmpty(actionsOnCancelTasks).Reset(invoker, skill, world);
  currentActions = actionsOnCancelTasks;
  actionTaskIndex = 0;
  isExecuting = isCompleted = false;
}

bool Skill::StartExecutionConditionsProcess(Entity invoker, Entity skill, World& world) const {
  // Each attempt starts from freshly reset conditions, and the first that fails ends it.
  OrEmpty(executionConditionTasks).Reset(invoker, skill, world);
  for (const auto& condition : OrEmpty(executionConditionTasks)) {
    if (!condition->Check(invoker, skill, world)) return false;
  }
  return true;
}

void Skill::StartExecuteActionProcess(Entity invoker, Entity skill, World& world) {
  // Goes on within one frame for as long as actions finish. If the second of three returns false,
  // the first two run now and the index stays at 1, so the next frame begins with the second
  // again. An empty list completes in a single pass.
  do {
    const auto actions = currentActions;  // lives on, whatever an action does to its skill
    if (OrEmpty(actions).Count() > 0 &&
        !actions->Item(size_t(actionTaskIndex)).Execute(invoker, skill, world))
      return;
  } while (NextActionTask(invoker, skill, world));
}

// Whether there is another one in this frame.
bool Skill::NextActionTask(Entity invoker, Entity skill, World& world) {
  // Reads currentActions anew instead of the caller's copy, so a list that an action has switched
  // is the one continued.
  if (size_t(actionTaskIndex + 1) < OrEmpty(currentActions).Count()) {
    ++actionTaskIndex;
    return true;
  }
  isExecuting = false;
  isCompleted = true;
  // PreExecute clears isCompleted again, so a finished cancel list does not count as a completed
  // skill. After the normal actions the flag stays set until PreExecute or CancelExecute clears
  // it.
  if (currentActions == actionsOnCancelTasks) PreExecute(invoker, skill, world);
  return false;
}

void Skill::ReplaceActionExecuteTask(std::shared_ptr<ActionTask> task) const {
  if (actionsOnExecuteTasks) actionsOnExecuteTasks->Replace(std::move(task));
}

void Skill::Replace(const std::shared_ptr<TriggerTasksContainer>& triggers,
                    const std::shared_ptr<ConditionTasksContainer>& conditions,
                    const std::shared_ptr<ActionTasksContainer>& onExecute,
                    const std::shared_ptr<ActionTasksContainer>& onCancel) {
  auto merge = [](const auto& from, auto& into) {
    if (!from) return;
    if (!into) {
      // Takes over the given container itself, so both owners share its tasks from then on.
      into = from;
      return;
    }
    for (const auto& task : *from) {
      if (task) into->Replace(task);
    }
  };
  merge(triggers, activationTriggerTasks);
  merge(conditions, executionConditionTasks);
  merge(onExecute, actionsOnExecuteTasks);
  merge(onCancel, actionsOnCancelTasks);
}

bool Skill::IsTimerActivate() const {
  return activationTriggerTasks &&
         std::any_of(activationTriggerTasks->begin(), activationTriggerTasks->end(),
                     [](const auto& task) { return dynamic_cast<const CooldownTriggerTask*>(task.get()); });
}

std::vector<AnimationType> Skill::GetAnimationTypes() const {
  std::vector<AnimationType> types;
  if (!actionsOnExecuteTasks) return types;
  for (const auto& task : *actionsOnExecuteTasks) {
    // Keeps the order of the actions, and a type that is played twice appears twice.
    if (auto* plays = dynamic_cast<const IPlaysAnimation*>(task.get())) types.push_back(plays->AniKey());
  }
  return types;
}

void Skills::Add(SkillType type, Entity skill) {
  auto at = std::find_if(dict.begin(), dict.end(), [&](const auto& each) { return each.first == type; });
  List& list = at == dict.end() ? dict.emplace_back(type, List()).second : at->second;
  if (std::find(list.begin(), list.end(), skill) == list.end()) list.push_back(skill);
}

void Skills::Remove(Entity skill) {
  for (auto& [type, list] : dict) {
    // Remove({}) therefore only sweeps out the dead. A list that becomes empty keeps its place in
    // dict, which is why TryGetSkill also checks for an empty one.
    std::erase_if(list, [&](Entity each) { return each == skill || !each.IsAlive(); });
  }
}

const Skills::List* Skills::Find(SkillType type) const {
  for (const auto& each : dict) {
    // Points into dict, so adding a skill of a new type may make the pointer invalid.
    if (each.first == type) return &each.second;
  }
  return nullptr;
}

Entity Skills::TryGetSkill(SkillType type) const {
  const List* list = Find(type);
  return list && !list->empty() ? list->front() : Entity();
}

int32_t Skills::GetSkillIndex(SkillType type, Entity skill) const {
  const List* list = Find(type);
  if (!list) return 0;
  auto at = std::find(list->begin(), list->end(), skill);
  return at == list->end() ? -1 : int32_t(at - list->begin());
}

Skills::List Skills::CurrentSkills() const {
  List executing;
  for (const auto& [type, list] : dict) {
    std::copy_if(list.begin(), list.end(), std::back_inserter(executing),
                 [](Entity skill) { return skill.Has<ExecutingTag>(); });
  }
  return executing;
}

void LogFailedSkill(Entity skill) {
  const auto* data = skill.TryGet<Skill>();
  engine::LogCaught("Skill " + std::string(data ? data->Id() : "") + " of " + ShortEntityName(skill) +
                    " failed");
}

Entity GetRootInvoker(Entity entity) {
  // A fixed point leads to its parent skill, and that to its invoker. If the invoker is a unit
  // without a ParentSkill, the walk ends there. A missing or dead invoker ends it at what was
  // reached so far, and the last test keeps an entity that is its own invoker from looping
  // forever.
  while (const auto* parent = entity.TryGet<ParentSkill>()) {
    const auto* invoker = parent->skill.TryGet<Invoker>();
    if (!invoker || !invoker->entity.IsAlive() || invoker->entity == entity) break;
    entity = invoker->entity;
  }
  return entity;
}

Entity GetRootSkill(Entity skill) {
  while (const auto* parent = skill.TryGet<ParentSkill>()) {
    // A dead parent is not followed, so the caller gets the last skill reached before it.
    if (!parent->skill.IsAlive() || parent->skill == skill) break;
    skill = parent->skill;
  }
  return skill;
}

}  // namespace Tovaru::Game::Components
