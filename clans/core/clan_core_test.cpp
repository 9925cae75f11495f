/*
 * Runs the clan core against a server whose answers and data the tests can change, and checks what
 * is sent, what the state says and what is paid. ClanConnectionTest looks at single commands;
 * ClansTest runs whole operations, and WarehouseTest and StickersTest build on it. Parameters,
 * switches and the save are set before Begin, which creates the core's modules. Answers are held,
 * replaced or refused by command, which puts lost replies and overtaking requests into a fixed
 * order. Notes written by events show who hears of something first.
 */
#include "clans/core/analytics.h"
#include "clans/core/clan_cache.h"
#include "clans/core/extensions.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/pings.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "clans/core/server/commands.h"
#include "clans/core/services.h"
#include "clans/testing/clan_testing.h"
#include "engine/core/text.h"
#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "foundation/base/security.h"
#include "framework/alerts/notices.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/localization/localization_feature.h"
#include "services/clans/commands.h"

using engine::Answers;
using engine::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Tovaru::Clans {
namespace {

// ---- The connection ----

class ClanConnectionTest : public ClanCoreTest {
 protected:
  // Starting the core may send requests of its own; taking them away leaves a test with what it
  // sends itself.
  ClanConnectionTest() {
    Begin();
    clans.TakeSent();
  }
  // It answers whatever it is sent, and keeps that.
  void Listen(const std::string& command) {
    The<services::Server>().Add("/clans/" + command, [this](const services::Request& request) {
      // Made anew for every request, so form holds the latest one, with its fields in the order in
      // which they were sent.
      form = Json::Object();
      for (const auto& [name, value] : request.fields) form.Set(name, value);
      return Json::Object();
    });
  }
  std::string Names() const {
    std::string names;
    // Puts a blank after each name, the last one too, which is why the expected texts end in a
    // blank.
    for (const auto& field : form.AsObject()) names += field.name + " ";
    return names;
  }
  ServerConnection& Connection() { return core->Connection(); }
  Json form;
};

// Compares both directions. Each command of the client must have a route, and equal counts show
// that the server has no route the client does not know.
TEST_F(ClanConnectionTest, KnowsTheCommandsOfTheServerAndWhichAreSigned) {
  auto routes = The<services::Server>().Routes();
  // The server also answers for other services, whose routes would spoil the count.
  std::erase_if(routes, [](auto& route) { return !route.first.starts_with("/clans/"); });
  EXPECT_EQ(routes.size(), AllCommands().size());
  for (const Command& command : AllCommands()) {
    const std::string path = "/clans/" + std::string(command.path);
    ASSERT_TRUE(routes.contains(path)) << path;
    // Both sides must agree on signing: a key on one side alone would make the server refuse the
    // command or the client sign for nothing.
    EXPECT_EQ(bool(routes[path].key), command.signature != Command::Signature::None) << path;
  }
}

TEST_F(ClanConnectionTest, SignsWithThePlayersKeyOnlyWhatIsHisOwn) {
  The<engine::Settings>().Set("clan_server_secret", "s3cret");
  game.playerKey = "pk";
  // Reads rand_key from the last request, so each expectation has to stand right after the request
  // it is about.
  auto digestOf = [this](const std::string& text, const std::string& key) {
    using namespace Utils::Security;
    return GetMD5Hash(text + form["rand_key"].Text() + key + "s3cret", MD5Format::Lower);
  };
  for (const char* command : {"clan/update", "clan-user/view", "clan-user/update-score"}) Listen(command);
  Await(Connection().UpdateClan(ClanEdit("42"), std::make_shared<Clan>("77")));
  // The signed text is the clan's id followed by the player's: 77 and 42 give 7742.
  EXPECT_EQ(form["key"].Text(), digestOf("7742", "pk"));
  Await(Connection().GetClanUser("42", "42"));
  EXPECT_EQ(form["key"].Text(), digestOf("42", "pk"));
  // Player 42 asks about 43. The record is not his own, so his key is left out of the digest and
  // an empty text stands in its place.
  Await(Connection().GetClanUser("43", "42"));
  EXPECT_EQ(form["key"].Text(), digestOf("43", ""));

  // Large numbers must be written out: 2e6 has to arrive as 2000000 in the field and in the signed
  // text. 9007199254740993 is 2^53 + 1, which a double would round to an even neighbour, so the
  // spheres may not pass through one.
  Await(Connection().UpdateScore("42", "77", 2e6, 9007199254740993, 0, Json::Object({{"extra", 0.5}})));
  EXPECT_EQ(form["key"].Text(), digestOf("42772000000", "pk"));
  EXPECT_EQ(form["score"].Text(), "2000000");
  EXPECT_EQ(form["spheres_count"].Text(), "9007199254740993");
  EXPECT_THAT(Names(), testing::StartsWith("extra player_id "));
  EXPECT_FALSE(HasLogged("s3cret"));
}

TEST_F(ClanConnectionTest, LeavesOutWhatIsAbsent) {
  for (const char* command : {"battle/finish", "clan/search", "clan/get-timeline", "events/check-reward"})
    Listen(command);
  // A score of -1 stands for none and its field is not sent, while the 0 further down is a real
  // score and is.
  Await(Connection().VersusEventBattleFinish("42", "b", true, 1, -1));
  EXPECT_EQ(Names(), "rand_key key player_id point_id result energy_decreased battle_id os app_version rev ");
  // Joined to one text, point_id 0 and result 1 read 01.
  EXPECT_EQ(form["point_id"].Text() + form["result"].Text(), "01");
  Await(Connection().VersusEventBattleFinish("42", "b", false, 1, 0));
  EXPECT_EQ(form["score"].Text(), "0");

  // An empty search sends its four basic fields and no filter for anything else.
  Await(Connection().SearchClan({}, 5, 1));
  EXPECT_EQ(Names(), "search country public page os app_version rev ");
  Await(Connection().GetTimeline("42", "7", {{ClanChatFeedItemType::ResourceRequest, 1}}, 2));
  EXPECT_EQ(Names(),
            "player_id clan_id page filter[0][type] filter[0][state] rand_key key os app_version rev ");
  // Listen answers with an empty object. That says nothing of a reward already taken, so the check
  // comes out true.
  EXPECT_TRUE(Await(Connection().CheckEventsReward(3, "42")).Result) << "it has not been taken";
  EXPECT_EQ(Names(), "player_id event_id os app_version rev rand_key key ");
}

// Result() without Await works only on an outcome that has already finished, so these lines also
// prove that no request is on its way. An absent id is a failure, but an empty list succeeds, for
// there is nothing to ask about.
TEST_F(ClanConnectionTest, AnswersAtOnceWhenThereIsNothingToSend) {
  EXPECT_EQ(Connection().LeaveClan("42", "").Result().ErrorMessage, "No required data");
  EXPECT_EQ(Connection().LevelUpPerk("42", -1).Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(Connection().UpdateClan({}, nullptr).Result().ErrorMessage, "Incorrect input data");
  EXPECT_EQ(Connection().GetVersusEventInfo("").Result().ErrorMessage, "Player's ID is 'null'");
  EXPECT_TRUE(Connection().GetClans({}).Result().Success());
  EXPECT_TRUE(Connection().GetUserPerksInfo({}).Result().Success());
  EXPECT_TRUE(Connection().GetClanShortDataByPlayerIds({}).Result().Success());
  // Gives a request that was started by mistake the time to show up before the list is read.
  clans.Settle();
  EXPECT_THAT(clans.TakeSent(), IsEmpty());
}

TEST_F(ClanConnectionTest, ANoIsAnAnswerUnlessARecordIsNeeded) {
  // The word comes as text and in capitals, and still has to be read as false. The call succeeds,
  // because the server did answer; only its Result is false.
  Respond("clan/delete", R"({"successful": "FALSE"})");
  const AsyncResultOf<bool> deleted = Await(Connection().DeleteClan("7", "42"));
  EXPECT_TRUE(deleted.Success() && !deleted.Result);

  const auto clan = std::make_shared<Clan>("7");
  // Here the caller needs the updated record. With a "no" the record beside it is not used, so the
  // call fails and the title stays empty.
  Respond("clan/update", R"({"successful": false, "updated_clan": {"title": "New"}})");
  EXPECT_EQ(Await(Connection().UpdateClan(ClanEdit("42"), clan)).ErrorMessage, "Parse server answer error");
  EXPECT_EQ(clan->Title, "");
  // An answer without a list is no empty list: the caller could not tell it from a clan that
  // nobody wants to join.
  Respond("clan/incoming-players", "{}");
  EXPECT_FALSE(Await(Connection().GetIncomingPlayers("42", clan)).Success());
}

// Checks the two sides against each other without prepared answers, so a field or a signature that
// they understand differently shows as a failure.
TEST_F(ClanConnectionTest, TheServerAcceptsWhatTheEventsSend) {
  // The commands of the events are sent as a clan member.
  clans.Join();
  const std::string id = game.playerId;
  EXPECT_TRUE(Await(Connection().GetVersusEventInfo(id)).Result["info"].IsObject());
  EXPECT_TRUE(Await(Connection().VersusEventBattleStart(id, "b1", true)).Result["energy"].IsObject());
  EXPECT_TRUE(Await(Connection().VersusEventBattleFinish(id, "b1", true, 1, 1)).Success());
  EXPECT_TRUE(Await(Connection().VersusEventBuyEnergy(id)).Success());
  EXPECT_TRUE(Await(Connection().GetEventsInfo(id)).Success());
  // These have nothing to give yet. Only what is rightly signed reaches its command.
  Await(Connection().VersusEventGrabReward(id));
  Await(Connection().CheckEventsReward(1, id));
  Await(Connection().SubmitEventsReward(1, id, ""));
  Await(Connection().GetBattleInfo(1));
  Await(Connection().GetBattleTopUsers(1));
  Await(Connection().GrabBattleReward(id, 1));
  // The outcomes above are ignored on purpose. What matters is that each command was sent exactly
  // once.
  for (const char* command :
       {"battle/grab-reward", "events/check-reward", "events/event-reward", "clan-user/battle-info",
        "clan-user/battle-top-users", "clan-user/grab-battle-reward"})
    EXPECT_EQ(clans.CountSent(command), 1u) << command;
}

// ---- Validation ----

// Stands where the modules of badges and events do, and notes what it is told.
struct NotingModule final : ClanModule, IPlayerBadges, IClanEvents {
  // Holds a reference to the fixture's text, so notes of the module and of the events land in one
  // sequence that can be compared as a whole.
  explicit NotingModule(std::string& notes) : notes(notes) {}
  // The section of the save that belongs to this module; when a save contains it, FromJson notes
  // "read".
  std::string SaveKey() const override { return "plrbdgs"; }
  Json ToJson() const override { return Json::Object(); }
  void FromJson(const Json&) override { notes += "read "; }
  void OnGameConnected() override { notes += "connected "; }
  void UpdateTotalMessagesBadgeProgress() override { notes += "message "; }
  void UpdateClanCreatedBadgeProgress() override { notes += "created "; }
  void UpdateBecameModeratorBadgeProgress() override { notes += "role "; }
  void UpdateRequestBadgeProgress() override { notes += "asked "; }
  void UpdateRequestAnswerBadgeProgress() override { notes += "gave "; }
  void UpdatePerksXpGainProgress(int64_t) override { notes += "spheres "; }
  AddressableSprites::AddressableSprite GetLargeBadgeIcon(const NewPlayerBadgeAlert&) const override {
    return {};
  }
  std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const override { return badge.BadgeId; }
  void ShowPlayerWithBadge(engine::Object&, const NewPlayerBadgeAlert&) override { notes += "plate "; }
  void SetActiveBadge(const std::string&, int32_t) override { notes += "worn "; }
  const engine::Event<>& OnBadgesUpdate() const override { return updated; }
  const GameCore::Adapters::IBadgeDataContainer& BadgeDataContainer() const override {
    throw std::logic_error("The core shows no badges");
  }
  void UpdateBattleData(int64_t, int64_t, bool) override { notes += "battle "; }
  void OnClanLeaved() override { notes += "left "; }
  std::string& notes;
  engine::EventSource<> updated;
};

class ClansTest : public ClanCoreTest {
 protected:
  ClansTest() {
    // Has to be set before Begin, because the factory is looked up when the modules are created.
    // It is given as the badge module alone, yet "battle" is noted too, since the core finds
    // IClanEvents by its type.
    The<ClanExtensions>().playerBadges = [this](ClanCore&) { return std::make_unique<NotingModule>(notes); };
  }
  template <class... Args>
  void Note(const engine::Event<Args...>& event, std::string word) {
    // The bag keeps the subscription alive until the fixture goes. The word is copied, as the
    // event may fire long after this call has returned.
    bag += event.Subscribe([this, word](Args...) { notes += word + " "; });
  }
  // Waits like any caller of the operation. Where "done" or "failed" stands among the notes
  // therefore tells which events come before the caller goes on and which after.
  static engine::Task<> NoteEnd(Outcome work, std::string* notes) {
    const AsyncResult result = co_await work;
    *notes += result.Success() ? "done " : "failed ";
  }
  std::string NotesOf(Outcome work) {
    // Drops what the preparation has noted, so the text begins with this operation.
    notes.clear();
    Await(NoteEnd(std::move(work), &notes));
    return notes;
  }
  void WaitUntilHeld(const char* command, size_t count = 1) {
    // Once the server holds the request, the test knows that it was really sent and can let
    // something else happen before the answer.
    driver.WaitUntil([&] { return answers.Held(command) == count; }, command);
  }
  ClanEdit Form(std::string title) const {
    // Serves founding as well as changing: without a clan the pointer is null and the form starts
    // empty, otherwise it starts from the present clan.
    ClanEdit edit(game.playerId, State().Clan().get());
    edit.Title = std::move(title);
    edit.Country = "us";
    return edit;
  }
  std::string notes;
};

// Being registered comes from the save or from a first validation, and here there is neither.
// ConnectWithGame therefore leaves out Begin, and the state stays uninitialized.
TEST_F(ClansTest, NothingIsAskedForOneWhoIsNotRegistered) {
  Begin();
  clans.Settle();
  EXPECT_EQ(clans.CountSent("clan-user/view"), 0u);
  EXPECT_FALSE(State().Initialized());
}

TEST_F(ClansTest, AMembersStartAsksInOrder) {
  // The seeded player 1003 gets the key that the game signs with; otherwise the server would not
  // accept requests made in his name.
  The<services::Server>().Transact([&](services::Database& db) {
    db.Run("UPDATE players SET private_key = ? WHERE id = '1003'", game.playerKey);
  });
  game.playerId = "1003";
  // The registered flag is what makes the core validate by itself at the start; the empty badge
  // section makes the noting module read something.
  saved = Json::Parse(R"({"rgstrd": true, "lst_msg_id": 12, "plrbdgs": {}})");
  // Perks and the warehouse would send requests of their own in between, and the order could not
  // be compared.
  config.configuration.modulesConfig.perksModuleEnable = false;
  config.configuration.modulesConfig.warehouseModuleEnable = false;
  Begin();
  clans.Settle();
  std::vector<std::string> sent = clans.TakeSent();
  // Questions for the time are no part of the order that is checked.
  std::erase_if(sent, [](auto& path) { return path.ends_with("gettime"); });
  EXPECT_THAT(sent, ElementsAre("clan-user/view", "clan/view", HasSubstr("player/"), "clan-user/main-info",
                                "clan-user/update-score"));
  // The save is read before the game connects, and both come before the first validation, which
  // tells of the battle and then of the role.
  EXPECT_EQ(notes, "read connected battle role ");
  EXPECT_TRUE(State().Validated() && State().IsUserClan(SeededClan::Open));
  EXPECT_EQ(State().ProfileCache()->GetCachedPlayer("1001")->Nickname(), "IronOak");
  EXPECT_TRUE(core->FullStateInitialize().Result().Success()) << "at once";
}

TEST_F(ClansTest, AValidationTellsInOrder) {
  Begin();
  // The clan is not public, so Ann comes in as an applicant. That makes the one join request
  // counted at the end.
  clans.Found("Keep", false);
  clans.AddMember("Ann");
  Respond("clan-user/main-info", R"({"unread": 2, "unread_chat_count": 777, "events": {"a": 1}})");
  Note(State().OnJoinRequestsCountChanged(), "requests");
  Note(State().OnClanChanged(), "clan");
  Note(State().OnGlobalChatNewMessagesCountChanged(), "global");
  Note(State().OnNewMessagesCountChanged(), "unread");
  Note(State().OnEventsUpdated(), "events");
  Note(State().PerksStorage()->ScoreValidated(), "score");
  // Makes the score count as unconfirmed, so the next upload has something to tell.
  State().PerksStorage()->InvalidateScore();
  // The validations before have already uploaded the score. After 31 seconds an Important upload
  // is allowed again; without this the last note would not come.
  PassTime(31);
  // The clan is set before the counters, and the role comes last in the update. "score" stands
  // after "done", because the upload starts when the caller has already gone on.
  EXPECT_EQ(NotesOf(core->Validate()), "requests clan battle global unread events role done score ");
  EXPECT_EQ(State().JoinRequestsCount(), 1);
}

TEST_F(ClansTest, AFailedValidationChangesNothingUnlessOnlyProfilesAreMissing) {
  Begin();
  clans.Join();
  const ClanPtr known = State().Clan();
  // The three questions in the order in which a validation asks them. Each round breaks off one
  // step later, so even after two good answers nothing may have been written.
  for (const char* command : {"clan-user/view", "clan/view", "clan-user/main-info"}) {
    Refuse(command, 7);
    EXPECT_EQ(Await(core->Validate()).ErrorCode, 7) << command;
    EXPECT_EQ(State().Clan(), known);
  }
  clans.AddMember("Ann");
  // Missing profiles are logged and nothing more. The clan is replaced as usual, and its list has
  // grown by Ann.
  Refuse("player/getByIds", 500);
  EXPECT_TRUE(Await(core->Validate()).Success());
  EXPECT_TRUE(HasLogged("ValidateClanUsers: 500"));
  EXPECT_EQ(State().Clan()->Users().size(), known->Users().size() + 1);
}

TEST_F(ClansTest, AValidationFromBeforeALeaveDoesNotBringTheClanBack) {
  config.configuration.modulesConfig.perksModuleEnable = false;
  Begin();
  clans.Join();
  // The last question of the round is held, so the answers before it still say that he is a
  // member.
  answers.Hold("clan-user/main-info");
  const Outcome validation = core->Validate();
  WaitUntilHeld("clan-user/main-info");
  ASSERT_TRUE(Await(core->LeaveClan()).Success());
  // Subscribed before the old answers arrive, so the old clan may not come back even for a moment,
  // which the final status alone would not show.
  bag += State().OnClanChanged().Subscribe([](const ClanPtr& clan) { EXPECT_EQ(clan, nullptr); });
  answers.Restore("clan-user/main-info");
  // The leave has changed the membership count, so the validation asks a second round and succeeds
  // with its answers.
  EXPECT_TRUE(Await(validation).Success());
  EXPECT_EQ(State().UserStatus(), UserStatus::Left);
}

TEST_F(ClansTest, AValidationFromBeforeAJoinDoesNotTakeTheClanAway) {
  Begin();
  clans.Validate();
  // The validation asks first, when he has no clan yet. If that answer were used after the join,
  // it would take the new clan away.
  answers.Hold("clan-user/view");
  const Outcome validation = core->Validate();
  const Outcome joining = core->JoinClan(std::make_shared<Clan>(SeededClan::Open));
  // Two are held: one from the validation and one from the join, which asks for the player's
  // record itself.
  WaitUntilHeld("clan-user/view", 2);
  // Lets the join's question through while the validation's own stays behind, which brings about
  // the overtaking.
  answers.Release("clan-user/view", 1);
  ASSERT_TRUE(Await(joining).Success());
  answers.Restore("clan-user/view");
  EXPECT_TRUE(Await(validation).Success());
  EXPECT_TRUE(State().IsUserInClan());
}

TEST_F(ClansTest, AValidationFromBeforeAKickDoesNotUndoALaterOne) {
  Begin();
  clans.Join();
  // The earlier validation has already heard that he is a member and waits for the clan itself.
  answers.Hold("clan/view");
  const Outcome earlier = core->Validate();
  WaitUntilHeld("clan/view");
  // The kick goes through another player's connection, so this core does not know of it.
  ASSERT_TRUE(Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open)).Result);
  // This one ends although clan/view is held, because a kicked player has no clan to ask for. The
  // clan's id changes from set to empty, which raises the membership count and makes the earlier
  // validation ask again.
  ASSERT_TRUE(Await(core->Validate()).Success());
  answers.Restore("clan/view");
  EXPECT_TRUE(Await(earlier).Success());
  EXPECT_EQ(State().UserStatus(), UserStatus::Kicked);
}

TEST_F(ClansTest, TheScoreIsUploadedNoMoreOftenThanItsImportanceAllows) {
  using enum ClanCore::UpdateImportance;
  Begin();
  clans.Join();
  const double before = State().Clan()->Score;
  // Seven more than the last upload, so a new upload is visible in the clan's score.
  game.score += 7;
  // Joining has just uploaded the score, so even Important comes too soon.
  EXPECT_EQ(Await(core->UpdateScore(Important)).ErrorCode, kLocalFailure);
  PassTime(31);
  // 31 seconds are enough for Important and not for Default. The refusal does not restart the gap,
  // or the next line would fail.
  EXPECT_EQ(Await(core->UpdateScore(Default)).ErrorCode, kLocalFailure);
  EXPECT_TRUE(Await(core->UpdateScore(Important)).Success());
  EXPECT_EQ(State().Clan()->Score, before + 50 + 7);
  // Comes directly after a success and still goes through, since Force skips the gap.
  EXPECT_TRUE(Await(core->UpdateScore(Force)).Success());
}

// ---- Coming and going ----

TEST_F(ClansTest, FoundingIsPaidOnlyWhenTheServerAgrees) {
  Begin();
  clans.Validate();
  // One crystal less than the price of 500: the player is stopped before anything is sent.
  game.hardCurrency = 499;
  EXPECT_FALSE(Await(core->CreateClanRequest(Form("Keep"))).Success());
  EXPECT_EQ(clans.CountSent("clan/create"), 0u);
  game.hardCurrency = 650;
  // He could pay, but the server does not accept the title. Its own code comes through, and the
  // 650 stay untouched.
  EXPECT_EQ(Await(core->CreateClanRequest(Form("K"))).ErrorCode, 400);
  EXPECT_EQ(game.hardCurrency, 650);

  EXPECT_THAT(NotesOf(core->CreateClanRequest(Form("Keep"))), HasSubstr("created"));
  // 650 less 500. The badge module was told of the founding as well.
  EXPECT_EQ(game.hardCurrency, 150);
  EXPECT_EQ(State().Role(), ClanRole::Administrator);
  // The list holds the same object as State().User(), not a second record of him that could grow
  // apart from it.
  EXPECT_THAT(State().Clan()->Users(), ElementsAre(State().User()));
  // He is in a clan now, so the answer is there at once and without a request.
  EXPECT_EQ(core->CreateClanRequest(Form("Second")).Result().ErrorCode, kLocalFailure);

  EXPECT_TRUE(Await(core->UpdateClanRequest(Form("Tower"))).Success());
  EXPECT_EQ(State().Clan()->Title, "Tower");
  EXPECT_EQ(game.hardCurrency, 50);
  // The attempts that failed above are not reported; each operation that worked appears once.
  EXPECT_EQ(analytics.names, "tqgc_clans_clan_created tqgc_clans_clan_updated ");
}

TEST_F(ClansTest, AClanThatIsPaidForGetsASecondTryToLoad) {
  Begin();
  clans.Validate();
  game.hardCurrency = 500;
  // Breaks the first question after the founding. He has paid by then, so giving up here would
  // leave him without the clan on his screen; one more try has to bring it.
  answers.Replace("clan-user/view", Answers::NoConnection(), 1);
  EXPECT_TRUE(Await(core->CreateClanRequest(Form("Keep"))).Success());
  EXPECT_EQ(State().Clan()->Title, "Keep");
  EXPECT_EQ(State().Clan()->Users().size(), 1u);
}

// The server has done its part, and only says no when it is asked once more.
TEST_F(ClansTest, WhatWorkedThoughItsAnswerWasLostIsNoFailure) {
  // Longer than the client waits for an answer, so a held request counts as lost.
  constexpr float kTimeOut = 11;
  Begin();
  clans.Validate();
  const ClanPtr clan = std::make_shared<Clan>(SeededClan::Open);
  // The server carries the request out and only its answer is held back. The first call fails, as
  // the client cannot know that.
  answers.Hold("clan-user/join-clan");
  const Outcome joining = core->JoinClan(clan);
  driver.Wait(kTimeOut);
  EXPECT_FALSE(Await(joining).Success());
  answers.Restore("clan-user/join-clan");
  // The server says no, because he is in the clan already. That "no" is taken as proof that the
  // first try worked.
  EXPECT_TRUE(Await(core->JoinClan(clan)).Success());
  EXPECT_EQ(State().Role(), ClanRole::Member);

  ASSERT_TRUE(Await(core->LeaveClan()).Success());
  game.hardCurrency = 500;
  answers.Hold("clan/create");
  // A purchase asks what became of its deal, so the founding succeeds within the same call and the
  // 500 are paid.
  const Outcome founding = core->CreateClanRequest(Form("Keep"));
  driver.Wait(kTimeOut);
  EXPECT_TRUE(Await(founding).Success());
  EXPECT_EQ(State().Clan()->Title, "Keep");
  EXPECT_EQ(game.hardCurrency, 0);

  answers.Hold("clan/delete");
  const Outcome ending = core->DeleteClan();
  driver.Wait(kTimeOut);
  EXPECT_TRUE(Await(ending).Success());
  // Here too the core finds out that the clan is gone before it reports to the caller.
  EXPECT_EQ(State().UserStatus(), UserStatus::ClanDisbanded);
}

// What the player does when the server's yes is slow, or lost with the connection.
TEST_F(ClansTest, AClanIsFoundedAndPaidOnceWhateverBecomesOfTheAnswers) {
  const auto loseAnswers = [this](std::initializer_list<const char*> commands, int32_t times) {
    for (const char* command : commands) answers.Replace(command, Answers::NoConnection(), times);
  };
  // The first letter selects the case: n loses nothing, a loses everything after the create
  // answer, t lets that answer time out too. In all three, two equal requests are under way
  // together.
  for (const char* lost : {"none, but it is sent twice", "all after the yes", "the yes and all after it"}) {
    SCOPED_TRACE(lost);
    // The core is created in the first round and kept for the others.
    core ? clans.Validate() : Begin();
    clans.Validate();
    // Enough for two clans at 500 each. Paying once leaves 600, and paying twice would leave 100,
    // so a double payment cannot hide behind an empty purse.
    game.hardCurrency = 1100;
    answers.Hold("clan/create");
    const Outcome first = core->CreateClanRequest(Form("Keep"));
    WaitUntilHeld("clan/create");
    const Outcome second = core->CreateClanRequest(Form("Keep"));
    const bool isLost = lost[0] != 'n';
    if (isLost)
      loseAnswers({"clan-user/view", "clan-user/main-info", "clan/view", "clan-user/close-deal"}, 4);
    if (lost[0] == 't') driver.Wait(11);
    answers.Restore("clan/create");
    // If everything after the yes is lost, both callers see a failure, though the server has
    // founded the clan.
    EXPECT_EQ(Await(first).Success(), !isLost);
    EXPECT_EQ(Await(second).Success(), !isLost);
    if (isLost) {
      for (const char* command :
           {"clan-user/view", "clan-user/main-info", "clan/view", "clan-user/close-deal"})
        answers.Restore(command);
      // The same order again. It has to find the open deal and take over its clan instead of
      // founding another.
      EXPECT_TRUE(Await(core->CreateClanRequest(Form("Keep"))).Success()) << "he tries again";
    }
    clans.Settle();
    EXPECT_EQ(State().Role(), ClanRole::Administrator);
    EXPECT_EQ(game.hardCurrency, 600);
    // No deal may be left over, as the next validation would go on with it.
    EXPECT_EQ(core->ToJson()["deals"].Size(), 0u);
    // Makes room for the next round, which needs a player without a clan.
    ASSERT_TRUE(Await(core->DeleteClan()).Success());
  }
}

TEST_F(ClansTest, APurchaseIsPaidAtTheNextStartIfTheServerHasMadeIt) {
  Begin();
  clans.Validate();
  game.hardCurrency = 500;
  Json saves[2];  // when the game was killed: before the request has arrived, and after
  answers.Hold("clan/create");
  const Outcome founding = core->CreateClanRequest(Form("Keep"));
  // Saved at once after the call: the deal must be on record before the server can act, or a game
  // killed here would forget that it may owe something.
  saves[1] = core->ToJson();
  ASSERT_EQ(saves[1]["deals"].Size(), 1u);
  saves[0] = saves[1];
  Json unheard = saves[1]["deals"][0];
  // The same save with an id that the server has not heard of, which stands for a request that did
  // not arrive.
  saves[0].Set("deals", Json::List({unheard.Set("id", "unheard")}));
  WaitUntilHeld("clan/create");
  answers.Restore("clan/create");
  ASSERT_TRUE(Await(founding).Success());
  // A made deal costs its 500 at the next validation; an unknown one costs nothing. The second
  // pass validates again without loading the save, to show that the matter is settled after the
  // first.
  for (const bool isMade : {false, true}) {
    game.hardCurrency = 500;
    for (int start = 0; start < 2; ++start) {
      if (start == 0) core->InitState(saves[isMade]);
      clans.Validate();
      EXPECT_EQ(game.hardCurrency, isMade ? 0 : 500);
    }
  }
}

// Two forms are equal and the third differs, so there are two orders at 100 each: 1000 becomes
// 800. The last one sent decides the title.
TEST_F(ClansTest, AChangeOfTheClanThatIsSentTwiceIsPaidOnce) {
  Begin();
  clans.Found();
  game.hardCurrency = 1000;
  answers.Hold("clan/update");
  const Outcome first = core->UpdateClanRequest(Form("Tower")), same = core->UpdateClanRequest(Form("Tower")),
                other = core->UpdateClanRequest(Form("Keep"));
  // All three are started before any answer is let through; otherwise the second would be a new
  // order after a finished one.
  clans.Settle();
  answers.Restore("clan/update");
  EXPECT_TRUE(Await(first).Success() && Await(same).Success() && Await(other).Success());
  EXPECT_EQ(State().Clan()->Title, "Keep");
  EXPECT_EQ(game.hardCurrency, 800);
}

TEST_F(ClansTest, WhatWorkedIsNotPaidTwiceWhenThePlayerTriesAgain) {
  Begin();
  clans.Found();
  game.hardCurrency = 1000;
  // Just enough spheres for one perk point. It is spent below, so that a reset has something to
  // give back.
  game.spheres = services::ClanSeed::Load().perks.spheresPerPoint;
  Await(core->UpdateScore());
  PerksStorage& perks = *State().PerksStorage();
  Await(perks.LoadPerksAndSpheres());
  ASSERT_TRUE(Await(perks.LevelUpPerk(2)).Success());
  clans.Settle();
  // Loses the answer to the command and also the one answer that would tell what became of the
  // deal. The first try must therefore fail, and the second, with the same order, has to find that
  // it was done.
  const auto buyTwice = [&](const char* command, const std::function<Outcome()>& buy) {
    answers.Hold(command);
    answers.Replace("clan-user/close-deal", Answers::NoConnection(), 1);
    const Outcome first = buy();
    driver.Wait(11);
    EXPECT_FALSE(Await(first).Success());
    answers.Restore(command);
    EXPECT_TRUE(Await(buy()).Success());
    clans.Settle();
  };
  buyTwice("clan/update", [&] { return core->UpdateClanRequest(Form("Tower")); });
  EXPECT_EQ(State().Clan()->Title, "Tower");
  // The change costs 100 and was sent in two tries, yet it is paid once.
  EXPECT_EQ(game.hardCurrency, 900);
  buyTwice("clan/reset-perks", [&] { return perks.ResetPerks(); });
  // A reset costs 200 and follows the same rule.
  EXPECT_EQ(game.hardCurrency, 700);
}

TEST_F(ClansTest, WhoSpendsHisCrystalsBeforeTheAnswerPaysOnceHeHasSomeAgain) {
  // A shop visit always leaves this player with 600, so his purse tells whether he was sent there.
  struct Customer final : GameCore::Adapters::FakeGameAdapter {
    void PrepareForSpendHardCurrency(int64_t, Block<> done, FailBlock) override {
      hardCurrency = 600;  // from the shop
      done();
    }
  } customer;
  Begin();
  clans.Found();
  customer.playerId = game.playerId;
  customer.playerKey = game.playerKey;
  // The fixture's core is already connected to the fixture's game and would ignore another, so
  // this customer gets a core of his own under the same id and key.
  ClanCore own(core->FullSettings(), The<GameServer::GameServerFeature>());
  own.Start();
  own.ConnectWithGame(&customer, nullptr);
  Await(own.Validate());

  answers.Hold("clan/update");
  const Outcome first = own.UpdateClanRequest(Form("First"));
  WaitUntilHeld("clan/update");
  // Spent while the request is under way. The price of 100 is more than 99, so the change succeeds
  // and its price is owed.
  customer.hardCurrency = 99;
  answers.Restore("clan/update");
  EXPECT_TRUE(Await(first).Success());
  // Sends the debt through the save. It must survive a restart, and with 99 it still cannot be
  // taken.
  own.InitState(own.ToJson());
  Await(own.Validate());
  clans.Settle();
  EXPECT_EQ(customer.hardCurrency, 99);

  // The old debt is tried first and is still too high. Paying for the new change leads through the
  // shop, which makes it 600, and takes 100.
  EXPECT_TRUE(Await(own.UpdateClanRequest(Form("Second"))).Success());
  EXPECT_EQ(own.State().Clan()->Title, "Second");
  EXPECT_EQ(customer.hardCurrency, 500);
  // Now the old 100 can be taken, which leaves 400. The second pass shows that the debt is gone.
  for (int times = 0; times < 2; ++times) {
    Await(own.Validate());
    EXPECT_EQ(customer.hardCurrency, 400);
  }
}

TEST_F(ClansTest, WhoIsNoOfficerAnyMoreIsNotAskedForThePriceOfAChange) {
  game.hardCurrency = 1000;
  Begin();
  clans.Join(SeededClan::Open);
  ServerConnection& leader = clans.As("1001");
  Await(leader.PromoteUser(game.playerId, "1001", SeededClan::Open));
  // Validated between the promotion and the demotion, so the core still takes him for a moderator
  // when the change is asked for.
  clans.Validate();
  Await(leader.DemoteUser(game.playerId, "1001", SeededClan::Open));
  ClanEdit edit(game.playerId, State().Clan().get());
  ++edit.Icon.id;
  EXPECT_FALSE(Await(core->UpdateClanRequest(edit)).Success());
  // The core has to learn of the demotion before it comes to the payment, and no change is sent.
  EXPECT_EQ(clans.CountSent("clan/update"), 0u);
}

TEST_F(ClansTest, AConfirmationComesBeforeAnythingIsSent) {
  using GameCore::Features::Alerts::PurchaseConfirmationAlert;
  params.Set("purchase_confirmation_enabled", true);
  Begin();
  game.hardCurrency = 500;
  std::optional<PurchaseConfirmationAlert> question;
  struct Factory final : GameCore::Features::Alerts::IAlertControllerFactory {
    explicit Factory(std::optional<PurchaseConfirmationAlert>& seen) : seen(seen) {}
    // Keeps a copy of the question and shows no panel, so the test can press the button itself.
    GameCore::Features::Alerts::AlertController* GetController(
        const std::shared_ptr<GameCore::Features::Alerts::Alert>& alert) override {
      seen.emplace(dynamic_cast<PurchaseConfirmationAlert&>(*alert));
      return nullptr;
    }
    std::optional<PurchaseConfirmationAlert>& seen;
  };
  alerts.AddFactory(std::make_shared<Factory>(question));
  // A price of 0 needs no question even when confirmation is wanted.
  EXPECT_TRUE(Await(core->PrepareHardCurrencySpending(0, true)).Success());
  const Outcome founding = core->CreateClanRequest(Form("Keep"));
  clans.Settle();
  ASSERT_TRUE(question);
  EXPECT_EQ(question->CurrencyAmount, 500);
  // The question is open and the server has heard nothing yet. Only the handler below, which
  // stands for the player's yes, lets the founding go on.
  EXPECT_EQ(clans.CountSent("clan/create"), 0u);
  question->SuccessHandler();
  EXPECT_TRUE(Await(founding).Success());
}

TEST_F(ClansTest, WhoeverJoinsHearsOfItFirstAndKeepsHisChoiceOfPushes) {
  Begin();
  clans.Join();
  // Set in the first clan and looked for again in the second, so the choice has to belong to the
  // player and not to the membership.
  ASSERT_TRUE(Await(core->SwitchPushes(PushType::OnlyAnswers)).Success());
  // Joining a clan while still in another is refused without asking the server.
  EXPECT_EQ(core->JoinClan(std::make_shared<Clan>("3")).Result().ErrorCode, kLocalFailure);
  // The event module hears of the leave before the caller goes on.
  EXPECT_THAT(NotesOf(core->LeaveClan()), HasSubstr("left done"));
  clans.Settle();

  Note(core->OnJoinClan(), "joined");
  EXPECT_EQ(Await(core->JoinClan(std::make_shared<Clan>(SeededClan::Full))).ErrorCode,
            ClanErrorCodes::JoinClanNoSlotsErrorCode);
  // The caller that waited for the join goes on first, and the subscribers of OnJoinClan come
  // after him.
  EXPECT_THAT(NotesOf(core->JoinClan(std::make_shared<Clan>("3"))), testing::EndsWith("role done joined "));
  clans.Validate();
  EXPECT_EQ(State().User()->PushesStatus, PushType::OnlyAnswers);
  // The join of the full clan failed and is not reported.
  EXPECT_EQ(analytics.names, "tqgc_clans_join_clan tqgc_clans_leave_clan tqgc_clans_join_clan ");
}

TEST_F(ClansTest, AnApplicantIsInTheClanButMayDoNothingThere) {
  Begin();
  // The clan is not public, so joining only makes him an applicant. He has a clan in the state but
  // no member's role.
  clans.Join(SeededClan::Closed);
  EXPECT_TRUE(State().IsUserInClan() && !IsClanMember(State().Role()));
  clans.TakeSent();
  EXPECT_EQ(core->GetTimeline(1).Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(core->SendMessage({"Hello"}).Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(core->SendClan("us", "Come").Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(core->UpdateScore().Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(core->KickFromClan("1001").Result().ErrorCode, kLocalFailure);
  EXPECT_EQ(core->DeleteClan().Result().ErrorCode, kLocalFailure);
  EXPECT_TRUE(Await(core->LeaveClan()).Success());
  // The first request since the list was emptied is the leave. So none of the refusals above has
  // reached the server, and withdrawing is the one thing he may do.
  EXPECT_EQ(clans.TakeSent().front(), "clan-user/leave-clan");
}

TEST_F(ClansTest, TheClanEndsWithItsAdministrator) {
  Begin();
  // Leaving as the administrator and deleting must come to the same end, so both run through the
  // same checks.
  for (auto end : {&ClanCore::LeaveClan, &ClanCore::DeleteClan}) {
    clans.Found("Keep");
    const std::string ann = clans.AddMember("Ann");
    ASSERT_TRUE(Await((core->*end)()).Success());
    EXPECT_EQ(State().UserStatus(), UserStatus::ClanDisbanded);
    // He counts as the one who ended it, and the title is kept although the clan object is gone,
    // so that a screen can still name it.
    EXPECT_EQ(State().KickerId(), game.playerId);
    EXPECT_EQ(State().ClanTitle(), "Keep");
    EXPECT_FALSE(State().Clan() || State().User());
    EXPECT_THAT(analytics.TakeNames(), HasSubstr("tqgc_clans_disband_clan"));
    // Ann was an ordinary member. The server tells her of the end too, and not that she left or
    // was kicked.
    EXPECT_EQ(Await(clans.As(ann).GetClanUser(ann, ann)).Result.status, UserStatus::ClanDisbanded);
  }
}

TEST_F(ClansTest, OneWhoWasKickedLearnsItFromTheChatOrFromLeaving) {
  Begin();
  clans.Join();
  // Done from another player's side; this core still believes that he is a member.
  Await(clans.As("1002").KickFromClan(game.playerId, "1002", SeededClan::Open));
  // The chat answers with its special code, and that ends Validated(). The next validation then
  // brings the reason and the one who did it.
  EXPECT_EQ(Await(core->GetTimeline(1)).ErrorCode, ClanErrorCodes::StateOutOfDateErrorCode);
  EXPECT_FALSE(State().Validated());
  clans.Validate();
  EXPECT_TRUE(State().UserStatus() == UserStatus::Kicked && State().KickerId() == "1002");

  clans.Join("3");
  // A "no" to leaving does not show where he stands. The clan stays in the state, but the state no
  // longer counts as validated, so it will be asked for again.
  Respond("clan-user/leave-clan", R"({"successful": false})");
  EXPECT_EQ(Await(core->LeaveClan()).ErrorCode, kLocalFailure);
  EXPECT_TRUE(State().Clan() && !State().Validated());
}

TEST_F(ClansTest, ManagingMembersShowsAtOnce) {
  Begin();
  clans.Found("Keep", false);
  const std::string ann = clans.AddMember("Ann"), bob = clans.AddMember("Bob");
  clans.Validate();
  // The applicants are the very objects of the clan's list, so a change to one shows in both
  // places.
  EXPECT_THAT(Await(core->GetIncomingPlayers()).Result,
              testing::UnorderedElementsAre(State().Clan()->GetUser(ann), State().Clan()->GetUser(bob)));
  Note(State().OnJoinRequestsCountChanged(), "requests");
  Note(State().OnUserPerformImportantAction(), "action");

  // The first promotion turns the applicant into a member, so the number of requests changes
  // before the caller goes on. The second makes her a moderator and leaves that number alone.
  EXPECT_EQ(NotesOf(core->PromotePlayer(ann)), "requests done action ");
  EXPECT_EQ(NotesOf(core->PromotePlayer(ann)), "done action ");
  EXPECT_EQ(State().Clan()->GetUserClanRole(ann), ClanRole::Moderator);
  // A refused demotion tells nobody and changes no role. If it had already lowered her, the next
  // one would take her below a member.
  Respond("clan-user/demote-user", R"({"successful": false})");
  EXPECT_EQ(NotesOf(core->DemotePlayer(ann)), "failed ");
  EXPECT_EQ(NotesOf(core->DemotePlayer(ann)), "done action ");
  EXPECT_EQ(State().Clan()->GetUserClanRole(ann), ClanRole::Member);
  EXPECT_EQ(NotesOf(core->KickFromClan(bob)), "requests done action ");
  EXPECT_EQ(State().Clan()->GetUser(bob), nullptr);
}

TEST_F(ClansTest, AValidationThatOvertakesAnAcceptanceMakesNoModerator) {
  Begin();
  clans.Found("Keep", false);
  const std::string ann = clans.AddMember("Ann");
  clans.Validate();
  // The server accepts Ann, but the answer waits. The validation meanwhile brings her in as a
  // member already.
  answers.Hold("clan-user/promote-user");
  const Outcome accepting = core->PromotePlayer(ann);
  clans.Validate();
  answers.Restore("clan-user/promote-user");
  Await(accepting);
  // Applying the next role to what she is now would turn the member into a moderator. The step has
  // to count from what she was when the player pressed the button.
  EXPECT_EQ(State().Clan()->GetUserClanRole(ann), ClanRole::Member);
}

TEST_F(ClansTest, OneWhomSomebodyElseHasAcceptedBecomesNoModeratorAndIsNotDeclined) {
  Begin();
  clans.Found("Keep", false);
  const std::string ann = clans.AddMember("Ann");
  clans.Validate();
  // Accepted through a second connection, so this core still shows an applicant and offers to
  // accept her.
  Await(clans.As(game.playerId).PromoteUser(ann, game.playerId, State().Clan()->Id));
  // The player wanted her accepted and she is, so it succeeds. The validation after it shows that
  // the server did not promote her once more.
  EXPECT_TRUE(Await(core->PromotePlayer(ann)).Success());
  EXPECT_EQ(State().Clan()->GetUserClanRole(ann), ClanRole::Member);
  clans.Validate();
  EXPECT_EQ(State().Clan()->GetUserClanRole(ann), ClanRole::Member);

  const std::string bob = clans.AddMember("Bob");
  clans.Validate();
  Await(clans.As(game.playerId).PromoteUser(bob, game.playerId, State().Clan()->Id));
  // Declining an applicant is not the same as throwing out a member. As Bob has become one
  // meanwhile, the core reports a failure and leaves him in.
  EXPECT_FALSE(Await(core->KickFromClan(bob)).Success());
  clans.Validate();
  EXPECT_EQ(State().Clan()->GetUserClanRole(bob), ClanRole::Member);
}

// ---- Looking around ----

TEST_F(ClansTest, AClanIsFreshForTwoMinutes) {
  Begin();
  ClanCache& cache = *State().ClanCache();
  EXPECT_EQ(cache.LoadClanAsync("").Result().ErrorMessage, "Incorrect ClanId");
  const ClanPtr clan = Await(cache.LoadClanAsync(SeededClan::Open)).Result;
  EXPECT_EQ(clan->Title, "Iron Wolves");
  // The limit itself still counts as fresh: 120 seconds later the record is valid, at 121 it is
  // not.
  EXPECT_TRUE(clan->IsValid(TotalTime() + 120) && !clan->IsValid(TotalTime() + 121));
  // Read without waiting, and it is the same object.
  EXPECT_EQ(cache.LoadClanAsync(SeededClan::Open).Result().Result, clan);
  PassTime(122);
  // After 122 seconds it is loaded again into the same object, so screens that hold the pointer
  // need no new one.
  EXPECT_EQ(Await(cache.LoadClanAsync(SeededClan::Open)).Result, clan);
  Await(cache.LoadClanAsync(SeededClan::Open, true));
  // The first load, the one after its time and the forced one. The call in between was answered
  // from the cache.
  EXPECT_EQ(clans.CountSent("clan/view"), 3u);
}

TEST_F(ClansTest, FindsClansAndTheClansOfPlayers) {
  Begin();
  const TopResponse recommended = Await(core->GetRecommendedClans()).Result;
  EXPECT_TRUE(!recommended.Clans.empty() && recommended.countries);
  // The search ignores case: WOLV finds Iron Wolves.
  const std::vector<ClanPtr> found = Await(core->SearchClan({.search = "WOLV", .canJoin = true}, 1)).Result;
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(Await(core->Connection().GetClans({found[0]->Id})).Result.at(0)->Title, "Iron Wolves");
  const auto ofPlayers = Await(core->GetClanShortDataByPlayerIds({"1001", game.playerId})).Result;
  EXPECT_EQ(ofPlayers.GetClanDataByPlayerId("1001")->title, "Iron Wolves");
  // A player without a clan gives null and no empty record.
  EXPECT_EQ(ofPlayers.GetClanDataByPlayerId(game.playerId), nullptr);
  EXPECT_EQ(Await(core->Connection().GetUserPerksInfo({"1001"})).Result.at(0).ActivePerks.size(), 2u);
}

TEST_F(ClansTest, ATopOfClansIsWholeOrWithoutThoseThatFailed) {
  Begin();
  clans.Join();
  const TopResponse whole = Await(core->GetTimeTop(1, "all_time", "")).Result;
  ASSERT_GE(whole.Clans.size(), 12u);
  // The player's own clan is one object with its entry in the list.
  EXPECT_THAT(whole.Clans, testing::Contains(whole.UserClan));
  for (const ClanPtr& clan : whole.Clans) EXPECT_TRUE(!clan->Title.empty() && clan->TimeTopPlace > 0);

  // The first clan cannot be loaded, so the second moves to the front. A single failure costs one
  // entry, not the page.
  Refuse("clan/view", 404);
  EXPECT_EQ(Await(core->GetTimeTop(1, "all_time", "")).Result.Clans.at(0)->Id, whole.Clans[1]->Id);
  // His clan does not appear in the top of that country and still has to be there beside the list.
  EXPECT_EQ(Await(core->GetTimeTop(1, "all_time", "ru")).Result.UserClan->Title, "Iron Wolves")
      << "not listed";
  // A page past the end is empty and no error.
  EXPECT_THAT(Await(core->GetTimeTop(9, "all_time", "")).Result.Clans, IsEmpty());
  // Now every load fails. An empty success would look like the end of the list, so the whole
  // request has to fail.
  Refuse("clan/view", 404, 100);
  const auto none = Await(core->GetTimeTop(1, "all_time", ""));
  EXPECT_FALSE(none.Success()) << "it is no empty page";
}

TEST_F(ClansTest, ATopOfPlayersKeepsEachProfileWithItsEntry) {
  Begin();
  // Two requests for profiles fail, and the entries that depend on them are left out. The list
  // that remains starts at place 3.
  Refuse("player/getByIds", 500, 2);
  const GameServer::UserTopResponse top = Await(core->GetUsersTop(1, "all_time", "")).Result;
  ASSERT_EQ(top.PlayersList.size(), 18u);
  EXPECT_EQ(top.PlayersList[0].Place, 3);
  // Once entries are left out, positions no longer match between entries and profiles. Pairing
  // them by index would put a wrong name on each place.
  for (const auto& entry : top.PlayersList) EXPECT_EQ(entry.Profile->Id(), entry.PlayerId);
  // The player's own line carries his local profile.
  EXPECT_TRUE(top.LocalUserInfo.Profile->IsLocal());
}

TEST_F(ClansTest, AnInvitedFriendPaysOnce) {
  Begin();
  int32_t count = 2;
  const auto& settings = The<engine::Settings>();
  The<services::Server>().Add(
      "/referrals/player/take-reward-for-list", [&](const services::Request& request) {
        // The client checks a signature over the count it is given, so the text is built while
        // count still holds the number to send. The exchange afterwards makes the next answer 0.
        const std::string proof = request.Text("rand_key") + settings.Text("referrals_marker") +
                                  game.playerId + std::to_string(count) + settings.Text("referrals_secret");
        return Json::Object(
            {{"reward_count", std::exchange(count, 0)}, {"out_key", Utils::Security::GetMD5Hash(proof)}});
      });
  const double reward = The<Referrals::ReferralsFeature>().Referrals()->InviteReward();
  EXPECT_TRUE(Await(core->TakeInviteReward("install")).Success());
  const AsyncResult again = Await(core->TakeInviteReward("install"));
  // Nothing left to take is a local failure without a message.
  EXPECT_TRUE(again.ErrorCode == kLocalFailure && !again.ErrorMessage);
  // One call pays for both friends that the server counted, and the second call adds nothing.
  EXPECT_EQ(game.hardCurrency, 2 * reward);
}

TEST_F(ClansTest, AFriendsRewardIsNotLostWithItsAnswer) {
  Begin();
  clans.Validate();
  auto& referrals = *The<Referrals::ReferralsFeature>().Referrals();
  const auto friends = Await(referrals.LoadRewardInformation(game.playerId)).Result->rewardedItems;
  ASSERT_EQ(friends.size(), 2u);
  // Both rewards lose their answer. For the first friend the player tries again himself; the
  // second is left to the validation, which goes on with open deals.
  for (const auto& each : friends) {
    answers.Hold("take-reward-for-list");
    const auto taking = core->TakeInviteReward(each.InstallationId);
    driver.Wait(11);
    EXPECT_FALSE(Await(taking).Success());
    answers.Restore("take-reward-for-list");
    if (&each == &friends[0]) EXPECT_TRUE(Await(core->TakeInviteReward(each.InstallationId)).Success());
    clans.Validate();  // finds the second
  }
  // Each friend pays exactly once, though the first was asked for twice and a validation followed
  // as well.
  EXPECT_EQ(game.hardCurrency, 2 * referrals.InviteReward());
}

TEST_F(ClansTest, AChangeOfTheProfileIsPaidWhenItIsAccepted) {
  params.Set("update_player_cost", 10);
  Begin();
  game.hardCurrency = 15;
  // He has 15 and could pay the 10, so it is the registration that stops him.
  EXPECT_FALSE(Await(core->UpdatePlayerRequest("Early", {}, "de")).Success()) << "he is not registered";
  clans.Validate();
  EXPECT_TRUE(Await(core->UpdatePlayerRequest("Otto", {}, "de")).Success());
  EXPECT_FALSE(Await(core->UpdatePlayerRequest("Poor", {}, "de")).Success());
  // 15 less 10 leaves 5, which is too little for the second change, so the name stays Otto.
  EXPECT_TRUE(game.nickname == "Otto" && game.hardCurrency == 5);
}

// ---- Chats ----

TEST_F(ClansTest, OnlyTheFirstPageCountsAsRead) {
  Begin();
  clans.Join();
  // Reads everything that was there before, so exactly one message is new after the next line.
  Await(core->GetTimeline(1));
  Await(clans.As("1002").SendMessage({.Message = "Hello", .SenderId = "1002"}));
  clans.Validate();
  EXPECT_EQ(State().UnreadMessageCount(), 1);
  EXPECT_FALSE(Await(core->GetTimeline(2)).Result.FeedItems.empty());
  // Older pages say nothing of whether he has seen the newest message, so the count stays at 1.
  EXPECT_EQ(State().UnreadMessageCount(), 1);
  const int64_t hello = Await(core->GetTimeline(1)).Result.FeedItems.at(0)->id;
  EXPECT_EQ(State().UnreadMessageCount(), 0);
  // Reading page 1 moves the mark to the newest item as well as clearing the count.
  EXPECT_EQ(State().LastFeedItemId(), hello);

  EXPECT_GT(State().GlobalChatUnreadMessageCount(), 0);
  // The chat of a region does not clear the global count.
  Await(core->GetRegionTimeline(1, "us"));
  EXPECT_GT(State().GlobalChatUnreadMessageCount(), 0);
  // The first global page does. Its highest id is sent with the next validation and goes into the
  // save, so the count stays 0 after a restart too.
  const int64_t newest = Await(core->GetGlobalTimeline(1)).Result.HighestId();
  clans.Validate();
  EXPECT_EQ(State().GlobalChatUnreadMessageCount(), 0);
  EXPECT_EQ(core->ToJson()["lst_msg_id"].AsLong(), newest);
}

TEST_F(ClansTest, WritesAnswersAndPins) {
  Begin();
  clans.Found();
  // The founding has left notes of its own.
  notes.clear();
  // An empty message is refused before anything is sent.
  EXPECT_FALSE(core->SendMessage({}).Result().Success());
  EXPECT_TRUE(Await(core->SendMessage({"Who is there?"})).Result);
  const int64_t question = Await(core->GetTimeline(1)).Result.HighestId();
  // An answer names the question by its id, and the feed then carries the question's text with it.
  EXPECT_TRUE(Await(core->SendMessage({"Only me", game.playerId, question})).Result);
  EXPECT_TRUE(Await(core->PinMessage(question)).Success());
  const ClanChatFeed feed = Await(core->GetTimeline(1)).Result;
  EXPECT_EQ(feed.FeedItems.at(0)->info.mentionedMessage, "Who is there?");
  EXPECT_EQ(feed.PinnedItem->id, question);
  EXPECT_TRUE(Await(core->UnpinMessage()).Success());
  EXPECT_FALSE(Await(core->GetTimeline(1)).Result.PinnedItem);
  // Two messages were sent. The empty one, the pin and the unpin count for no badge.
  EXPECT_EQ(notes, "message message ");
  EXPECT_EQ(analytics.profile["clan_chat_messages"].AsInt(), 2);

  EXPECT_TRUE(Await(core->Connection().SendBadge(game.playerId, "player_total_messages", 1)).Result);
  Await(core->LeaveClan());
  // Outside a clan there is no chat to show a badge in, and the server says so with its own code.
  EXPECT_EQ(Await(core->Connection().SendBadge(game.playerId, "player_total_messages", 2)).ErrorCode,
            ClanErrorCodes::UserNotInClanErrorCode);
}

TEST_F(ClansTest, TheGlobalChatMakesHimWaitButNeverRunsOut) {
  Begin();
  clans.Join();
  GlobalChat& chat = *State().GlobalChat();
  EXPECT_FALSE(core->SendGlobalChatMessage("", {"Hi"}).Result().Success());
  // A message that the server did not take must not make him wait, so the time until the next one
  // stays at or below zero.
  Respond("chat/send", R"({"successful": false})");
  Await(core->SendGlobalChatMessage("us", {"Hi"}));
  EXPECT_LE(chat.TimeTillNextMessage(), 0);
  EXPECT_TRUE(Await(core->SendGlobalChatMessage("us", {"Hi"})).Result);
  // After one that went out he has to wait 30 seconds. He has no bought messages, and the count
  // stops at 0 and does not go below.
  EXPECT_EQ(chat.TimeTillNextMessage(), 30);
  EXPECT_EQ(chat.MessagesCount(), 0);
  // The advert still goes out although the wait has just begun. The chat tells how long to wait,
  // and sending does not enforce it.
  EXPECT_TRUE(Await(core->SendClan("us", "Come")).Result);
  EXPECT_EQ(Await(core->GetGlobalTimeline(1)).Result.FeedItems.at(0)->feedInfo.clanTitle, "Iron Wolves");
  // The refused message is not counted, so there is one of each kind.
  EXPECT_EQ(analytics.profile, Json::Object({{"global_chat_messages", 1}, {"global_chat_clans_sent", 1}}));

  chat.SetIntroduced();
  chat.SetIntroduced();
  EXPECT_FALSE(Await(chat.TryBuyMessages()).Success());
  game.hardCurrency = 25;
  EXPECT_TRUE(Await(chat.TryBuyMessages()).Success());
  // A pack holds 20 messages and costs 20 crystals, which leaves 5 of 25.
  EXPECT_TRUE(chat.MessagesCount() == 20 && game.hardCurrency == 5);
  // The report names the amount from before the payment.
  EXPECT_EQ(analytics.last["current_crystals"].Text(), "25");
}

TEST_F(ClansTest, ATappedNickIsReportedByTheNameOfItsType) {
  // Without analytics the call does nothing.
  AnalyticsExtension::ReportChatNickTapped(nullptr, 311);
  AnalyticsExtension::ReportChatNickTapped(&analytics, 311);
  EXPECT_EQ(analytics.last["message_type"].Text(), "Message");
  // A type without a name is reported by its number, so the entry is not lost.
  AnalyticsExtension::ReportChatNickTapped(&analytics, 306);
  EXPECT_EQ(analytics.last["message_type"].Text(), "306");
}

// ---- The save ----

constexpr const char* kSavedClans =
    R"({"rgstrd":false,"clnsIntrdcd":true,"pshs_enbld":2,"cln_cht_mssgs_cnt":4,
  "lst_msg_id":9007199254740993,"lst_msg_count":3,"plrbdgs":{},"stckrs":{"love":{"sgcntk":2},"hello":{"sgcntk":0}},
  "wrhs":{"rqst_blck_tm":{"total":5},"ltst_rqst":"q","rqsts_cnt":1,"out_dnts":[{"req_id":"r","count":2,"request_time":{"total":700}}],
    "in_dnts":[{"donation_id":"d","player_id":"p","value":3,"resource_type":0,"resource_id":1,"grab_time":{"total":800}}],
    "askd_dnts":[{"donation_id":"e","player_id":"p","value":3,"resource_type":0,"resource_id":1,"grab_time":{"total":0}}]},
  "glbcht":{"msg_cnt":1,"nxt_msg_time":{"total":2},"intrdc":true,"txt_mssgs_snt_cnt":3,"cln_mssgs_snt_cnt":4},
  "prksstrg":{"inv_tm":{"total":1},"lst_scrd_tkn":"t","actv_prk":[{"perk_id":1,"level":2}],"prk":3,"mx_prk_lvl":4,"sphr":5,"mxsphr":6},
  "pngs":{"player_pings":[{"player_id":"p","ping_time":100}]},"evntsCr":{"vrssEvnt":{"a":1}}})";

TEST_F(ClansTest, TheSaveComesBackAsItWas) {
  saved = Json::Parse(kSavedClans);
  Begin();
  // Compared as text, so the order of the sections and every digit of the large message id have to
  // survive, not just values that are nearly equal.
  EXPECT_EQ(core->ToJson().Write(), saved.Write());
  EXPECT_TRUE(State().ClansIntroduced() && State().StickersStorage()->CheckStickerOwned("love"));
}

TEST_F(ClansTest, ModulesThatAreSwitchedOffKeepTheirSections) {
  saved = Json::Parse(kSavedClans);
  config.configuration.modulesConfig = {.globalChatModuleEnable = false};
  Begin();
  EXPECT_FALSE(State().StickersStorage() || State().Warehouse() ||
               State().Modules().IsUserBadgesModuleActive());
  // The modules that would read these sections do not exist. Their part of the save has to be
  // carried along unread, or switching a module off for a while would erase what the player owns.
  EXPECT_EQ(core->ToJson(), saved);
  clans.Found();
  // Sending works without the sticker module, which would otherwise count it.
  EXPECT_TRUE(Await(core->SendSticker("hello")).Result);
  EXPECT_TRUE(Await(core->LeaveClan()).Success());
  // Founding has registered him, and leaving does not take that back.
  EXPECT_TRUE(core->ToJson()["rgstrd"].AsBool());
}

// ---- Gifts ----

class WarehouseTest : public ClansTest {
 protected:
  WarehouseTest() {
    Begin();
    clans.Found();
    ann = clans.AddMember("Ann");
    game.resources = {gold};  // after the game has connected
    warehouse = State().Warehouse();
    // Founding and adding Ann have left notes that no test here is about.
    notes.clear();
  }
  ClanChatFeedInfo NewestRequest() { return Await(core->GetTimeline(1)).Result.FeedItems.at(0)->info; }
  ClanChatFeedInfo AnnAsks(double amount, const std::string& latest = "") {
    // The request goes through Ann's own connection and is then read from the player's feed, as he
    // would see it. The last argument names her previous request.
    Await(clans.As(ann).RequestResource(ann, 0, 1, amount, latest));
    return NewestRequest();
  }
  void OfferDonations(int count) {
    // Prepares one answer with numbered gifts that need no real givers, so their number can exceed
    // a batch.
    Json donations = Json::List();
    for (int i = 0; i < count; ++i)
      donations.Add(Json::Object({{"donation_id", i}, {"value", 1}, {"resource_id", 1}}));
    Respond("clan-user/check-resource", R"({"requests": {"r": {"donations": )" + donations.Write() + "}}}");
  }
  double& Gold() { return game.amounts[{0, 1}]; }

  const Warehouse::GameResource gold{.type = 0, .id = 1};
  std::string ann;
  Warehouse* warehouse = nullptr;
};

TEST_F(WarehouseTest, AsksFetchesAndTakes) {
  ASSERT_EQ(warehouse->GenerateAvailableResourcesList().size(), 1u);
  Note(warehouse->OnResourceRequested(), "requested");
  Note(warehouse->OnIncomingDonationsEmpty(), "empty");
  const Outcome asking = warehouse->RequestResource(gold, 100);
  // Refused while the first is still unanswered, and again below after it has succeeded. The first
  // refusal prevents two requests at once, the second belongs to the waiting time.
  EXPECT_EQ(warehouse->RequestResource(gold, 100).Result().ErrorCode, kLocalFailure);
  EXPECT_TRUE(Await(asking).Success());
  EXPECT_EQ(warehouse->RequestResource(gold, 100).Result().ErrorCode, kLocalFailure);
  ASSERT_TRUE(Await(clans.As(ann).SendResource(ann, NewestRequest().requestId, 0, 1, 33)).Success());

  EXPECT_FALSE(warehouse->TryToValidateWithServer().Result().Success()) << "it is not due";
  EXPECT_TRUE(Await(warehouse->ValidateWithServer()).Success());
  // Fetching again must not store the same gift a second time.
  EXPECT_TRUE(Await(warehouse->ValidateWithServer()).Success());
  ASSERT_EQ(warehouse->IncomingDonations().size(), 1u);
  EXPECT_EQ(warehouse->IncomingDonations()[0].playerId, ann);
  // The game may decline to take the gifts, for instance when it has no room. They then stay in
  // the warehouse until it agrees.
  game.agrees = false;
  warehouse->SendAllIncomingDonationsToGame();
  EXPECT_TRUE(warehouse->HasIncomingDonations());
  game.agrees = true;
  warehouse->SendAllIncomingDonationsToGame();
  EXPECT_EQ(Gold(), 33);
  EXPECT_EQ(notes, "asked requested empty ");
  // One second past the four hours that he has to wait between requests.
  PassTime(4 * 3600 + 1);
  EXPECT_TRUE(warehouse->IsRequestAvailableByTime());
}

TEST_F(WarehouseTest, AGiftThatTheServerTellsOfIsFetchedBeforeItsTime) {
  ASSERT_TRUE(Await(warehouse->RequestResource(gold, 100)).Success());
  ASSERT_TRUE(Await(clans.As(ann).SendResource(ann, NewestRequest().requestId, 0, 1, 33)).Success());
  // The regular time has not come, so what fetches the gift below is the number of gifts in the
  // main info.
  ASSERT_FALSE(warehouse->IsNeedValidation());
  clans.Validate();
  EXPECT_TRUE(warehouse->HasIncomingDonations());
  const size_t asked = clans.CountSent("clan-user/check-resource");
  clans.Validate();
  // With no gifts reported, the validation goes back to the regular time and sends nothing.
  EXPECT_EQ(clans.CountSent("clan-user/check-resource"), asked) << "there is nothing new";
}

TEST_F(WarehouseTest, GivesThreeSharesAtMost) {
  const ClanChatFeedInfo request = AnnAsks(100);
  // A share is a third of the request, 33 of 100. For 2 it is still 1, so that a small request can
  // be given to at all.
  EXPECT_EQ(warehouse->CalculateGiveDonationAmount({.value = 2}), 1);
  EXPECT_EQ(warehouse->SendResource(request).Result().ErrorCode, GiveResourceRequestError::NotEnoughResource);
  Gold() = 200;
  game.coinsPerSecond = 0.5;
  for (int gift = 1; gift <= 3; ++gift) {
    const Warehouse::Gift given = Await(warehouse->SendResource(request)).Result;
    // The collected amount grows with each gift: 33, 66, 99.
    EXPECT_EQ(given.transition.resourceCollected, 33 * gift);
    EXPECT_EQ(given.reward, 30);
  }
  // The fourth is refused for the number of gifts and not for want of gold, of which 101 are left.
  EXPECT_EQ(warehouse->SendResource(request).Result().ErrorCode, GiveResourceRequestError::Other);
  EXPECT_TRUE(Gold() == 101 && game.softCurrency == 90);
  EXPECT_EQ(notes, "gave gave gave ");
}

TEST_F(WarehouseTest, TheSameGoldIsNotGivenTwice) {
  const ClanChatFeedInfo first = AnnAsks(100), second = AnnAsks(100, first.requestId);
  Gold() = 40;
  // Not awaited: its 33 of the 40 are spoken for while the answer is under way. Only 7 remain, so
  // the second gift is refused.
  const auto gift = warehouse->SendResource(first);
  EXPECT_EQ(warehouse->SendResource(second).Result().ErrorCode, GiveResourceRequestError::NotEnoughResource);
  EXPECT_TRUE(Await(gift).Success());
  Gold() = 40;
  // Once the first has ended, nothing is held back and 40 are enough again.
  EXPECT_TRUE(Await(warehouse->SendResource(second)).Success());
}

TEST_F(WarehouseTest, AGiftThatTheServerRefusesIsTheLastToThatRequest) {
  const ClanChatFeedInfo request = AnnAsks(100);
  Gold() = 200;
  // An answer that cannot be read proves nothing about the request, so he may try again.
  answers.Replace("clan-user/give-resource", Answers::Text("not JSON"), 1);
  Await(warehouse->SendResource(request));
  EXPECT_TRUE(warehouse->CanDonate(request.requestId));
  // This code means that the request has ended. It is remembered, and he is not offered that
  // request again.
  Refuse("clan-user/give-resource", 12);
  EXPECT_EQ(Await(warehouse->SendResource(request)).ErrorCode, GiveResourceRequestError::ExpiredRequest);
  EXPECT_FALSE(warehouse->CanDonate(request.requestId));
  // Neither try has cost him anything.
  EXPECT_EQ(Gold(), 200);
}

TEST_F(WarehouseTest, AGiftWhoseAnswerIsLostIsGivenOnceAndPaid) {
  const ClanChatFeedInfo request = AnnAsks(100);
  Gold() = 200;
  answers.Hold("clan-user/give-resource");
  const auto giving = warehouse->SendResource(request);
  driver.Wait(11);
  // The gift was made though its answer was lost, so the same call still ends with the 33 that
  // were collected.
  EXPECT_EQ(Await(giving).Result.transition.resourceCollected, 33);
  EXPECT_EQ(Gold(), 167);
  // Read from the server: had the client simply sent the gift again, it would be 66.
  EXPECT_EQ(NewestRequest().CurrentValue, 33);
}

TEST_F(WarehouseTest, ARequestWhoseAnswerIsLostIsMadeOnceThoughHeTriesAgain) {
  const auto made = [&] { return Await(core->Connection().CheckResources(game.playerId)).Result.size(); };
  const auto loseTheAnswer = [&] {
    answers.Hold("clan-user/request-resource");
    const Outcome asking = warehouse->RequestResource(gold, 100);
    driver.Wait(11);
    EXPECT_FALSE(Await(asking).Success());
    answers.Restore("clan-user/request-resource");
  };
  // The save from before the request, as if the game were killed before it could write anything
  // down.
  const Json killed = core->ToJson();
  loseTheAnswer();
  core->InitState(killed);
  PassTime(3600);
  EXPECT_TRUE(Await(warehouse->RequestResource(gold, 100)).Success());
  // He asks an hour later, and the client no longer knows of the first try. The server still has
  // the first request open, so it is taken as the same one.
  EXPECT_EQ(made(), 1u);

  // With the hour before, this makes four hours and one second since the first try, so the next
  // request is a new one.
  PassTime(3 * 3600 + 1);  // he has waited since the first try
  loseTheAnswer();
  EXPECT_EQ(made(), 2u);
  PassTime(4 * 3600 + 1);  // the first has ended, and this is no other try of the second
  EXPECT_TRUE(Await(warehouse->RequestResource(gold, 100)).Success());
  // The first has ended by now, and what remains are the second and this third one.
  EXPECT_EQ(made(), 2u);
}

TEST_F(WarehouseTest, NoServerKeepsHimFromAskingForLongerThanTheInterval) {
  // An age that is absent, the lowest 64-bit number, far in the future or far in the past. None of
  // them may push the blocking time beyond now plus the interval; the lowest number would also
  // overflow when it is negated.
  for (const char* age :
       {"", R"(, "age": -9223372036854775808)", R"(, "age": -100000)", R"(, "age": 100000)"}) {
    Respond("clan-user/request-resource", engine::Format(R"({"requested": true{0}})", age));
    EXPECT_TRUE(Await(warehouse->RequestResource(gold, 100)).Success());
    EXPECT_LE(warehouse->RequestBlockingTime(), TotalTime() + warehouse->Config().blockRequestInterval)
        << age;
    PassTime(4 * 3600 + 1);
  }
}

TEST_F(WarehouseTest, KeepsTheBatchesThatWereHandedOut) {
  // 181 gifts are fetched in batches of 90, 90 and 1. The second is refused, which leaves 90 + 1 =
  // 91, and gift 90, the first of that batch, is not among them.
  OfferDonations(181);
  Respond("clan-user/grab-resources", R"({"grabbed": true})");
  Respond("clan-user/grab-resources", R"({"grabbed": false})");
  Respond("clan-user/grab-resources", R"({"grabbed": true})");
  const Outcome first = warehouse->ValidateWithServer(), second = warehouse->ValidateWithServer();
  // The second call starts while the first is running. Both report the failure, though two batches
  // have arrived.
  EXPECT_FALSE(Await(first).Success() || Await(second).Success());
  EXPECT_EQ(warehouse->IncomingDonations().size(), 91u);
  EXPECT_FALSE(warehouse->HasIncomingDonation("90"));

  OfferDonations(181);
  Respond("clan-user/grab-resources", R"({"grabbed": true})", 3);
  EXPECT_TRUE(Await(warehouse->TryToValidateWithServer()).Success()) << "after a failure it is due at once";
  // All 181 are offered again, and the 91 that are already there must be recognized by their ids.
  EXPECT_EQ(warehouse->IncomingDonations().size(), 181u) << "none of them twice";

  // Just over a day later the gifts have expired and are dropped.
  PassTime(24 * 3600 + 2);
  warehouse->ValidateIncomingDonations();
  EXPECT_FALSE(warehouse->HasIncomingDonations());
}

TEST_F(WarehouseTest, WhatWasSpentBeforeTheAnswerIsOwedForAGift) {
  const ClanChatFeedInfo request = AnnAsks(100);
  Gold() = 40;
  answers.Hold("clan-user/give-resource");
  const auto giving = warehouse->SendResource(request);
  WaitUntilHeld("clan-user/give-resource");
  // He had 40 and has spent most of it elsewhere before the answer, so 33 can no longer be taken.
  // The gift was made all the same, and its 33 are owed.
  Gold() = 7;
  answers.Restore("clan-user/give-resource");
  EXPECT_TRUE(Await(giving).Success());
  // The debt passes through the save, and 7 are still too few to pay it.
  core->InitState(core->ToJson());
  clans.Validate();
  EXPECT_EQ(Gold(), 7);
  // 73 cover the old 33 and the new 33, and 7 are left. With only one of them paid it would be 40.
  Gold() = 73;
  EXPECT_TRUE(Await(warehouse->SendResource(request)).Success());
  EXPECT_EQ(Gold(), 7);
  clans.Validate();
  EXPECT_EQ(Gold(), 7);
}

TEST_F(WarehouseTest, GiftsAreNotLostWhileTheyAreFetched) {
  ASSERT_TRUE(Await(warehouse->RequestResource(gold, 100)).Success());
  const std::string request = NewestRequest().requestId;
  const auto annGives = [&] {
    ASSERT_TRUE(Await(clans.As(ann).SendResource(ann, request, 0, 1, 33)).Success());
  };
  annGives();
  answers.Hold("clan-user/grab-resources");
  // Without this answer the client cannot find out whether the gifts were handed over, and it has
  // to keep the deal open.
  answers.Replace("clan-user/close-deal", Answers::NoConnection());
  const Outcome fetching = warehouse->ValidateWithServer();
  WaitUntilHeld("clan-user/grab-resources");
  const Json killed = core->ToJson();
  driver.Wait(11);
  EXPECT_FALSE(Await(fetching).Success());
  answers.Restore("clan-user/grab-resources");
  answers.Restore("clan-user/close-deal");
  // The same save is loaded twice. Each time the open deal must bring the gift once, and the
  // second load must not add another.
  for (int restart = 0; restart < 2; ++restart) {
    core->InitState(killed);
    clans.Validate();
    EXPECT_EQ(warehouse->IncomingDonations().size(), 1u);
  }

  annGives();
  // This time the request itself gets no connection, so the gift is not handed over yet.
  answers.Replace("clan-user/grab-resources", Answers::NoConnection(), 1);
  answers.Replace("clan-user/close-deal", Answers::NoConnection(), 1);
  EXPECT_FALSE(Await(warehouse->ValidateWithServer()).Success());
  const Json late = core->ToJson()["deals"][0];
  answers.Hold("clan-user/check-resource");
  const Outcome again = warehouse->ValidateWithServer();
  WaitUntilHeld("clan-user/check-resource");
  const std::string gift = late["terms"]["donations"][0]["donation_id"].Text();
  // The lost request arrives late, with the id of its deal, while the next validation is already
  // asking. The server then no longer offers the gift as new.
  EXPECT_TRUE(
      Await(clans.As(game.playerId).GrabIncomingDonations(game.playerId, {gift}, late["id"].Text())).Result);
  answers.Restore("clan-user/check-resource");
  EXPECT_TRUE(Await(again).Success());
  // The validation finds it through the deal, so both of Ann's gifts are there.
  EXPECT_EQ(warehouse->IncomingDonations().size(), 2u);
}

TEST_F(WarehouseTest, GiftsThatAnEarlierVersionAskedForAreNotLost) {
  OfferDonations(1);
  const IncomingDonation gift =
      Await(core->Connection().CheckResources(game.playerId)).Result.at(0).donations.at(0);
  // This section lists gifts that were asked for and not yet stored; there is no deal for them.
  warehouse->FromJson(Json::Object({{"askd_dnts", engine::Write(std::vector{gift})}}));
  for (int times = 0; times < 2; ++times) {
    // The server offers nothing any more. The gift from the section must still come in, once in
    // the first pass and not again in the second.
    OfferDonations(0);
    EXPECT_TRUE(Await(warehouse->ValidateWithServer()).Success());
    EXPECT_EQ(warehouse->IncomingDonations().size(), 1u);
  }
}

TEST_F(ClansTest, WithoutANumberOfGiftsNobodyCanGive) {
  // Without this parameter the number of gifts for a request is unknown. The share has to come out
  // as 0 and not from a division by it.
  params.Remove("warehouse");
  Begin();
  EXPECT_FALSE(State().Warehouse()->CanDonate("1"));
  EXPECT_EQ(State().Warehouse()->CalculateGiveDonationAmount({.value = 100}), 0);
}

// ---- Pings and perks ----

TEST_F(ClansTest, EachMemberCanBePingedOnceAnHour) {
  Begin();
  clans.Join();
  PingManager& pings = State().PingManager();
  const Clan *own = State().Clan().get(), other("3");
  // He cannot ping himself, nor a member of a clan that is not his own. Both give the default
  // answer, without a time to wait.
  EXPECT_EQ(pings.CanPingPlayer(game.playerId, own), PingAvailability());
  EXPECT_EQ(pings.CanPingPlayer("1002", &other), PingAvailability());

  const GameServer::ProfilePtr target = State().ProfileCache()->GetCachedPlayer("1002");
  // A ping that was not sent starts no hour, since the next one goes through at once.
  Respond("clan-user/ping", R"({"ping_sent": false})");
  EXPECT_EQ(Await(pings.PingPlayer(*target, own)).ErrorMessage, "Ping failed");
  EXPECT_TRUE(Await(pings.PingPlayer(*target, own)).Success());
  EXPECT_EQ(analytics.last["pinged_player_nick"].Text(), "Maple Knight");
  EXPECT_EQ(pings.CanPingPlayer("1002", own).TimeLeft, 3600);
  EXPECT_EQ(pings.PingPlayer(*target, own).Result().ErrorMessage, "Ping is not available");
  // The hour belongs to the pinged player, so others can still be called.
  EXPECT_TRUE(pings.CanPingPlayer("1003", own).Available);
  PassTime(3602);
  EXPECT_TRUE(pings.CanPingPlayer("1002", own).Available);
  // Pings whose hour is over are also dropped from the save, which would otherwise grow with each
  // one.
  EXPECT_EQ(pings.ToJson()["player_pings"].Size(), 0u);
}

TEST_F(ClansTest, PerksAreLevelledAndResetForCrystals) {
  Begin();
  clans.Found();
  PerksStorage& perks = *State().PerksStorage();
  EXPECT_FALSE(perks.CanSpendAnyPerk(State().Clan().get()));
  // Enough for two perk points; the server works them out from the uploaded score.
  game.spheres = 2 * services::ClanSeed::Load().perks.spheresPerPoint;
  Await(core->UpdateScore());
  Await(perks.LoadPerksAndSpheres());
  EXPECT_EQ(perks.Perks(), 2);
  EXPECT_TRUE(perks.CanSpendAnyPerk(State().Clan().get()));

  // An unknown perk is refused without asking the server.
  EXPECT_FALSE(perks.LevelUpPerk(99).Result().Success());
  EXPECT_TRUE(Await(perks.LevelUpPerk(2)).Success());
  EXPECT_EQ(analytics.last["id_perk"].AsInt(), 2);
  clans.Settle();
  // One point is still free, and one is spent and would come back with a reset.
  EXPECT_TRUE(perks.Perks() == 1 && perks.GetResetPointsCount() == 1);

  EXPECT_FALSE(Await(perks.ResetPerks()).Success());
  driver.WaitForText("Could not reset the perks");
  // Without crystals the player gets a notice and the reset is not sent.
  EXPECT_EQ(clans.CountSent("clan/reset-perks"), 0u);
  game.hardCurrency = 200;
  EXPECT_TRUE(Await(perks.ResetPerks()).Success());
  clans.Settle();
  // The reset took the 200, gave both points back and left no perk active.
  EXPECT_TRUE(game.hardCurrency == 0 && perks.Perks() == 2 && perks.ActivePerks().empty());
}

TEST_F(ClansTest, PerksAreRefreshedOnceInTheirInterval) {
  Begin();
  clans.Join();
  PerksStorage& perks = *State().PerksStorage();
  // Keeps the perks in step for as long as it lives, as an open screen would.
  const engine::Subscription sync = PerksSync(perks);
  clans.Validate();
  // Joining has loaded them a moment ago, so the validation finds nothing due.
  EXPECT_EQ(clans.CountSent("clan/get-perks"), 0u);
  PassTime(602);
  clans.Settle();
  EXPECT_EQ(clans.CountSent("clan/get-perks"), 1u);
  // Even with points to spend he may not use them, since that takes a higher role.
  perks.UpdatePerksAndSpheres(9, 9, 0, 0);
  EXPECT_FALSE(perks.CanSpendAnyPerk(State().Clan().get())) << "a plain member";
}

// ---- Stickers ----

class StickersTest : public ClansTest {
 protected:
  StickersStorage& Stickers() { return *State().StickersStorage(); }
  void WaitForPacks() {
    driver.WaitUntil([this] { return Stickers().IsLoaded(); }, "the stickers");
  }
  // A pack to download.
  void OfferPack(const std::string& name, const std::string& description) {
    // One small picture stands in for all files. Their places in the archive are what differs: one
    // lies under the pack's own name, one outside it, and one takes a way through the parent
    // folder.
    const std::string dot =
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><circle r="4"/></svg>)";
    const std::string zip = engine::BuildZip({{"config.json", description},
                                              {"art/extra/dot.svg", dot},
                                              {"art/coin.svg", dot},
                                              {"art/../art/crystal.svg", dot}});
    // The archive is copied into the handler, which is called after this function has returned.
    The<services::Server>().Add("/" + name, [zip](auto&) { return services::Answer::Bytes(zip); });
    params.At("sticker_pack_bundles_info")
        .Add(Json::Object({{"name", name}, {"remote_path_android", "/" + name}}));
  }
};

TEST_F(StickersTest, ThePicturesGoWithTheLastScreen) {
  Begin();
  WaitForPacks();
  // Two screens share the loaded pictures. When the first one closes, the other still needs them;
  // they go with the last.
  engine::Subscription chat = Stickers().LoadStickersFromCache(), alert = Stickers().LoadStickersFromCache();
  chat.End();
  EXPECT_TRUE(Stickers().GetStickerData("hello")->Picture.Exists());
  alert.End();
  EXPECT_FALSE(Stickers().GetStickerData("hello")->Picture.Exists());
  EXPECT_FALSE(The<engine::Content>().Has("art/stickers/knight/hello.svg"));

  // The notice shows the new sticker, so the packs are loaded again without a chat being open.
  Stickers().AddStickerToPlayer("king", true);
  driver.WaitForText("Show it to your clan");
  WaitForPacks();
  EXPECT_TRUE(Stickers().CheckStickerToShow(*Stickers().GetStickerData("king")));
}

TEST_F(StickersTest, OneIsBoughtOnceAndCountedWhenSent) {
  Begin();
  WaitForPacks();
  clans.Join();
  EXPECT_FALSE(Stickers().CheckStickerToShow(*Stickers().GetStickerData("king")));
  // An unknown sticker fails at once with a code of its own; want of crystals below is a local
  // failure with a notice.
  EXPECT_EQ(Stickers().TryBuySticker("none").Result().ErrorCode, 1);
  EXPECT_EQ(Await(Stickers().TryBuySticker("love")).ErrorCode, kLocalFailure);
  driver.WaitForText("Could not buy the sticker");
  game.hardCurrency = 100;
  EXPECT_TRUE(Await(Stickers().TryBuySticker("love")).Success());
  EXPECT_EQ(Stickers().TryBuySticker("love").Result().ErrorMessage, "Sticker already bought!");
  // 100 less 30, once: the second purchase is refused as already made.
  EXPECT_EQ(game.hardCurrency, 70);

  Await(core->SendSticker("love"));
  Await(core->SendSticker("angry"));
  // Of the two that were sent, only the bought one is in the save and in the count.
  EXPECT_EQ(Stickers().ToJson().Write(), R"({"love":{"sgcntk":1}})");
  EXPECT_EQ(analytics.profile["stickers_sent"].AsInt(), 1);
}

TEST_F(StickersTest, TwoTapsThroughTheShopPayOnce) {
  struct ShoppingGame final : GameCore::Adapters::FakeGameAdapter {
    // Keeps the way back from the shop open, so both taps can wait there together.
    void PrepareForSpendHardCurrency(int64_t, Block<> done, FailBlock) override { waiting.push_back(done); }
    std::vector<Block<>> waiting;
  } shopper;
  Begin();
  ClanCore own(core->FullSettings(), The<GameServer::GameServerFeature>());
  own.Start();
  own.ConnectWithGame(&shopper, nullptr);
  StickersStorage& stickers = *own.State().StickersStorage();
  driver.WaitUntil([&] { return stickers.IsLoaded(); }, "the stickers");

  const Outcome first = stickers.TryBuySticker("love"), second = stickers.TryBuySticker("love");
  for (const Block<>& comeBack : shopper.waiting) comeBack();
  // The first to come back buys the sticker. The second must notice that before it pays, so the
  // game is charged 30 once.
  EXPECT_TRUE(first.Result().Success() && !second.Result().Success());
  EXPECT_THAT(shopper.calls, ElementsAre("SpendHardCurrency 30"));
}

TEST_F(StickersTest, ADownloadedPackBringsOnlyWhatIsItsOwn) {
  // The first entry repeats an id that another pack already has; the others point to a picture of
  // the pack, one outside its folder and one through a parent folder.
  OfferPack("extra", R"({"id": "extra", "stickers": [
    {"id": "hello", "price": 9, "picture_path_key": "extra/dot"},
    {"id": "dot", "price": 0, "picture_path_key": "extra/dot"},
    {"id": "coin", "price": 0, "picture_path_key": "coin"},
    {"id": "out", "price": 0, "picture_path_key": "../art/crystal"}]})");
  Begin();
  WaitForPacks();
  EXPECT_EQ(Stickers().GetStickerData("hello")->Price, 0) << "the first one counts";
  EXPECT_TRUE(HasLogged("already contains sticker with id:hello"));
  EXPECT_TRUE(Stickers().GetStickerData("dot")->Picture.Exists());
  // The file is in the archive, but not under the pack's own name, so the sticker gets no picture.
  // The same holds for the path with the parent folder.
  EXPECT_FALSE(Stickers().GetStickerData("coin")->Picture.Exists());
  EXPECT_FALSE(Stickers().GetStickerData("out")->Picture.Exists());
}

TEST_F(StickersTest, OneWhosePriceIsMisspeltIsLeftOutAndNotGivenAway) {
  OfferPack("extra", R"({"id": "extra", "stickers": [
    {"id": "dear", "prise": 200}, {"id": "less", "price": -5}, {"id": "words", "price": "ten"},
    {"id": "sound", "price": 200, "later": 1}]})");
  Begin();
  WaitForPacks();
  // A misspelt, a negative and a worded price all remove the sticker. Reading any of them as 0
  // would make it free.
  for (const char* id : {"dear", "less", "words"}) EXPECT_FALSE(Stickers().GetStickerData(id)) << id;
  EXPECT_TRUE(HasLogged(R"(The sticker "dear" is left out: "price" is missing)"));
  // A field that the client does not know does no harm.
  EXPECT_TRUE(Stickers().GetStickerData("sound"));
}

TEST_F(StickersTest, WhenNoPackCameTheNextScreenTriesAgain) {
  // Without the usual packs the one below is the only source, so its failure leaves nothing
  // loaded.
  params.Remove("sticker_pack_bundles_info");
  OfferPack("extra", R"({"id": "extra", "stickers": [
    {"id": "dot", "price": 5, "picture_path_key": "extra/dot"}]})");
  answers.Replace("extra", Answers::NoConnection(), 1);
  Begin();
  clans.Settle();
  EXPECT_FALSE(Stickers().IsLoaded());
  // A screen that opens asks for the packs again, and this time the connection holds.
  const engine::Subscription chat = Stickers().LoadStickersFromCache();
  WaitForPacks();
  EXPECT_EQ(Stickers().StickersDictionary().size(), 1u);
}

// ---- The content ----

TEST_F(StickersTest, TheServersSeedNamesOnlyWhatTheGameHas) {
  Begin();
  WaitForPacks();
  // The server's data and the game's content are kept apart, so an id in one that the other lacks
  // would show up only on a player's screen. This compares them directly.
  const services::ClanSeed seed = services::ClanSeed::Load();
  const PerkCache& perks = State().PerksStorage()->PerkCache();
  EXPECT_EQ(seed.limits.giftsPerRequest, core->Params().warehouse.resourceDonationMaxCount);
  for (int64_t id : seed.perks.ids) {
    ASSERT_TRUE(perks.FindById(id)) << id;
    // A text that still contains its key has not been translated.
    EXPECT_THAT(perks.FindById(id)->DescriptionProvider->Description(), testing::Not(HasSubstr("CLANS_")));
    EXPECT_TRUE(The<engine::Assets<engine::Template>>().Exists(perks.FindById(id)->IconTemplate));
  }
  for (const auto& clan : seed.clans) {
    // The icon is used as an index and has to lie within the game's list.
    EXPECT_LT(size_t(clan.icon), core->ClanIcons().icons.size()) << clan.title;
    for (const auto& item : clan.chat) {
      if (item.info.Has("sticker_id")) EXPECT_TRUE(Stickers().GetStickerData(item.info["sticker_id"].Text()));
      if (item.info.Has("perk_id")) EXPECT_TRUE(perks.FindById(item.info["perk_id"].AsLong()));
    }
  }
  for (const StickerData& sticker : Stickers().StickersDictionary())
    EXPECT_TRUE(sticker.Picture.Exists()) << sticker.Id;
  for (const auto& icon : core->ClanIcons().icons)
    EXPECT_TRUE(icon.bigIcon.Exists() && icon.smallIcon.Exists());
  // Loading and looking up all of this must not have logged an error either.
  EXPECT_THAT(driver.Errors(), IsEmpty());
}

}  // namespace
}  // namespace Tovaru::Clans
