#pragma once
#include "engine/core/ref.h"
#include "foundation/assets/addressable_sprite.h"
#include "framework/ui/scaling/scales.h"

namespace Tovaru::Resolutor {

// Pictures by their names alone, wherever they come from.
class Atlas {
 public:
  using Sprite = engine::Asset<engine::Sprite>;
  using AddressableSprite = AddressableSprites::AddressableSprite;

  virtual ~Atlas() = default;
  virtual engine::Task<Sprite> Get(std::string name) = 0;  // none when there is no such picture
  virtual AddressableSprite GetAddressableSprite(const std::string& name) const = 0;
};

// Loads each picture when it is first asked for, and keeps it from then on.
class AddressableAtlas final : public Atlas {
 public:
  explicit AddressableAtlas(std::string pathFormat) : pathFormat(std::move(pathFormat)) {}  // "core/{0}"
  engine::Task<Sprite> Get(std::string name) override;
  AddressableSprite GetAddressableSprite(const std::string& name) const override;

 private:
  using Sprites = std::map<std::string, Sprite>;
  static engine::Task<Sprite> Load(std::shared_ptr<Sprites> sprites, std::string name,
                                   AddressableSprite address);
  std::string pathFormat;
  std::shared_ptr<Sprites> sprites = std::make_shared<Sprites>();
};

// Has the pictures that somebody put into it.
class EditableAtlas final : public Atlas {
 public:
  void AddSprite(const std::string& name, Sprite sprite) {  // in place of an earlier one
    if (sprite) sprites[name] = std::move(sprite);
  }
  engine::Task<Sprite> Get(std::string name) override { return engine::Task<Sprite>::Done(Find(name)); }
  AddressableSprite GetAddressableSprite(const std::string& name) const override { return Find(name); }

 private:
  Sprite Find(const std::string& name) const;
  std::map<std::string, Sprite> sprites;
};

}  // namespace Tovaru::Resolutor

namespace Tovaru::GameCore::Scaling {

// The pictures of the framework ("core") and of the game ("game"), and how large each of the two is shown:
//
//   if (auto atlas = The<UICache>().TakeAtlas("core")) ...
//   Task<Asset<Sprite>> loading = atlas->Get("toast_positive");
//
class UICache {
 public:
  using Atlas = std::shared_ptr<Resolutor::Atlas>;
  using Selector = engine::Ref<Resolutor::IScaleSelector>;

  void RegisterAtlas(const std::string& key, Atlas atlas) { atlases[key] = std::move(atlas); }
  void UnregisterAtlas(const std::string& key, const Atlas& atlas);  // unless another one has taken its place
  Atlas TakeAtlas(const std::string& key) const;

  void RegisterSelector(const std::string& key, Selector selector) { selectors[key] = std::move(selector); }
  Resolutor::IScaleSelector* TakeSelector(const std::string& key) const;

 private:
  std::map<std::string, Atlas> atlases;
  std::map<std::string, Selector> selectors;
};

}  // namespace Tovaru::GameCore::Scaling
