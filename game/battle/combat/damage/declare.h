#pragma once

namespace Tovaru::Game {

void DeclareDamage();

// Its parts, each beside what it declares.
void DeclareDamageChain();
void DeclareDeath();
void DeclareHealthChange();
void DeclareDamageRecords();

}  // namespace Tovaru::Game
