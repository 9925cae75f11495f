/*
 * Loads templates by address and keeps one switched-off instance of each below an inactive root.
 * The map of tasks is both the store and the shared wait: a running or finished load is handed out
 * again.
 */
#include "game/battle/view/preload/template_shelf.h"

namespace Tovaru::Game {

using engine::Object;
using engine::Ref;

TemplateShelf::TemplateShelf(Object& container) : root(&container.AddChild("Templates")) {
  root->SetActive(false);
}

engine::Task<Ref<Object>> TemplateShelf::Load(const std::string& address) {
  const auto known = loads.find(address);
  if (known != loads.end() && !known->second.HasFailed()) return known->second;
  return loads[address] = Make(address, root);
}

engine::Task<Ref<Object>> TemplateShelf::Make(std::string address, Ref<Object> root) {
  const auto source = co_await engine::The<engine::Assets<engine::Template>>().Load(address);
  // The root can be destroyed during the load. Make is static and has its own reference, so it
  // does not touch the shelf after the wait.
  if (!root) throw engine::Cancelled();
  // The parent is already inactive, so the instance is not active even before the next line.
  Object& made = engine::Instantiate(*source, root.Get());
  made.SetActive(false);
  co_return &made;
}

}  // namespace Tovaru::Game
