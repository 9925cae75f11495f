/*
 * Fills the dog's alert and holds the battle while it is open. Init pauses the battle, loads the
 * dog's figure and then fills the gift, the offers and the repair from one view model. Closing the
 * alert or succeeding with a reward button leads to GoBack, and OnHide lets the battle go on and
 * clears the dog's gifts. The flag holdsBattle ties the two ends together, so the pause is lifted
 * once and only if this alert set it.
 */
#include "game/battle/ui/alerts/dog_alert.h"

#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/meta/upgrades/shown_values.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

void ShowDogValue(engine::ui::Label& label, const DogUpgrade& upgrade, const UnitPropertyView& view,
                  int32_t level) {
  // Only the format is taken from the property's current level. The number is calculated for the
  // level passed in, which lets one property be shown both before and after.
  const UpgradePropertyLevelData* data = upgrade.property->CurrentLevel();
  const std::string value =
      FormatValue(data ? data->formatType : FormatType::None,
                  UnitPropertyKeyExtensions::BattleGetCalculatedValue(upgrade.key, level));
  view.formatKey.IsEmpty() ? label.SetText(value) : label.SetKey(view.formatKey.Text(), value);
}

// It listens for as long as the bag holds.
void BindRewardButton(AdsButton& button, std::string source, engine::Bag& disp, std::function<void()> grant) {
  // Disposing first lets the same button be bound again with a new source.
  button.Dispose();
  button.Init(std::move(source));
  disp += button.OnSuccess().Subscribe(std::move(grant));
}

}  // namespace

void PropertyMopsUpgradeItem::Show(const std::optional<DogUpgrade>& upgrade, bool isGiven) {
  // A missing upgrade and a key without a view both hide the item, and the return below keeps the
  // rest from reading an empty upgrade.
  const UnitPropertyView* view = upgrade ? FindPropertyView(upgrade->key) : nullptr;
  GetObject().SetActive(view != nullptr);
  if (!view) return;
  // A gift is already counted in the property's level, while an offer is not. At level 5 with 2
  // levels, a gift shows 3 to 5 and an offer 5 to 7.
  const int32_t after = upgrade->property->Level() + (isGiven ? 0 : upgrade->levels);
  const auto inHub = The<IGameState>().MetaProperties()->GetProperty(upgrade->key);
  property->SetIcon(view->icon).Forget();
  // The level shown adds the hub's level to the battle's and counts from one: 4 in the hub and 5
  // here read as 10. A property that the hub lacks adds 0.
  const int32_t level = (inHub ? inHub->Level() : 0) + after + 1;
  property->SetTextLevel(GameCore::Localize("PROPERTY_LEVEL", {Utils::AmountUtils::ToPrettyString(level)}));
  name->SetKey(view->NameKey());
  ShowDogValue(*current, *upgrade, *view, after - upgrade->levels);
  ShowDogValue(*next, *upgrade, *view, after);
}

void PropertyFreeMopsUpgradeItem::Init(const std::optional<DogUpgrade>& gift, engine::Bag& disp) {
  const auto showTaken = [this](bool isTaken) {
    SetShown(take, !isTaken);
    SetShown(taken, isTaken);
  };
  Show(gift, true);
  showTaken(false);
  // A click only swaps the button for the mark; no levels are granted here.
  disp += take->OnClick().Subscribe([showTaken] { showTaken(true); });
}

void PropertyAdsMopsUpgradeItem::Init(const std::optional<DogUpgrade>& offer, engine::Bag& disp) {
  Show(offer, false);
  if (!offer) return;
  // The offer is copied into the handler, because the one passed in is a temporary that is gone
  // before the click.
  BindRewardButton(*reward, "Tovaru.UI.Battle.PropertyAdsMopsUpgradeItem", disp,
                   [upgrade = *offer] { DogMopsAlertViewModel::UpgradeProperty(upgrade); });
}

void CastleHealthRestoreItem::Init(const DogMopsAlertViewModel& model, engine::Bag& disp) {
  amount->SetText(model.GetCastleHealthRestorePercent());
  // The model is copied for the same reason. The copy still refers to the config and the battle
  // state, so both must outlive the button's subscription.
  BindRewardButton(*reward, "Tovaru.UI.Battle.CastleHealthRestoreItem", disp,
                   [model] { model.RestoreCastleHealth(); });
}

engine::Task<> DogMopsAlertCanvas::Init() {
  // The canvas may be gone by the time the figure has loaded, so self is checked after the wait
  // before members are touched.
  const engine::Ref<DogMopsAlertCanvas> self = this;
  co_await UICanvas::Init();
  The<BattleManager>().SetPauseState(true);
  // Set before anything below can fail, so that OnHide in the catch block knows there is a pause
  // to lift.
  holdsBattle = true;
  try {
    const DogMopsData& config = The<BattleRewardConfig>().dogMops.value();
    if (const auto* unit =
            AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(config.unitId)) {
      co_await dog->Init(Blueprints::DefaultRigIdOf(*unit), token.Token());
    }
    if (!self) co_return;
    InitItems({config, The<BattleState>()});
  } catch (...) {
    if (self) OnHide();  // the battle goes on
    throw;
  }
  for (const engine::Event<>* closing : {&close->OnClick(), &shade->OnClick(), &OnBack()})
    disp += closing->Subscribe([this] { GoBack(); });
}

void DogMopsAlertCanvas::InitItems(const DogMopsAlertViewModel& model) {
  // Asked once and kept, because the answer may depend on chance. A second call could differ and
  // show the repair together with the offers, or neither.
  const bool offersRepair = model.CanActivateCastleHealthRestore();
  SetShown(repair, offersRepair);
  repair->Init(model, disp);
  disp += repair->OnSuccess().Subscribe([this] { GoBack(); });
  // The gift is shown only beside something else to take: a repair, or at least one property that
  // can still rise.
  gift->Init(offersRepair || model.IsAvailableGenerateRewards() ? model.GetLastFreeUpgrade() : std::nullopt,
             disp);
  for (const auto& offer : offers) {
    // A repair replaces the offers, which are then hidden. Otherwise each item makes its own draw.
    offer->Init(offersRepair ? std::nullopt : model.GenerateAdsReward(), disp);
    disp += offer->OnSuccess().Subscribe([this] { GoBack(); });
  }
}

void DogMopsAlertCanvas::OnHide() {
  // The exchange makes repeated calls harmless: after a failed Init has called this, a later hide
  // finds false and returns.
  if (!std::exchange(holdsBattle, false)) return;
  token.Cancel();
  if (auto* battle = FindThe<BattleManager>()) battle->SetPauseState(false);
  if (BattleInfo* info = The<BattleState>().Info()) info->DogUpgrades().Clear();
}

}  // namespace Tovaru::Game
