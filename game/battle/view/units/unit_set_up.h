#pragma once
#include "foundation/base/di.h"
#include "foundation/base/object_pool.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/core/configs/units_view_config.h"

// What a view is given each time that it is bound to a unit.
namespace Tovaru::Game {

namespace Animation {
class IAnimationInitializer;
}

using UnitViewPool = ObjectPool<IUnitController>;

// Takes a view off the field. It acts once.
class IReleaseAction {
 public:
  virtual ~IReleaseAction() = default;
  virtual void Release(IUnitController& view) = 0;
};

class PoolRelease final : public IReleaseAction {
 public:
  explicit PoolRelease(engine::Ref<UnitViewPool> pool) : pool(std::move(pool)) {}
  void Release(IUnitController& view) override;

 private:
  engine::Ref<UnitViewPool> pool;  // none once it has acted
};

// For a view that came from no pool: it waits below a parent, switched off.
class TemplateRelease final : public IReleaseAction {
 public:
  explicit TemplateRelease(engine::Ref<engine::Object> parent) : parent(std::move(parent)) {}
  void Release(IUnitController& view) override;

 private:
  engine::Ref<engine::Object> parent;
  bool isRelease = false;
};

struct UnitTempState {
  engine::Ref<IUnitController> unitController;
  std::string id;  // of the kind of unit
  std::shared_ptr<IReleaseAction> releaseAction;
  LazyInject<ICamerasController> cameras;
  LazyInject<ITimeManager> time;

  float speed = 0;  // as it was last set
  std::optional<Entity> target;
  Vec3 targetPosition;  // where it walks
};

struct AnimTempState {
  const Animation::IAnimationInitializer* initializer = nullptr;
  std::shared_ptr<const RigInfo> rigInfo;
  std::string skinName;
};

namespace Components {
struct UnitBehaviourControllerData {  // a view, for an entity that is not its unit
  engine::Ref<IUnitController> unitController;
};
struct SpawnAniKey {  // how a unit enters the field
  std::string key;
  bool effectOn = false;
};
}  // namespace Components

}  // namespace Tovaru::Game
