#pragma once
#include "framework/core/feature.h"
#include "framework/meta_ui/drops/drop_items.h"

namespace Tovaru::GameCore::Features::Drops {

// Lengths are units of the interface, times are seconds of the game.
struct DropItemSystemConfiguration {
  float separationRadius = 50;
  float minPauseMoveSpeed = 10, maxPauseMoveSpeed = 15;  // while they hover
  int32_t maxItems = 15;                                 // in the air at once
  float pauseBetweenItems = 0.1f, appearTime = 0.3f, disappearTime = 0.6f;

  static void Fields(auto& self, auto& field) {
    field("separationRadius", self.separationRadius, {.min = 0});
    field("minPauseMoveSpeed", self.minPauseMoveSpeed);
    field("maxPauseMoveSpeed", self.maxPauseMoveSpeed);
    field("maxItems", self.maxItems, {.min = 0});
    field("pauseBetweenItems", self.pauseBetweenItems, {.min = 0});
    field("appearTime", self.appearTime, {.min = 0});
    field("disappearTime", self.disappearTime, {.min = 0});
  }
};

// Lets icons fly from where a reward appeared to its counter. The request's tag chooses the builder and the
// receiver; of several, the one registered last.
class DropItemSystem final : public engine::Component {
 public:
  static constexpr int32_t kConfiguredMost = -1;

  // Nothing flies without a builder and a receiver. A count that is given flies however many are in the air.
  void DropItem(const DropItemData& request, DropItemReceiver* receiver = nullptr,
                engine::Object* parent = nullptr, int32_t maxItemsAmount = kConfiguredMost,
                int32_t overrideItemsCount = 0);
  void ForceComplete();  // all land now
  int32_t AmountItems() const;
  bool HasRoom() const { return AmountItems() < config.maxItems; }  // in the air

  void RegisterReceiver(DropItemReceiver* receiver);
  void UnregisterReceiver(const DropItemReceiver* receiver);
  void RegisterViewBuilder(DropItemViewBuilder* builder);
  void UnregisterViewBuilder(const DropItemViewBuilder* builder);

  void SetConfiguration(const DropItemSystemConfiguration& next) { config = next; }
  void OnDestroyed() override { ForceComplete(); }

 private:
  DropItemViewBuilder* FindBuilder(const DropItemData& request) const;
  DropItemReceiver* FindReceiver(const DropItemData& request) const;
  AnimationSettings SettingsOf(const DropItemData& request, engine::Vec2 start, int32_t index,
                               int32_t count) const;
  engine::Tween Fly(DropItemView& view, const DropItemData& request, const AnimationSettings& settings,
                    engine::Vec2 goal);

  DropItemSystemConfiguration config;
  std::vector<engine::Ref<DropItemReceiver>> receivers;
  std::vector<engine::Ref<DropItemViewBuilder>> viewBuilders;
  std::vector<engine::Tween> flights;
};

// The topmost component of a template that the feature places under its root.
class DropItemSystemInstaller : public engine::Component {
 public:
  void Install(const std::string& systemTag);

  static void Fields(auto& self, auto& field) { field("system", self.system, {.optional = true}); }

 protected:
  virtual void PostInstall() { Destroy(); }

 private:
  engine::Ref<DropItemSystem> system;  // none in one that only brings builders
};

struct DropItemSystemFeatureConfig {
  bool enabled = true;
  DropItemSystemConfiguration configuration;
  std::string tag;                      // marks the system that is used
  std::vector<std::string> installers;  // templates

  static void Fields(auto& self, auto& field) {
    field("enabled", self.enabled);
    field("configuration", self.configuration);
    field("tag", self.tag);
    field("installers", self.installers);
  }
};

class DropItemSystemFeature final : public Feature {
 public:
  explicit DropItemSystemFeature(DropItemSystemFeatureConfig config)
      : Feature(FeatureDependencyType::DropItemSystem, "DropItemSystem Feature"), config(std::move(config)) {}

  DropItemSystem* System() const { return system.Get(); }  // none while it is not active
  bool IsActive() const { return bool(system); }
  engine::Object* DropItemSystemRoot() const { return root.Get(); }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  void Install(const std::string& address) const;

  DropItemSystemFeatureConfig config;
  engine::Ref<DropItemSystem> system;
  engine::Ref<engine::Object> root;
};

DropItemSystem* FindDropSystem();  // or none

void DeclareDrops();

}  // namespace Tovaru::GameCore::Features::Drops
