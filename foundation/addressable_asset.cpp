/*
 * Loads a template by its address and puts an instance of it into the scene, under the wanted
 * parent and, if given, at a fixed place.
 */
#include "foundation/addressable_asset.h"

using engine::Object;
using engine::Ref;
using engine::Task;

namespace Tovaru {

AddressableSceneObject::LoadFunction AddressableSceneObject::Loader() const {
  // Captures copies, so the function needs nothing from this object later, and a placement changed
  // afterwards does not affect it.
  return [address = AssetGUID(), placement = placement](engine::CancelToken token) {
    return Make(address, placement, std::move(token));
  };
}

Task<Ref<Object>> AddressableSceneObject::Make(std::string address, Placement placement,
                                               engine::CancelToken token) {
  using Template = engine::Asset<engine::Template>;
  Task<Template> loading =
      engine::OrCancelled(engine::The<engine::Assets<engine::Template>>().Load(address), token);
  Template source = co_await loading;
  Object& made = engine::Instantiate(*source, placement.parent.Get());
  // Without a position the rotation is ignored as well.
  if (placement.position) {
    made.SetRotation(placement.rotation);
    made.SetPosition(*placement.position);
  }
  co_return Ref<Object>(&made);
}

}  // namespace Tovaru
