/*
 * Plays the skins through from config to world: paying, wearing, locking, saving and the looks
 * that buildings load. The fixture reads one set of upgrades and one catalogue, which the tests
 * share. Requests for looks gather until ServeRequests hands them to SlowLooks, which keeps the
 * question whether a look is still wanted, so a test can ask it later. Restart goes through the
 * save, so what must outlast a run is checked after it.
 */
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/castle_looks.h"
#include "game/meta/skins/skin_item.h"
#include "game/meta/skins/skin_sources.h"
#include "game/meta/view_config/reward_display.h"
#include "game/testing/upgrades_testing.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::IsEmpty;

// Looks that load until the test lets them arrive.
struct SlowLooks final : ICastleLooks {
  engine::Task<bool> ChangeLook(Entity, std::string rigId, std::function<bool()> isWanted) override {
    // Kept by rig: two towers that ask for the same rig share one entry, and the last question
    // stays.
    loading[rigId] = std::move(isWanted);
    return engine::Task<bool>::Done(true);
  }
  engine::Task<> ChangeDefenders(Entity, const UnitBlueprintData*, engine::CancelToken token) override {
    defenders.push_back(token);
    return {};
  }
  void SpawnEffect(const std::string& preset, Vec3, World&) override { effects.push_back(preset); }

  std::map<std::string, std::function<bool()>> loading;
  std::vector<engine::CancelToken> defenders;
  std::vector<std::string> effects;
  engine::Subscription offered = DI::Offer<ICastleLooks>(this);
};

// Remembers the last place that was opened. Clans are always open here; only membership is the
// test's to change.
struct SkinPlaces final : ISkinNavigation, IVersusSkinSource {
  void OpenBattlePass(int32_t id, int32_t stage) override {
    opened = engine::Format("pass {0} at {1}", id, stage);
  }
  void OpenEvents() override { opened = "events"; }
  void OpenDailyLoginPanel() override { opened = "login"; }
  bool IsClansOpen() const override { return true; }
  bool IsUserInClan() const override { return isInClan; }

  std::string opened;
  bool isInClan = false;
  engine::Subscription offered[2]{DI::Offer<ISkinNavigation>(this), DI::Offer<IVersusSkinSource>(this)};
};

class SkinsTest : public UpgradesTest {
 protected:
  SkinsTest() {
    // Health gives look A from the start. Armor, opened by upgrading attack, plays its effect,
    // waits a second and then gives look C. Armor stands first in the list but opens last, which
    // tells the order of opening from the order in the file.
    Asset<UnitPropertiesConfig>(R"({
      "properties": [
        { "id": "armor", "openActions": { "id": "default", "openActions": [
          { "type": "SpawnVFXEffectSkinComponent", "isPackAction": true, "vfxPreset": "dust" },
          { "type": "TimerSkinComponent", "isPackAction": true, "time": 1 },
          { "type": "SetPlayerCastleSkinComponent", "id": "look", "isPackAction": true, "idRig": "C" }] } },
        { "id": "health", "openActions": { "id": "default", "openActions": [
          { "type": "SetPlayerCastleSkinComponent", "id": "look", "isPackAction": true, "idRig": "A" },
          { "type": "SetPlayerTowerSkinComponent", "idRig": "tower" },
          { "type": "SetPlayerCastlePeopleComponent", "idRig": "archers" }] } }],
      "categories": [{ "id": "attack", "groups": [{ "id": "none" }, { "id": "stone", "properties": ["armor"] }] },
                     { "id": "defence", "groups": [{ "id": "walls", "properties": ["health"] }] }] })");
    // Skin b starts its conditions with a null that must be skipped, and brings 20 percent at
    // ratio 0.5, so 0.1, and 25 absolute, so 0.25. Slow puts its bonus of minus 0.1 behind a wait
    // of 3 and has an empty castle rig.
    Asset<SkinCollection>(R"({ "skinCollections": [
      { "id": "b", "actionPayment": { "type": "OnePaymentSkinComponent", "value": 500 },
        "openConditions": [null, { "type": "OpenLocationSkinConditionComponent", "locationIndex": 2 }],
        "executeActions": [
          { "type": "SetPlayerCastleSkinActionComponent", "idRig": "B" },
          { "type": "SetPlayerTowerSkinActionComponent", "idRig": "B tower" },
          { "type": "SetBonusPropSkinWithRatioActionComponent", "propertyKey": "health", "valuePercent": 20, "invisibleRatio": 0.5 },
          { "type": "SetAbsBonusPropertySkinComponent", "propertyKey": "health", "valueAbs": 25 }] },
      { "id": "slow", "actionPayment": { "type": "RealPaymentSkinComponent" }, "executeActions": [
          { "type": "SetPlayerCastleSkinActionComponent", "idRig": "" },
          { "type": "TimerSkinActionComponent", "time": 3 },
          { "type": "SetBonusPropertySkinActionComponent", "propertyKey": "health", "valuePercent": 10, "isDecrease": true }] },
      { "id": "armor", "openConditions": [{ "type": "UnitPropertySkinConditionComponent", "propertyKey": "armor" }] },
      { "id": "group", "openConditions": [{ "type": "UnitPropertyGroupSkinConditionComponent", "categoryKey": "attack", "groupId": "stone" }] },
      { "id": "pass", "openConditions": [{ "type": "OlympusBattlePassSkinComponent", "skinId": "pass", "battlePassId": 1,
                                           "descStartBPKey": "RUNS", "descNotStartBPKey": "WAITS" }] },
      { "id": "login", "openConditions": [{ "type": "BeerDailyRewardSkinComponent", "skinId": "login", "dailyRewardId": 4 }] },
      { "id": "versus", "openConditions": [{ "type": "VersusRewardsSkinComponent", "skinId": "versus",
                                             "descRewardKey": "FIGHT", "descNotOpenKey": "JOIN" }] },
      { "id": "wheel", "openConditions": [{ "type": "RoulettSkinComponent", "skinId": "wheel" }] }] })");
  }

  // The comma calls Skins first and drops its result, so the rig is read after whatever that call
  // sets up.
  std::string Look() { return Skins(), Meta().PlayerState().CastleRigId(); }
  SkinItem& Skin(const char* id) { return *Skins().Invoker().FindSkin(id); }
  IExternalAction& WayTo(const char* id) { return *Skin(id).GetExternalActions().at(0); }
  IUpgradeProperty& Health() { return *Upgrades().GetProperty("health"); }
  Entity AddBuilding() {
    return systems->GetWorld().Create().Add<CastleTag>().Add<PlayerTag>().Add<Position>();
  }
  // As the world's system does. Gives the looks that were asked for.
  std::vector<std::string> ServeRequests() {
    std::vector<std::string> asked;
    for (const UpdateCustomSkin& request : TakePosted<UpdateCustomSkin>()) {
      asked.push_back(request.skinAction->RigId());
      request.skinAction->TryUpdateViewAsync({}, looks).Forget();
    }
    return asked;
  }

  SlowLooks looks;
  SkinPlaces places;
};

TEST_F(SkinsTest, AWornSkinCoversTheLookThatUpgradesGiveAlsoAfterARestart) {
  EXPECT_EQ(Look(), "A");
  EXPECT_EQ(Meta().PlayerState().CastlePeopleRigId(), "archers");
  EXPECT_TRUE(Skins().Invoker().IsSelected("default"));
  Skins().ExecuteMethod("b");
  Upgrades().UpgradeCategory("attack", true);
  // Past armor's wait of a second, so look C has arrived underneath and B must still cover it.
  Wait(1.2);
  EXPECT_EQ(Look(), "B");

  Restart();
  EXPECT_EQ(Look(), "B");
  EXPECT_FLOAT_EQ(Health().PercentBuffSum(), 0.1f);
  EXPECT_FLOAT_EQ(Health().AbsBuffSum(), 0.25f);
  EXPECT_EQ(Skin("b").GetBonuses().at(0).percent, 20);
  Skins().ExecuteMethod("b");
  EXPECT_FLOAT_EQ(Health().PercentBuffSum(), 0.1f) << "put on twice, it counts once";

  Skins().ExecuteMethod("default");
  EXPECT_EQ(Look(), "C") << "it was opened last, though it stands first in the file";
  EXPECT_EQ(Meta().PlayerState().TowerRigId().Get(), "tower");
  EXPECT_EQ(Health().PercentBuffSum(), 0);
  Restart();
  EXPECT_EQ(Look(), "C");
  EXPECT_FALSE(save.root["meta_st"]["plyer_stte"].Has("castle_cst_id"));
  EXPECT_EQ(save.root["meta_st"]["open_actions"]["action_items"][0].Write(),
            R"({"key":"armor","array":{"look":{"idRigKey":"C"}}})");
}

TEST_F(SkinsTest, AnOpenedGroupPlaysItsEffectAndWaitsBeforeTheCastleChanges) {
  Skins();
  AddBuilding().Add<MainCastleTag>();
  Upgrades().UpgradeCategory("attack", true);
  // 0.8 falls short of the timer's 1 second and the next 0.4 passes it: the effect comes before
  // the wait, the look only after.
  Wait(0.8);
  EXPECT_THAT(looks.effects, ElementsAre("dust"));
  EXPECT_THAT(ServeRequests(), IsEmpty());
  Wait(0.4);
  EXPECT_THAT(ServeRequests(), ElementsAre("C"));

  // The second change must cancel the token of the first while its own stays live.
  Meta().OpenActions().UpdateLook({}, "health", UpgradeEffectType::AttachedUnit);
  Meta().OpenActions().UpdateLook({}, "health", UpgradeEffectType::AttachedUnit);
  EXPECT_TRUE(looks.defenders.at(0).IsCancelled());
  EXPECT_FALSE(looks.defenders.at(1).IsCancelled());
}

TEST_F(SkinsTest, OfLooksInFlightOnlyTheWantedOneArrives) {
  Skins();
  AddBuilding().Add<MainCastleTag>();
  // These two lack the castle's tag and take the tower's look; the dead one gets no request.
  AddBuilding();
  AddBuilding();
  AddBuilding().Add<DeadTag>();
  Skins().ExecuteMethod("b");
  EXPECT_THAT(ServeRequests(), ElementsAre("B", "B tower", "B tower"));
  Skins().ExecuteMethod("default");
  ServeRequests();
  // With the default worn, the looks of b must answer that they are no longer wanted, though they
  // were asked for first; A may still arrive.
  EXPECT_FALSE(looks.loading.at("B")());
  EXPECT_FALSE(looks.loading.at("B tower")());
  EXPECT_TRUE(looks.loading.at("A")());

  // Slow replaces b before any request is served, so b's are still waiting. Serving them late must
  // not write b's tower look back into the player's state.
  Skins().ExecuteMethod("b");
  Skins().ExecuteMethod("slow");
  EXPECT_THAT(ServeRequests(), ElementsAre("B", "B tower", "B tower")) << "an empty look asks for nothing";
  EXPECT_EQ(Meta().PlayerState().TowerRigId().Get(), "tower") << "a late request brings nothing back";
}

TEST_F(SkinsTest, TakingASkinOffEndsItsWaitAndWhatCameAfter) {
  Skins().ExecuteMethod("slow");
  Wait(1);
  Skins().ExecuteMethod("wheel");
  // Four seconds in all, more than slow's wait of 3: had the timer gone on, the bonus would be
  // there by now.
  Wait(3);
  EXPECT_EQ(Health().PercentBuffSum(), 0);
  Skins().ExecuteMethod("slow");
  Wait(3.2);
  EXPECT_FLOAT_EQ(Health().PercentBuffSum(), -0.1f);
}

TEST_F(SkinsTest, PayingAnswersTheTruthAndAnUnknownSkinChangesNothing) {
  // 700 is enough for b at 500, so the refusals before the purchase have another reason than
  // money.
  Hold(700, 0);
  std::vector<std::string> paid;
  const auto listening = Skins().OnPaySkin().Subscribe([&](const std::string& id) { paid.push_back(id); });
  EXPECT_FALSE(Skins().TryPay("nobody"));
  EXPECT_FALSE(Skins().BuySkin("slow")) << "it is sold in the store";
  EXPECT_FALSE(Skins().Invoker().IsAvailableSelect("b"));
  EXPECT_FALSE(Skins().BuySkin("b")) << "a location locks it";
  Storyline().SetPassedLocation(2, true);
  EXPECT_TRUE(Skins().BuySkin("b"));
  EXPECT_FALSE(Skins().BuySkin("b")) << "he has it";
  // 700 less 500: the refused second purchase takes nothing and is not announced.
  EXPECT_EQ(Gold(), 200);
  EXPECT_THAT(paid, ElementsAre("b"));
  Skins().ExecuteMethod("b");
  Skins().ExecuteMethod("nobody");
  EXPECT_EQ(Look(), "B");

  const CastleSkinReward owned = engine::Read<CastleSkinReward>(engine::Json::Object({{"skin_id", "b"}}));
  const CastleSkinReward other = engine::Read<CastleSkinReward>(engine::Json::Object({{"skin_id", "slow"}}));
  EXPECT_TRUE(BaseRewardExtension::IsReplaceToAlternativeReward(&owned));
  EXPECT_FALSE(BaseRewardExtension::IsReplaceToAlternativeReward(&other));
}

TEST_F(SkinsTest, ASkinThatTheCatalogueLacksForAWhileStaysPaidAndWorn) {
  Skins().TryPay("b");
  Skins().ExecuteMethod("b");
  Restart();
  // A whole run passes with an empty catalogue; what was paid and worn must come through it
  // although no skin there can hold it.
  const auto catalogue = std::exchange(The<SkinCollection>().skins, {});
  Skins();
  Restart();
  The<SkinCollection>().skins = catalogue;
  EXPECT_TRUE(Skin("b").IsPay());
  EXPECT_FLOAT_EQ(Health().PercentBuffSum(), 0.1f);
}

TEST_F(SkinsTest, ProgressUnlocksForGood) {
  Storyline().SetPassedLocation(1, true);
  // Location 1 is one short of what b asks. Each skin shows one text; b's null condition adds
  // none.
  for (const char* id : {"b", "armor", "group"})
    EXPECT_EQ(Skin(id).GetConditionDescription().size(), 1u) << id;
  Storyline().SetPassedLocation(2, true);
  Upgrades().UpgradeCategory("attack", true);
  for (const char* id : {"b", "armor", "group"}) EXPECT_TRUE(Skin(id).IsAvailablePay()) << id;
  // A condition remembers only what it was checked for while reached, which the loop above did; so
  // going back to location 0 does not lock b.
  Storyline().SetPassedLocation(0, true);
  EXPECT_TRUE(Skin("b").IsAvailablePay());
}

TEST_F(SkinsTest, APassHoldsItsSkinUntilItIsTakenOrThePassIsOver) {
  using Rewards = GameCore::Features::BattlePass::RewardsConfig;
  using Reward = GameCore::TrackReward;
  // Without a trigger for its id an ended pass goes on locking, and the last check would fail.
  Config<MainConfig>(R"({ "battle_pass_triggers": [{ "battle_pass_id": 1 }] })");
  FakeBattlePass& pass = liveOps.passes[0];
  // The first stage holds text that is no reward and a skin of another id, so neither counts. The
  // right skin is the alternate reward on the paid track of the second. The stages are set before
  // the first question, as the condition keeps the levels it finds.
  pass.stages = {{.free = Rewards{Reward{0, "no reward"}, Reward{0, R"({"reward_type":10,"skin_id":"b"})"}}},
                 {.paid = Rewards{{}, Reward{0, R"({"reward_type":10,"skin_id":"pass"})"}}}};
  EXPECT_EQ(Skin("pass").GetConditionDescription().at(0).description, "WAITS");
  EXPECT_FALSE(WayTo("pass").IsAvailableAction());

  pass.Set(true);
  EXPECT_EQ(Skin("pass").GetConditionDescription().at(0).description, "RUNS");
  ASSERT_TRUE(WayTo("pass").IsAvailableAction());
  WayTo("pass").ExecuteAction();
  EXPECT_EQ(places.opened, "pass 1 at 1");
  // The free rewards of both levels do not count; the skin stays locked until level 2 is taken as
  // paid.
  pass.taken = {{1, false}, {2, false}};
  EXPECT_FALSE(Skin("pass").IsAvailablePay());
  pass.taken = {{2, true}};
  EXPECT_TRUE(Skin("pass").IsAvailablePay());

  // Nothing is taken now, so it is the end of the pass alone that unlocks.
  pass.taken.clear();
  pass.Set(false);
  EXPECT_TRUE(Skin("pass").IsAvailablePay());
}

TEST_F(SkinsTest, PrizesLeadToWhereTheyAreWon) {
  EXPECT_FALSE(Skin("login").IsAvailablePay()) << "it is too early in the story";
  // Passing location 1 makes the next one 2, where the daily login condition stops being too
  // early.
  Storyline().SetPassedLocation(1, true);
  dailyLogin.ApplyConfigurationPatch(
      R"({"dl_list": [{"id": 3, "rewards": [{}]}, {"id": 4, "rewards": [{}]}]})");
  dailyLogin.TriggerDailyLogin(3);
  EXPECT_TRUE(Skin("login").IsAvailablePay());
  dailyLogin.TriggerDailyLogin(4);
  EXPECT_FALSE(Skin("login").IsAvailablePay());
  WayTo("login").ExecuteAction();
  EXPECT_EQ(places.opened, "login");

  EXPECT_EQ(Skin("versus").GetConditionDescription().at(0).description, "JOIN");
  EXPECT_FALSE(WayTo("versus").IsAvailableAction());
  places.isInClan = true;
  EXPECT_EQ(Skin("versus").GetConditionDescription().at(0).description, "FIGHT");
  EXPECT_TRUE(WayTo("versus").IsAvailableAction());

  // Each is locked as not yet owned. Once paid for, the skin unlocks and offers no way to win it;
  // the wheel offers none at any time.
  for (const char* id : {"login", "versus", "wheel"}) {
    EXPECT_FALSE(Skin(id).IsAvailablePay()) << id;
    Skins().TryPay(id);
    EXPECT_TRUE(Skin(id).IsAvailablePay()) << id;
    EXPECT_FALSE(WayTo(id).IsAvailableAction()) << id;
  }
}

}  // namespace
}  // namespace Tovaru::Game
