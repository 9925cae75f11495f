/*
 * Loads the main config on its own, and starts one load for each other config type, joined into a
 * single task that the caller can await.
 */
#include "game/app/remote_configs.h"

#include "engine/core/wait.h"
#include "game/core/configs/all_configs.h"

namespace Tovaru::Game {

MainConfig& LoadMainConfig(GameConfigs& configs) { return configs.LoadUnpatched<MainConfig>("main_config"); }

engine::Task<> LoadOtherConfigs(GameConfigs& configs) {
  std::vector<engine::Task<>> loads;
  AllConfigs files;  // only for their types
  AllConfigs::Files(files, [&]<class T>(const char* name, T&) {
    // MainConfig is left out at compile time, because LoadMainConfig above is its loader.
    if constexpr (!std::is_same_v<T, MainConfig>) loads.push_back(configs.Load<T>(name));
  });
  return engine::All(std::move(loads));
}

}  // namespace Tovaru::Game
