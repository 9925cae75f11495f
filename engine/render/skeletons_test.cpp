/*
 * Checks players, renderers and followers in a running loop with the skeleton "hero". The fixture
 * makes one player at (5, 1), and Step drives whole frames of 0.05 seconds, so that posing, events
 * and late frames come in their real order.
 */
#include "engine/render/skeletons.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/skeletal/skeleton_file.h"

namespace engine {
namespace {

struct SkeletonsTest : testing::Test {
  // Stands first so that it is there before the objects are created.
  Context context;
  Object* hero = nullptr;
  SkeletonPlayer* player = nullptr;

  SkeletonsTest() {
    skeletal::DeclareSkeletons();
    hero = &CreateObject("hero");
    hero->SetPosition({5, 1});
    player = &hero->Add<SkeletonPlayer>();
    player->SetSkeleton(The<Assets<skeletal::SkeletonData>>().LoadNow("hero"));
  }
  void Step(int frames = 1) {
    while (frames-- > 0) The<Loop>().Step(0.05f);
  }
  // Draws into a fresh list, so the count is that of this part alone.
  size_t CornersOf(int32_t part) {
    DrawList list;
    player->Draw(list, {}, part, kWhite, {});
    return list.Vertices().size();
  }
};

TEST_F(SkeletonsTest, EventsComeBetweenFramesWhoeverDrivesIt) {
  int hits = 0;
  const Subscription hearing = player->State().OnEvent().Subscribe(
      [&](const skeletal::TrackEvent& event) { hits += event.event && event.event->name == "hit"; });
  player->State().Play(0, "attack_1");
  // 40 steps are 2 seconds, as much as the Advance(2) below, so both ways of driving reach the
  // hit.
  Step(40);
  EXPECT_EQ(hits, 1);

  player->SetRunsByItself(false);
  player->State().Play(0, "attack_1");
  Step(40);
  EXPECT_EQ(hits, 1);
  // Advancing by hand only stores the event; the count rises with Deliver.
  player->Advance(2);
  EXPECT_EQ(hits, 1);
  player->State().Deliver();
  EXPECT_EQ(hits, 2);
}

TEST_F(SkeletonsTest, AListenerMayEndAnySkeleton) {
  Object& other = CreateObject("other");
  other.Add<SkeletonPlayer>().SetSkeleton(player->Data());
  // Both players end while Run is delivering, so its loop meets entries that were emptied under
  // it.
  const Subscription hearing = player->State().OnEvent().Subscribe(
      [&](const skeletal::TrackEvent&) { hero->Destroy(), other.Destroy(); });
  player->State().Play(0, "idle_1");
  Step(3);
  EXPECT_EQ(The<Scenes>().FindFirst<SkeletonPlayer>(), nullptr);
}

TEST_F(SkeletonsTest, PartsBetweenSeparatorsHavePlacesOfTheirOwn) {
  const size_t whole = CornersOf(SkeletonPlayer::kAllParts);
  player->Skeleton().SetSeparators({player->Data()->FindSlot("body")});
  auto& renderer = hero->Add<SkeletonRenderer>();
  const auto parts = renderer.Split();
  ASSERT_EQ(parts.size(), 2u);
  EXPECT_FALSE(renderer.IsActive());
  // The mesh of this frame was built by the first CornersOf, before the separator was set. A new
  // frame makes Draw use a newer one.
  Step();
  EXPECT_GT(CornersOf(0), 0u);
  EXPECT_GT(CornersOf(1), 0u);
  // No piece is lost or drawn in both parts.
  EXPECT_EQ(CornersOf(0) + CornersOf(1), whole);
  EXPECT_EQ(CornersOf(2), 0u);
}

TEST_F(SkeletonsTest, ThingsStayAtTheirBone) {
  Object& flag = CreateObject("flag");
  flag.Add<BoneFollower>().Follow(*player, "head");
  player->State().Play(0, "run_1", true);
  const Vec3 before = flag.Position();
  // No frame has passed yet: Follow itself has moved the flag up from the ground.
  EXPECT_GT(before.y, 1.2f);
  Step(3);
  EXPECT_NE(flag.Position(), before);
  const Affine bone = player->PlaceOfBone("head");
  EXPECT_NEAR(Distance(flag.Position().Flat(), {bone.dx, bone.dy}), 0, 1e-4f);

  // The interface counts in pixels of the drawings.
  const float height = player->PlaceOfBone("head").dy - 1;
  // With a rect, ToWorld scales by kPixelsPerUnit, so the head's height above the hero grows by
  // that factor.
  hero->GetOrAddRect();
  EXPECT_NEAR(player->PlaceOfBone("head").dy - hero->Position().y, height * kPixelsPerUnit, 0.01f);
}

TEST_F(SkeletonsTest, PicturesStayAsLongAsTheirSkeleton) {
  // This copy keeps the skeleton alive after the hero is gone, and with it the entry that holds
  // the sprites.
  Asset<skeletal::SkeletonData> data = player->Data();
  const size_t loaded = The<Assets<Sprite>>().CountLoaded();
  hero->Destroy();
  Step();
  EXPECT_EQ(The<Assets<Sprite>>().CountLoaded(), loaded);
  const auto before = The<Skeletons>().DrawingsOf(data);
  // Compares the pointers: the second call must find the same list and not make another.
  EXPECT_EQ(before, The<Skeletons>().DrawingsOf(data));
}

}  // namespace
}  // namespace engine
