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

  static void Fields(auto& self, auto& field) {
    field("title", self.upgradeText);
    field("statsCount", self.statsCountText);
    field("open", self.upgradeButton);
    field("info", self.infoButton);
    field("emptyStatTemplate", self.emptyStatTemplate);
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
