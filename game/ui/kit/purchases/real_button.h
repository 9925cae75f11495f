#pragma once
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::PELX {
struct PELXShopItem;
}

namespace Tovaru::Game {

enum class SaleState : int32_t { None = 0, Active = 1, NotActive = 2 };
inline engine::NameTable<SaleState> EnumNames(SaleState) {
  return {{"None", SaleState::None}, {"Active", SaleState::Active}, {"NotActive", SaleState::NotActive}};
}

// For an offer's item with a discount: the price before it, and the discount in per cent.
class SaleContainer final : public engine::Component {
 public:
  void Show(const PELX::PELXShopItem& item) const;

  static void Fields(auto& self, auto& field) {
    field("viewParams", self.viewParams.states);
    field("profitKey", self.profitKey);
    field("oldPrice", self.oldPrice);
    field("discountPercent", self.discountPercent);
  }

 private:
  StateObjects<SaleState> viewParams;
  LocalizeKey profitKey;  // the words around the number, if any
  engine::Ref<UIText> oldPrice, discountPercent;
};

// Buys an item for real money. The game is covered until the store has answered, whatever becomes of the
// button. The shop gives what was bought; listeners only have to show it.
class RealButton final : public engine::Component {
 public:
  void Init(PELX::PELXShopItem& item, std::string additionalInfo = {});  // an offer's id, for the reports
  void UpdateView() const;
  void Dispose() { disp.Clear(); }  // it hears no taps until the next Init

  const engine::Event<>& OnSuccess() const { return succeeded; }
  const engine::Event<>& OnFail() const { return failed; }  // also when the player has thought better of it

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("priceText", self.text);
    field("loading", self.loadingState);
    field("sale", self.saleContainer, {.optional = true});
  }

 private:
  static engine::Task<> BuyShopItem(engine::Ref<RealButton> self);

  engine::Ref<UIButton> button;
  engine::Ref<engine::ui::Label> text;
  engine::Ref<engine::Object> loadingState;
  engine::Ref<SaleContainer> saleContainer;
  PELX::PELXShopItem* shopItem = nullptr;
  std::string additionalInfo;
  engine::EventSource<> succeeded, failed;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
