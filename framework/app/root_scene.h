#pragma once
#include "engine/scene/component.h"
#include "engine/ui/element.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore {

// What whoever starts the program wants otherwise than the content says it.
struct GCConfigChanges {
  std::vector<Block<GCConfig&>> all;
};

// Builds all features when the root scene comes up. Its object and all below it stay for the whole run.
class GCBehaviour final : public engine::Component {
 public:
  const std::vector<engine::Ref<IStartCache>>& WaitingCache() const { return waitingCache; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("waitingCache", self.waitingCache);
    field("quitScene", self.quitScene);
  }

 private:
  std::vector<engine::Ref<IStartCache>> waitingCache;  // must be ready before the features start
  std::string quitScene;                               // a template; the last thing that the player sees
};

// The places of the framework's screens, from the lowest to the highest.
class CoreCanvasController final : public engine::Component {
 public:
  engine::Ref<engine::Object> GameRoot, ClansRoot, CoreRoot, DropItemSystemsRoot, AlertsRoot,
      NotificationController;

  PanelRootData GameRootData() const { return Data(GameRoot); }
  PanelRootData ClansRootData() const { return Data(ClansRoot); }
  PanelRootData CoreRootData() const { return Data(CoreRoot); }

  static void Fields(auto& self, auto& field) {
    field("gameRoot", self.GameRoot);
    field("clansRoot", self.ClansRoot);
    field("coreRoot", self.CoreRoot);
    field("dropItemSystemsRoot", self.DropItemSystemsRoot);
    field("alertsRoot", self.AlertsRoot);
    field("notificationController", self.NotificationController);
  }

 private:
  static PanelRootData Data(const engine::Ref<engine::Object>& root) {
    return {root, root ? root->Find<engine::ui::Group>() : nullptr};
  }
};

}  // namespace Tovaru::GameCore
