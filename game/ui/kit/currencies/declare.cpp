/*
 * Adds the counter of a currency to the engine's component types under its own class name.
 */
#include "game/ui/kit/currencies/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/currencies/currency_counter.h"

namespace Tovaru::Game {

void DeclareCurrencyViews() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<CurrencyCounter>("CurrencyCounter");
}

}  // namespace Tovaru::Game
