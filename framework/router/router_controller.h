#pragma once
#include "framework/router/rout_container.h"

namespace Tovaru::Managers::Router {

// Holds the screens that are loaded, and keeps touches away when told to.
class RouterController final : public engine::Component {
 public:
  engine::Task<RoutRef> GetOrCreateContainer(RoutKey key, const RoutData& data, int32_t sortOrder);
  void SetUserControlState(bool state);
  void SetBufferData(const RoutBufferData& data) { buffer = data; }
  // Says which screens may not go, though they were left: those that a back press returns to.
  void SetKeeper(std::function<bool(const RoutRef&)> next) { isNeeded = std::move(next); }
  void UnloadRouts();

  void OnFrame() override;

  static void Fields(auto& self, auto& field) { field("lockUserControlArea", self.lockUserControlArea); }

 private:
  struct Entry {
    RoutKey key;
    std::unique_ptr<AddressableSceneObject> asset;
    RoutRef container;
  };
  Entry* Find(const RoutKey& key);

  engine::Ref<engine::Object> lockUserControlArea;  // lies over everything and takes the touches
  std::vector<Entry> routs;
  RoutBufferData buffer;
  std::function<bool(const RoutRef&)> isNeeded;
  int64_t lastCheckTime = 0;
};

}  // namespace Tovaru::Managers::Router
