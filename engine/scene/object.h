#pragma once
#include "engine/core/geometry.h"
#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"

namespace engine {

class Scene;

// A node of a scene: a name, a place, components and children. Parents own their children.
//
//   Object& hero = scene.Create("Hero");
//   hero.SetPosition({0, 2});
//   hero.Add<Walker>().speed = 3;
//
class Object final : public Referable {
 public:
  const std::string& Name() const { return name; }
  void SetName(std::string value) { name = std::move(value); }
  const std::string& Tag() const { return tag; }
  void SetTag(std::string value) { tag = std::move(value); }

  // ---- Family ----
  Object* Parent() const { return parent; }
  Object& Root();
  Scene* GetScene() const;
  const std::vector<std::unique_ptr<Object>>& Children() const { return children; }
  Object& Child(size_t index) const { return *children.at(index); }
  Object* Child(std::string_view path) const;  // "Box/Title"; none when there is none
  Object& AddChild(std::string name);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);       // beyond the end: last
  bool IsBelow(const Object& other) const;  // also true for the object itself
  std::string Path() const;                 // "root/box/title"

  // Keeps what it looks like in its new parent's terms, or in the world's. No parent: the top level of its
  // scene.
  void SetParent(Object* next, bool keepWorldPlacement = false);
  void KeepAcrossScenes();  // moves it to the top level; it outlives the loading of scenes

  // ---- Activity ----
  bool IsSwitchedOn() const { return switchedOn; }  // its own switch
  bool IsActive() const;                            // on in its whole line
  void SetActive(bool on);
  void Destroy();  // reads as none at once; its hooks run and it is freed after the frame

  // ---- Components ----
  template <class T, class... Args>
  T& Add(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    T& result = *component;
    Attach(std::move(component));
    return result;
  }
  Component& Attach(std::unique_ptr<Component> component);

  // By type or interface; none when there is none.
  template <class T>
  T* Find() const {
    for (const auto& component : components) {
      if (component->HasEnded()) continue;
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  T& Get() const {
    if (T* found = Find<T>()) return *found;
    Missing();
  }
  template <class T>
  T& GetOrAdd() {
    if (T* found = Find<T>()) return *found;
    return Add<T>();
  }
  template <class T>
  T* FindAbove() const {  // here or in the nearest ancestor
    for (const Object* at = this; at; at = at->parent) {
      if (T* found = at->Find<T>()) return found;
    }
    return nullptr;
  }
  template <class T>
  T* FindBelow(bool alsoInactive = false) const {  // here or below, parents before children
    std::vector<T*> found;
    Collect(found, alsoInactive, true);
    return found.empty() ? nullptr : found.front();
  }
  template <class T>
  std::vector<T*> AllBelow(bool alsoInactive = false) const {
    std::vector<T*> found;
    Collect(found, alsoInactive, false);
    return found;
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // ---- Place ----
  // Depth (z) only sorts. Turns about x and y show as a squeeze, past 90 degrees as a mirror image.
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  Vec3 Rotation() const { return rotation; }  // degrees
  void SetRotation(Vec3 degrees);
  void SetRotation(float degrees) { SetRotation(Vec3{rotation.x, rotation.y, degrees}); }
  Vec3 Scale() const { return scale; }
  void SetScale(Vec3 factors);
  void SetScale(float factor) { SetScale(Vec3{factor, factor, factor}); }
  Vec3 Position() const;  // in the world
  void SetPosition(Vec3 position);
  const Affine& ToWorld() const;
  float Depth() const;  // z in the world

  // The rectangle of something in the user interface; see rect_transform.h.
  bool HasRect() const { return rect != nullptr; }
  RectTransform& Rect() const;
  RectTransform& GetOrAddRect();

 private:
  friend class Component;
  friend class RectTransform;
  friend class Scene;
  friend class Scenes;
  friend class Copier;
  friend class Maker;
  explicit Object(std::string name) : name(std::move(name)) {}

  std::unique_ptr<Object> Release();  // from its parent or scene
  void Adopt(std::unique_ptr<Object> child, size_t index);
  void Moved();
  void Resized();  // its rectangle, and with it those below that stretch
  void Tell(Reshape what);
  void Place() const;
  void UpdateActivity();
  void CreateComponents();
  void ActivateComponents();
  void DeactivateComponents();
  void EndTree();
  void StopRoutines();
  [[noreturn]] void Missing() const;

  template <class T>
  void Collect(std::vector<T*>& found, bool alsoInactive, bool onlyFirst) const {
    if (!alsoInactive && !switchedOn) return;
    for (const auto& component : components) {
      if (component->HasEnded()) continue;
      if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
      if (onlyFirst && !found.empty()) return;
    }
    for (const auto& child : children) {
      child->Collect(found, alsoInactive, onlyFirst);
      if (onlyFirst && !found.empty()) return;
    }
  }

  std::string name, tag;
  Object* parent = nullptr;
  Scene* scene = nullptr;  // of a top-level object
  std::vector<std::unique_ptr<Object>> children;
  std::vector<std::unique_ptr<Component>> components;
  bool switchedOn = true;
  bool activeInLine = false;  // as its components were last told

  Vec3 localPosition;  // with a rectangle: follows from it
  Vec3 rotation;
  Vec3 scale{1, 1, 1};
  std::unique_ptr<RectTransform> rect;
  mutable bool placed = false;
  mutable Affine world;
  mutable float worldDepth = 0;
};

}  // namespace engine
