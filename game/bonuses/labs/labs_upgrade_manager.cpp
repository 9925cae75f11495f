/*
 * Sells what the laboratories offer and answers what they add up to. The models hold levels and
 * conditions, while components on the entities say what can be bought at the moment: LabPay stands
 * for an unpaid price, LabPayAcceleration for a running research. Each purchase goes through its
 * check and then Pay, and changes the laboratory only after the money is gone. Models are loaded
 * before the entities are made from them.
 */
#include "game/bonuses/labs/labs_upgrade_manager.h"

#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/lab_values.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using namespace Components;

LabsUpgradeManager::LabsUpgradeManager(const LabPropertiesConfig& config, MetaState& meta, World& world)
    : config(config), meta(meta), world(world), randomTimers(meta) {
  labs.Load(config.labProperties, meta.SavedLabs());
  LoadMainLab();
  CreateEntitiesCache();
  bag += meta.OnBeforeSave().Subscribe([this] { Save(); });
  bag += DI::Offer<ILabLevels>(this);
}

void LabsUpgradeManager::LoadMainLab() {
  try {
    // A null pointer tells a first start from a saved but empty record, which counts as opened.
    const auto* node = meta.SavedMainLabs().Find(config.id);
    mainLab = std::make_shared<MainLabInfo>(config, node ? &node->data : nullptr);
  } catch (...) {
    engine::LogCaught("The main laboratory stays closed");
  }
}

void LabsUpgradeManager::Save() {
  labs.Save(meta.SavedLabs());
  // If loading failed, the old record stays in the save untouched.
  if (mainLab) meta.SavedMainLabs()[config.id].data = mainLab->CreateSaveData();
}

void LabsUpgradeManager::CreateEntitiesCache() {
  labs.CreateEntities(world);
  for (const auto& lab : labs) lab.entity.Replace(IdMainLab{config.id});
  if (mainEntity.IsAlive()) mainEntity.Add<Destroy>();
  mainEntity = CreateEntity(world, EntityType::Const).Replace(MainLabContainer{mainLab});
}

// ---- Researches ----

PurchaseCheck LabsUpgradeManager::CheckResearch(Entity lab) const {
  const auto* next = lab.TryGet<LabPay>();
  // The limit applies to opening fees as well, since they are offered through the same component.
  if (!next || !HasRoomForResearch()) return PurchaseCheck::Refused(Refusal::Closed);
  if (lab.Get<LabContainer>().Lab().LevelsLeft() == 0) return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of(next->condition->GetPrice(), *money);
}

bool LabsUpgradeManager::BeginResearch(Entity lab) {
  // Nothing below may refuse any more, as the price has been taken.
  if (!Pay(CheckResearch(lab))) return false;
  if (auto* analytics = FindThe<AnalyticsManager>()) analytics->ReportCrystalsSpend("lab_boost");
  lab.Get<LabPay>().condition->SetPaid();
  lab.Remove<LabPay>().Add<LabUpdateEventTag>();
  // A closed laboratory has only paid its opening fee, and no level begins. An open one starts at
  // once, so a second purchase in the same frame already meets the limit.
  if (lab.Has<LabOpenTag>()) lab.Get<LabContainer>().StartExecutionConditionsLevelProcess(lab);
  return true;
}

PurchaseCheck LabsUpgradeManager::CheckAcceleration(Entity lab) const {
  const auto* running = lab.TryGet<LabPayAcceleration>();
  // At 0 the research is over though no frame has closed it, and must not cost anything.
  if (!running || running->research->TimeLeft() <= 0) return PurchaseCheck::Refused(Refusal::Closed);
  return PurchaseCheck::Of(running->research->PriceAcceleration(), *money);
}

bool LabsUpgradeManager::EndResearch(Entity lab) {
  if (!Pay(CheckAcceleration(lab))) return false;
  lab.Get<LabPayAcceleration>().research->Finish(lab);
  return true;
}

// A refused check never reaches Buy.
bool LabsUpgradeManager::Pay(const PurchaseCheck& check) { return check && money->Buy(check.price); }

bool LabsUpgradeManager::HasRoomForResearch() const {
  return std::ranges::count_if(labs, [](const auto& lab) {
           return lab.entity.template Has<LabProgressLearnLimitTag>();
         }) < config.limitLearn;
}

// ---- What they give ----

float LabsUpgradeManager::GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const {
  // Adds fractions across laboratories: 10 and 5 percent give 0.15.
  float sum = 0;
  for (const auto& lab : labs) {
    const auto* values = lab.entity.TryGet<LabUpgradeValues>();
    if (!values) continue;
    if (const auto at = values->unitPropertyValues.find(key); at != values->unitPropertyValues.end())
      sum += at->second / 100;
  }
  return sum;
}

int32_t LabsUpgradeManager::GetUpgradeAvailableCount() const {
  return int32_t(
      std::ranges::count_if(labs, [this](const auto& lab) { return bool(CheckResearch(lab.entity)); }));
}

// From the models, as the quests of a new day are drawn before the first frame has reached the entities.
int32_t LabsUpgradeManager::LevelsLeftToResearch() const {
  if (!mainLab || !mainLab->IsOpenLabGlobal()) return 0;
  int32_t left = 0;
  for (const auto& [lab, entity] : labs) {
    if (lab->IsOpenLabGlobal() && entity.Has<LabViewValuesModel>()) left += lab->LevelsLeft();
  }
  return left;
}

}  // namespace Tovaru::Game
