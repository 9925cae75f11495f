// The local servers as a program of their own: for several games on this computer, or to look at what they
// say.
//   game_servers [--port N] [--data DIR]
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/numbers.h"
#include "engine/data/files.h"
#include "services/commands.h"

namespace {

// A signal handler may do little more than set a flag of this type; the loop in Serve looks at it.
volatile std::sig_atomic_t stopped = 0;

struct Options {
  int port = 8080;
  std::string data = engine::UserDataFolder("game_servers");
};

constexpr const char* kUsage = "Usage: game_servers [--port N] [--data DIR]";

// Reads pairs of option and value: "--port 80 --data x" is taken at 0 and 2. An option at the end
// gets an empty value and is refused, as is "--data --port", where the value was forgotten. Given
// twice, the later one counts.
Options Parse(std::span<char* const> arguments) {
  const std::invalid_argument usage(kUsage);
  Options options;
  for (size_t i = 0; i < arguments.size(); i += 2) {
    const std::string_view option = arguments[i], value = i + 1 < arguments.size() ? arguments[i + 1] : "";
    if (value.empty() || value.starts_with("--")) throw usage;
    if (option == "--port") {
      // What is no number becomes -1 and is refused together with numbers out of range; 0 passes.
      options.port = engine::ParseNumber<int32_t>(value).value_or(-1);
      if (options.port < 0 || options.port > UINT16_MAX)
        throw std::invalid_argument("--port takes a number up to 65535, not \"" + std::string(value) + "\"");
    } else if (option == "--data") {
      options.data = value;
    } else {
      throw usage;
    }
  }
  return options;
}

// The caller has to hold the subscription for as long as lines shall be printed. The log's own
// console output is silenced, or each line would appear twice.
engine::Subscription LogWithTime() {
  engine::Log& log = engine::The<engine::Log>();
  log.SilenceConsole();
  return log.OnLine().Subscribe([](const engine::LogLine& line) {
    const int64_t now = engine::The<engine::WallClock>().UnixSeconds();
    std::fprintf(stderr, "%s %s\n", ToText(engine::LocalDate(now), engine::kSortableDate).c_str(),
                 line.text.c_str());
  });
}

void Serve(const Options& options) {
  // Stands first, as everything that The gives lives in it, and so it is also the last to go.
  engine::Context context;
  const engine::Subscription logging = LogWithTime();
  engine::The<engine::DataFolder>().Set(options.data);
  auto& server = engine::The<services::Server>();
  services::AddAllCommands(server);
  server.Transact([](services::Database& db) { db.Value("SELECT 1"); });  // says now what is wrong with it
  const std::string address = server.Start(options.port);
  std::printf("The servers listen at %s and keep their data in %s. Ctrl+C stops them.\n", address.c_str(),
              engine::The<engine::DataFolder>().Path("servers").c_str());
  std::fflush(stdout);  // whoever has started it may wait for that line
  // A signal is noticed within about a tenth of a second. Leaving the loop then ends the server
  // along with the context.
  while (!stopped) {
    engine::The<engine::Loop>().Step(0.1f);  // for the log
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

}  // namespace

int main(int count, char** arguments) {
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = 1; });
  // True, and so exit code 1, only if the text could not be written.
  if (count == 2 && arguments[1] == std::string_view("--help")) return std::puts(kUsage) < 0;
  try {
    Serve(Parse(std::span(arguments + 1, size_t(count - 1))));
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    // 2 tells of wrong arguments, 1 of whatever else has failed.
    return dynamic_cast<const std::invalid_argument*>(&problem) ? 2 : 1;
  }
}
