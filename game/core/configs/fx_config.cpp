/*
 * Draws one asset at random from a container and reads and writes such containers as JSON. Attack
 * presets keep their first draw, while preloading a VFX preset draws anew on each call. All draws
 * share one generator, so each shifts those after it.
 */
#include "game/core/configs/fx_config.h"

#include "engine/core/random.h"
#include "engine/scene/templates.h"

namespace Tovaru::Game {

namespace {

// A type of its own gets its own instance from The, apart from the game's.
struct PresetRandom : engine::Random {
  PresetRandom() : Random(1) {}
};

// The parent may vanish while the load is awaited, so it is checked only afterwards.
engine::Task<> MakeBelow(std::string address, engine::Ref<engine::Object> parent) {
  if (address.empty()) co_return;
  const auto source = co_await engine::The<engine::Assets<engine::Template>>().Load(address);
  if (parent) engine::Instantiate(*source, parent.Get());
}

}  // namespace

std::string FXContainer::Pick() const {
  return assets.empty() ? "" : assets[size_t(engine::The<PresetRandom>().Range(0, int32_t(assets.size())))];
}

// An empty asset means nothing is drawn yet; an empty container therefore asks again each time.
const FXChoice& AttackFXPreset::Slot::Choice() const {
  if (chosen.asset.empty())
    chosen = {container.Pick(), container.isScaleByDirection, container.isRotationByDirection};
  return chosen;
}

// Lists every candidate, not the chosen ones, so any later draw is covered.
std::vector<std::string> AttackFXPreset::Templates() const {
  std::vector<std::string> all;
  for (const Slot* slot : {&shot, &hit, &playerProjectile, &enemyProjectile})
    all.insert(all.end(), slot->container.assets.begin(), slot->container.assets.end());
  return all;
}

engine::Task<> VFXPreset::Preload(engine::Ref<engine::Object> parent) const {
  return MakeBelow(asset.Pick(), std::move(parent));
}

void DeclareFXConfig() {
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<FXConfig>("FXConfig");
  auto& presets = engine::The<engine::TypeTable<FXPreset>>();
  presets.Add<AttackFXPreset>("AttackFXPreset");
  presets.Add<DeathFXPreset>("DeathFXPreset");
  presets.Add<VFXPreset>("VFXPreset");
  presets.Add<MusicPreset>("MusicPreset");
  presets.Add<SFXPreset>("SFXPreset");
}

}  // namespace Tovaru::Game

namespace engine {

using Tovaru::Game::FXContainer;

// A bare name or a list leaves both flags as they were.
void Codec<FXContainer>::Read(const Json& json, FXContainer& value, Reading& reading) {
  if (json.IsText()) return value.assets.push_back(json.AsText());
  if (!json.IsObject()) return ReadInto(json, value.assets, reading);
  FieldReader reader(json, reading);
  FXContainer::Fields(value, reader);
  reader.Finish();
}

Json Codec<FXContainer>::Write(const FXContainer& value) {
  Json object = Json::Object();
  FieldWriter writer(object);
  FXContainer::Fields(value, writer);
  return object;
}

}  // namespace engine
