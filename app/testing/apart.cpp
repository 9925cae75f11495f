/*
 * Runs each Work in a process of its own, so that a crash, a hang or a hunger for memory ends that
 * one alone. Child forks in its constructor; the new process leaves its output and its result as
 * files in a temporary folder, and the parent reads them once HasEnded sees the end. RunApart
 * keeps up to the given number of children running and asks them in turn.
 */
#include "app/testing/apart.h"

#include <fcntl.h>
#include <malloc.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <list>
#include <thread>

#include "engine/core/format.h"
#include "engine/data/files.h"

namespace app {

using engine::Json;

namespace {

// Of the processor, so that a busy machine fails nothing.
constexpr rlim_t kSecondsForRound = __has_feature(address_sanitizer) ? 100 : 10;
constexpr unsigned kLongestWait = 900;  // for one that hangs without working
constexpr int64_t kMostMemory = int64_t(3) << 30;

class Child {
 public:
  explicit Child(Work given) : work(std::move(given)) {
    // Output still in the buffers would be copied by the fork and could be written twice.
    std::fflush(nullptr);
    process = fork();
    if (process < 0) throw std::system_error(errno, std::generic_category(), "No second process");
    // Leaves without running destructors; otherwise the child would delete the folder that the
    // parent has yet to read.
    if (process == 0) _exit(Run());
  }

  // Hands over the outcome when it returns true, and must not be called again after that, as the
  // process has then been collected.
  bool HasEnded() const {
    int status = 0;
    if (waitpid(process, &status, WNOHANG) != process) {
      // A child killed here is reported by a later call, which finds SIGKILL as its end.
      if (Memory() > kMostMemory) kill(process, SIGKILL);
      return false;
    }
    const int signal = WIFSIGNALED(status) ? WTERMSIG(status) : 0;
    const std::string end = signal == SIGXCPU || signal == SIGALRM ? "It hangs."
                            : signal == SIGKILL                    ? "It takes too much memory."
                            : signal != 0                          ? strsignal(signal)
                                                                   : "It has failed.";
    const auto read = [this](const char* name) { return engine::ReadFile(folder.Path(name)).value_or(""); };
    // An empty text means success. A child that died early may have left no files, so a missing or
    // broken result becomes a default Json.
    work.ended(status == 0 ? "" : read("said") + end, Json::TryParse(read("result")).value_or(Json()));
    return true;
  }

 private:
  int Run() const {
    const int said = open(folder.Path("said").c_str(), O_WRONLY | O_CREAT, 0600);
    dup2(said, STDOUT_FILENO);
    dup2(said, STDERR_FILENO);
    setenv("TMPDIR", folder.Path().c_str(), 1);  // so a crash leaves nothing behind
    // At 10 seconds a round, three rounds get 40 seconds of processor time before SIGXCPU; the
    // hard limit is 80.
    const rlim_t seconds = kSecondsForRound * (work.rounds + 1);
    const rlimit time{seconds, 2 * seconds}, noDump{0, 0};
    setrlimit(RLIMIT_CPU, &time);
    setrlimit(RLIMIT_CORE, &noDump);
    alarm(kLongestWait);
    mallopt(M_MMAP_MAX, 0);  // one game after the other takes the same memory, which is dear to get
    mallopt(M_TRIM_THRESHOLD, INT32_MAX);
    try {
      engine::WriteFileSafely(folder.Path("result"), work.run().Write(), {.flush = false});
      return 0;
    } catch (const std::exception& problem) {
      std::fprintf(stderr, "%s\n", problem.what());
      return 1;
    }
  }

  int64_t Memory() const {
    int64_t size = 0, pages = 0;
    // The second number is the resident memory in pages. When the file cannot be read, both stay 0
    // and nothing is killed.
    std::ifstream(engine::Format("/proc/{0}/statm", process)) >> size >> pages;
    return pages * sysconf(_SC_PAGESIZE);
  }

  Work work;
  engine::TemporaryFolder folder;
  pid_t process = 0;
};

}  // namespace

void RunApart(int32_t jobs, std::deque<Work>& waiting) {
  // A list does not move its elements, and a Child stands for one process and its folder. jobs has
  // to be at least 1, or waiting work would never start.
  for (std::list<Child> running; !waiting.empty() || !running.empty();) {
    for (; !waiting.empty() && std::ssize(running) < jobs; waiting.pop_front())
      running.emplace_back(std::move(waiting.front()));
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    running.remove_if([](const Child& child) { return child.HasEnded(); });
  }
}

}  // namespace app
