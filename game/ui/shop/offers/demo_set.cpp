/*
 * Builds the data of a demonstration battle from the player's state and the offered rewards. The
 * constructor takes the next storyline location and the player's looks; the Add methods then put
 * in properties, and the remaining ones adjust those already there. Properties are looked up by
 * key in battle.upgrades, so adding has to come before adjusting. Offered or starting properties
 * that the player's data lacks end in an exception.
 */
#include "game/ui/shop/offers/demo_set.h"

#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/upgrades/upgrade_keys.h"

namespace Tovaru::Game {

namespace {

[[noreturn]] void ThrowMissingInDemo(const std::string& what) {
  throw std::runtime_error("There is no " + what);
}

}  // namespace

DemoSet::DemoSet() : upgrades(The<MetaUpgradeManager>()) {
  StorylineState& storyline = The<ActivitiesState>().Storyline();
  const MetaPlayerState& looks = upgrades.State().PlayerState();
  battle.location = Borrow(storyline.GetLocation(storyline.GetNextLocation()));
  battle.castleRigId = looks.CastleRigId().Get();
  battle.castleUnitRigId = looks.CastlePeopleRigId();
}

MetaUpgradeProperty* DemoSet::Find(const UnitPropertyKey& key) const {
  for (const auto& [each, property] : battle.upgrades) {
    if (each == key) return property.get();
  }
  return nullptr;
}

// Returns the entry already in the set, or else clones the player's property, so later level
// changes do not reach his own.
MetaUpgradeProperty& DemoSet::Add(const UnitPropertyKey& key) {
  if (MetaUpgradeProperty* first = Find(key)) return *first;
  const auto own = upgrades.GetProperty(key);
  if (!own) ThrowMissingInDemo("property " + key.Text());
  return *battle.upgrades.emplace_back(key, own->Clone()).second;
}

void DemoSet::AddOfferedGroups(std::span<const RewardPtr> rewards) {
  for (const RewardPtr& reward : rewards) {
    const auto* offered = dynamic_cast<const CategoryUpgradeReward*>(reward.get());
    if (!offered) continue;
    const PropertyUpgradeCategory* owned = upgrades.GetCategory(offered->categoryId);
    const UnitPropertyCategory* defined = upgrades.GetPropertyCategory(offered->categoryId);
    // The category must be both owned by the player and defined in the configuration; if either is
    // missing, group stays null and the exception below is thrown.
    const auto* group =
        owned && defined ? FindBy(defined->groups, &UnitPropertyGroup::id, offered->groupId) : nullptr;
    if (!group) ThrowMissingInDemo("group " + offered->groupId + " in the category " + offered->categoryId);
    for (const UnitPropertyKey& key : group->properties) {
      Add(key);
      RaiseToTop(key);
    }
    // The effect is played one level above the owned one: a category at level 2 is shown at 3.
    categories.emplace_back(offered->categoryId, owned->Level() + 1);
  }
}

void DemoSet::AddOfferedHeroes(std::span<const RewardPtr> rewards) {
  for (const RewardPtr& reward : rewards) {
    if (const auto* hero = dynamic_cast<const HeroReward*>(reward.get()))
      battle.heroesId.push_back(hero->heroKey);
  }
}

void DemoSet::AddStartingGroups() {
  for (const auto& [key, owned] : upgrades.State().CategoriesInfo().Categories()) {
    const UnitPropertyCategory& defined = *upgrades.GetPropertyCategory(key);
    // startLevel serves as an index into the groups, so 0 takes the first. An index outside the
    // list throws from at().
    for (const UnitPropertyKey& property : defined.groups.at(size_t(defined.startLevel)).properties)
      Add(property).Upgrade(0);
  }
}

void DemoSet::AddStorylineSet(std::span<const RewardPtr> rewards) {
  // Replaces the whole list, including whatever was added before.
  battle.upgrades = upgrades.State().GetStorylineProperties();
  for (const RewardPtr& reward : rewards) {
    const auto* levels = dynamic_cast<const PropertyUpgradeReward*>(reward.get());
    if (!levels) continue;
    // Only a property that is already open can take the offered levels. Two rewards for the same
    // property each add their own count.
    MetaUpgradeProperty* property = Find(levels->propertyId);
    if (!property) ThrowMissingInDemo("open property " + levels->propertyId);
    property->Upgrade(levels->upgradeCount);
  }
}

void DemoSet::MakeCertain(const UnitPropertyKey& chance) {
  // A single level of value 1 takes the place of the property's levels, so the chance is 1, or
  // 100%.
  static const UpgradePropertyLevelData kCertain[]{{.value = 1}};  // the battle keeps it longer than any set
  if (MetaUpgradeProperty* property = Find(chance)) property->SetLevels(kCertain);
}

void DemoSet::RaiseToTop(const UnitPropertyKey& key) {
  if (MetaUpgradeProperty* property = Find(key)) property->Upgrade(property->MaxLevel());
}

void DemoSet::KeepCloseToCastle() {
  using namespace UnitPropertyKeys;
  // Range stays in the set at level 0, even if RaiseToTop has raised it, while the two tower
  // properties are taken out altogether.
  if (MetaUpgradeProperty* reach = Find(range)) reach->SetLevel(0);
  std::erase_if(battle.upgrades,
                [](const auto& each) { return each.first == towerArcherRange || each.first == towersCount; });
}

}  // namespace Tovaru::Game
