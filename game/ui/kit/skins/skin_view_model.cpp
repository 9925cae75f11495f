/*
 * Answers what screens ask about one castle skin by joining two sources. The look comes from the
 * SkinCollection and is found once, in the constructor; the rules come from the invoker of
 * UnitSkinManager and are asked anew each time. Either can be missing: without a view the texts
 * are empty, and without a SkinItem the skin counts as a default look. ApplySkin runs the command
 * that has the same id.
 */
#include "game/ui/kit/skins/skin_view_model.h"

#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/skins/unit_skin_manager.h"

namespace Tovaru::Game {

using Providers::Configs::IConfigsProvider;

namespace {

std::string TextOrNothing(const LocalizeKey& key) {
  return key.IsEmpty() ? "" : GameCore::Features::Localization::Localize(key.Text());
}

}  // namespace

const SkinCollection* FindSkinCollection() { return The<IConfigsProvider>().GetConfig<SkinCollection>(); }

// The id has been moved from by the time the body runs, so the lookup uses commandId. The invoker
// is held by reference and has to outlive the model.
CastleSkinItemViewModel::CastleSkinItemViewModel(std::string id)
    : commandId(std::move(id)), invoker(The<UnitSkinManager>().Invoker()) {
  if (const SkinCollection* collection = FindSkinCollection()) view = collection->FindView(commandId);
}

const SkinItem* CastleSkinItemViewModel::Skin() const { return invoker.FindSkin(commandId); }

std::string CastleSkinItemViewModel::GetTitle() const { return view ? TextOrNothing(view->titleKey) : ""; }
std::string CastleSkinItemViewModel::GetDesc() const {
  return view ? TextOrNothing(view->descriptionKey) : "";
}

// The default look grows with the castle.
std::string CastleSkinItemViewModel::RigId() const {
  const std::string& standard = The<MetaPlayerState>().LookOf(Building::MainCastle).Default();
  // A skin with a SkinItem keeps the rig of its view. A default look takes the castle's present
  // one, and falls back to the view when that is empty.
  return Skin() || standard.empty() ? view->rigId : standard;
}

const RigData* CastleSkinItemViewModel::GetRigDataIcon() const {
  const auto* looks = The<IConfigsProvider>().GetConfig<UnitsViewConfig>();
  // The view is tested first because RigId dereferences it.
  return view && looks ? looks->FindRig(RigId()) : nullptr;
}

AddressableSprites::AddressableSprite CastleSkinItemViewModel::Icon() const {
  // Only a default look tries the picture named after its rig: "castle_2" would give
  // "skins/castle_2". If that does not exist, the view's icon is used.
  const AddressableSprites::AddressableSprite grown = view && !Skin() ? "skins/" + RigId() : "";
  return grown.Exists() || !view ? grown : view->icon;
}

bool CastleSkinItemViewModel::IsVisibleItem() const {
  return !commandId.empty() && invoker.FindCommand(commandId);
}

bool CastleSkinItemViewModel::IsAvailableSelect() const {
  return !commandId.empty() && invoker.IsAvailableSelect(commandId);
}

bool CastleSkinItemViewModel::IsAvailablePay() const {
  // A default look has no SkinItem to ask and counts as payable, provided it has an id.
  return !commandId.empty() && (!Skin() || Skin()->IsAvailablePay());
}

bool CastleSkinItemViewModel::IsRealPay() const { return Skin() && Skin()->IsRealPrice(); }
bool CastleSkinItemViewModel::IsSelected() const {
  return !commandId.empty() && invoker.IsSelected(commandId);
}

// Finds the first shop item for real money, of the castle skin type, that has this skin among its
// awards. The caller does not own the result.
ShopItem* CastleSkinItemViewModel::GetShopItem() const {
  if (!view || !IsRealPay()) return nullptr;
  const auto isThisSkin = [this](const RewardPtr& award) {
    const CastleSkinReward* skin = GetSkinReward(award.get());
    return skin && skin->skinId == commandId;
  };
  for (ShopItem& item : The<ShopState>().ShopItems()) {
    const ShopItemData& data = item.Data();
    if (data.realPurchaseOn && data.itemType == ShopItemType::SkinCastle &&
        std::ranges::any_of(data.awards, isThisSkin))
      return &item;
  }
  return nullptr;
}

const CastleSkinReward* CastleSkinItemViewModel::GetSkinReward(const BaseReward* reward) const {
  // Tells only whether the reward is a castle skin, not whether it is this one; the caller
  // compares skinId, as GetShopItem does.
  return commandId.empty() ? nullptr : dynamic_cast<const CastleSkinReward*>(reward);
}

std::vector<SkinBonus> CastleSkinItemViewModel::GetUpgradePercent() const {
  return Skin() ? Skin()->GetBonuses() : std::vector<SkinBonus>();
}

std::vector<SkinConditionText> CastleSkinItemViewModel::GetDescCondition() const {
  // Conditions are given only when the skin can be neither selected nor paid for.
  if (!Skin() || IsAvailableSelect() || IsAvailablePay()) return {};
  return Skin()->GetConditionDescription();
}

IExternalAction* CastleSkinItemViewModel::GetExternalAction() const {
  if (!Skin()) return nullptr;
  for (IExternalAction* action : Skin()->GetExternalActions()) {
    if (action->IsAvailableAction()) return action;
  }
  return nullptr;
}

void CastleSkinItemViewModel::ApplySkin() const {
  // Does nothing for a skin that cannot be selected, so callers need no check.
  if (IsAvailableSelect()) The<UnitSkinManager>().ExecuteMethod(commandId);
}

void CastleSkinItemViewModel::OpenAlert() {
  using namespace Managers::Router;
  // The alert gets a shared pointer to this model. On a model that no shared_ptr owns,
  // shared_from_this throws std::bad_weak_ptr.
  The<IRouter>().GoTo(RoutKeys::Alerts::skinAlert, LoadingScreenKeys::loading, false,
                      {RoutArgKeys::Alerts::SkinAlert::modelItem(shared_from_this())});
}

}  // namespace Tovaru::Game
