#pragma once

namespace engine {

// Where the game keeps its saves, preferences and downloads. The program sets it when it starts; until then
// there is none, so that a test writes nowhere unless it says where.
//
//   The<DataFolder>().Set(UserDataFolder("my_game"));
//   WriteFileSafely(The<DataFolder>().Path("main.state"), bytes);
class DataFolder {
 public:
  void Set(std::string folder);  // made when it is missing, for this user only
  bool IsSet() const { return !folder.empty(); }
  std::string Path(std::string_view name) const;  // throws for a name that leads out of the folder

 private:
  std::string folder;
};

// The program's place among the user's data, by the desktop's conventions.
std::string UserDataFolder(std::string_view program);

// The full path of a name that comes from outside (a server, a player); none when it would leave the folder.
std::optional<std::string> PathInside(const std::string& folder, std::string_view name);

// None when there is no such file; throws when it is there and cannot be read.
std::optional<std::string> ReadFile(const std::string& path);

// The file is the old one or the new one at every moment, also when the power fails: the bytes are written
// beside it, brought to the disk, then renamed. Missing folders are made. Throws when that fails; the old
// file is then still there.
struct WriteOptions {
  int32_t mode = 0644;    // 0600 for what only this user may read
  std::string temporary;  // where the bytes go first; beside the file with ".part" when empty
  bool flush = true;      // false does not wait for the disk; then only a failing power can hurt the file
};
void WriteFileSafely(const std::string& path, std::string_view bytes, const WriteOptions& options = {});

// Gives a damaged file a name that nothing writes to, "NAME.damaged-1" and so on, and returns its new path.
std::string SetFileAside(const std::string& path);

bool DeleteFile(const std::string& path);                       // false when there was none
std::vector<std::string> ListFiles(const std::string& folder);  // names, sorted; none without the folder

// A new empty folder that goes with its owner; for tests.
class TemporaryFolder {
 public:
  TemporaryFolder();
  ~TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  const std::string& Path() const { return path; }
  std::string Path(std::string_view name) const { return path + "/" + std::string(name); }

 private:
  std::string path;
};

}  // namespace engine
