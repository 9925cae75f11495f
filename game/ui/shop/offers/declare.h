#pragma once

namespace Tovaru::Game {

void DeclareOfferScreens();

}  // namespace Tovaru::Game
