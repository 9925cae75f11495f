/*
 * Answers what the hero screen asks about one hero, joining the blueprint of his unit with his
 * changing state in HeroesManager. The constructor looks up the unit and collects its stats once,
 * while level, cards, price and skill values are asked for on each call. A skill's text comes from
 * two sides: its Description component gives the key, and the record of the hero's current level
 * gives the values to put in.
 */
#include "game/ui/progression/hero_alert/hero_view_model.h"

#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/looks.h"
#include "game/core/asset_config.h"
#include "game/meta/slots/slot_manager.h"

namespace Tovaru::Game {

namespace {

using Blueprints::TypedEcsComponent;
using Utils::AmountUtils::ToPrettyString;

const Blueprints::BlueprintsConfig& Units() { return AssetConfig<Blueprints::BlueprintsConfig>(); }

// Those that exist, in the order of their titles.
template <class Pointer>
std::vector<Pointer> ByTitle(std::vector<Pointer> entries) {
  // Null entries must go before the sort, which reads the title of each one. Entries with equal
  // titles keep their order from the blueprint.
  std::erase(entries, nullptr);
  std::ranges::stable_sort(entries, {}, [](const Pointer& entry) { return std::string_view(entry->title); });
  return entries;
}

}  // namespace

// The type of the wrapped component decides: power and health come from the hero's own state, and
// any other stat falls through to the blueprint's value.
std::string HeroesViewStat::GetValue() const {
  const HeroStats own = The<HeroesManager>().GetHeroState(heroId);
  if (dynamic_cast<const TypedEcsComponent<Components::Power>*>(stat)) return ToPrettyString(own.power);
  if (dynamic_cast<const TypedEcsComponent<Components::Health>*>(stat)) return ToPrettyString(own.health);
  return stat->GetValue();
}

// A braced list has its length fixed in the source, so each count of values needs its own case.
// Values after the third are dropped.
std::string HeroSkillEntry::Text() const {
  const std::string& key = description.description.Text();
  switch (values.size()) {
    case 0:
      return GameCore::Localize(key);
    case 1:
      return GameCore::Localize(key, {values[0]});
    case 2:
      return GameCore::Localize(key, {values[0], values[1]});
    default:
      return GameCore::Localize(key, {values[0], values[1], values[2]});
  }
}

std::vector<std::string> SkillValueTexts(const SkillDataUpgrade& upgrade) {
  if (upgrade.value >= 1) return {ToPrettyString(upgrade.value)};
  std::vector<std::string> texts;
  for (const std::vector<float>* coefficients : {&upgrade.coefficientHP, &upgrade.coefficientPower}) {
    const float percent = coefficients->empty() ? 0 : coefficients->front() * 100;
    if (percent != 0) texts.push_back(ToPrettyString(percent));
  }
  // One empty text holds the place, so the values of a later record for the same skill don't move
  // up into it.
  if (texts.empty()) texts.emplace_back();
  return texts;
}

// The lookup reads the member and not the parameter, which has been moved from by then; this needs
// id to be declared before unit.
HeroesAlertViewModel::HeroesAlertViewModel(std::string heroId)
    : id(std::move(heroId)), unit(Units().GetUnitBlueprintDataById(id)) {
  if (!unit) return;
  for (const auto& component : ByTitle(unit->components)) {
    // Components that are no IViewStat are passed over. The entry keeps a pointer to the stat, so
    // the blueprint must outlive this model.
    if (const auto* stat = dynamic_cast<const IViewStat*>(component.get())) viewStat.emplace_back(*stat, id);
  }
}

Components::Description HeroesAlertViewModel::GetDescription() const {
  return Units().GetUnitDescriptionById(id);
}

std::string HeroesAlertViewModel::GetName() const {
  // The unit's title comes first, then the name kept in the hero's own data, and at last an empty
  // name.
  if (const LocalizeKey title = GetDescription().title; !title.IsEmpty())
    return GameCore::Localize(title.Text());
  const HeroData* hero = unit ? heroes->State().GetAvailable(id) : nullptr;
  return hero ? hero->heroName : "";
}

std::string HeroesAlertViewModel::GetRigId() const { return unit ? Components::DefaultRigIdOf(*unit) : ""; }

bool HeroesAlertViewModel::IsFreeSlot() const {
  return std::ranges::count(The<SlotManager>().GetSelectHeroesId(), "") > 0;
}

int32_t HeroesAlertViewModel::GetUpgradeHeroCards() const {
  if (!IsOpenHero()) return 0;
  // At the top level there is no next record, so the current one supplies the number.
  const LevelUpgradeData* level =
      IsMaxLvl() ? heroes->GetCurrentLvlUpgrade(id) : heroes->GetNextLvlUpgrade(id);
  return level ? level->countCardUpgrade : 0;
}

PurchaseCheck HeroesAlertViewModel::CheckUpgrade() const {
  return IsOpenHero() && !IsTemporaryHero() ? heroes->CheckUpgradeHero(id)
                                            : PurchaseCheck::Refused(Refusal::Closed);
}

double HeroesAlertViewModel::GetPrice() const {
  const PurchaseCheck check = CheckUpgrade();
  return check || check.refusal == Refusal::NotEnoughMoney ? check.price.value : 0;
}

std::vector<HeroSkillEntry> HeroesAlertViewModel::GetSkillsDescription() const {
  using Describes = Blueprints::RecordComponent<Components::Description>;
  std::vector<HeroSkillEntry> entries;
  if (!unit) return entries;
  // Each Description component makes an entry, so a skill with two of them fills two rows and a
  // skill without one fills none.
  for (const Blueprints::SkillBlueprintData* skill : ByTitle(unit->skills)) {
    for (const auto& component : skill->components) {
      if (const auto* text = dynamic_cast<const Describes*>(component.get()))
        entries.push_back(
            {text->GetComponent({}, Blueprints::OverridesContainer(skill->overrides)), ValuesOf(*skill)});
    }
  }
  return entries;
}

std::vector<std::string> HeroesAlertViewModel::ValuesOf(const Blueprints::SkillBlueprintData& skill) const {
  std::vector<std::string> values;
  const LevelUpgradeData* level = heroes->GetCurrentLvlUpgrade(id);
  if (!level) return values;
  // Several records for one skill add their values one after the other, and this order decides
  // which place in the text each of them fills.
  for (const SkillDataUpgrade& upgrade : level->skills) {
    if (upgrade.idSkill == skill.id) std::ranges::move(SkillValueTexts(upgrade), std::back_inserter(values));
  }
  return values;
}

}  // namespace Tovaru::Game
