#pragma once
#include "engine/audio/clip.h"
#include "engine/render/sprite.h"
#include "engine/scene/templates.h"
#include "engine/skeletal/skeleton_data.h"

namespace Tovaru {

class IAddressableAsset {
 public:
  virtual ~IAddressableAsset() = default;
  virtual const std::string& AssetGUID() const = 0;
};

// What is done with a loaded asset that nobody wants any more. Most go by themselves with their last use.
template <class T>
void EndAsset(T&) {}
inline void EndAsset(engine::Ref<engine::Object>& instance) {
  if (instance) instance->Destroy();
}
inline void EndAsset(engine::Ref<engine::Scene>& scene) {
  if (scene) engine::The<engine::Scenes>().Unload(*scene);
}

// The address of something that its owner loads when it is needed and releases again. All who ask meanwhile
// share one load; when that fails or is cancelled all of them are told, and the next one tries again.
//
//   AddressableSceneObject view;                       // a field of a configuration: "battle/tower"
//   Ref<Object> tower = co_await view.LoadAsync();
//   view.Release();
//
// A release during a load waits for it, and whoever began that load gets a new one. After Dispose he gets a
// cancellation instead: the owner is going, and nothing stays behind. A copy has the address only.
template <class T>
class BaseAddressableAsset : public IAddressableAsset {
 public:
  BaseAddressableAsset() = default;
  BaseAddressableAsset(std::string address) : address(std::move(address)) {}
  BaseAddressableAsset(const BaseAddressableAsset& other) : IAddressableAsset(), address(other.address) {}
  // What is loaded stays when the address is the same.
  BaseAddressableAsset& operator=(const BaseAddressableAsset& other) {
    if (address == other.address) return *this;
    Dispose();
    address = other.address;
    return *this;
  }
  ~BaseAddressableAsset() override { Dispose(); }

  const std::string& AssetGUID() const override { return address; }
  bool HasAddress() const { return !address.empty(); }
  bool AssetExist() const { return state && state->asset; }

  engine::Task<T> LoadAsync(engine::CancelToken token = {}) {
    if (!state) state = std::make_shared<State>();
    return Load(state, Loader(), std::move(token));
  }
  engine::Task<> ReleaseAsync() { return Release(state); }
  void Release() { Release(state).Forget(); }
  void Dispose() {
    if (auto ending = std::exchange(state, nullptr)) ending->Dispose();
  }

 protected:
  using LoadFunction = std::function<engine::Task<T>(engine::CancelToken)>;
  virtual LoadFunction Loader() const = 0;  // what it returns may outlive this object

 private:
  struct State {
    std::shared_ptr<engine::Completion<T>> load;  // under way or done; none: unloaded
    T asset{};
    bool disposed = false;

    void Unload() {
      load = nullptr;
      T gone = std::exchange(asset, T{});
      EndAsset(gone);
    }
    void Dispose() {
      disposed = true;
      auto waiting = load;
      Unload();
      if (waiting) waiting->Cancel();
    }
  };

  static engine::Task<T> Load(std::shared_ptr<State> state, LoadFunction load, engine::CancelToken token) {
    while (true) {
      auto result = state->load;
      const bool begins = !result;
      if (begins) result = state->load = std::make_shared<engine::Completion<T>>();
      if (begins) {
        try {
          T asset = co_await load(std::move(token));
          if (state->load == result) {
            state->asset = asset;
          } else {
            EndAsset(asset);  // disposed meanwhile
          }
          result->Complete(std::move(asset));  // releases that waited run inside this call
        } catch (...) {
          if (state->load == result) state->load = nullptr;
          result->Fail(std::current_exception());
        }
      }
      T asset = co_await *result;
      if (state->load == result) co_return asset;
      if (state->disposed) throw engine::Cancelled();
      token = {};
    }
  }

  static engine::Task<> Release(std::shared_ptr<State> state) {
    if (!state || !state->load) co_return;
    auto result = state->load;
    if (!result->IsDone()) {
      try {
        co_await *result;
      } catch (const std::exception&) {
        co_return;  // whoever loads is told; there is nothing to release
      }
    }
    if (state->load == result) state->Unload();  // else another release was faster
  }

  std::string address;
  std::shared_ptr<State> state;
};

// A picture, sound, skeleton or configuration: whatever The<Assets<Kind>>() knows.
template <class Kind>
class AddressableAsset : public BaseAddressableAsset<engine::Asset<Kind>> {
  using Base = BaseAddressableAsset<engine::Asset<Kind>>;

 public:
  using Base::Base;

 protected:
  typename Base::LoadFunction Loader() const override {
    return [address = this->AssetGUID()](engine::CancelToken token) {
      return engine::OrCancelled(engine::The<engine::Assets<Kind>>().Load(address), std::move(token));
    };
  }
};
using AddressableSprite = AddressableAsset<engine::Sprite>;
using AddressableAudioClip = AddressableAsset<engine::audio::Clip>;
using AddressableSkeleton = AddressableAsset<engine::skeletal::SkeletonData>;

// A template. Each load makes a new instance, which the release destroys.
class AddressableSceneObject : public BaseAddressableAsset<engine::Ref<engine::Object>> {
 public:
  using BaseAddressableAsset::BaseAddressableAsset;

  // Where the next instance will be. One that exists already stays where it is.
  void SetParent(engine::Ref<engine::Object> next) { placement = {std::move(next), {}, {}}; }
  void SetParent(engine::Vec3 position, engine::Vec3 rotation, engine::Ref<engine::Object> next) {
    placement = {std::move(next), position, rotation};
  }

 protected:
  LoadFunction Loader() const override;

 private:
  struct Placement {
    engine::Ref<engine::Object> parent;
    std::optional<engine::Vec3> position;  // in the world
    engine::Vec3 rotation;
  };
  static engine::Task<engine::Ref<engine::Object>> Make(std::string address, Placement placement,
                                                        engine::CancelToken token);
  Placement placement;
};

enum class LoadSceneMode : int32_t { Single, Additive };

// A template that becomes a scene of its own; the release unloads it.
class AddressableSceneAsset : public BaseAddressableAsset<engine::Ref<engine::Scene>> {
 public:
  using BaseAddressableAsset::BaseAddressableAsset;

  // Of the next load: Single takes the place of all other scenes.
  void SetLoadSceneMode(LoadSceneMode mode) { sceneMode = mode; }

 protected:
  LoadFunction Loader() const override;

 private:
  static engine::Task<engine::Ref<engine::Scene>> Make(std::string address, LoadSceneMode mode,
                                                       engine::CancelToken token);
  LoadSceneMode sceneMode = LoadSceneMode::Single;
};

}  // namespace Tovaru

namespace engine {

// In files an asset stands by its address.
template <class Asset>
  requires std::is_base_of_v<Tovaru::IAddressableAsset, Asset>
struct Codec<Asset> {
  static std::string Expected() { return "address"; }
  static void Read(const Json& json, Asset& value, Reading&) { value = Asset(json.AsText()); }
  static Json Write(const Asset& value) { return value.AssetGUID(); }
};

}  // namespace engine
