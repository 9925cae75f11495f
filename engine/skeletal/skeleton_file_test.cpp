/*
 * Checks the reader from JSON text to a playing figure. Most tests pass a short skeleton through
 * the fixture's Read, which replaces the art by a made-up frame, and then look at the faults, at
 * bone positions or at the corners of the mesh. The later ones read the real content and the SVG
 * frame itself.
 */
#include "engine/skeletal/skeleton_file.h"

#include <gmock/gmock.h>

#include "engine/data/assets.h"
#include "engine/data/content.h"
#include "engine/skeletal/figure.h"

namespace engine::skeletal {
namespace {

using testing::ElementsAre;

class SkeletonFileTest : public testing::Test {
 protected:
  std::shared_ptr<const SkeletonData> Read(const char* text) {
    const Json json = Json::ParseContent(text);
    Reading reading(true);
    auto data = ReadSkeleton(
        "test", json,
        [](const std::string& picture) -> std::optional<Rect> {
          if (picture == "missing" || picture.starts_with("empty/")) return std::nullopt;
          // A frame 2 wide and 6 high, with the joint in the middle of its upper edge. "missing"
          // and all in "empty/" have no drawing, which the fault tests need.
          return Rect{-1, -6, 2, 6};
        },
        reading);
    faults.clear();
    for (auto& fault : reading.faults) faults.push_back(std::to_string(fault.line) + ": " + fault.message);
    return data;
  }
  Context context;
  std::vector<std::string> faults;
};

TEST_F(SkeletonFileTest, SaysWhatIsWrongAndWhere) {
  auto data = Read(R"({
    "bones": {
      "head": { "on": "neck" },
      "tail": {}
    },
    "slots": {
      "tail": { "shows": "missing" },
      "face": { "on": "root", "shows": ["face"], "glow": 1 }
    },
    "order": ["tail on face"],
    "skins": { "red": ["empty"] },
    "animations": {
      "run": {
        "length": 1,
        "bones": { "tail": { "turn": [[0, 1], [0, 2]],
                             "move": [[0.5, 1]],
                             "scale": [[2, 1, "slowly"]] } },
        "slots": { "face": { "show": [[0, "smile"]] } },
        "events": [[3, "hit"]]
      }
    }
  })");
  EXPECT_THAT(faults,
              testing::UnorderedElementsAre(
                  "3: \"head\" hangs on no bone of this skeleton", "7: there is no drawing of \"missing\"",
                  "8: unknown member \"glow\"", "10: expected \"one above other\" or \"one below other\"",
                  "11: the skin \"red\" has no drawing of what is shown here",
                  "15: the key must be later than the one before it", "16: expected [time, x, y]",
                  "17: expected smooth, in, out, over, linear, step or the four numbers of a curve",
                  "17: the key lies behind the end of its animation", "18: \"face\" cannot show \"smile\"",
                  "19: the key lies behind the end of its animation"));
  Figure figure(data);  // what was sound is there
  figure.state.Play(0, "run");
  figure.Advance(0.1f);
  // The slot "tail" found no drawing, so "face" alone makes a piece.
  EXPECT_EQ(figure.mesh.pieces.size(), 1u);
}

TEST_F(SkeletonFileTest, ACycleLeadsFromItsLastKeyToItsFirst) {
  auto data = Read(R"({
    "scale": 1,
    "slots": {},
    "animations": { "swing_1 swing_2": {
      "length": 4, "cycle": true,
      "bones": { "root": { "move": [[1, 10, 0], [3, 30, 0, "linear"]] } }
    } }
  })");
  EXPECT_THAT(faults, ElementsAre());
  Figure figure(data);
  // Plays the second of the two names, so this also checks that one entry yields an animation for
  // each.
  figure.state.Play(0, "swing_2", true);
  auto at = [&](float seconds) {
    figure.Advance(seconds);
    return figure.skeleton.PositionOf(0).x;
  };
  // The copy of the last key at -1 with 30 and the first key at 1 with 10 meet half way at 0,
  // which gives 20.
  EXPECT_FLOAT_EQ(at(0), 20);  // half way from the last key of the loop before
  EXPECT_FLOAT_EQ(at(1), 10);
  EXPECT_FLOAT_EQ(at(1), 20);
  EXPECT_FLOAT_EQ(at(1), 30);
  // Four seconds in, the cycle starts over, again at 20.
  EXPECT_FLOAT_EQ(at(1), 20);
}

TEST_F(SkeletonFileTest, EasingSaysHowAKeyIsReached) {
  auto data = Read(R"({
    "scale": 1, "slots": {},
    "bones": { "a": {}, "b": {}, "c": {}, "d": {} },
    "animations": { "move": { "length": 1, "bones": {
      "a": { "move": [[0, 0, 0], [1, 1, 0, "step"]] },
      "b": { "move": [[0, 0, 0], [1, 1, 0, "linear"]] },
      "c": { "move": [[0, 0, 0], [1, 1, 0, [0, 0, 1, 1]]] },
      "d": { "move": [[0, 0, 0], [1, 1, 0, "over"]] }
    } } }
  })");
  Figure figure(data);
  figure.state.Play(0, "move");
  figure.Advance(0.7f);
  auto x = [&](const char* bone) { return figure.skeleton.PositionOf(data->FindBone(bone)).x; };
  // A stepped key holds the old value until its own time, so at 0.7 nothing has moved yet.
  EXPECT_EQ(x("a"), 0);
  EXPECT_NEAR(x("b"), 0.7f, 0.001f);
  // Handles at (0, 0) and (1, 1) make x and y equal all along, so this curve must match the linear
  // one.
  EXPECT_NEAR(x("c"), 0.7f, 0.001f);
  EXPECT_GT(x("d"), 1);
  figure.Advance(0.3f);
  // Whatever the easing, each bone arrives exactly at its key; the fixed last height of a curve
  // sees to that.
  for (const char* bone : {"a", "b", "c", "d"}) EXPECT_FLOAT_EQ(x(bone), 1) << bone;
}

TEST_F(SkeletonFileTest, APictureBendsWithItsBones) {
  auto data = Read(R"({
    "scale": 1,
    "bones": { "cape": {}, "hem": { "on": "cape", "at": [0, -6] } },
    "slots": { "cape": { "shows": { "cape": { "bend": ["cape", "hem"], "grid": [1, 2] } } } },
    "animations": { "blow": { "length": 1, "bones": { "hem": { "move": [[0, 4, 0]] } } } }
  })");
  Figure figure(data);
  figure.state.Play(0, "blow");
  figure.Advance(0);
  figure.Rebuild();
  const Mesh& mesh = figure.mesh;
  // A grid of 1 by 2 has 2 * 3 corners, and its 2 cells take 6 indices each.
  ASSERT_EQ(mesh.points.size(), 6u);
  EXPECT_EQ(mesh.indices.size(), 12u);
  EXPECT_EQ(mesh.points[0], (Vec2{-1, 0}));
  // The hem moves 4 to the right. This corner lies half way between the bones, so it goes 2, from
  // -1 to 1; the top stays, and the corner at the hem goes the full 4, from -1 to 3.
  EXPECT_EQ(mesh.points[2], (Vec2{1, -3}));
  EXPECT_EQ(mesh.points[4], (Vec2{3, -6}));
}

TEST(SkeletonsContent, IsSoundAndPlays) {
  Context context;
  for (const std::string& path : The<Content>().List("assets/skeletons", ".json")) {
    // Cuts off "assets/skeletons/", 17 characters, and ".json", 5, to get the name.
    const std::string name = path.substr(17, path.size() - 17 - 5);
    Reading reading(true);
    const std::shared_ptr<const SkeletonData> data = ReadSkeleton(name, reading);
    for (const Fault& fault : reading.faults) ADD_FAILURE() << The<Content>().Where(fault);
    for (auto& animation : data->animations) {
      // A new figure for each animation, so that none starts from the pose another has left.
      Figure figure(data);
      figure.state.Play(0, animation->name);
      for (int frame = 0; frame < 10; ++frame) {
        // Ten steps cover the whole length, and the figure must have something to show at each of
        // them.
        figure.Advance(animation->length / 10);
        figure.Rebuild();
        EXPECT_FALSE(figure.mesh.bounds.IsEmpty()) << path << " " << animation->name;
      }
    }
  }
}

TEST(Skeletons, BuildOnEachOther) {
  Context context;
  DeclareSkeletons();
  const auto front = The<Assets<SkeletonData>>().LoadNow("hero"),
             back = The<Assets<SkeletonData>>().LoadNow("hero_back");
  EXPECT_EQ(front->bones.size(), back->bones.size());
  EXPECT_EQ(front->FindAnimation("attack_2")->TimeOf("hit"), back->FindAnimation("attack_2")->TimeOf("hit"));
  auto pictures = [](const Asset<SkeletonData>& data) {
    std::string all;
    // Lists the pictures in the order of the mesh's pieces, so the substrings below check the draw
    // order as well as what is shown.
    for (auto& piece : Figure(data).mesh.pieces) all += data->pictures[size_t(piece.picture)] + " ";
    return all;
  };
  EXPECT_THAT(pictures(front), testing::HasSubstr("hero/head hero/eyes hero/mouth hero/sword"));
  EXPECT_THAT(pictures(back), testing::HasSubstr("hero/sword hero/arm"));
  EXPECT_THAT(pictures(back), testing::Not(testing::HasSubstr("eyes")));
}

TEST(FrameOfDrawing, IsItsViewBoxTurnedUp) {
  // The width before the viewBox must not be taken for one of its numbers.
  EXPECT_EQ(FrameOfDrawing(R"(<svg width="20" viewBox="-10 -30.5 20 40">)"), (Rect{-10, -9.5f, 20, 40}));
  EXPECT_EQ(FrameOfDrawing("<svg width=\"20\">"), std::nullopt);
  EXPECT_EQ(FrameOfDrawing("<svg viewBox=\"1 2\">"), std::nullopt);
}

}  // namespace
}  // namespace engine::skeletal
