/*
 * Answers requests for pictures by name and keeps the registry where atlases and scale selectors
 * are found by key. One kind of atlas loads from a formatted address on first request, the other
 * has just what was put into it. Registry lookups give null for an unknown key, so callers test
 * the result.
 */
#include "framework/ui/scaling/atlas.h"

#include "engine/core/format.h"

using engine::Task;

namespace Tovaru::Resolutor {

Task<Atlas::Sprite> AddressableAtlas::Get(std::string name) {
  if (auto known = sprites->find(name); known != sprites->end()) return Task<Sprite>::Done(known->second);
  return Load(sprites, name, GetAddressableSprite(name));
}

// Static, with the map shared and the name copied, so that a load under way can finish after its
// atlas is gone.
Task<Atlas::Sprite> AddressableAtlas::Load(std::shared_ptr<Sprites> sprites, std::string name,
                                           AddressableSprite address) {
  Sprite sprite = co_await address.LoadAsync();
  sprites->emplace(name, sprite);  // none: it is not looked for again
  co_return sprite;
}

AddressableSprites::AddressableSprite AddressableAtlas::GetAddressableSprite(const std::string& name) const {
  return engine::Format(pathFormat, name);
}

Atlas::Sprite EditableAtlas::Find(const std::string& name) const {
  auto known = sprites.find(name);
  return known == sprites.end() ? nullptr : known->second;
}

}  // namespace Tovaru::Resolutor

namespace Tovaru::GameCore::Scaling {

void UICache::UnregisterAtlas(const std::string& key, const Atlas& atlas) {
  // Comparing first keeps a newer atlas under the same key when the one it replaced goes late.
  if (TakeAtlas(key) == atlas) atlases.erase(key);
}

UICache::Atlas UICache::TakeAtlas(const std::string& key) const {
  auto known = atlases.find(key);
  return known == atlases.end() ? nullptr : known->second;
}

Resolutor::IScaleSelector* UICache::TakeSelector(const std::string& key) const {
  auto known = selectors.find(key);
  return known == selectors.end() ? nullptr : known->second.Get();
}

}  // namespace Tovaru::GameCore::Scaling
