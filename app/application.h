#pragma once

namespace app {

// Makes the framework and the application known to content. Called once when the program starts.
void DeclareApplication();

// Opens the root scene. From there all goes by itself: the features start, the game follows, and its first
// page opens. Ending the context ends everything, and the next one can start afresh.
void StartApplication();

}  // namespace app
