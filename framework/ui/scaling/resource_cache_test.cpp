/*
 * Runs the caches, the image scaler and the icon editor against small drawings in a temporary
 * folder. The fixture sets up content and window, Make() builds a component from JSON, and Wait()
 * turns workers and loop until loads are through.
 */
#include "framework/ui/scaling/resource_cache.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/render/window.h"
#include "framework/ui/scaling/scalers.h"
#include "framework/ui/widgets/icon_editor.h"

using namespace engine;

namespace Tovaru::GameCore::Scaling {
namespace {

class ResourceCacheTest : public testing::Test {
 protected:
  ResourceCacheTest() {
    The<Log>().SilenceConsole();
    The<Content>().SetRoot(folder.Path());
    for (const char* name : {"core/a", "core/b", "core/c"}) Draw(std::string("art/") + name);
    DeclareBundles();
    // Three times 320 by 568, the reference of SafeAreaCanvasScaler, so scalers here ask for x3.
    The<Window>().Resize(960, 1704);
  }
  void Draw(const std::string& path) {
    WriteFileSafely(folder.Path(path + ".svg"),
                    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
  }
  template <class T>
  T Wait(Task<T> task) {
    for (int i = 0; i < 20; ++i) The<Workers>().Finish(), The<Loop>().Step(0.02f);
    return task.Result();
  }
  template <class T>
  T& Make(const std::string& fields) {
    Object& object = CreateObject("Cache");
    // Inactive until its fields are read, because OnCreated() already registers under the key.
    object.SetActive(false);
    T& made = object.Add<T>();
    const Json json = Json::ParseContent(fields);
    Reading reading;
    FieldReader reader(json, reading);
    T::Fields(made, reader);
    object.SetActive(true);
    return made;
  }
  TemporaryFolder folder;
  Context context;
};

TEST_F(ResourceCacheTest, ItNeedsAScalerAndKeepsWhatWasAskedFor) {
  auto& cache = Make<CoreCache>("{}");
  EXPECT_NE(Wait(cache.Initialize()), "");
  EXPECT_EQ(cache.State(), CacheState::InitializeFailed);
  Make<SafeAreaCanvasScaler>(R"({"key": "core"})");
  // Needs no waiting: CoreCache keeps the base class's Load(), which loads nothing ahead.
  EXPECT_EQ(cache.Initialize().Result(), "");
  EXPECT_EQ(cache.State(), CacheState::Initialized);

  auto atlas = The<UICache>().TakeAtlas("core");
  for (int i = 0; i < 50; ++i) EXPECT_EQ(Wait(atlas->Get("a"))->name, "core/a");
  EXPECT_EQ(Wait(atlas->Get("none")), nullptr);
  // The file exists now, but the atlas has kept the earlier null under this name and answers with
  // that.
  Draw("art/core/none");
  EXPECT_EQ(Wait(atlas->Get("none")), nullptr);  // it is looked for once
  EXPECT_EQ(The<Assets<Sprite>>().CountLoaded(), 1u);
  // The atlas is shared by this variable, the cache and UICache. The picture is let go only when
  // all three have dropped it.
  atlas = nullptr;
  cache.GetObject().Destroy();
  The<Loop>().Step(0.02f);
  EXPECT_EQ(The<Assets<Sprite>>().CountLoaded(), 0u);
}

TEST_F(ResourceCacheTest, TheGamesPicturesComeFromTheBundleOfTheScale) {
  // Drawn as "Coin" but asked for as "coin" below. The second file lies outside the folder of the
  // scale, so it is skipped with a warning and does not make the loading fail.
  Draw("bundles/large/art/atlases/x3/Coin");
  Draw("bundles/large/art/elsewhere/coin");
  Make<SafeAreaCanvasScaler>(R"({"key": "game"})");
  auto& cache = Make<GameCache>(R"({"storage": [
      {"scale": "x2", "info": {"name": "small", "is_local": true, "local_path": "bundles/small"}},
      {"scale": "x3", "info": {"name": "large", "is_local": true, "local_path": "bundles/large"}}]})");
  EXPECT_EQ(Wait(cache.Initialize()), "");
  auto atlas = The<UICache>().TakeAtlas("game");
  EXPECT_TRUE(atlas->Get("coin").Result());
  // The address and the atlas must lead to the very same loaded picture, not to a second copy.
  EXPECT_EQ(atlas->GetAddressableSprite("coin").LoadAsync().Result(), atlas->Get("coin").Result());
  // The ratio falls to 1, which minScale raises to 2, so a new run would choose the small bundle,
  // for which no file was drawn. An empty result shows that nothing ran again.
  The<Window>().Resize(320, 568);
  EXPECT_EQ(Wait(cache.Initialize()), "");  // it is ready, and stays so
}

TEST_F(ResourceCacheTest, AnImageWithoutAPictureTakesOneFromTheAtlas) {
  Make<CoreCache>("{}");
  Object& object = CreateObject("Image");
  auto& image = object.Add<ui::Image>();
  auto& scaler = object.Add<ImageScaler>();
  const Json json = Json::ParseContent(R"({"key": "core", "spriteName": "b"})");
  Reading reading;
  FieldReader reader(json, reading);
  ImageScaler::Fields(scaler, reader);
  // The task is already done; waiting on it just turns the loop, so that OnStarted() runs and the
  // picture arrives.
  Wait(Task<bool>::Done(true));
  EXPECT_EQ(image.GetSprite()->name, "core/b");
  EXPECT_FALSE(object.Find<ImageScaler>());
}

TEST_F(ResourceCacheTest, TheIconEditorGoesRoundAndShowsTheLatest) {
  Object& object = CreateObject("Editor");
  auto& editor = object.Add<IconEditController>();
  std::vector<SpritePack> icons;
  for (const char* name : {"core/a", "core/b", "core/c"}) icons.push_back({name, name});
  editor.Inject({{}, icons});
  int changes = 0;
  auto told = editor.OnIconChange().Subscribe([&] { ++changes; });
  // Starts on the last of three icons, so the next step wraps to 0 and the step back wraps to 2.
  editor.SetIcon({2});
  editor.SelectNext();
  EXPECT_EQ(editor.Icon().id, 0);
  editor.SelectPrevious();
  EXPECT_EQ(editor.Icon().id, 2);
  for (int i = 0; i < 20; ++i) {
    const Icon before = editor.Icon();
    editor.SelectRandom();
    EXPECT_NE(editor.Icon().id, before.id);
  }
  // One for SetIcon(), two for the steps and twenty for the random picks, each of which had to
  // change the icon.
  EXPECT_EQ(changes, 23);
}

}  // namespace
}  // namespace Tovaru::GameCore::Scaling
