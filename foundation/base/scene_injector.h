#pragma once
#include "engine/scene/component.h"
#include "foundation/base/di.h"

namespace Tovaru {

// Something that a scene or a configuration file brings into the service locator.
class IInjectable {
 public:
  virtual ~IInjectable() = default;
  virtual engine::Subscription AddTo(CompositionRoot& root) = 0;  // until the token ends
};

// class RouterConfig : public Injectable<RouterConfig> { ... };   found by FindThe<RouterConfig>()
template <class T>
class Injectable : public IInjectable {
 public:
  engine::Subscription AddTo(CompositionRoot& root) override {
    return DI::Offer<T>(static_cast<T*>(this), root.Tag());
  }
};

// Adds what it lists to the root with its tag at the moment when that root is created; a later one of the
// same type takes the place of an earlier one. What it added goes with it.
class SceneInjector final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("behaviours", self.behaviours);
    field("scriptables", self.scriptables);
    field("injectTag", self.injectTag);
  }

 private:
  std::vector<engine::Ref<IInjectable>> behaviours;       // components
  std::vector<std::shared_ptr<IInjectable>> scriptables;  // records by their type
  std::string injectTag = DITag::core;
};

// Marks an object whose injector its scene relies on: it sees to it that there is one, and goes.
class SceneTag : public engine::Component {
 public:
  void OnCreated() final;

 protected:
  SceneTag() = default;
};

}  // namespace Tovaru
