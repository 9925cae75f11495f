/*
 * Runs work in a forked process and hands back the raw wait status, so a crash there leaves the
 * caller alive to report it.
 */
#include "tests/soak/child.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

namespace app {

int RunInChild(const std::function<void()>& work) {
  std::fflush(nullptr);  // or both would write what is waiting
  const pid_t child = fork();
  if (child < 0) throw std::system_error(errno, std::generic_category(), "No second process");
  if (child == 0) {
    int code = 0;
    try {
      work();
    } catch (const std::exception& problem) {
      std::printf("%s\n", problem.what());
      code = 1;
    }
    std::fflush(nullptr);
    // Skips the exit handlers and static destructors copied from the parent, hence the flush
    // before it.
    _exit(code);
  }
  int status = -1;
  TEMP_FAILURE_RETRY(waitpid(child, &status, 0));
  if (WIFSIGNALED(status) && WTERMSIG(status) != SIGKILL)
    std::printf("%s\n", WTERMSIG(status) == SIGALRM ? "A step does not end" : strsignal(WTERMSIG(status)));
  return status;
}

}  // namespace app
