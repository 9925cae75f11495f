/*
 * Launches other programs without waiting for them, and ends or replaces the running game. Start
 * notes each request and launches it once that is allowed, while RestartGame and GiveUp leave a
 * mark for main and tell the loop to quit.
 */
#include "engine/platform/processes.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/context.h"
#include "engine/core/loop.h"

namespace engine {

bool Processes::Start(std::vector<std::string> arguments) {
  started.push_back(arguments);
  if (!allowed) return true;
  // waitpid gives 0 for a child that still runs; one that has ended is reaped by this very call
  // and leaves the list.
  std::erase_if(children, [](pid_t child) { return waitpid(child, nullptr, WNOHANG) != 0; });

  std::vector<char*> list;
  for (auto& argument : arguments) list.push_back(argument.data());
  list.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addclosefrom_np(&files, 3);  // our sockets and files are none of its business
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes,
                           POSIX_SPAWN_SETSID);  // Ctrl+C is meant for the game, not for a browser
  pid_t child = 0;
  const bool found = posix_spawnp(&child, list[0], &files, &attributes, list.data(), environ) == 0;
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  if (found) children.push_back(child);
  return found;
}

void Processes::RestartGame() {
  restart = true;
  The<Loop>().Quit();
}

void Processes::GiveUp(std::string sentence) {
  // The first sentence stays; a later call only quits.
  if (failure.empty()) failure = std::move(sentence);
  The<Loop>().Quit();
}

void Processes::RunAgain(char** arguments) { execv("/proc/self/exe", arguments); }

}  // namespace engine
