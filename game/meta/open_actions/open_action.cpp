/*
 * Runs commands in the order they were added, and undoes them in that same order. The coroutine
 * owns a copy of the list, so the container may change or go while it waits.
 */
#include "game/meta/open_actions/open_action.h"

namespace Tovaru::Game {

engine::Task<> OpenActionContainerCommands::RunInTurn(std::vector<std::shared_ptr<ICommand>> commands,
                                                      bool waits) {
  for (const auto& command : commands) {
    const engine::Task<> running = command->Execute(waits);
    if (waits) co_await running;
  }
}

void OpenActionContainerCommands::Undo() {
  for (const auto& command : commands) command->Undo();
}

}  // namespace Tovaru::Game
