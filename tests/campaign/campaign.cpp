/*
 * Plays the story, hard mode and the clans' war from a new save and records on which day each was
 * won and what it took. Play runs the sittings, three to a day, and each sitting alternates
 * battles with visits to the hub. ChooseBattle picks the next battle from the gold spent and the
 * battles fought since the last defeat, which Fight and the wallet's subscription keep up to date.
 * Days are counted from the number of sittings, so a sitting must be added to the record before
 * anything in it is noted.
 */
#include "tests/campaign/campaign.h"

#include <cstdio>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "framework/core/battle_passes.h"
#include "framework/core/tqgc.h"
#include "framework/ui/settings/settings_feature.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/quests/model/quest.h"
#include "game/quests/periods/quest_period.h"
#include "game/quests/quests_state.h"
#include "tests/campaign/simple_player.h"

namespace app {

using namespace Tovaru;
using namespace Tovaru::Game;
using GameCore::TQGC;

namespace {

constexpr double kSitting = 15 * kMinute, kVisitToHub = 30;
// They add up to 24 hours, so that three sittings make a day.
constexpr double kBreaks[] = {5 * kHour, 6 * kHour, 13 * kHour};  // from one start to the next
constexpr double kGrowth = 1.3;    // of all that he has spent, before he tries a lost battle again
constexpr int32_t kPatience = 12;  // battles, after which he tries it anyway

StorylineState& Story() { return The<ActivitiesState>().Storyline(); }

}  // namespace

// The game is built from the member, since the parameter has been moved from by then. This needs
// options to be declared before game.
Campaign::Campaign(Options wanted)
    : options(std::move(wanted)), game(SimplePlayer::GameFor(options.content, options.seed)) {}

Campaign::Record Campaign::Play() {
  game.WaitForHome();
  The<GameCore::Features::Settings::SettingsFeature>().SetMusicEnabled(false);  // it takes time
  // The lists get their full size before the first IsOver, which reads their last entries, and
  // keep it, so references to stages stay valid.
  record.stages.resize(Story().Locations().size());
  record.hard.resize(Story().HardLocations().size());
  record.war.resize(The<ClansVersusConfig>().points.size());
  for (size_t sitting = 0; !IsOver() && sitting < size_t(options.days) * 3; ++sitting) {
    const double before = secondsPlayed;
    Sit();
    // Breaks count from start to start, so the time just played is taken off: after 16 minutes, a
    // break of 5 hours lasts 4 hours and 44 minutes.
    game.Restart(kBreaks[sitting % 3] - (secondsPlayed - before));
    game.driver->WaitForNo("Root/Start");
  }
  return record;
}

// What the winning battle pays still belongs to its location.
Campaign::Stage& Campaign::CurrentStage() {
  // The search leaves out the last stage, so once all are won the last one is returned instead of
  // the end.
  return *std::find_if(record.stages.begin(), record.stages.end() - 1,
                       [](const Stage& stage) { return stage.dayWon == 0; });
}

// What a long battle takes beyond one sitting is missing from the next.
void Campaign::Sit() {
  record.sittings.emplace_back();
  WatchMoney();
  // Kept as a set because the difference taken below needs sorted input.
  const std::set<std::string> open = SimplePlayer::WhatIsOpen();
  if (secondsPlayed > 0) VisitHub();  // the game begins with its first battle
  // The limit is on the total: when the first sitting took 1100 s, the second has 1800 - 1100 =
  // 700 s.
  while (!IsOver() && secondsPlayed < kSitting * double(record.sittings.size())) {
    Fight(ChooseBattle());
    VisitHub();
  }
  std::ranges::set_difference(SimplePlayer::WhatIsOpen(), open,
                              std::back_inserter(record.sittings.back().opened));
  // The subscription refers to this game's wallet, so it ends before Play restarts the game.
  money.End();
}

void Campaign::WatchMoney() {
  const MetaCurrencyManager& wallet = The<MetaCurrencyManager>();
  CurrencyAmounts last;
  for (const CurrencyType type : {CurrencyType::Soft, CurrencyType::Hard})
    last[type] = wallet.GetCurrency(type);
  money = wallet.OnCurrencyUpdated().Subscribe([this, &wallet, last](CurrencyType type) mutable {
    if (!last.contains(type)) return;
    // The wallet tells only which currency changed, so the amount comes from the last known
    // balance: from 500 to 380 is -120, which adds 0 to the income and 120 to the spending.
    const double change = wallet.GetCurrency(type) - last[type];
    last[type] += change;
    const bool isGold = type == CurrencyType::Soft;
    Stage& stage = CurrentStage();
    (isGold ? stage.goldIn : stage.crystalsIn) += std::max(change, 0.0);
    (isGold ? stage.goldOut : stage.crystalsOut) += std::max(-change, 0.0);
    if (isGold) goldSpent += std::max(-change, 0.0);
  });
}

void Campaign::WatchQuests() {
  using enum QuestPeriodType;
  for (const QuestPeriodType type : {Daily, Weekly, Monthly}) {
    Quests::QuestPeriod& period = The<Quests::QuestsState>().Period(type);
    for (const Quests::Quest* quest : period.GetQuests()) {
      const bool isFinished = quest->Reward().IsAllTaken();
      if (!isFinished && !quest->IsActiveQuest()) continue;
      // The end time is part of the key, so the same quest drawn again in a later period counts as
      // a new offer, while further visits in the same period add nothing.
      const std::string draw = engine::Format("{0} {1}", quest->Id(), quest->GetEndTime());
      QuestCount& count = record.quests[type][quest->Id()];
      count.offered += questsSeen.insert(draw).second;
      count.finished += isFinished && questsSeen.insert(draw + " finished").second;
    }
  }
}

// Gifts are taken before the shops are looked at, so they can be spent at once. Whether he could
// buy is noted before he shops, as shopping may use up the money.
void Campaign::VisitHub() {
  SimplePlayer::GoHome(game);
  SimplePlayer::TakeWhatIsOffered();
  Sitting& sitting = record.sittings.back();
  sitting.couldBuy |= SimplePlayer::CanBuySomething();
  while (const int32_t bought = options.shops ? SimplePlayer::Shop() : 0) {
    sitting.purchases += bought;
    game.driver->Step(2);
  }
  WatchQuests();
  for (const auto* pass : The<GameCore::Features::BattlePass::IBattlePasses>().Instances()) {
    // Later visits find the pass complete again, but emplace keeps the first day.
    if (pass->IsComplete()) record.daysOfFinishedPasses.emplace(pass->Id(), Day());
  }
  game.BeAway(kVisitToHub);
  secondsPlayed += kVisitToHub;
  SimplePlayer::GoHome(game);
}

// In the day's last sitting, once.
bool Campaign::WantsWar() const {
  // The points are fought in order, so a win at the last one means that the war is over for good.
  return record.sittings.size() % 3 == 0 && !isWarFought && record.war.back().dayWon == 0;
}

Campaign::Kind Campaign::ChooseBattle() const {
  if (WantsWar()) return Kind::War;
  // With 1000 gold spent at the defeat he tries again at 1300. After a win spentAtDefeat is 0, so
  // the next location is tried at once.
  const bool hasGrown = goldSpent >= spentAtDefeat * kGrowth || battlesSinceDefeat >= kPatience;
  // Until a first location is passed there is none to replay, so he keeps trying the story without
  // having grown.
  if (!IsStoryWon() && (hasGrown || Story().LastPassedLocation() < 0)) return Kind::Story;
  const bool hasHardOne = Story().GetNextLocation() >= The<HardModeConfig>().openLocation &&
                          Story().LastPassedHardLocationIndex() < Story().LastPassedLocation();
  if (hasHardOne && goldSpent >= spentAtHardDefeat * kGrowth) return Kind::Hard;
  const bool isHellOpen = Story().GetNextLocation() >= The<HellModeConfig>().openLocation &&
                          The<HellModeManager>().CanStartBattle();
  // Hell is visited once a sitting: any number of beaten waves, even 0, replaces the -1.
  return isHellOpen && record.sittings.back().wavesInHell < 0 ? Kind::Hell : Kind::Replay;
}

void Campaign::Start(Kind kind, int32_t location) {
  auto& battles = The<BattleManager>();
  if (kind == Kind::Hell) {
    The<HellModeManager>().HellModeBattleStart();
  } else if (kind == Kind::Hard) {
    battles.StartHardModeBattle(location);
  } else if (kind == Kind::War) {  // as from the map, but for the server and its energy
    const LocationData& point = The<ClansVersusConfig>().points[size_t(location)].location;
    battles.StartCustomBattle({.location = std::make_shared<LocationInfo>(point),
                               .type = BattleType::ClansVersus,
                               .heroesId = The<SlotManager>().GetSelectHeroesId(),
                               .upgrades = The<MetaState>().GetStorylineProperties()});
  } else {
    battles.StartBattle(location);
  }
  game.WaitForBattle();
}

void Campaign::Fight(Kind kind) {
  // The first one not yet won. If all were won this would be past the end, but WantsWar asks for
  // no war then.
  auto next = [](const std::vector<Conquest>& all) {
    return int32_t(std::ranges::find(all, 0, &Conquest::dayWon) - all.begin());
  };
  // Both the stage and the location are taken before the battle, since a win moves the story on.
  Stage& stage = CurrentStage();
  const int32_t location = kind == Kind::Story  ? Story().GetNextLocation()
                           : kind == Kind::Hard ? Story().GetNextHardLocation()
                           : kind == Kind::War  ? next(record.war)
                                                : Story().LastPassedLocation();
  Start(kind, location);
  const double seconds = SimplePlayer::PlayBattle(game);
  secondsPlayed += seconds;
  const BattleInfo& battle = *The<BattleState>().Info();
  const bool isWon = battle.Result().Get() == BattleResult::Win;
  if (options.tellsBattles) {
    // In the order of Kind, whose value is the index.
    constexpr const char* kKinds[] = {"story", "hard", "hell", "replay", "war"};
    std::printf("day %2d  %-6s %d  %s after %2d waves and %3.0f s, for %6.0f gold; %8.0f spent\n", Day(),
                kKinds[size_t(kind)], location + 1, isWon ? "won " : "lost", battle.BeatenWaves(), seconds,
                battle.RewardInfo().GetCurrency(CurrencyType::Soft), goldSpent);
    std::fflush(stdout);
  }

  ++stage.battles;
  ++battlesSinceDefeat;
  // Stays set for the rest of the day's third sitting and is cleared by the first battle of the
  // next day.
  isWarFought = kind == Kind::War || (isWarFought && record.sittings.size() % 3 == 0);
  if (kind == Kind::Hell) record.sittings.back().wavesInHell = battle.BeatenWaves();
  if (kind == Kind::Hard && !isWon) spentAtHardDefeat = goldSpent;
  if (kind == Kind::Hard || kind == Kind::War) {
    Conquest& goal = (kind == Kind::Hard ? record.hard : record.war)[size_t(location)];
    if (isWon && goal.dayWon == 0) goal.dayWon = Day();
    goal.defeats += !isWon;
  }
  if (kind == Kind::Story) {
    spentAtDefeat = isWon ? 0 : goldSpent;
    battlesSinceDefeat = 0;
    stage.defeats += !isWon;
    if (!isWon) stage.longestDefeat = std::max(stage.longestDefeat, seconds);
  }
  game.CloseBattle();
  // Only now, after closing the battle has paid out, is the stage marked as won. Marked earlier,
  // it would no longer be the current one and the pay would go to the next location.
  if (kind == Kind::Story && isWon) {
    stage.dayWon = Day();
    stage.winSeconds = seconds;
    stage.minutesPlayed = secondsPlayed / kMinute;
  }
}

}  // namespace app
