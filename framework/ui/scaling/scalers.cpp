/*
 * Registers scalers under their keys, fits a canvas to the window in whole steps and fills images
 * that have no picture. The canvas is fitted once on creation and again at each resize.
 */
#include "framework/ui/scaling/scalers.h"

#include "engine/render/window.h"
#include "engine/ui/image.h"

using engine::Task;
using engine::The;
using engine::ui::Canvas;
using engine::ui::Image;

namespace Tovaru::GameCore::Scaling {

void KeyedScaler::OnCreated() { The<UICache>().RegisterSelector(key, this); }

void DpiCanvasScaler::OnCreated() {
  KeyedScaler::OnCreated();
  FitCanvas();
  bag += The<engine::Window>().OnResize().Subscribe([this] { FitCanvas(); });
}

void DpiCanvasScaler::FitCanvas() {
  // A window of 1080 by 1920 against 320 by 568 gives 3.375, so 3. At 480 by 800 the ratio 1.41
  // becomes 1 and is raised to 2.
  const float whole = std::floor(Resolutor::SmallerRatio(referenceResolution));
  GetObject().Get<Canvas>().SetScaleFactor(std::max(whole, 2.0f));
}

float DpiCanvasScaler::CurrentScale() const { return GetObject().Get<Canvas>().ScaleFactor(); }

void ImageScaler::OnStarted() {
  if (GetObject().Get<Image>().GetSprite()) return Destroy();
  if (auto atlas = The<UICache>().TakeAtlas(key)) Show(this, atlas).Forget();
}

Task<> ImageScaler::Show(engine::Ref<ImageScaler> self, UICache::Atlas atlas) {
  Resolutor::Atlas::Sprite sprite = co_await atlas->Get(self->spriteName);
  // The image may have gone while its picture was loading.
  if (!self) co_return;
  self->GetObject().Get<Image>().SetSprite(std::move(sprite));
  self->Destroy();
}

}  // namespace Tovaru::GameCore::Scaling
