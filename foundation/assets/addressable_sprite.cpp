/*
 * Resolves a picture's address through The<Assets<Sprite>>() and carries that address to and from
 * JSON, loading nothing while content is read.
 */
#include "foundation/assets/addressable_sprite.h"

using engine::Asset;
using engine::Assets;
using engine::Sprite;
using engine::Task;
using engine::The;

namespace Tovaru::AddressableSprites {

bool AddressableSprite::Exists() const {
  return sprite || (!name.empty() && The<Assets<Sprite>>().Exists(Address()));
}

Task<Asset<Sprite>> AddressableSprite::LoadAsync() const {
  // One return serves two cases: a sprite in memory is handed back as it is, and for a missing
  // picture `sprite` is empty, which is the promised none.
  if (sprite || !Exists()) return Task<Asset<Sprite>>::Done(sprite);
  return The<Assets<Sprite>>().Load(Address());
}

}  // namespace Tovaru::AddressableSprites

namespace engine {

void Codec<Tovaru::AddressableSprites::AddressableSprite>::Read(const Json& json, Value& value,
                                                                Reading& reading) {
  value = json.IsObject() ? Value(json["atlas"].AsText(), json["name"].AsText()) : Value(json.AsText());
  // An empty name is valid, and existence is only checked in strict reading.
  if (!reading.IsStrict() || value.name.empty() || value.Exists()) return;
  reading.Fail(json, "there is no picture \"" + value.Address() + "\"");
}

Json Codec<Tovaru::AddressableSprites::AddressableSprite>::Write(const Value& value) {
  if (value.atlas.empty()) return value.name;
  return Json::Object({{"atlas", value.atlas}, {"name", value.name}});
}

}  // namespace engine
