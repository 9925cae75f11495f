// The local servers as a program of their own: for several games at once, or to look at what they say.
//   game_servers [--port N] [--data DIR]
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "services/commands.h"

namespace {

volatile std::sig_atomic_t stopped = 0;

}  // namespace

int main(int count, char** arguments) {
  engine::Context context;
  int port = 8080;
  std::string data = engine::UserDataFolder("game_servers");
  for (int i = 1; i < count; i += 2) {
    const std::string_view option = arguments[i];
    if (option == "--port" && i + 1 < count) {
      port = std::atoi(arguments[i + 1]);
    } else if (option == "--data" && i + 1 < count) {
      data = arguments[i + 1];
    } else {
      engine::LogError("Usage: game_servers [--port N] [--data DIR]");
      return 2;
    }
  }
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = 1; });

  try {
    engine::The<engine::DataFolder>().Set(data);
    auto& server = engine::The<services::Server>();
    services::AddAllCommands(server);
    const std::string address = server.Start(port);
    engine::LogInfo("The servers listen. Start the game with --server " + address);
    std::fflush(stdout);  // whoever has started it may wait for that line
  } catch (const std::exception& problem) {
    engine::LogError(problem.what());
    return 1;
  }
  while (!stopped) {
    engine::The<engine::Loop>().Step(0.1f);  // for the log
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}
