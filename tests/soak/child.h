#pragma once

namespace app {

// Does the work in a process of its own, so that there is somebody left to tell of a crash. Returns how that
// has ended, as waitpid says it. What the work throws is printed, and is a failure.
int RunInChild(const std::function<void()>& work);

}  // namespace app
