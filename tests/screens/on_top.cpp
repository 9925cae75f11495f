/*
 * Tells whether a screen is the topmost by looking for objects with the root name and first
 * component type of its template, then comparing them with the barrier that engine::sight finds.
 */
#include "tests/screens/on_top.h"

#include "engine/scene/templates.h"
#include "engine/testing/sight.h"

namespace app {

using engine::The;

bool IsOnTop(const engine::Driver& driver, const std::string& screen) {
  const auto source = The<engine::Assets<engine::Template>>().LoadNow(screen);
  const engine::ComponentTypes& types = The<engine::ComponentTypes>();
  const auto* type = types.Find(source->tree["components"][0]["type"].Text());
  auto isOfType = [&](auto& component) { return types.Of(*component) == type; };
  const engine::Object* barrier = engine::sight::FindBarrier();
  for (const engine::Object* root : driver.FindAll(source->tree["name"].Text())) {
    // Other objects may share the name, so the component type has to match too.
    if (std::none_of(root->Components().begin(), root->Components().end(), isOfType)) continue;
    // One match is enough. A barrier below the root itself does not count against it; otherwise
    // the root has to be drawn above the barrier.
    if (!barrier || barrier->IsBelow(*root) || engine::sight::IsDrawnAbove(*root, *barrier)) return true;
  }
  return false;
}

}  // namespace app
