/*
 * Finds the places where data is kept, and reads, replaces, renames, lists and deletes files
 * there. Names go through PathInside, which DataFolder::Path calls before it hands out a full
 * path. Handle owns an open file while ReadFile or WriteFileSafely works with it, and Fail turns
 * the system's last error into an exception. Since that error is in errno, Fail has to come
 * straight after the call that failed.
 */
#include "engine/data/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <system_error>

#include "engine/core/text.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Takes the reason first, because building the message may change errno.
[[noreturn]] void Fail(const std::string& what, const std::string& path) {
  const std::string reason = std::generic_category().message(errno);
  throw std::runtime_error(what + " \"" + path + "\": " + reason);
}

// An open file of the system, closed on every way out.
class Handle {
 public:
  Handle(const std::string& path, int flags, mode_t mode = 0)
      : path(path), id(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
  ~Handle() {
    if (id >= 0) close(id);
  }
  Handle(const Handle&) = delete;
  Handle& operator=(const Handle&) = delete;

  bool IsOpen() const { return id >= 0; }
  int Id() const { return id; }
  // The system may take only a part: of 10 bytes with 4 written, the last 6 go into the next
  // round. An interrupted call is repeated with the same bytes.
  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t written = write(id, bytes.data(), bytes.size());
      if (written < 0 && errno != EINTR) Fail("Cannot write", path);
      if (written > 0) bytes.remove_prefix(size_t(written));
    }
  }
  void Flush() {
    if (fsync(id) != 0) Fail("Cannot bring to the disk", path);
  }
  void Close() {
    // The number is given up before the result is known, so the destructor does not close it a
    // second time when Fail throws.
    if (close(std::exchange(id, -1)) != 0) Fail("Cannot finish", path);
  }

 private:
  // Borrowed for the messages of Fail: the string must live as long as Write, Flush or Close may
  // be called.
  const std::string& path;
  int id;
};

}  // namespace

void DataFolder::Set(std::string next) {
  std::error_code error, whatever;
  // True only for a folder made just now, so one that existed keeps its rights. A failure to set
  // them goes into a separate code and does not count.
  if (fs::create_directories(next, error)) fs::permissions(next, fs::perms::owner_all, whatever);
  if (!error && access(next.c_str(), R_OK | W_OK | X_OK) != 0) error.assign(errno, std::generic_category());
  if (error) {
    throw std::runtime_error("The data folder \"" + next + "\" cannot be used (" + error.message() +
                             "): choose another one with --data");
  }
  // Made absolute so that a later change of the working folder does not move the data.
  folder = fs::absolute(next).string();
}

std::string DataFolder::Path(std::string_view name) const {
  if (!IsSet()) throw std::logic_error("There is no data folder yet: set it before anything is kept in it");
  if (auto path = PathInside(folder, name)) return *path;
  throw std::runtime_error("\"" + std::string(name) + "\" leads out of the data folder");
}

std::string UserDataFolder(std::string_view program) {
  const char* set = std::getenv("XDG_DATA_HOME");
  // A relative value is passed over, and the home folder decides: with HOME at /home/user,
  // "my_game" gives /home/user/.local/share/my_game.
  if (set && *set == '/') return std::string(set) + "/" + std::string(program);
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return std::string(home) + "/.local/share/" + std::string(program);
}

std::optional<std::string> PathInside(const std::string& folder, std::string_view name) {
  // A zero byte would end the path early once it is handed to the system as a C string.
  if (name.starts_with('/') || name.find('\0') != std::string_view::npos) return std::nullopt;
  std::string path = folder;
  for (const std::string& piece : Split(name, "/")) {
    if (piece == "..") return std::nullopt;
    if (!piece.empty() && piece != ".") path += "/" + piece;
  }
  // Names such as "" and "." add no piece and would mean the folder itself.
  if (path == folder) return std::nullopt;
  return path;
}

std::optional<std::string> ReadFile(const std::string& path) {
  Handle file(path, O_RDONLY);
  if (!file.IsOpen() && (errno == ENOENT || errno == ENOTDIR)) return std::nullopt;
  struct stat about {};
  if (!file.IsOpen() || fstat(file.Id(), &about) != 0) Fail("Cannot read", path);
  // For 100 bytes there is room for 101: the first read can take all of them, and the next finds
  // the end without growing the buffer.
  std::string bytes(size_t(about.st_size) + 1, '\0');  // room to see that there is no more
  size_t size = 0;
  while (true) {
    if (size == bytes.size()) bytes.resize(size + 4096);  // also for files that do not know their length
    const ssize_t got = read(file.Id(), bytes.data() + size, bytes.size() - size);
    if (got < 0 && errno != EINTR) Fail("Cannot read", path);
    if (got == 0) break;
    if (got > 0) size += size_t(got);
  }
  bytes.resize(size);
  return bytes;
}

void WriteFileSafely(const std::string& path, std::string_view bytes, const WriteOptions& options) {
  const std::string temporary = options.temporary.empty() ? path + ".part" : options.temporary;
  const std::string folder = fs::path(path).parent_path().string();
  std::error_code error;
  // The error is not looked at, since opening the temporary file then fails and tells the reason.
  if (!folder.empty()) fs::create_directories(folder, error);
  try {
    Handle file(temporary, O_WRONLY | O_CREAT | O_TRUNC, mode_t(options.mode));
    if (!file.IsOpen()) Fail("Cannot write", temporary);
    // A file left over from a crash keeps its own rights, and the user's mask may have changed those of a new
    // one. A disk that knows no rights, like most sticks, refuses to change them.
    fchmod(file.Id(), mode_t(options.mode));
    file.Write(bytes);
    if (options.flush) file.Flush();
    file.Close();
    // Replaces the old file in one step, but only within one file system, so the temporary file
    // must be on the same one as the path.
    if (rename(temporary.c_str(), path.c_str()) != 0) Fail("Cannot replace", path);
  } catch (...) {
    unlink(temporary.c_str());
    throw;
  }
  if (!options.flush) return;
  // The new name is an entry of the folder, which has to be brought to the disk on its own.
  Handle entry(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY);
  if (entry.IsOpen()) fsync(entry.Id());  // some file systems cannot; the file is in place all the same
}

std::string SetFileAside(const std::string& path) {
  for (int number = 1;; ++number) {
    const std::string aside = path + ".damaged-" + std::to_string(number);
    // Needed because rename would silently replace an earlier damaged file. With "save.damaged-1"
    // there, the next becomes "save.damaged-2".
    if (access(aside.c_str(), F_OK) == 0) continue;
    if (rename(path.c_str(), aside.c_str()) != 0) Fail("Cannot set aside", path);
    return aside;
  }
}

bool DeleteFile(const std::string& path) {
  if (unlink(path.c_str()) == 0) return true;
  if (errno == ENOENT || errno == ENOTDIR) return false;
  Fail("Cannot delete", path);
}

std::vector<std::string> ListFiles(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code error;
  // With an error code a missing folder gives an iterator already at its end, hence no names.
  for (const auto& entry : fs::directory_iterator(folder, error)) {
    if (entry.is_regular_file(error)) names.push_back(entry.path().filename().string());
  }
  std::sort(names.begin(), names.end());
  return names;
}

TemporaryFolder::TemporaryFolder() : path((fs::temp_directory_path() / "game-XXXXXX").string()) {
  // mkdtemp puts the final letters into the string itself, so path holds the real name afterwards.
  if (!mkdtemp(path.data())) Fail("Cannot make the folder", path);
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code error;
  fs::remove_all(path, error);
}

}  // namespace engine
