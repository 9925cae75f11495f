#pragma once
#include "engine/data/content.h"
#include "game/battle/ecs/blueprint.h"

namespace Tovaru::Game::Blueprints {

// Owns all blueprint data for the whole run. Files refer to each other by their path below
// content/assets/battle: "skills/blow" is skills/blow.json. They may refer to each other in circles. In place
// of a name the data itself can be written, for what is used only once.
//
//   const UnitBlueprintData* knight = The<BlueprintStore>().Load<UnitBlueprintData>("units/knight");
class BlueprintStore {
 public:
  // Reads a file and all that it refers to. What is wrong in them is logged, with file and line. None when
  // there is no such file.
  template <class T>
  const T* Load(const std::string& name) {
    engine::Reading reading(true);
    const T* found = Refer<T>(name, engine::Json(), reading);
    The<engine::Content>().Report(reading);
    return found;
  }

  // The same out of a text, under a name that others can refer to. Throws when something is wrong in it.
  template <class T>
  const T* Define(const std::string& name, std::string_view text) {
    engine::Reading reading(true);
    const T* made = Read<T>(Keep(name, std::make_unique<T>()), engine::Json::ParseContent(text), reading);
    if (!reading.faults.empty()) Refuse(name, reading.faults[0]);
    return made;
  }

  // What a field of blueprint data holds: a name, or the data itself.
  template <class T>
  const T* ReadReference(const engine::Json& json, engine::Reading& reading) {
    if (json.IsNothing()) return nullptr;
    if (json.IsText()) return Refer<T>(json.Text(), json, reading);
    return Read<T>(Keep({}, std::make_unique<T>()), json, reading);
  }

  const std::string& NameOf(const BlueprintData& data) const;  // "" for what was written in place

  // All that was read, in that order; for checks.
  template <class Action>
  void ForEach(Action action) const {
    for (const auto& entry : entries) action(entry.name, *entry.data);
  }

 private:
  struct Entry {
    std::string name;
    std::unique_ptr<BlueprintData> data;
  };

  template <class T>
  const T* Refer(const std::string& name, const engine::Json& where, engine::Reading& reading) {
    if (const BlueprintData* known = Find(name)) {
      auto* fits = dynamic_cast<const T*>(known);
      if (!fits) reading.Fail(where, "\"" + name + "\" is blueprint data of another kind");
      return fits;
    }
    const std::optional<engine::Json> json = ReadFile(name, where, reading);
    if (!json) return nullptr;
    return Read<T>(Keep(name, std::make_unique<T>()), *json, reading);  // kept first: it may refer to itself
  }

  template <class T>
  const T* Read(BlueprintData& kept, const engine::Json& json, engine::Reading& reading) {
    T& data = static_cast<T&>(kept);
    if (json.IsList()) {  // only its components
      engine::ReadInto(json, data.components, reading);
    } else {
      engine::ReadInto(json, data, reading);
    }
    return &data;
  }

  BlueprintData& Keep(std::string name, std::unique_ptr<BlueprintData> data);
  const BlueprintData* Find(const std::string& name) const;
  std::optional<engine::Json> ReadFile(const std::string& name, const engine::Json& where,
                                       engine::Reading& reading);
  [[noreturn]] static void Refuse(const std::string& name, const engine::Fault& fault);

  std::vector<Entry> entries;
  std::unordered_map<std::string, const BlueprintData*> byName;
};

}  // namespace Tovaru::Game::Blueprints

// A field that refers to other blueprint data: `const SkillBlueprintData* skill = nullptr;`
template <class T>
  requires std::derived_from<T, Tovaru::Game::Blueprints::BlueprintData>
struct engine::Codec<const T*> {
  static std::string Expected() { return "file, or " + Expects<decltype(T::components)>(); }
  static void Read(const Json& json, const T*& value, Reading& reading) {
    value = The<Tovaru::Game::Blueprints::BlueprintStore>().ReadReference<T>(json, reading);
  }
  static Json Write(const T* value) {
    return value ? Json(The<Tovaru::Game::Blueprints::BlueprintStore>().NameOf(*value)) : Json();
  }
};
