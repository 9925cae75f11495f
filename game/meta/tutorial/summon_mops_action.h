#pragma once
#include "game/meta/open_actions/command.h"

namespace Tovaru::Game {

// Lets a skill of the player's castle pass its "CheckTutorialTag" trigger.
class SummonMopsTutorialAction final : public ICommand {
 public:
  explicit SummonMopsTutorialAction(std::string idSkill) : idSkillSummon(std::move(idSkill)) {}
  engine::Task<> Execute(bool isAsyncAvailable) override;
  void Undo() override {}  // the mark goes with the battle

 private:
  std::string idSkillSummon;
};

}  // namespace Tovaru::Game
