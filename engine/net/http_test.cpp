/*
 * Tests the HTTP client against a real server on this machine, with the main loop stepped by hand
 * so that it is known in which frame a reply arrives. The fixture turns FinishBeforeFrame on,
 * which makes one step enough for a request and its answer; tests about what happens in between
 * turn it off. Loop time and real time are separate: steps run out a timeout without waiting,
 * while the server's delays are real. Tests that need replies late, reordered or made up go
 * through Answers.
 */
#include "engine/net/http.h"

#include <gmock/gmock.h>
#include <httplib.h>

#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/url.h"
#include "engine/data/files.h"
#include "engine/net/answers.h"

namespace engine {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using Outcome = HttpReply::Outcome;

// Says back what it was sent.
class EchoServer {
 public:
  EchoServer() {
    server.Post("/form", [](const httplib::Request& request, httplib::Response& response,
                            const httplib::ContentReader& read) {
      read([&](const char* data, size_t size) {
        response.body.append(data, size);
        return true;
      });
      // Without that header the body still ends in the bar: 2 bytes of "a=", 3,000,000 of x and 1
      // bar make the 3,000,003 expected further down.
      response.body += "|" + request.get_header_value("x-session-id");
    });
    server.Post("/parts", [](const httplib::Request&, httplib::Response& response,
                             const httplib::ContentReader& read) {
      read(
          [&](const httplib::MultipartFormData& part) {
            response.body += "[" + part.name + ";" + part.content_type + ";" + part.filename + "]";
            return true;
          },
          [&](const char* data, size_t size) {
            response.body.append(data, size);
            return true;
          });
    });
    server.Get("/query", [](const httplib::Request& request, httplib::Response& response) {
      response.body = request.target;
    });
    server.Get("/broken", [](const httplib::Request&, httplib::Response& response) {
      response.status = 503;
      response.body = "out of order";
    });
    server.Get("/half", [](const httplib::Request&, httplib::Response& response) {
      // Promises 8 bytes, sends 4 and gives up, so the connection breaks in the middle of a body.
      response.set_content_provider(8, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
        sink.write("half", 4);
        return false;
      });
    });
    server.Get("/endless", [](const httplib::Request&, httplib::Response& response) {
      response.set_chunked_content_provider("application/octet-stream", [](size_t, httplib::DataSink& sink) {
        const std::string piece(1 << 20, '0');
        return sink.write(piece.data(), piece.size());
      });
    });
    server.Get("/slow", [](const httplib::Request&, httplib::Response&) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1300));
    });
    // One request per connection: an idle one kept open would occupy a thread of the server until
    // it timed out.
    server.set_keep_alive_max_count(1);
    port = server.bind_to_any_port("127.0.0.1");
    thread = std::thread([this] { server.listen_after_bind(); });
  }
  // A stop before the server runs has no effect, and the join would then wait for ever; a short
  // test can get here that early.
  ~EchoServer() {
    while (!server.is_running()) std::this_thread::yield();
    server.stop();
    thread.join();
  }
  std::string At(std::string_view path) const {
    return "http://127.0.0.1:" + std::to_string(port) + std::string(path);
  }

 private:
  httplib::Server server;
  int port = 0;
  std::thread thread;
};

// The order of the members counts: `http` can be looked up only once `context` exists, and
// `server` is destroyed last, after the client that talks to it.
struct HttpTest : testing::Test {
  EchoServer server;
  Context context;
  Http& http = The<Http>();
  std::vector<std::string> heard;

  HttpTest() { http.FinishBeforeFrame(true); }
  void Step(int frames = 1) {
    while (frames-- > 0) The<Loop>().Step(0.1f);
  }
  // Takes the result after a single step, so it relies on FinishBeforeFrame being on.
  HttpReply Ask(HttpRequest request) {
    Task<HttpReply> task = http.Fetch(std::move(request));
    Step();
    return task.Result();
  }
  void Listen(const std::string& path, const std::string& name) {
    http.Send(HttpRequest::Get(server.At(path)), [this, name](const HttpReply& reply) {
      heard.push_back(name + (reply.IsDone() ? "" : " failed"));
    });
  }
};

TEST_F(HttpTest, SendsFormsPartsAndQueriesInTheirOrder) {
  HttpRequest form = HttpRequest::Post(server.At("/form"), {{"b", "1 & 2"}, {"a[0]", "ж+\"\\"}, {"b", ""}});
  // The line break must not start a second header: it is dropped, and the rest stays part of the
  // one value.
  form.headers = {{"x-session-id", "abc\r\nx-evil: 1"}};
  EXPECT_EQ(Ask(form).body, "b=1%20%26%202&a%5B0%5D=%D0%B6%2B%22%5C&b=|abcx-evil: 1");

  // The suffix s keeps the zero byte in front of "zip". The quote in the file name arrives as %22,
  // since it would otherwise close the quoted name.
  EXPECT_EQ(Ask(HttpRequest::PostParts(server.At("/parts"), {{"z", "{\"n\":1}", "application/json"},
                                                             {"a", "\0zip"s, "archive/zip", "my\"save"}}))
                .body,
            "[z;application/json;]{\"n\":1}[a;archive/zip;my%22save]\0zip"s);
  EXPECT_EQ(Ask(HttpRequest::Get(server.At("/query"), {{"a", "x y"}, {"b", "&"}})).body,
            "/query?a=x%20y&b=%26");
  // Larger than a server reads at once, and more than one packet.
  EXPECT_EQ(Ask(HttpRequest::Post(server.At("/form"), {{"a", std::string(3'000'000, 'x')}})).size, 3'000'003);
}

TEST_F(HttpTest, TellsServerErrorsFromLostConnections) {
  HttpReply broken = Ask(HttpRequest::Get(server.At("/broken")));
  EXPECT_EQ(broken.outcome, Outcome::BadStatus);
  EXPECT_EQ(broken.status, 503);

  // Nobody is expected to listen on port 1. For /half a status of 200 did come, but without the
  // whole body it does not count, and the status stays 0.
  for (const std::string& url : {"http://127.0.0.1:1/"s, server.At("/half")}) {
    HttpReply lost = Ask(HttpRequest::Get(url));
    EXPECT_EQ(lost.outcome, Outcome::NoConnection) << url;
    EXPECT_EQ(lost.status, 0) << url;
    EXPECT_FALSE(lost.error.empty()) << url;
  }

  HttpRequest slow = HttpRequest::Get(server.At("/slow"));
  slow.timeout = 1;
  EXPECT_EQ(Ask(slow).outcome, Outcome::NoConnection);
  EXPECT_EQ(Ask(HttpRequest::Get("file:///etc/passwd")).outcome, Outcome::NoConnection);
}

TEST_F(HttpTest, GivesUpOnAnAnswerWithoutEnd) {
  HttpRequest endless = HttpRequest::Get(server.At("/endless"));
  endless.timeout = 0;  // its size counts, however long that takes
  const HttpReply reply = Ask(endless);
  EXPECT_EQ(reply.error, "The answer is too large");
  EXPECT_FALSE(reply.IsDone());
  EXPECT_TRUE(reply.body.empty());
}

TEST_F(HttpTest, ADownloadIsWholeOrNotThere) {
  TemporaryFolder folder;
  HttpReply good = Ask(HttpRequest::Download(server.At("/query?x"), folder.Path("good")));
  EXPECT_TRUE(good.IsDone());
  EXPECT_EQ(good.size, 8);
  EXPECT_EQ(ReadFile(folder.Path("good")), "/query?x");

  EXPECT_EQ(Ask(HttpRequest::Download(server.At("/broken"), folder.Path("bad"))).status, 503);
  EXPECT_THAT(Ask(HttpRequest::Download(server.At("/query"), folder.Path("none/x"))).error,
              HasSubstr("Cannot write"));
  The<Answers>().Replace("query", Answers::Text("made up"));
  Ask(HttpRequest::Download(server.At("/query"), folder.Path("also good")));
  EXPECT_EQ(ReadFile(folder.Path("also good")), "made up");
  // Neither the failed downloads nor any half-written file may be left behind.
  EXPECT_THAT(ListFiles(folder.Path()), ElementsAre("also good", "good"));
}

TEST_F(HttpTest, ADownloadCanBeTriedAgainAtOnceAfterATimeOut) {
  http.FinishBeforeFrame(false);
  TemporaryFolder folder;
  HttpRequest slow = HttpRequest::Download(server.At("/slow"), folder.Path("file"));
  slow.timeout = 1;
  std::optional<HttpReply> again;
  // Eleven frames make 1.1 seconds of loop time and run out the timeout of 1, while the server
  // really sleeps on. So the second download asks for the same file when the first transfer may
  // still be busy with it.
  http.Send(slow, [&](const HttpReply&) {
    http.Send(HttpRequest::Download(server.At("/query"), folder.Path("file")),
              [&](const HttpReply& reply) { again = reply; });
  });
  std::this_thread::sleep_for(std::chrono::milliseconds(100));  // now it is under way
  Step(11);
  // Leaves the server real time to answer. The steps are small so that 10,000 of them add up to 10
  // seconds, no more than the default timeout of the second request.
  for (int i = 0; i < 10'000 && !again; ++i) {
    The<Loop>().Step(0.001f);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(again);
  EXPECT_EQ(again->error, "");
  EXPECT_EQ(ReadFile(folder.Path("file")), "/query");
}

TEST_F(HttpTest, CancelledRequestsEndOnceAndThrowForWhoWaits) {
  CancelSource source;
  int calls = 0;
  http.Send(
      HttpRequest::Get(server.At("/query")),
      [&](const HttpReply& reply) {
        ++calls;
        EXPECT_EQ(reply.outcome, Outcome::Cancelled);
      },
      source.Token());
  Task<HttpReply> waiting = http.Fetch(HttpRequest::Get(server.At("/query")), source.Token());
  source.Cancel();
  // The end comes with the first frame; the others would show a second call.
  Step(3);
  EXPECT_EQ(calls, 1);
  EXPECT_THROW(waiting.Result(), Cancelled);
}

// References are counted on the main thread alone.
TEST_F(HttpTest, WhatACallbackHoldsEndsWithItsCall) {
  http.FinishBeforeFrame(false);
  CancelSource source;
  auto held = std::make_shared<int>();
  http.Send(
      HttpRequest::Get(server.At("/slow")), [held](const HttpReply&) {}, source.Token());
  Step();
  source.Cancel();
  Step();
  // Only the test's own pointer is left, though the server has not answered yet: the callback went
  // with the cancelling, not with the transfer.
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(HttpTest, AFailingCallbackHurtsNobodyElse) {
  std::vector<std::string> errors;
  auto lines = The<Log>().OnLine().Subscribe([&](const LogLine& line) { errors.push_back(line.text); });
  The<Log>().SilenceConsole();
  http.Send(HttpRequest::Get(server.At("/query?secret=1")),
            [](const HttpReply&) { throw std::runtime_error("ouch"); });
  Listen("/query", "next");
  Step();
  EXPECT_THAT(heard, ElementsAre("next"));
  ASSERT_EQ(errors.size(), 1u);
  EXPECT_THAT(errors[0], AllOf(HasSubstr("ouch"), Not(HasSubstr("secret"))));
}

TEST_F(HttpTest, FramesGoOnWhileAnAnswerIsOnItsWay) {
  http.FinishBeforeFrame(false);
  Listen("/query", "answer");
  int frames = 0;
  while (heard.empty() && ++frames < 10'000) {
    The<Loop>().Step(0.0001f);
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  EXPECT_THAT(heard, ElementsAre("answer"));
}

TEST_F(HttpTest, TestsHoldReorderAndReplaceAnswers) {
  auto& answers = The<Answers>();
  answers.Hold("query");
  Listen("/query?1", "first");
  Listen("/query?2", "second");
  Listen("/broken", "other");
  Step();
  EXPECT_EQ(answers.Held("query"), 2u);
  // Counts from 0, so this lets the second go before the first, which stays held until Restore.
  answers.Release("query", 1);
  Step();
  answers.Restore("query");
  Step();
  EXPECT_THAT(heard, ElementsAre("other failed", "second", "first"));

  heard.clear();
  answers.Hold("/query");
  Listen("/query", "forgotten");
  // 99 frames of 0.1 make 9.9 seconds, just short of the default timeout of 10, which also runs
  // for a held answer.
  Step(99);
  EXPECT_THAT(heard, ElementsAre());
  Step(2);  // ten seconds of frames are over
  EXPECT_THAT(heard, ElementsAre("forgotten failed"));
  answers.Restore("/query");

  answers.Replace("query", Answers::Text("made up"), 1);
  EXPECT_EQ(Ask(HttpRequest::Get(server.At("/query"))).body, "made up");
  EXPECT_EQ(Ask(HttpRequest::Get(server.At("/query"))).body, "/query");
  answers.Replace("query", Answers::NoConnection());
  EXPECT_EQ(Ask(HttpRequest::Get(server.At("/query"))).outcome, Outcome::NoConnection);
  // The replacement for "query" is still in force here, so a 404 shows that the request went past
  // it to the server.
  EXPECT_TRUE(Ask(HttpRequest::Get(server.At("/xquery"))).status == 404) << "only whole names count";
}

TEST_F(HttpTest, TheEndOfTheGameDropsWhatIsUnderWay) {
  http.FinishBeforeFrame(false);
  {
    Context next;
    The<Http>().Send(HttpRequest::Get(server.At("/slow")), [](const HttpReply&) { FAIL(); });
    The<Loop>().Step(0.1f);
  }
}

TEST(Url, EncodesAndDecodes) {
  const std::string text = "a b+c/ж%~";
  EXPECT_EQ(PercentEncode(text), "a%20b%2Bc%2F%D0%B6%25~");
  EXPECT_EQ(PercentDecode(PercentEncode(text)), text);
  // With true a plus means a space, as in forms. An escape cut short or without hex digits stays
  // as it is.
  EXPECT_EQ(PercentDecode("a+b%2", true), "a b%2");
  EXPECT_EQ(PercentDecode("%zz%4"), "%zz%4");
}

}  // namespace
}  // namespace engine
