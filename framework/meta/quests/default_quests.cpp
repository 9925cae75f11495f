/*
 * Builds the ready-made quests and their blocks from JSON. The configs factory keeps the whole
 * node of a block in its config, the quests factory picks a block class by the block's id, and the
 * block reads its chest and quests from that node when the config is applied. Quests pass through
 * the factory of the service collection on the way, and what cannot be read is logged and left
 * out. The main block drops quests once their reward is taken, and the timed block draws its few
 * at random.
 */
#include "framework/meta/quests/default_quests.h"

#include "engine/core/format.h"
#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "framework/core/tqgc.h"
#include "framework/meta/quests/quests_feature.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Quests {

namespace {

// Both factories ask this, so a new type has to be added here before either will accept it.
bool IsDefaultType(const std::string& type) { return type == "gold" || type == "wave"; }

void SayLeftOut(const std::string& block, std::string_view what) {
  Logger::Error("Quests Feature", engine::Format("Left out of the block \"{0}\": {1}", block, what));
}

// The base depends on State, so its members are reached through this->; without it the compiler
// would not look for them there.
template <class State>
class DefaultQuestBlock : public BaseQuestBlock<State> {
 public:
  void ApplyConfig(const BlockConfigPtr& config) override {
    BaseQuestBlock<State>::ApplyConfig(config);
    // A config of another kind leaves the block with what the base applied, without chest or
    // quests from here.
    if (const auto* whole = dynamic_cast<const DefaultQuestBlockConfig*>(config.get())) Read(whole->Data);
  }

 protected:
  virtual void Read(const Json& data) {
    if (!data["chest"].IsNothing()) ReadChest(data["chest"]);
    for (const Json& quest : data["quests"].AsList()) ReadQuest(quest);
  }

 private:
  void ReadChest(const Json& node) {
    if (!node.IsObject()) return SayLeftOut(this->Id(), "a chest that cannot be read");
    const auto config = engine::Read<DefaultChestConfig>(node);
    Rewards::RewardSet rewards;
    // Without a rewards feature the chest is still made, with an empty set of rewards.
    if (const auto* feature = this->context.rewards)
      rewards = feature->GenerateRewardsFromJson(config.Rewards, Rewards::QuestsChestContext);
    this->chest =
        std::make_shared<QuestBlockChest>(config, std::move(rewards), this->Id(), this->context.keys);
  }
  void ReadQuest(const Json& node) {
    if (!node.IsObject()) return SayLeftOut(this->Id(), "a quest that cannot be read");
    QuestConfigPtr quest = this->context.services.QuestConfigsFactory->CreateQuest(node);
    // A null is a type the factory does not know, and it is passed over without a log. This check
    // has to precede the use of the id below.
    if (!quest) return;
    // The first quest with an id wins, and later ones are logged and dropped.
    if (this->FindConfig(quest->Id)) return SayLeftOut(this->Id(), "a second quest \"" + quest->Id + "\"");
    this->questConfigs.push_back(std::move(quest));
  }
};

using DefaultEventQuestBlock = DefaultQuestBlock<DefaultQuestBlockState>;

class DefaultMainQuestBlock final : public DefaultQuestBlock<DefaultQuestBlockState> {
  bool TakeReward(const IQuest& quest) override {
    if (!DefaultQuestBlock::TakeReward(quest)) return false;
    // The id is copied into the lambda because erasing may destroy the very quest that was passed
    // in. For the same reason a caller should not use the quest after a success unless it holds it
    // itself.
    std::erase_if(activeQuests, [id = quest.Id()](auto& each) { return each->Id() == id; });
    return true;
  }
  bool CanActivate(const IQuestConfig& quest) const override {
    // A taken quest has left the active list, so the record of completed ones is what keeps it
    // from coming back.
    return !IsQuestCompleted(quest.Id) && DefaultQuestBlock::CanActivate(quest);
  }
};

class DefaultTimeQuestBlock final : public DefaultQuestBlock<DefaultTimeQuestBlockState>,
                                    public IQuestTimeBlock {
  int64_t TimeDuration() const override { return timeDuration; }
  int64_t StartTime() const override { return state.StartTime; }
  void SetStartTime(int64_t time) override { state.StartTime = time; }

  void Read(const Json& data) override {
    DefaultQuestBlock::Read(data);
    randomQuestsCount = data["random_quests_count"].AsInt();
    timeDuration = data["time_duration"].AsLong();
  }

  // Once in its life.
  bool ActivateNewQuests() override {
    if (state.QuestsActivated) return true;
    const size_t before = activeQuests.size();
    // Quests that are already active count towards the number wanted: with 10 configs, 3 wanted
    // and 1 active, 2 rounds remain. When none remain, the block is not marked as activated.
    int32_t rounds = std::min(int32_t(questConfigs.size()), randomQuestsCount) - int32_t(before);
    if (rounds < 1) return false;
    // A copy, so that drawn quests can be removed without touching the configs of the block. Those
    // already active go first, or they could be drawn again.
    std::vector<QuestConfigPtr> candidates = questConfigs;
    std::erase_if(candidates, [this](auto& each) { return FindActive(each->Id) != nullptr; });
    for (; rounds > 0; --rounds) {
      const QuestConfigPtr* drawn =
          Utils::RandomItem(candidates, [](auto& each) { return each->Probability; });
      // The pointer leads into the candidates, so its distance from their start is the index to
      // erase. A quest that could not be activated uses up its round but stays among the
      // candidates, so fewer than wanted may come.
      if (drawn && Activate(*drawn)) candidates.erase(candidates.begin() + (drawn - candidates.data()));
    }
    // Set even if no draw succeeded; this call then returns false, and later ones return true
    // without drawing.
    state.QuestsActivated = true;
    return activeQuests.size() > before;
  }

  int64_t timeDuration = 0;
  int32_t randomQuestsCount = 0;
};

}  // namespace

QuestConfigPtr DefaultQuestsConfigsFactory::CreateQuest(const Json& node) const {
  if (!IsDefaultType(node["type"].Text())) return nullptr;
  return std::make_shared<DefaultQuestConfig>(engine::Read<DefaultQuestConfig>(node));
}

std::vector<BlockConfigPtr> DefaultQuestsConfigsFactory::CreateBlockConfigs(const Json& node) const {
  std::vector<BlockConfigPtr> configs;
  // The key of each entry becomes the id of its block.
  for (const auto& [id, block] : node.AsObject()) configs.push_back(CreateBlock(id, block));
  return configs;
}

BlockConfigPtr DefaultQuestsConfigsFactory::CreateBlock(std::string id, const Json& node) const {
  auto config = std::make_shared<DefaultQuestBlockConfig>();
  config->Id = std::move(id);
  config->Order = node["order"].AsInt();
  config->CanUserReset = node["can_user_reset"].AsBool();
  // Kept whole because chest, quests and the timed fields are read later, by the block itself.
  config->Data = node;
  return config;
}

QuestPtr DefaultQuestsFactory::CreateQuest(const QuestConfigPtr& config) const {
  auto whole = std::dynamic_pointer_cast<const DefaultQuestConfig>(config);
  // The cast gives null for a config that another factory made. An empty id is refused too, as
  // quests are found and recorded by id.
  if (!whole || whole->Id.empty() || !IsDefaultType(whole->Type)) return nullptr;
  Rewards::RewardSet rewards;
  if (const auto* feature = FindThe<Rewards::RewardsFeature>())
    rewards = feature->GenerateRewardsFromJson(whole->Rewards, Rewards::QuestContext);
  // The config is moved away last, after its rewards have been read.
  return std::make_shared<DefaultQuest>(std::move(whole), std::move(rewards));
}

BlockPtr DefaultQuestsFactory::CreateBlock(const IQuestBlockConfig& config) const {
  if (config.Id == "main_quests") return std::make_shared<DefaultMainQuestBlock>();
  if (config.Id == "event_quests") return std::make_shared<DefaultEventQuestBlock>();
  // Both packs share one class, and their length and number of quests come from their own data.
  // Any other id gets null, even though a config was made for it.
  if (config.Id == "daily_pack" || config.Id == "week_pack") return std::make_shared<DefaultTimeQuestBlock>();
  return nullptr;
}

bool DefaultQuestsActivationVerifier::CanActivateQuest(const IQuestConfig& config) const {
  const QuestsFeature& quests = The<QuestsFeature>();
  // An empty previous id means that nothing has to be completed first, as for the head of a chain.
  return (config.PreviousId.empty() || quests.IsQuestCompleted(config.PreviousId)) &&
         !quests.IsQuestCompleted(config.Id);
}

IQuestsServiceCollection DefaultQuestsServiceCollection() {
  return {std::make_shared<DefaultQuestsConfigsFactory>(), std::make_shared<DefaultQuestsFactory>(),
          std::make_shared<DefaultQuestsActivationVerifier>(),
          std::make_shared<DefaultQuestsLifetimeManager>()};
}

}  // namespace Tovaru::GameCore::Features::Quests
