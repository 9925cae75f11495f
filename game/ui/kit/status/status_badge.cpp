/*
 * Draws the badge of the player's current or next status and the way to the next one.
 * PlayerStatusContainer works out the tier, finds its view in the config and builds the text and
 * colours from it. AdvancedPlayerStatusContainer adds a bar when crystals raise the status, or a
 * line of text when a purchase does or nothing is left to reach.
 */
#include "game/ui/kit/status/status_badge.h"

#include "foundation/base/di.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

std::string InCapitals(std::string_view key,
                       GameCore::Features::Localization::LocalizationFeature::Values values = {}) {
  return GameCore::Localize(key, values, GameCore::Features::Localization::Modificator::ToUpper);
}

std::string StatusLine(engine::Color color, float size, std::string_view key) {
  // Only the localized text is put in capitals, before it is wrapped, so the tags keep their case.
  return engine::Format("<color=#{0}><size={1}>{2}</color></size>", color.ToHex(), size, InCapitals(key));
}

// A missing config and a missing tier end alike: an error is logged and the result is null.
const PlayerStatus::StatusView* FindStatusView(StatusType tier) {
  const auto* views =
      The<Providers::Configs::IConfigsProvider>().GetConfig<PlayerStatus::PlayerStatusViewConfig>();
  const PlayerStatus::StatusView* view = views ? views->Find(tier) : nullptr;
  if (!view) DebugUtils::Error("PlayerStatus", "The status " + engine::NameOf(tier) + " has no view");
  return view;
}

}  // namespace

bool IsChangeStatus() {
  // The order matters: StatusManager is asked only once HasStatus holds.
  return The<ICommonConditionManager>().HasStatus() && The<StatusManager>().Info().IsRequiredShowAlert();
}

std::string PriceOfAtLeast(double dollars) {
  const ShopItem* cheapest = nullptr;
  for (const ShopItem& item : The<ShopState>().ShopItems()) {
    const double price = item.DollarEquivalent();
    // With prices of 0.99, 4.99 and 9.99, asking for 3 finds 4.99. Dollar equivalents are compared
    // because localized prices are texts. Of equal prices the first stays.
    if (price >= dollars && (!cheapest || price < cheapest->DollarEquivalent())) cheapest = &item;
  }
  // When nothing costs that much, the sum itself is written, as "$20" for 20.
  return cheapest ? cheapest->LocalizedPrice() : engine::Format("${0}", dollars);
}

void ShowStatusProgress(const StatusInfo& status, engine::ui::Slider& bar, engine::ui::Label& text) {
  const std::optional<StatusRequirements> next = status.Requirements();
  // True only when next has a value, so the lines after the return may dereference it.
  const bool takesCrystals = next && next->type == StatusRequirementsType::HardCurrency;
  bar.GetObject().SetActive(takesCrystals);
  if (!takesCrystals) return;
  text.SetText(engine::Format("{0}/{1}", next->spent, next->needed));
  // A need of zero counts as met and fills the bar, which also avoids dividing by zero.
  bar.SetShare(next->needed > 0 ? float(next->spent / next->needed) : 1);
}

void PlayerStatusContainer::Init(const StatusInfo& status) {
  const StatusType tier = StatusType(int32_t(status.CurrentStatus()) + nextStatus);
  // The next tier can lie past Diamond. That is no error, so the badge is hidden without the log
  // entry of FindStatusView.
  const PlayerStatus::StatusView* view = tier <= StatusType::Diamond ? FindStatusView(tier) : nullptr;
  GetObject().SetActive(view != nullptr);
  if (!view) return;

  std::string text = StatusLine(view->bottomText, view->bottomTextSize, view->name.Text());
  // The None tier shows its name alone, without the line above that says current or next.
  if (tier != StatusType::None) {
    const char* which = nextStatus ? "13_Player_Status/NEXT_STATUS" : "13_Player_Status/CURRENT_STATUS";
    text = StatusLine(view->upperText, view->upperTextSize, which) + "\n" + text;
  }
  statusText->SetText(std::move(text));
  bg->SetColor(view->background);
  underBg->SetColor(view->upperBackground);
  wingsImage->SetColor(view->wings);
  ShowPicture(*iconImage, view->sprite).Forget();
}

void AdvancedPlayerStatusContainer::Init(const StatusInfo& status) {
  PlayerStatusContainer::Init(status);
  // Sets the notification at once, so it does not wait for the next frame.
  OnFrame();
  ShowStatusProgress(status, *progressSlider, *currencyText);
  const std::optional<StatusRequirements> next = status.Requirements();
  // Shown for a purchase or at the highest status. When crystals are needed, the bar speaks
  // instead and the text set below stays hidden.
  SetShown(upperText, !next || next->type == StatusRequirementsType::RealBuy);
  upperText->SetText(next ? InCapitals("13_Player_Status/STATUS_REAL_BUY", {PriceOfAtLeast(next->needed)})
                          : InCapitals("13_Player_Status/STATUS_MAX"));
}

void AdvancedPlayerStatusContainer::OnFrame() {
  const LazyInject<StatusManager> manager;
  // Without a manager there is nothing to take, so the notification is off.
  notification->SetActive(manager && manager->CanTakeReward());
}

}  // namespace Tovaru::Game
