/*
 * Tests the offers as a game would use them: catalogues are written as JSON, served by a fake back
 * end, driven by clock events and judged by the starts and ends that are heard. The fixture joins
 * the features and collects those events; Sell writes a catalogue and starts the offers, and
 * TickAt moves the clock and hands over what was heard. PlainGame plays the game's part, with a
 * verdict that a test can set. Some tests call the factory or the verifier directly.
 */
#include <gmock/gmock.h>

#include "engine/data/translations.h"
#include "foundation/testing/fake_analytics.h"
#include "framework/core/feature_config.h"
#include "framework/core/remote_files.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/declare.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/offers/offers_feature.h"
#include "framework/meta/offers/time_triggers.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Offers {
namespace {

using engine::Json;
using testing::ElementsAre;
using Tovaru::Chronometer::TimeModule;

// Serves as the source of files and as the purchaser segment. When the newest text cannot be read
// the included one is used, which the last two tests rely on.
struct Backend final : Feature, IRemoteFiles, PELX::IPurchaserSegment {
  Backend() : Feature(FeatureDependencyType::PELXFiles, "Back end") {}
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
  std::string TextByName(const std::string& name) const override { return name == kFile ? newest : ""; }
  std::string IncludedText(const std::string& name) const override { return name == kFile ? included : ""; }
  PELX::PurchaserType GetPurchaserType() const override { return PELX::PurchaserType::MINNOW; }

  static constexpr const char* kFile = "offers_defaults.json";
  std::string newest, included;
};

// A game with the framework's own triggers, whose items hold one reward. It refuses the offer "unwanted".
struct PlainGame final : IOfferFactory, IOfferLifetimeManager, IOfferActivationVerifier {
  struct Builder final : OfferBuilder {
    std::unique_ptr<Offer> CreateOfferInstance() const override { return std::make_unique<Offer>(); }
  };
  struct Rewards final : IOfferRewardFactory {
    std::unique_ptr<IOfferReward> Create(const Json&) const override {
      return std::make_unique<IOfferReward>();
    }
  };
  std::unique_ptr<Offer> Create(const Json& data) const override {
    return Builder().FromData(data).WithTriggerFactory(&triggers).WithRewardFactory(&rewards).Build();
  }
  OfferActivationCheckResult CanActivateOffer(const Offer& offer,
                                              const OfferProviderCollection&) const override {
    // An empty reason means that the offer may start.
    return {offer.Id == "unwanted" ? "Unwanted" : ""};
  }
  LifetimeCommand CheckActivation(const Offer&, const OfferActivation&) override { return {verdict}; }
  LifetimeCommand ProcessEvent(const OfferLifetimeEvent&, const Offer&, const OfferActivation&) override {
    return {verdict};
  }

  OfferTriggerFactory triggers;
  Rewards rewards;
  // With None the framework's own rules decide, such as running out after the duration. Stop ends
  // the runs that are checked.
  LifetimeCommandType verdict = LifetimeCommandType::None;
};

// One that starts at every tick and lasts ten seconds, unless it says otherwise.
Json AnOffer(const char* id, const char* changes = "{}") {
  // A total time of 0 has been reached at any tick, so this trigger fires each time.
  Json offer = Json::Parse(R"({"name": "JUST_NOW", "description": "JUST_NOW", "duration": 10,
    "triggers": [{"type": 3, "total_time": 0}], "items": [{"offer_name": "pack", "reward": 1}]})");
  offer.Set("id", id);
  const Json changed = Json::Parse(changes);
  // Replaces whole top-level fields: a change to "items" drops the standard item. It comes after
  // the id is set, so a change may also give another id.
  for (const auto& [name, value] : changed.AsObject()) offer.Set(name, value);
  return offer;
}

class OffersEngineTest : public FeatureTest {
 protected:
  OffersEngineTest() {
    // The offers' name and description need a text, or the verifier refuses them for want of
    // localization.
    The<engine::Translations>().Load({"framework"});
    DeclareLocalization();
    Add<Localization::LocalizationFeature>(
        GCConfig::FromContent().Read<Localization::LocalizationFeatureConfig>("localization"));
    auto& core = Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
    Start();
    core.ConnectWithGame(&game, &analytics);
    const std::pair<const OfferEvent*, std::string> all[]{{&offers.OfferActivated(), "+"},
                                                          {&offers.OfferExpired(), "expired "},
                                                          {&offers.OfferStopped(), "stopped "},
                                                          {&offers.OfferPurchased(), "bought "}};
    for (const auto& each : all) {
      // The word is copied into the handler, as the table goes away with the constructor.
      bag += each.first->Subscribe([this, word = each.second](const OfferActivation& run, const Offer*) {
        heard.push_back(word + run.Id);
      });
    }
  }

  // The catalogue is written out as text, so it takes the same way through reading as a real file.
  void Sell(std::initializer_list<Json> catalogue) {
    backend.newest = Json::Object({{"offers", Json::List(catalogue)},
                                   {"iaps", Json::Parse(R"([{"name": "pack", "iap": "pack", "discount": 0.5,
                                               "equivalent": 2, "default_price": "$1.99"}])")}})
                         .Write();
    Begin();
  }
  // Apart from Sell, so that a test can set the texts itself or expect the start to throw.
  void Begin() {
    offers.Initialize({.OfferFactory = rules, .LifetimeManager = rules, .ActivationVerifier = &rules});
  }
  // Moves the clock itself, which the verifier asks for the present time; an event only carries
  // its own times.
  static void SetTime(int64_t total) { The<TimeModule>().FromJson(Json::Object({{"tt", total}})); }
  // Sends the two events in the order of the storage's own tick, without a running clock. The list
  // is emptied on return, so the next call reports only what came after this one.
  std::vector<std::string> TickAt(int64_t total) {
    SetTime(total);
    offers.RegisterLifetimeEvent(TickLifetimeEvent(0, total));
    offers.RegisterTriggerEvent(TickTriggerEvent(0, total));
    return std::exchange(heard, {});
  }

  // The back end and the offers are added while the members are set up, before the constructor's
  // body calls Start.
  Backend& backend = Add<Backend>();
  OffersFeature& offers = Add<OffersFeature>();
  PlainGame rules;
  Adapters::FakeAnalytics analytics;
  std::vector<std::string> heard;
  // Last, so that the subscriptions go before the list they write to.
  engine::Bag bag;
};

TEST_F(OffersEngineTest, ReadsAnOffer) {
  const auto offer =
      rules.Create(AnOffer("a", R"({"type": "mIXED", "regions": ["RU", "", "RU"], "fallback_offers": [
    {"offer_id": "two", "reasons": ["Any", "WrongRegion"]}, {"offer_id": "any"}, {"offer_id": "exact", "reasons": ["Mine"]}],
    "items": [{"user_type": 1, "reward": 1, "hard_price": 0}, {"user_type": 1, "reward": 2}, {"user_type": 6}]})"));
  EXPECT_EQ(offer->Type, OfferType::Mixed);
  // The empty region and the repeated one are dropped.
  EXPECT_THAT(offer->Regions(), ElementsAre("RU"));
  EXPECT_FALSE(offer->AwaitSecondsFromPrevious);
  // Two items are for user type 1 and the first is kept; its price of 0 still counts as a price.
  EXPECT_TRUE(offer->GetItemByUserType(OfferUserType::Newbie)->HasHardPrice());
  EXPECT_FALSE(offer->GetItemByUserType(OfferUserType::Whale));
  // An entry that names the reason wins. "Other" is named by none and goes to the entry without
  // reasons, not to "two", although that lists "Any" and stands first.
  EXPECT_EQ(offer->GetFallbackForReason("Mine")->OfferId, "exact");
  EXPECT_EQ(offer->GetFallbackForReason("WrongRegion")->OfferId, "two");
  EXPECT_EQ(offer->GetFallbackForReason("Other")->OfferId, "any");

  // Android is 1, iOS 2 and standalone 4, so the third case gives 1 + 2 = 3 and the fourth 2 + 4 =
  // 6. A list with no known platform means all of them, 7.
  const std::pair<const char*, int32_t> platforms[]{{"[]", 7},
                                                    {R"(["None", "", "Toaster"])", 7},
                                                    {R"(["android", "IOS"])", 3},
                                                    {R"(["ios, standalone"])", 6},
                                                    {R"(["4"])", 4}};
  for (const auto& [list, flags] : platforms)
    EXPECT_EQ(int32_t(rules.Create(Json::Object({{"platforms", Json::Parse(list)}}))->PlatformTypes), flags)
        << list;
}

TEST_F(OffersEngineTest, TheClocksTriggersFireAndAreWrittenBack) {
  // The season runs from second 100 to second 200, both included.
  const std::string season =
      R"({"type":1,"start_date_time":"1970-01-01 00:01:40Z","end_date_time":"1970-01-01 00:03:20Z"})";
  const std::string away = R"({"type":2,"offline_time":60})", played = R"({"type":3,"total_time":5})";
  const std::string both = R"({"type":10,"inner":[)" + season + "," + played + "]}";
  // A tick holds the actual time and then the total time. The season looks at the first, so 99 and
  // 201 miss it; the played time looks at the second, so 4 misses it.
  const TickTriggerEvent early(99, 5), first(100, 4), last(200, 5), late(201, 5);
  // The seconds away come first here. An offline event is also a tick, so the season fires for
  // "soon" at 150 and the played time at 9, while 59 seconds away are one too few.
  const OfflineTimeTriggerEvent soon(59, 150, 9), later(60, 0, 0);
  // One mark for each event in the order of the loop below. A composite fires only when all its
  // inner triggers do, and an empty one does not fire.
  const std::pair<std::string, const char*> cases[]{{season, ".xx.x."},
                                                    {away, ".....x"},
                                                    {played, "x.xxx."},
                                                    {both, "..x.x."},
                                                    {R"({"type":10,"inner":[]})", "......"}};
  for (const auto& [text, fires] : cases) {
    const auto trigger = rules.triggers.Create(Json::Parse(text));
    std::string fired;
    for (const TickTriggerEvent* event :
         std::initializer_list<const TickTriggerEvent*>{&early, &first, &last, &late, &soon, &later})
      fired += trigger->TriggersOnEvent(*event) ? 'x' : '.';
    EXPECT_EQ(fired, fires) << text;
    EXPECT_EQ(trigger->ToJson().Write(), text);
  }
  // No trigger comes from a missing type, an unknown one, a season without a start or a composite
  // without its list.
  for (const char* text :
       {"{}", R"({"type": 13})", R"({"type": 1, "end_date_time": "2030-01-01"})", R"({"type": 10})"})
    EXPECT_FALSE(rules.triggers.Create(Json::Parse(text))) << text;
  // The season ends at 200, so an offer started at 170 lasts 30 seconds and not the 5 it asks for.
  EXPECT_EQ(rules.Create(Json::Parse(R"({"duration": 5, "triggers": [)" + season + "]}"))
                ->CalculateOfferDuration(170),
            30);
}

TEST_F(OffersEngineTest, EachGameSecondOffersRunOutFirstAndThenStart) {
  Sell({AnOffer("a"), AnOffer("endless", R"({"duration_on": false})")});
  The<TimeModule>().Start({});
  SetTime(99);
  // Eleven ticks, from 100 to 110. The run of "a" started at 100 lasts 10 seconds, so at 110 it
  // expires and starts anew.
  Wait(11.5);
  EXPECT_THAT(heard, ElementsAre("+a", "+endless", "expired a", "+a"));
  const Json saved = offers.GenerateSaveData();
  // The new run of "a" was added behind "endless", which has been running since 100.
  EXPECT_EQ(saved["actvtns"][1].Write(),
            R"({"id":"a","strt_tm":110,"drtn_on":true,"drtn":10,"usr_tp":4,"vw_cnt":0})");
  EXPECT_EQ(saved["actvtn_hstrs"][0].Write(),
            R"({"id":"a","actvtn_cnt":2,"vw_cnt":0,"prchs_cnt":0,"rcnt_end_tm":110})");
}

TEST_F(OffersEngineTest, TheHistoryKeepsAnOfferFromComingBack) {
  Sell({AnOffer("waits", R"({"time_between_offers": 60})"),
        AnOffer("once", R"({"one_time_activation": true})"),
        AnOffer("sold", R"({"one_time_purchase": true})")});
  TickAt(490);
  // The runs from 490 end after 10 seconds. Only "sold" comes back: it has not been bought yet,
  // "waits" must wait and "once" has had its turn.
  EXPECT_THAT(TickAt(500), ElementsAre("expired waits", "expired once", "expired sold", "+sold"));
  offers.RegisterPurchase("sold");
  // 560 - 500 is 60, which is not yet more than the wait. "sold" has been bought and stays away.
  EXPECT_THAT(TickAt(560), ElementsAre("bought sold"));
  EXPECT_THAT(TickAt(561), ElementsAre("+waits"));
}

TEST_F(OffersEngineTest, TheLastReasonChoosesTheFallback) {
  // From the second case to the sixth, an offer breaks two rules, and the one that the verifier
  // checks first must give the reason.
  const std::pair<const char*, const char*> cases[]{
      {R"({"platforms": ["IOS"]})", "WrongPlatform"},
      {R"({"platforms": ["IOS"], "items": [{"user_type": 6, "reward": 1}]})", "WrongUserType"},
      {R"({"items": [], "regions": ["XX"]})", "WrongRegion"},
      {R"({"regions": ["XX"], "description": "NO_SUCH_TEXT"})", "NoLocalization"},
      {R"({"id": "running", "name": ""})", "AlreadyActivated"},
      {R"({"id": "running", "one_time_activation": true})", "PreviouslyActivated"},
      {R"({"id": "unwanted"})", "Unwanted"},
      {"{}", ""}};
  Sell({AnOffer("running")});
  TickAt(0);
  // The feature's events do not tell the reason, so the test asks a verifier of its own over the
  // same storage.
  const OfferProviderCollection providers(&backend);
  const OfferActivationVerifier verifier(offers.Storage(), &rules, providers,
                                         FindThe<Localization::LocalizationFeature>());
  for (const auto& [changes, reason] : cases)
    EXPECT_EQ(verifier.CanActivateOffer(*rules.Create(AnOffer("a", changes))).FailReason, reason);
}

TEST_F(OffersEngineTest, FallbacksAreFollowedUntilOneStartsOrTheyGoInACircle) {
  // Only "unwanted" has a trigger. The game refuses it, "abroad" is in the wrong region, and so
  // "spare" starts.
  Sell({AnOffer("unwanted", R"({"fallback_offers": [{"offer_id": "abroad", "reasons": ["Unwanted"]}]})"),
        AnOffer("abroad",
                R"({"triggers": [], "regions": ["XX"], "fallback_offers": [{"offer_id": "spare"}]})"),
        AnOffer("spare", R"({"triggers": [], "fallback_offers": [{"offer_id": "unwanted"}]})")});
  EXPECT_THAT(TickAt(0), ElementsAre("+spare"));
  // Now "spare" is already running and points back to "unwanted", which has been tried, so nothing
  // starts.
  EXPECT_THAT(TickAt(1), ElementsAre());
}

TEST_F(OffersEngineTest, ViewsAndPurchasesAreReportedAndClosingEndsOnlyWhatAsksForIt) {
  Sell({AnOffer("a"), AnOffer("shy", R"({"end_on_close": true})")});
  // 86400 seconds are one whole day, hence the day "1" in the report.
  TickAt(86400);
  ViewOfferLifetimeEvent view("a");
  view.AddEventProperty("session", "mine");
  offers.RegisterLifetimeEvent(view);
  EXPECT_EQ(
      analytics.last.Write(),
      R"({"a":{"purchase_kind":"MINNOW","session":"mine","day":"1","view_count":"1","activation_count":"1","purchase_count":"0"}})");
  // Both are closed, but only "shy" asks to end on it.
  for (const char* id : {"a", "shy"}) offers.RegisterLifetimeEvent(CloseOfferLifetimeEvent(id));
  SetTime(86407);
  // The first purchase ends the run, so the second finds none and is neither heard nor reported
  // again.
  for (int times = 0; times < 2; ++times) offers.RegisterLifetimeEvent(PurchaseLifetimeEvent("a"));
  EXPECT_THAT(heard, ElementsAre("stopped shy", "bought a"));
  EXPECT_EQ(analytics.names, "offer_view offer_purchase ");
  // Bought at 86407 after a start at 86400, which makes 7 seconds.
  EXPECT_EQ(analytics.last["a"]["purchase_time"].Text(), "7");
}

TEST_F(OffersEngineTest, AnOfferThatAListenerHasEndedDoesNotEndAgain) {
  Sell({AnOffer("a"), AnOffer("b")});
  TickAt(0);
  // Stopping "a" makes this listener buy "b" while the refresh still has "b" ahead in its copy of
  // the runs.
  bag += offers.OfferStopped().Subscribe([this](auto&, auto*) { offers.RegisterPurchase("b"); });
  rules.verdict = LifetimeCommandType::Stop;
  offers.RefreshActivations();
  // No "stopped b" follows, although the verdict is still Stop when its turn comes.
  EXPECT_THAT(heard, ElementsAre("stopped a", "bought b"));
}

TEST_F(OffersEngineTest, TheStartStopsOldRunsAndThoseWithoutAnOffer) {
  // The save has no version, so the start migrates it.
  offers.PrepareFromSave(Json::Parse(R"({"actvtns": [{"id": "gone"}, {"id": "a"}, {"id": "endless"}]})"));
  Sell({AnOffer("a"), 7, AnOffer("bad", R"({"triggers": [{"type": 1, "start_date_time": "soon"}]})"),
        AnOffer("eternal", R"({"duration": 9e18})"), AnOffer("endless", R"({"duration_on": false})")});
  // The migration stops "a", which has a duration. It finds no offer for "gone" and leaves that to
  // a later step, and "endless" runs on as it has no time limit.
  EXPECT_THAT(heard, ElementsAre("stopped a", "stopped gone"));
  // "a" and "endless" remain; the bare 7, "bad" and "eternal" each cost only themselves.
  EXPECT_EQ(offers.Storage().Offers().size(), 2u);
  EXPECT_TRUE(HasLogged("Element 2 of \"offers\" is left out"));
  EXPECT_EQ(offers.GenerateSaveData()["vrsn"].AsInt(), 1);
  // "endless" is the one run left, and its item leads to the store item "pack".
  const OfferShopItem* item = offers.Storage().FindShopItemByActivation(offers.Storage().Activations().at(0));
  EXPECT_EQ(item->Discount, 0.5f);
  // The id comes from the core defaults feature; the storage would put "1" only for an empty one.
  EXPECT_EQ(item->Payload.PlayerId, "player");
}

TEST_F(OffersEngineTest, AMistakeInTheGamesOwnFileEndsTheStartAndLeavesTheSaveAsItIs) {
  offers.PrepareFromSave(Json::Parse(R"({"vrsn": 1, "actvtns": [{"id": "a", "drtn_on": true}]})"));
  const Json before = offers.GenerateSaveData();
  backend.newest = "<html>";
  // The misspelt field is a mistake in the included file, which is checked strictly.
  backend.included = R"({"offers": [{"id": "a", "duraton": 5}]})";
  EXPECT_THROW(Begin(), std::runtime_error);
  // The configuration is read before the storage's Initialize is entered, so the throw comes
  // before the saved run is touched.
  EXPECT_EQ(offers.GenerateSaveData(), before);
}

TEST_F(OffersEngineTest, OnlyTheFirstPatchThatFitsChangesTheFile) {
  backend.newest = "[";
  // Without an "iaps" list the offers start all the same.
  backend.included = Json::Object({{"offers", Json::List({AnOffer("a")})}}).Write();
  // There is no sixth offer, so the first patch does not fit. The second turns "a" into "b", and
  // the third comes too late.
  for (const std::string path : {"/offers/5/id", "/offers/0/id", "/offers/0/name"})
    offers.ApplyConfigurationPatch(R"([{"op": "replace", "value": "b", "path": ")" + path + "\"}]");
  Begin();
  // Had the third patch counted, the name would be "b", for which there is no text, and nothing
  // would start.
  EXPECT_THAT(TickAt(0), ElementsAre("+b"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Offers
