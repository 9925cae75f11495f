/*
 * Supplies the texts, price and pictures that views of a pass share. The functions keep no state
 * of their own: they read the pass or a feature and either return a text or write into the view
 * they are given. Where the source is missing, the view is left as it was.
 */
#include "framework/meta_ui/passes/pass_texts.h"

#include "engine/core/text.h"
#include "framework/backend/shop/shop_item.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/passes/battle_pass_feature.h"
#include "framework/meta/passes/season_pass.h"

namespace Tovaru::GameCore::Features::BattlePass {

std::string PassTimeText(int64_t seconds) {
  // Zero seconds still gives a countdown; only a negative time reads as ended.
  if (seconds < 0) return Localize("BATTLE_PASS_ENDED");
  return CountdownText(double(seconds));
}

int64_t SecondsOfPeriod(const SeasonBattlePassInstance& season) {
  // With less than one second left of the main period, the time to the final end is used instead.
  return season.GetSecondsToEnd() < 1 ? season.GetSecondsToFinalEnd() : season.GetSecondsToEnd();
}

std::string SeasonDescription(const SeasonBattlePassInstance& season) {
  if (!season.IsEndTimeActivated()) return Localize(season.EventDescKey());
  return Localize(season.Purchased() ? "BATTLE_PASS_END_TIME_DESC_2" : "BATTLE_PASS_END_TIME_DESC_1");
}

engine::Subscription ShowPassPrice(engine::ui::Label& label, const IBattlePassInstance& pass) {
  const PELX::PELXShopItem* item = The<BattlePassFeature>().FindShopItem(pass.Id());
  // Without a shop item the label keeps its text and the subscription is empty.
  if (!item) return {};
  // The label is captured by reference, so the caller must end the subscription before the label
  // goes away.
  const auto show = [&label, item](const auto&...) {
    label.SetText(engine::ToUpper(item->LocalizedPrice()));
  };
  // Shown once right away, because the subscription only brings later updates.
  show();
  return item->OnUpdated().Subscribe(show);
}

void ShowHardCurrencyIcon(SpritePackView& view) {
  if (const auto* defaults = FindThe<CoreDefaults::CoreDefaultsFeature>())
    view.SetSpritePack(&defaults->Config().hardCurrencyIconPack);
}

void ShowPassPicture(AddressableSpriteView& view, const IBattlePassInstance& pass, PassPicture which) {
  if (const IBattlePassMainViewConfig* look = pass.MainViewConfig())
    view.SetSprite((look->*which)()).Forget();
}

void ShowEmblem(AddressableSpriteView& view, const IBattlePassInstance& pass, bool isPaid) {
  ShowPassPicture(view, pass,
                  isPaid ? &IBattlePassMainViewConfig::PaidGameIcon : &IBattlePassMainViewConfig::GameIcon);
}

}  // namespace Tovaru::GameCore::Features::BattlePass
