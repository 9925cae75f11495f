/*
 * Builds a reference of what content may name and writes it as Markdown. Read() walks the type
 * tables, the components of templates, the enumerations of rewards and quests and the battle and
 * tuning files, and makes a section of each. Fields come from running the game's own reading code
 * against a listing, while the sentences come from Comments, which scans the sources. Fields with
 * which all entries of a section begin are moved to the section, and Write() prints them once
 * above the entries that match.
 */
#include "tests/catalogue/catalogue.h"

#include "engine/core/text.h"
#include "engine/scene/templates.h"
#include "foundation/base/configs_provider.h"
#include "foundation/base/scene_injector.h"
#include "framework/localization/localizator.h"
#include "framework/ui/bundles/bundles.h"
#include "framework/ui/scaling/scales.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/target_search.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/bonuses/global/bonus_blueprint.h"
#include "game/bonuses/labs/lab_blueprint.h"
#include "game/core/configs/all_configs.h"
#include "game/core/configs/fx_config.h"
#include "game/meta/battle_bonuses/bonus_config.h"
#include "game/meta/open_actions/open_action.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "tests/catalogue/comments.h"

namespace app {

using namespace engine;
using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Game::Blueprints;

namespace {

template <class Kind>
using Tasks = TypeTable<TaskComponent<Kind>>;

// Every table with what one of its types is called, the class whose comment says how they are used, and a
// word that is in the names of its classes.
void ForEachTable(auto&& table) {
  // An empty last word fits any registration, since a search for "" succeeds at once. It serves
  // the kinds whose class names have no word in common.
  table(The<Tasks<TriggerTask>>(), "trigger", "TriggerTask", "Trigger");
  table(The<Tasks<ConditionTask>>(), "condition", "ConditionTask", "Condition");
  table(The<Tasks<ActionTask>>(), "action", "ActionTask", "");
  table(The<Tasks<Components::EffectTask>>(), "effect", "EffectTask", "Effect");
  table(The<Tasks<Components::TargetFilterTask>>(), "target filter", "TargetFilterTask", "Filter");
  table(The<Tasks<Components::TargetOrderingTask>>(), "target order", "TargetOrderingTask", "");
  table(The<TypeTable<EcsComponent>>(), "battle component", "EcsComponent", "Component");
  table(The<TypeTable<FXPreset>>(), "preset", "FXPreset", "");
  table(The<Tasks<ConditionBonusTask>>(), "bonus condition", "ConditionBonusTask", "Bonus");
  table(The<Tasks<BonusUpgradeLevelTask>>(), "bonus reward", "BonusUpgradeLevelTask", "Bonus");
  table(The<TypeTable<BonusBlueprintComponent>>(), "bonus view", "BonusBlueprintComponent", "");
  table(The<Tasks<ConditionLabTask>>(), "laboratory condition", "ConditionLabTask", "Lab");
  table(The<Tasks<LabUpgradeLevelTask>>(), "laboratory reward", "LabUpgradeLevelTask", "Lab");
  table(The<TypeTable<LabBlueprintComponent>>(), "laboratory view", "LabBlueprintComponent", "");
  table(The<TypeTable<Maker<BonusOfferCondition>>>(), "offer condition", "BonusOfferCondition", "");
  table(The<TypeTable<UpgradeEntityData>>(), "upgrade", "UpgradeEntityData", "");
  table(The<TypeTable<OpenAction>>(), "open action", "IOpenAction", "");
  table(The<TypeTable<SkinCondition>>(), "skin condition", "ISkinCondition", "");
  table(The<TypeTable<SkinExecuteAction>>(), "skin action", "SkinExecuteAction", "");
  table(The<TypeTable<SkinPaymentAction>>(), "skin payment", "SkinPaymentAction", "");
  table(The<TypeTable<Resolutor::ScaleSelector>>(), "scale selector", "ScaleSelector", "");
  table(The<TypeTable<Bundler::BundleMetaConfiguration>>(), "bundle list", "BundleMetaConfiguration", "");
  table(The<TypeTable<GameCore::Features::Localization::Localizator>>(), "text source", "Localizator", "");
  table(The<TypeTable<IInjectable>>(), "injectable", "IInjectable", "");  // of which the game has none
  table(The<TypeTable<Providers::Configs::BaseConfig>>(), "configuration", "BaseConfig", "");
}

// Takes out of all entries the fields with which each of them begins.
std::string TakeShared(std::vector<Catalogue::Entry>& entries) {
  // With a single entry all its fields would count as shared, and the entry itself would be left
  // bare.
  if (entries.size() < 2) return "";
  for (std::string shared;;) {
    const std::string& first = entries.front().fields;
    // Each field begins with "\n- ", so the search starts at 1 to pass the mark of the field
    // itself: "\n- a\n- b" gives "\n- a". This has to be a copy, because the erasing below changes
    // the text that `first` refers to.
    const std::string field = first.substr(0, first.find("\n- ", 1));
    auto begins = [&](const Catalogue::Entry& each) {
      // The line break added to both sides makes whole fields match: without it "\n- speed" would
      // also fit an entry that begins with "\n- speedup".
      return (each.fields + "\n").starts_with(field + "\n");
    };
    // An empty field means that the first entry has run out. It would fit all the others too, so
    // without this test the loop would not end.
    if (field.empty() || !std::ranges::all_of(entries, begins)) return shared;
    shared += field;
    for (Catalogue::Entry& each : entries) each.fields.erase(0, field.size());
  }
}

template <class T>
std::string FieldsOf() {
  return Expects<T>().substr(2);  // behind its "{}"
}

}  // namespace

Catalogue Catalogue::Read() {
  const Comments comments;
  Catalogue made;
  auto add = [&](std::string title, std::string about, std::vector<Entry> entries) {
    // Has to come before the entries are moved into the section, as it shortens their fields in
    // place.
    std::string shared = TakeShared(entries);
    made.sections.push_back({std::move(title), std::move(about), std::move(shared), std::move(entries)});
  };
  auto fieldsOf = [](const auto& type) {
    // Runs the type's own reader on an empty object and a fresh instance, so the list follows the
    // code that reads the content and needs no second description.
    return ListFields([&](Reading& listing) { type.read(Json::Object(), *type.make(), listing); });
  };

  // This pass has to be complete before the next one starts: a type of the first table can have a
  // field whose kind belongs to a later table.
  ForEachTable(
      [](auto& table, const char* kind, auto...) { table.kind = kind; });  // fields name each other's
  ForEachTable([&](auto& table, const std::string& kind, const char* base, const char* word) {
    std::vector<Entry> entries;
    for (const auto& type : table.All())
      entries.push_back({type.name, comments.OfType(type.name, word), fieldsOf(type)});
    // The kind becomes the title: "target filter" turns into "Target filters".
    add(ToUpperFirst(kind) + "s", comments.OfClass(base), std::move(entries));
  });

  std::vector<Entry> components;
  for (const auto& type : The<ComponentTypes>().All()) {
    const std::string shortForm = type.shortName.empty() ? "" : " (\"" + type.shortName + "\")";
    components.push_back({type.name + shortForm, comments.OfType(type.name, ""), fieldsOf(type)});
  }
  add("Components of templates", comments.OfClass("ComponentTypes"), std::move(components));

  std::vector<Entry> rewards;
  for (const auto& [name, type] : EnumNames(RewardType())) {
    // The reader picks the class of the reward by this field, so each round lists the fields of
    // another class.
    const Json json = Json::Object({{"reward_type", type}});
    auto read = [&](Reading& listing) {
      RewardPtr reward;
      ReadInto(json, reward, listing);
    };
    const std::string fields = ListFields(read);  // the first one is the type
    // Cuts off the first field by starting at the second line break. When the type is the only
    // field, find() gives npos; the limit turns that into the length, and substr() returns ""
    // instead of throwing.
    rewards.push_back({name, comments.OfClass(std::string("RewardType::") + name),
                       fields.substr(std::min(fields.find('\n', 1), fields.size()))});
  }
  add("Rewards", comments.OfClass("BaseReward"), std::move(rewards));

  std::vector<Entry> quests;
  // Quests are listed by name and sentence alone, so their fields stay empty.
  for (const auto& [name, type] : EnumNames(QuestTriggerType()))
    quests.push_back({name, comments.OfClass(std::string("QuestTriggerType::") + name), ""});
  add("Quests", "The \"quest_type\" of a task.", std::move(quests));

  add("Files of battles", "What stands below content/assets/battle.",
      {{"Unit", comments.OfClass("UnitBlueprintData"), FieldsOf<UnitBlueprintData>()},
       {"Skill", comments.OfClass("SkillBlueprintData"), FieldsOf<SkillBlueprintData>()},
       {"Projectile", comments.OfClass("ProjectileBlueprintData"), FieldsOf<ProjectileBlueprintData>()},
       {"Fixed point", comments.OfClass("FixedPointBlueprintData"), FieldsOf<FixedPointBlueprintData>()},
       {"Lasting damage", comments.OfClass("DoTBlueprintData"), FieldsOf<DoTBlueprintData>()}});

  std::vector<Entry> files;
  AllConfigs configs;  // only for their types
  // T is taken from the type of the second argument, whose value is not looked at.
  AllConfigs::Files(configs, [&]<class T>(const char* name, T&) {
    files.push_back({name, "Tunes the game.", FieldsOf<T>()});
  });
  add("Tuning files", "What stands in content/config/remote; its README explains the numbers.",
      std::move(files));
  return made;
}

std::string Catalogue::Write(std::string_view wanted) const {
  std::string text;
  for (const Section& section : sections) {
    std::string entries;
    for (const Entry& entry : section.entries) {
      // Name and title are searched together and without regard to case, so "trigger" brings the
      // whole section "Triggers" as well as single entries of that name elsewhere. The empty
      // default is found in any text and leaves nothing out.
      if (ToLower(entry.name + section.title).find(ToLower(wanted)) == std::string::npos) continue;
      entries += "\n**" + entry.name + "**: " + entry.about + entry.fields + "\n";
    }
    // A section in which nothing matched gets no heading either.
    if (entries.empty()) continue;
    text += "\n## " + section.title + "\n" + section.about + "\n";
    // What was shared by the whole section also holds for the few entries that a search leaves.
    // The text brings its own line breaks, so the list starts below "All have".
    if (!section.shared.empty()) text += "\nAll have" + section.shared + "\n";
    text += entries;
  }
  return text;
}

}  // namespace app
