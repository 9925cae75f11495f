#include "tests/soak/disk_steps.h"

#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <csignal>

namespace app::disk {

namespace {

constexpr size_t kLongWrite = 2048;  // more than a line of a script
std::atomic<int64_t> stepsLeft = -1;
std::atomic<int32_t> saves = 0;

bool IsLastStep() { return stepsLeft-- == 0; }

void TakeDiskStep() {
  if (IsLastStep()) raise(SIGKILL);
}

}  // namespace

void KillAfter(int32_t steps) { stepsLeft = steps; }
int32_t CountSaves() { return saves; }

extern "C" {

ssize_t write(int file, const void* bytes, size_t count) {
  if (count < kLongWrite || !IsLastStep()) return syscall(SYS_write, file, bytes, count);
  syscall(SYS_write, file, bytes, count / 2);
  return raise(SIGKILL);
}

ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t place) {  // of the servers' database
  TakeDiskStep();
  return syscall(SYS_pwrite64, file, bytes, count, place);
}

int rename(const char* from, const char* to) noexcept {
  TakeDiskStep();
  const auto result = int(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
  saves += result == 0 && std::string_view(to).ends_with("/main.state");
  TakeDiskStep();
  return result;
}

// What the system has been given outlasts a kill, so nobody has to wait for the disk.
int fsync(int) { return TakeDiskStep(), 0; }
int fdatasync(int) { return TakeDiskStep(), 0; }

}  // extern "C"

}  // namespace app::disk
