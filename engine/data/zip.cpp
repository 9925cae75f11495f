/*
 * Packs and unpacks ZIP archives in memory with libzip. To build, each item becomes a source that
 * is added to an archive, closing the archive writes it into a target source, and the result is
 * read back from there. To read, the bytes are opened as a source and entries are unpacked under a
 * size limit. The handles free themselves when something throws, but libzip takes over some of
 * them on success, so the points of keeping and releasing matter.
 */
#include "engine/data/zip.h"

#include <zip.h>

#include "engine/core/date.h"

namespace engine {

namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using EntryFile = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

// The message is copied into the exception, because libzip's string belongs to the error, which
// may go away with its archive during unwinding.
[[noreturn]] void Fail(const char* what, zip_error_t* error) {
  throw std::runtime_error(std::string(what) + ": " + zip_error_strerror(error));
}

// The 0 tells libzip not to free the bytes. It doesn't copy them either, so they must outlive the
// source.
Source MakeSource(std::string_view bytes) {
  zip_error_t error;
  zip_error_init(&error);
  Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), zip_source_free);
  if (!source) Fail("No memory for a ZIP archive", &error);
  return source;
}

// The archive takes over one use of the source.
Archive Open(zip_source_t* source, int flags) {
  zip_error_t error;
  zip_error_init(&error);
  // Opening takes over one reference on success. This extra one leaves the caller's own intact,
  // which BuildZip needs to read the target after closing. On failure nothing was taken, so it is
  // given back below.
  zip_source_keep(source);
  Archive archive(zip_open_from_source(source, flags, &error), zip_discard);
  if (!archive) {
    zip_source_free(source);
    Fail("This is no ZIP archive", &error);
  }
  return archive;
}

Archive OpenToRead(zip_source_t* source, const std::string& password) {
  zip_stat_t about;
  zip_stat_init(&about);
  zip_source_stat(source, &about);
  if (about.size == 0) throw std::runtime_error("This is no ZIP archive: it is empty");
  Archive archive = Open(source, ZIP_RDONLY);
  // The password is only noted here. A wrong one shows when an entry is unpacked.
  if (!password.empty()) zip_set_default_password(archive.get(), password.c_str());
  return archive;
}

zip_uint64_t CountEntries(zip_t* archive) { return zip_uint64_t(zip_get_num_entries(archive, 0)); }

// The name is compared and returned as the raw stored bytes. The view points into the archive and
// is good only while that is open.
std::string_view NameOf(zip_t* archive, zip_uint64_t index) {
  const char* name = zip_get_name(archive, index, ZIP_FL_ENC_RAW);
  return name ? name : "";
}

std::string Unpack(zip_t* archive, zip_uint64_t index, size_t limit) {
  const EntryFile file(zip_fopen_index(archive, index, 0), zip_fclose);
  if (!file) Fail("Cannot unpack an entry", zip_get_error(archive));
  std::string content;
  char part[16384];
  // Zero is the end and a negative count an error, so the sign is tested before the cast to
  // size_t. Content of exactly the limit passes; one byte more throws.
  for (zip_int64_t got; (got = zip_fread(file.get(), part, sizeof part)) != 0;) {
    if (got < 0) Fail("Cannot unpack an entry", zip_file_get_error(file.get()));
    // The size that the archive states may be a lie, so what really comes out is counted.
    if (content.size() + size_t(got) > limit) throw std::runtime_error("A ZIP archive unpacks to too much");
    content.append(part, size_t(got));
  }
  return content;
}

// The year has seven bits counted from 1980, hence the clamp to 0 to 127. 1 May 2024 gives 44 << 9
// | 5 << 5 | 1 = 22689. For 1970 only the year moves, to 1980.
uint16_t DosDate(const Date& date) {
  return uint16_t((std::clamp(date.year, 1980, 2107) - 1980) << 9 | date.month << 5 | date.day);
}
// Seconds are kept in steps of two: 10:20:31 is stored as 10:20:30.
uint16_t DosTime(const Date& date) { return uint16_t(date.hour << 11 | date.minute << 5 | date.second / 2); }

}  // namespace

std::string BuildZip(const std::vector<ZipItem>& items, const ZipOptions& options) {
  if (items.empty()) throw std::runtime_error("A ZIP archive needs at least one entry");
  const Source target = MakeSource({});
  Archive archive = Open(target.get(), ZIP_TRUNCATE);
  const Date date = UtcDate(options.unixSeconds);
  for (const ZipItem& item : items) {
    Source content = MakeSource(item.bytes);
    // Without the overwrite flag a second item of the same name is an error, so duplicate names
    // throw.
    const zip_int64_t index = zip_file_add(archive.get(), item.name.c_str(), content.get(), ZIP_FL_ENC_UTF_8);
    if (index < 0) Fail("Cannot pack an entry", zip_get_error(archive.get()));
    // The archive owns the source only once adding has succeeded. Released before the check, it
    // would leak on failure.
    content.release();
    zip_set_file_compression(archive.get(), zip_uint64_t(index), ZIP_CM_DEFLATE, zip_uint32_t(options.level));
    zip_file_set_dostime(archive.get(), zip_uint64_t(index), DosTime(date), DosDate(date), 0);
    if (!options.password.empty() && zip_file_set_encryption(archive.get(), zip_uint64_t(index),
                                                             ZIP_EM_AES_256, options.password.c_str()) != 0)
      Fail("Cannot lock an entry", zip_get_error(archive.get()));
  }
  // The packing happens here, so the items' bytes must still be there. A failed close leaves the
  // archive to its handle, which discards it; a successful one has freed it, so the handle must
  // let go without freeing it again.
  if (zip_close(archive.get()) != 0) Fail("Cannot finish a ZIP archive", zip_get_error(archive.get()));
  archive.release();

  zip_stat_t about;
  zip_source_stat(target.get(), &about);
  std::string bytes(about.size, '\0');
  zip_source_open(target.get());
  const zip_int64_t got = zip_source_read(target.get(), bytes.data(), bytes.size());
  zip_source_close(target.get());
  if (got != zip_int64_t(bytes.size())) Fail("Cannot finish a ZIP archive", zip_source_error(target.get()));
  return bytes;
}

std::vector<ZipItem> ReadZip(std::string_view bytes, const std::string& password) {
  const Source source = MakeSource(bytes);
  const Archive archive = OpenToRead(source.get(), password);
  std::vector<ZipItem> items;
  // The limit is for all entries together: after one of 200 MiB, 56 MiB are left. Unpack never
  // returns more than the room given, so the subtraction cannot wrap.
  size_t room = kZipLimit;
  for (zip_uint64_t i = 0; i < CountEntries(archive.get()); ++i) {
    const std::string_view name = NameOf(archive.get(), i);
    if (name.ends_with('/')) continue;
    items.push_back({std::string(name), Unpack(archive.get(), i, room)});
    room -= items.back().bytes.size();
  }
  return items;
}

// Entries are tried in archive order and only the match is unpacked, so the limit concerns that
// entry alone.
std::optional<std::string> ReadZipEntry(std::string_view bytes, std::string_view name, size_t limit,
                                        const std::string& password) {
  const Source source = MakeSource(bytes);
  const Archive archive = OpenToRead(source.get(), password);
  for (zip_uint64_t i = 0; i < CountEntries(archive.get()); ++i) {
    if (NameOf(archive.get(), i) == name) return Unpack(archive.get(), i, limit);
  }
  return std::nullopt;
}

}  // namespace engine
