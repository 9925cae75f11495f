#pragma once
#include "engine/ui/image.h"
#include "framework/ui/widgets/sprite_request.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

// Puts the picture on the image once it is loaded, unless a newer one was asked for meanwhile. Until then an
// image that has just come up is not drawn: it still has what its template or its last use gave it. With a
// picture that does not exist the image stays as it is.
//
//   ShowPicture(*icon, view.icon).Forget();
engine::Task<> ShowPicture(engine::ui::Image& image, const Picture& picture);

// What ShowPicture leaves beside an image.
struct AwaitedPicture final : engine::ui::Element {
  void BeginDraw(engine::ui::DrawState& state) override {
    if (isOnItsWay && !isOneShown) state.alpha = 0;
  }
  void OnDeactivated() override { isOneShown = false; }

  GameCore::SpriteRequest request;
  bool isOnItsWay = false;
  bool isOneShown = false;  // since the image came up
};

const UiConfig& GetUiConfig();
const Shop::UI::ItemsConfig& GetShopViews();
const CurrencyView* FindCurrencyView(CurrencyType type);  // logs when there is none
void ShowCurrency(engine::ui::Image& icon, CurrencyType type);

}  // namespace Tovaru::Game
