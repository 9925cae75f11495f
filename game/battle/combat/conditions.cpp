#include "game/battle/combat/movement.h"
#include "game/battle/combat/register.h"
#include "game/battle/combat/targets.h"

namespace Tovaru::Game::Components {
namespace {

class InRangeTask final : public ConditionTask {
 public:
  bool Check(Entity, Entity skill, World&) override { return skill.Has<InRangeTag>(); }
};

class TargetsCountTask final : public ConditionTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("value", self.value, {.key = ""});
    field("compareType", self.compareType, {.key = ""});
  }
  bool Check(Entity, Entity skill, World&) override {
    const int32_t count = int32_t(skill.Get<Targets>().entities.size());
    switch (compareType) {
      case CompareType::Equal:
        return count == value;
      case CompareType::NotEqual:
        return count != value;
      case CompareType::Greater:
        return count > value;
      case CompareType::Less:
        return count < value;
      default:
        return false;
    }
  }

 private:
  enum class CompareType : int32_t { Equal = 0, NotEqual = 1, Greater = 2, Less = 3 };
  friend engine::NameTable<CompareType> EnumNames(CompareType) {
    return {{"Equal", CompareType::Equal},
            {"NotEqual", CompareType::NotEqual},
            {"Greater", CompareType::Greater},
            {"Less", CompareType::Less}};
  }
  int32_t value = 0;
  CompareType compareType = CompareType::Equal;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterConditions() {
  using namespace Components;
  AddTask<InRangeTask>("InRange");
  AddTask<TargetsCountTask>("TargetsCount");
}

}  // namespace Tovaru::Game
