/*
 * Shows a price and switches its sprite and colour when the connected game reports less currency
 * than that.
 */
#include "framework/ui/widgets/crystal_price.h"

#include "foundation/adapters/game_adapter.h"
#include "foundation/base/amounts.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore {

void CrystalPrice::OnCreated() {
  // The normal look is kept before UpdateLook can replace it.
  ownFace = face->GetSprite();
  ownColor = text->GetColor();
}

void CrystalPrice::OnActivated() {
  if (const auto* game = ConnectedGame())
    changes = game->OnChangeCurrency().Subscribe([this] { UpdateLook(); });
  // The amount may have changed while the subscription was ended.
  UpdateLook();
}

void CrystalPrice::Show(double amount) {
  price = amount;
  text->SetText(Utils::AmountUtils::ToPrettyString(price));
  if (IsActive()) UpdateLook();
}

void CrystalPrice::UpdateLook() {
  const auto* game = ConnectedGame();
  // A price equal to the amount is not too dear. An amount that cannot be parsed counts as 0.
  const bool isTooDear = game && price > engine::ParseNumber<double>(game->CurrencyAmount()).value_or(0);
  face->SetSprite(isTooDear ? tooDearFace : ownFace);
  text->SetColor(isTooDear ? tooDearColor : ownColor);
}

}  // namespace Tovaru::GameCore
