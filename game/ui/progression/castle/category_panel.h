#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/ui/kit/purchases/upgrade_button.h"

namespace Tovaru::Game {

struct UnitPropertyGroup;

// Offers the next group of a category, with a question mark for each property in it.
class UpgradeCategoryContainer final : public engine::Component {
 public:
  const engine::Event<>& OnUpgrade() const { return upgradeButton->OnClick(); }
  const engine::Event<>& OnInfo() const { return infoButton->OnClick(); }
  void UpdateInfo(const UnitPropertyGroup& group, const PurchaseCheck& check);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("title", self.upgradeText, {.required = true});
    field("statsCount", self.statsCountText, {.required = true});
    field("open", self.upgradeButton, {.required = true});
    field("info", self.infoButton, {.required = true});
    field("emptyStatTemplate", self.emptyStatTemplate, {.required = true});
  }

 private:
  void ShowPlaceholders(size_t count);

  engine::Ref<engine::ui::Label> upgradeText, statsCountText;
  engine::Ref<UpgradePropertyButton> upgradeButton;
  engine::Ref<UIButton> infoButton;
  engine::Ref<engine::Object> emptyStatTemplate;  // its copies lie before it
  std::vector<engine::Ref<engine::Object>> emptyStats;
};

}  // namespace Tovaru::Game
