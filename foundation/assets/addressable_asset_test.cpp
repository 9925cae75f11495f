/*
 * Loads are steered by hand here, so that failures, releases and disposals can be placed at an
 * exact moment. TestAsset sends each load into the shared Source, and the tests end them by index,
 * in the order in which they were started. TemplateTest leaves the asset classes as they are and
 * gives the engine a source of templates instead, so its loads only come through while Frames()
 * runs.
 */
#include "foundation/assets/addressable_asset.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"

using namespace engine;

namespace Tovaru {
namespace {

// An asset whose loads end when the test says so.
struct Picture {
  int number = 0;
};
struct Source {
  std::vector<Completion<Asset<Picture>>> loads;
  // The picture's number is the index of its load, which lets a test tell whose result it got.
  // at() throws when no such load was started.
  void Finish(size_t index) { loads.at(index).Complete(std::make_shared<Picture>(Picture{int(index)})); }
};
class TestAsset : public BaseAddressableAsset<Asset<Picture>> {
 public:
  using BaseAddressableAsset::BaseAddressableAsset;

 protected:
  LoadFunction Loader() const override {
    // The token is ignored: a cancelled load stays open until the test ends it, as a slow one
    // would.
    return [](CancelToken) { return The<Source>().loads.emplace_back().Wait(); };
  }
};

class AddressableAssetTest : public testing::Test {
 protected:
  Context context;
  Source& source = The<Source>();
  TestAsset asset{"tower"};
};

TEST_F(AddressableAssetTest, OneLoadServesAllAndAFailureTellsAll) {
  auto first = asset.LoadAsync(), second = asset.LoadAsync();
  source.loads[0].Fail(std::make_exception_ptr(std::runtime_error("no tower")));
  // Only load 0 was failed, so both tasks can throw this only by sharing it.
  EXPECT_THROW(first.Result(), std::runtime_error);
  EXPECT_THROW(second.Result(), std::runtime_error);
  EXPECT_FALSE(asset.AssetExist());

  auto third = asset.LoadAsync();
  source.Finish(1);
  EXPECT_EQ(third.Result()->number, 1);
  EXPECT_EQ(asset.LoadAsync().Result()->number, 1);
  // One load failed and one succeeded; the last LoadAsync() was served from what the asset held.
  EXPECT_EQ(source.loads.size(), 2u);
}

TEST_F(AddressableAssetTest, AReleaseDuringALoadLeadsToAFreshOne) {
  auto loading = asset.LoadAsync();
  auto release = asset.ReleaseAsync(), again = asset.ReleaseAsync();
  EXPECT_FALSE(release.IsDone());
  source.Finish(0);
  EXPECT_TRUE(release.IsDone());
  EXPECT_TRUE(again.IsDone());  // it does not release the new one
  // at(1) finds a load only because the release led to a second one. The task from before the
  // release gets picture 1, not 0.
  source.Finish(1);
  EXPECT_EQ(loading.Result()->number, 1);
  EXPECT_TRUE(asset.AssetExist());
}

TEST_F(AddressableAssetTest, DisposeDuringALoadCancelsItAndALaterLoadWorks) {
  auto loading = asset.LoadAsync(), waiting = asset.LoadAsync();
  asset.Dispose();
  EXPECT_THROW(waiting.Result(), Cancelled);
  auto later = asset.LoadAsync();
  // Load 0 ends after the disposal and must reach neither the old task nor the later one, which
  // waits for load 1.
  source.Finish(0);
  EXPECT_THROW(loading.Result(), Cancelled);
  source.Finish(1);
  EXPECT_EQ(later.Result()->number, 1);
}

class TemplateTest : public testing::Test {
 protected:
  TemplateTest() {
    The<Assets<Template>>().SetSource(
        {[](auto&) { return true; },
         [](const std::string& address) {
           // Whatever the address, the tree has one object named "Tower", hence the single root of
           // each scene below.
           return std::make_shared<Template>(Template{address, Json::Object({{"name", "Tower"}})});
         }});
  }
  void Frames() {
    // Work in the background ends before the loop steps, and five rounds leave room for loads that
    // need several frames.
    for (int i = 0; i < 5; ++i) The<Workers>().Finish(), The<Loop>().Step(0.02f);
  }
  Context context;
};

TEST_F(TemplateTest, AnInstanceGoesWithItsReleaseAlsoWhenItComesTooLate) {
  auto count = [] { return The<Scenes>().Active().Roots().size(); };

  AddressableSceneObject tower("tower");
  auto loading = tower.LoadAsync();
  Frames();
  EXPECT_EQ(loading.Result()->Name(), "Tower");
  tower.Release();
  Frames();
  EXPECT_EQ(count(), 0u);

  auto late = tower.LoadAsync();
  // No frame has run since LoadAsync(), so the load is still open and its instance must not stay
  // in the scene.
  tower.Dispose();
  Frames();
  EXPECT_THROW(late.Result(), Cancelled);
  EXPECT_EQ(count(), 0u);
}

TEST_F(TemplateTest, AScenePushesOthersAsideOrJoinsThem) {
  Scenes& scenes = The<Scenes>();
  AddressableSceneAsset hub("hub"), battle("battle"), end("end");
  battle.SetLoadSceneMode(LoadSceneMode::Additive);
  for (auto* each : {&hub, &battle}) {
    auto loading = each->LoadAsync();
    Frames();
    EXPECT_EQ(loading.Result()->Roots().size(), 1u);
  }
  // The additive scene has joined the hub without becoming the active one.
  EXPECT_EQ(scenes.Active().Name(), "hub");
  battle.Release();
  EXPECT_FALSE(scenes.Find("battle"));

  // Without a mode set, this scene replaces those that are there.
  end.LoadAsync().Forget();
  Frames();
  EXPECT_FALSE(scenes.Find("hub"));
  hub.Release();  // has gone already
  EXPECT_TRUE(scenes.Find("end"));
}

}  // namespace
}  // namespace Tovaru
