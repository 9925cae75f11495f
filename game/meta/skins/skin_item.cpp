/*
 * Turns a skin's config into conditions and a chain of actions, once, in the constructor. The
 * other methods ask those same objects again, so the conditions can remember progress and Undo
 * reaches the actions that Execute put on.
 */
#include "game/meta/skins/skin_item.h"

#include "game/meta/open_actions/open_action.h"

namespace Tovaru::Game {

SkinItem::SkinItem(const SkinItemCollection& config) : config(config) {
  for (const auto& written : config.openConditions) {
    if (written) conditions.push_back(written->Make());
  }
  auto inTurn = std::make_shared<OpenActionContainerCommands>();
  for (const auto& written : config.executeActions) {
    if (!written) continue;
    std::shared_ptr<ICommand> action = written->Make();
    // Noted before the move empties the pointer; the bare pointer relies on the action living on
    // in actions.
    if (const auto* bonus = dynamic_cast<const IUpgradePercentAction*>(action.get()))
      bonuses.push_back(bonus);
    inTurn->Add(std::move(action));
  }
  actions = std::move(inTurn);
}

bool SkinItem::IsAvailablePay() const {
  // A skin without conditions can be paid for at once.
  return std::none_of(conditions.begin(), conditions.end(), [](const auto& each) { return each->Check(); });
}

std::vector<SkinConditionText> SkinItem::GetConditionDescription() const {
  std::vector<SkinConditionText> texts;
  for (const auto& each : conditions) {
    if (each->Check()) texts.push_back({each->GetTitleDescription(), each->GetDescription()});
  }
  return texts;
}

std::vector<IExternalAction*> SkinItem::GetExternalActions() const {
  std::vector<IExternalAction*> found;
  for (const auto& each : conditions) {
    // Conditions that lead nowhere, such as progress ones, are left out, so positions here need
    // not match those in conditions.
    if (auto* action = dynamic_cast<IExternalAction*>(each.get())) found.push_back(action);
  }
  return found;
}

std::vector<SkinBonus> SkinItem::GetBonuses() const {
  std::vector<SkinBonus> shown;
  for (const auto* bonus : bonuses) shown.push_back({bonus->GetPropertyKey(), bonus->GetPercent()});
  return shown;
}

engine::Task<> SkinItem::Execute(bool) {
  actions->Execute(true).Forget();
  return {};
}

}  // namespace Tovaru::Game
