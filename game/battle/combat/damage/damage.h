#pragma once
#include "game/api/keys.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

// On whose behalf an entity acts: a skill's unit, a projectile's shooter. Read it through `entity`, which may
// be gone.
struct Invoker {
  Entity entity;
};

enum class DamageType : int32_t { Physical = 0, Magic = 1 };
enum class ChangeStatType : int32_t { Add = 0, Subtract = 1 };  // heals, hurts
engine::NameTable<DamageType> EnumNames(DamageType);
engine::NameTable<ChangeStatType> EnumNames(ChangeStatType);

// What kind of damage the skill does. All that protects, protects against each kind.
struct DamageTypeInfo {
  DamageType type = DamageType::Physical;
  static void Fields(auto& self, auto& field) { field("damageType", self.type, {.key = "type"}); }
};

struct IgnoreArmorTag {};  // on a skill; heals need it, too

// What a skill does to somebody's health.
struct ChangeHealthData {
  Entity target;
  float value = 0;           // negative hurts
  std::string_view skillId;  // of the skill's blueprint data, which is there for the whole run; may be empty
  std::optional<DamageInfoKey> infoKey;  // none shows nothing; an empty one, the usual number
  bool showInfoValue = false;
};

// The request for it, on the skill's entity. It is changed and carried out in the frame in which it was made.
// A skill has one per frame, for all that it does in it.
struct CreateChangeHealth {
  bool HasDamage() const {
    return std::any_of(entries.begin(), entries.end(), [](auto& e) { return e.value < 0; });
  }
  bool HasHeal() const {
    return std::any_of(entries.begin(), entries.end(), [](auto& e) { return e.value > 0; });
  }

  std::vector<ChangeHealthData> entries;
  DamageType damageType = DamageType::Physical;
};

// Who and by how much. All copies of a record share one list, so that a skill sees what others do to its
// target later in the frame.
class HealthChanges {
 public:
  struct Change {
    Entity entity;
    float delta = 0;
  };
  void Add(Entity entity, float delta) {
    if (!list) list = std::make_shared<std::vector<Change>>();
    list->push_back({entity, delta});
  }
  void AddAll(const HealthChanges& other) {
    if (Shares(other)) return;
    for (const Change& change : other.All()) Add(change.entity, change.delta);
  }
  bool Shares(const HealthChanges& other) const { return list && list == other.list; }

  std::span<const Change> All() const {
    return list ? std::span<const Change>(*list) : std::span<const Change>();
  }
  auto begin() const { return All().begin(); }
  auto end() const { return All().end(); }
  bool IsAny() const { return !All().empty(); }
  bool HasDamage() const {
    return std::any_of(begin(), end(), [](auto& change) { return change.delta < 0; });
  }
  bool HasHeal() const {
    return std::any_of(begin(), end(), [](auto& change) { return change.delta > 0; });
  }

 private:
  std::shared_ptr<std::vector<Change>> list;
};

// On whose health was changed in this frame, and on the skill that did it: by whom.
struct HealthChanged : HealthChanges {
  void Add(Entity invoker, float delta, float before, float after) {
    if (!IsAny()) prev = before;
    current = after;
    HealthChanges::Add(invoker, delta);
  }
  float Delta() const {
    float sum = 0;
    for (const Change& change : *this) sum += change.delta;
    return sum;
  }
  float prev = 0;     // health before the first change
  float current = 0;  // and after the last one
};

// On who changed somebody's health, and on the skill with which: whose. Stays until the next frame's changes.
struct HealthChangeInvoker : HealthChanges {
  float GetDamage() const {  // 0 or less
    float sum = 0;
    for (const Change& change : *this) sum += std::min(change.delta, 0.0f);
    return sum;
  }
};

// What the steps of a hit made of it, by attacker; for debugging views.
struct ChangeHealthDebug {
  struct Values {
    Entity invoker;
    float criticalValue = 0;
    float superCriticalValue = 0;
  };
  Values& Of(Entity invoker) {
    auto at = std::find_if(values.begin(), values.end(), [&](auto& each) { return each.invoker == invoker; });
    return at == values.end() ? values.emplace_back(invoker) : *at;
  }
  std::vector<Values> values;
};

}  // namespace Tovaru::Game::Components
