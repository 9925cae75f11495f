/*
 * Turns a reward into what a screen shows: an amount, a name key and an icon. Callers pass a base
 * pointer, the functions try the concrete kinds with dynamic casts, and a null or unmatched reward
 * falls through to the last return. Heroes are looked up in the blueprints, skins in the skin
 * collection, currency names in the UI config, and icons of currencies, chests and bonuses in the
 * shop's list. Lookups are made anew at each call, and nothing is kept here between calls.
 */
#include "game/meta/view_config/reward_display.h"

#include "engine/core/numbers.h"
#include "foundation/base/amounts.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/skins/meta_player_state.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/view_config/time_texts.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

// A soft currency reward has a type of its own and is reported as Soft without reading a field. A
// null pointer fails both casts and gives none.
std::optional<CurrencyType> CurrencyOf(const BaseReward* reward) {
  if (const auto* money = dynamic_cast<const CurrencyReward*>(reward)) return money->currency;
  if (dynamic_cast<const SoftCurrencyReward*>(reward)) return CurrencyType::Soft;
  return std::nullopt;
}

}  // namespace Tovaru::Game

namespace Tovaru::Game::BaseRewardExtension {

namespace {

template <class T>
const T* Configured() {
  // The provider may be absent, so every caller has to expect null here, just as for a config that
  // is not found.
  const auto* configs = FindThe<Providers::Configs::IConfigsProvider>();
  return configs ? configs->GetConfig<T>() : nullptr;
}

template <class T>
const T* As(const BaseReward* reward) {
  return dynamic_cast<const T*>(reward);
}

const SkinViewItem* ViewOf(const CastleSkinReward& reward) {
  const auto* skins = Configured<SkinCollection>();
  return skins ? skins->FindView(reward.skinId) : nullptr;
}

// Returns a copy, so the name does not depend on the config after the call. A currency without a
// view gives an empty name.
std::string CurrencyName(CurrencyType currency) {
  const auto* ui = Configured<UiConfig>();
  const CurrencyView* view = ui ? ui->currenciesConfig.GetCurrencyView(currency) : nullptr;
  return view ? view->Name() : "";
}

// Both public icon functions end here; isOne picks the picture for a single piece. The null check
// on the reward comes first because the lambda calls Type() on it. When the shop's list is
// missing, heroes and skins get an empty picture too, since the return precedes their branches.
Picture IconOf(const BaseReward* reward, bool isOne) {
  const auto* ui = reward ? Configured<UiConfig>() : nullptr;
  const auto* items = ui ? ui->shopConfig.GetInstance(Shop::UI::ItemType::Shop) : nullptr;
  if (!items) return {};
  auto listed = [&](int32_t subType, double amount) {
    return isOne ? items->GetOneIcon(reward->Type(), subType, amount)
                 : items->GetIcon(reward->Type(), subType, amount);
  };
  // The currency is the subtype, so one reward type can have a separate row of icons for each
  // currency.
  if (auto* money = As<CurrencyReward>(reward)) return listed(int32_t(money->currency), money->amount);
  // The stored amount is matched against the thresholds here, not the converted one that GetAmount
  // shows. Thresholds for this reward type therefore have to be in the stored unit.
  if (auto* gold = As<SoftCurrencyReward>(reward)) return listed(0, gold->amount);
  // A chest is told apart by its tier and asked for with amount 1, so a row with a threshold above
  // 1 is not found for it.
  if (auto* chest = As<ChestReward>(reward)) return listed(int32_t(chest->chestTier), 1);
  if (As<BattlePassExperienceReward>(reward) || As<BattleSpeedReward>(reward) || As<GoldBonusReward>(reward))
    return listed(0, 1);
  if (auto* hero = As<HeroReward>(reward)) {
    const Components::Description description = GetHeroDescription(hero->heroKey);
    return isOne ? description.portrait : description.bigPortrait;
  }
  if (auto* skin = As<CastleSkinReward>(reward)) return GetSkinIcon(*skin);
  // A lent hero has just the big portrait; asked for a single piece, it falls through to the empty
  // picture.
  if (auto* lent = As<TemporaryHeroReward>(reward); lent && !isOne)
    return GetHeroDescription(lent->heroKey).bigPortrait;
  return {};
}

}  // namespace

double GetAmount(const BaseReward* reward) {
  if (auto* money = As<CurrencyReward>(reward)) return money->amount;
  // Soft currency is worth what the manager makes of the coefficient and the stored amount, so the
  // number shown can differ from the stored one.
  if (auto* gold = As<SoftCurrencyReward>(reward))
    return The<MetaCurrencyManager>().GetSoftValueByHard(gold->hardCoefficient, gold->amount);
  if (auto* speed = As<BattleSpeedReward>(reward)) return speed->amount;
  if (auto* hero = As<HeroReward>(reward)) return hero->cardsAmount;
  if (auto* bonus = As<GoldBonusReward>(reward)) return bonus->time;
  // Rewards without a quantity of their own, such as a chest or a skin, count as one; null counts
  // as zero.
  return reward ? 1 : 0;
}

std::string GetAmountFormat(const BaseReward* reward) {
  if (!reward) return {};
  // For these two kinds GetAmount gives seconds, so they are written as a duration: 5400 becomes
  // "1 h 30 min", not a shortened number. Saturate keeps a double too large for int64_t within its
  // range.
  const bool isTime = As<BattleSpeedReward>(reward) || As<GoldBonusReward>(reward);
  return isTime ? DurationText(engine::Saturate<int64_t>(GetAmount(reward)))
                : Utils::AmountUtils::ToPrettyString(GetAmount(reward));
}

// The result is a key for the localization, not finished text. A temporary hero shares the key of
// the hero it lends.
std::string GetLocalizeKeyName(const BaseReward* reward) {
  if (auto* money = As<CurrencyReward>(reward)) return CurrencyName(money->currency);
  if (As<SoftCurrencyReward>(reward)) return CurrencyName(CurrencyType::Soft);
  if (auto* hero = As<HeroReward>(reward)) return GetHeroLocalizeKeyName(hero->heroKey);
  if (auto* lent = As<TemporaryHeroReward>(reward)) return GetHeroLocalizeKeyName(lent->heroKey);
  if (auto* chest = As<ChestReward>(reward)) return GetChestLocalizeKeyName(*chest);
  if (auto* skin = As<CastleSkinReward>(reward)) return GetSkinLocalizeKeyName(*skin);
  if (As<BattleSpeedReward>(reward)) return "SHOP_HEADER_X2";
  if (As<GoldBonusReward>(reward)) return "GOLD_BONUS";
  return {};
}

Picture GetSpriteRewardIcon(const BaseReward* reward) { return IconOf(reward, false); }
Picture GetSpriteRewardIconOne(const BaseReward* reward) { return IconOf(reward, true); }

Picture GetSkinIcon(const CastleSkinReward& reward) {
  const SkinViewItem* view = ViewOf(reward);
  return view ? view->icon : Picture();
}

// An empty key skips the lookup. An empty description is the answer for a missing config, which in
// turn gives callers an empty title or portrait.
Components::Description GetHeroDescription(std::string_view heroKey) {
  const auto* units = heroKey.empty() ? nullptr : Configured<Blueprints::BlueprintsConfig>();
  return units ? units->GetUnitDescriptionById(heroKey) : Components::Description();
}

std::string GetHeroLocalizeKeyName(std::string_view heroKey) { return GetHeroDescription(heroKey).title; }

std::string GetChestLocalizeKeyName(const ChestReward& reward) {
  // The number is the enum's own value: a tier of value 2 gives "CHEST_TIER_2". Renumbering the
  // enum would change the keys.
  return engine::Format("CHEST_TIER_{0}", int32_t(reward.chestTier));
}

std::string GetSkinLocalizeKeyName(const CastleSkinReward& reward) {
  const SkinViewItem* view = ViewOf(reward);
  return view ? view->titleKey.Text() : "";
}

bool IsReplaceToAlternativeReward(const BaseReward* reward) {
  const auto* skin = As<CastleSkinReward>(reward);
  if (!skin) return false;
  const InvokerMethodsSkinState& skins = The<MetaPlayerState>().Invoker();
  // The selected skin is asked about separately, so it counts as owned even when it is not
  // reported as available for selection.
  return skins.IsAvailableSelect(skin->skinId) || skins.IsSelected(skin->skinId);
}

}  // namespace Tovaru::Game::BaseRewardExtension
