/*
 * Tests requests against a local server whose "/echo" keeps the form fields it was sent and
 * answers with their number. A test starts a request, steps the loop and compares the reply or the
 * fields that arrived. Where the server should misbehave, Answers puts a canned body, a status or
 * a lost connection in place of the handler's answer. `fields` holds the latest request that
 * reached the handler, so it stays empty when nothing was sent.
 */
#include "foundation/net/network_request.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/net/answers.h"
#include "services/core/server.h"

using engine::Answers;
using engine::Json;
using engine::Task;
using engine::The;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::Pair;

namespace Tovaru::GameCore::Networking {
namespace {

struct Player {
  std::string name;

  static void Fields(auto& self, auto& field) { field("name", self.name); }
};

class NetworkRequestTest : public testing::Test {
 protected:
  NetworkRequestTest() {
    The<engine::DataFolder>().Set(folder.Path());
    The<engine::Http>().FinishBeforeFrame(true);
    The<engine::Log>().SilenceConsole();
    server.Add("/echo", [this](const services::Request& request) -> services::Answer {
      fields = request.fields;
      if (!request.files.empty()) fields.emplace_back(request.files[0].first, request.files[0].second.data);
      return request.fields.size();
    });
    server.Start();
  }
  template <class T>
  T Finish(Task<T> asking) {
    // One step has to be enough to finish the task, since the result is read straight after it.
    The<engine::Loop>().Step(0.1f);
    return asking.Result();
  }
  AsyncResultOf<Json> Post(Json data) {
    return Finish(NetworkApiRequest(server.Address() + "/echo", std::move(data)).Start());
  }

  // Members are built in this order and destroyed in reverse, so the folder outlasts the context
  // that works in it.
  engine::TemporaryFolder folder;
  engine::Context context;
  services::Server& server = The<services::Server>();
  engine::HttpFields fields;
};

TEST_F(NetworkRequestTest, SendsItsDataAsAForm) {
  NetworkApiRequest request(server.Address() + "/echo",
                            Json::Parse(R"({"ids":[4,7],"o":{"q":"x\"y\\"},"n":null})"));
  // Three values for one name leave "a & b": a later value replaces the earlier one, and a null
  // changes nothing. A null in the constructor's data is sent, as the text "null".
  request.AddRequestValue("name", "first");
  request.AddRequestValue("name", "a & b");
  request.AddRequestValue("name", Json());
  EXPECT_EQ(Finish(request.Start()).Result.AsInt(), 5);
  const auto sent = ElementsAre(Pair("ids[0]", "4"), Pair("ids[1]", "7"), Pair("o", R"({"q":"x\"y\\"})"),
                                Pair("n", "null"), Pair("name", "a & b"));
  EXPECT_THAT(fields, sent);

  // Starting the same request again must send the same fields, now with a file whose name holds
  // quotes and a line break that must not upset the form.
  request.AddFile("state_file", "zip", "my \"save\"\n.zip", "archive/zip");
  EXPECT_TRUE(Finish(request.Start()).Success());
  EXPECT_EQ(fields.back(), std::pair(std::string("state_file"), std::string("zip")));
  fields.pop_back();
  EXPECT_THAT(fields, sent);

  // The data joins the query already in the address, and its "&" and space must arrive as part of
  // the name and the value.
  NetworkGetRequest get(server.Address() + "/echo?v=1", Json::Object({{"a&b", "x y"}}));
  EXPECT_TRUE(Finish(get.Start()).Success());
  EXPECT_THAT(fields, ElementsAre(Pair("v", "1"), Pair("a&b", "x y")));
}

TEST_F(NetworkRequestTest, AFormWithoutAValueIsNotSentAndItsSecretsAreNotLogged) {
  std::string log;
  auto listening = The<engine::Log>().OnLine().Subscribe([&](auto& line) { log += line.text; });
  // A null inside a list stops the request before it is sent, unlike the null outside a list in
  // the first test.
  const auto reply = Post(Json::Parse(R"({"code":"SECRET","ids":[1,null]})"));
  EXPECT_EQ(reply.ErrorCode, -1);
  EXPECT_EQ(reply.ErrorMessage, "Request not prepared");
  EXPECT_TRUE(fields.empty());
  EXPECT_THAT(log, AllOf(HasSubstr("ids[1]"), Not(HasSubstr("SECRET"))));
}

TEST_F(NetworkRequestTest, ReadsTheEnvelope) {
  const ErrorMessage none;
  const struct {
    const char* body;
    std::optional<int64_t> post, get;  // the code of the failure, if any
    ErrorMessage message;              // of the post
  } cases[] = {
      {R"({"error_code":"0","response":{}})", {}, {}, none},
      {R"({"response":[1]})", {}, {}, none},
      {R"({"error_code":0})", 0, {}, none},
      {R"({"error_code":0,"response":null})", 0, 0, none},
      {R"({"error_code":12,"error_msg":"a","error_message":"b","response":{}})", 12, 12, "a"},
      {R"({"error_code":"9000000000","error_message":"b"})", 9'000'000'000, 9'000'000'000, "b"},
      {"null", -1, -1, "responseData is null"},
      {"", -1, -1, "responseData is null"},
      {"<html>", -1, -1, "The server's answer is no JSON"},
  };
  // Both requests get the same body. With code 0 and no "response" only the post fails; an empty
  // `post` or `get` means success.
  for (const auto& each : cases) {
    The<Answers>().Replace("echo", Answers::Text(each.body));
    const auto post = Post({});
    EXPECT_EQ(post.ErrorCode, each.post) << each.body;
    EXPECT_EQ(post.ErrorMessage, each.message) << each.body;
    EXPECT_EQ(Finish(NetworkGetRequest(server.Address() + "/echo").Start()).ErrorCode, each.get) << each.body;
  }
}

TEST_F(NetworkRequestTest, LostConnectionsAndBrokenServersAreFailures) {
  The<Answers>().Replace("echo", Answers::NoConnection(), 1);
  const auto lost = Post({});
  EXPECT_FALSE(lost.Success());
  EXPECT_EQ(lost.ErrorCode, 0);
  The<Answers>().Replace("echo", Answers::Status(503), 1);
  EXPECT_EQ(Post({}).ErrorCode, 503);

  NetworkApiRequest slow(server.Address() + "/echo");
  slow.RequestTimeout = 1;
  The<Answers>().Hold("echo");
  auto asking = slow.Start();
  // Eleven steps of 0.1 make 1.1, just past the timeout of 1.
  for (int i = 0; i < 11; ++i) The<engine::Loop>().Step(0.1f);
  EXPECT_EQ(asking.Result().ErrorCode, 0);
}

TEST_F(NetworkRequestTest, ReadsRecords) {
  auto read = [this](const char* body) {
    The<Answers>().Replace("echo", Answers::Text(body));
    return Finish(ReadReply<Player>(NetworkApiRequest(server.Address() + "/echo").Start()));
  };
  EXPECT_EQ(read(R"({"response":{"name":"Ann"}})").Result.name, "Ann");
  // A list where the record should be is a parse error, while a failure sent by the server keeps
  // its own code.
  EXPECT_EQ(read(R"({"response":[]})").ErrorMessage, "Parse server answer error");
  EXPECT_EQ(read(R"({"error_code":5})").ErrorCode, 5);
}

TEST_F(NetworkRequestTest, DownloadsAtOnceNeverShareAFile) {
  server.Add("/file",
             [](const services::Request& request) { return services::Answer::Bytes(request.Text("n")); });
  NetworkFileRequest first("file_{0}.tmp", server.Address() + "/file?n=one");
  auto downloading = first.Start();
  NetworkFileRequest second("file_{0}.tmp", server.Address() + "/file?n=two");
  // The step inside Finish serves both downloads, so `two` has to come first; the other one then
  // has its result already.
  const std::string two = Finish(second.Start()).Result, one = downloading.Result().Result;
  EXPECT_EQ(engine::ReadFile(one), "one");
  EXPECT_EQ(engine::ReadFile(two), "two");
  EXPECT_TRUE(one.ends_with("/file_1.tmp"));

  {
    // Neither this forgotten download nor the refused one below may leave an "other_" file in the
    // folder.
    NetworkFileRequest("other_{0}.tmp", server.Address() + "/file").Start().Forget();
    The<engine::Loop>().Step(0.1f);
  }
  The<Answers>().Replace("file", Answers::Status(404));
  const auto failed = Finish(NetworkFileRequest("other_{0}.tmp", server.Address() + "/file").Start());
  EXPECT_EQ(failed.ErrorCode, 404);
  EXPECT_THAT(engine::ListFiles(folder.Path("downloads")), ElementsAre("file_1.tmp", "file_2.tmp"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Networking
