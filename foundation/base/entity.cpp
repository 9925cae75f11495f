/*
 * Issues ids for entities and marks copies with a fresh id and a title suffix.
 */
#include "foundation/base/entity.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/base/guid.h"

namespace Tovaru {

constexpr const char* kCloneSuffix = " (Clone)";

void Entity::GenerateId(bool force) {
  if (!id.empty() && !force) return;
  id = GuidUtils::Generate();
  engine::LogInfo("Created Entity: " + id);
}

void Entity::RemoveCloneSuffix() { title = engine::Replace(title, kCloneSuffix, ""); }

void MarkAsClone(Entity& copy) {
  // Forced, since the copy still carries its source's id and would equal it.
  copy.GenerateId(true);
  copy.title += kCloneSuffix;
}

}  // namespace Tovaru
