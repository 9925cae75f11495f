#pragma once
#include "engine/render/sprite.h"
#include "engine/scene/component.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

// The name of a picture in the framework's atlas. Templates are told when the atlas has no such picture.
struct CoreSpriteName {
  std::string name;
  bool IsEmpty() const { return name.empty(); }
};

bool HasCoreAtlas();

// The picture that a widget waits for. Only the newest request is answered, and none once the widget has
// gone. A picture that cannot be had is logged, and answered as none.
class SpriteRequest {
 public:
  using Sprite = engine::Asset<engine::Sprite>;

  engine::Task<> Load(engine::Component& widget, engine::Task<Sprite> loading, Block<Sprite> show);
  void Load(engine::Component& widget, const CoreSpriteName& sprite, Block<Sprite> show);  // needs the atlas
  void Cancel() { newest = nullptr; }

 private:
  std::shared_ptr<Null> newest;
};

}  // namespace Tovaru::GameCore

namespace engine {

template <>
struct Codec<Tovaru::GameCore::CoreSpriteName> {
  static std::string Expected() { return "picture"; }
  static void Read(const Json& json, Tovaru::GameCore::CoreSpriteName& value, Reading& reading);
  static Json Write(const Tovaru::GameCore::CoreSpriteName& value) { return value.name; }
};

}  // namespace engine
