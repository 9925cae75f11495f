/*
 * Recolours a price button to match its state, from the list of palettes set in its fields.
 */
#include "game/ui/shop/cards/price_info_button.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

void PriceInfoButton::SetState(PriceButtonState state) {
  if (buttonParam.empty() || HasEnded()) return;
  const auto* colors = FindBy(buttonParam, &PriceInfoButtonParam::state, state);
  if (!colors) {
    return DebugUtils::Log("PriceInfoButton",
                           "EXEPTION. SetState param is null. Scene stack trace: " + GetObject().Path());
  }
  for (const auto& [part, color] : {std::pair{background, colors->background},
                                    {top, colors->top},
                                    {bottom, colors->bottom},
                                    {main, colors->main}}) {
    // Parts are optional, so a reference may be empty. One that is switched off keeps its old
    // colour until a later SetState finds it on.
    if (part && part->GetObject().IsSwitchedOn()) part->SetColor(color);
  }
  currencyItem->SetTextColor(colors->text);
}

}  // namespace Tovaru::Game
