#pragma once
#include "framework/ui/widgets/shown_copies.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/upgrade_button.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {

struct UnitPropertyView;

// A bonus of a skin, with the property that it raises.
struct KnownSkinBonus {
  const UnitPropertyView* property;
  float percent;
};
std::vector<KnownSkinBonus> KnownBonusesOf(const CastleSkinItemViewModel& skin);  // the others are logged

// What a skin adds to a property.
class SkinUpgradeItem final : public engine::Component {
 public:
  void Show(const KnownSkinBonus& bonus) const;

  static void Fields(auto& self, auto& field) {
    field("property", self.propertyIcon, {.optional = true});
    field("propertyText", self.propertyText, {.optional = true});
    field("valueText", self.valueText, {.optional = true});
  }

 private:
  engine::Ref<UpgradePropertyIconItem> propertyIcon;
  engine::Ref<engine::ui::Label> propertyText, valueText;
};

enum class SkinUseState : int32_t { None = 0, Select = 1, NotSelect = 2 };
inline engine::NameTable<SkinUseState> EnumNames(SkinUseState) {
  using enum SkinUseState;
  return {{"None", None}, {"Select", Select}, {"NotSelect", NotSelect}};
}

// All bonuses of a skin, and whether they are in force. Not shown for one that has none.
class SkinUpgradeContainer final : public engine::Component {
 public:
  void Init(std::shared_ptr<const CastleSkinItemViewModel> model);
  void Disable() { changes.End(); }

  static void Fields(auto& self, auto& field) {
    field("row", self.rows.pattern);
    field("looks", self.looks.states);
  }

 private:
  ShownCopies<SkinUpgradeItem> rows;
  StateObjects<SkinUseState> looks;
  engine::Subscription changes;
};

}  // namespace Tovaru::Game
