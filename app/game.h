#pragma once
#include "app/options.h"

namespace app {

// Before there is a window: data folder, language, the types that content may name, the servers. Throws
// when another game runs with that folder.
void Prepare(const Options& options);

// Opens the root scene. From there all goes by itself.
void Start();

}  // namespace app
