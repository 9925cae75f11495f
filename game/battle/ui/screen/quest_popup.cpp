/*
 * Queues news about quests and shows it one popup at a time. Two events of the quest manager feed
 * the queue through ShowQuestProgress, which starts ShowNext only while the popup is hidden. From
 * then on the end of each slide calls ShowNext again, until nothing waits. Whether mainBody is
 * switched on is thus also the sign that the popup is busy, and it must be switched off before the
 * next request can be taken.
 */
#include "game/battle/ui/screen/quest_popup.h"

#include "engine/audio/play.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/view_config/reward_display.h"
#include "game/quests/quests_manager.h"
#include "game/quests/view/quest_view_model.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

namespace {

bool IsWorthTelling(const Quests::Quest& quest) {
  // Both limits count. A quest that leaps from 0.4 to 0.95 is not announced before it is done.
  const float progress = Quests::QuestViewModel(quest).GetProgress();
  return !quest.isProgressAlertShowed && progress >= 0.5f && progress <= 0.9f;
}

// A quest's texts have a line for each task, and the popup has no room for that.
std::string InOneLine(std::string lines) {
  while (lines.ends_with('\n')) lines.pop_back();
  // Line ends at the back are removed first, or they would turn into trailing spaces.
  std::ranges::replace(lines, '\n', ' ');
  return lines;
}

}  // namespace

void BattleQuestProgressContainer::Init() {
  // Drops the subscriptions of an earlier Init, which would otherwise report each event twice, and
  // hides the popup so that the first request can start it.
  Disable();
  const auto& quests = The<Quests::QuestsManager>();
  disp += quests.OnCompletePhase().Subscribe([this](auto, Quests::Quest& quest) {
    ShowQuestProgress({&quest, true});
  });
  disp += quests.OnUpdateProgress().Subscribe([this](Quests::Quest& quest) {
    // The quest is marked as told only when its turn comes. Without this check, each update until
    // then would queue it again.
    const bool isWaiting =
        std::ranges::any_of(waiting, [&](const Request& each) { return each.quest == &quest; });
    if (!isWaiting && IsWorthTelling(quest)) ShowQuestProgress({&quest, false});
  });
}

void BattleQuestProgressContainer::Disable() {
  disp.Clear();
  waiting.clear();
  // Left running, the sequence would end in ShowNext.
  slides.Kill();
  mainBody->SetActive(false);
}

void BattleQuestProgressContainer::ShowQuestProgress(Request request) {
  waiting.push_back(std::move(request));
  if (!mainBody->IsSwitchedOn()) ShowNext();
}

void BattleQuestProgressContainer::ShowNext() {
  // The loop below runs only while the popup is hidden.
  mainBody->SetActive(false);
  const BattleInfo* battle = The<BattleState>().Info();
  if (!battle || battle->RewardInfo().isPaid) waiting.clear();  // its end lies over them
  while (!waiting.empty() && !mainBody->IsSwitchedOn()) {
    // A copy, because pop_front destroys the element.
    const Request next = waiting.front();
    waiting.pop_front();
    if (!next.quest) continue;
    // Its day may have ended while it waited for its turn.
    if (!(next.isCompleted ? next.quest->IsAvailableTakeRewards() : IsWorthTelling(*next.quest))) continue;
    // Marked before the popup is filled, so a quest whose popup fails is not tried again at each
    // update.
    if (!next.isCompleted) next.quest->isProgressAlertShowed = true;
    try {
      Fill(Quests::QuestViewModel(*next.quest), next.isCompleted);
      // Switched on only after Fill. If Fill throws, the popup stays hidden and the loop goes on
      // to the next request.
      mainBody->SetActive(true);
      if (next.isCompleted) engine::audio::PlaySound("reward");
    } catch (...) {
      engine::LogCaught("A quest's popup cannot be shown");
    }
  }
  if (!mainBody->IsSwitchedOn()) return;
  mainBody->Rect().SetAnchoredPosition(startAnimationPos);
  // Half a second in, four seconds of rest and half a second out make five seconds for each popup.
  slides = engine::Sequence()
               .Append(engine::Tween::MoveAnchored(*mainBody, endAnimationPos, 0.5f))
               .Wait(4)
               .Append(engine::Tween::MoveAnchored(*mainBody, startAnimationPos, 0.5f))
               .SetTarget(*this)
               .OnDone([this] { ShowNext(); });
}

void BattleQuestProgressContainer::Fill(const Quests::IQuestView& quest, bool isCompleted) const {
  completed->SetActive(isCompleted);
  notCompleted->SetActive(!isCompleted);
  // A progress of 0.666 reads 67%.
  percent->SetText(engine::Format("{0}%", engine::RoundHalfEven(quest.GetProgress() * 100)));
  questProgressSlider->SetValue(quest.GetProgress());
  questDesc->SetText(InOneLine(quest.GetDescription()));
  questProgress->SetText(InOneLine(quest.GetProgressText()));
  const std::vector<RewardPtr> rewards = quest.GetRewards();
  const BaseReward* reward = Quests::ShownOf(rewards);
  // The cast also gives null for a null reward, so that case takes the other branch.
  if (const auto* money = dynamic_cast<const CurrencyReward*>(reward)) {
    ShowCurrency(*rewardIcon, money->currency);
    rewardCount->SetText(RewardAmountText(money->amount));
  } else {
    ShowPicture(*rewardIcon, BaseRewardExtension::GetSpriteRewardIcon(reward)).Forget();
    rewardCount->SetText(BaseRewardExtension::GetAmountFormat(reward));
  }
}

}  // namespace Tovaru::Game
