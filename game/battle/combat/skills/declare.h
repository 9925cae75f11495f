#pragma once

namespace Tovaru::Game {

void DeclareSkills();

// Its parts, each beside what it declares.
void DeclareCooldown();
void DeclareBattleTriggers();
void DeclareSkillRecords();
void DeclareTriggers();
void DeclareLastingSkills();
void DeclareConditions();
void DeclareDestroyCondition();

}  // namespace Tovaru::Game
