/*
 * Turns quest configurations into active quests, pays keys into a block's chest and carries both
 * through the save. ActivateNewQuests and ParseSaveData both end in Activate, which appends to the
 * one list of active quests. The factory and the verifier come from the context, so Initialize has
 * to run before either.
 */
#include "framework/meta/quests/quest_blocks.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Quests {

void QuestBlockChest::SetRewardTaken() {
  if (config.ResetAfterComplete) {
    // Keys beyond the price stay for the next round: 4 stored at a price of 3 leave 1.
    keys->RemoveKeys(blockId, config.KeysAmountToComplete);
  } else {
    rewardTaken = true;
  }
}

void BaseQuestStatelessBlock::ApplyConfig(const BlockConfigPtr& next) {
  if (next) config = next;
}

bool BaseQuestStatelessBlock::TakeReward(const IQuest& quest) {
  if (!FindConfig(quest.Id()) || IsQuestCompleted(quest.Id())) return false;
  if (chest) chest->AddCompletedQuest(quest);
  return true;
}

bool BaseQuestStatelessBlock::ActivateNewQuests() {
  bool any = false;
  for (const QuestConfigPtr& quest : questConfigs) {
    if (CanActivate(*quest) && Activate(quest)) any = true;
  }
  return any;
}

bool BaseQuestStatelessBlock::CanActivate(const IQuestConfig& quest) const {
  // The look at the active quests keeps one restored from the save from being made a second time.
  return !FindActive(quest.Id) && context.services.ActivationVerifier->CanActivateQuest(quest);
}

IQuest* BaseQuestStatelessBlock::Activate(const QuestConfigPtr& quest) {
  QuestPtr made = context.services.QuestsFactory->CreateQuest(quest);
  return made ? activeQuests.emplace_back(std::move(made)).get() : nullptr;
}

QuestConfigPtr BaseQuestStatelessBlock::FindConfig(const std::string& id) const {
  for (const QuestConfigPtr& quest : questConfigs) {
    if (quest->Id == id) return quest;
  }
  return nullptr;
}

void BaseQuestStatelessBlock::ParseSaveData(const Json& saved) {
  for (const auto& [id, state] : saved["data"].AsObject()) {
    const QuestConfigPtr known = FindConfig(id);
    // A restored quest goes on without asking the verifier again; one whose configuration is gone
    // is dropped.
    if (IQuest* quest = known ? Activate(known) : nullptr) quest->FromJson(state);
  }
  if (chest && saved.Has("chest_state")) chest->ParseSaveData(saved["chest_state"]);
}

Json BaseQuestStatelessBlock::GenerateSaveData() const {
  Json saved = Json::Object(), quests = Json::Object();
  if (chest) saved.Set("chest_state", chest->GenerateSaveData());
  for (const QuestPtr& quest : activeQuests) quests.Set(quest->Id(), quest->ToJson());
  return saved.Set("data", std::move(quests));
}

}  // namespace Tovaru::GameCore::Features::Quests
