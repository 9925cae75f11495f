#pragma once
#include "game/battle/ecs/overrides.h"

namespace Tovaru::Game::Blueprints {

// One entry of a blueprint's list. It is data only, shared by all who are made from it.
class Component {
 public:
  virtual ~Component() = default;

  // Pushes the value of an upgrade into the entity, or takes it back. False: this kind takes none.
  virtual bool Apply(Entity, float) const { return false; }
  virtual bool Remove(Entity, float) const { return false; }

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.key = ""});
    field("title", self.title, {.key = ""});
  }

  std::string id;  // overrides name it by this; without one its fields stand for good
  std::string title;
};

// What a designer wrote: a list of components, and what it changes in them and in blueprints below.
class BlueprintData {
 public:
  virtual ~BlueprintData() = default;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("title", self.title);
    field("overrides", self.overrides);
  }

  std::string id;
  std::string title;
  std::vector<OverrideData> overrides;
};

template <class TComponent>
class TypedBlueprintData : public BlueprintData {
 public:
  // The first component of a type, or none.
  template <class T>
  const T* GetComponent() const {
    for (const auto& component : components) {
      if (auto* found = dynamic_cast<const T*>(component.get())) return found;
    }
    return nullptr;
  }

  static void Fields(auto& self, auto& field) {
    BlueprintData::Fields(self, field);
    field("components", self.components);
  }

  std::vector<std::shared_ptr<const TComponent>> components;  // in the order in which they take effect
};

// Blueprint data ready for use: with the overrides that hold where it stands.
template <class TData>
class Blueprint {
 public:
  explicit Blueprint(const TData* data, const OverridesContainer& outer = {}) : data(data) {
    if (!data) return;
    overrides = OverridesContainer(data->overrides);
    overrides.SetOverrides(outer);
  }

  const std::string& Id() const { return Data().id; }
  const TData& Data() const {
    if (!data) throw std::logic_error("A blueprint is used that has no data");
    return *data;
  }
  bool HasData() const { return data != nullptr; }
  const OverridesContainer& Overrides() const { return overrides; }

 private:
  const TData* data;
  OverridesContainer overrides;
};

}  // namespace Tovaru::Game::Blueprints
