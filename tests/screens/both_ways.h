#pragma once
#include <string>

namespace app {

// Draws what the game shows in a second window, with a graphics card, and says whether its player sees
// anything else than the painter has painted. Then three pictures stay: PICTURE_card.png, _painted.png and
// _difference.png. OpenGL by the processors stands for the card.
bool LooksTheSameOnCard(const std::string& picture);

}  // namespace app
