#pragma once
#include "engine/core/task.h"
#include "engine/scene/object.h"
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"

// Effects, sounds and music by the names that skills and code know them by: content/config/fx.json.
namespace Tovaru::Game {

// Templates or sounds, of which one is taken by chance. In a file it may also be one name, or a list of them.
struct FXContainer {
  // "" when there is none. It leaves the game's own source of chance alone: show decides no battle.
  std::string Pick() const;

  static void Fields(auto& self, auto& field) {
    field("assets", self.assets, {.required = true});
    field("isScaleByDirection", self.isScaleByDirection);
    field("isRotationByDirection", self.isRotationByDirection);
  }

  std::vector<std::string> assets;
  bool isScaleByDirection = false;     // a projectile is mirrored when it flies to the left
  bool isRotationByDirection = false;  // and points where it flies
};

// What was taken out of a container.
struct FXChoice {
  std::string asset;
  bool isScaleByDirection = false, isRotationByDirection = false;
};

// Something to see or to hear, by its id.
struct FXPreset {
  virtual ~FXPreset() = default;
  virtual std::vector<std::string> Templates() const { return {}; }  // all that are made before a battle

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("title", self.title);
    field("generateKey", self.generateKey);
  }

  std::string id, title;
  bool generateKey = false;  // code asks for its templates by its id
};

// All that is seen of one kind of attack. What it has chosen once, it keeps.
class AttackFXPreset final : public FXPreset {
 public:
  const FXChoice& Shot() const { return shot.Choice(); }
  const FXChoice& Hit() const { return hit.Choice(); }
  const FXChoice& PlayerProjectile() const { return playerProjectile.Choice(); }
  const FXChoice& EnemyProjectile() const { return enemyProjectile.Choice(); }
  std::vector<std::string> Templates() const override;

  static void Fields(auto& self, auto& field) {
    field("shot", self.shot.container);
    field("hit", self.hit.container);
    field("playerProjectile", self.playerProjectile.container);
    field("enemyProjectile", self.enemyProjectile.container);
  }

 private:
  struct Slot {
    const FXChoice& Choice() const;
    FXContainer container;
    mutable FXChoice chosen;
  };
  Slot shot, hit, playerProjectile, enemyProjectile;
};

// What is seen when somebody dies.
struct DeathFXPreset final : FXPreset {
  std::vector<std::string> Templates() const override { return death.assets; }

  static void Fields(auto& self, auto& field) { field("death", self.death, {.required = true}); }
  FXContainer death;
};

// Something that is seen for a moment.
struct VFXPreset final : FXPreset {
  std::vector<std::string> Templates() const override { return asset.assets; }
  engine::Task<> Preload(engine::Ref<engine::Object> parent) const;  // makes one of them there

  static void Fields(auto& self, auto& field) { field("asset", self.asset, {.required = true}); }
  FXContainer asset;
};

// A piece of music.
struct MusicPreset final : FXPreset {
  static void Fields(auto& self, auto& field) {
    field("asset", self.asset, {.required = true});
    field("volume", self.volume, {.min = 0, .max = 1});
  }
  FXContainer asset;
  float volume = 1;
};

// A sound.
struct SFXPreset final : FXPreset {
  bool HasAsset() const { return !asset.assets.empty(); }

  static void Fields(auto& self, auto& field) { field("asset", self.asset, {.required = true}); }
  FXContainer asset;
};

// Effects, sounds and music by the names that skills and code know them by.
struct FXConfig : Providers::Configs::BaseConfig {
  // The first one of that kind with the id, or none.
  template <class TPreset>
  const TPreset* Find(std::string_view id) const {
    for (const auto& preset : presets) {
      const auto* found = preset && preset->id == id ? dynamic_cast<const TPreset*>(preset.get()) : nullptr;
      if (found) return found;
    }
    return nullptr;
  }

  static void Fields(auto& self, auto& field) {
    field("defaultMusicKey", self.defaultMusicKey);
    field("presets", self.presets);
  }

  MusicKey defaultMusicKey;  // plays until another is asked for
  std::vector<std::shared_ptr<const FXPreset>> presets;
};

void DeclareFXConfig();

}  // namespace Tovaru::Game

template <>
struct engine::Codec<Tovaru::Game::FXContainer> {
  static std::string Expected() { return "address, or a list of them"; }
  static void Read(const Json& json, Tovaru::Game::FXContainer& value, Reading& reading);
  static Json Write(const Tovaru::Game::FXContainer& value);
};
