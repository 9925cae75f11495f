/*
 * Plays real battles and watches whether each hero, castle group and skin does what is promised of
 * it. A Defender names one of these together with its promises, which are conditions on the state
 * of the battle. The tests first select or upgrade the defender, then ExpectKept runs a battle,
 * asks the open promises after every step and reports those that never came true. The helpers look
 * up hero, castle and bought values at the moment they are asked, so promises can be written down
 * before their battle exists.
 */
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "tests/battle_testing.h"

// Heroes, the castle's groups and its skins do in a real battle what their texts promise.
namespace Tovaru::Game {
namespace {

// The text completes the failure message, as in "knight never throws enemies back".
struct Promise {
  std::string text;
  std::function<bool()> isKept;  // asked in every frame, until it once is
};

// The tables below fill the fields by position: a group that needs only another damage still has
// to write mustKill before it.
struct Defender {
  std::string id;
  std::vector<Promise> promises;
  bool mustKill = false;  // else the enemies hardly fall
  float damage = 1;       // theirs
};

class DefenceTest : public PlayedBattleTest {
 protected:
  static bool Is(Entity unit, std::string_view id) { return unit.Get<UnitData>().unitInfo->Id() == id; }
  static Entity Hero() { return Filter<HeroTag>(GetWorld()).First(); }
  static MetaUpgradeManager& Upgrades() { return The<MetaUpgradeManager>(); }
  static float Bought(const UnitPropertyKey& key) { return *Upgrades().GetProperty(key)->CurrentValue(); }

  template <class... With>
  static bool Any() {
    return !All<With...>().empty();
  }
  static ptrdiff_t CountUnits(std::string_view id) {
    return std::ranges::count_if(All<UnitTag, UnitData>(), [&](Entity unit) { return Is(unit, id); });
  }
  // Shots, fires and poisons are known by the skill with which they hit.
  static std::vector<Entity> SkillsNamed(std::string_view id) {
    std::vector<Entity> skills = All<Skill>();
    std::erase_if(skills, [&](Entity skill) { return skill.Get<Skill>().Id() != id; });
    return skills;
  }
  // Counts the skills that exist at the same moment, so five arrows must be there in one frame,
  // not one after another over the battle. Text and id are kept by value, as the promise outlives
  // this call.
  static Promise Sends(std::string text, std::string id, size_t count = 1) {
    return {std::move(text), [=] { return SkillsNamed(id).size() >= count; }};
  }
  // How many of the changes of health that somebody has caused in this frame lie between two values.
  static ptrdiff_t CountChanges(Entity by, float from, float to) {
    // Whoever has caused no change in this frame may lack the component, which counts as none.
    const auto* changes = by.TryGet<HealthChangeInvoker>();
    // Both ends belong to the range. Losses are negative, so the stronger hit is the lower number.
    auto fits = [&](const auto& change) { return change.delta >= from && change.delta <= to; };
    return changes ? std::count_if(changes->begin(), changes->end(), fits) : 0;
  }
  static bool Heals(Entity by, Entity whom, float atLeast) {
    const auto* changes = by.TryGet<HealthChangeInvoker>();
    auto fits = [&](const auto& change) { return change.entity == whom && change.delta >= atLeast; };
    return changes && std::any_of(changes->begin(), changes->end(), fits);
  }
  static bool HitsCritically(Entity unit) {
    // With a power of 100, a single loss of 140 or more is taken for a critical hit.
    return CountChanges(unit, -INFINITY, -1.4f * ValueOf<Power>(unit)) > 0;
  }
  static Entity CastleShot() { return Castle().Get<Skills>().BaseSkill(); }
  static std::string CastleLook() { return Castle().Get<UnitController>().animation->RigIdLast(); }

  // Crowds come, and hero and castle are kept badly wounded: much is only done in need.
  void ExpectKept(const Defender& defender) {
    WaveData wave = Wave(4, {10, 0, 0, 2});
    // With so much health the enemies stay as targets for the whole battle; promises that need
    // somebody to fall set mustKill.
    wave.properties = {{"health", "", defender.mustKill ? 20.0f : 1e6f},
                       {"damage", "", defender.damage},
                       {"moveSpeed", "", 3}};
    SetWaves(std::vector(8, wave));
    game.StartBattle(0);
    // A copy, from which the kept promises are struck out.
    std::vector<Promise> open = defender.promises;
    // At most 3600 frames; the battle ends early once no promise is open.
    for (int32_t frame = 0; frame < 60 * 60 && !open.empty(); ++frame) {
      for (Entity unit : All<PlayerTag, UnitTag, Health>()) {
        // Set anew before every step, so healing in a step always starts from a quarter of the
        // health. The promise of the citadel counts on this.
        if (unit.Has<HeroTag>() || unit.Has<MainCastleTag>())
          unit.Get<Health>().SetValue(unit.Get<Health>().totalValue / 4);
      }
      game.driver->Step();
      // This must follow each step, because the changes of health are those of one frame. The
      // promises need not be kept together: one that was kept once is not asked again.
      std::erase_if(open, [](const Promise& promise) { return promise.isKept(); });
    }
    // Does not stop the test, so all broken promises are named and the next defender still gets
    // his battle.
    for (const Promise& promise : open) ADD_FAILURE() << defender.id << " never " << promise.text;
    game.CloseBattle();
    game.WaitForHome();
  }
};

TEST_F(DefenceTest, EveryHeroDoesWhatHisDescriptionSays) {
  const Promise pushes{"throws enemies back", Any<AITag, Pushed>};
  const Promise crits{"hits critically", [] { return HitsCritically(Hero()); }};
  // Two losses of at least 1 in the same frame; quick single hits do not add up.
  const Promise hitsSeveral{"hits several at once", [] { return CountChanges(Hero(), -INFINITY, -1) > 1; }};
  const Defender heroes[] = {
      {"knight", {pushes, {"shields himself", [] { return ValueOf<Shield>(Hero()) > 0; }}}},
      {"archer",
       {crits,
        Sends("shoots a volley", "arrow_hit", 5),
        {"widens the range", [] { return ValueOf<Range>(CastleShot()) > 1.05f * Bought("range"); }}}},
      {"healer",
       {{"heals the castle", [] { return Heals(Hero(), Castle(), 100); }},
        {"speeds the repair", [] { return Heals(Castle(), Castle(), 2 * Bought("regeneration")); }},
        {"makes an enemy fight his own",
         [] {
           // An enemy won over carries the tag of the player's side. It must also have hurt
           // somebody who is still on the other side.
           const Entity turned = Filter<SwitchedSides, PlayerTag>(GetWorld()).First();
           const auto* hits = turned.TryGet<HealthChangeInvoker>();
           return hits && hits->HasDamage() && hits->begin()->entity.Has<AITag>();
         }}}},
      {"axeman",
       {hitsSeveral,
        {"heals himself", [] { return Heals(Hero(), Hero(), 100); }},
        {"speeds the shots", [] { return CastleShot().Get<CooldownTrigger>().value < 0.7f; }}}},
      {"wizard", {Sends("lights the ground", "wildfire"), Sends("chains lightning", "lightning_hit", 3)}},
      {"paladin",
       {hitsSeveral,
        {"slows", Any<AITag, SlowMovementSpeedTag>},
        {"shields the castle", [] { return ValueOf<ClanShield>(Castle()) == 0.4f; }},
        {"has hits returned",
         [] {
           return Castle().Has<ReturnDamageBuff>() && Castle().Get<ReturnDamageBuff>().percentReturn > 1;
         }}}},
      {"scout",
       {crits,
        {"stabs a shooter",
         [] {
           // Only the first change of the frame is looked at, and it has to have struck a shooter.
           const auto* hits = Hero().TryGet<HealthChangeInvoker>();
           return hits && hits->HasDamage() &&
                  hits->begin()->entity.Get<MainClass>().value == ClassType::Ranger;
         }},
        {"poisons by a share of the health",
         [] {
           // This loss is booked on the poisoned enemy itself, not on the hero, so every enemy is
           // asked for a change between 14,000 and 21,000.
           return std::ranges::any_of(All<AITag, UnitTag>(),
                                      [](Entity enemy) { return CountChanges(enemy, -21'000, -14'000); });
         }},
        {"sharpens the castle's crits",
         [] { return ValueOf<CriticalMultiplier>(Castle()) > 1.2f * Bought("criticalMultiplier"); }}}},
      {"bomber", {pushes, Sends("throws a barrage", "bomb_hit", 3), {"strengthens the castle", [] {
                                                                       return ValueOf<Power>(Castle()) >
                                                                              1.1f * Bought("damage");
                                                                     }}}}};

  HeroesState& state = The<HeroesManager>().State();
  // A hero who is added to the game without promises in the table fails here.
  EXPECT_EQ(std::size(heroes), state.HeroesAvailable().size());
  Upgrades().UpgradeCategory(UnitPropertyCategoryKeys::attack, true);
  for (const Defender& hero : heroes) {
    // The number of levels is also the highest level, so each hero fights fully grown.
    state.SetHeroLevel(hero.id, int32_t(state.GetUpgradeData(hero.id)->levels.size()));
    // Ends the test on failure, since the battle would otherwise judge another hero by these
    // promises.
    ASSERT_TRUE(The<SlotManager>().SelectHero(hero.id));
    ExpectKept(hero);
  }
}

TEST_F(DefenceTest, EveryGroupOfTheCastleShowsOnTheField) {
  // The targets of all bolts in the air in this frame. The promises check for two of them before
  // they compare the first with the second: different targets mean two were shot at, equal ones a
  // repeated shot.
  auto boltTargets = [] {
    std::vector<Entity> targets;
    for (Entity hit : SkillsNamed("bolt_hit")) targets.push_back(hit.Get<Targets>().GetTarget());
    return targets;
  };
  // The order within a category matters: each entry raises its category by one level and expects
  // its own group to be the one that this opens. Upgrades are not taken back, so later groups
  // fight with all that came before, and the two towers have become four by the time of the
  // citadel.
  const std::pair<UnitPropertyCategoryKey, Defender> groups[] = {
      {"attack", {"aim", {{"hits critically", [] { return HitsCritically(Castle()); }}}}},
      {"attack", {"alchemy", {Sends("poisons", "venom"), Sends("lights the ground", "burn")}}},
      {"attack",
       {"salvo",
        {{"shoots at two", [&] { return boltTargets().size() > 1 && boltTargets()[0] != boltTargets()[1]; }},
         {"repeats a shot",
          [&] { return boltTargets().size() > 1 && boltTargets()[0] == boltTargets()[1]; }}}}},
      {"attack", {"light", {Sends("sends a leaping beam", "lightning_hit", 3)}}},
      {"attack",
       {"frost",
        {{"slows and weakens",
          [] {
            const Entity chilled = Filter<AITag, SlowMovementSpeedTag>(GetWorld()).First();
            // Possibly nobody is slowed in this frame, hence the question whether the entity is
            // alive. A power of 100 must have fallen below 75.
            return chilled.IsAlive() && ValueOf<Power>(chilled) < 0.75f * chilled.Get<Power>().effectExact;
          }}}}},
      {"attack",
       {"powder",
        {{"blows the fallen up",
          [] {
            // The losses caused by the castle may be one to four times the bought damage: for 50,
            // anything from 50 to 200.
            return CountChanges(Castle(), -Bought("boomDeadBodyDamage") * 4, -Bought("boomDeadBodyDamage")) >
                   0;
          }}},
        true}},
      {"defence",
       {"stone",
        {{"is rebuilt", [] { return CastleLook() == "castle_stone"; }},
         {"has spikes", [] { return ValueOf<DamageReturn>(Castle()) == Bought("damageReturn"); }}}}},
      {"defence", {"towers", {{"raises two towers", [] { return CountUnits("tower") == 2; }}}}},
      {"defence",
       {"barracks",
        {{"calls three squires", [] { return CountUnits("squire") == 3; }},
         {"has a squire strike",
          [] {
            // Both ends of the range are the same, so only a hit of exactly the bought damage
            // counts, and it must come from a squire.
            return std::ranges::any_of(All<UnitTag, UnitData>(), [](Entity unit) {
              return Is(unit, "squire") &&
                     CountChanges(unit, -Bought("knightDamage"), -Bought("knightDamage"));
            });
          }}}}},
      {"defence",
       {"ward",
        {{"raises its dome",
          [] { return ValueOf<Shield>(Castle()) == Bought("percentShieldDamageReduction"); }},
         {"throws enemies back", Any<AITag, Pushed>}},
        false,
        300}},  // or they never get past the squires
      {"defence", {"fireballs", {{"is circled", [] { return All<CircleMoveComponent>().size() == 6; }}}}},
      {"defence",
       {"citadel",
        {{"is rebuilt", [] { return CastleLook() == "castle_citadel"; }},
         {"has four towers", [] { return CountUnits("tower") == 4; }},
         Sends("draws a soul", "soul_hit"),
         {"is healed by the dead",
          [] {
            // Before the step the health was set to a quarter. With 1000 in all and 50 from a
            // fallen enemy it must reach 300, or the full health if that is less.
            const Health& health = Castle().Get<Health>();
            return health.currentValue >=
                   std::min(health.totalValue, health.totalValue / 4 + Bought("vampirism"));
          }}},
        true}}};

  for (const auto& [category, group] : groups) {
    ASSERT_TRUE(Upgrades().UpgradeCategory(category, true));
    // The effect is set to the level just reached, which is why the upgrade comes first.
    Upgrades().SetUpgradeCategoryEffect(category,
                                        Upgrades().State().CategoriesInfo().GetCategory(category)->Level());
    // Stops the test when the table and the game disagree about which group comes next.
    ASSERT_TRUE(Upgrades().IsOpenGroup(category, group.id));
    const auto open = Upgrades().State().CategoriesInfo().OpenGroups(category);
    // The last of the open groups is the one that this level has added.
    for (const UnitPropertyKey& key : open.back().properties) {
      // Upgrades are given one by one until the property takes no more, so the group fights at its
      // full strength.
      while (Upgrades().GiveUpgrades(key, 1)) {
      }
    }
    ExpectKept(group);
  }
}

TEST_F(DefenceTest, SkinsWithASkillUseIt) {
  // A 101st part is a little less than a hundredth: of 10,100 health, at least 100 must come back
  // in one change.
  auto healsAShare = [] { return Heals(Castle(), Castle(), Castle().Get<Health>().totalValue / 101); };
  const Defender skins[] = {
      {"frost", {{"freezes", Any<MainCastleTag, IceBlock>}}},
      {"ember", {Sends("lights the ground", "wildfire")}},
      {"tavern", {{"wins an enemy over", Any<SwitchedSides, PlayerTag>}}},
      {"marble", {{"strikes three", [] { return CountChanges(Castle(), -40, -20) >= 3; }}}},
      {"gothic", {{"feeds", healsAShare}}, true}};
  // A skin that did not take effect shows by its promises staying open to the end of the battle.
  for (const Defender& skin : skins) {
    The<UnitSkinManager>().TryPay(skin.id);
    The<UnitSkinManager>().ExecuteMethod(skin.id);
    ExpectKept(skin);
  }
}

}  // namespace
}  // namespace Tovaru::Game
