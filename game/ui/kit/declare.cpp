/*
 * Registers the kit's components with the engine under the names by which data can ask for them.
 * Four groups, the status badges, property tabs, lab tab and reward views, bring their own
 * declaring functions, which are called from here.
 */
#include "game/ui/kit/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/currencies/currency_award.h"
#include "game/ui/kit/labs/declare.h"
#include "game/ui/kit/pages/quest_button.h"
#include "game/ui/kit/pages/tab_bar.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/pages/wave_record.h"
#include "game/ui/kit/properties/declare.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/purchases/real_button.h"
#include "game/ui/kit/purchases/upgrade_button.h"
#include "game/ui/kit/rewards/declare.h"
#include "game/ui/kit/status/declare.h"
#include "game/ui/kit/widgets/camera_position.h"
#include "game/ui/kit/widgets/prop_container.h"
#include "game/ui/kit/widgets/rig_container.h"
#include "game/ui/kit/widgets/scroll_gradients.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// The names are plain strings, apart from the classes: renaming a class does not change its
// string, and changing a string breaks the data that uses it. A new component of the kit needs its
// line here or in one of the group functions.
void DeclareKit() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<UIButton>("UIButton", "button", "sound");  // in the place of the engine's
  types.Add<UIText>("UIText", "uiText", "key");
  types.Add<AwaitedPicture>("AwaitedPicture");

  DeclareStatusBadges();

  types.Add<ShineAnimationContainer>("ShineAnimationContainer");
  types.Add<CounterAnimationContainer>("CounterAnimationContainer");
  types.Add<BlinkAnimation>("BlinkAnimation");
  types.Add<LoaderRotate>("LoaderRotate");
  types.Add<LoaderDelayController>("LoaderDelayController");
  types.Add<TimerContainer>("TimerContainer");
  types.Add<WordTimerController>("WordTimerController");
  types.Add<TipContainer>("TipContainer");
  types.Add<TipsAnimationContainer>("TipsAnimationContainer");
  types.Add<ScrollGradientChanger>("ScrollGradientChanger");
  types.Add<PropContainer>("PropContainer");
  types.Add<RigContainer>("RigContainer");
  types.Add<CameraPositionContainer>("CameraPositionContainer", "cameraAnchor", "kind");

  types.Add<PriceButton>("PriceButton");
  types.Add<RealButton>("RealButton");
  types.Add<SaleContainer>("SaleContainer");
  types.Add<UpgradePropertyButton>("UpgradePropertyButton");
  types.Add<UpgradePropertyIconItem>("UpgradePropertyIconItem");
  types.Add<AdsButton>("AdsButton");
  types.Add<AdsViewLoadingController>("AdsViewLoadingController");

  types.Add<CurrencyItem>("CurrencyItem");
  types.Add<CurrencyShortItem>("CurrencyShortItem");
  types.Add<CurrencyAwardController>("CurrencyAwardController");
  types.Add<CurrencyContainer>("CurrencyContainer");
  // Of the bars built on CurrencyContainer only this one is in the list. Its direct base, the
  // sliding bar, is not, and neither are the shop, roulette and mine bars.
  types.Add<CurrencyContainerDrop>("CurrencyContainerDrop");
  types.Add<DropContainer>("DropContainer");
  // The short form fills in the tag alone, so family stays Hub and size 56. A builder for battle
  // icons has to state its family.
  types.Add<IconBuilder>("IconBuilder", "dropBuilder", "tag");
  // The further strings are a short key and the field that its value goes to: "dropReceiver":
  // "CurrKeysReceiver" makes an IconReceiver whose tag is CurrKeysReceiver.
  types.Add<IconReceiver>("IconReceiver", "dropReceiver", "tag");

  types.Add<BattleHubTopContainer>("BattleHubTopContainer");
  types.Add<BattleHubWaveContainer>("BattleHubWaveContainer");
  types.Add<BattleHubWaveItem>("BattleHubWaveItem");
  types.Add<HubTabBarContainer>("HubTabBarContainer");
  types.Add<QuestButton>("QuestButton");
  types.Add<QuestsCounter>("QuestsCounter");
  types.Add<TabItem>("TabItem");
  types.Add<TabCounter>("TabCounter");
  DeclarePropertyTabs();
  DeclareLabTab();
  DeclareRewardViews();
}

}  // namespace Tovaru::Game
