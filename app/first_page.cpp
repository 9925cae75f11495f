#include "app/first_page.h"

#include "engine/tween/tween.h"

namespace app {

using namespace engine;

void FirstPage::OnCreated() {
  bag += battle->OnClick().Subscribe([this] { NextWave(); });
  bag += language->OnClick().Subscribe([this] { NextLanguage(); });
}

void FirstPage::NextWave() {
  number = number % 20 + 1;
  wave->SetKey("WAVE_OF", number, 20);
}

void FirstPage::NextLanguage() {
  Translations& texts = The<Translations>();
  const auto& languages = texts.Sources().front().languages;
  auto now = std::find_if(languages.begin(), languages.end(), [&](auto& each) { return each.code == texts.Current().code; });
  texts.SetLanguage(languages[size_t(now - languages.begin() + 1) % languages.size()].code);
}

void DeclareFirstPage() { The<ComponentTypes>().Add<FirstPage>("FirstPage"); }

Task<> ShowFirstPage() {
  Object& cover = Instantiate("loading");
  cover.KeepAcrossScenes();
  Ref<ui::Group> group = &cover.Get<ui::Group>();
  co_await NextFrame();
  Instantiate("first_page");
  co_await Delay(0.5f);
  Tween fading = Tween::Value(1.0f, 0.0f, 0.3f, [group](float alpha) {
    if (group) group->SetAlpha(alpha);
  });
  co_await fading.Done();
  if (group) group->GetObject().Destroy();
}

}  // namespace app
