// The servers as a program of their own.
#include <gmock/gmock.h>

#include <filesystem>

#include "app/testing/two_games.h"
#include "engine/data/files.h"
#include "services/core/server.h"

namespace app {
namespace {

using testing::HasSubstr;

// What it says until it ends. One that runs would be stopped after a while.
std::string Say(const std::string& options) {
  // The program is expected beside the running test: /build/tests gives /build/game_servers. The
  // link under /proc exists on Linux.
  const std::string program =
      std::filesystem::read_symlink("/proc/self/exe").replace_filename("game_servers");
  // Errors are read together with the output, and the shell adds the exit status, such as " [1]".
  // A program stopped by timeout gives " [124]".
  FILE* output =
      popen(("timeout 20 " + Quoted(program) + " " + options + " 2>&1; echo \" [$?]\"").c_str(), "r");
  std::string said;
  char line[256];
  while (std::fgets(line, sizeof line, output)) said += line;
  pclose(output);
  return said;
}

TEST(GameServers, SayWhatIsWrongAtTheirStart) {
  const engine::TemporaryFolder data, other;
  {
    // Holds its port until the block ends. The second program gets another data folder, so the
    // port is all they share.
    const SharedServers running(data.Path());
    // Takes what follows the last colon: an address ending in ":8080" gives "8080".
    const std::string port = running.address.substr(running.address.rfind(':') + 1);
    EXPECT_THAT(Say("--port " + port + " --data " + Quoted(other.Path())),
                HasSubstr("Port " + port + " is taken"));
  }
  // A plain file, to be named below where a folder is expected.
  engine::WriteFileSafely(data.Path("file"), "");
  const std::vector<std::pair<std::string, std::string>> faults{
      {"--port abc", "not \"abc\""},
      {"--port 99999", "up to 65535"},
      {"--data --port 8080", "Usage"},
      {"--data " + Quoted(data.Path("file")), "choose another one"}};
  for (const auto& [options, words] : faults) EXPECT_THAT(Say(options), HasSubstr(words));

  {
    // The context ends with the block, so this server is gone before the program opens the same
    // folder.
    engine::Context context;
    engine::The<engine::DataFolder>().Set(data.Path());
    engine::The<services::Server>().Transact([](auto& db) { db.Run("UPDATE versions SET version = 99"); });
  }
  EXPECT_THAT(Say("--port 0 --data " + Quoted(data.Path())), HasSubstr("A newer version"));
}

}  // namespace
}  // namespace app
