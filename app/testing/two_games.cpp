/*
 * Lets a test use several processes: a server program started through a shell, and a forked copy
 * of the test itself. The two copies hold the ends of one socket pair and pass words over it to
 * take turns. An ended process closes its end, which wakes whoever waits.
 */
#include "app/testing/two_games.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>

namespace app {

// Closes the quotes, adds an escaped one and opens them again: it's becomes 'it'\''s'.
std::string Quoted(const std::string& word) { return "'" + engine::Replace(word, "'", R"('\'')") + "'"; }

SharedServers::SharedServers(const std::string& data) {
  const std::string program =
      std::filesystem::read_symlink("/proc/self/exe").replace_filename("game_servers");
  // The shell prints its own id and exec keeps it, so the first line names the server's process.
  output = popen(("echo $$; exec " + Quoted(program) + " --port 0 --data " + Quoted(data)).c_str(), "r");
  char line[256] = "";
  if (output && std::fgets(line, sizeof line, output)) process = std::atoi(line);
  while (process > 0 && address.empty() && std::fgets(line, sizeof line, output)) {
    if (const char* at = std::strstr(line, "http://")) address.assign(at, std::strcspn(at, " \n"));
  }
  EXPECT_NE(address, "") << program << " did not start";
}

SharedServers::~SharedServers() {
  // Before pclose, which waits for the process to end.
  if (process > 0) kill(process, SIGTERM);
  if (output) pclose(output);
}

std::string Turns::Wait() {
  char word[256];
  // The socket keeps messages apart, so one call takes one word, of at most 256 bytes.
  const ssize_t size = TEMP_FAILURE_RETRY(recv(socket, word, sizeof word, 0));
  if (size <= 0) throw std::runtime_error("The other process has ended");
  return std::string(word, size_t(size));
}

std::string Turns::Pass(const std::string& word) {
  Tell(word);
  return Wait();
}

// When the other one has ended, the next wait says so.
void Turns::Tell(const std::string& word) { send(socket, word.data(), word.size(), MSG_NOSIGNAL); }

OtherProcess::OtherProcess(const std::function<void(Turns&)>& play) {
  int ends[2];
  std::fflush(nullptr);  // or both would write what is waiting
  if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0 || (process = fork()) < 0)
    throw std::system_error(errno, std::generic_category(), "No second process");
  // The child takes end 1 and the parent end 0. Each closes the other, or it would never see its
  // partner's end.
  socket = ends[process == 0];
  close(ends[process != 0]);
  if (process != 0) return;
  try {
    play(*this);
  } catch (const std::exception& problem) {
    ADD_FAILURE() << problem.what();
  }
  std::fflush(nullptr);
  // Leaves without the parent's destructors and exit handlers; the status carries failures to End.
  _exit(testing::Test::HasFailure());
}

void OtherProcess::Finish(const std::string& word) {
  Tell(word);
  End();
}

void OtherProcess::Kill() {
  kill(process, SIGKILL);
  close(socket);
  TEMP_FAILURE_RETRY(waitpid(std::exchange(process, 0), nullptr, 0));
}

void OtherProcess::End() {
  if (process == 0) return;
  // Closed first, so that a child still waiting for a turn wakes up and waitpid returns.
  close(socket);
  int status = -1;
  TEMP_FAILURE_RETRY(waitpid(process, &status, 0));
  process = 0;
  EXPECT_EQ(status, 0) << "The other process has failed";
}

}  // namespace app
