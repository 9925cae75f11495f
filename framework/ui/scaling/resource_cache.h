#pragma once
#include "engine/core/reactive.h"
#include "engine/scene/component.h"
#include "framework/core/tqgc.h"
#include "framework/ui/bundles/bundles.h"
#include "framework/ui/scaling/atlas.h"

namespace Tovaru::GameCore::Scaling {

enum class CacheState : int32_t { InitializeFailed = -1, NotInitiated = 0, Initialising, Initialized };

// Pictures that have to be ready before the features start. It stands in the root scene, with a scaler that
// has the same key.
class ResourceCache : public engine::Component, public IStartCache {
 public:
  const engine::Observable<CacheState>& State() const { return state; }
  const std::string& ErrorMessage() const { return errorMessage; }
  engine::Task<std::string> Initialize() final;

  void OnCreated() override;
  void OnDestroyed() override;

  static void Fields(auto& self, auto& field) { field("key", self.key); }

 protected:
  explicit ResourceCache(std::string key) : key(std::move(key)) {}
  virtual std::shared_ptr<Resolutor::Atlas> MakeAtlas() = 0;
  virtual engine::Task<> Load(Resolutor::Scale) { return {}; }  // throws what went wrong
  std::string key;

 private:
  static engine::Task<std::string> Run(engine::Ref<ResourceCache> self);
  engine::Property<CacheState> state;
  std::string errorMessage;
  engine::Task<std::string> running;
  std::shared_ptr<Resolutor::Atlas> atlas;
};

// The pictures of the framework, which are loaded one by one when they are wanted.
class CoreCache final : public ResourceCache {
 public:
  CoreCache() : ResourceCache("core") {}

  static void Fields(auto& self, auto& field) {
    ResourceCache::Fields(self, field);
    field("pathTemplate", self.pathTemplate);
  }

 private:
  std::shared_ptr<Resolutor::Atlas> MakeAtlas() override;
  std::string pathTemplate = "core/{0}";
};

// The pictures of the game, out of one bundle for each scale.
class GameCache final : public ResourceCache {
 public:
  GameCache() : ResourceCache("game") {}

  static void Fields(auto& self, auto& field) {
    ResourceCache::Fields(self, field);
    field("atlasPathTemplate", self.atlasPathTemplate);
    field("storage", self.storage, {.required = true});
  }

 private:
  struct StorageItem {
    Resolutor::Scale scale = Resolutor::Scale::x2;
    Bundler::BundleInfo info;

    static void Fields(auto& self, auto& field) {
      field("scale", self.scale);
      field("info", self.info);
    }
  };
  std::shared_ptr<Resolutor::Atlas> MakeAtlas() override { return atlas; }
  engine::Task<> Load(Resolutor::Scale scale) override;
  static engine::Task<> Fill(engine::Ref<GameCache> self, Bundler::BundleInfo info, std::string folder);

  std::string atlasPathTemplate = "atlases/{0}/";
  std::vector<StorageItem> storage;  // the first one also serves scales that have none
  std::shared_ptr<Resolutor::EditableAtlas> atlas = std::make_shared<Resolutor::EditableAtlas>();
  // Held so that its pictures can be drawn anew when the window changes.
  engine::Asset<engine::Bundle> bundle;
};

}  // namespace Tovaru::GameCore::Scaling
