/*
 * Checks the order in which the world draws its graphics, how sprites are placed and faded, and at
 * what resolution drawings are rasterised. The order tests use graphics that only note their
 * object's name, so a frame can be compared as a list of names. The sprite tests open a headless
 * window and read vertices, regions and texels. Each test gets a fixture, and so a Context, of its
 * own.
 */
#include "engine/render/world.h"

#include <gmock/gmock.h>

#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/data/content.h"
#include "engine/render/rasteriser.h"
#include "engine/render/window.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

using testing::ElementsAre;

struct Marker final : WorldGraphic {
  Rect Bounds() const override { return GetObject().ToWorld().Around({-1, -1, 2, 2}); }
  void Draw(DrawList&, const Affine&) const override { drawn->push_back(GetObject().Name()); }
  std::vector<std::string>* drawn = nullptr;
};

struct WorldTest : testing::Test {
  Context context;
  std::vector<std::string> drawn;

  Marker& Put(const std::string& name, Vec3 position = {}) {
    Object& object = CreateObject(name);
    object.SetPosition(position);
    Marker& marker = object.Add<Marker>();
    marker.drawn = &drawn;
    return marker;
  }
  // The view reaches from -10 to 10 both ways. The result is the fixture's own list, which the
  // next call overwrites.
  const std::vector<std::string>& Draw() {
    drawn.clear();
    DrawList list;
    The<World>().Look({-10, -10, 20, 20});
    The<World>().Draw(list, {});
    return drawn;
  }
};

// By depth alone "ground" would be drawn last and "above" first, so layer and order must count
// before it. "far" and "twin" share a depth, and the older comes first. "outside" covers x from 19
// to 21, beyond the view.
TEST_F(WorldTest, LayerThenOrderThenDepthThenAge) {
  Marker& far = Put("far", {0, 0, 0.05f});
  Put("near", {0, 0, -0.05f});
  Put("twin", {0, 0, 0.05f});
  Put("effect").SetLayer("Effects");
  Put("ground", {0, 0, -5}).SetLayer("Ground");
  Put("below").SetOrder(-1);
  Put("above", {0, 0, 9}).SetOrder(2);
  Put("outside", {20, 0});
  EXPECT_THAT(Draw(), ElementsAre("ground", "below", "far", "twin", "near", "above", "effect"));
  far.GetObject().SetPosition({0, 0, -1});
  EXPECT_THAT(Draw(), ElementsAre("ground", "below", "twin", "near", "far", "above", "effect"));
  far.GetObject().SetActive(false);
  // Its depth of 0 lies between "twin" at 0.05 and "near" at -0.05.
  Put("new");
  EXPECT_THAT(Draw(), ElementsAre("ground", "below", "twin", "new", "near", "above", "effect"));
}

TEST_F(WorldTest, StaysInOrderWhateverMovesComesAndGoes) {
  Random random(7);
  std::vector<Marker*> markers;
  for (int round = 0; round < 200; ++round) {
    if (markers.size() < 60) markers.push_back(&Put(std::to_string(round)));
    for (int i = 0; i < 5; ++i) {
      Object& object = markers[size_t(random.Range(0, int32_t(markers.size())))]->GetObject();
      object.SetPosition({0, 0, random.Range(-1.0f, 1.0f)});
      object.SetActive(random.Chance(0.8));
    }
    std::vector<float> depths;
    for (const std::string& name : Draw()) depths.push_back(The<Scenes>().FindByPath(name)->Depth());
    // Read backwards the depths must rise, since the farthest is drawn first.
    ASSERT_TRUE(std::is_sorted(depths.rbegin(), depths.rend()));
    const auto on =
        std::count_if(markers.begin(), markers.end(), [](Marker* each) { return each->IsActive(); });
    // An entry lost or listed twice could still leave the order right and would show only in the
    // count.
    ASSERT_EQ(ptrdiff_t(depths.size()), on);
  }
}

TEST_F(WorldTest, SpritesStandOnTheirPivotAndFadeAlone) {
  The<Window>().Open({100, 100});
  DeclareWorldComponents();
  Template data{
      "", Json::Parse(
              R"({ "name": "Rock", "position": [1, 0], "drawing": { "sprite": "ground/meadow_rock" } })")};
  SpriteRenderer& rock = Instantiate(data).Get<SpriteRenderer>();
  const Vec2 size = rock.GetSprite()->size / kPixelsPerUnit;
  EXPECT_LT(rock.GetSprite()->pivot.y, 0.5f);
  EXPECT_NEAR(rock.Bounds().y, -size.y * rock.GetSprite()->pivot.y, 1e-4);
  rock.SetSize({5.5f, 1});
  rock.GetObject().SetRotation(90);
  EXPECT_NEAR(rock.Bounds().height, 5.5f, 1e-4);
  SpriteRenderer& other = Copy(rock.GetObject()).Get<SpriteRenderer>();
  other.SetOpacity(0.5f);
  The<World>().Look({-10, -10, 20, 20});
  DrawList list;
  The<World>().Draw(list, {});
  // Four vertices each, the older sprite first. Alpha is the top byte, and 0.5 * 255 rounds to
  // 128.
  ASSERT_EQ(list.Vertices().size(), 8u);
  EXPECT_EQ(list.Vertices()[0].color >> 24, 255u);
  EXPECT_EQ(list.Vertices()[4].color >> 24, 128u);
}

TEST_F(WorldTest, ADrawingThatIsWantedAtOnceIsWholeWhenItIsFirstDrawn) {
  The<Window>().Open({100, 100});
  The<Assets<Sprite>>().LoadNow("ground/meadow_clearing");  // it ends while a worker may be at it
  const Asset<Sprite> star = The<Assets<Sprite>>().LoadNow("icons/star");
  // The test waits for neither workers nor loop after this change, so the pixels have to be there
  // by the time DrawSprite returns.
  The<Sprites>().SetScale(2);
  DrawList list;
  DrawSprite(list, *star, {0, 0, 200, 200}, {}, {});
  const Region& region = star->region;
  ASSERT_EQ(region.width, 200);
  EXPECT_EQ(region.texture->GetPixels().At(region.x + 100, region.y + 100) >> 24, 255u);
}

TEST_F(WorldTest, ADrawingThatIsOnItsWayFollowsTheScaleToo) {
  The<Window>().Open({100, 100});
  const Task<Asset<Sprite>> loading = The<Assets<Sprite>>().Load("icons/star");
  The<Workers>().Finish();
  // The scale changes after the workers have finished and before the loop takes its next step. The
  // star is 100 wide at scale 1, hence the 200 below.
  The<Sprites>().SetScale(2);
  The<Loop>().Step(0.1f);
  ASSERT_TRUE(HasPixels(*loading.Result()));
  EXPECT_EQ(loading.Result()->region.width, 200);
}

TEST_F(WorldTest, ADrawingIsRasterisedForTheSizeAtWhichItIsShown) {
  The<Window>().Open({100, 100});
  const Asset<Sprite> star = The<Assets<Sprite>>().LoadNow("icons/star");
  // Corners 0 and 2 lie opposite each other, so their distance in u times the texture's width is
  // the number of texels shown.
  auto texelsAcross = [&](Vec2 size) {
    DrawList list;
    DrawSprite(list, *star, {0, 0, size.x, size.y}, {}, {});
    return std::lround((list.Vertices()[2].uv.x - list.Vertices()[0].uv.x) *
                       float(list.Batches()[0].texture->Width()));
  };
  EXPECT_EQ(texelsAcross({400, 400}), 100) << "No frame waits for it";
  const std::pair<Vec2, int> cases[] = {{{110, 110}, 100}, {{168, 168}, 200}, {{900, 900}, 400},
                                        {{48, 48}, 50},    {{10, 10}, 25},    {{400, 40}, 100}};
  for (const auto& [size, texels] : cases) {
    // This call makes the wish known; the one after Finish shows what came of it.
    texelsAcross(size);
    The<Workers>().Finish();
    EXPECT_EQ(texelsAcross(size), texels) << size.x << " x " << size.y;
  }
  The<Sprites>().SetScale(2);
  // The first draw after the change gets the star's own region, 200 wide at scale 2, and not the
  // 50 texels found for this size before.
  EXPECT_EQ(texelsAcross({48, 48}), 200) << "Those of the old atlas are gone";
}

}  // namespace
}  // namespace engine
