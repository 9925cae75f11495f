/*
 * Takes the place of the C library's calls that write, rename and flush files, so that tests can
 * kill the process at a chosen call, slow saves down or feign a full disk. Each replacement makes
 * its checks and hands real work to the kernel by syscall, since the library's own name would lead
 * back here. Settings are atomics, or are guarded by rest, because any thread may write.
 */
#include "tests/disk/disk_steps.h"

#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <climits>
#include <csignal>
#include <mutex>
#include <thread>

namespace app::disk {

namespace {

constexpr size_t kLongWrite = 2048;  // more than a line of a script
// Counting down from -1 moves away from 0, so nobody is killed until KillAfter sets a number: 0
// kills at the next step, 3 lets three pass.
std::atomic<int64_t> stepsLeft = -1;
std::atomic<int32_t> saves = 0;
std::atomic<int64_t> frames = 0, framesOfSave = 0;
// Recursive, because lookAtFile runs with it held and may itself call something here that locks
// it.
std::recursive_mutex rest;
std::function<void()> lookAtFile;
std::atomic<bool> isFull = false;
std::string fullFolder;
std::atomic<size_t> roomLeft = 0;

bool IsLastStep() { return stepsLeft-- == 0; }

void TakeDiskStep() {
  if (IsLastStep()) raise(SIGKILL);
}

bool IsSave(std::string_view path) { return path.ends_with("/main.state"); }

// Where no frame passes, somebody may be waiting for this very save.
void WaitForSlowDisk() {
  constexpr auto kLook = std::chrono::milliseconds(1);
  constexpr int32_t kPatience = 500;
  const int64_t begun = frames;
  int64_t latest = begun;
  // framesOfSave is read on every turn, so setting it to 0 frees a waiting save. Each new frame
  // starts the count of idle looks over.
  for (int32_t idle = 0; latest < begun + framesOfSave && idle < kPatience; ++idle) {
    std::this_thread::sleep_for(kLook);
    if (const int64_t now = frames; now != latest) latest = now, idle = 0;
  }
}

bool HasNoRoom(int file) {
  char path[PATH_MAX];
  const ssize_t size = readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path);
  // readlink gives -1 on failure, which becomes an empty name here.
  const std::string_view name(path, size_t(std::max<ssize_t>(0, size)));
  const std::lock_guard lock(rest);
  const auto isIn = [name](const std::string& folder) { return name.starts_with(fullFolder + folder); };
  return isIn("/") && !isIn("/servers/") && !isIn("/device/");
}

int Replace(const char* from, const char* to) {
  const std::lock_guard lock(rest);
  const auto result = int(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
  if (lookAtFile) lookAtFile();
  return result;
}

}  // namespace

void KillAfter(int32_t steps) { stepsLeft = steps; }
int32_t CountSaves() { return saves; }

void AtEachFile(std::function<void()> look) {
  const std::lock_guard lock(rest);
  lookAtFile = std::move(look);
}

void WhileItRests(const std::function<void()>& look) {
  const std::lock_guard lock(rest);
  look();
}

void SlowDown(int64_t count) { framesOfSave = count; }
void CountFrame() { ++frames; }

void FillUp(std::string folder, size_t room) {
  const std::lock_guard lock(rest);
  roomLeft = room;
  fullFolder = std::move(folder);
  // Set last, as write looks at it first and without the lock.
  isFull = !fullFolder.empty();
}

extern "C" {

ssize_t write(int file, const void* bytes, size_t count) {
  if (isFull && count > roomLeft && HasNoRoom(file)) return errno = ENOSPC, -1;
  if (count < kLongWrite || !IsLastStep()) return syscall(SYS_write, file, bytes, count);
  // Half of the bytes arrive before the kill: of 4096, the first 2048.
  syscall(SYS_write, file, bytes, count / 2);
  return raise(SIGKILL);
}

ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t place) {  // of the servers' database
  TakeDiskStep();
  return syscall(SYS_pwrite64, file, bytes, count, place);
}

int rename(const char* from, const char* to) noexcept {
  // One step before the exchange and one after it, so a kill can leave either the old or the new
  // file in place.
  TakeDiskStep();
  if (IsSave(to)) WaitForSlowDisk();
  const int result = Replace(from, to);
  saves += result == 0 && IsSave(to);
  TakeDiskStep();
  return result;
}

// What the system has been given outlasts a kill, so nobody has to wait for the disk.
int fsync(int) { return TakeDiskStep(), 0; }
int fdatasync(int) { return TakeDiskStep(), 0; }

}  // extern "C"

}  // namespace app::disk
