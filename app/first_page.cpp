/*
 * Fills the first page and its list of waves, and fades the page in from behind a cover. The
 * chosen wave changes in FirstPage::Choose alone: the battle button steps it on, and WavesPanel
 * gets Choose as a callback for its rows. DeclareFirstPage has to run before content that names
 * these components is instantiated.
 */
#include "app/first_page.h"

#include "engine/tween/tween.h"
#include "engine/ui/ui_tweens.h"

namespace app {

using namespace engine;

namespace {

constexpr int32_t kWaves = 20;

class WaveRow final : public Component {
 public:
  void Show(int32_t number, bool current, std::function<void(int32_t)> choose) {
    title->SetKey("WAVE", number);
    // Grows with the square of the number: wave 1 shows 45, wave 7 shows 285 and wave 20 shows
    // 2040.
    note->SetKey("WAVE_GOLD", 40 + number * number * 5);
    mark->SetActive(current);
    // The list binds the same row again for another wave. Without this, a tap would also choose
    // the waves that the row showed before.
    bag.Clear();
    bag += button->OnClick().Subscribe([number, choose] { choose(number); });
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("title", self.title, {.required = true});
    field("note", self.note, {.required = true});
    field("mark", self.mark, {.required = true});
    field("button", self.button, {.required = true});
  }

 private:
  Ref<ui::Label> title, note;
  Ref<Object> mark;
  Ref<ui::Button> button;
};

// Things arrive with a small overshoot.
void PopIn(Object& object) {
  object.SetScale(0.7f);
  Tween::Scale(object, {1, 1, 1}, 0.2f).SetEase(Ease::OutBack);
}

}  // namespace

void FirstPage::OnCreated() {
  // Steps on by one and wraps at the end: 7 % 20 + 1 is 8, and 20 % 20 + 1 is 1.
  bag += battle->OnClick().Subscribe([this] { Choose(chosen % kWaves + 1); });
  bag += language->OnClick().Subscribe([this] { NextLanguage(); });
  bag += waves->OnClick().Subscribe([this] { OpenWaves(); });
  Choose(7);
}

void FirstPage::Choose(int32_t number) {
  for (const auto& hero : heroes) {
    // Still 0 during the call from OnCreated, so the heroes do not attack when the page opens,
    // only on later choices.
    if (chosen == 0) break;
    hero->State().Play(0, "attack_1");
    hero->State().Queue(0, "idle_1", true);
  }
  chosen = number;
  wave->SetKey("WAVE_OF", number, kWaves);
  // Wave 7 gives 0.35. Without the cast, whole-number division would give 0 for each wave below
  // the last.
  progress->SetShare(float(number) / kWaves);
}

void FirstPage::NextLanguage() {
  Translations& texts = The<Translations>();
  const auto& languages = texts.Sources().front().languages;
  auto now = std::find_if(languages.begin(), languages.end(),
                          [&](auto& each) { return each.code == texts.Current().code; });
  // The last language is followed by the first: of three, index 2 leads to 3 % 3 = 0.
  texts.SetLanguage(languages[size_t(now - languages.begin() + 1) % languages.size()].code);
}

void FirstPage::OpenWaves() {
  Object& panel = Instantiate("waves", &GetObject());
  panel.Get<WavesPanel>().Show(chosen, [this](int32_t number) { Choose(number); });
  PopIn(*panel.Child("Panel"));
}

void WavesPanel::Show(int32_t current, std::function<void(int32_t)> choose) {
  bag += close->OnClick().Subscribe([this] { Close(); });
  // Copied into each row's handler. The choice is passed on before Close destroys the panel.
  auto take = [this, choose](int32_t number) {
    choose(number);
    Close();
  };
  list->SetSource({.count = [] { return kWaves; }, .bind = [current, take](ui::ListRow& row) {
                     // Rows count from 0 and waves from 1, so row 6 shows wave 7. ScrollTo below
                     // takes the row, hence current - 1.
                     row.Get<WaveRow>().Show(row.Index() + 1, row.Index() + 1 == current, take);
                   }});
  list->ScrollTo(current - 1, 0, 0.5f);
}

void WavesPanel::Close() { GetObject().Destroy(); }

void DeclareFirstPage() {
  The<ComponentTypes>().Add<FirstPage>("FirstPage");
  The<ComponentTypes>().Add<WavesPanel>("WavesPanel");
  The<ComponentTypes>().Add<WaveRow>("WaveRow");
}

Task<> ShowFirstPage() {
  Object& cover = Instantiate("loading");
  cover.KeepAcrossScenes();
  Ref<ui::Group> group = &cover.Get<ui::Group>();
  co_await NextFrame();
  Instantiate("first_page");
  co_await NextFrame();
  Tween fading = ui::Fade(*group, 0, 0.3f);
  co_await fading.Done();
  // The cover may have gone during the waits; the reference is then empty.
  if (group) group->GetObject().Destroy();
}

}  // namespace app
