/*
 * Shows an amount and its currency's icon, each settable alone or both through Init; a currency
 * without a view has its icon hidden, and a derived class may change how the number is written.
 */
#pragma once
#include "engine/ui/label.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

// An amount with the icon of its currency.
class CurrencyItem : public engine::Component {
 public:
  void Init(CurrencyType currency, double amount);
  // Leaves the old number standing until SetValue.
  void InitOnlyView(CurrencyType currency);
  // Rounds down: 12.9 shows 12 pieces, but 2.9999999, a sum's rounding error, counts as 3.
  void SetValue(double amount);

  CurrencyType Type() const { return type; }
  engine::ui::Image& Icon() const { return *icon; }
  engine::Color TextColor() const { return valueText->GetColor(); }
  void SetTextColor(engine::Color color) { valueText->SetColor(color); }

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("text", self.valueText);
  }

 private:
  virtual std::string_view AmountFormat() const { return "{0:0.##}{1}"; }

  CurrencyType type = CurrencyType::Soft;
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> valueText;
};

// A counter with one decimal at most.
class CurrencyShortItem final : public CurrencyItem {
  std::string_view AmountFormat() const override { return "{0:0.#}{1}"; }
};

}  // namespace Tovaru::Game
