/*
 * Finds out about the machine, the player's locale and the game itself, each read in a
 * constructor. The machine's facts come from system files and sysconf, with a fallback for the
 * texts that cannot be read. The two ids are the exception: they are made up once and from then on
 * come from a file in the data folder, so that folder must be set before a Device is made.
 */
#include "engine/platform/device.h"

#include <sys/statvfs.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/data/content.h"
#include "engine/data/record_file.h"

namespace engine {

namespace {

struct Identity {
  std::string device;
  std::string advertising;

  static void Fields(auto& self, auto& field) {
    field("device", self.device);
    field("advertising", self.advertising);
  }
};

std::string NewId() {
  std::string id;
  std::getline(std::ifstream("/proc/sys/kernel/random/uuid"), id);
  return id;
}

std::string FirstLine(const char* file, std::string otherwise) {
  std::string line;
  std::getline(std::ifstream(file), line);
  return line.empty() ? otherwise : line;
}

// NAME=value or NAME="value", as /etc/os-release has them.
std::string ReleaseValue(std::string_view name, std::string otherwise) {
  std::ifstream file("/etc/os-release");
  for (std::string line; std::getline(file, line);) {
    // The '=' keeps a longer name that begins the same from matching. A line that is just the name
    // has '\0' at that index and is passed over.
    if (!line.starts_with(name) || line[name.size()] != '=') continue;
    line.erase(0, name.size() + 1);
    std::erase(line, '"');
    return line;
  }
  return otherwise;
}

std::string NameOfDevice() {
  // The order is that of POSIX, where LC_ALL overrules the others; an empty variable counts as not
  // set.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (value && *value) return value;
  }
  return "";
}

}  // namespace

Locale::Locale() : Locale(NameOfDevice()) {}

// Without a '.' or '@' the whole text stays. "C.UTF-8" becomes "C", which names no place and is
// cleared below.
Locale::Locale(std::string_view text) : name(text.substr(0, text.find_first_of(".@"))) {
  if (name == "C" || name == "POSIX") name.clear();
}

std::string Locale::Country() const {
  const size_t line = name.find('_');
  return line == name.npos ? "" : name.substr(line + 1);
}

// The memory is multiplied in 64 bits before the shift: 2097152 pages of 4096 bytes make 8192
// megabytes.
Device::Device()
    : model(FirstLine("/sys/devices/virtual/dmi/id/product_name", "Desktop")),
      system(ReleaseValue("PRETTY_NAME", "Linux")),
      systemVersion(ReleaseValue("VERSION_ID", "0")),
      memoryMegabytes(int32_t(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20)),
      processors(int32_t(std::thread::hardware_concurrency())) {
  RecordFile<Identity> identity("device/identity.json");
  // Both ids are made together, so the device id alone tells whether this is the first start.
  if (identity->device.empty()) {
    identity->device = NewId();
    identity->advertising = NewId();
    identity.Save();
  }
  id = identity->device;
  advertisingId = identity->advertising;
}

bool HasDiskRoom() {
  constexpr uint64_t kLittle = 1 << 20;
  // The file's name does not matter, as the folder around it is what gets measured.
  const std::filesystem::path file = The<DataFolder>().Path("any");
  struct statvfs disk {};
  // When the disk cannot be measured the answer is true, so that only a known shortage is blamed.
  // 256 free blocks of 4096 bytes are just enough.
  return statvfs(file.parent_path().c_str(), &disk) != 0 ||
         uint64_t(disk.f_bavail) * disk.f_frsize >= kLittle;
}

Application::Application() {
  Content& content = The<Content>();
  Reading reading(true);
  const Json file = content.ReadJson("config/application.json");
  FieldReader field(file, reading);
  field("name", name, {.required = true});
  field("identifier", identifier, {.required = true});
  field("version", version, {.required = true});
  field("build", build, {.required = true, .min = 1});
  field.Finish();
  content.Report(reading);
}

}  // namespace engine
