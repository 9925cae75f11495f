/*
 * Checks that bundles, zip archives or plain folders, lend their files to the content while they
 * are held, that unreadable ones throw, and that older downloads are deleted. Loading runs over
 * several turns of workers and loop, which the fixture drives by hand before it asks for the
 * result.
 */
#include "engine/data/bundles.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"

namespace engine {
namespace {

class BundlesTest : public testing::Test {
 protected:
  BundlesTest() {
    The<DataFolder>().Set(folder.Path("data"));
    The<Content>().SetRoot(folder.Path("content"));
    DeclareBundles();
  }
  Asset<Bundle> Load(const std::string& path) {
    auto loading = The<Assets<Bundle>>().Load(path);
    for (int i = 0; i < 5; ++i) The<Workers>().Finish(), The<Loop>().Step(0.02f);
    return loading.Result();
  }
  TemporaryFolder folder;
  // Destroyed before the folder, as members go in reverse order.
  Context context;
};

TEST_F(BundlesTest, FilesBelongToTheContentWhileTheBundleIsHeld) {
  const Content& content = The<Content>();
  // The entry "art/" is no file, hence the size of 1 below, and the capitals must not matter to a
  // reader.
  WriteFileSafely(folder.Path("pack.zip"), BuildZip({{"Art/Wave.svg", "from the archive"}, {"art/", ""}}));
  WriteFileSafely(folder.Path("pack/art/wave.svg"), "from the folder");
  {
    const Asset<Bundle> archive = Load(folder.Path("pack.zip"));
    const Asset<Bundle> directory = Load(folder.Path("pack"));
    EXPECT_EQ(archive->GetFiles().size(), 1u);
    EXPECT_EQ(content.Read("art/wave.svg"), "from the archive");
    WriteFileSafely(folder.Path("content/art/wave.svg"), "from the game");
    EXPECT_EQ(content.Read("art/wave.svg"), "from the game");
    // Otherwise the file on disk would keep Has true after both bundles are gone.
    DeleteFile(folder.Path("content/art/wave.svg"));
  }
  EXPECT_FALSE(content.Has("art/wave.svg"));
}

TEST_F(BundlesTest, BrokenOnesAreRefused) {
  EXPECT_THROW(Load(folder.Path("none.zip")), std::runtime_error);
  WriteFileSafely(folder.Path("broken.zip"), "PK and nothing more");
  EXPECT_THROW(Load(folder.Path("broken.zip")), std::runtime_error);
}

TEST_F(BundlesTest, ANewVersionTakesThePlaceOfOthersOfItsName) {
  for (auto& [name, version] :
       std::vector<std::pair<std::string, uint32_t>>{{"a", 1}, {"a", 2}, {"a.2", 1}, {"../a", 1}})
    WriteFileSafely(DownloadedBundle(name, version), "");
  // "a.2.1.zip" is version 1 of the name "a.2", so it must stay although it begins like version 2
  // of "a".
  DeleteDownloadedBundles("a", 2);
  EXPECT_EQ(ListFiles(folder.Path("data/bundles")),
            std::vector<std::string>({"..%2Fa.1.zip", "a.2.1.zip", "a.2.zip"}));
}

}  // namespace
}  // namespace engine
