#pragma once

namespace engine {

// ZIP archives in memory. Whatever is wrong with one is thrown as a std::runtime_error.

struct ZipItem {
  std::string name;
  std::string bytes;
};
struct ZipOptions {
  int32_t level = 6;        // 1 is fastest, 9 smallest
  int64_t unixSeconds = 0;  // the date of the entries, as UTC
  std::string password;     // empty for none
};
std::string BuildZip(const std::vector<ZipItem>& items, const ZipOptions& options = {});

// A small archive can unpack to any size, so what goes beyond the limit is refused.
constexpr size_t kZipLimit = 256u << 20;
std::vector<ZipItem> ReadZip(std::string_view archive, const std::string& password = {});  // without folders

// The first entry of exactly this name; none when there is none.
std::optional<std::string> ReadZipEntry(std::string_view archive, std::string_view name,
                                        size_t limit = kZipLimit, const std::string& password = {});

}  // namespace engine
