#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

void RelatedEntities::Add(Entity entity) {
  Remove({});  // who stands for long would else remember every timer and every blow
  if (std::find(entities.begin(), entities.end(), entity) == entities.end()) entities.push_back(entity);
}

void RelatedEntities::Remove(Entity entity) {
  std::erase_if(entities, [&](Entity each) { return each == entity || !each.IsAlive(); });
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

namespace {

// Whoever is marked already is not walked again, so that a circle ends.
void MarkRelated(const RelatedEntities& owner) {
  for (Entity entity : owner.entities) {
    if (!entity.IsAlive() || entity.Has<Destroy>()) continue;
    entity.Add<Destroy>();
    if (const auto* related = entity.TryGet<RelatedEntities>()) MarkRelated(*related);
  }
}

}  // namespace

void RelatedEntitiesSystem::Run() {
  for (auto owner : owners) MarkRelated(owner.Get<RelatedEntities>());
}

void DestroySystem::Run() {
  for (Entity entity : marked) entity.Destroy();
}

}  // namespace Tovaru::Game::Systems
