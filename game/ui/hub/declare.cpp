#include "game/ui/hub/declare.h"

#include "game/ui/hub/example/declare.h"
#include "game/ui/hub/home/declare.h"

namespace Tovaru::Game {

void DeclareHub() {
  DeclareExample();
  DeclareHome();
}

}  // namespace Tovaru::Game
