#include "foundation/base/di.h"

#include "engine/core/log.h"

namespace Tovaru {

void CompositionRoot::Add(TypeKey type, void* instance) {
  if (instance) objectByType[type] = instance;
}

void CompositionRoot::Remove(TypeKey type, const void* instance) {
  auto at = objectByType.find(type);
  if (at != objectByType.end() && at->second == instance) objectByType.erase(at);
}

void* CompositionRoot::Find(TypeKey type) const {
  if (disposed) return nullptr;
  if (auto at = objectByType.find(type); at != objectByType.end()) return at->second;
  return dependency ? dependency->Find(type) : nullptr;
}

void CompositionRoot::SetDependency(CompositionRoot* root) {
  const std::string own = "\"" + tag + "\"";
  if (disposed) return engine::LogWarning("Can't set dependncy to Disposed CompositionRoot. Tag " + own);
  if (root == this) return engine::LogWarning("Can't set as dependency root as self. Tag " + own);
  if (!root || root->disposed) return engine::LogWarning("Can't set null or Disposed Root");
  // The whole line is asked, not only the direct children: a longer circle would make lookups endless.
  for (const CompositionRoot* at = root; at; at = at->dependency) {
    if (at != this) continue;
    return engine::LogWarning("Can't set as dependency own child. Tag " + own + ", DependencyTag \"" +
                              root->tag + "\"");
  }
  if (dependency) std::erase(dependency->childs, this);
  dependency = root;
  root->childs.push_back(this);
}

bool CompositionRoot::HasChild(const CompositionRoot* root) const {
  return std::find(childs.begin(), childs.end(), root) != childs.end();
}

void CompositionRoot::Dispose() {
  if (std::exchange(disposed, true)) return;
  objectByType.clear();
  for (CompositionRoot* child : std::exchange(childs, {})) child->dependency = nullptr;
  if (dependency) std::erase(std::exchange(dependency, nullptr)->childs, this);
}

CompositionRoot* DInjector::Find(std::string_view tag) const {
  auto at = std::find_if(roots.begin(), roots.end(), [&](const auto& root) { return root->Tag() == tag; });
  return at == roots.end() ? nullptr : at->get();
}

CompositionRoot* DInjector::CreateCompositionRoot(const std::string& tag) {
  if (Find(tag)) {
    engine::LogError("Create CompositionRoot with tag \"" + tag + "\" twice.");
    return nullptr;
  }
  CompositionRoot& root = *roots.emplace_back(std::make_unique<CompositionRoot>(tag));
  rootCreated.Raise(root);
  return &root;
}

CompositionRoot& DInjector::GetCompositionRoot(std::string_view tag) const {
  if (CompositionRoot* root = Find(tag)) return *root;
  throw std::out_of_range("There are no services under \"" + std::string(tag) + "\" yet");
}

void DInjector::DestroyCompositionRoot(CompositionRoot* root) {
  std::erase_if(roots, [&](const auto& each) { return each.get() == root; });
}

}  // namespace Tovaru
