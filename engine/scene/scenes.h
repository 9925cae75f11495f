#pragma once
#include "engine/scene/object.h"

namespace engine {

// A set of objects loaded and unloaded together.
class Scene final : public Referable {
 public:
  const std::string& Name() const { return name; }
  const std::vector<std::unique_ptr<Object>>& Roots() const { return roots; }
  Object& Create(std::string objectName, Object* parent = nullptr);
  Object* Find(std::string_view path) const;  // from a top-level object down: "Hub/Panel/Title"

 private:
  friend class Object;
  friend class Scenes;
  friend class Copier;
  explicit Scene(std::string name) : name(std::move(name)) {}
  std::string name;
  std::vector<std::unique_ptr<Object>> roots;
};

// All scenes of the running game. Several can be loaded at a time; what outlives them lives in one of its
// own.
class Scenes {
 public:
  Scenes();

  Scene& Add(std::string name);  // empty, beside those there are
  void Unload(Scene& scene);     // destroys its objects
  void UnloadAll();              // all but the lasting one
  Scene* Find(std::string_view name) const;
  Scene& Active();  // where Create without a parent puts things; made when there is none
  void SetActive(Scene& scene) { active = &scene; }
  Scene& Lasting() { return *lasting; }
  const std::vector<std::unique_ptr<Scene>>& All() const { return scenes; }

  Object* FindByPath(std::string_view path) const;  // in any scene
  template <class T>
  T* FindFirst(bool alsoInactive = false) const {
    for (const auto& scene : scenes) {
      for (const auto& root : scene->roots) {
        if (T* found = root->FindBelow<T>(alsoInactive)) return found;
      }
    }
    return nullptr;
  }

 private:
  friend class Component;
  friend class Object;
  void List(Component& component);
  void Bury(std::unique_ptr<Object> object) { dyingObjects.push_back(std::move(object)); }
  void BuryComponent(Component& component) { dyingComponents.push_back(&component); }
  void RunStarts();
  void RunHook(void (Component::*hook)(), bool Component::*wanted);
  void Free();
  void End();

  std::vector<std::unique_ptr<Scene>> scenes;
  Scene* lasting = nullptr;
  Ref<Scene> active;
  std::vector<Ref<Component>> starting;  // in the order in which they came into effect
  std::vector<Component*> living;        // those with frame hooks, in the order of their starts
  std::vector<std::unique_ptr<Object>> dyingObjects;
  std::vector<Component*> dyingComponents;
  Bag bag;
};

// Makes an object in the active scene, or below a parent.
Object& CreateObject(std::string name, Object* parent = nullptr);

}  // namespace engine
