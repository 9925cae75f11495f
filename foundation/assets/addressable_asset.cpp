/*
 * Supplies the loading steps for the two kinds of asset that become something live: an object made
 * from a template, and a scene filled from one. Each Loader copies the address and settings into a
 * function, and that function runs a static coroutine, so a load under way does not depend on its
 * owner.
 */
#include "foundation/assets/addressable_asset.h"

using engine::Asset;
using engine::Assets;
using engine::Object;
using engine::Ref;
using engine::Scene;
using engine::Task;
using engine::Template;
using engine::The;

namespace Tovaru {

AddressableSceneObject::LoadFunction AddressableSceneObject::Loader() const {
  return [address = AssetGUID(), placement = placement](engine::CancelToken token) {
    return Make(address, placement, std::move(token));
  };
}

Task<Ref<Object>> AddressableSceneObject::Make(std::string address, Placement placement,
                                               engine::CancelToken token) {
  Asset<Template> source = co_await engine::OrCancelled(The<Assets<Template>>().Load(address), token);
  Object& made = engine::Instantiate(*source, placement.parent.Get());
  // The one-argument SetParent leaves the position empty, and then the instance keeps the
  // transform it was made with.
  if (placement.position) {
    made.SetRotation(placement.rotation);
    made.SetPosition(*placement.position);
  }
  co_return Ref<Object>(&made);
}

AddressableSceneAsset::LoadFunction AddressableSceneAsset::Loader() const {
  return [address = AssetGUID(), mode = sceneMode](engine::CancelToken token) {
    return Make(address, mode, std::move(token));
  };
}

Task<Ref<Scene>> AddressableSceneAsset::Make(std::string address, LoadSceneMode mode,
                                             engine::CancelToken token) {
  Asset<Template> source = co_await engine::OrCancelled(The<Assets<Template>>().Load(address), token);
  engine::Scenes& scenes = The<engine::Scenes>();
  // Comes after the awaited load, so a load that throws leaves the other scenes in place.
  if (mode == LoadSceneMode::Single) scenes.UnloadAll();
  Scene& scene = scenes.Add(address);
  Ref<Scene> active = &scenes.Active();
  scenes.SetActive(scene);  // so that its objects come into it
  engine::Instantiate(*source);
  // The new scene is active only while it is being filled; afterwards the one that was active
  // before takes over again, if it still exists.
  if (active) scenes.SetActive(*active);
  co_return Ref<Scene>(&scene);
}

}  // namespace Tovaru
