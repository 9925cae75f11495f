#include "game/ui/kit/declare.h"

#include "game/ui/kit/currencies/declare.h"

namespace Tovaru::Game {

void DeclareKit() { DeclareCurrencyViews(); }

}  // namespace Tovaru::Game
