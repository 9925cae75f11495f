#include <gmock/gmock.h>

#include <set>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/net/http.h"
#include "services/clans/commands.h"
#include "services/players/commands.h"
#include "services/testing/dates.h"

namespace services {
namespace {

using engine::HttpFields;
using engine::The;
using testing::ElementsAre;

constexpr int64_t kHour = 3600, kDay = 24 * kHour;
constexpr int64_t kStart = 1'700'000'000;  // a Tuesday, late in the evening
constexpr const char *kWolves = "1", *kFull = "2", *kClosed = "6", *kVeterans = "9";  // of the seed

// How a game signs each command: whose private key, if any, and which fields.
struct Recipe {
  const char* keyOf;
  std::vector<const char*> fields;
};
const std::map<std::string, Recipe>& Recipes() {
  static const auto recipes = [] {
    std::map<std::string, Recipe> all{
        {"clan/create", {"clan[player_id]", {"clan[player_id]"}}},
        {"clan/update", {"admin_id", {"clan[id]", "admin_id"}}},
        {"clan/delete", {"admin_id", {"admin_id", "clan_id"}}},
        {"clan/view", {nullptr, {"id"}}},
        {"clan/incoming-players", {nullptr, {"clan_id", "admin_id"}}},
        {"clan/spend-perk", {"player_id", {"player_id", "perk_id"}}},
        {"clan/get-timeline", {nullptr, {"player_id", "clan_id"}}},
        {"clan-user/main-info", {nullptr, {"player_id"}}},
        {"clan-user/update-score", {"player_id", {"player_id", "clan_id", "score"}}},
        {"clan-user/join-clan", {"player_id", {"player_id", "clan_id"}}},
        {"clan-user/leave-clan", {"player_id", {"player_id", "clan_id"}}},
        {"clan-user/kick-user", {"admin_id", {"clan_id", "admin_id"}}},
        {"clan-user/promote-user", {"admin_id", {"clan_id", "admin_id"}}},
        {"clan-user/demote-user", {"admin_id", {"clan_id", "admin_id"}}},
        {"clan-user/give-resource", {"player_id", {"player_id", "request_id"}}},
        {"clan-user/ping", {nullptr, {"player_id", "receiver_id"}}},
        {"clan-user/battle-info", {nullptr, {"battle_id"}}},
        {"clan-user/battle-top-users", {nullptr, {"battle_id"}}},
        {"clan-user/grab-battle-reward", {"player_id", {"player_id", "battle_id"}}},
        {"chat/send", {"player_id", {"player_id", "country"}}},
        {"chat/read-region", {"player_id", {"player_id", "country"}}}};
    for (const char* command : {"clan/get-perks",
                                "clan/reset-perks",
                                "clan/stick-timeline",
                                "clan/unstick-timeline",
                                "clan-user/view",
                                "clan-user/accept-pushes",
                                "clan-user/send-badge",
                                "clan-user/send-sticker",
                                "clan-user/send-message",
                                "clan-user/request-resource",
                                "clan-user/check-resource",
                                "clan-user/grab-resources",
                                "clan-user/close-deal",
                                "chat/read-all",
                                "chat/send-clan",
                                "battle/start",
                                "battle/finish",
                                "battle/grab-reward",
                                "battle/get-info",
                                "battle/buy-energy",
                                "events/get",
                                "events/check-reward",
                                "events/event-reward"}) {
      all[command] = {"player_id", {"player_id"}};
    }
    return all;
  }();
  return recipes;
}

std::vector<std::string> Each(const Json& list, std::string_view key) {
  std::vector<std::string> values;
  for (const Json& item : list.AsList()) values.push_back(item[key].AsText());
  return values;
}

// The players "41" to "49" have the private key "pk". The seeded ones keep still unless a test wakes them.
struct ClanServerTest : testing::Test {
  engine::TemporaryFolder folder;
  std::unique_ptr<engine::Context> context;
  engine::Subscription listening;
  ClanSeed seed;
  int64_t now = kStart;
  int battles = 0;

  ClanServerTest() { Start(); }
  ~ClanServerTest() override {
    EXPECT_THAT(DatesLeftAhead(The<Server>()),
                testing::Each(testing::StartsWith("clan_battles.")));  // planned
    context.reset();
  }
  void Start() {
    context.reset();
    context = std::make_unique<engine::Context>();
    listening = The<engine::Log>().OnLine().Subscribe([](auto& line) { ADD_FAILURE() << line.text; });
    The<engine::DataFolder>().Set(folder.Path());
    The<engine::Settings>().Set("clan_server_secret", "s3cret");
    The<engine::Random>().Seed(1);
    The<engine::Http>().FinishBeforeFrame(true);
    Pass(0);
    seed = ClanSeed::Load();
    seed.habits = {};
    AddPlayerCommands(The<Server>());
    AddClanCommands(The<Server>(), seed);
    The<Server>().Start();
    The<Server>().Transact([](Database& db) {
      for (int id = 41; id < 50; ++id)
        db.Run("INSERT OR IGNORE INTO players (id, private_key, created_at) VALUES (?, 'pk', 0)", id);
    });
  }
  void WakeSeededPlayers() { AddClanCommands(The<Server>(), seed = ClanSeed::Load()); }
  void Pass(int64_t seconds) { The<engine::WallClock>().Set((now += seconds) * 1000); }

  static std::string Digest(const std::string& command, const HttpFields& fields) {
    std::map<std::string, std::string> sent(fields.begin(), fields.end());
    const Recipe& recipe = Recipes().at(command);
    std::string text;
    for (const char* name : recipe.fields) text += sent[name];
    const bool isAboutOther = command == "clan-user/view" && sent["player_id"] != sent["cur_player_id"];
    return engine::Md5Hex(text + "0a1b2c" + (recipe.keyOf && !isAboutOther ? "pk" : "") + "s3cret");
  }
  // The response, or the code of the refusal as a number. Of two fields with one name the first counts.
  Json Send(const std::string& command, HttpFields fields) {
    if (Recipes().contains(command))
      fields.insert(fields.end(), {{"rand_key", "0a1b2c"}, {"key", Digest(command, fields)}});
    for (size_t i = fields.size(); i-- > 0;) {
      if (std::any_of(fields.begin(), fields.begin() + i,
                      [&](auto& f) { return f.first == fields[i].first; }))
        fields.erase(fields.begin() + i);
    }
    auto asking = The<engine::Http>().Fetch(
        engine::HttpRequest::Post(The<Server>().Address() + "/clans/" + command, std::move(fields)));
    The<engine::Loop>().Step(0.1f);
    const Json reply = Json::TryParse(asking.Result().body).value_or(Json());
    return reply.Has("response") ? reply["response"] : reply["error_code"];
  }
  Json As(const std::string& player, const std::string& command, HttpFields fields = {}) {
    fields.insert(fields.end(), {{"player_id", player}, {"clan_id", clan}});
    return Send(command, std::move(fields));
  }
  Json Act(const std::string& moderator, const std::string& deed, const std::string& target) {
    return As(target, "clan-user/" + deed + "-user", {{"admin_id", moderator}});
  }
  Json Edit(const std::string& player, const std::string& command, HttpFields fields = {}) {
    fields.insert(fields.end(), {{"clan[player_id]", player},
                                 {"admin_id", player},
                                 {"clan[id]", clan},
                                 {"clan[title]", "Our 100% Clan"},
                                 {"clan[is_public]", "1"},
                                 {"clan[icon]", R"({"t":0,"id":5})"},
                                 {"clan[country]", "se"},
                                 {"clan[join_requirement]", "0"},
                                 {"player[score]", "100"}});
    return Send(command, std::move(fields));
  }
  Json Join(const std::string& player, const std::string& score = "100") {
    return As(player, "clan-user/join-clan", {{"score", score}});
  }
  // The first is its administrator.
  void Found(std::vector<std::string> members, HttpFields form = {}) {
    clan = Edit(members[0], "clan/create", std::move(form))["id"].Text();
    for (size_t i = 1; i < members.size(); ++i) Join(members[i]);
  }
  Json Clan() { return Send("clan/view", {{"id", clan}})["clan"]; }
  Json View(const std::string& player) { return As(player, "clan-user/view", {{"cur_player_id", player}}); }
  Json Timeline(const std::string& player, HttpFields fields = {}) {
    return As(player, "clan/get-timeline", std::move(fields))["timeline"];
  }
  Json Say(const std::string& player, const std::string& text) {
    return As(player, "clan-user/send-message", {{"message", text}});
  }
  Json SetScore(const std::string& player, const std::string& score, const std::string& spheres = "0") {
    return As(player, "clan-user/update-score", {{"score", score}, {"spheres_count", spheres}});
  }
  std::string AskForGold(const std::string& player) {
    As(player, "clan-user/request-resource",
       {{"resource_type", "0"}, {"resource_id", "1"}, {"value", "100"}});
    return Timeline(player, {{"filter[0][type]", "305"}, {"filter[0][state]", "1"}})[0]["info"]["request_id"]
        .Text();
  }
  Json GiveGold(const std::string& player, const std::string& request, const std::string& value) {
    return As(player, "clan-user/give-resource",
              {{"request_id", request}, {"resource_type", "0"}, {"resource_id", "1"}, {"value", value}});
  }
  Json Map(const std::string& player) { return As(player, "battle/get-info")["info"]; }
  Json StartBattle(const std::string& player) {
    return As(player, "battle/start", {{"battle_id", std::to_string(++battles)}, {"spend_energy", "1"}});
  }
  Json Finish(const std::string& player, int point, bool isWon, int score) {
    return As(player, "battle/finish",
              {{"battle_id", std::to_string(battles)},
               {"point_id", std::to_string(point)},
               {"result", isWon ? "1" : "0"},
               {"score", std::to_string(score)}});
  }
  void Fight(const std::string& player, int point, bool isWon, int score) {
    StartBattle(player);
    Finish(player, point, isWon, score);
  }

  std::string clan;
  const Json yes = Json::Object({{"successful", true}}), no = Json::Object({{"successful", false}});
};

// ---- Signatures and input ----

TEST_F(ClanServerTest, EverySignedCommandProvesItsDigest) {
  // These say that the table above is the games' own.
  EXPECT_EQ(Digest("clan/update", {{"clan[id]", "77"}, {"admin_id", "42"}}),
            "d1948df14e6910e0d192029ea68a86a3");
  EXPECT_EQ(Digest("clan-user/view", {{"player_id", "42"}, {"cur_player_id", "42"}}),
            "275d966872b0525200ac6d883f7f912d");
  EXPECT_EQ(Digest("clan-user/view", {{"player_id", "43"}, {"cur_player_id", "42"}}),
            "16ea57c51cbc5325d78a3ca403225309");

  const Request request{.fields = {{"player_id", "42"},
                                   {"cur_player_id", "42"},
                                   {"admin_id", "43"},
                                   {"clan[player_id]", "44"},
                                   {"receiver_id", "45"},
                                   {"clan_id", "1"},
                                   {"clan[id]", "2"},
                                   {"id", "3"},
                                   {"perk_id", "4"},
                                   {"score", "5.5"},
                                   {"request_id", "6"},
                                   {"battle_id", "7"},
                                   {"country", "us"},
                                   {"rand_key", "0a1b2c"}}};
  std::vector<std::string> open;
  for (const auto& [path, route] : The<Server>().Routes()) {
    if (!path.starts_with("/clans/")) continue;
    const std::string command = path.substr(7);
    if (!route.key) {
      open.push_back(command);
      continue;
    }
    std::string digest = Digest(command, request.fields);
    The<Server>().Transact(
        [&, &route = route](Database&) { EXPECT_EQ(route.key(request), digest) << command; });
    digest[0] ^= 1;
    HttpFields forged = request.fields;
    forged.emplace_back("key", digest);
    EXPECT_EQ(Send(command, forged), Json(kForbidden)) << command;
  }
  EXPECT_EQ(Recipes().size(), 44u);
  for (const auto& [command, recipe] : Recipes())
    EXPECT_TRUE(The<Server>().Routes().contains("/clans/" + command));
  EXPECT_THAT(open, ElementsAre("clan-user/perk-list", "clan/get-clans", "clan/get-players-clans",
                                "clan/search", "clan/search-recommend", "top/get-top"));
  EXPECT_EQ(As("43", "clan-user/view", {{"cur_player_id", "42"}})["state"], Json(3));
}

TEST_F(ClanServerTest, BadInputIsRefusedWithItsCode) {
  std::string faces;
  for (int i = 0; i < 12; ++i) faces += "🙂";
  const HttpFields wrong{{"clan[title]", "ab"},
                         {"clan[title]", faces + "🙂"},
                         {"clan[title]", "abc\xFF"},
                         {"clan[title]", "      "},
                         {"clan[title]", "Night\nWatch"},
                         {"clan[description]", std::string(256, 'x')},
                         {"clan[icon]", "5"},
                         {"clan[join_requirement]", "inf"},
                         {"player[score]", "-1"}};
  for (const auto& field : wrong)
    EXPECT_EQ(Edit("41", "clan/create", {field}), Json(kBadField)) << field.second;
  Found({"41"}, {{"clan[title]", faces}});
  EXPECT_EQ(Clan()["title"], Json(faces));
  EXPECT_EQ(Edit("41", "clan/create"), Json(kForbidden));
  EXPECT_EQ(Say("41", std::string(301, 'x')), Json(kBadField));
  EXPECT_EQ(Say("41", std::string(300, '\n')), Json(kBadField));
  Say("41", " One\n\r\n  \ntwo\n" + std::string(50, '3') + "\n4\n5\n6\n7\n");
  EXPECT_EQ(Timeline("41")[0]["info"]["message"], Json(" One\ntwo\n" + std::string(50, '3') + "\n4\n5 6 7 "));
  for (const char* command : {"chat/send", "chat/send-clan", "chat/read-region"})
    EXPECT_EQ(As("41", command, {{"message", "From nowhere"}}), Json(kBadField)) << command;
  EXPECT_EQ(Send("clan/view", {{"id", "999"}}), Json(kUnknown));
  EXPECT_EQ(As("7", "clan-user/main-info"), Json(kUnknown));
  EXPECT_EQ(Say("42", "Hello"), Json(9));
  EXPECT_EQ(As("42", "clan/get-timeline"), Json(9));
  EXPECT_EQ(As("42", "clan-user/send-badge", {{"badge_id", "b"}, {"level", "1"}}), Json(99));
  EXPECT_EQ(As("42", "clan-user/leave-clan"), no);
  clan = kFull;
  EXPECT_EQ(Join("42"), Json(10));
  clan = kVeterans;
  EXPECT_EQ(Join("42", "299"), Json(kForbidden));
  EXPECT_EQ(Join("42", "300"), yes);
}

// ---- Clans and members ----

TEST_F(ClanServerTest, EachRoleMayDoItsShare) {
  Found({"41", "42", "43", "44", "45"});
  EXPECT_EQ(Act("41", "promote", "42"), yes);
  EXPECT_EQ(Act("41", "promote", "45"), yes);
  EXPECT_EQ(Act("41", "promote", "45"), no);
  const std::vector<std::array<std::string, 3>> forbidden{
      {"43", "kick", "44"}, {"42", "kick", "45"},    {"42", "kick", "41"},  {"41", "kick", "41"},
      {"46", "kick", "44"}, {"42", "promote", "43"}, {"42", "demote", "45"}};
  for (const auto& [who, deed, whom] : forbidden)
    EXPECT_EQ(Act(who, deed, whom), Json(kForbidden)) << who << deed;
  EXPECT_EQ(Edit("43", "clan/update"), Json(kForbidden));
  EXPECT_EQ(Edit("42", "clan/update", {{"clan[title]", "Mine now"}}), Json(kForbidden));
  EXPECT_EQ(As("42", "clan/delete", {{"admin_id", "42"}}), Json(kForbidden));
  EXPECT_EQ(As("43", "clan/unstick-timeline"), Json(kForbidden));
  EXPECT_EQ(Edit("42", "clan/update", {{"clan[join_requirement]", "50"}})["updated_clan"]["join_requirement"],
            Json(50));
  EXPECT_EQ(Edit("41", "clan/update", {{"clan[title]", "Renamed"}})["updated_clan"]["title"],
            Json("Renamed"));

  EXPECT_EQ(Act("41", "demote", "45"), yes);
  EXPECT_EQ(Act("42", "kick", "45"), yes);
  EXPECT_EQ(View("45").Write(),
            R"({"state":1,"clan_title":"Renamed","kicked_by":"42","clan_icon":{"t":0,"id":5}})");
  EXPECT_EQ(As("44", "clan-user/leave-clan"), yes);
  EXPECT_EQ(View("44")["state"], Json(2));
  EXPECT_THAT(Each(Timeline("41"), "type"),
              ElementsAre("312", "302", "310", "309", "309", "304", "304", "304", "304"));
  EXPECT_EQ(Clan()["score"], Json(300));

  EXPECT_EQ(As("41", "clan-user/leave-clan"), yes);
  EXPECT_EQ(View("43")["state"], Json(4));
  EXPECT_EQ(View("43")["kicked_by"], Json("41"));
  EXPECT_EQ(Clan()["is_deleted"], Json(1));
  EXPECT_EQ(Join("43"), Json(kUnknown));
  EXPECT_EQ(Send("clan/search", {{"search", "Renamed"}})["clans"], Json::List());
}

// What goes beyond a role, a clan or a measure is refused and changes nothing.
TEST_F(ClanServerTest, ARightEndsWithTheRoleAndAtTheClan) {
  Found({"44", "45"});
  const std::string theirs = clan;
  Found({"41", "42", "43"});
  Act("41", "promote", "42");
  SetScore("43", "100", "1000");
  As("41", "clan/spend-perk", {{"perk_id", "1"}});
  Say("43", "Hello");
  const std::string message = Timeline("43")[0]["id"].AsText(), request = AskForGold("43");
  Edit("41", "clan/update", {{"clan[is_public]", "0"}});
  Join("46");

  const auto score = [](const char* points, const char* spheres) {
    return HttpFields{{"score", points}, {"spheres_count", spheres}};
  };
  const auto gift = [&](const char* value, const char* resource = "1") {
    return HttpFields{
        {"request_id", request}, {"resource_type", "0"}, {"resource_id", resource}, {"value", value}};
  };
  const auto act = [](const char* moderator) {
    return HttpFields{{"admin_id", moderator}, {"player_id", "43"}};
  };
  const Json forbidden = kForbidden, isBad = kBadField;
  struct Case {
    const char *who, *command;
    HttpFields fields;
    Json answer;
  };
  const std::vector<Case> cases{
      // a member, and an applicant
      {"43", "clan/incoming-players", {{"admin_id", "43"}}, forbidden},
      {"43", "clan/stick-timeline", {{"timeline_id", message}}, forbidden},
      {"43", "clan/unstick-timeline", {}, forbidden},
      {"43", "clan/spend-perk", {{"perk_id", "1"}}, forbidden},
      {"43", "clan/reset-perks", {}, forbidden},
      {"46", "clan/get-perks", {}, forbidden},
      {"46", "clan/get-timeline", {}, 9},
      {"46", "clan-user/update-score", score("100", "0"), forbidden},
      {"46", "clan-user/give-resource", gift("1"), forbidden},
      // the administrator of another clan
      {"44", "clan/incoming-players", {{"admin_id", "44"}}, forbidden},
      {"44", "clan/stick-timeline", {{"timeline_id", message}}, forbidden},
      {"44", "clan/stick-timeline", {{"timeline_id", message}, {"clan_id", theirs}}, no},
      {"44", "clan/unstick-timeline", {}, forbidden},
      {"44", "clan/get-timeline", {}, 9},
      {"44", "clan/delete", {{"admin_id", "44"}}, forbidden},
      {"44", "clan-user/kick-user", act("44"), forbidden},
      {"44", "clan-user/promote-user", act("44"), forbidden},
      {"44", "clan-user/demote-user", act("44"), forbidden},
      {"44", "clan-user/kick-user", {{"admin_id", "44"}, {"player_id", "43"}, {"clan_id", theirs}}, no},
      {"44", "clan-user/promote-user", {{"admin_id", "44"}, {"player_id", "46"}, {"clan_id", theirs}}, no},
      {"44", "clan-user/update-score", score("100", "0"), forbidden},
      {"44", "clan-user/leave-clan", {}, no},
      {"44", "clan-user/give-resource", gift("1"), 9},
      // what does not fit
      {"42", "clan-user/update-score", score("-1", "0"), isBad},
      {"42", "clan-user/update-score", score("1e101", "0"), isBad},
      {"42", "clan-user/update-score", score("nan", "0"), isBad},
      {"42", "clan-user/update-score", score("100", "-1"), isBad},
      {"42", "clan-user/update-score", score("100", "1000000000001"), isBad},
      {"42", "clan-user/give-resource", gift("0"), isBad},
      {"42", "clan-user/give-resource", gift("-5"), isBad},
      {"42", "clan-user/give-resource", gift("101"), isBad},
      {"42", "clan-user/give-resource", gift("1", "2"), isBad},
      {"43", "clan-user/give-resource", gift("1"), forbidden}};
  const auto state = [&] {
    Json all = Json::List({Clan()});
    The<Server>().Transact([&](Database& db) {
      all.Add(db.Rows("SELECT * FROM clans")).Add(db.Rows("SELECT * FROM clan_requests"));
    });
    return all;
  };
  const Json before = state();
  for (const Case& each : cases) {
    const std::string& detail = each.fields.empty() ? "" : each.fields.back().second;
    EXPECT_EQ(As(each.who, each.command, each.fields), each.answer) << each.who << each.command << detail;
  }
  EXPECT_EQ(state(), before);
}

TEST_F(ClanServerTest, AnApplicantIsNoMemberUntilHeIsAccepted) {
  seed.limits.members = 2;
  AddClanCommands(The<Server>(), seed);
  Found({"41", "42", "43"}, {{"clan[is_public]", "0"}});
  EXPECT_EQ(Clan()["amount_users"], Json(1));
  EXPECT_EQ(View("42")["clan_user"]["role"], Json(0));
  EXPECT_EQ(Say("42", "Let me in"), Json(9));
  EXPECT_EQ(As("42", "battle/get-info"), Json(kForbidden));
  EXPECT_EQ(As("42", "clan-user/main-info")["unread"], Json(0));
  EXPECT_EQ(Send("clan/get-players-clans", {{"ids[0]", "42"}, {"ids[1]", "41"}})["relations"].Write(),
            R"({"41":0})");
  EXPECT_EQ(As("", "clan/incoming-players", {{"admin_id", "42"}}), Json(kForbidden));
  EXPECT_EQ(As("", "clan/incoming-players", {{"admin_id", "41"}})["incoming"].Size(), 2u);
  EXPECT_EQ(Act("41", "promote", "42"), yes);
  EXPECT_EQ(Act("41", "promote", "43"), Json(10));
  EXPECT_EQ(Timeline("42")[0]["type"], Json(313));
}

TEST_F(ClanServerTest, TheSixthKickOfADayIsRefusedAndDeclinesDoNotCount) {
  Found({"41", "42", "43", "44", "45", "46", "47"});
  Edit("41", "clan/update", {{"clan[is_public]", "0"}});
  Join("48");
  for (const char* id : {"48", "42", "43", "44", "45", "46"}) EXPECT_EQ(Act("41", "kick", id), yes);
  EXPECT_EQ(Act("41", "kick", "47"), Json(9));
  EXPECT_EQ(Clan()["amount_users"], Json(2));
  Pass(kDay);
  EXPECT_EQ(Act("41", "kick", "47"), yes);
}

TEST_F(ClanServerTest, APingReachesMembersWhoAcceptPushes) {
  Found({"41", "42"});
  auto ping = [&](const char* whom) {
    return As("41", "clan-user/ping", {{"receiver_id", whom}})["ping_sent"];
  };
  EXPECT_EQ(ping("42"), Json(true));
  EXPECT_EQ(ping("43"), Json(false));
  As("42", "clan-user/accept-pushes", {{"accept", "0"}});
  EXPECT_EQ(View("42")["clan_user"]["accept_pushes"], Json(0));
  EXPECT_EQ(ping("42"), Json(false));
}

TEST_F(ClanServerTest, SearchAndRecommendationsFindWhatFits) {
  Found({"41"});
  auto search = [&](HttpFields form) { return Each(Send("clan/search", form)["clans"], "id"); };
  EXPECT_THAT(search({{"search", "N wOL"}}), ElementsAre(kWolves));
  EXPECT_THAT(search({{"search", "СТРАЖ"}}), ElementsAre("4"));
  EXPECT_THAT(search({{"search", "%"}}), ElementsAre(clan));
  EXPECT_THAT(search({{"search", "Ir_n"}}), ElementsAre());
  EXPECT_THAT(search({{"search", "#" + engine::ToLower(Clan()["tag"].Text())}, {"country", "de"}}),
              ElementsAre(clan));
  EXPECT_THAT(search({{"country", "us"}, {"score", "0"}}), ElementsAre(kWolves, "3"));
  EXPECT_THAT(search({{"country", "de"}, {"public", "1"}}), ElementsAre());
  EXPECT_THAT(search({{"page", "2"}}), ElementsAre());
  EXPECT_EQ(search({{"page", "-3"}}), search({{"page", "1"}}));
  EXPECT_THAT(
      Each(Send("clan/get-clans", {{"ids[0]", "3"}, {"ids[1]", "999"}, {"ids[2]", "1"}})["clans"], "id"),
      ElementsAre("3", "1"));

  const Json advice = Send("clan/search-recommend", {{"country", "de"}, {"score", "100"}, {"clan_id", clan}});
  EXPECT_EQ(advice["clans"][0]["id"], Json(kClosed));
  EXPECT_THAT(Each(advice["clans"], "id"),
              testing::Each(testing::Not(testing::AnyOf(kFull, kVeterans, clan))));
  EXPECT_EQ(advice["user_clan"]["id"], Json(clan));
  EXPECT_EQ(advice["country_top"][0]["country"], Json("us"));
}

TEST_F(ClanServerTest, TopsFollowTheScoresAndTheGainsOfTheirPeriods) {
  Found({"41"});
  auto top = [&](const char* period) {
    return As("", "top/get-top", {{"type", period}, {"country", "se"}})["top"];
  };
  const Json last = seed.clans.size() + 1;
  EXPECT_EQ(Clan()["place"], last);
  EXPECT_EQ(As("", "top/get-top", {{"type", "all_time"}})["place"], last);
  Pass(kDay);
  EXPECT_EQ(SetScore("41", "9100.5")["clan_score"], Json(9100.5));
  EXPECT_EQ(Clan()["place"], Json(1));
  EXPECT_EQ(Clan()["old_place"], last);
  EXPECT_EQ(top("daily")[0], Json::Object({{"clan_id", clan}, {"score", 9000.5}, {"place", 1}}));
  Pass(kDay);
  EXPECT_EQ(top("daily")[0]["score"], Json(0));
  EXPECT_EQ(top("weekly")[0]["score"], Json(9000.5));
  Pass(4 * kDay);
  EXPECT_EQ(top("weekly")[0]["score"], Json(0));
  EXPECT_GT(As("", "top/get-top", {{"type", "daily"}})["top"][0]["score"].AsDouble(), 0);  // a seeded clan's
}

TEST_F(ClanServerTest, OfEqualClansWhicheverGotThereFirstStaysAhead) {
  Found({"41"});
  const std::string older = std::exchange(clan, "");
  Found({"42"});
  const std::string first = clan;
  SetScore("42", "9100");
  Pass(60);
  clan = older;
  SetScore("41", "9100");
  for (const char* period : {"all_time", "weekly", "daily"}) {
    for (const char* country : {"", "se"}) {
      const auto top = [&](const std::string& own) {
        return Send("top/get-top", {{"type", period}, {"country", country}, {"clan_id", own}});
      };
      EXPECT_EQ(Each(top(first)["top"], "clan_id").at(1), older) << period << country;
      EXPECT_EQ(top(first)["place"], Json(1)) << period << country;
      EXPECT_EQ(top(older)["place"], Json(2)) << period << country;
    }
  }
}

// ---- Chats ----

TEST_F(ClanServerTest, AClansChatHasPagesFiltersAndUnreadItems) {
  Found({"41", "42"});
  for (int i = 0; i < 20; ++i) Say("41", std::to_string(i));
  As("42", "clan-user/send-sticker", {{"sticker_id", "hello"}});
  EXPECT_EQ(As("42", "clan-user/main-info")["unread"], Json(20));
  const Json older = Timeline("42", {{"page", "2"}});
  EXPECT_THAT(Each(older, "type"), ElementsAre("311", "304"));
  EXPECT_EQ(As("42", "clan-user/main-info")["last_entry"], Json(0));
  const Json newest = Timeline("42", {{"page", "0"}});
  EXPECT_EQ(newest.Size(), 20u);
  EXPECT_EQ(As("42", "clan-user/main-info")["last_entry"], newest[0]["id"]);
  EXPECT_EQ(As("42", "clan-user/main-info")["unread"], Json(0));
  EXPECT_EQ(Timeline("42", {{"page", "3"}}), Json::List());

  As("41", "clan-user/send-sticker", {{"sticker_id", "hello"}});
  EXPECT_EQ(As("42", "clan-user/main-info")["unread"], Json(1));
  Timeline("42", {{"filter[0][type]", "319"}, {"filter[0][state]", "0"}});
  EXPECT_EQ(As("42", "clan-user/main-info")["unread"], Json(0));
  EXPECT_EQ(As("42", "clan-user/main-info")["last_entry"], newest[0]["id"]);

  const std::string first = older[0]["id"].AsText();
  As("42", "clan-user/send-message",
     {{"message", "Yes"}, {"mentioned_player", "41"}, {"mentioned_message_id", first}});
  const Json filtered = Timeline("42", {{"filter[0][type]", "311"},
                                        {"filter[0][state]", "1"},
                                        {"filter[1][type]", "319"},
                                        {"filter[1][state]", "0"}});
  EXPECT_THAT(Each(filtered, "type"), ElementsAre("311", "304"));
  EXPECT_EQ(filtered[0]["info"]["mentioned_message"], Json("0"));
  As("42", "clan-user/send-message",
     {{"message", "Hm"}, {"mentioned_player", "1001"}, {"mentioned_message_id", "2"}});
  EXPECT_EQ(Timeline("42")[0]["info"].Write(), R"({"mentioned_message_id":0,"message":"Hm"})");

  EXPECT_EQ(As("41", "clan/stick-timeline", {{"timeline_id", "2"}}), no);  // of another clan
  EXPECT_EQ(As("41", "clan/stick-timeline", {{"timeline_id", first}}), yes);
  EXPECT_EQ(As("42", "clan/get-timeline")["sticked"], older[0]);
  As("41", "clan/unstick-timeline");
  EXPECT_TRUE(As("42", "clan/get-timeline")["sticked"].IsNull());
}

TEST_F(ClanServerTest, TheGlobalChatShowsAuthorsClansAndAdverts) {
  Found({"41"});
  const std::string seen = As("42", "chat/read-all")["messages"][0]["id"].AsText();
  As("42", "chat/send", {{"country", "se"}, {"message", "Hej"}});
  Say("41", "Between them");
  As("41", "chat/send-clan", {{"country", "se"}, {"message", "Come"}});
  EXPECT_EQ(As("42", "chat/send-clan", {{"country", "se"}}), Json(9));
  const Json region = As("43", "chat/read-region", {{"country", "se"}})["messages"];
  EXPECT_THAT(Each(region, "clan_id"), ElementsAre(clan, ""));
  EXPECT_EQ(region[0]["id"].AsLong(), region[1]["id"].AsLong() + 2);
  EXPECT_EQ(region[0]["message"]["title"], Json("Our 100% Clan"));
  EXPECT_EQ(region[0]["message"]["icon"], Json(R"({"t":0,"id":5})"));
  EXPECT_EQ(region[1]["message"]["message"], Json("Hej"));
  EXPECT_EQ(As("43", "clan-user/main-info", {{"last_chat_id", seen}})["unread_chat_count"], Json(2));
  As("41", "clan/delete", {{"admin_id", "41"}});
  EXPECT_EQ(As("43", "chat/read-all")["messages"][0]["clan_deleted"], Json(1));
}

TEST_F(ClanServerTest, AChatKeepsItsNewestItemsAndThePinnedOne) {
  Found({"41"});
  Say("41", "Rules");
  const std::string rules = Timeline("41")[0]["id"].AsText();
  As("41", "clan/stick-timeline", {{"timeline_id", rules}});
  The<Server>().Transact([&](Database& db) {
    db.Run(R"(WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1500)
              INSERT INTO chat_items (room, type, player_id, date, info)
              SELECT ?, 311, '41', 0, json_object('message', i) FROM n)",
           clan);
  });
  Say("41", "Newest");
  EXPECT_EQ(Timeline("41")[0]["info"]["message"], Json("Newest"));
  EXPECT_EQ(Timeline("41", {{"page", "50"}}).Size(), 20u);
  EXPECT_THAT(Each(Timeline("41", {{"page", "51"}}), "id"), ElementsAre(rules));
}

TEST_F(ClanServerTest, ADealIsMadeOnceHoweverOftenItIsSentAndNeverAfterItWasClosed) {
  const Json founded = Edit("41", "clan/create", {{"deal_id", "a"}});
  EXPECT_EQ(Edit("41", "clan/create", {{"deal_id", "a"}}), founded);
  EXPECT_EQ(As("41", "clan-user/close-deal", {{"deal_id", "a"}}), founded);
  EXPECT_EQ(Edit("41", "clan/create", {{"deal_id", "b"}}), Json(kForbidden)) << "he has a clan";
  EXPECT_EQ(As("41", "clan-user/close-deal", {{"deal_id", "b"}}), no);
  EXPECT_EQ(As("42", "clan-user/close-deal", {{"deal_id", "a"}}), no) << "of another player";
  EXPECT_EQ(Edit("42", "clan/create", {{"deal_id", "a"}}), no);
  EXPECT_EQ(View("42")["state"], Json(3));

  for (int i = 0; i < 120; ++i) As("42", "clan-user/close-deal", {{"deal_id", std::to_string(i)}});
  for (int i = 0; i < 120; ++i)  // he asks about another one, and need not prove who he is
    As("41", "clan-user/view", {{"cur_player_id", "42"}, {"deal_id", std::to_string(i)}});
  EXPECT_EQ(As("41", "clan-user/close-deal", {{"deal_id", "a"}}), founded) << "his own are few";
  The<Server>().Transact([](Database& db) {
    EXPECT_EQ(db.Rows("SELECT min(id + 0) AS first, count(*) AS n FROM deals WHERE sender = '42'").Write(),
              R"([{"first":20,"n":100}])");
  });
}

// ---- Gifts and perks ----

TEST_F(ClanServerTest, GiftsFillARequestAndAreFetchedOnce) {
  Found({"41", "42", "43"});
  const std::string request = AskForGold("41");
  EXPECT_EQ(GiveGold("41", request, "33"), Json(kForbidden));
  EXPECT_EQ(GiveGold("42", "1", "33"), Json(9));
  EXPECT_EQ(GiveGold("42", request, "1e90"), Json(kBadField));
  for (int part = 1; part <= 3; ++part)
    EXPECT_EQ(GiveGold("42", request, "33"),
              Json::Object({{"resource_collected", 33 * part}, {"part", part}}));
  EXPECT_EQ(GiveGold("42", request, "33"), Json(13));
  EXPECT_EQ(GiveGold("43", request, "33")["resource_collected"], Json(100));
  EXPECT_EQ(GiveGold("43", request, "33"), Json(12));
  EXPECT_EQ(As("42", "clan-user/main-info")["given_resources"], Json::List({std::stoi(request)}));
  const std::string unserved = AskForGold("43");
  Pass(seed.limits.requestLasts);
  EXPECT_EQ(GiveGold("42", unserved, "33"), Json(12));

  Start();
  EXPECT_EQ(As("41", "clan-user/main-info")["amount_donations"], Json(4));
  const Json gifts = As("41", "clan-user/check-resource")["requests"][request]["donations"];
  EXPECT_THAT(Each(gifts, "value"), ElementsAre("33", "33", "33", "33"));
  const std::vector<std::string> ids = Each(gifts, "donation_id");
  auto grab = [&](const char* player, HttpFields list) {
    return As(player, "clan-user/grab-resources", list)["grabbed"];
  };
  EXPECT_EQ(grab("42", {{"donations[0]", ids[0]}}), Json(false));
  EXPECT_EQ(grab("41", {{"donations[0]", ids[0]}}), Json(true));
  EXPECT_EQ(grab("41", {{"donations[0]", ids[1]}, {"donations[1]", ids[0]}}), Json(false));
  EXPECT_EQ(As("41", "clan-user/check-resource")["requests"][request]["donations"].Size(), 3u);
}

TEST_F(ClanServerTest, WhoHasLostTheAnswerToHisRequestGetsItAgain) {
  Found({"41", "42"});
  const auto ask = [&](const char* resource, const std::string& latest = "") {
    return As(
        "41", "clan-user/request-resource",
        {{"resource_type", "0"}, {"resource_id", resource}, {"value", "5"}, {"latest_request_id", latest}});
  };
  const Json made = ask("1");
  EXPECT_EQ(made["age"], Json(0));
  Pass(kHour);
  Start();
  EXPECT_EQ(ask("2").Write(), Json(made).Set("age", kHour).Write()) << "also when he asks for something else";
  As("41", "clan-user/leave-clan");
  clan = kWolves;
  Join("41");
  EXPECT_EQ(ask("1")["request_id"], made["request_id"]) << "he has not waited there either";

  const Json next = ask("1", made["request_id"].Text());
  EXPECT_NE(next["request_id"], made["request_id"]) << "he has waited, though our clock was set back";
  Pass(seed.limits.requestEvery - 5);
  const Json third = ask("1");
  EXPECT_NE(third["request_id"], next["request_id"]) << "an older game counts a little faster";

  Pass(2 * seed.limits.requestEvery);
  View("41");
  Pass(2 * kHour - 3 * seed.limits.requestEvery);  // the second request stays where it was, the third moves
  EXPECT_NE(ask("1", third["request_id"].Text())["request_id"], next["request_id"])
      << "our clock was set back";
}

TEST_F(ClanServerTest, SpheresMakePointsAndALevelCostsOne) {
  Found({"41", "42"});
  auto spend = [&](const char* player, const char* perk) {
    return As(player, "clan/spend-perk", {{"perk_id", perk}});
  };
  SetScore("41", "100", "70");
  EXPECT_EQ(spend("41", "1"), Json(kForbidden));
  SetScore("42", "100", "650");
  EXPECT_EQ(Timeline("41")[0]["info"]["points"], Json(7));
  EXPECT_EQ(spend("42", "1"), Json(kForbidden));
  EXPECT_EQ(spend("41", "9"), Json(kUnknown));
  for (int level = 1; level <= 5; ++level) EXPECT_EQ(spend("41", "1")["perks"][0]["level"], Json(level));
  EXPECT_EQ(spend("41", "1"), Json(kForbidden));
  EXPECT_EQ(As("42", "clan/get-perks").Write(),
            R"({"available_perks":2,"spheres_count":20,"spheres_for_perk":100,"max_level":5})");
  EXPECT_EQ(Send("clan-user/perk-list", {{"player_ids[0]", "42"}})["players"][0]["perks"], Clan()["perks"]);
  EXPECT_EQ(As("41", "clan/reset-perks"), yes);
  EXPECT_EQ(As("42", "clan/get-perks")["available_perks"], Json(7));
}

// ---- Maps and the calendar ----

TEST_F(ClanServerTest, EnergyIsTakenAtTheStartGrowsBackAndIsBought) {
  Found({"41"});
  EXPECT_EQ(Map("41")["energy"].Write(),
            R"({"energy":5,"max_energy":5,"regen":-1,"buys_left":3,"full_regen_time":-1})");
  Pass(100);
  const int64_t spent = now;
  for (int left = 4; left >= 0; --left) EXPECT_EQ(StartBattle("41")["energy"]["energy"], Json(left));
  EXPECT_EQ(Finish("41", 0, true, 1)["energy"]["energy"], Json(0));
  EXPECT_EQ(Finish("41", 0, true, 1), Json(kConflict));
  EXPECT_EQ(StartBattle("41"), Json(kForbidden));
  EXPECT_EQ(As("41", "battle/start", {{"battle_id", "free"}, {"spend_energy", "0"}}), Json(kForbidden));
  EXPECT_EQ(Finish("41", 0, true, 1), Json(kUnknown));
  Pass(2 * 1800 + 5);
  const Json energy = StartBattle("41")["energy"];
  EXPECT_EQ(energy["energy"], Json(1));
  EXPECT_EQ(energy["regen"], Json(spent + 3 * 1800));
  EXPECT_EQ(energy["full_regen_time"], Json(spent + 6 * 1800));
  EXPECT_EQ(Finish("41", 7, true, 1), Json(kBadField));
  for (int left = 2; left >= 0; --left)
    EXPECT_EQ(As("41", "battle/buy-energy")["energy"]["buys_left"], Json(left));
  EXPECT_EQ(As("41", "battle/buy-energy"), Json(kForbidden));
  EXPECT_EQ(Map("41")["energy"]["energy"], Json(5));
  EXPECT_EQ(Map("41")["players_points_total"]["41"], Json(2));
}

TEST_F(ClanServerTest, AMapIsFoughtPlacedAndPaidOnce) {
  Found({"43"});
  const std::string rival = clan;
  Found({"41", "42"});
  Fight("41", 0, true, 4);
  Fight("41", 6, false, 2);
  Fight("43", 0, true, 4);
  Fight("43", 1, true, 2);
  Json map = Map("41");
  EXPECT_EQ(map["end_time"], Json(now + kDay));
  EXPECT_EQ(Map("43")["points"]["clans_total"], map["points"]["clans_total"]);
  EXPECT_EQ(map["points"]["clans_total"].Size(), 3u);
  EXPECT_EQ(map["points"]["clans_points"][clan], Json::List({5, 0, 0, 0, 0, 0, 2}));
  EXPECT_EQ(map["points"]["clans_total"][clan], Json(7));
  EXPECT_EQ(map["results"]["clans_total"][clan], Json(7 + 20));  // a draw on the first point pays nobody
  EXPECT_EQ(map["results"]["player_clan_points"], Json::List({6}));
  EXPECT_EQ(map["results"]["places"][rival], Json(2));
  EXPECT_EQ(map["players_points_total"], Json::Object({{"41", 7}, {"42", 0}}));
  EXPECT_EQ(map["boss_damage"][clan], Json("2"));
  EXPECT_EQ(map["reward_available"], Json(2));
  EXPECT_EQ(As("41", "battle/grab-reward"), no);
  EXPECT_EQ(As("41", "clan-user/main-info")["events"]["clan_battle"]["battle_end_time"], map["end_time"]);
  EXPECT_EQ(As("41", "events/get")["current_event"][0]["end_date"], map["end_time"]);

  StartBattle("41");
  Pass(kDay);
  EXPECT_EQ(Finish("41", 0, true, 1), Json(kForbidden));
  EXPECT_EQ(Map("41")["battle_finished"], Json(1));
  EXPECT_EQ(Map("41")["reward_available"], Json(0));
  EXPECT_EQ(Map("42")["reward_available"], Json(2));
  EXPECT_EQ(Send("clan/view", {{"id", clan}})["badges"].Write(),
            R"([{"badge_id":"clan_versus_wins","level":1}])");
  EXPECT_EQ(Timeline("41")[0]["type"], Json(323));

  const Json ended = As("43", "events/get")["history"][0];
  const HttpFields event{{"event_id", ended["event_id"].AsText()}};
  EXPECT_EQ(ended["place"], Json(2));
  EXPECT_EQ(ended["got_reward"], Json(false));
  EXPECT_EQ(As("42", "events/event-reward", event), Json(kUnknown));
  EXPECT_EQ(As("41", "battle/grab-reward"), yes);
  EXPECT_EQ(As("41", "battle/grab-reward"), no);
  EXPECT_EQ(As("41", "events/check-reward", event)["got_reward"], Json(true));
  EXPECT_EQ(As("41", "events/event-reward", event), Json(kConflict));
  Pass(kHour);
  EXPECT_EQ(Map("41")["reward_available"], Json(1));  // the rival's prize keeps the results
  EXPECT_EQ(As("43", "events/event-reward", event), yes);
  map = Map("41");
  EXPECT_EQ(map["end_time"], Json(now + kDay));
  EXPECT_EQ(map["players_points_total"]["41"], Json(0));
}

TEST_F(ClanServerTest, WhoGoesOverToTheWinnersKeepsThePrizeOfHisOwnPlace) {
  Found({"43", "44"});
  const std::string losers = clan;
  Found({"41"});
  Fight("41", 0, true, 5);
  Fight("44", 1, true, 2);
  Pass(kDay);
  EXPECT_EQ(Map("44")["reward_available"], Json(0));
  As("44", "clan-user/leave-clan", {{"clan_id", losers}});
  Join("44");
  EXPECT_EQ(Map("44")["reward_available"], Json(2));
  EXPECT_EQ(As("44", "battle/grab-reward"), no);
  const Json ended = As("44", "events/get")["history"][0];
  EXPECT_EQ(ended["place"], Json(2));
  EXPECT_EQ(As("44", "events/event-reward", {{"event_id", ended["event_id"].AsText()}}), yes);
}

TEST_F(ClanServerTest, ResultsStayWithinTheirLimitsAndAPrizeWaitsInTheCalendar) {
  Found({"41"});
  const Json end = Map("41")["end_time"];
  Pass(kDay + 599);
  EXPECT_EQ(Map("41")["end_time"], end);
  Pass(1);
  Fight("41", 0, true, 5);
  const Json owing = Map("41")["end_time"];
  Pass(2 * kDay - 1);
  EXPECT_EQ(Map("41")["end_time"], owing);
  for (int i = 0; i < 4; ++i, Pass(2 * kDay)) Map("41");
  As("41", "clan-user/leave-clan");
  const Json prize = As("41", "events/get")["history"][0];
  EXPECT_EQ(prize["end_date"], owing);
  EXPECT_EQ(As("41", "events/event-reward", {{"event_id", prize["event_id"].AsText()}}), yes);
}

TEST_F(ClanServerTest, OnAnyDateOneEventRunsTwoAreComingAndTwoHaveEnded) {
  Found({"41"});
  for (int step = 0; step < 6; ++step, Pass(17 * kHour)) {
    for (const char* player : {"41", "42"}) {
      const Json calendar = As(player, "events/get");
      std::set<std::string> ends;
      for (const auto& [name, list] : calendar.AsObject()) {
        EXPECT_EQ(list.Size(), name == "current_event" ? 1u : 2u);
        for (const Json& event : list.AsList()) {
          ends.insert(event["end_date"].AsText());
          EXPECT_EQ(event["end_date"].AsLong() <= now, name == "history");
          EXPECT_EQ(event["start_date"].AsLong() > now, name == "future_events");
          EXPECT_EQ(event["got_reward"], Json(true));
        }
      }
      EXPECT_EQ(ends.size(), 5u);
    }
  }
}

TEST_F(ClanServerTest, AClanBattleCountsGainsAndPaysItsLeadersOnce) {
  Found({"41", "42"});
  EXPECT_EQ(As("41", "clan-user/main-info")["next_battle_time"], Json(-1));
  seed.clanBattles = {{.startsAfter = kHour, .lasts = kHour, .personalPrizes = 1}};
  AddClanCommands(The<Server>(), seed);
  EXPECT_EQ(As("41", "clan-user/main-info")["next_battle_time"], Json(now + kHour));
  SetScore("41", "500");
  Pass(kHour);
  EXPECT_EQ(As("41", "clan-user/main-info")["have_battle"], Json(true));
  SetScore("41", "510");
  SetScore("42", "130");
  const Json user = View("41")["clan_user"];
  EXPECT_EQ(user["battle_start_score"], Json(500));
  const HttpFields battle{{"battle_id", user["battle_id"].AsText()}};
  EXPECT_EQ(Send("clan-user/battle-info", battle)["battle"]["clans"],
            Json::List({Json::Object({{"id", clan}, {"score", 40}, {"time_upd", now}})}));
  EXPECT_THAT(Each(Send("clan-user/battle-top-users", battle)["users"], "battle_score"),
              ElementsAre("30", "10"));
  auto grab = [&](const char* player) {
    return As(player, "clan-user/grab-battle-reward", battle)["success"];
  };
  EXPECT_EQ(grab("42"), Json(false));
  Pass(kHour);
  EXPECT_EQ(grab("41"), Json(false));
  EXPECT_EQ(grab("42"), Json(true));
  EXPECT_EQ(grab("42"), Json(false));
  EXPECT_EQ(Send("clan-user/battle-info", {{"battle_id", "9"}}), Json(kUnknown));
}

// ---- The seeded players ----

TEST_F(ClanServerTest, SeededPlayersAcceptGiveAskAndFight) {
  WakeSeededPlayers();
  clan = kClosed;
  Join("41");
  Pass(seed.habits.acceptAfter - 1);
  EXPECT_EQ(View("41")["clan_user"]["role"], Json(0));
  Pass(1);
  EXPECT_EQ(View("41")["clan_user"]["role"], Json(1));
  EXPECT_EQ(GiveGold("41", "0", "1"), Json(9));
  EXPECT_THAT(Each(Timeline("41"), "type"), testing::Contains("305"));

  Map("41");
  const std::string request = AskForGold("41");
  auto gifts = [&](const char* what = "value") {
    return Each(As("41", "clan-user/check-resource")["requests"][request]["donations"], what);
  };
  Pass(seed.habits.giveEvery);
  EXPECT_THAT(gifts(), ElementsAre("34"));
  EXPECT_THAT(gifts(), ElementsAre("34"));
  EXPECT_EQ(
      As(gifts("player_id")[0], "clan-user/view", {{"cur_player_id", "41"}})["clan_user"]["last_online_date"],
      Json(now));
  Pass(kDay - kHour);
  EXPECT_THAT(gifts(), ElementsAre("34", "34", "32"));
  const Json map = Map("41");
  for (const auto& [id, stars] : map["points"]["clans_total"].AsObject()) EXPECT_GE(stars.AsInt(), 30) << id;
  EXPECT_EQ(Map("41"), map);
}

TEST_F(ClanServerTest, SeededPlayersTalkAndTheirRequestsLeaveTheChatWhenTheyEnd) {
  WakeSeededPlayers();
  clan = kWolves;
  Join("41");
  const size_t planted = seed.clans[0].chat.size();
  std::set<std::string> said;
  for (int32_t day = 1; day <= 30; ++day) {
    Pass(kDay);
    size_t requests = 0;
    const Json page = Timeline("41");
    for (const Json& item : page.AsList()) {
      if (item["id"].AsLong() > int64_t(planted) && item["type"] == Json(311))
        said.insert(item["info"]["message"].Text());
      requests += item["type"] == Json(305);
    }
    EXPECT_LE(requests, 1u) << "on day " << day;
    EXPECT_EQ(As("41", "clan-user/main-info")["unread"], Json(0));
  }
  EXPECT_GE(said.size(), 40u);

  const Json newest = Timeline("41")[0];
  const Json author =
      As(newest["player_id"].Text(), "clan-user/view", {{"cur_player_id", "41"}})["clan_user"];
  EXPECT_GE(author["last_online_date"].AsLong(), newest["date"].AsLong());

  Pass(60 * kDay);
  EXPECT_LE(As("41", "clan-user/main-info")["unread"].AsInt(), 20) << "nobody reads two months of talk";
  const Json page = Timeline("41");
  std::set<int64_t> days;
  for (const Json& item : page.AsList()) days.insert((now - item["date"].AsLong()) / kDay);
  EXPECT_THAT(days, testing::IsSupersetOf({1, 2, 3})) << "they have not said all of it just now";
}

TEST_F(ClanServerTest, WhoeverJoinsAfterDaysOrComesBackFindsThatTheyHaveTalkedBeforeHim) {
  WakeSeededPlayers();
  Found({"42"});
  EXPECT_EQ(Timeline("42").Size(), 0u) << "nobody else is there";
  std::map<std::string, Json> said;  // and when
  for (const char* joined : {kWolves, kClosed}) {
    clan = joined;
    for (const int64_t days : {5, 0, 30}) {
      Pass(days * kDay + kHour);
      Join("41");
      Pass(kHour);
      const Json page = Timeline("41");
      std::set<int64_t> talkedOn;  // so many days ago
      for (const Json& item : page.AsList()) {
        if (item["type"] != Json(311)) continue;
        const int64_t age = now - item["date"].AsLong();
        EXPECT_GT(age, kHour - 1) << "after he came";
        talkedOn.insert(age / kDay);
        const auto [at, isNew] = said.emplace(clan + item["info"]["message"].Text(), item["id"]);
        EXPECT_EQ(at->second, item["id"]) << "again: " << at->first;
      }
      EXPECT_THAT(talkedOn, testing::IsSupersetOf({0, 1, 2})) << "in clan " << clan;
      EXPECT_EQ(As("41", "clan-user/leave-clan"), yes);
    }
  }
}

TEST_F(ClanServerTest, TheGlobalChatIsAliveForWhoeverComesDailyOrAfterWeeks) {
  WakeSeededPlayers();
  const auto read = [&](HttpFields fields = {}) { return As("41", "chat/read-all", fields)["messages"]; };
  const auto unread = [&](const Json& seen) {
    return As("41", "clan-user/main-info", {{"last_chat_id", seen.AsText()}})["unread_chat_count"].AsInt();
  };
  std::set<std::string> said;
  for (int32_t day = 1; day <= 14; ++day) {
    const Json seen = read()[0]["id"];
    Pass(kDay);
    EXPECT_THAT(unread(seen), testing::AllOf(testing::Ge(5), testing::Le(20))) << "on day " << day;
    const Json page = read();
    for (const Json& item : page.AsList()) {
      if (item["id"].AsLong() > seen.AsLong())
        EXPECT_TRUE(said.insert(item["message"]["message"].Text()).second) << "again on day " << day;
    }
  }
  Pass(60 * kDay);
  EXPECT_THAT(unread(0), testing::AllOf(testing::Ge(5), testing::Le(20)));
  std::set<int64_t> days;
  int64_t later = now;
  for (const char* page : {"1", "2"}) {
    const Json items = read({{"page", page}});
    for (const Json& item : items.AsList()) {
      const int64_t date = item["date"].AsLong();
      EXPECT_LE(date, std::exchange(later, date));
      days.insert((now - date) / kDay);
    }
  }
  EXPECT_THAT(days, ElementsAre(0, 1, 2, 3, 4)) << "two pages are some days of talk";
  const Json russian = As("41", "chat/read-region", {{"country", "ru"}})["messages"];
  EXPECT_GT(russian[5]["date"].AsLong(), now - 4 * kDay);
}

TEST_F(ClanServerTest, WhatSeededPlayersGainInAWeekStaysTheirs) {
  clan = kWolves;
  Join("41");
  auto scoreAfter = [&](int64_t days) {
    Pass(days * kDay);
    return As("1003", "clan-user/view", {{"cur_player_id", "41"}})["clan_user"]["score"];
  };
  const double total = Clan()["score"].AsDouble();
  EXPECT_EQ(scoreAfter(0), Json(196));
  EXPECT_EQ(scoreAfter(7), Json(196 + 71));
  EXPECT_GT(Clan()["score"].AsDouble(), total);
  EXPECT_EQ(scoreAfter(3 * 7), Json(196 + 4 * 71));
  EXPECT_EQ(scoreAfter(70 * 7), Json(1000)) << "he has won the story";
}

TEST_F(ClanServerTest, AFewFreePlayersComeToANewClanButNotBackAfterAKick) {
  WakeSeededPlayers();
  Found({"42"}, {{"clan[is_public]", "0"}});
  const std::string closed = clan;
  Found({"41"});
  Pass(seed.habits.visitEvery);
  EXPECT_EQ(Clan()["amount_users"], Json(2));
  const std::string first =
      Timeline("41", {{"filter[0][type]", "305"}, {"filter[0][state]", "0"}})[0]["player_id"].Text();
  EXPECT_EQ(Act("41", "kick", first), yes);
  Pass(kDay);
  EXPECT_EQ(Clan()["amount_users"], Json(1 + seed.habits.mostVisitors));
  EXPECT_THAT(Each(Clan()["clan_members"], "player_id"), testing::Not(testing::Contains(first)));
  clan = closed;
  EXPECT_EQ(Clan()["amount_users"], Json(1));
  EXPECT_EQ(Clan()["clan_members"].Size(), size_t(1 + seed.habits.mostVisitors));
}

// ---- A clock that ran ahead and is set right ----

TEST_F(ClanServerTest, WhatWasDoneOnAWrongDateGoesOnFromThereOnTheRightOne) {
  constexpr int64_t kAhead = 30 * kDay;
  WakeSeededPlayers();
  Found({"41", "42", "43", "44", "45", "46", "47"});
  const Json past = Map("41");
  Pass(kAhead);
  for (int i = 0; i < 5; ++i) StartBattle("41");
  Finish("41", 0, true, 4);
  const std::string request = AskForGold("41");
  SetScore("41", "500");
  for (const char* id : {"42", "43", "44", "45", "46"}) EXPECT_EQ(Act("41", "kick", id), yes);
  Say("41", "What day is it?");
  Pass(100);
  const Json map = Map("41"), chat = Timeline("41");

  Pass(-kAhead);
  Start();  // the servers may have been off meanwhile
  WakeSeededPlayers();
  const Json energy = Map("41")["energy"];
  EXPECT_EQ(Map("41")["end_time"], Json(map["end_time"].AsLong() - kAhead));
  EXPECT_EQ(Map("41")["players_points_total"], map["players_points_total"]);
  EXPECT_EQ(energy["energy"], Json(0));
  EXPECT_EQ(energy["regen"], Json(map["energy"]["regen"].AsLong() - kAhead));
  EXPECT_EQ(Act("41", "kick", "47"), Json(9));
  EXPECT_EQ(As("", "top/get-top", {{"type", "daily"}, {"country", "se"}})["top"][0]["score"], Json(400));
  const Json calendar = As("41", "events/get");
  for (const Json& event : calendar["history"].AsList()) EXPECT_LE(event["end_date"].AsLong(), now);

  Say("41", "So it is still today");
  const Json later = Timeline("41");
  EXPECT_EQ(later[1]["id"], chat[0]["id"]);
  EXPECT_EQ(later[1]["date"], Json(chat[0]["date"].AsLong() - kAhead));
  Pass(seed.habits.giveEvery);
  EXPECT_GT(As("41", "clan-user/check-resource")["requests"][request]["donations"].Size(), 0u);
  Pass(seed.versus.energyEvery);
  EXPECT_EQ(Map("41")["energy"]["energy"], Json(1));
  Pass(kDay);
  EXPECT_EQ(Map("41")["battle_finished"], Json(1));
}

TEST_F(ClanServerTest, TheSeedIsPlantedWholeAndOnce) {
  Start();
  const Json clans = Send("clan/search", {})["clans"];
  ASSERT_EQ(clans.Size(), seed.clans.size());
  std::set<std::string> tags;
  for (const Json& planted : clans.AsList()) {
    const ClanSeed::Clan& given = seed.clans.at(planted["id"].AsInt() - 1);
    EXPECT_EQ(planted["amount_users"], Json(given.members.size())) << given.title;  // all known, none twice
    EXPECT_LE(planted["amount_users"].AsInt(), planted["max_users"].AsInt());
    EXPECT_TRUE(tags.insert(planted["tag"].Text()).second);
  }
  for (const std::string& id : seed.freePlayers)
    EXPECT_EQ(As(id, "clan-user/view", {{"cur_player_id", "41"}})["state"], Json(3)) << id;
  EXPECT_EQ(As("41", "chat/read-all", {{"page", "2"}})["messages"].Size(), seed.globalChat.size() - 20);

  clan = kWolves;
  Join("41");
  std::set<std::string> types;
  for (const char* page : {"1", "2", "3"}) {
    for (const std::string& type : Each(Timeline("41", {{"page", page}}), "type")) types.insert(type);
  }
  EXPECT_EQ(engine::Join(types, " "), "302 304 305 309 310 311 312 313 314 315 319 323");
}

}  // namespace
}  // namespace services
