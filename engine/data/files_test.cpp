/*
 * Checks files, preferences and zip archives against a real disk, in temporary folders that go
 * away with each test. The file tests cover names, replacement, rights and a writer killed
 * halfway. The preferences test lets one Context end and reads the same folder from a second. The
 * zip tests build their archives in memory and change bytes in them where a damaged or unusual one
 * is needed.
 */
#include "engine/data/files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/context.h"
#include "engine/data/preferences.h"
#include "engine/data/zip.h"

static bool hasRights = true;  // the disk; most sticks know none
// Linked into the program, this takes the place of the C library's function, also for
// WriteFileSafely. It passes the call on to the system, or fails with EPERM while hasRights is
// false.
extern "C" int fchmod(int file, mode_t mode) noexcept {
  return hasRights ? int(syscall(SYS_fchmod, file, mode)) : (errno = EPERM, -1);
}

namespace engine {
namespace {

TEST(Files, NamesFromOutsideStayInTheirFolder) {
  const std::pair<std::string, std::optional<std::string>> cases[] = {
      {"a.json", "/data/a.json"}, {"a/./b//c", "/data/a/b/c"}, {"..a/b..", "/data/..a/b.."},
      {"../a", std::nullopt},     {"a/../../b", std::nullopt}, {"/etc/passwd", std::nullopt},
      {"", std::nullopt},         {".", std::nullopt},         {std::string("a\0b", 3), std::nullopt},
  };
  for (const auto& [name, path] : cases) EXPECT_EQ(PathInside("/data", name), path) << name;
}

TEST(Files, AFileIsReplacedAsAWhole) {
  TemporaryFolder folder;
  const std::string path = folder.Path("deeper/save");
  EXPECT_EQ(ReadFile(path), std::nullopt);
  WriteFileSafely(path, "first");
  // The length 7 is given because a plain literal would end at its zero byte.
  WriteFileSafely(path, std::string("se\0cret", 7), {.mode = 0600, .temporary = path + ".backup"});
  EXPECT_EQ(ReadFile(path), std::string("se\0cret", 7));
  struct stat about {};
  stat(path.c_str(), &about);
  // The first save had the default rights; these came with the temporary file when it was renamed.
  EXPECT_EQ(about.st_mode & 0777, 0600u);
  // Nothing but the save may remain, so both temporary names must be gone.
  EXPECT_EQ(ListFiles(folder.Path("deeper")), std::vector<std::string>{"save"});
  // "save" is a file, so no folder can be made there and opening the temporary file fails.
  EXPECT_THROW(WriteFileSafely(path + "/below", "x"), std::runtime_error);
  EXPECT_TRUE(DeleteFile(path));
  EXPECT_FALSE(DeleteFile(path));
}

TEST(Files, ADiskWithoutRightsKeepsFilesToo) {
  const TemporaryFolder folder;
  hasRights = false;
  WriteFileSafely(folder.Path("save"), "all", {.mode = 0600});
  // The switch is shared by the whole program and has to be put back for later tests.
  hasRights = true;
  EXPECT_EQ(ReadFile(folder.Path("save")), "all");
}

TEST(Files, AProcessKilledWhileWritingLosesNothing) {
  TemporaryFolder folder;
  const std::string path = folder.Path("save");
  WriteFileSafely(path, std::string(100'000, 'a'));
  for (int round = 0; round < 20; ++round) {
    const pid_t writer = fork();
    if (writer == 0) {
      // The child never leaves this loop and ends only by the signal. Each file is made of one
      // letter, so a mixture of two saves would show.
      for (char c = 'b';; c = c == 'z' ? 'a' : char(c + 1)) WriteFileSafely(path, std::string(100'000, c));
    }
    // The waits grow from 1000 to 6700 microseconds, so that the signal meets different steps of
    // the writing.
    usleep(useconds_t(1000 + round * 300));
    kill(writer, SIGKILL);
    // Waits until the writer is really gone; only then is the file certain to stay as it is.
    waitpid(writer, nullptr, 0);
    const std::string bytes = ReadFile(path).value();
    ASSERT_EQ(bytes.size(), 100'000u);
    ASSERT_EQ(bytes.find_first_not_of(bytes[0]), std::string::npos);
  }
}

TEST(Preferences, LastOnlyWhenFlushed) {
  TemporaryFolder folder;
  {
    Context context;
    The<DataFolder>().Set(folder.Path("data"));
    The<Preferences>().SetInt("level", 7);
    The<Preferences>().SetText("name", "Ана");
    The<Preferences>().SetFloat("volume", 0.1f);
    The<Preferences>().Flush();
    // Set after Flush and never flushed, so the second Context must find 7.
    The<Preferences>().SetInt("level", 8);
  }
  Context context;
  The<Preferences>().SetInt("early", 1);  // before anybody said where the file is
  The<DataFolder>().Set(folder.Path("data"));
  // The value set early and those already in the file both have to survive this.
  The<Preferences>().Flush();
  EXPECT_EQ(The<Preferences>().GetInt("early"), 1);
  EXPECT_EQ(The<Preferences>().GetInt("level"), 7);
  EXPECT_EQ(The<Preferences>().GetText("name"), "Ана");
  EXPECT_EQ(The<Preferences>().GetFloat("volume"), 0.1f);
  The<Preferences>().Delete("name");
  EXPECT_FALSE(The<Preferences>().Has("name"));
  EXPECT_EQ(The<Preferences>().GetText("name", "none"), "none");
}

TEST(Zip, UnpacksTheFirstEntryOfExactlyThisName) {
  std::string archive =
      BuildZip({{"main.state", "first"}, {"Main.state", "other"}, {"maim.state", "second"}, {"empty", ""}},
               {.level = 1, .unixSeconds = 1714558830});
  // Makes two entries of the same name. Both words have four letters, so no position in the
  // archive moves; the loop is there because a zip holds each name more than once.
  for (size_t at; (at = archive.find("maim")) != std::string::npos;) archive.replace(at, 4, "main");
  EXPECT_EQ(ReadZipEntry(archive, "main.state"), "first");
  EXPECT_EQ(ReadZipEntry(archive, "empty"), "");
  EXPECT_EQ(ReadZipEntry(archive, "MAIN.state"), std::nullopt);
}

TEST(Zip, ReadsAllFilesOfAnArchive) {
  const std::string archive =
      BuildZip({{"art/", ""}, {"art/a.svg", "<svg/>"}, {"b", ""}}, {.password = "gate"});
  const std::vector<ZipItem> items = ReadZip(archive, "gate");
  // The entry "art/" is a folder and is left out, while the empty file "b" counts.
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].name + items[0].bytes + items[1].name, "art/a.svg<svg/>b");
}

TEST(Zip, ALockedArchiveOpensOnlyWithItsPassword) {
  const std::string archive = BuildZip({{"letter", "Meet at dawn"}}, {.password = "gate"});
  EXPECT_EQ(ReadZipEntry(archive, "letter", kZipLimit, "gate"), "Meet at dawn");
  EXPECT_THROW(ReadZipEntry(archive, "letter", kZipLimit, "wall"), std::runtime_error);
  EXPECT_THROW(ReadZipEntry(archive, "letter"), std::runtime_error);
}

TEST(Zip, RefusesWhatIsDamagedOrTooLarge) {
  std::string archive = BuildZip({{"big", std::string(1 << 20, 'x')}});
  EXPECT_LT(archive.size(), 5000u);
  EXPECT_THROW(ReadZipEntry(archive, "big", 1000), std::runtime_error);
  // A limit of exactly the unpacked size is enough.
  EXPECT_EQ(ReadZipEntry(archive, "big", 1 << 20)->size(), size_t(1 << 20));
  // Xor with a value other than zero changes the byte whatever it was.
  archive[40] = char(archive[40] ^ 0x55);
  EXPECT_THROW(ReadZipEntry(archive, "big"), std::runtime_error);
  EXPECT_THROW(ReadZipEntry("no archive", "big"), std::runtime_error);
  EXPECT_THROW(ReadZip(""), std::runtime_error);
}

}  // namespace
}  // namespace engine
