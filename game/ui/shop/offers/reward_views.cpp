/*
 * Fills the tiles that the reward factory hands out. An Init sets the pictures and texts of its
 * reward and, where there is a button, adds the click handler to disp. OnHide clears disp, so it
 * has to run before a tile is filled again; otherwise handlers of the former reward would still
 * answer the click. Upgrade tiles share the helpers that find the offered group and bind a
 * property, and both hero tiles go through ShowHero.
 */
#include "game/ui/shop/offers/reward_views.h"

#include "engine/scene/templates.h"
#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "framework/router/router.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/core/asset_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/piles.h"
#include "game/ui/kit/properties/alert_requests.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {

namespace {

struct OfferedGroup {
  const UnitPropertyGroup* group = nullptr;  // none for an unknown category
  int32_t level = 0;
};

// Picks the group one above the owned level, capped at the last. With 5 groups, an owned level of
// 2 gives min(3, 4) = 3, and an owned level of 4 gives min(5, 4) = 4. A category that is unknown
// or has no groups yields a null group, which callers must test.
OfferedGroup FindOfferedGroup(const UnitPropertyCategoryKey& key) {
  const auto& upgrades = The<MetaUpgradeManager>();
  const auto* owned = upgrades.GetCategory(key);
  const auto* defined = upgrades.GetPropertyCategory(key);
  if (!owned || !defined || defined->groups.empty()) return {};
  const int32_t level = std::min(owned->Level() + 1, int32_t(defined->groups.size()) - 1);
  return {&defined->groups[size_t(level)], level};
}

// The caller must keep the returned subscription, as the tiles do in disp. The handler holds its
// own copy of the key and reads the level at the click, so an upgrade made while the tile is
// visible is taken into account; a property that is not found counts as level 0.
engine::Subscription ShowOfferedProperty(const UnitPropertyKey& key, engine::ui::Image& icon,
                                         UIButton& button) {
  if (const UnitPropertyView* view = AssetConfig<UnitPropertiesConfig>().FindProperty(key))
    ShowPicture(icon, Picture(view->icon)).Forget();
  return button.OnClick().Subscribe([key] {
    const auto property = The<MetaUpgradeManager>().GetProperty(key);
    OpenUnitPropertyAlert({{{key, property ? property->Level() : 0}}});
  });
}

// The first skill is the plain attack.
std::string FindSpecialSkillPicture(const std::string& heroKey) {
  using Describes = Blueprints::RecordComponent<Components::Description>;
  // The blueprint must exist for this key; the factory's CanShowHero has checked that before the
  // tile is filled.
  const auto& skills = AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(heroKey)->skills;
  for (size_t slot = 1; slot < skills.size(); ++slot) {
    if (!skills[slot]) continue;
    for (const auto& component : skills[slot]->components) {
      const auto* text = dynamic_cast<const Describes*>(component.get());
      if (!text) continue;
      // The portrait is read with the skill's overrides applied. A picture that does not exist is
      // passed over and the search goes on, so an empty result means that no special skill has
      // one.
      std::string picture =
          text->GetComponent({}, Blueprints::OverridesContainer(skills[slot]->overrides)).portrait;
      if (Picture(picture).Exists()) return picture;
    }
  }
  return {};
}

}  // namespace

void BaseOfferRewardItem::LoadMainImage(const std::string& picture) const {
  // The image is optional in a template, so without it the call does nothing.
  if (mainImage) ShowPicture(*mainImage, Picture(picture)).Forget();
}

// ---- Money and upgrades ----

void CurrencyOfferRewardItem::Init(const SoftCurrencyReward& reward) const {
  // The reward carries an amount and a coefficient, not the final sum; the currency manager works
  // out the soft value when the tile is filled, so a later change does not reach the tile until
  // the next Init.
  Show(CurrencyType::Soft,
       The<MetaCurrencyManager>().GetSoftValueByHard(reward.hardCoefficient, reward.amount));
}

void CurrencyOfferRewardItem::Show(CurrencyType currency, double amount) const {
  amountText->SetText(Utils::AmountUtils::ToPrettyString(amount));
  LoadMainImage(PileOfMoney(currency, amount).Address());
}

void ChestOfferRewardItem::Init(const ChestReward& reward) const {
  LoadMainImage(BaseRewardExtension::GetSpriteRewardIcon(&reward).Address());
}

void PropertyUpgradeOfferRewardItem::Init(const PropertyUpgradeReward& reward) {
  amountText->SetText(engine::Format("+{0}", reward.upgradeCount));
  disp += ShowOfferedProperty(reward.propertyId, *mainImage, *infoButton);
}

void CategoryUpgradeOfferRewardItem::Init(const CategoryUpgradeReward& reward) {
  // Icons from an earlier reward are kept and switched off first. If 4 exist and the new group has
  // 2 properties, the first 2 are switched on again and the others stay hidden.
  for (const auto& stat : stats) stat->GetObject().SetActive(false);
  const UnitPropertyGroup* group = FindOfferedGroup(reward.categoryId).group;
  // An unknown category has a null group, so the loop does not start and no icon is shown.
  for (size_t index = 0; group && index < group->properties.size(); ++index) {
    const CategoryUpgradeStatController& stat = Stat(index);
    stat.GetObject().SetActive(true);
    disp += ShowOfferedProperty(group->properties[index], *stat.mainImage, *stat.button);
  }
}

// Adds at most one icon per call, so indices must be asked for without gaps: with 2 icons, index 2
// creates the third, while index 3 would reach past the end.
CategoryUpgradeStatController& CategoryUpgradeOfferRewardItem::Stat(size_t index) {
  if (index == stats.size())
    stats.push_back(&engine::Instantiate(statTemplate, &GetObject()).Get<CategoryUpgradeStatController>());
  return *stats[index];
}

void CategoryUpgradeOneIconOfferRewardItem::Init(const CategoryUpgradeReward& reward) {
  const UnitPropertyCategoryKey key = reward.categoryId;
  const OfferedGroup offered = FindOfferedGroup(key);
  if (!offered.group) return;
  LoadMainImage(offered.group->icon);
  // The level is captured when the tile is filled, so the alert opens on the same group whose icon
  // is shown.
  disp += button->OnClick().Subscribe([key, level = offered.level] {
    OpenPropertyCategoryAlert({{{key, level}}});
  });
}

// ---- Skins ----

void CastleSkinOfferRewardItem::Init(const CastleSkinReward& reward) {
  const auto skin = std::make_shared<CastleSkinItemViewModel>(reward.skinId);
  if (rigContainer) rigContainer->GetObject().SetActive(!imgCastle);
  // The rig data is needed just in a template without imgCastle; with the image, the view's icon
  // is enough.
  if (!skin->View() || (!imgCastle && !skin->GetRigDataIcon())) {
    return DebugUtils::Log(
        "CastleSkinOfferRewardItem",
        "Command not exist or have not skin id in Action list. Command Id: [" + reward.skinId + "]");
  }
  if (imgCastle) {
    ShowPicture(*imgCastle, skin->View()->icon).Forget();
  } else if (rigContainer) {
    ShowStill(skin->GetRigDataIcon(), token.Token()).Forget();
  }
  // The handler shares ownership of the view model, which keeps it alive after Init returns, until
  // disp is cleared.
  disp += infoButton->OnClick().Subscribe([skin] { skin->OpenAlert(); });
}

// The figure is held in a local reference so that nothing of the tile itself is touched after the
// wait. By then the figure may be gone or the tile hidden, hence both checks before its time is
// stopped.
engine::Task<> CastleSkinOfferRewardItem::ShowStill(const RigData* look, engine::CancelToken stop) {
  const engine::Ref<RigContainer> figure = rigContainer;
  co_await figure->Init(look, stop);
  if (figure && !stop.IsCancelled()) figure->SetTimeScale(0);
}

void CastleSkinOfferRewardItem::OnHide() {
  BaseOfferRewardItem::OnHide();
  // Stops a figure that is still loading, so that the load does not go on to freeze it for a tile
  // already hidden.
  token.Cancel();
}

// ---- Heroes ----

void BaseHeroOfferRewardItem::ShowHero(const std::string& key) {
  LoadMainImage(BaseRewardExtension::GetHeroDescription(key).portrait);
  frame.Show(key);
  disp += infoButton->OnClick().Subscribe([key] {
    using namespace Managers::Router;
    namespace Args = RoutArgKeys::Alerts::HeroStatAlert;
    The<IRouter>().GoTo(RoutKeys::Alerts::heroStatAlert, LoadingScreenKeys::loading, false,
                        {Args::heroStatData({key})});
  });
}

void HeroOfferRewardItem::Init(const HeroReward& reward) {
  ShowHero(reward.heroKey);
  const std::string skill = FindSpecialSkillPicture(reward.heroKey);
  // A reused tile may have hidden this icon for its last hero, so it is switched either way.
  skillIcon->GetObject().SetActive(!skill.empty());
  if (!skill.empty()) ShowPicture(*skillIcon, Picture(skill)).Forget();
}

void HeroOfferWithCountNoSkillRewardItem::Init(const HeroReward& reward) {
  ShowHero(reward.heroKey);
  if (cardCountText) cardCountText->SetText(Utils::AmountUtils::ToPrettyString(reward.cardsAmount));
}

}  // namespace Tovaru::Game
