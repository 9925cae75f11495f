#include "engine/ecs/world.h"

namespace engine::ecs {

World::World() : store(std::make_shared<detail::Store>(*this)), shared(detail::TypeCount()) {
  Context::Current().Retain(store);  // handles may be asked until the very end
}

World::~World() {
  store->End();
  while (!sharedInOrder.empty()) sharedInOrder.pop_back();
}

}  // namespace engine::ecs
