#pragma once
#include "foundation/base/configs_provider.h"
#include "foundation/base/di.h"

namespace Tovaru::Game {

// One of the configurations in content/config/, which the start has loaded.
template <class T>
const T& AssetConfig() {
  return Needed(The<Providers::Configs::IConfigsProvider>().GetConfig<T>());
}

}  // namespace Tovaru::Game
