#pragma once

namespace Tovaru::Game {

void DeclareCurrencyViews();

}  // namespace Tovaru::Game
