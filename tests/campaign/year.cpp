/*
 * Plays one game over many days and notes what was missing, since when and how often. Play repeats
 * Visit and restarts the game a day or more later. A visit first looks at passes, quests, the war
 * and the chat, then fights one battle, takes what is offered and shops. What is missing goes
 * through Miss into the gaps, which Play hands over at the end. The war has to be looked at before
 * the chat, because it makes the clan driver that the chat needs.
 */
#include "tests/campaign/year.h"

#include <cstdio>

#include "app/testing/versus_war.h"
#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "framework/core/tqgc.h"
#include "framework/ui/settings/settings_feature.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/bonuses/global/gold_madness.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/quests/model/quest.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"
#include "game/ui/kit/basics/passes.h"
#include "tests/campaign/simple_player.h"

namespace app {

using namespace Tovaru;
using namespace Tovaru::Game;

namespace {

// Twelve visits cover 46 days, then the pattern begins again.
constexpr int32_t kBreaks[] = {1, 1, 1, 3, 1, 1, 9, 1, 1, 1, 1, 25};  // days from one visit to the next
constexpr double kGoldOfALongDay = 15;                                // times that of its few battles

StorylineState& Story() { return The<ActivitiesState>().Storyline(); }

}  // namespace

Year::Year(Options wanted)
    : options(std::move(wanted)), game(SimplePlayer::GameFor(options.content, options.seed)) {}

Year::Gaps Year::Play() {
  game.WaitForHome();
  for (size_t visit = 0; day < options.days; ++visit) {
    ++day;
    Visit();
    const int32_t next = options.takesBreaks ? kBreaks[visit % std::size(kBreaks)] : 1;
    // The clan driver was made from the driver of the running game, so it goes before the restart.
    clans.reset();
    game.Restart(next * kDay);
    game.driver->WaitForNo("Root/Start");
    // The loop adds the last day itself: a visit on day 4 with a break of 3 leaves 6 here, and the
    // next one is on day 7.
    day += next - 1;
  }
  return std::exchange(gaps, {});
}

void Year::Miss(bool isThere, const std::string& what) {
  if (isThere) return;
  Gap& gap = gaps[what];
  // Only the first report sets the day. Something missing on days 3 and 9 gives firstDay 3 and
  // days 2.
  if (gap.days++ == 0) gap.firstDay = day;
}

void Year::Visit() {
  The<GameCore::Features::Settings::SettingsFeature>().SetMusicEnabled(false);  // it takes time
  SimplePlayer::GoHome(game);
  // Locations count from zero, so this skips the looks until the first one is passed.
  if (Story().LastPassedLocation() >= 0) {
    LookForPasses();
    LookAtQuests();
    LookAtTheWar();
    LookAtTheChat();
  }
  // With 100 waves to generate, a record of 99 is the first that is reported.
  Miss(The<HellModeState>().WaveRecord() + 1 < The<HellModeConfig>().wavesToGenerate, "hell has ended");
  // Before the shopping, so that the gold of the battle can be spent on the same day. The shopping
  // goes on until a round buys nothing.
  Fight();
  SimplePlayer::TakeWhatIsOffered();
  while (SimplePlayer::Shop() > 0) game.driver->Step(2);
  std::printf("day %3d: location %d, hard %d, hell %d\n", day, Story().LastPassedLocation() + 1,
              Story().LastPassedHardLocationIndex() + 1, The<HellModeState>().WaveRecord());
  std::fflush(stdout);
}

void Year::LookForPasses() {
  Miss(FindStartedPass(TypeOfBattlePass::Base), "no battle pass runs");
  // Goes up once a visit, however long the break before it was. The twentieth visit in a row
  // without it is the first to be reported.
  daysWithoutMadness = IsGoldMadnessRunning() ? 0 : daysWithoutMadness + 1;
  Miss(daysWithoutMadness < 20, "no gold madness for weeks");
}

void Year::LookAtQuests() {
  auto& quests = The<Quests::QuestsState>();
  if (!quests.IsOpenByLocation()) return;
  The<Quests::QuestsManager>().ExecuteAllQuests();
  using enum QuestPeriodType;
  const auto isActive = [](const Quests::Quest* quest) { return quest->IsActiveQuest(); };
  Miss(std::ranges::any_of(quests.QuestsByPeriod(Daily), isActive), "there is no quest for the day");
  Miss(std::ranges::any_of(quests.QuestsByPeriod(OneTime), isActive), "all feats are done");
  for (const Quests::Quest* quest : quests.QuestsByPeriod(Daily)) {
    if (!isActive(quest)) continue;
    // A research that has ended over night counts for the new day.
    const bool isResearch = quest->Tasks().Triggers().at(0)->TriggerType() == QuestTriggerType::LabAnyUpgrade;
    // Rewards that can be taken before he has played today mean that the quest asks nothing of
    // him.
    Miss(isResearch || !quest->IsAvailableTakeRewards(), quest->Id() + " is done before it begins");
    Miss(Story().IsOpen(BattleType::HardMode) || quest->Id().find("_hard_") == std::string::npos,
         quest->Id() + " needs the hard mode, which is closed");
  }
}

void Year::LookAtTheWar() {
  // Until then clans stays empty, and LookAtTheChat returns at once.
  if (Story().GetNextLocation() <= The<ClansVersusConfig>().openClansId) return;
  clans.emplace(*game.driver);
  if (!Clans::Core()->State().Clan()) clans->Join();
  ReloadTheWar(game);
  // Between two wars he takes the prize of the last one, stays away for ten minutes and loads
  // again; only if there is still none is it a gap.
  if (!TheWar().EventInProcess()) {  // its results stay for a while
    clans->Await(TheWar().Prize().GetReward());
    game.BeAway(10 * kMinute);
    ReloadTheWar(game);
  }
  Miss(TheWar().EventInProcess(), "there is no war");
  if (TheWar().EventInProcess()) FightOnTheServer(game, 1, 3);
}

void Year::LookAtTheChat() {
  if (!clans) return;
  const auto feed = clans->Await(Clans::Core()->GetTimeline(1));
  // Stays zero if there is no text message at all, which then counts as silence.
  int64_t lastWord = 0;
  const int64_t now = The<engine::WallClock>().UnixSeconds();
  for (const auto& item : feed.Result.FeedItems) {
    if (item->IsTextMessage()) lastWord = std::max(lastWord, item->date);
    // An item without a request passes; one with a request may be up to 8 hours old.
    Miss(item->info.requestId.empty() || item->date > now - 8 * int64_t(kHour),
         "a request in the chat is dead");
  }
  Miss(lastWord > now - 2 * int64_t(kDay), "nobody has said anything for days");
}

// The next location of the story, or what comes after it.
void Year::Fight() {
  auto& hell = The<HellModeManager>();
  // With ten locations the story is won when the last passed index is 9.
  const bool isStoryWon = Story().LastPassedLocation() + 1 == std::ssize(Story().Locations());
  const bool isHardWon = Story().LastPassedHardLocationIndex() + 1 == std::ssize(Story().HardLocations());
  // Hell comes before the story, on days that divide by five. When both story and hard mode are
  // won, the other days pass without a battle.
  if (Story().IsOpen(BattleType::HellMode) && day % 5 == 0 && hell.CanStartBattle()) {
    hell.HellModeBattleStart();
  } else if (isStoryWon && !isHardWon) {
    The<BattleManager>().StartHardModeBattle(Story().GetNextHardLocation());
  } else if (isStoryWon) {
    return;
  } else {
    The<BattleManager>().StartBattle(Story().GetNextLocation());
  }
  game.WaitForBattle();
  SimplePlayer::PlayBattle(game);
  const double gold = The<BattleState>().Info()->RewardInfo().GetCurrency(CurrencyType::Soft);
  // A battle that earned 100 gold adds 1500 here. It is read before CloseBattle, while the
  // battle's info still belongs to it.
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft, gold * kGoldOfALongDay);
  game.CloseBattle();
}

}  // namespace app
