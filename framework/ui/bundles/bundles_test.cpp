/*
 * Tests downloading, loading, patching and start-up caching of bundles against canned network
 * answers and temporary folders. Each test describes bundles with BundleInfo, starts loads as
 * tasks and then calls Frames(), which finishes the background work and steps the loop, before it
 * reads a Result(). A failed load shows up only there, as the exception that Result() throws. The
 * answers decide what the network gives, so replacing one between two loads shows whether the
 * second load came from the disk or from a download.
 */
#include "framework/ui/bundles/bundles.h"

#include <gmock/gmock.h>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"
#include "engine/net/answers.h"
#include "engine/scene/templates.h"
#include "framework/ui/bundles/bundler_manager.h"
#include "framework/ui/bundles/declare.h"

using namespace engine;
using testing::ElementsAre;

namespace Tovaru::Bundler {
namespace {

class BundlerTest : public testing::Test {
 protected:
  // The folders are set before DeclareBundles() and before a test body asks for a bundle, so
  // downloads and content stay inside the temporary folder.
  BundlerTest() {
    The<Log>().SilenceConsole();
    The<DataFolder>().Set(folder.Path("data"));
    The<Content>().SetRoot(folder.Path("content"));
    DeclareBundles();
  }
  // Each round finishes the workers before it steps the loop by 0.02 s, so ten rounds pass 0.2 s
  // of loop time. A task that goes back and forth between the two needs several rounds.
  void Frames(int count = 10) {
    while (count-- > 0) The<Workers>().Finish(), The<Loop>().Step(0.02f);
  }
  // The id is 1 for every name, so two of these in one configuration count as the same bundle to a
  // patch unless a test changes the id.
  static BundleInfo Remote(std::string name, uint32_t version = 1) {
    BundleInfo info{1, std::move(name), version};
    info.remotePathAndroid = "http://127.0.0.1:1/" + info.name;
    info.isForceCached = true;
    return info;
  }
  static HttpReply Pack(std::string text) { return Answers::Text(BuildZip({{"note.txt", std::move(text)}})); }

  // Members are built in this order and destroyed in reverse, so the folder is there before the
  // context and is removed after it.
  TemporaryFolder folder;
  Context context;
  Answers& answers = The<Answers>();
};

TEST_F(BundlerTest, ABundleIsDownloadedOnceForEachVersion) {
  answers.Replace("pack", Pack("first"), 1);
  // Both loads are asked for before a frame has run, so they share one load and must end with the
  // same asset.
  auto one = LoadBundle(Remote("pack")), two = LoadBundle(Remote("pack"));
  Frames();
  EXPECT_EQ(one.Result(), two.Result());
  EXPECT_EQ(The<Content>().Read("note.txt"), "first");
  // Letting go of both results releases the bundle, and its files then vanish from the content.
  one = two = {};
  EXPECT_FALSE(The<Content>().Has("note.txt"));

  // With the server failing, version 1 can only come from the disk, while version 2 has to be
  // downloaded and throws.
  answers.Replace("pack", Answers::Status(500));
  auto again = LoadBundle(Remote("pack")), newer = LoadBundle(Remote("pack", 2));
  Frames();
  EXPECT_EQ(again.Result()->GetFiles().at("note.txt"), "first");
  EXPECT_THROW(newer.Result(), std::runtime_error);

  // A reply that is no archive must not be kept as version 2, or the next load would find it on
  // the disk and fail again.
  answers.Replace("pack", Answers::Text("no archive"), 1);
  newer = LoadBundle(Remote("pack", 2));
  Frames();
  EXPECT_THROW(newer.Result(), std::runtime_error);
  answers.Replace("pack", Pack("second"));
  newer = LoadBundle(Remote("pack", 2));
  Frames();
  EXPECT_EQ(newer.Result()->GetFiles().at("note.txt"), "second");
  // The file of version 1 is gone once version 2 has been stored. Clearing with the description of
  // version 1 then deletes the file of version 2 as well.
  EXPECT_THAT(ListFiles(folder.Path("data/bundles")), ElementsAre("pack.2.zip"));
  ClearBundleCache(Remote("pack"));
  EXPECT_THAT(ListFiles(folder.Path("data/bundles")), ElementsAre());
}

TEST_F(BundlerTest, AnAssetComesOnlyOutOfItsOwnBundle) {
  DeclareTemplates();
  WriteFileSafely(folder.Path("content/templates/own.json"), "{}");
  answers.Replace("pack",
                  Answers::Text(BuildZip({{"templates/stickers/wave.json", "{}"}, {"art/cat.svg", ""}})));
  BundleInfo info = Remote("pack");
  info.isLocal = true;  // but without a path of its own
  auto bundle = LoadBundle(info);
  Frames();
  // "own" is a template, but lies in the content folder and not in the bundle; "cat" is in the
  // bundle, but is no template; "nothing" is in neither. Only "stickers/wave" meets both
  // conditions of LoadAsset.
  for (const std::string address : {"stickers/wave", "own", "cat", "nothing"}) {
    auto loading = LoadAsset<Template>(bundle.Result(), address);
    Frames();
    EXPECT_EQ(loading.Result().Success(), address == "stickers/wave") << address;
  }
  // Without a bundle LoadAsset awaits nothing, so the result is read without running frames.
  EXPECT_FALSE(LoadAsset<Template>(nullptr, "stickers/wave").Result().Success());
}

TEST_F(BundlerTest, LocalBundlesLieInTheContentFolder) {
  WriteFileSafely(folder.Path("content/bundles/own/note.txt"), "own");
  // The file exists, so the two loads below fail because their paths lead out of the content
  // folder, not because nothing is found.
  WriteFileSafely(folder.Path("data/secret/note.txt"), "secret");
  auto own = LoadBundle({1, "own", 1, true, "bundles/own"});
  auto outside = LoadBundle({2, "outside", 1, true, "../data/secret"});
  auto absolute = LoadBundle({3, "absolute", 1, true, folder.Path("data/secret")});
  Frames();
  EXPECT_EQ(own.Result()->GetFiles().size(), 1u);
  EXPECT_THROW(outside.Result(), std::runtime_error);
  EXPECT_THROW(absolute.Result(), std::runtime_error);
}

TEST_F(BundlerTest, PatchesReplaceWholeDescriptions) {
  BundleConfiguration configuration{{Remote("Stickers")}};
  // The entry with id 0 is skipped, id 1 replaces "Stickers" and id 2 is added, which makes two
  // bundles and not four.
  configuration.ApplyPatch(Json::Parse(
      R"({"data":[{"id":0,"name":"nobody"},{"id":1,"name":"stickers","version":7},{"id":2,"name":"badges"}]})"));
  ASSERT_EQ(configuration.bundles.size(), 2u);
  EXPECT_EQ(configuration.Find("STICKERS")->version, 7u);
  // The patch gave no remote path for id 1, and the old one is not carried over.
  EXPECT_EQ(configuration.Find(1)->remotePathAndroid, "");
  EXPECT_EQ(configuration.Find(2)->name, "badges");

  // The list is now stickers, badges, twin, with id 1 at both ends. The patch changes the first of
  // them, while Find(1) returns the last.
  configuration.bundles.push_back(Remote("twin"));
  configuration.ApplyPatch(Json::Parse(R"({"data":[{"id":1,"name":"first"}]})"));
  EXPECT_EQ(configuration.bundles[0].name, "first");
  EXPECT_EQ(configuration.Find(1)->name, "twin");
}

TEST_F(BundlerTest, TheStartMissesALocalBundleThatIsNotThere) {
  GameCore::DeclareBundler();
  WriteFileSafely(folder.Path("content/bundles/own/note.txt"), "own");
  for (const char* path : {"bundles/own", "bundles/missing"}) {
    BundleInfo info{1, "own", 1, true, path};
    info.isForceCached = true;
    const Json listed = Json::Parse(
        R"({"components": [{"type": "BundlerManager", "configuration": {"type": "BundleList"}}]})");
    auto& manager = Instantiate({"bundler", listed}).Get<BundlerManager>();
    manager.ApplyPatch(Json::Object({{"data", Json::List({Write(info)})}}));
    auto caching = manager.CacheBundles();
    Frames();
    EXPECT_EQ(caching.Result(), path == std::string("bundles/own"));
  }
}

TEST_F(BundlerTest, TheStartGoesOnFromTheBundleThatFailed) {
  auto& manager = CreateObject("Bundler").Add<BundlerManager>();
  // A manager without a configuration has an empty list to cache, which counts as success.
  EXPECT_TRUE(manager.CacheBundles().Result());  // nothing to do

  GameCore::DeclareBundler();
  const Json listed = Json::Parse(R"({"components": [{"type": "BundlerManager",
      "configuration": {"type": "BundleList", "bundles": [{"id": 9, "name": "not for the start"}]}}]})");
  auto& second = Instantiate({"bundler", listed}).Get<BundlerManager>();
  second.ApplyPatch(Json::Object({{"data", Json::List({Write(Remote("a"))})}}));
  BundleInfo b = Remote("b");
  // With id 1 this patch would replace "a" instead of adding a second bundle.
  b.id = 2;
  second.ApplyPatch(Json::Object({{"data", Json::List({Write(b)})}}));
  std::vector<std::string> told;
  Bag bag;
  bag += second.OnCachingItemStatusChanged().Subscribe(
      [&](auto& status) { told.push_back(Format("{0} of {1}", status.ItemIndex, second.CacheItemCount())); });
  bag += second.OnCachingStateChanged().Subscribe([&](auto& state) {
    told.push_back(state.IsStarted ? "started" : state.HasError() ? state.Error : "done");
  });
  answers.Replace("a", Pack("a"), 1);
  answers.Replace("b", Answers::NoConnection(), 1);
  auto caching = second.CacheBundles();
  Frames();
  EXPECT_FALSE(caching.Result());
  answers.Replace("b", Pack("b"), 1);
  caching = second.CacheBundles();
  Frames();
  EXPECT_TRUE(caching.Result());
  EXPECT_TRUE(second.CacheBundles().Result());
  // The first run gets "a", tells "1 of 2" and fails at "b". The second run starts again without
  // telling "0 of 2", because it goes on at "b". The third call succeeds without telling anything.
  // Bundle 9 is not marked for the start, so the count is 2 and not 3.
  EXPECT_THAT(told, ElementsAre("0 of 2", "started", "1 of 2", "Caching failed", "started", "done"));
}

}  // namespace
}  // namespace Tovaru::Bundler
