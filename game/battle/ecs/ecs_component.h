#pragma once
#include "game/battle/ecs/blueprint.h"
#include "game/battle/ecs/effect_data.h"

namespace Tovaru::Game::Components {
class ITimeScale;
}

namespace Tovaru::Game::Blueprints {

// An entry of an entity's blueprint: puts one component on the entity.
class EcsComponent : public Component {
 public:
  virtual bool CanCopy() const { return true; }
  virtual void Create(Entity entity, const OverridesContainer& overrides) const = 0;
  virtual void Del(Entity entity) const = 0;
  // For those whose speed can leave the battle's.
  virtual const ITimeScale* TimeScale() const { return nullptr; }
};

// For tags:  AddTag<BossTag>("BossTagComponent");
template <class T>
class TagComponent final : public EcsComponent {
 public:
  void Create(Entity entity, const OverridesContainer&) const override { entity.Add<T>(); }
  void Del(Entity entity) const override { entity.Remove<T>(); }

  static void Fields(auto&, auto&) {}
};

// The base of all others, for those that build their value in their own way.
template <class T>
class TypedEcsComponent : public EcsComponent {
 public:
  virtual T GetComponent(Entity entity, const OverridesContainer& overrides) const = 0;
  void Create(Entity entity, const OverridesContainer& overrides) const override {
    entity.Replace(GetComponent(entity, overrides));
  }
  void Del(Entity entity) const override { entity.Remove<T>(); }
};

// For records that list their fields:  AddRecord<PushResist>("PushResistComponent");
template <class T>
class RecordComponent final : public TypedEcsComponent<T> {
 public:
  T GetComponent(Entity, const OverridesContainer& overrides) const override {
    T made = record;
    overrides.ApplyTo(made, this->id);
    return made;
  }

  static void Fields(auto& self, auto& field) { T::Fields(self.record, field); }

  T record;
};

// For stats, which effects and upgrades change afterwards. TData is what an upgrade's value becomes.
template <class TStat, class TData>
class EffectEcsComponent : public TypedEcsComponent<TStat> {
 public:
  bool Apply(Entity entity, float value) const override {
    if (TStat* stat = entity.TryGet<TStat>()) stat->ApplyEffect(TData(value));
    return true;
  }
  bool Remove(Entity entity, float value) const override {
    if (TStat* stat = entity.TryGet<TStat>()) stat->RemoveEffect(TData(value));
    return true;
  }
};

template <class T>
void AddTag(std::string name) {
  The<engine::TypeTable<EcsComponent>>().Add<TagComponent<T>>(std::move(name));
}
template <class T>
void AddRecord(std::string name) {
  The<engine::TypeTable<EcsComponent>>().Add<RecordComponent<T>>(std::move(name));
}
template <class TComponent>
void AddEcsComponent(std::string name) {
  The<engine::TypeTable<EcsComponent>>().Add<TComponent>(std::move(name));
}

class EcsBlueprintData : public TypedBlueprintData<EcsComponent> {};

}  // namespace Tovaru::Game::Blueprints
