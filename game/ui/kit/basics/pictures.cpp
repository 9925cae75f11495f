#include "game/ui/kit/basics/pictures.h"

#include "foundation/base/di.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game {

engine::Task<> ShowPicture(engine::ui::Image& image, const Picture& picture) {
  GameCore::SpriteRequest& request = image.GetObject().GetOrAdd<AwaitedPicture>().request;
  request.Cancel();
  if (!picture.Exists()) return {};
  return request.Load(image, picture.LoadAsync(), [&image](engine::Asset<engine::Sprite> sprite) {
    if (sprite) image.SetSprite(std::move(sprite));
  });
}

const UiConfig& GetUiConfig() {
  return Needed(DI::Need<Providers::Configs::IConfigsProvider>().GetConfig<UiConfig>());
}

const Shop::UI::ItemsConfig& GetShopViews() {
  return Needed(GetUiConfig().shopConfig.GetInstance(Shop::UI::ItemType::Shop));
}

const CurrencyView* FindCurrencyView(CurrencyType type) {
  const CurrencyView* view = GetUiConfig().currenciesConfig.GetCurrencyView(type);
  if (!view)
    DebugUtils::Error("UiConfig",
                      engine::Format("The currency {0} has no view in config/meta/ui.json", type));
  return view;
}

}  // namespace Tovaru::Game
