/*
 * Measures by played battles how much one property, hero or laboratory is worth. RunTrials
 * collects the candidates from a first game, then HoldOut plays a growing siege for each of them
 * in new games, with and without the candidate raised, and the ratios of the two outcomes are the
 * result; WinsAlone adds one battle on an otherwise new castle. CompareRates plays the same siege
 * at several frame rates and speeds. Within a game the order counts: Prepare waits for home and
 * opens groups, then levels are raised, and Start comes last because it reads the selected heroes
 * and the storyline properties. The helpers find the running game through The<>, so a PlayedGame
 * must exist when they are called.
 */
#include "tests/campaign/trials.h"

#include "app/testing/played_game.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/core/configs/heroes_config.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "tests/campaign/simple_player.h"

namespace app {

using namespace Tovaru;
using namespace Tovaru::Game;

namespace {

constexpr double kMiddlingPrice = 4000;  // of the dearest level that a middling castle has bought
constexpr double kLatePrice = 50000;
constexpr int32_t kMiddleLocation = 4;
// It turns seconds into strength by a power: who holds out 100 seconds longer has met a siege
// about 2.11 times as strong.
constexpr double kGrowthASecond = 1.0075;  // of the siege
constexpr uint64_t kSeeds[] = {1, 2, 3, 4};
// In a single battle a strength ratio of 1.05 stands for about 6.5 seconds more.
constexpr double kLeastGain = 1.05;  // less is chance

// An empty property marks a hero or a laboratory, and HoldOut and RunTrials go by that. What raise
// captures has to be a copy, because it runs in other games than the one it was made in.
struct Candidate {
  std::string name;
  std::function<void(PlayedGame&)> raise;
  UnitPropertyKey property;  // when it is one
};
// Sums over kSeeds, not means: RunTrials divides one by another over the same seeds, so their
// number cancels out.
struct Outcome {
  double calm = 0, strength = 0, gold = 0, iron = 0;
};

StorylineState& Story() { return The<ActivitiesState>().Storyline(); }

// The cheapest first, as a player does, until that property is open. For an empty key all of them.
void OpenGroupsUpTo(const UnitPropertyKey& wanted) {
  auto& castle = The<MetaUpgradeManager>();
  const auto& categories = castle.State().CategoriesInfo().Categories();
  // A category at its highest level sorts last. So if even the cheapest is at its highest, nothing
  // is left to open and the loop below has to end.
  auto priceOf = [](const auto& each) {
    return each.second->IsMaxLevel() ? std::numeric_limits<int32_t>::max() : each.second->CurrentPrice();
  };
  while (!castle.IsAvailableUnitPropertyInCategory(wanted)) {
    const auto cheapest = std::min_element(categories.begin(), categories.end(),
                                           [&](auto& a, auto& b) { return priceOf(a) < priceOf(b); });
    if (cheapest->second->IsMaxLevel()) return;
    castle.UpgradeCategory(cheapest->first, true);
  }
}

// As far as the story's gold goes; some tables go on for those who stay.
void RaiseProperty(const UnitPropertyKey& key) {
  // The limit is on the price of the next level, not on the sum spent: a level for exactly 50000
  // is still bought.
  const auto property = The<MetaUpgradeManager>().GetProperty(key);
  while (!property->IsMaxLevel() && property->GetPrice().value <= kLatePrice) property->Upgrade(1);
}

// The properties of a group work together: how often a wave comes, and how far it goes.
void RaiseTheRestOfItsGroup(const UnitPropertyKey& key) {
  auto& castle = The<MetaUpgradeManager>();
  const PropertiesCategoriesInfo& categories = castle.State().CategoriesInfo();
  // The key has to be in an open group by now, which Prepare sees to; the search counts on finding
  // it.
  const UnitPropertyGroup& group =
      *std::ranges::find_if(categories.OpenGroups(categories.GetPropertyCategoryKey(key)),
                            [&](const auto& each) { return each.Has(key); });
  for (const auto& [other, property] : castle.State().PropertiesInfo()->Properties()) {
    if (group.Has(other)) RaiseProperty(other);
  }
  // The loop has raised this one too. Zero also takes back what RaiseProperties bought of it, so
  // the side without it really goes without.
  castle.GetProperty(key)->SetLevel(0);
}

void RaiseHero(const std::string& key) {
  auto& heroes = The<HeroesManager>();
  // The level is the number of entries in his config. He must be selected as well, since Start
  // takes the selected heroes into battle.
  heroes.OpenHero(key, int32_t(The<UpgradeHeroesConfig>().GetHero(key)->levels.size()));
  The<SlotManager>().SelectHero(key);
}

// Some hand out levels as time goes by: he comes for them three times a day, for ten days.
void RaiseLab(PlayedGame& game, const std::string& id) {
  auto& labs = The<LabsUpgradeManager>();
  auto& lab = *labs.Labs().Find(id)->info;
  labs.MainLab()->SetOpenLabState(true);
  lab.SetLevelGlobalUpgrade(lab.MaxLevelUpgrades());
  game.Restart();
  game.driver->WaitForNo("Root/Start");
  // 30 visits, 8 hours apart, make 240 hours, which is ten days. The references from before the
  // restart are not used from here on.
  for (int32_t visit = 0; visit < 30; ++visit) {
    game.BeAway(kDay / 3);
    game.driver->Skip(1);
    SimplePlayer::TakeFreeLevels();
  }
}

// Keys and ids are copied into the lambdas, because RunTrials closes this game before it raises
// anything. The names begin with the kind, so a part can pick out a kind as well as a single key.
std::vector<Candidate> AllCandidates() {
  std::vector<Candidate> all;
  for (const auto& property : The<MetaUpgradeManager>().State().PropertiesInfo()->Properties()) {
    const UnitPropertyKey key = property.first;
    all.push_back({"property " + key.Text(), [key](PlayedGame&) { RaiseProperty(key); }, key});
  }
  for (const HeroData& hero : The<HeroesConfig>().heroes)
    all.push_back({"hero " + hero.key, [key = hero.key](PlayedGame&) { RaiseHero(key); }});
  for (const auto& lab : The<LabsUpgradeManager>().Labs()) {
    const std::string id = lab.info->Id();
    all.push_back({"laboratory " + id, [id](PlayedGame& game) { RaiseLab(game, id); }});
  }
  return all;
}

// The crowds of a location in the middle of the story, in their own time and without bosses. They begin so
// weak that every castle beats some waves, or what a wave pays would not be seen.
std::shared_ptr<const LocationData> GrowingSiege() {
  constexpr size_t kWaves = 60;
  // A copy, so the location of the story stays as it is.
  auto siege = std::make_shared<LocationData>(Story().GetLocation(kMiddleLocation)->Data());
  WaveData wave = siege->waves[siege->waves.size() / 2];
  wave.properties = Story().GetLocation(2)->Data().waves[0].properties;
  wave.saveRewards.clear();
  double seconds = 0;
  for (StepData& step : wave.steps) {
    seconds += step.duration;
    std::erase_if(step.units, [](const UnitsCount& units) { return units.type == ClassType::Boss; });
  }
  // The growth over one wave. If its steps last 30 seconds, health grows 1.25 times from wave to
  // wave and damage, with the power 0.7, about 1.17 times.
  const auto growth = float(std::pow(kGrowthASecond, seconds));
  siege->waves.clear();
  while (siege->waves.size() < kWaves) {
    // Pushed before its stats are raised, so the first wave keeps the weak properties taken from
    // location 2.
    siege->waves.push_back(wave);
    for (WaveProperty& stat : wave.properties) {
      if (stat.key == UnitPropertyKeys::health) stat.value *= growth;
      if (stat.key == UnitPropertyKeys::damage) stat.value *= std::pow(growth, 0.7f);
    }
  }
  return siege;
}

void Prepare(PlayedGame& game, const Candidate& candidate) {
  game.WaitForHome();
  OpenGroupsUpTo(candidate.property);
}

void Start(PlayedGame& game, std::shared_ptr<LocationInfo> location) {
  The<BattleManager>().StartCustomBattle({.location = std::move(location),
                                          .type = BattleType::HardMode,
                                          .heroesId = The<SlotManager>().GetSelectHeroesId(),
                                          .upgrades = The<MetaState>().GetStorylineProperties()});
  game.WaitForBattle();
}

Entity MainCastle() {
  return Filter<Components::MainCastleTag>(The<Systems::IGameController>().GetWorld()).First();
}

// A loss of less than 2% still counts as unhurt. A castle that is gone does not, so its health is
// not asked for.
bool IsCastleUnhurt() {
  const Entity castle = MainCastle();
  return castle.IsAlive() && castle.Get<Components::Health>().Percent() > 0.98f;
}

// Nothing is bought in the battle: that would make up for what is missing.
Outcome HoldOut(const std::string& content, const Candidate& candidate, bool isRaised) {
  Outcome sum;
  for (const uint64_t seed : kSeeds) {
    PlayedGame game(SimplePlayer::GameFor(content, seed));
    Prepare(game, candidate);
    // This must come before the group is raised: afterwards it would buy back levels of the
    // property that was set to zero.
    SimplePlayer::RaiseProperties(kMiddlingPrice);
    if (!candidate.property.IsEmpty()) RaiseTheRestOfItsGroup(candidate.property);
    if (isRaised) candidate.raise(game);
    Start(game, std::make_shared<LocationInfo>(GrowingSiege()));
    double secondsUnhurt = 0;
    // Giving eachSecond replaces the shopping. Seconds count whenever the castle is nearly whole,
    // also after it has recovered.
    const double seconds =
        SimplePlayer::PlayBattle(game, {.eachSecond = [&] { secondsUnhurt += IsCastleUnhurt(); }});
    sum.calm += std::pow(kGrowthASecond, secondsUnhurt);
    const BattleResultInfo& earned = The<BattleState>().Info()->RewardInfo();
    sum.strength += std::pow(kGrowthASecond, seconds);
    // By the second, so that a longer battle does not look richer merely because it is longer.
    sum.gold += earned.GetCurrency(CurrencyType::Soft) / seconds;
    sum.iron += earned.GetCurrency(CurrencyType::Battle) / seconds;
  }
  return sum;
}

// No middling castle here: groups are opened as in HoldOut, but nothing except the candidate is
// raised. The default pace does shop in the battle, and running out of patience is no win.
bool WinsAlone(const std::string& content, const Candidate& candidate) {
  PlayedGame game(SimplePlayer::GameFor(content));
  Prepare(game, candidate);
  candidate.raise(game);
  Start(game, std::make_shared<LocationInfo>(Story().Locations().back().Data()));
  SimplePlayer::PlayBattle(game);
  return The<BattleState>().Info()->Result().Get() == BattleResult::Win;
}

// Counts what the castle shoots in a siege that grows until it falls.
RateTrial HoldOutAt(const std::string& content, int32_t framesASecond, int32_t speed) {
  RateTrial sum{framesASecond, speed};
  double battleSeconds = 0;
  for (const uint64_t seed : kSeeds) {
    PlayedGame game(SimplePlayer::GameFor(content, seed));
    Prepare(game, {});
    SimplePlayer::RaiseProperties(kMiddlingPrice);
    RaiseProperty("attackSpeed");
    Start(game, std::make_shared<LocationInfo>(GrowingSiege()));
    // The manager counts speeds from zero: speed 1 is 0 and speed 2 is 1.
    The<BattleManager>().SetBattleSpeed(speed - 1);
    Filter<Components::ExecutingTag, Components::Skill> executed(The<Systems::IGameController>().GetWorld());
    const Entity shot = MainCastle().Get<Components::Skills>().BaseSkill();
    // Counts the castle's base skill and leaves out the others that are executed. The filter and
    // the subscription are declared after the game, so they are gone before it is.
    const auto counting = executed.OnAdded().Subscribe([&](Entity skill) { sum.shots += skill == shot; });
    // Seconds played become seconds of the battle: 100 at double speed are 200. PlayBattle must
    // not hurry, or the speed under trial would change.
    const double seconds =
        speed * SimplePlayer::PlayBattle(
                    game, {.framesASecond = framesASecond, .hurries = false, .eachSecond = [] {}});
    battleSeconds += seconds;
    sum.strength += std::pow(kGrowthASecond, seconds) / std::size(kSeeds);
  }
  // All shots over all seconds, so long battles weigh more: 300 shots in 200 seconds give 1.5. The
  // strength is a plain mean over the seeds.
  sum.shots /= battleSeconds;
  return sum;
}

}  // namespace

std::vector<RateTrial> CompareRates(const std::string& content) {
  std::vector<RateTrial> trials;
  for (const auto& [frames, speed] : {std::pair(60, 1), {30, 1}, {15, 1}, {60, 2}, {15, 2}})
    trials.push_back(HoldOutAt(content, frames, speed));
  return trials;
}

// One gain of 1.05 is enough to be useful. winsAlone is not considered, and a loss in one value
// does not outweigh a gain in another.
bool Trial::IsUseless() const { return std::max({calm, strength, gold, iron}) < kLeastGain; }

std::vector<Trial> RunTrials(const std::string& content, const std::string& part) {
  // The lambda ends this game before HoldOut starts others.
  const std::vector<Candidate> candidates = [&] {
    PlayedGame game(SimplePlayer::GameFor(content));
    game.WaitForHome();
    return AllCandidates();
  }();
  std::optional<Outcome> middling;  // what heroes and laboratories start from
  std::vector<Trial> trials;
  for (const Candidate& candidate : candidates) {
    if (candidate.name.find(part) == std::string::npos) continue;
    // Played once, and only if a hero or laboratory is asked for. A property needs its own
    // comparison, because its open groups and the rest of its group differ from those of others.
    if (candidate.property.IsEmpty() && !middling) middling = HoldOut(content, {}, false);
    const Outcome plain = candidate.property.IsEmpty() ? *middling : HoldOut(content, candidate, false);
    const Outcome raised = HoldOut(content, candidate, true);
    // Sums of 9 with it and 8 without give 1.125. A property takes nine battles: four without,
    // four with, and one alone.
    trials.push_back({candidate.name, raised.calm / plain.calm, raised.strength / plain.strength,
                      raised.gold / plain.gold, raised.iron / plain.iron, WinsAlone(content, candidate)});
  }
  return trials;
}

}  // namespace app
