/*
 * Plays a small two-bone arm through Figure and checks where its points land, which pieces are
 * drawn and what listeners hear. The fixture reads the skeleton from text, subscribes one listener
 * that turns each event into a short line, and hands the lines out through Heard. Init already
 * leaves a pose and a mesh; what an animation does to them shows up only after Advance or Rebuild.
 */
#include "engine/skeletal/figure.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/skeletal/skeleton_file.h"

namespace engine::skeletal {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// An arm of two bones of length 10 that hangs on a body at height 20.
constexpr const char* kArm = R"({
  "scale": 1, "mix": 0,
  "bones": {
    "hand": { "on": "arm", "at": [10, 0] },
    "arm": { "on": "body" },
    "body": { "at": [0, 20] }
  },
  "slots": {
    "body": { "shows": ["calm", "angry"] },
    "arm": {},
    "shot-slot": { "on": "hand", "point": [0, 5] }
  },
  "skins": { "gold": ["gold"] },
  "animations": {
    "wave": {
      "length": 1,
      "bones": { "arm": { "turn": [[0, 0], [1, 90, "linear"]] } },
      "slots": { "body": { "show": [[0.5, "angry"]] } },
      "order": [[0.5, "arm below body"]],
      "events": [[0, "lift"], [0.6, "hit"]]
    },
    "rest": { "length": 2, "mix": 1, "bones": { "body": { "move": [[0, 8, 0]] } } }
  }
})";

class FigureTest : public testing::Test {
 protected:
  FigureTest() {
    const Json json = Json::ParseContent(kArm);
    Reading reading(true);
    // Gives the pictures their sizes: of the names with a slash only gold/arm exists, and plain
    // names are all 8 by 8 around their origin.
    auto frame = [](const std::string& picture) -> std::optional<Rect> {
      if (picture == "gold/arm") return Rect{0, -1, 20, 2};
      if (picture.find('/') != std::string::npos) return std::nullopt;
      return Rect{-4, -4, 8, 8};
    };
    data = ReadSkeleton("arm", json, frame, reading);
    for (auto& fault : reading.faults) ADD_FAILURE() << fault.line << ": " << fault.message;
    figure.Init(data);
    told = figure.state.OnEvent().Subscribe([this](const TrackEvent& event) {
      // Indexed by TrackMoment, so the order must match that enum.
      constexpr const char* kNames[] = {"start", "interrupt", "end", "dispose", "complete", "event"};
      heard.push_back(event.entry->animation->name + " " +
                      (event.event ? event.event->name : kNames[int(event.moment)]));
    });
  }
  std::vector<std::string> Heard() {
    figure.state.Deliver();
    // Empties the list, so each call returns only what came since the last one.
    return std::exchange(heard, {});
  }
  Vec2 Hand() const { return figure.skeleton.PositionOf(data->FindBone("hand")); }
  std::vector<std::string> Pictures(std::span<const Mesh::Piece> pieces) const {
    std::vector<std::string> names;
    for (auto& piece : pieces) names.push_back(data->pictures[size_t(piece.picture)]);
    return names;
  }

  Context context;
  std::shared_ptr<const SkeletonData> data;
  Figure figure;
  std::vector<std::string> heard;
  Subscription told;
};

MATCHER_P2(Near, x, y, "") {
  return std::abs(arg.x - float(x)) < 0.01f && std::abs(arg.y - float(y)) < 0.01f;
}

TEST_F(FigureTest, BonesCarryWhatHangsOnThem) {
  EXPECT_THAT(Hand(), Near(10, 20));
  figure.state.Play(0, "wave");
  figure.Advance(1);
  // A quarter turn swings the hand from 10 beside the arm's root at (0, 20) to 10 above it, and
  // its point from (0, 5) to (-5, 0) as seen from the hand.
  EXPECT_THAT(Hand(), Near(0, 30));
  EXPECT_THAT(figure.skeleton.PointOf(data->FindSlot("shot-slot")), Near(-5, 30));
  figure.skeleton.scale.x = -1;
  EXPECT_THAT(figure.skeleton.PointOf(data->FindSlot("shot-slot")), Near(5, 30));
}

TEST_F(FigureTest, TellsWhatHappenedInOrderAndOnlyWhenAsked) {
  figure.state.Play(0, "wave", true);
  figure.Advance(1.7f);
  EXPECT_THAT(heard, IsEmpty());
  // 1.7 seconds are one full loop and 0.7 of the next, past both events each time.
  EXPECT_THAT(Heard(),
              ElementsAre("wave start", "wave lift", "wave hit", "wave complete", "wave lift", "wave hit"));

  figure.state.Queue(0, "rest");
  // This brings the loop to 0.9, so of the 0.6 below 0.1 finish it and 0.5 are left for rest.
  figure.Advance(0.2f);
  EXPECT_THAT(Heard(), IsEmpty());
  figure.Advance(0.6f);  // half a second of the next one, which fades in over one
  EXPECT_THAT(Heard(), ElementsAre("wave complete", "wave interrupt", "rest start"));
  EXPECT_NEAR(figure.state.Current(0)->Time(), 0.5f, 0.001f);
  figure.Advance(3);
  EXPECT_THAT(Heard(), ElementsAre("rest complete", "wave end", "wave dispose"));
  figure.Advance(3);
  EXPECT_THAT(Heard(), IsEmpty());  // it holds its last pose
}

TEST_F(FigureTest, WhatNeverBeganIsOnlyDisposedOf) {
  figure.state.Play(0, "wave");
  figure.state.Queue(0, "rest");
  figure.state.Play(0, "wave");
  // Zero seconds are enough for the event at 0, and with a mix of 0 the first wave is gone at
  // once.
  figure.Advance(0);
  EXPECT_THAT(Heard(), ElementsAre("wave start", "rest dispose", "wave interrupt", "wave start", "wave lift",
                                   "wave end", "wave dispose"));
}

TEST_F(FigureTest, ListenersMayPlayTheNextAnimation) {
  auto entry = figure.state.Play(0, "wave");
  entry->onEvent = [&](const TrackEvent& event) {
    if (event.moment == TrackMoment::Complete) figure.state.Play(0, "rest");
  };
  figure.Advance(1);
  // What the listener sets off joins the end of the list and is told in the same Deliver. The wave
  // does not end yet, since rest has a mix of 1.
  EXPECT_THAT(Heard(), ElementsAre("wave start", "wave lift", "wave hit", "wave complete", "wave interrupt",
                                   "rest start"));
}

TEST_F(FigureTest, AnimationsFadeIntoEachOther) {
  figure.state.Play(0, "wave");
  figure.Advance(1);
  figure.state.Play(0, "rest");
  figure.Advance(0.5f);  // half way between an arm at 90 degrees and one at 0, a body at 0 and one at 8
  // The arm stands at 45 degrees, 10 * cos 45 = 7.071, and the body has moved 4 of 8.
  EXPECT_THAT(Hand(), Near(4 + 7.071, 20 + 7.071));
  figure.Advance(0.5f);
  // The fade of 1 second is over: 8 for the body plus 10 for the arm.
  EXPECT_THAT(Hand(), Near(18, 20));
  figure.state.Stop(0);
  figure.Advance(0);
  EXPECT_THAT(Hand(), Near(10, 20));
  EXPECT_EQ(figure.state.Current(0), nullptr);
}

TEST_F(FigureTest, HigherTracksShowOverLowerOnes) {
  figure.state.Play(0, "rest");
  figure.state.Play(1, "wave")->alpha = 0.5f;
  figure.Advance(1);
  // Half of 90 degrees comes from track 1, the whole move of 8 from track 0, where rest had
  // nothing to fade from.
  EXPECT_THAT(Hand(), Near(8 + 7.071, 20 + 7.071));
}

TEST_F(FigureTest, TimeScalesMultiply) {
  figure.state.timeScale = 2;
  figure.state.Play(0, "wave")->timeScale = 0.25f;
  figure.Advance(1);
  EXPECT_NEAR(figure.state.Current(0)->Time(), 0.5f, 0.001f);
}

TEST_F(FigureTest, AMissingAnimationEndsSoonSoThatNobodyWaitsForever) {
  The<Log>().SilenceConsole();
  figure.state.Play(0, "jump");
  // Just the length of the pause that replaces it.
  figure.Advance(0.3f);
  EXPECT_THAT(Heard(), ElementsAre("jump start", "jump complete"));
}

TEST_F(FigureTest, BuildsPiecesFromBackToFront) {
  EXPECT_THAT(Pictures(figure.mesh.pieces), ElementsAre("calm", "arm"));
  // The two boxes of 8 by 8 both lie around (0, 20), so they share one outline.
  EXPECT_EQ(figure.mesh.bounds, (Rect{-4, 16, 8, 8}));
  EXPECT_THAT(figure.mesh.points[0], Near(-4, 24));  // the upper left corner
  EXPECT_THAT(figure.mesh.uvs[0], Near(0, 0));

  figure.skeleton.SetSeparators({data->FindSlot("arm")});
  figure.state.Play(0, "wave");
  figure.Advance(0.5f);
  figure.Rebuild();
  // At 0.5 the order puts the arm first, and the cut comes before it, so nothing is left for layer
  // 0.
  EXPECT_THAT(Pictures(figure.mesh.Layer(0)), IsEmpty());
  EXPECT_THAT(Pictures(figure.mesh.Layer(1)), ElementsAre("arm", "angry"));
}

TEST_F(FigureTest, KeepsWhatTheGameSetsWhileAnimationsPlay) {
  const int32_t body = data->FindSlot("body");
  EXPECT_TRUE(figure.skeleton.SetSkin("gold"));
  EXPECT_FALSE(figure.skeleton.SetSkin("silver"));
  EXPECT_TRUE(figure.skeleton.SetAttachment(body, ""));
  figure.skeleton.SetSlotColor(data->FindSlot("arm"), {1, 0, 0, 1});
  figure.skeleton.color = {1, 1, 1, 0.5f};
  figure.state.Play(0, "rest");
  figure.Advance(0.1f);
  figure.Rebuild();
  // The body shows nothing, so just the arm remains, in red with the figure's half alpha.
  EXPECT_THAT(Pictures(figure.mesh.pieces), ElementsAre("gold/arm"));
  EXPECT_EQ(figure.mesh.pieces[0].color, (Color{1, 0, 0, 0.5f}));
  figure.Init(data);
  EXPECT_THAT(Pictures(figure.mesh.pieces), ElementsAre("calm", "arm"));
}

TEST_F(FigureTest, ManyAdvanceOnWorkersAndTellOnTheMainThread) {
  std::vector<Figure> crowd(64);
  int hits = 0;
  const auto main = std::this_thread::get_id();
  std::vector<Subscription> listeners;
  for (Figure& each : crowd) {
    each.Init(data);
    each.state.Play(0, "wave", true);
    listeners.push_back(each.state.OnEvent().Subscribe([&](const TrackEvent& event) {
      EXPECT_TRUE(std::this_thread::get_id() == main);
      hits += event.event && event.event->name == "hit";
    }));
  }
  for (int frame = 0; frame < 100; ++frame) {
    The<Workers>().ForEach(crowd.size(), [&](size_t i) { crowd[i].Advance(0.05f); });
    for (Figure& each : crowd) each.state.Deliver();
  }
  // 100 frames of 0.05 make 5 seconds; the fifth hit comes near 4.6, so rounding at the last loop
  // end can't change the count.
  EXPECT_EQ(hits, 64 * 5);
}

}  // namespace
}  // namespace engine::skeletal
