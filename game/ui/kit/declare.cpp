#include "game/ui/kit/declare.h"

#include "game/ui/kit/currencies/declare.h"
#include "game/ui/kit/rewards/declare.h"

namespace Tovaru::Game {

void DeclareKit() {
  DeclareCurrencyViews();
  DeclareRewardViews();
}

}  // namespace Tovaru::Game
