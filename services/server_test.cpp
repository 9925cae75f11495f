#include "services/core/server.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/zip.h"
#include "engine/net/answers.h"
#include "services/commands.h"

namespace services {
namespace {

using engine::Http;
using engine::HttpRequest;
using engine::The;
using testing::ElementsAre;
using testing::HasSubstr;

struct Counter {
  int64_t count = 0;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("count", self.count);
  }
};

struct ServerTest : testing::Test {
  engine::TemporaryFolder folder;
  std::unique_ptr<engine::Context> context;
  Server* server = nullptr;

  ServerTest() { StartGame(); }
  void StartGame() {
    context.reset();
    context = std::make_unique<engine::Context>();
    The<engine::DataFolder>().Set(folder.Path());
    server = &The<Server>();
    AddAllCommands(*server);
    server->Start();
    The<Http>().FinishBeforeFrame(true);
  }
  engine::HttpReply Ask(HttpRequest request) {
    request.url = server->Address() + request.url;
    auto asking = The<Http>().Fetch(std::move(request));
    The<engine::Loop>().Step(0.1f);
    return asking.Result();
  }
  Json Post(std::string path, engine::HttpFields fields = {}) {
    return Json::Parse(Ask(HttpRequest::Post(std::move(path), std::move(fields))).body);
  }
};

TEST_F(ServerTest, TellsTheGamesOwnTimeAndProvesIt) {
  The<engine::WallClock>().Set(1'700'000'000'000);
  const Json reply = Json::Parse(Ask(HttpRequest::Get("/api/gettime", {{"rand_key", "12345"}})).body);
  EXPECT_EQ(reply["error_code"].AsInt(-1), 0);
  EXPECT_EQ(reply["response"]["time"], Json("1700000000"));
  EXPECT_EQ(reply["response"]["out_key"], Json("2ba18dbc2ae123e1f5c6571373a29eb2"));
}

TEST_F(ServerTest, CommandsReadEveryKindOfForm) {
  std::vector<std::string> read;
  server->Add("/echo", [&](const Request& request) -> Answer {
    read = request.List("ids");
    read.push_back(request.Text("Player[soc][0][network]"));
    read.push_back(std::to_string(request.Long("score") + request.Parsed("data")["n"].AsInt()));
    if (!request.files.empty())
      read.push_back(request.File("state_file").name + "=" + request.File("state_file").data);
    return request.Flag("public");
  });
  const engine::HttpFields fields{{"ids[0]", "4"}, {"ids[1]", "7 + 1"},   {"Player[soc][0][network]", "fb"},
                                  {"score", "12"}, {"data", "{\"n\":3}"}, {"public", "1"}};
  EXPECT_EQ(Post("/echo", fields)["response"], Json(true));
  EXPECT_THAT(read, ElementsAre("4", "7 + 1", "fb", "15"));

  std::vector<engine::HttpPart> parts;
  for (auto& [name, value] : fields) parts.push_back({name, value, "application/json"});
  parts.push_back({"state_file", std::string("a\0b", 3), "archive/zip", "my \"best\" save"});
  Ask(HttpRequest::PostParts("/echo", parts));
  EXPECT_THAT(read, ElementsAre("4", "7 + 1", "fb", "15", std::string("my \"best\" save=a\0b", 18)));
  EXPECT_TRUE(Ask(HttpRequest::Post("/echo", {{"data", std::string(100'000, 'x')}})).IsDone());
}

TEST_F(ServerTest, RefusesWrongKeysAndMissingFields) {
  server->Add("/signed", [](const Request& request) -> Answer {
    request.CheckKey({request.Text("rand_key"), request.Need("id"), "secret"});
    return true;
  });
  const std::string key = engine::Md5Hex("a1b2c37secret");
  EXPECT_EQ(Post("/signed", {{"id", "7"}, {"rand_key", "a1b2c3"}, {"key", key}})["response"], Json(true));
  EXPECT_EQ(Post("/signed", {{"id", "8"}, {"rand_key", "a1b2c3"}, {"key", key}})["error_code"].AsInt(),
            kWrongKey);
  EXPECT_EQ(Post("/signed", {{"id", "7"}, {"key", key}})["error_code"].AsInt(), kMissingField);
  EXPECT_THAT(Post("/signed")["error_msg"].Text(), HasSubstr("id is missing"));
}

TEST_F(ServerTest, StateSurvivesAndFailedCommandsChangeNothing) {
  auto addCommands = [this] {
    auto& counter = server->Keep<Counter>("counter");
    server->Add("/count", [&counter](const Request& request) -> Answer {
      ++counter.Change().count;
      if (request.Has("refuse")) throw Refusal(9, "No more");
      if (request.Has("fail")) throw std::runtime_error("It broke");
      return counter->count;
    });
  };
  addCommands();
  std::vector<std::string> errors;
  The<engine::Log>().SilenceConsole();
  auto listening = The<engine::Log>().OnLine().Subscribe([&](auto& line) { errors.push_back(line.text); });

  EXPECT_EQ(Post("/count")["response"], Json(1));
  EXPECT_EQ(Post("/count", {{"refuse", "1"}})["error_code"], Json(9));
  EXPECT_EQ(Ask(HttpRequest::Post("/count", {{"fail", "1"}})).status, 500);
  The<engine::Loop>().Step(0.1f);
  EXPECT_THAT(errors, ElementsAre(HasSubstr("/count: It broke")));
  EXPECT_EQ(Ask(HttpRequest::Post("/unknown", {})).status, 404);
  StartGame();
  addCommands();
  EXPECT_EQ(Post("/count")["response"], Json(2));
}

TEST_F(ServerTest, TestsScriptAnswersByCommand) {
  The<engine::Answers>().Replace("gettime", engine::Answers::Text(Answer(Refusal(3, "Not now")).body), 1);
  EXPECT_EQ(Post("/api/gettime")["error_code"], Json(3));
  server->Add("/api/gettime", [](const Request&) -> Answer { return "always noon"; });
  EXPECT_EQ(Post("/api/gettime")["response"], Json("always noon"));
}

TEST(FileServerTest, ServesBundlesAndSheets) {
  engine::TemporaryFolder folder;
  engine::Context context;
  The<engine::Content>().SetRoot(folder.Path());
  engine::WriteFileSafely(folder.Path("bundles/pack/art/a.svg"), "<svg/>");
  engine::WriteFileSafely(
      folder.Path("texts/game.json"),
      R"({"languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"}], "terms": {"A": {"en": "say \"a\"", "ru": "б"}}})");
  Server& server = The<Server>();
  AddFileCommands(server);
  server.Start();
  The<Http>().FinishBeforeFrame(true);
  auto ask = [&](const char* path) {
    auto asking = The<Http>().Fetch(HttpRequest::Get(server.Address() + path));
    The<engine::Loop>().Step(0.1f);
    return asking.Result().body;
  };
  EXPECT_EQ(engine::ReadZipEntry(ask("/bundles/pack.zip"), "art/a.svg"), "<svg/>");
  EXPECT_EQ(ask("/texts/game.csv"), "key,en,ru\n\"A\",\"say \"\"a\"\"\",\"б\"");
}

}  // namespace
}  // namespace services
