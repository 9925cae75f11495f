/*
 * Checks three helpers of the UI kit: state objects, the pool and the list of items. Each test
 * builds its scene below a fresh root and looks at the result from outside, through visibility,
 * the number of children or a written record. Spark and Diary are the smallest implementations of
 * the interfaces that the pool and the list need.
 */
#include <gtest/gtest.h>

#include "engine/scene/scenes.h"
#include "game/ui/kit/basics/simple_pool.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/view_item_list.h"

namespace Tovaru::Game {
namespace {

using engine::Object;
using engine::Task;

struct KitBasicsTest : testing::Test {
  // Has to stay above root: members are initialised in this order, and the root is created while
  // the context exists.
  engine::Context context;
  Object& root = engine::CreateObject("Root");
};

TEST_F(KitBasicsTest, AnUnlistedStateHidesAllOrChangesNothing) {
  Object &icon = root.AddChild("Icon"), &lock = root.AddChild("Lock");
  const StateObjects<int32_t> hiding{{{0, {&icon}}, {1, {&icon, &lock}}}};
  const StateObjects<int32_t, UnlistedState::ChangesNothing> keeping{{{0, {&icon}}}};
  hiding.Show(0);
  keeping.Show(7);
  EXPECT_TRUE(icon.IsSwitchedOn());
  EXPECT_FALSE(lock.IsSwitchedOn());
  // State 7 is not listed, so this hides both objects, while the same state left the icon on in
  // the variant that changes nothing.
  hiding.Show(7);
  EXPECT_FALSE(icon.IsSwitchedOn());
}

struct Spark final : engine::Component, IReleaseItem<Spark> {
  Task<> Init() override { return {}; }
  const engine::Event<Spark&>& OnReleaseItem() const override { return done; }
  void LocalRelease() override { GetObject().SetActive(false); }
  engine::EventSource<Spark&> done;
};

TEST_F(KitBasicsTest, APoolHandsOutTheFirstThatHasComeBack) {
  engine::The<engine::ComponentTypes>().Add<Spark>("Spark");
  SimplePool<Spark> pool(&engine::CreateObject("Spark").Add<Spark>(), [this] { return &root; });
  Spark &first = pool.GetItem(), &second = pool.GetItem();
  first.done.Raise(first);
  // Takes the freed first item and makes two more, then releases these three. With the second,
  // which is still in use, the root has four children.
  pool.Preload(3).Forget();
  EXPECT_EQ(root.Children().size(), 4u);
  EXPECT_TRUE(second.IsActive());
  EXPECT_EQ(&pool.GetItem(), &first);

  pool.ClearRoot();
  // ClearRoot has dropped the subscriptions, so the first item stays busy and the next call gets
  // the second.
  pool.GetItem().done.Raise(first);  // nobody listens
  EXPECT_EQ(&pool.GetItem(), &second);
}

struct Diary final : IViewItem<int32_t> {
  int32_t TargetCount() const override { return target; }
  Task<int32_t> CreateItem() override { return Task<int32_t>::Done(made++); }
  void PostActivation() override {}
  Task<> InitializeItem(int32_t, int32_t, int32_t) override { return {}; }
  bool IsItemActive(const int32_t& item) const override { return item < target; }
  void EnableItem(const int32_t& item) override { text += "+" + std::to_string(item); }
  void DisableItem(const int32_t& item) override { text += "-" + std::to_string(item); }
  int32_t target = 0, made = 0;
  std::string text;
};

TEST_F(KitBasicsTest, AListUsesItsItemsAgainBeforeItMakesMore) {
  Diary diary;
  auto& list = root.Add<ViewItemList<int32_t>>();
  list.Initialize(diary);
  // Going from 3 to 1 disables the surplus from the end and enables item 0 again. Going to 4
  // reuses 0 to 2 and makes only item 3, hence four made in all.
  for (const auto& [target, text] : {std::pair(3, "+0+1+2"), {1, "-2-1+0"}, {4, "+0+1+2+3"}}) {
    diary.target = target;
    diary.text.clear();
    list.Generate();
    EXPECT_EQ(diary.text, text);
  }
  EXPECT_EQ(diary.made, 4);
}

}  // namespace
}  // namespace Tovaru::Game
