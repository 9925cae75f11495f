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
  auto now = std::find_if(languages.begin(), languages.end(),
                          [&](auto& each) { return each.code == texts.Current().code; });
  texts.SetLanguage(languages[size_t(now - languages.begin() + 1) % languages.size()].code);
}

void DeclareFirstPage() { The<ComponentTypes>().Add<FirstPage>("FirstPage"); }

void ShowLoading() { Instantiate("loading").KeepAcrossScenes(); }

Task<> ShowFirstPage() {
  Instantiate("first_page");
  co_await Delay(0.5f);
  Object* cover = The<Scenes>().FindByPath("Loading");
  if (!cover) co_return;
  Tween::Change(cover->Get<ui::Group>(), &ui::Group::Alpha, &ui::Group::SetAlpha, 0, 0.3f)
      .OnDone([cover = Ref<Object>(cover)] {
        if (cover) cover->Destroy();
      });
}

}  // namespace app
