// What a frame of the interface costs without drawing.
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/declare.h"
#include "engine/ui/image.h"
#include "engine/ui/recycling_list.h"

using namespace engine;
using namespace engine::ui;

namespace {

// The context is a member and therefore exists before the constructor's body, whose The<> calls
// need it. The root is a plain pointer and is not deleted here.
struct Screen {
  Screen() {
    The<Window>().Open({720, 1280});
    The<Pointers>().Listen();
    DeclareUiComponents();
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  Context context;
  Object* root = nullptr;
};

// A scroll view with a column of 60 cards, each a panel with an icon, a bar, a price and a button: 300
// elements.
struct Shop : Screen {
  // The base constructor has run by now, so root is set and the canvas is in place.
  Shop() {
    Object& view = root->AddChild("view");
    view.GetOrAddRect().Fill();
    Object& cards = view.AddChild("cards");
    // Anchored along the whole top edge with the pivot at the top, the column takes its parent's
    // width and grows downwards as its height is fitted to the cards.
    cards.GetOrAddRect().SetAnchors({0, 1}, {1, 1});
    cards.Rect().SetPivot({0.5f, 1});
    cards.Add<ColumnLayout>().SetSpacing(8);
    cards.Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
    view.Add<ScrollView>();
    for (int i = 0; i < 60; ++i) {
      Object& card = cards.AddChild("card");
      card.GetOrAddRect().SetSizeDelta({600, 120});
      card.Add<Image>();
      card.Add<RowLayout>().SetSpacing(8);
      for (const char* part : {"icon", "bar", "price"}) card.AddChild(part).Add<Image>();
      Object& button = card.AddChild("buy");
      button.Add<Image>();
      button.Add<Button>();
    }
    // Takes the first frame, with all the new elements in it, outside the measured loop.
    The<Loop>().Step(0.016f);
  }
};

void StillScreen(benchmark::State& state) {
  Shop shop;
  for (auto _ : state) The<Loop>().Step(0.016f);
}
BENCHMARK(StillScreen)->Unit(benchmark::kMicrosecond);

void OneElementChangesItsSize(benchmark::State& state) {
  Shop shop;
  RectTransform& rect = shop.root->Child("view/cards/card/bar")->Rect();
  float width = 100;
  for (auto _ : state) {
    // The width changes between 200 and 100, since 300 - 100 is 200 and 300 - 200 is 100. A fixed
    // value would leave nothing to lay out after the first frame.
    rect.SetSizeDelta({width = 300 - width, 40});
    The<Loop>().Step(0.016f);
  }
}
BENCHMARK(OneElementChangesItsSize)->Unit(benchmark::kMicrosecond);

// Half a window further in each frame, so that rows are bound anew all the time.
void ListOf10000Rows(benchmark::State& state) {
  Screen screen;
  // The list names its row template as "#Row", which is the child called "Row" below it. A row of
  // 112 and the spacing of 8 give the 120 used for scrolling.
  const Json tree =
      Json::Parse(R"({ "name": "List", "rect": "fill", "list": { "rows": ["#Row"], "spacing": 8 },
    "children": [{ "name": "Row", "rect": { "size": [600, 112] }, "image": {}, "children": [
      { "name": "Icon", "image": {} }, { "name": "Name", "image": {} }, { "name": "Take", "image": {}, "button": {} }] }] })");
  auto& list = Instantiate(Template{"list", tree}, screen.root).Get<RecyclingList>();
  int64_t bound = 0;
  // Binding only counts, so the time is that of the list itself and not of filling rows.
  list.SetSource({.count = [] { return 10'000; }, .bind = [&](ListRow&) { ++bound; }});
  The<Loop>().Step(0.016f);
  float position = 0;
  for (auto _ : state) {
    // The position is a share of the whole length, 10,000 rows of 120 or 1,200,000. A step of 640
    // is about 0.00053 and brings in 5 to 6 rows; after some 1875 frames the list starts again at
    // the top.
    position += 640.0f / (10'000 * 120);
    if (position > 1) position = 0;
    list.SetPosition(position);
    The<Loop>().Step(0.016f);
  }
  state.counters["rows"] = double(list.Rows().size());
  state.counters["bound a frame"] = benchmark::Counter(double(bound), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ListOf10000Rows)->Unit(benchmark::kMicrosecond);

}  // namespace
