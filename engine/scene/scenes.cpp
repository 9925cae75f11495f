/*
 * Carries components through the frame, from their start to their end. List queues a component in
 * starting, RunStarts moves it to living, and RunHook calls the frame hooks of those in living,
 * each from its loop phase. Destroyed objects and components wait in two burial lists until Free
 * runs their last hooks and lets go of them. The lasting scene stays at index 0 of the scene list,
 * which UnloadAll and Unload rely on.
 */
#include "engine/scene/scenes.h"

#include "engine/core/loop.h"
#include "engine/scene/hook.h"

namespace engine {

Object& Scene::Create(std::string objectName, Object* parent) {
  if (parent) return parent->AddChild(std::move(objectName));
  std::unique_ptr<Object> object(new Object(std::move(objectName)));
  Object& result = *object;
  result.scene = this;
  roots.push_back(std::move(object));
  // Comes last, so that the object already has its scene and its place in roots when its activity
  // changes.
  result.UpdateActivity();
  return result;
}

Object* Scene::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  for (const auto& root : roots) {
    if (root->Name() != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return root.get();
    // For "Hub/Panel/Title" the root must be "Hub" and the rest is "Panel/Title". When that fails,
    // a later root of the same name still gets its turn.
    if (Object* found = root->Child(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Scenes::Scenes() {
  scenes.emplace_back(new Scene("lasting"));
  lasting = scenes.front().get();
  Loop& loop = The<Loop>();
  bag += loop.On(Phase::Start, [this] { RunStarts(); });
  bag += loop.On(Phase::FixedStep, [this] { RunHook(&Component::OnFixedStep, &Component::wantsFixedStep); });
  bag += loop.On(Phase::Frame, [this] { RunHook(&Component::OnFrame, &Component::wantsFrame); });
  bag += loop.On(Phase::Late, [this] { RunHook(&Component::OnLateFrame, &Component::wantsLateFrame); });
  bag += loop.On(Phase::Free, [this] { Free(); });
  Context::Current().AtEnd(Ending::Scenes, [this] { End(); });
}

Scene& Scenes::Add(std::string name) {
  scenes.emplace_back(new Scene(std::move(name)));
  if (!active) active = scenes.back().get();
  return *scenes.back();
}

Scene& Scenes::Active() { return active ? *active : Add("main"); }

Scene* Scenes::Find(std::string_view name) const {
  for (const auto& scene : scenes) {
    if (scene->Name() == name && scene.get() != lasting) return scene.get();
  }
  return nullptr;
}

void Scenes::Unload(Scene& scene) {
  while (!scene.roots.empty()) scene.roots.back()->Destroy();
  if (&scene == lasting) return;
  // The reference is dead after this line. If this was the active scene, the Ref now reads as null
  // and the next line picks a successor, passing over the lasting scene at index 0.
  std::erase_if(scenes, [&](const auto& each) { return each.get() == &scene; });
  if (!active && scenes.size() > 1) active = scenes[1].get();
}

void Scenes::UnloadAll() {
  while (scenes.size() > 1) Unload(*scenes.back());
}

Object* Scenes::FindByPath(std::string_view path) const {
  for (const auto& scene : scenes) {
    if (Object* found = scene->Find(path)) return found;
  }
  return nullptr;
}

void Scenes::List(Component& component) {
  // The flag keeps a component from being queued twice. It stays set after the start, so a
  // component that is switched off and on again does not start anew.
  if (std::exchange(component.listed, true)) return;
  starting.emplace_back(&component);
}

void Scenes::RunStarts() {
  // What a start hook creates starts in the same frame, after those that were there before.
  for (size_t i = 0; i < starting.size(); ++i) {
    Component* component = starting[i].Get();
    if (!component) continue;
    if (!component->active) {
      component->listed = false;  // switched off before its first frame: listed again when it comes back
      continue;
    }
    component->started = true;
    living.push_back(component);
    engine::RunHook(*component, &Component::OnStarted);
  }
  starting.clear();
}

void Scenes::RunHook(void (Component::*hook)(), bool Component::*wanted) {
  const size_t count = living.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *living[i];
    if (component.active && component.*wanted && !component.HasEnded()) engine::RunHook(component, hook);
  }
}

void Scenes::Free() {
  std::erase_if(living, [](Component* component) {
    return component->HasEnded() ||
           !(component->wantsFixedStep || component->wantsFrame || component->wantsLateFrame);
  });
  auto end = [](Component& component) {
    // Clearing each flag before its hook means that a component buried both by itself and with its
    // tree ends only once.
    if (std::exchange(component.active, false)) engine::RunHook(component, &Component::OnDeactivated);
    if (std::exchange(component.created, false)) engine::RunHook(component, &Component::OnDestroyed);
  };
  auto endTree = [&](auto& self, Object& object) -> void {
    object.activeInLine = false;
    for (const auto& component : object.components) end(*component);
    for (const auto& child : object.children) self(self, *child);
  };
  // Removal hooks may destroy more.
  while (!dyingComponents.empty() || !dyingObjects.empty()) {
    // The lists are emptied first, so what the hooks bury goes into the next round and does not
    // disturb these loops.
    auto components = std::exchange(dyingComponents, {});
    auto objects = std::exchange(dyingObjects, {});
    for (Component* component : components) end(*component);
    for (const auto& object : objects) endTree(endTree, *object);
    for (Component* component : components) {
      std::erase_if(component->object->components, [&](const auto& each) { return each.get() == component; });
    }
    // living holds plain pointers, so components that the hooks ended must leave it before the
    // round that frees them.
    std::erase_if(living, [](Component* component) { return component->HasEnded(); });
  }
}

void Scenes::End() {
  do {  // removal hooks may make more objects
    UnloadAll();
    Unload(*lasting);
    Free();
  } while (scenes.size() > 1 || !lasting->roots.empty());
}

Object& CreateObject(std::string name, Object* parent) {
  return parent ? parent->AddChild(std::move(name)) : The<Scenes>().Active().Create(std::move(name));
}

}  // namespace engine
