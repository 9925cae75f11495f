#include "game/ui/hub/declare.h"

#include "game/ui/hub/home/declare.h"

namespace Tovaru::Game {

void DeclareHub() { DeclareHome(); }

}  // namespace Tovaru::Game
