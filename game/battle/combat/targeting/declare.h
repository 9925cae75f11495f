#pragma once

namespace Tovaru::Game {

void DeclareTargeting();

// Its parts, each beside what it declares.
void DeclareTargetSearch();
void DeclareTargetSelection();
void DeclareTargetFilters();

}  // namespace Tovaru::Game
