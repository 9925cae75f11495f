/*
 * Loads pictures onto images and looks up views in the UI config, with one AwaitedPicture beside
 * an image holding its current request.
 */
#include "game/ui/kit/basics/pictures.h"

#include "foundation/base/di.h"
#include "foundation/base/logger.h"
#include "game/core/asset_config.h"

namespace Tovaru::Game {

engine::Task<> ShowPicture(engine::ui::Image& image, const Picture& picture) {
  auto& awaited = image.GetObject().GetOrAdd<AwaitedPicture>();
  // Comes before the check for existence, so that an earlier picture cannot arrive late even when
  // the new one does not exist.
  awaited.request.Cancel();
  awaited.isOnItsWay = picture.Exists();
  if (!picture.Exists()) return {};
  return awaited.request.Load(image, picture.LoadAsync(),
                              [&image, &awaited](engine::Asset<engine::Sprite> sprite) {
                                awaited.isOnItsWay = false;
                                // Both flags change even if no sprite came. Otherwise the image
                                // would stay transparent instead of showing what it had.
                                awaited.isOneShown = true;
                                if (sprite) image.SetSprite(std::move(sprite));
                              });
}

const UiConfig& GetUiConfig() { return AssetConfig<UiConfig>(); }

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

void ShowCurrency(engine::ui::Image& icon, CurrencyType type) {
  // Without a view the icon keeps its picture, and FindCurrencyView has logged the error.
  if (const CurrencyView* view = FindCurrencyView(type)) ShowPicture(icon, view->icon).Forget();
}

}  // namespace Tovaru::Game
