#pragma once

namespace Tovaru::Game {

void DeclareStatusBadges();

}  // namespace Tovaru::Game
