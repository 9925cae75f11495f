/*
 * Steps a list of 400 x 400 units through real frames and compares the rows in its view, written
 * out as text, with the expected ones. The fixture's items stand for the data: a source copies an
 * item's value at the moment its row is bound, so a row that was not bound again after a change
 * gives itself away by its old number. Binding and unbinding are counted per index along the way.
 * A test calls Make first, then SetSource, and lets a frame pass before it looks.
 */
#include "engine/ui/recycling_list.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/declare.h"

namespace engine::ui {
namespace {

// Counts how often its row has left an item, which shows that a row was used again and not made
// anew.
struct Told : Component, IRecycled {
  int recycled = 0;
  void OnRecycled() override { ++recycled; }
};

struct ListTest : testing::Test {
  Context context;
  Object* root = nullptr;
  RecyclingList* list = nullptr;
  std::vector<int> items;              // what each row shows
  std::map<int32_t, int> bound;        // index and how often it is bound just now
  std::map<const Object*, int> shown;  // by row
  int bindings = 0;

  ListTest() {
    The<Window>().Open({720, 1280});
    The<Pointers>().Listen();
    DeclareUiComponents();
    The<ComponentTypes>().Add<Told>("Told");
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  // A list of 400 x 400 units. Its first kind of row is 100 high, the second 50.
  void Make(const char* fields = "{}", size_t count = 1000) {
    // Both templates are children of the list itself, so the fields can name them as "#Row" and
    // "#Small".
    const Json tree =
        Json::Parse(R"({ "name": "List", "rect": { "size": [400, 400] }, "list": )" + std::string(fields) +
                    R"(, "children": [
      { "name": "Row", "rect": { "size": [90, 100] }, "components": [{ "type": "Told" }] },
      { "name": "Small", "rect": { "size": [90, 50] }, "components": [{ "type": "Told" }] }] })");
    list = &Instantiate(Template{"list", tree}, root).Get<RecyclingList>();
    items.resize(count);
    for (size_t i = 0; i < count; ++i) items[i] = int(i);
  }
  ListSource Source() {
    return {.count = [this] { return int32_t(items.size()); },
            .bind =
                [this](ListRow& row) {
                  // No index may have two rows at once, nor be bound again before it was unbound;
                  // the count goes from 0 to 1 here and back to 0 in unbind.
                  EXPECT_EQ(++bound[row.Index()], 1);
                  // The value is kept by row object, not by index, so Seen() tells what the row
                  // was given and not what the items say now. An index past the end throws in
                  // at().
                  shown[&row.GetObject()] = items.at(size_t(row.Index()));
                  ++bindings;
                },
            .unbind = [this](ListRow& row) { EXPECT_EQ(--bound[row.Index()], 0); }};
  }
  static void Frames(int count = 1) {
    for (int i = 0; i < count; ++i) The<Loop>().Step(0.02f);
  }
  // What is seen, from the top: "3@0 4@100" is item 3 at the upper edge and item 4 below it.
  std::string Seen() const {
    std::string text;
    for (const ListRow* row : list->Rows()) {
      const engine::Rect area = row->GetObject().Rect().WorldBounds(), view = list->Rect().WorldBounds();
      // The view is taken 0.1 units smaller on each side, so that a row that only touches its edge
      // does not count as seen.
      if (!area.Overlaps({view.x + 0.1f, view.y + 0.1f, view.width - 0.2f, view.height - 0.2f})) continue;
      EXPECT_TRUE(row->GetObject().IsActive());
      // The distance runs down from the upper edge of the view to that of the row; a row that is
      // partly above the view gets a negative number.
      text += (text.empty() ? "" : " ") + std::to_string(shown.at(&row->GetObject())) + "@" +
              std::to_string(int(std::lround(view.High().y - area.High().y)));
    }
    return text;
  }
};

TEST_F(ListTest, OnlyRowsNearTheWindowExist) {
  Make(R"({ "rows": ["#Row"] })");
  list->SetSource(Source());
  Frames();
  EXPECT_EQ(Seen(), "0@0 1@100 2@200 3@300");
  // At 0.02 seconds a frame this is nearly a whole view of 400 units per frame at first.
  list->Scroll().SetVelocity({0, 20000});
  for (int i = 0; i < 100; ++i) {
    Frames();
    // The view and 100 units ahead on either side make 600 units, which touch at most 7 rows of
    // 100; one more is tolerated.
    EXPECT_LE(list->Rows().size(), 8u);
  }
  EXPECT_LE(list->Scroll().Content()->Children().size(), 12u);
  list->SetPosition(1);
  Frames();
  EXPECT_EQ(Seen(), "996@0 997@100 998@200 999@300");
  EXPECT_EQ(list->Position(), 1);
  EXPECT_FALSE(list->RowAt(0));
  // The row of the last item has shown others before it.
  EXPECT_GT(list->RowAt(999)->Get<Told>().recycled, 0);
}

TEST_F(ListTest, AReloadKeepsThePlaceAndDropsLateAnswers) {
  Make(R"({ "rows": ["#Row"] })");
  list->SetSource(Source());
  Frames();
  list->ScrollTo(500);
  Frames();
  EXPECT_EQ(Seen(), "500@0 501@100 502@200 503@300");
  const Object* row = &list->RowAt(501)->GetObject();
  const ListRow::Binding late = list->RowAt(501)->GetBinding();
  EXPECT_TRUE(late);
  for (int& item : items) item += 1000;
  list->Reload();
  Frames();
  EXPECT_EQ(Seen(), "1500@0 1501@100 1502@200 1503@300");
  // The reload bound the same object once more with another serial, so the answer that was on its
  // way is stale although the row is still there.
  EXPECT_FALSE(late);
  EXPECT_EQ(&list->RowAt(501)->GetObject(), row);  // a reload does not shuffle the rows
  // Two rows of 100 units no longer fill the view; the list has to come back from item 500 to its
  // start.
  items.resize(2);
  list->Reload();
  Frames();
  EXPECT_EQ(Seen(), "1000@0 1001@100");
  // The old source cleans up after itself.
  list->SetSource({.count = [] { return 0; }, .bind = [](ListRow&) {}});
  // Checked before the next frame: SetSource itself has to unbind the rows, and through the old
  // source's unbind.
  EXPECT_TRUE(std::all_of(bound.begin(), bound.end(), [](auto& each) { return each.second == 0; }));
  Frames();
  EXPECT_EQ(Seen(), "");
}

TEST_F(ListTest, ItemsThatComeAndGoAboveDoNotMoveWhatIsSeen) {
  Make(R"({ "rows": ["#Row"] })", 20);
  list->SetSource(Source());
  Frames();
  items.insert(items.begin(), 77);
  list->Insert(0);
  Frames();
  EXPECT_EQ(Seen(), "77@0 0@100 1@200 2@300");  // at the very start new ones show up

  list->ScrollTo(10);
  Frames();
  EXPECT_EQ(Seen(), "9@0 10@100 11@200 12@300");
  // Three come in and one goes above the view, so item 9 moves from index 10 to 12. Each change is
  // made to the items first and told to the list after it, and both are handled in one frame.
  items.insert(items.begin() + 2, {78, 79, 80});
  list->Insert(2, 3);
  items.erase(items.begin());
  list->Remove(0);
  Frames();
  EXPECT_EQ(Seen(), "9@0 10@100 11@200 12@300");
  items.erase(items.begin() + 13);  // the second one in sight
  list->Remove(13);
  bindings = 0;
  Frames();
  EXPECT_EQ(Seen(), "9@0 11@100 12@200 13@300");
  EXPECT_LE(bindings, 6);  // those above stay as they are
  // What was bound again is exactly what is bound from index 13 on, where each index now has
  // another item; index 12 and those before it keep their rows.
  EXPECT_EQ(bindings, int(std::count_if(bound.begin(), bound.end(),
                                        [](auto& each) { return each.second && each.first >= 13; })));
}

TEST_F(ListTest, RowsOfSeveralKindsMakeTheirOwnSize) {
  Make(R"({ "rows": ["#Row", "#Small"], "spacing": 10, "padding": [0, 30, 0, 20] })");
  ListSource source = Source();
  source.type = [](int32_t index) { return index % 2; };
  source.bind = [bind = source.bind](ListRow& row) {
    bind(row);
    // Every fourth turns out larger than its template.
    if (row.Type() == 0) row.GetObject().Rect().SetSizeDelta({90, row.Index() % 4 == 0 ? 200.0f : 100.0f});
  };
  list->SetSource(source);
  Frames();
  // Item 0 starts after the padding of 20 and is 200 high, so item 1 lies at 20 + 200 + 10 = 230
  // and item 2 at 230 + 50 + 10 = 290. Item 3 would begin at 400, just out of sight.
  EXPECT_EQ(Seen(), "0@20 1@230 2@290");
  list->ScrollTo(999, 0, 1);
  Frames();
  // The last item ends 30 units above the lower edge, which is the padding there: 320 + 50 + 30 =
  // 400.
  EXPECT_EQ(Seen(), "996@-60 997@150 998@210 999@320");
  list->ScrollTo(500, 0.1f);
  // The 20 frames take 0.4 seconds, well over the 0.1 that the movement lasts.
  Frames(20);
  EXPECT_EQ(Seen(), "500@0 501@210 502@270 503@380");
  // What grows above the first one in sight pushes nothing away.
  list->Scroll().Content()->Rect().SetAnchoredPosition(list->Scroll().Content()->Rect().AnchoredPosition() +
                                                       Vec2{0, 50});
  Frames();
  EXPECT_EQ(Seen(), "500@-50 501@160 502@220 503@330 504@390");
  // Item 499 lies from -110 to -60, out of sight but within the 100 units ahead, so it has a row
  // that can grow.
  list->RowAt(499)->GetObject().Rect().SetSizeDelta({90, 300});
  Frames();
  EXPECT_EQ(Seen(), "500@-50 501@160 502@220 503@330 504@390");
}

TEST_F(ListTest, GridsAndStrips) {
  // Three lanes share 400 - 2 * 5 units, 130 each. With as many lanes as fit, four of 90 take 360,
  // and half of the remaining 40 is the 20 on the left.
  const struct {
    const char* fields;
    const char* places;  // of the first five: left, top and width in the content
  } cases[] = {
      {R"({ "rows": ["#Row"], "lanes": 3, "spacing": 5 })",
       "0,0,130 135,0,130 270,0,130 0,105,130 135,105,130"},
      {R"({ "rows": ["#Row"], "lanes": 0, "stretch": false })",
       "20,0,90 110,0,90 200,0,90 290,0,90 20,100,90"},
      {R"({ "rows": ["#Row"], "along": "horizontal", "padding": 10 })",
       "10,10,90 100,10,90 190,10,90 280,10,90 370,10,90"},
  };
  for (const auto& each : cases) {
    Make(each.fields);
    // Each case has a new list but the same map, and bind expects to find every index free.
    bound.clear();
    list->SetSource(Source());
    Frames();
    std::string places;
    for (int32_t i = 0; i < 5; ++i) {
      const RectTransform& rect = list->RowAt(i)->GetObject().Rect();
      // The upper left corner, from the position of the pivot; y points up, so its sign is turned
      // below to get the distance from the top.
      const Vec2 corner = rect.AnchoredPosition() - rect.Pivot() * rect.Size() + Vec2{0, rect.Size().y};
      auto number = [](float value) { return std::to_string(int(std::lround(value))); };
      places += (i ? " " : "") + number(corner.x) + "," + number(-corner.y) + "," + number(rect.Size().x);
    }
    EXPECT_EQ(places, each.places);
    list->ScrollTo(999);
    Frames();
    EXPECT_TRUE(list->RowAt(999));
    EXPECT_EQ(list->Position(), 1);
    list->GetObject().Destroy();
    Frames();
  }
}

TEST_F(ListTest, ARowThatFailsCostsOnlyItself) {
  The<Log>().SilenceConsole();
  Make(R"({ "rows": ["#Row"] })");
  ListSource source = Source();
  source.bind = [bind = source.bind](ListRow& row) {
    if (row.Index() == 1) throw std::runtime_error("no such item");
    bind(row);
  };
  // Index 1 was never counted up, so counting it down in unbind would give -1.
  source.unbind = {};
  list->SetSource(source);
  Frames();
  // Index 1 throws before it reaches the counting bind and is missing here; its neighbours are
  // bound all the same.
  EXPECT_EQ(bound.size(), 5u);
  Object& copy = Copy(list->GetObject(), root);  // of a live list: rows are made anew
  EXPECT_EQ(copy.Child("Rows")->Children().size(), 0u);
}

}  // namespace
}  // namespace engine::ui
