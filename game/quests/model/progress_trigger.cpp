/*
 * Takes one task of a quest through its phases. The parameters of the current level are read,
 * events are counted by the derived kind, and a phase that succeeds lets the level rise. The base
 * class settles unreadable parameters and tasks beyond their last phase before it asks the derived
 * kind. Whatever changes the level must also call UpdateParameters, or the old target stays in
 * force.
 */
#include "game/quests/model/progress_trigger.h"

#include "engine/core/numbers.h"
#include "foundation/base/amounts.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game::Quests {

// The base class is built first, so data.id is read before data is moved into the member.
ProgressQuestsTrigger::ProgressQuestsTrigger(TriggerData data, IQuestHost& host, std::vector<EventKey> events)
    : QuestsTrigger(data.id, std::move(events)), data(std::move(data)), host(host) {}

std::optional<int32_t> ProgressQuestsTrigger::GetMaxPhase() const {
  if (!data.values || data.values->empty()) return std::nullopt;
  // Phases count from 0: three values give 2.
  return int32_t(data.values->size()) - 1;
}

void ProgressQuestsTrigger::UpdateParameters() {
  isReadable = ReadParameters();
  if (!isReadable) LogUnreadableParameters(data);
}

bool ProgressQuestsTrigger::OnEventTrigger(const QuestEvent& event) {
  return IsStarted() && isReadable && !IsBeyondLastPhase() && Count(event);
}

TriggerTaskResult ProgressQuestsTrigger::Check() const {
  // Asked before isReadable, so a finished task succeeds even when its parameters cannot be read.
  if (IsBeyondLastPhase()) return TriggerTaskResult::Success;
  return isReadable ? Verdict() : TriggerTaskResult::Skip;
}

TriggerTaskResult ProgressQuestsTrigger::Verdict() const {
  const Tally tally = GetTally();
  return SuccessIf(tally.count >= tally.target);
}

bool ProgressQuestsTrigger::IsAvailableNextPhaseTask() const {
  // An empty optional compares as less than any number, so a task without a maximum has no next
  // phase here.
  return Check() == TriggerTaskResult::Success && level < GetMaxPhase();
}

bool ProgressQuestsTrigger::TryNextPhaseTask() {
  if (IsBeyondLastPhase() || !IsAvailableNextPhaseTask()) return false;
  LeavePhase();
  ++level;
  UpdateParameters();
  return true;
}

void ProgressQuestsTrigger::ForceResetTrigger() {
  // Without this the task would still count as finished after the reset.
  keptNode = {};
  if (std::exchange(level, 0) != 0) UpdateParameters();
  // Comes last, so that the derived kind starts over with the parameters of phase 0.
  StartOver();
}

ProgressQuestsTrigger::Tally ProgressQuestsTrigger::ShownTally() const {
  if (!isReadable) return {};
  const Tally tally = GetTally();
  // A count of 12 for a target of 10 is shown as 10/10, while GetProgress gives 1.2.
  return {IsBeyondLastPhase() ? tally.target : std::clamp(tally.count, 0.0, tally.target), tally.target};
}

float ProgressQuestsTrigger::GetProgress() const {
  if (IsBeyondLastPhase()) return 1;
  if (!isReadable) return 0;
  const Tally tally = GetTally();
  // A target of 0 counts as reached, which also avoids the division.
  return tally.target > 0 ? float(tally.count / tally.target) : 1;
}

std::string ProgressQuestsTrigger::GetProgressText() const { return Label(ShownTally()); }

std::string ProgressQuestsTrigger::Label(Tally shown) const {
  return engine::Format("{0}/{1}", engine::Saturate<int64_t>(shown.count),
                        engine::Saturate<int64_t>(shown.target));
}

std::unique_ptr<IQuestExternalAction> ProgressQuestsTrigger::MakeSourceAction() const {
  return std::make_unique<OpenHubBattleExternalAction>();
}

engine::Json ProgressQuestsTrigger::CreateSave(bool) const {
  if (IsBeyondLastPhase()) return keptNode;
  auto node = engine::Json::Object();
  Write(node);
  // Set after Write, so the level stands even if the derived kind uses the same key.
  node.Set("level", level);
  return node;
}

void ProgressQuestsTrigger::LoadSave(const engine::Json& node) {
  // The level is set before Read, which thus sees the saved one, and is put back if Read refuses
  // the node.
  const int32_t levelBefore = std::exchange(level, std::max(0, node["level"].AsInt()));
  if (!Read(node)) {
    level = levelBefore;
    return;
  }
  if (const auto last = GetMaxPhase(); last && level > *last) {
    // A saved level of 4 with a last phase of 2 keeps the node and goes on as level 2; CreateSave
    // later returns the node unchanged, with its 4.
    keptNode = node;
    level = std::max(0, *last);
  }
  if (level != levelBefore) UpdateParameters();
}

std::string ProgressQuestsTrigger::Text(std::string_view key,
                                        std::initializer_list<engine::FormatValue> values,
                                        std::string_view language) {
  using namespace GameCore::Features::Localization;
  const auto* texts = FindThe<LocalizationFeature>();
  return texts && !key.empty() ? texts->Get(key, values, Modificator::DontModify, language)
                               : std::string(key);
}

std::string ProgressQuestsTrigger::Pretty(double amount) {
  return Utils::AmountUtils::ToPrettyString(amount);
}

}  // namespace Tovaru::Game::Quests
