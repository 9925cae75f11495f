/*
 * Registers services by type in tagged roots and finds them along the chain of dependencies.
 * DInjector owns the roots, while entries are shared with the LazyInject members that cache them.
 * An entry is therefore emptied or refilled in place, and its holders notice at their next Get.
 */
#include "foundation/base/di.h"

#include "engine/core/log.h"

namespace Tovaru {

std::shared_ptr<const Service> DI::FindInCore(TypeKey type) {
  const DInjector& roots = engine::The<DInjector>();
  return roots.HasRootWithTag(DITag::core) ? roots.GetCompositionRoot(DITag::core).Find(type) : nullptr;
}

void CompositionRoot::Add(TypeKey type, void* instance, const engine::Referable* referable) {
  if (!instance) return;
  // Adding a type again reuses its entry, so whoever holds it sees the new object.
  std::shared_ptr<Service>& service = objectByType[type];
  if (!service) service = std::make_shared<Service>();
  *service = {instance};
  if (referable) service->life.emplace(referable);
}

void CompositionRoot::Remove(TypeKey type, const void* instance) {
  auto at = objectByType.find(type);
  // The comparison keeps the late token of a replaced service from removing its successor. The
  // emptied entry stays in the map for a later Add.
  if (at != objectByType.end() && at->second->instance == instance) *at->second = {};
}

std::shared_ptr<const Service> CompositionRoot::Find(TypeKey type) const {
  if (disposed) return nullptr;
  // An entry whose object has ended counts as a miss, and the search goes on in the dependency.
  if (auto at = objectByType.find(type); at != objectByType.end() && at->second->Get()) return at->second;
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
  // Without leaving the former parent first, its Dispose would later cut this root off from the
  // new one.
  if (dependency) std::erase(dependency->childs, this);
  dependency = root;
  root->childs.push_back(this);
}

bool CompositionRoot::HasChild(const CompositionRoot* root) const {
  return std::find(childs.begin(), childs.end(), root) != childs.end();
}

void CompositionRoot::Dispose() {
  // The destructor calls this again after an explicit Dispose, so the second run must do nothing.
  if (std::exchange(disposed, true)) return;
  for (auto& [type, service] : std::exchange(objectByType, {})) *service = {};
  // Parents and children know each other by plain pointers, so both directions are cut before this
  // root goes.
  for (CompositionRoot* child : std::exchange(childs, {})) child->dependency = nullptr;
  if (dependency) std::erase(std::exchange(dependency, nullptr)->childs, this);
}

void* DInjector::Find(const engine::Wanted& service) const {
  const CompositionRoot* core = Find(DITag::core);
  // The<T>() can also reach roots that "core" depends on, since this search follows dependencies.
  const auto found = core ? core->Find(service.type) : nullptr;
  return found ? found->Get() : nullptr;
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
  // The root is already in the list, so listeners can find it by its tag.
  rootCreated.Raise(root);
  return &root;
}

CompositionRoot& DInjector::GetCompositionRoot(std::string_view tag) const {
  if (CompositionRoot* root = Find(tag)) return *root;
  throw std::out_of_range("There are no services under \"" + std::string(tag) + "\" yet");
}

void DInjector::DestroyCompositionRoot(CompositionRoot* root) {
  // Erasing runs the destructor, which disposes the root; an unknown pointer changes nothing.
  std::erase_if(roots, [&](const auto& each) { return each.get() == root; });
}

}  // namespace Tovaru
