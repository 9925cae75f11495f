#pragma once
#include "engine/scene/templates.h"

namespace Tovaru::CustomPool {

// Instances of many prototypes, for everything that flies about in a battle. What a view makes of one kind is
// for an ObjectPool.
//
//   Object& spark = pools->SpawnObject(prototype, position, {}, container, true);
//   ...
//   pools->ReleaseObject(&spark);
//
// Free instances are switched off and wait below an object that outlives scenes. They are handed out in
// turn, in the order of their making, so that one that was just released rests.
class PoolManager {
 public:
  using IsOffered = void;

  PoolManager();
  engine::Object* Root() const { return root.Get(); }

  // Makes instances in advance, until there are so many.
  void WarmPool(engine::Object& prototype, int32_t count);
  // Place and rotation are those of the world.
  engine::Object& SpawnObject(engine::Object& prototype, engine::Vec3 position, engine::Vec3 rotation,
                              engine::Object* parent, bool isActivate);
  engine::Object& SpawnObject(engine::Object& prototype, bool isActivate) {
    return SpawnObject(prototype, {}, {}, nullptr, isActivate);
  }
  // False for what did not come from here, which is switched off all the same, and for what has been
  // destroyed.
  bool ReleaseObject(engine::Ref<engine::Object> instance);
  void DeactiveObject(engine::Object& instance);  // out of sight, but still in use

  // Destroys all instances of a prototype, those in use too. An instance also stands for its prototype.
  void ClearObjects(const engine::Object* object);
  void ClearAllObjectsFromPool();

  size_t GetCountSize(const engine::Object& prototype) const;
  size_t GetAllCountSize() const;
  void PrintStatus() const;

 private:
  struct Pool {
    struct Slot {
      engine::Ref<engine::Object> instance;
      bool isUsed = false;
    };
    ~Pool() { DestroyFree(); }
    void DestroyFree();
    std::optional<size_t> NextFree();
    engine::Ref<engine::Object> prototype;
    std::vector<Slot> slots;
    size_t last = 0;  // where the search ended
    size_t used = 0;
  };
  struct InUse {
    engine::Ref<engine::Object> instance;
    std::shared_ptr<Pool> pool;
    size_t slot = 0;
    void Free() const;
  };
  std::shared_ptr<Pool>& PoolOf(engine::Object& prototype);
  engine::Object& Make(engine::Object& prototype) const;
  std::shared_ptr<Pool> Find(const engine::Object* object) const;

  engine::Instance root;
  std::unordered_map<const engine::Object*, std::shared_ptr<Pool>> pools;
  std::unordered_map<const engine::Object*, InUse> inUse;
};

}  // namespace Tovaru::CustomPool
