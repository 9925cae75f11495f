/*
 * Drives the endless lists, the paginator and the country pickers through a simulated screen, and
 * checks which views exist and where the content comes to rest. List tests build a window 500 high
 * with MakeList and read the bound items from Numbers; paginator tests use MakePages, which writes
 * page events into `told`, and Release, which plays a drag. Most expected numbers follow from
 * views 100 long and a window of two lengths each way.
 */
#include "framework/ui/lists/country_selector.h"
#include "framework/ui/testing/screens_testing.h"

using namespace engine;
using namespace Tovaru::InfiniteScroll;

namespace Tovaru::GameCore {
namespace {

// Refuses to speak of items that it does not have.
struct Numbers final : InfiniteAdapter {
  // Checks the list's conduct as well as feeding it: every item is bound once before it is
  // unbound, and always to a copy of the template for its type.
  explicit Numbers(int32_t count) : count(count) {}
  bool IsValidIndex(int32_t index) const override { return index >= 0 && index < count; }
  int32_t GetTypeByIndex(int32_t index) const override {
    // Fails when the list asks for the type of an item that has gone, as it might on unloading
    // after the data shrank.
    EXPECT_TRUE(IsValidIndex(index));
    return index % 2;
  }
  void BindItem(Object& view, int32_t index, int32_t type) override {
    EXPECT_EQ(view.Name(), type ? "Odd" : "Even");
    EXPECT_TRUE(bound.emplace(index, &view).second);
  }
  void UnbindItem(Object&, int32_t index, int32_t) override { EXPECT_EQ(bound.erase(index), 1u); }
  Object& InstantiateItemView(const Object& source) override { return ++made, Copy(source); }
  // Needs at least one bound item.
  std::pair<int32_t, int32_t> Range() const { return {bound.begin()->first, bound.rbegin()->first}; }

  int32_t count, made = 0;
  std::map<int32_t, Object*> bound;
};

class ListsTest : public ScreensTest {
 protected:
  VerticalInfiniteController& MakeList(int32_t count, int32_t start) {
    AddTemplate("list", "", R"({"name": "List", "rect": {"size": [400, 500]}, "scroll": {},
      "components": [{"type": "VerticalInfiniteController", "itemTemplates": ["#Even", "#Odd"]}], "children": [
      {"name": "Items", "rect": "fill"}, {"name": "Even", "active": false, "rect": {}}, {"name": "Odd", "active": false, "rect": {}}]})");
    auto& list = Make<VerticalInfiniteController>("list");
    list.SetAdapter(numbers = std::make_shared<Numbers>(count));
    list.Initiate(start);
    driver.Step(2);
    return list;
  }
  void ScrollTo(BaseInfiniteController& list, float y) {
    list.Scroll().Content()->Rect().SetAnchoredPosition({0, y});
    driver.Step(2);
  }
  // The raw position: in a vertical list it grows towards the end, opposite to the controller's
  // own Offset.
  static Vec2 Offset(const Component& part) {
    return part.GetObject().Get<ui::ScrollView>().Content()->Rect().AnchoredPosition();
  }

  // A strip of 450 in a window of 100, so page n lies at -100 * n unless the width differs. `told`
  // gets "3 " when page 3 is selected and "at 3 " when the move to it ends.
  ScrollPaginator& MakePages(const std::string& settings, float width = 100) {
    AddTemplate("pages", "",
                R"({"name": "Pages", "rect": {"size": [)" + std::to_string(width) + R"(, 200]},
      "scroll": {"horizontal": true, "vertical": false, "movement": "free", "wheelStep": 0},
      "components": [{"type": "ScrollPaginator")" +
                    settings + R"(}],
      "children": [{"name": "Strip", "rect": {"anchor": "left", "size": [450, 200]}}]})");
    auto& pages = Make<ScrollPaginator>("pages");
    bag += pages.OnPageSelected().Subscribe([this](int32_t page) { told += Format("{0} ", page); });
    bag += pages.OnEndMove().Subscribe([this](int32_t page) { told += Format("at {0} ", page); });
    driver.Step();
    return pages;
  }
  // Sets the positions by hand between the two drag calls, so that distance and speed are exact,
  // then skips far enough ahead for the glide to end.
  float Release(ScrollPaginator& pages, float from, float to, float velocity) {
    RectTransform& strip = pages.ScrollRect().Content()->Rect();
    strip.SetAnchoredPosition({from, 0});
    pages.OnBeginDrag({});
    strip.SetAnchoredPosition({to, 0});
    pages.ScrollRect().SetVelocity({velocity, 0});
    pages.OnEndDrag({});
    driver.Skip(10);
    return strip.AnchoredPosition().x;
  }

  std::shared_ptr<Numbers> numbers;
  std::string told;
};

TEST_F(ListsTest, KeepsTheViewsNearItsWindowAndUsesThemAgain) {
  auto& list = MakeList(1000, 0);
  // Views are kept up to 1000: item 9 ends there, which still lets item 10 in.
  EXPECT_EQ(numbers->Range(), std::pair(0, 10));
  const ui::ListRow::Binding first = numbers->bound[0]->Get<ui::ListRow>().GetBinding();
  for (float y = 50; y <= 2000; y += 50) ScrollTo(list, y);
  // At 2000 the kept part runs from 1500 to 3000. Item 14 ends at 1500 and just stays, and item 30
  // begins at 3000.
  EXPECT_EQ(numbers->Range(), std::pair(14, 30));
  // The view of item 0 was unbound on the way, so a binding taken earlier no longer holds.
  EXPECT_FALSE(first);
  const int32_t made = numbers->made;
  for (float y = 2000; y <= 4000; y += 50) ScrollTo(list, y);
  // Goes past the start on purpose; the list must come to rest at 0.
  for (float y = 4000; y >= -200; y -= 50) ScrollTo(list, y);
  EXPECT_EQ(numbers->made, made);
  EXPECT_EQ(Offset(list).y, 0);
  EXPECT_EQ(list.GetObject().AllBelow<ui::ListRow>().size(), numbers->bound.size());  // spare ones are hidden
}

TEST_F(ListsTest, StartsAnywhereAndRestsAtBothEnds) {
  auto& list = MakeList(30, 20);
  EXPECT_EQ(numbers->bound[20]->Rect().AnchoredPosition().y, 0);
  // Item 15 begins at -500, the limit on that side, so 14 is added too; the other side stops at
  // the last item.
  EXPECT_EQ(numbers->Range(), std::pair(14, 29));
  EXPECT_FALSE(list.ForceAddNext());
  driver.Wheel("List", -1);
  driver.Wait(0.3f);
  EXPECT_FLOAT_EQ(Offset(list).y, 90);
  ScrollTo(list, 9000);
  // Item 29 ends at 1000, which has to meet the end of a window of 500.
  EXPECT_EQ(Offset(list).y, 500);
  ScrollTo(list, -9000);
  // Item 0 lies twenty views before item 20, at -2000. The jump goes far beyond it, so this also
  // covers a step that brings the first item and passes it at once.
  EXPECT_EQ(Offset(list).y, -2000);
  EXPECT_TRUE(list.ForceAddNext());
  list.ToIndex(29);  // the others are still within reach
  driver.Step(3);
  // Item 29 now lies at 0 and ends at 100, so the content moves down by 400 to bring that end to
  // the window's.
  EXPECT_EQ(Offset(list).y, -400);
}

TEST_F(ListsTest, DataThatShrinksOrIsReplacedLeavesNoViews) {
  auto& list = MakeList(100, 50);
  // Items from 50 on are still bound here and must be unloaded although the data no longer has
  // them.
  numbers->count = 3;
  list.ToTop();
  EXPECT_EQ(numbers->Range(), std::pair(0, 2));
  ScrollTo(list, 80);  // all fit
  EXPECT_EQ(Offset(list).y, 0);
  list.SetAdapter(numbers = std::make_shared<Numbers>(0));
  // Counts hidden views too: the pools must be empty as well.
  EXPECT_TRUE(list.GetObject().AllBelow<ui::ListRow>(true).empty());
  numbers->count = 2;
  // The list has no view to build on and starts from item 0.
  list.ForceUpdateElements();
  EXPECT_EQ(numbers->Range(), std::pair(0, 1));
}

TEST_F(ListsTest, TheListForTryingOutEndsWithItsFifteenthItem) {
  AddTemplate("demo", "", R"({"name": "Demo", "rect": {"size": [300, 100]}, "scroll": {},
    "components": [{"type": "SimpleHorizontalInfiniteController", "initOnStart": true}],
    "children": [{"name": "Items", "rect": "fill", "children": [{"name": "A", "rect": {}}, {"name": "B", "rect": {}}]}]})");
  auto& list = Make<SimpleHorizontalInfiniteController>("demo");
  driver.Step(2);
  EXPECT_TRUE(driver.Find("Item_0") && !driver.Find("Item_14"));
  list.Scroll().SetVelocity({-20000, 0});
  driver.Wait(1);
  EXPECT_TRUE(driver.Find("Item_14") && !driver.Find("Item_0") && !driver.Find("Item_15"));
  // Fifteen views of 100 make 1500, less the window of 300.
  EXPECT_EQ(Offset(list).x, -1200);
}

// Each case drags the content between two places, lets go at a speed and names where it must rest.
// Without speed half a page decides: from -100, -149 goes back and -151 goes on. A fling from -100
// let go at -250 reaches -300, or only -200 when pages may not be skipped. With a minimum distance
// of 30, a drag of 40 turns the page and one of 20 does not.
TEST_F(ListsTest, AReleaseGlidesToAPage) {
  const struct {
    const char* settings;
    float from, to, velocity, rest;
  } cases[] = {
      {"", -100, -149, 0, -100},
      {"", -100, -151, 0, -200},
      {"", -100, -250, -300, -300},
      {R"(, "canSkipPagesByFling": false)", -100, -250, -300, -200},
      {R"(, "canSkipPagesByFling": false)", -200, -190, 300, -100},
      {R"(, "minDistanceToNextItem": 30)", 0, -40, 0, -100},
      {R"(, "minDistanceToNextItem": 30)", 0, -20, 0, 0},
      {R"(, "blockOnContentBounds": true)", 0, -590, 0, -400},
      {R"(, "blockOnContentBounds": true)", 0, 90, 0, 0},
      {R"(, "minVelocity": 0)", 0, -90, 0, -100},
      {R"(, "fullPageSize": false)", 0, -90, 0, -90},
  };
  for (const auto& each : cases) {
    auto& pages = MakePages(each.settings);
    EXPECT_EQ(Release(pages, each.from, each.to, each.velocity), each.rest)
        << each.settings << " " << each.to;
    // The next case makes its pages anew, with its own settings.
    pages.GetObject().Destroy();
    driver.Step();
  }
}

TEST_F(ListsTest, PagesAreToldByTheirNumberWhateverTheirWidth) {
  // The width is not a whole number, so a page number worked out from a position has to survive
  // rounding. The offset of 2 shows only in what is told: index 31 is told as 33.
  auto& pages = MakePages(R"(, "maxTimeMoveToPos": 0.5, "indexOffset": 2)", 615.483704f);
  pages.MoveToIndex(31, false);
  EXPECT_EQ(told, "33 ");
  // Longer than the 0.5 that a move may take, so its end has been told.
  driver.Wait(0.6f);
  driver.Wheel("Pages", -1);
  driver.Wait(0.6f);
  pages.LockOnIndex(3, true);
  EXPECT_EQ(told, "33 at 33 34 at 34 ");
  // While locked, even a fast fling returns to page 3; the lock itself told nothing.
  EXPECT_FLOAT_EQ(Release(pages, 0, -10, -900), -3 * 615.483704f);
  pages.Unlock();
  EXPECT_EQ(Release(pages, 0, -10, 0), 0);
}

TEST_F(ListsTest, ANewMoveEndsTheOneBefore) {
  auto& pages = MakePages("");
  pages.MoveToIndex(4, false);
  driver.Wait(0.1f);
  pages.MoveToIndex(1, false);  // much nearer, so it is there first
  driver.Wait(5);
  EXPECT_EQ(pages.ScrollRect().Content()->Rect().AnchoredPosition().x, -100);
  // No "at 4": the first move was replaced and must not report an arrival.
  EXPECT_EQ(told, "4 1 at 1 ");
}

TEST_F(ListsTest, TheWheelTurnsFromThePageThatIsSeenOrOnItsWay) {
  auto& pages = MakePages("");
  pages.MoveToIndex(5, true);
  driver.Wheel("Pages", -1);
  // The second turn comes before the first has arrived, and counts from page 6, to which it is
  // heading.
  driver.Wheel("Pages", -1);
  EXPECT_EQ(told, "6 7 ");

  AddTemplate("page", "", R"({"name": "Page", "rect": {"size": [400, 500]}, "scroll": {}, "children": [
      {"name": "Form", "rect": {"anchor": "top", "size": [400, 600]}}]})");
  auto& page = Make<ui::ScrollView>("page");
  pages.GetObject().SetParent(page.Content());
  driver.Step();
  driver.Wheel("Pages", -1);
  driver.Wait(0.3f);
  EXPECT_EQ(told, "6 7 ");
  EXPECT_FLOAT_EQ(Offset(page).y, 90) << "the page around it scrolls instead";
  // The form is now shorter than its window of 500, so the outer page has nowhere to scroll and
  // the wheel is left to the pages.
  page.Content()->Rect().SetSize({400, 400});
  driver.Wait(1);
  driver.Wheel("Pages", -1);
  EXPECT_EQ(told, "6 7 8 ") << "that shows all it has";
}

TEST_F(ListsTest, BothPickersFindTheirCountryOrTheUnknownFlag) {
  const CountriesContainer countries({"ru", "any", "de", "unk", "cn", "us"});
  auto& full = Make<CountrySelector>("widgets/country_picker");
  auto& sorted = Make<SearchCountrySelector>("widgets/country_search");
  full.Inject(countries);
  sorted.Inject(countries, {"us"});
  for (BaseCountrySelector* picker : std::initializer_list<BaseCountrySelector*>{&full, &sorted}) {
    picker->Initiate("de");
    // A code in capitals finds its flag, "tw" leads to the flag of "cn", and a code that is not in
    // the container gives "unk".
    for (auto [given, chosen] : {std::pair("RU", "ru"), {"tw", "cn"}, {"zz", "unk"}}) {
      picker->Select(given);
      EXPECT_EQ(picker->Selected(), chosen);
    }
    picker->Select("any");
    // "any" is in the container, yet only a picker that asks for it may offer it.
    EXPECT_EQ(picker->Selected(), picker->NeedAnyCountry() ? "any" : "unk");
  }
}

TEST_F(ListsTest, APickerReportsTheFlagThatItShows) {
  const CountriesContainer countries({"ru", "any", "de", "unk", "cn", "us"});
  AddTemplate("faint", "widgets/country_picker", R"({"components": [
    {"type": "CountrySelector", "infiniteController": "#Flags", "paginator": "#Flags", "precedingItemOpacity": 0.5}]})");
  auto& picker = Make<CountrySelector>("faint");
  picker.Inject(countries);
  picker.Initiate("cn");
  driver.Tap("Flag[3]");
  EXPECT_EQ(picker.Selected(), "de");
  EXPECT_EQ(driver.Text("CountryText"), "Germany");
  // The flag before the chosen one is faint.
  EXPECT_EQ(driver.Get("Flag[2]/Picture").Get<ui::Image>().GetColor().a, 0.5f);
  // Selects what is already selected, with no wait after the tap; the next tap must still count
  // from this flag.
  picker.Select("de");
  driver.Tap("Flag[4]");  // one further, as before
  EXPECT_EQ(picker.Selected(), "ru");
  driver.Wait(0.5f);
  driver.Drag("Flags", {-340, 0}, 3);  // flung beyond the last one
  driver.Wait(1);
  driver.Wheel("Flags", -1);
  driver.Wheel("Flags", 1);
  driver.Wait(1);
  EXPECT_EQ(picker.Selected(), "ru");
  // The selected code and the flag inside the frame must still agree after the overshoot and the
  // turns both ways.
  EXPECT_NEAR(driver.Center("Flag[4]").x, driver.Center("Frame").x, 0.5);
}

}  // namespace
}  // namespace Tovaru::GameCore
