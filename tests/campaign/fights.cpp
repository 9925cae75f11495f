/*
 * Plays a long list of battles, each in a game of its own with a castle of a given strength, and
 * gathers the longest delays and the first example of each broken rule. WatchFights makes the list
 * in one game, closes it and hands each chosen fight to Play. Play prepares the castle, starts the
 * battle and has two observers look at the battle's world as the frames go by, one for delays and
 * one for rules. Both write into the results of that fight, which are then merged into the total.
 */
#include "tests/campaign/fights.h"

#include <cstdio>
#include <unordered_set>

#include "engine/core/format.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "tests/campaign/simple_player.h"

namespace app {

using namespace Tovaru::Game;
using namespace Tovaru::Game::Components;

namespace {

constexpr double kLongest = 20 * kMinute;  // then it is given up

struct Fight {
  BattleType mode = BattleType::None;  // the story's
  int32_t location = 0;                // from 0
  int32_t army = 0;
  int32_t framesASecond = 60;
  uint64_t seed = 1;

  // Counts location and army from 1, unlike the fields. WatchFights searches this text, so "story
  // 1" also finds "story 10", while "story 1," finds only the first.
  std::string Name() const {
    const std::string place =
        mode == BattleType::HellMode
            ? "hell"
            : engine::Format("{0} {1}", mode == BattleType::None ? "story" : "hard", location + 1);
    return engine::Format("{0}, army {1}, {2} frames, seed {3}", place, army + 1, framesASecond, seed);
  }
};

// From a new castle to that of somebody who has been through the whole story.
constexpr double kDearestLevels[] = {0, 400, 3000, 12000, 50000};

constexpr double kNeglected = 0.6;  // of what is worth nothing to him

// Looks at the field every now and then.
class Watch {
 public:
  // Keeps a reference to the results, which must outlive it.
  Watch(std::string name, Delays& worst) : name(std::move(name)), worst(worst) {}

  // Works at most once in 0.2 s of battle, so the times it finds are exact only to about a glance.
  void Look(double time) {
    constexpr double kGlance = 0.2;
    if (time < nextGlance) return;
    nextGlance = time + kGlance;
    const bool areHurt = LookForWounds();
    // The count starts again when an enemy was hurt or when none has anything in range. What grows
    // is the time in which enemies attack and nobody hurts them.
    if (areHurt || !IsAnyAttacking()) unansweredSince = time;
    worst.unanswered.Note(time - unansweredSince, name);
    for (auto unit : walkers) LookAtWalker(unit, time);
    // Forgets those who stopped walking or died, so that their next walk starts from a new place
    // and time.
    std::erase_if(
        halts, [](const auto& halt) { return !halt.first.template Has<MovingTag>() || IsDead(halt.first); });
    LookAtWaves(time);
  }

  // To be called for won battles only, as it notes how long the last enemies of each wave held
  // out.
  void EndWon() {
    for (const double seconds : lastOnes) worst.lastOnes.Note(seconds, name);
  }

 private:
  struct Halt {
    Vec3 place;
    double since = 0;
  };

  // Compares health and shield together with the last glance, so a hit that only the shield takes
  // counts too. An enemy that has left the list counts as hurt, and one that has just arrived does
  // not matter.
  bool LookForWounds() {
    std::unordered_map<Entity, float> now;
    for (auto enemy : enemies) now[enemy] = enemy.Get<Health>().currentValue + ValueOf<Shield>(enemy);
    const bool areHurt = std::ranges::any_of(health, [&](const auto& before) {
      return !now.contains(before.first) || now[before.first] < before.second;
    });
    health = std::move(now);
    return areHurt;
  }

  bool IsAnyAttacking() const {
    return std::ranges::any_of(enemies.ToVector(), [](Entity enemy) {
      return enemy.Get<Skills>().BaseSkill().template Has<InRangeTag>();
    });
  }

  void LookAtWalker(Entity unit, double time) {
    constexpr float kNowhere = 1;
    const Vec3 here = unit.Get<Position>().value;
    Halt& halt = halts.try_emplace(unit, Halt{here, time}).first->second;
    // Steps of up to 1 from the noted place don't count as getting anywhere, so somebody who walks
    // to and fro on one spot is found as well.
    if (Distance(here, halt.place) > kNowhere) halt = {here, time};
    Delay& delay = unit.Has<AITag>() ? worst.enemyOnTheSpot : worst.guardOnTheSpot;
    // Only a new longest time goes on, which also saves making the text at every glance.
    if (time - halt.since <= delay.seconds) return;
    const std::string& id = unit.Get<UnitData>().unitInfo->Id();
    delay = {time - halt.since,
             engine::Format("{0}: {1} at {2:0.0}, {3:0.0} until {4:0} s", name, id, here.x, here.y, time)};
  }

  void LookAtWaves(double time) {
    for (auto enemy : sent) {
      const auto wave = size_t(enemy.Get<UnitWaveInfo>().waveIndex);
      if (wave >= lastSpawns.size()) lastSpawns.resize(wave + 1);
      // Each enemy is counted at its first sight, so in the end the time is that of the last one
      // to arrive in its wave.
      if (seen.insert(enemy).second) lastSpawns[wave] = time;
    }
    const auto* beaten = waves.First().TryGet<CurrentInCompleteWave>();
    // Catches up on every wave beaten since the last glance. If the last enemy of a wave came at
    // 40 s and the wave is found beaten at 55 s, 15 is added.
    while (beaten && int32_t(lastOnes.size()) < beaten->lastWave && lastOnes.size() < lastSpawns.size())
      lastOnes.push_back(time - lastSpawns[lastOnes.size()]);
  }

  // Bound when the observer is made, so the battle must be running by then. The filters below are
  // built from it and must stay after it.
  World& world = The<Systems::IGameController>().GetWorld();
  Filter<AITag, UnitTag, Health, Skills> enemies{world, Exclude<DeadTag, Destroy>()};
  Filter<UnitTag, MovingTag, Position, UnitData> walkers{world, Exclude<DeadTag, Destroy, CastleTag>()};
  Filter<UnitWaveInfo> sent{world};
  Filter<CurrentInCompleteWave> waves{world};

  std::string name;
  Delays& worst;
  double nextGlance = 0;
  std::unordered_map<Entity, float> health;
  double unansweredSince = 0;
  std::unordered_map<Entity, Halt> halts;
  std::unordered_set<Entity> seen;
  std::vector<double> lastSpawns, lastOnes;  // by the number of the wave
};

// Looks in every frame for what must never be.
class Rules {
 public:
  Rules(std::string name, Delays& found) : name(std::move(name)), found(found) {}

  void Look(double seconds) {
    // Set first, because Lasts and Note read it.
    time = seconds;
    for (auto unit : units) LookAtUnit(unit);
    for (auto skill : skills) LookAtSkill(skill);
    for (auto effect : effects) {
      const Entity target = effect.Get<EffectsContainer>().target;
      if (Lasts("over", effect, !target.IsAlive() || IsDead(target)) > kMoment)
        Note("an effect outlives its target", effect.Get<EffectsContainer>().skill);
    }
  }

 private:
  // States that may hold briefly while the game tidies up are a breach only when they last longer
  // than this.
  static constexpr double kMoment = 0.2;

  void LookAtUnit(Entity unit) {
    const Health& health = unit.Get<Health>();
    // Written as a negation so that a value that is no number fails too: each comparison with it
    // is false.
    if (!(health.currentValue >= 0 && health.currentValue <= health.totalValue))
      Note("health is out of its range", unit);
    if (Lasts("empty", unit, !IsDead(unit) && !(health.currentValue > 0)) > kMoment)
      Note("somebody lives on without health", unit);
    // The little above 1 leaves room for rounding.
    for (const float share : {ValueOf<Armor>(unit), ValueOf<ClanShield>(unit), ValueOf<Shield>(unit)})
      if (!(share >= 0 && share < 1.001f)) Note("more than a whole hit is held off", unit);
    for (const float stat :
         {ValueOf<Power>(unit), ValueOf<MovementSpeed>(unit), ValueOf<CriticalChance>(unit)})
      if (!std::isfinite(stat)) Note("a stat is no number", unit);

    constexpr double kFlight = 2;  // of what he has shot before
    constexpr double kFall = 8;
    // This is 0 for the living, so neither of the two limits can be passed by them.
    const double deadFor = Lasts("dead", unit, IsDead(unit));
    const auto* hits = unit.TryGet<HealthChangeInvoker>();
    if (deadFor > kFlight && hits && hits->IsAny()) Note("the dead go on fighting", unit);
    if (deadFor > kFall) Note("a body stays", unit);
  }

  void LookAtSkill(Entity skill) {
    constexpr double kLongestBlow = 3;
    const Entity invoker = skill.Get<Invoker>().entity;
    if (Lasts("alone", skill, !invoker.IsAlive()) > kMoment) Note("a skill outlives its owner", skill);
    const auto* events = invoker.TryGet<EventTaskListener>();
    // Somebody frozen in ice is left out, as his blow may rightly be late. When he thaws the count
    // starts from 0.
    const bool waits =
        events && events->IsWaitEvent() && skill.Has<ExecutingTag>() && !invoker.Has<IceBlock>();
    if (Lasts("waiting", skill, waits) > kLongestBlow) Note("a blow never falls", skill);
  }

  // For how long somebody has been in that state.
  double Lasts(const char* state, Entity who, bool holds) {
    // The first frame of a state gives 0 and later ones the time since then: dead since 10 s, at
    // 18.5 s it gives 8.5. One frame without the state erases the entry. The map keeps only a view
    // of the name, so it must be a literal.
    auto& entries = since[state];
    if (holds) return time - entries.try_emplace(who, time).first->second;
    entries.erase(who);
    return 0;
  }

  void Note(const char* breach, Entity who) {
    const auto* unit = GetRootInvoker(who).TryGet<UnitData>();
    const auto* skill = who.TryGet<Skill>();
    // Keeps the first case of each breach and ignores the rest, so a fault that lasts for many
    // frames gives one entry.
    found.breaches.try_emplace(
        breach, engine::Format("{0}: {1} {2} after {3:0} s", name, unit ? unit->unitInfo->Id() : "",
                               skill ? skill->Id() : "", time));
  }

  World& world = The<Systems::IGameController>().GetWorld();
  Filter<UnitTag, Health> units{world, Exclude<Destroy>()};
  Filter<Skill, Invoker> skills{world, Exclude<Destroy>()};
  Filter<EffectsContainer> effects{world};

  std::string name;
  Delays& found;
  double time = 0;
  std::map<std::string_view, std::unordered_map<Entity, double>> since;
};

// Raises each category until its next price is above the limit or it has no more levels. With a
// limit of 0 only free levels are taken.
void OpenGroups(double dearest) {
  auto& castle = The<MetaUpgradeManager>();
  for (const auto& [key, category] : castle.State().CategoriesInfo().Categories()) {
    while (!category->IsMaxLevel() && category->CurrentPrice() <= dearest) castle.UpgradeCategory(key, true);
  }
}

void Start(const Fight& fight) {
  auto& battles = The<BattleManager>();
  if (fight.mode == BattleType::HellMode) {
    battles.StartHellModeBattle();
  } else if (fight.mode == BattleType::HardMode) {
    battles.StartHardModeBattle(fight.location);
  } else {
    battles.StartBattle(fight.location);
  }
}

void Play(const Fight& fight, const std::string& content, bool tellsBattles, Delays& worst) {
  PlayedGame game(SimplePlayer::GameFor(content, fight.seed));
  game.WaitForHome();
  OpenGroups(kDearestLevels[fight.army]);
  SimplePlayer::RaiseProperties(kDearestLevels[fight.army], kNeglected);
  // The weakest army passes 1 and 1, the strongest 5 and 9.
  SimplePlayer::RaiseHeroes(fight.army + 1, 1 + 2 * fight.army);
  Start(fight);
  game.WaitForBattle();

  // Results of this fight alone, so that the printed line isn't mixed with earlier fights.
  Delays own;
  // Both observers are made after the wait, since they take hold of the world of the running
  // battle.
  Watch watch(fight.Name(), own);
  Rules rules(fight.Name(), own);
  const BattleInfo& battle = *The<BattleState>().Info();
  const double seconds = SimplePlayer::PlayBattle(game, {.framesASecond = fight.framesASecond,
                                                         .hurries = false,
                                                         .patience = kLongest,
                                                         .eachFrame = [&](double time) {
                                                           watch.Look(time);
                                                           // Once there is a result the rules are no longer
                                                           // checked, while the delays still are.
                                                           if (!battle.HasResult()) rules.Look(time);
                                                         }});
  const bool isWon = battle.Result().Get() == BattleResult::Win;
  if (isWon) watch.EndWon();
  ++own.battles;
  own.victories += isWon;
  if (tellsBattles) {
    std::printf(
        "%-40s %s after %2d waves and %4.0f s; unanswered %3.0f, guard runs %3.0f, enemy runs %3.0f, last "
        "ones %3.0f\n",
        fight.Name().c_str(), isWon ? "won " : "lost", battle.BeatenWaves(), seconds, own.unanswered.seconds,
        own.guardOnTheSpot.seconds, own.enemyOnTheSpot.seconds, own.lastOnes.seconds);
    std::fflush(stdout);
  }
  worst.Add(own);
}

std::vector<Fight> AllFights() {
  // Handed out in turn by the place in the list. Each location has 5 armies times 3 fights, and 15
  // is no multiple of 4, so the next location starts with another rate.
  constexpr int32_t kFrames[] = {60, 15, 30, 20};
  std::vector<Fight> all;
  // Seed and frame rate both come from the length of the list so far. A fight put in earlier
  // changes those of all that follow.
  auto add = [&](BattleType mode, int32_t location, int32_t times) {
    for (int32_t army = 0; army < std::ssize(kDearestLevels); ++army) {
      for (int32_t i = 0; i < times; ++i)
        all.push_back({mode, location, army, kFrames[all.size() % std::size(kFrames)], all.size() + 1});
    }
  };
  // The configs are read here, so a game must be running when the list is made.
  for (int32_t i = 0; i < std::ssize(The<MapsDataConfig>().locations); ++i) add(BattleType::None, i, 3);
  for (int32_t i = 0; i < std::ssize(The<HardModeConfig>().locations); ++i) add(BattleType::HardMode, i, 3);
  add(BattleType::HellMode, 0, 15);
  return all;
}

}  // namespace

void Delays::Add(const Delays& other) {
  for (Delay Delays::*delay :
       {&Delays::unanswered, &Delays::guardOnTheSpot, &Delays::enemyOnTheSpot, &Delays::lastOnes})
    (this->*delay).Note((other.*delay).seconds, (other.*delay).where);
  // Inserting leaves existing entries alone, so the example of the earliest fight stays.
  breaches.insert(other.breaches.begin(), other.breaches.end());
  battles += other.battles;
  victories += other.victories;
}

Delays WatchFights(const std::string& content, const std::string& part, bool tellsBattles) {
  // The game lives only inside this lambda and is gone before Play starts one of its own.
  const std::vector<Fight> fights = [&] {
    PlayedGame game(SimplePlayer::GameFor(content));
    game.WaitForHome();
    return AllFights();
  }();
  Delays worst;
  for (const Fight& fight : fights) {
    if (fight.Name().find(part) != std::string::npos) Play(fight, content, tellsBattles, worst);
  }
  return worst;
}

}  // namespace app
