/*
 * Swaps, sells and grants skins. The last command id in the player's Invoker records what is worn,
 * and ExecuteMethod undoes that command before it runs the next. A purchase passes from
 * CheckBuySkin through the currency manager to TryPay, while a reward enters at TryPay; neither
 * path puts the skin on.
 */
#include "game/meta/skins/unit_skin_manager.h"

#include "foundation/base/logger.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/skins/skin_item.h"

namespace Tovaru::Game {

UnitSkinManager::UnitSkinManager(MetaPlayerState& player) : player(player) {
  ExecuteMethod(Invoker().LastCommandId());
}

void UnitSkinManager::ExecuteMethod(std::string commandId) {
  if (commandId.empty()) return;
  const std::shared_ptr<ICommand> next = Invoker().FindCommand(commandId);
  if (!next) return DebugUtils::Warning("UnitSkinManager", "There is no skin '" + commandId + "' to put on");

  if (const auto worn = Invoker().FindCommand(Invoker().LastCommandId())) {
    worn->Undo();
  } else {  // the looks of a skin that the catalogue lacks came with the save
    // An empty custom look is set on both buildings, since no command is there to undo it.
    for (Building each : {Building::MainCastle, Building::Tower}) player.LookOf(each).SetCustom({});
  }
  // This follows the undo, which could otherwise strip the new look, and at start both act on the
  // same id.
  next->Execute(true).Forget();
  Invoker().SetLastCommandId(commandId);
  updated.Raise(commandId);
}

PurchaseCheck UnitSkinManager::CheckBuySkin(const std::string& commandId) const {
  const SkinItem* skin = Invoker().FindSkin(commandId);
  if (!skin) return PurchaseCheck::Refused(Refusal::Unknown);
  // Ownership is tested first, so an owned skin sold for real money reports AtMaximum and not
  // Closed.
  if (skin->IsPay()) return {Refusal::AtMaximum, skin->GetPrice()};
  if (skin->IsRealPrice() || !skin->IsAvailablePay()) return {Refusal::Closed, skin->GetPrice()};
  return PurchaseCheck::Of(skin->GetPrice(), *money);
}

bool UnitSkinManager::BuySkin(const std::string& commandId) {
  const PurchaseCheck check = CheckBuySkin(commandId);
  // The check has already refused unknown ids, so FindSkin can be dereferenced, and the skin is
  // marked paid only once the money is taken.
  return check && money->Buy(check.price, Invoker().FindSkin(commandId)->AnalyticsKey()) && TryPay(commandId);
}

bool UnitSkinManager::TryPay(const std::string& commandId) {
  SkinItem* skin = Invoker().FindSkin(commandId);
  if (!skin) {
    DebugUtils::Warning("UnitSkinManager", "There is no skin '" + commandId + "' to pay for");
    return false;
  }
  skin->SetPaid();
  paid.Raise(commandId);
  OfferEvents::RefreshActivations();  // one may have sold it
  return true;
}

}  // namespace Tovaru::Game
