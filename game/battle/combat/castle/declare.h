#pragma once

namespace Tovaru::Game {

void DeclareCastle();

// Its parts, each beside what it declares.
void DeclareCastleBuffs();
void DeclareCastleGuards();
void DeclareCastleMoves();

}  // namespace Tovaru::Game
