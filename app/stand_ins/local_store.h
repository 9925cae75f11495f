#pragma once

namespace app {

void InstallLocalStore();  // in place of the platform's store: a window of our own, which takes no money

}  // namespace app
