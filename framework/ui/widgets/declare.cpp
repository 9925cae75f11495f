/*
 * Registers the widgets' component types, each under a name by which it can be looked up.
 */
#include "framework/ui/widgets/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/widgets/ads_debug_mode_controller.h"
#include "framework/ui/widgets/button_loaders.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/icon_editor.h"
#include "framework/ui/widgets/landing_views.h"
#include "framework/ui/widgets/loaders.h"
#include "framework/ui/widgets/sprite_views.h"
#include "framework/ui/widgets/state_widgets.h"
#include "framework/ui/widgets/toggled_item.h"

namespace Tovaru::GameCore {

void DeclareWidgets() {
  // The names are plain strings, apart from the class names: renaming a class does not change its
  // registered name, and a changed string no longer matches whatever uses the old one. A new
  // widget needs its own line here.
  auto& types = engine::The<engine::ComponentTypes>();
  // The name leaves out the nested namespaces in which this class lives.
  types.Add<Features::DebugMode::AdsDebugModeController>("AdsDebugModeController");
  types.Add<IconEditController>("IconEditController");
  types.Add<SimpleGraphicsStateExtender>("SimpleGraphicsStateExtender");
  types.Add<StateExtendedButton>("StateExtendedButton");
  types.Add<StateExtendedInputField>("StateExtendedInputField");
  types.Add<ErrorInputView>("ErrorInputView");
  types.Add<TQImage>("TQImage");
  types.Add<AddressableSpriteView>("AddressableSpriteView");
  types.Add<AutoAddressableSingleSpriteView>("AutoAddressableSingleSpriteView");
  types.Add<SpritePackView>("SpritePackView");
  types.Add<CrystalPrice>("CrystalPrice");
  types.Add<NotchProgressView>("NotchProgressView");
  types.Add<ButtonShineAnimationController>("ButtonShineAnimationController");
  types.Add<LoaderController>("LoaderController");
  types.Add<ErrorController>("ErrorController");
  types.Add<HintController>("HintController");
  types.Add<CircleLoader>("CircleLoader");
  types.Add<LoaderAnimator>("LoaderAnimator");
  // The two button loaders are registered by themselves. Their common base is abstract, so no
  // object of it could be made; its fields come in through the Fields function of each.
  types.Add<ButtonLoaderAnimator>("ButtonLoaderAnimator");
  types.Add<StateButtonLoaderAnimator>("StateButtonLoaderAnimator");
  types.Add<ToggledItem>("ToggledItem");
  types.Add<DropdownEvents>("DropdownEvents");
}

}  // namespace Tovaru::GameCore
