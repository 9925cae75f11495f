#pragma once
#include "app/options.h"

namespace app {

// Before there is a window: data folder, language, the types that content may name, the servers.
void Prepare(const Options& options);

// Puts the first screen up.
void Start(const Options& options);

}  // namespace app
