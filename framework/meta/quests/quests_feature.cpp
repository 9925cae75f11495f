/*
 * Runs the life of quest blocks: builds them from the game's module once it connects, hands them
 * their saved state, replaces them when their time is over, and pays out quests, chests and
 * resets. PrepareFromSave only parks saved blocks, and BeginBlocks claims them later, so the save
 * has to be read before the game connects. From then on a clock tick, a taken reward or a reset
 * can swap a block for a fresh one. Code that walks the list while this may happen therefore works
 * on a copy.
 */
#include "framework/meta/quests/quests_feature.h"

#include "foundation/adapters/game_adapter.h"
#include "foundation/base/awaited.h"
#include "foundation/base/logger.h"
#include "framework/core/start_services.h"
#include "framework/meta/quests/default_quests.h"
#include "framework/time/time_module.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Quests {

namespace {
Tovaru::Chronometer::TimeModule& QuestClock() { return The<Tovaru::Chronometer::TimeModule>(); }
}  // namespace

QuestsFeature::QuestsFeature(QuestsFeatureConfig config)
    : Feature(FeatureDependencyType::Quests, "Quests Feature"),
      config(std::move(config)),
      services(DefaultQuestsServiceCollection()) {}

std::vector<FeatureDependencyType> QuestsFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {PELX, PELXFiles, Chronometer, Alerts, CoreDefaults, Rewards};
}

// The module must not be null, and has to be given before the game connects, when the blocks are
// built. Each block receives its own copy of the services, so a later change would not reach those
// that exist.
void QuestsFeature::InitializeServices(std::shared_ptr<IGameQuestsModule> given) {
  module = std::move(given);
  params = module->FeatureParams();
  const IQuestsServiceCollection own = module->ServiceCollection();
  if (own.QuestConfigsFactory) services.QuestConfigsFactory = own.QuestConfigsFactory;
  if (own.QuestsFactory) services.QuestsFactory = own.QuestsFactory;
  if (own.ActivationVerifier) services.ActivationVerifier = own.ActivationVerifier;
  if (own.LifetimeManager) services.LifetimeManager = own.LifetimeManager;
}

engine::Task<AsyncResult> QuestsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  rewards = storage.GetFeature<Rewards::RewardsFeature>();
  if (auto* core = storage.GetFeature<IGameConnection>()) {
    connection = core->OnGameConnectedToCore().Subscribe([this, core] {
      game = core->GameAdapter();
      BeginBlocks();
      // One signal is enough; ending here keeps a second one from starting the blocks again.
      connection.End();
    });
  }
  co_return {};
}

// ---- Blocks ----

void QuestsFeature::BeginBlocks() {
  // Each block joins the list before the next configuration is looked at, so the second of two
  // with the same id is skipped.
  for (const BlockConfigPtr& each : BlockConfigs()) {
    if (BlockPtr block = each && !FindBlock(each->Id) ? CreateBlock(each) : nullptr) blocks.push_back(block);
  }
  // Claimed entries leave the parked set. The rest stay there and are written back by
  // GenerateSaveData.
  for (const BlockPtr& block : blocks) {
    if (unclaimed.Has(block->SaveKey())) block->ParseSaveData(unclaimed[block->SaveKey()]);
    unclaimed.Remove(block->SaveKey());
  }
  // Expiry can be judged only now that saved start times are in place. It comes before activation,
  // so that a block which ended while the player was away gets no new quests first.
  for (const BlockPtr& block : std::vector(blocks)) {
    if (IsExpired(*block)) Replace(block, CreateBlock(FindConfig(block->Id())));
  }
  for (const BlockPtr& block : blocks) block->ActivateNewQuests();
  ticks = QuestClock().Ticked().Subscribe([this](auto&) { CheckQuestsByTime(); });
}

// The result is neither in the list nor active yet: the caller adds it and calls
// ActivateNewQuests. That lets Reset try a block out before it spends anything.
BlockPtr QuestsFeature::CreateBlock(const BlockConfigPtr& blockConfig) const {
  if (!blockConfig || !services.ActivationVerifier->CanActivateBlock(blockConfig->Id)) return nullptr;
  BlockPtr block = services.QuestsFactory->CreateBlock(*blockConfig);
  if (!block) return nullptr;
  block->Initialize({services, rewards, keys});
  block->ApplyConfig(blockConfig);
  // Asked after ApplyConfig, as the duration may come from the configuration.
  if (auto* timed = dynamic_cast<IQuestTimeBlock*>(block.get())) {
    if (timed->TimeDuration() < 1) {  // it would be replaced every second
      Logger::Error(Name(), "The block \"" + blockConfig->Id + "\" needs a \"time_duration\"");
      return nullptr;
    }
    // Counts from now for a new block; a save read afterwards can put the earlier start back.
    timed->SetStartTime(QuestClock().TotalTime());
  }
  return block;
}

// The old pointer must not be a reference into the list itself, because erasing moves the elements
// about. Without a fresh block the old one is simply removed.
void QuestsFeature::Replace(const BlockPtr& old, const BlockPtr& fresh) {
  std::erase(blocks, old);
  if (fresh) blocks.push_back(fresh);
}

// The module is asked anew each time, so a block can lose its configuration while it is running.
std::vector<BlockConfigPtr> QuestsFeature::BlockConfigs() const {
  return module ? module->QuestBlockConfigs() : std::vector<BlockConfigPtr>();
}

BlockConfigPtr QuestsFeature::FindConfig(const std::string& id) const {
  for (const BlockConfigPtr& each : BlockConfigs()) {
    if (each && each->Id == id) return each;
  }
  return nullptr;
}

BlockPtr QuestsFeature::FindBlock(const std::string& id) const {
  for (const BlockPtr& block : blocks) {
    if (block->Id() == id) return block;
  }
  return nullptr;
}

std::vector<QuestBlockTabData> QuestsFeature::BlockTabs() const {
  std::vector<QuestBlockTabData> tabs;
  for (const BlockConfigPtr& each : BlockConfigs()) {
    if (each) tabs.push_back({each->Id, each->Order});
  }
  return tabs;
}

std::string QuestsFeature::GetQuestTabLocalization(const std::string& blockType) const {
  for (const QuestsTabView& tab : config.viewConfig.questTabViewConfigs) {
    if (tab.blockType == blockType) return tab.tabLocalizationKey;
  }
  return {};
}

bool QuestsFeature::IsQuestCompleted(const std::string& id) const {
  return std::any_of(blocks.begin(), blocks.end(), [&](auto& block) { return block->IsQuestCompleted(id); });
}

// ---- Time ----

int64_t QuestsFeature::GetQuestBlockExpireTime(const IQuestTimeBlock& block) const {
  // With a duration of 100 and a start at 40, 1 second is left at 139 and 0 at 140, when IsExpired
  // first holds.
  return block.TimeDuration() - (QuestClock().TotalTime() - block.StartTime());
}

bool QuestsFeature::IsExpired(const IQuestBlock& block) const {
  const auto* timed = dynamic_cast<const IQuestTimeBlock*>(&block);
  // Either reason is enough, so a block without a time limit can still be ended by the lifetime
  // manager.
  return services.LifetimeManager->IsBlockExpired(block) || (timed && GetQuestBlockExpireTime(*timed) < 1);
}

bool QuestsFeature::CheckQuest(const BlockPtr& block) {
  if (!IsExpired(*block)) {
    block->ActivateNewQuests();
    return false;
  }
  const BlockConfigPtr blockConfig = FindConfig(block->Id());
  // An expired block without a configuration stays, as there is nothing to build its successor
  // from.
  if (!blockConfig) return false;
  const BlockPtr fresh = CreateBlock(blockConfig);
  Replace(block, fresh);
  if (fresh) fresh->ActivateNewQuests();
  // Also true when no successor could be made and the block is just gone.
  return true;
}

void QuestsFeature::CheckQuestsByTime() {
  std::vector<std::string> replaced;
  for (const BlockPtr& block : std::vector(blocks)) {
    // The copied list keeps a replaced block alive, so its id can still be read here.
    if (dynamic_cast<IQuestTimeBlock*>(block.get()) && CheckQuest(block)) replaced.push_back(block->Id());
  }
  // One event carries all the blocks replaced in this tick.
  if (!replaced.empty()) expired.Raise(replaced);
}

// ---- Rewards ----

void QuestsFeature::TakeReward(QuestPtr quest) {
  // A paid quest has the status Taken and ends here, so a repeated request pays nothing.
  if (!quest || !quest->CanTakeReward()) return;
  for (const BlockPtr& block : std::vector(blocks)) {
    // A row may still show a quest of a block that has been replaced, or a namesake from another block.
    if (block->FindActive(quest->Id()) != quest.get() || !block->TakeReward(*quest)) continue;
    if (rewards) rewards->TakeRewards(quest->Rewards());
    quest->SetRewardTaken();
    // Comes after the quest is marked, since a finished quest may be what lets the next one in.
    CheckQuest(block);
    return rewardTaken.Raise({quest->Id(), block->Id()});
  }
}

void QuestsFeature::TakeChestReward(ChestPtr chest, std::string blockId) {
  if (!chest || !module->CanTakeChestReward(*chest) || chest->RewardTaken() || !chest->RewardAchieved())
    return;
  // Closes the chest or uses up its keys before paying, so the check above already refuses a
  // repeated call made during the payment.
  chest->SetRewardTaken();
  if (rewards) rewards->TakeRewards(chest->Rewards());
  chestTaken.Raise(blockId);
}

// ---- Resets ----

engine::Task<AsyncResult> QuestsFeature::ProcessResetBlock(BlockPtr block) {
  if (!block || !game) co_return Refusal("Block Doesnt Exists");
  const std::string id = block->Id();
  const BlockPtr asked = FindBlock(id);
  // Fractions are cut off: 15.9 costs 15.
  const auto price = int64_t(params.ResetPrice);
  // The wait may be long and blocks may change meanwhile, hence the block remembered above and
  // compared below.
  const AsyncResult canPay = co_await Awaited(
      [&](Block<> done, FailBlock failed) { game->PrepareForSpendHardCurrency(price, done, failed); });
  if (!canPay.Success()) co_return canPay;
  // Its time may have brought a fresh one for nothing while he bought the money.
  co_return FindBlock(id) == asked ? Reset(id, price) : Refusal("The block has been replaced");
}

// The fresh block is built before anything is spent, so a reset that fails costs nothing.
AsyncResult QuestsFeature::Reset(const std::string& wanted, int64_t price) {
  const BlockPtr old = FindBlock(wanted);
  if (!old) return Refusal("Block Doesnt Exists");
  const BlockConfigPtr blockConfig = FindConfig(old->Id());
  if (!blockConfig) return {kNoSuchConfig, "Block Config Doesnt Exists"};
  const BlockPtr fresh = CreateBlock(blockConfig);
  if (!fresh) return Refusal("The block cannot be built");
  // ResetBlock passes a price of 0 and so never touches the game's adapter.
  if (price > 0) game->SpendHardCurrency(price, Adapters::PlaceOfSpendResources::Quests);
  Replace(old, fresh);
  fresh->ActivateNewQuests();
  blockReset.Raise(fresh->Id());
  return {};
}

// ---- The save ----

Json QuestsFeature::GenerateSaveData() const {
  // Starts from the parked blocks, so saved data without a live block survives; live blocks then
  // write over their own keys.
  Json section = Json::Object(), saved = unclaimed;
  for (const BlockPtr& block : blocks) saved.Set(block->SaveKey(), block->GenerateSaveData());
  if (saved.Size() > 0) section.Set("blocks", std::move(saved));
  return section.Set("keys_state", keys->ToJson());
}

void QuestsFeature::PrepareFromSave(const Json& section) {
  for (const auto& [id, block] : section["blocks"].AsObject()) unclaimed.Set(id, block);
  for (const auto& [id, count] : section["keys_state"].AsObject()) {
    // Makes the saved count replace the present one: 2 in memory and 3 in the save give 3, not 5.
    keys->ResetKeys(id);
    keys->AddKeys(id, count.AsInt());
  }
}

}  // namespace Tovaru::GameCore::Features::Quests
