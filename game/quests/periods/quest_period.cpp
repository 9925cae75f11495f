#include "game/quests/periods/quest_period.h"

#include "foundation/base/logger.h"
#include "game/quests/model/quest.h"
#include "game/quests/periods/period_names.h"

namespace Tovaru::Game::Quests {

bool QuestPeriod::IsOffered(const Quest& quest) {
  if (filters.empty()) return true;
  if (!offered) offered = Draw();
  return std::find(offered->begin(), offered->end(), &quest) != offered->end();
}

QuestList QuestPeriod::Draw() {
  // The event that causes the draw may reach only a few quests, but all of them take part.
  for (Quest* quest : quests) quest->TryStartQuest();
  if (filters.back()->IsLost(quests)) ForgetDraw();
  QuestList passed;
  for (const auto& filter : filters)
    passed = filter->GetFilterQuest(quests, passed.empty() ? nullptr : &passed);
  return passed;
}

void QuestPeriod::ForgetDraw() {
  offered.reset();
  for (const auto& filter : filters) filter->ForceReset();
}

// Paying raises events, to which a period that is over would answer with one more reset.
void QuestPeriod::PayWhatWaits() {
  isPaying = true;
  const auto paying = engine::Subscription::Do([this] { isPaying = false; });
  const engine::Subscription late = host.PayLate();
  for (Quest* quest : quests) {
    if (quest->TryStartQuest()) quest->Work({});  // at a start it may not have looked yet at what it has done
    while (const auto paid = quest->TryTakeRewards()) {
      for (const RewardPtr& reward : *paid) host.TellPaidLate(reward);
    }
  }
}

void QuestPeriod::ForceReset() {
  if (quests.empty() || isPaying) return;
  DebugUtils::Log("QuestPeriod", engine::Format("ForceReset {0}", NameOf(type)));
  PayWhatWaits();
  for (Quest* quest : quests) quest->ForceReset();
  StartAnew();
  for (Quest* quest : quests) quest->resets.Raise(*quest);
  resets.Raise();
}

void QuestPeriod::ResetByAds() {
  DebugUtils::Log("QuestPeriod", engine::Format("ResetByAds {0}", NameOf(type)));
  PayWhatWaits();
  for (Quest* quest : quests) quest->ResetProgress();
  StartAnew();
}

// Without waiting for the next pass: a period may end in the middle of one, or of a battle.
void QuestPeriod::StartAnew() {
  hasStartedAnew = true;
  ForgetDraw();
  for (Quest* quest : quests) {
    if (quest->TryStartQuest()) quest->OnExecute({});
  }
}

engine::Json QuestPeriod::SaveDraw(const Quest& quest, const std::string& id, bool withShared) const {
  auto node = engine::Json::Object();
  for (const auto& filter : filters) filter->Save(node, id, quest, withShared);
  return node;
}

void QuestPeriod::LoadDraw(const engine::Json& node, const std::string& id) {
  for (const auto& filter : filters) filter->Load(node, id);
}

}  // namespace Tovaru::Game::Quests
