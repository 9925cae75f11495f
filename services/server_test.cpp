/*
 * Tests the local servers mostly as a game or a stranger would meet them: over real connections to
 * a server in the same process. ServerTest starts that server on a temporary folder with a small
 * area of notes beside the real commands, and StartGame called again acts as a restart on the same
 * files. EveryCommandTest adds signing and goes through the routes the server lists. What the log
 * says gathers in `errors`, which several tests compare as a whole. Listener, Database and the
 * file commands are also tested without that fixture.
 */
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "engine/net/answers.h"
#include "engine/platform/device.h"
#include "services/commands.h"
#include "services/core/area.h"
#include "services/testing/dates.h"

namespace services {
namespace {

using engine::Http;
using engine::HttpRequest;
using engine::The;
using testing::ElementsAre;
using testing::HasSubstr;

// The reference to players gives the tests a way to make a statement fail.
constexpr Sql kNotes =
    "CREATE TABLE notes (id INTEGER PRIMARY KEY, author TEXT REFERENCES players, text TEXT)";

// An area with a command of each kind.
void AddNoteCommands(Server& server, std::vector<Sql> steps) {
  // The steps come from the caller, so that a test can start the same data with a longer or
  // shorter list of them.
  Database& db = server.Keep({"notes", std::move(steps)});
  // The order here is fields, rand_key, private key, "s". For /read with id 1 and rand_key r the
  // signed text is "1rs", as no sender adds a key.
  Area notes(server,
             {.path = "/notes",
              .signedText = [](const Signature& of) { return of.fields + of.randKey + of.privateKey + "s"; },
              .admit =
                  [](const Request& request) {
                    // Stands for a condition that an area sets for itself, apart from signatures.
                    if (request.Has("stranger")) throw Refusal(kForbidden, "Another application");
                  }});
  notes.Open("/add", [&db](const Request& request) {
    db.Run("INSERT INTO notes (text) VALUES (?)", request.Text("text"));
    if (request.Has("refuse")) throw Refusal(9, "No more");
    // Nobody has this id, so the reference breaks and the command fails with an error that is no
    // Refusal. The note above is already inserted then, and so it is before a refusal: the tests
    // see by the count that both take it back.
    if (request.Has("fail")) db.Run("INSERT INTO notes (author) VALUES ('nobody')");
    return db.Value("SELECT count(*) FROM notes");
  });
  notes.Signed("/read", {"id"}, [&db](const Request& request) {
    return db.Value("SELECT text FROM notes WHERE id = ?", request.NeedLong("id"));
  });
  notes.FromPlayer("/claim", "player_id", {"player_id", "id"},
                   [&db](const Request& request, const Player& sender) {
                     db.Run("UPDATE notes SET author = ? WHERE id = ?", sender.id, request.NeedLong("id"));
                     // The whole record is the answer, so a test can look whether the private key
                     // shows up in it.
                     return sender;
                   });
}

// The order of the members matters at the end: the context goes before the folder, so the server
// has let go of its files when they are removed.
struct ServerTest : testing::Test {
  engine::TemporaryFolder folder;
  std::unique_ptr<engine::Context> context;
  // Belongs to the context, so it is of no use between a reset of that and the next StartGame.
  Server* server = nullptr;
  const std::string file = folder.Path("servers/servers.db");
  std::vector<std::string> errors;
  engine::Subscription listening;

  ServerTest() { StartGame(); }
  void StartGame(std::vector<Sql> steps = {kNotes}) {
    // The old server must have ended before a new one opens the same files. Assigning the new
    // context alone would build it while the old one still lives.
    context.reset();
    context = std::make_unique<engine::Context>();
    The<engine::Log>().SilenceConsole();
    // A restart does not empty `errors`, so lines from before it still count.
    listening = The<engine::Log>().OnLine().Subscribe([this](auto& line) { errors.push_back(line.text); });
    The<engine::DataFolder>().Set(folder.Path());
    server = &The<Server>();
    AddAllCommands(*server);
    AddNoteCommands(*server, std::move(steps));
    server->Start();
    // Ask reads the result right after its steps of the loop, so the reply has to be there by
    // then.
    The<Http>().FinishBeforeFrame(true);
  }
  engine::HttpReply Ask(HttpRequest request) {
    request.url = server->Address() + request.url;
    request.timeout = 0;  // a busy machine may take its time
    auto asking = The<Http>().Fetch(std::move(request));
    The<engine::Loop>().Step(0.1f);
    The<engine::Loop>().Step(0.1f);  // for the log
    return asking.Result();
  }
  // Goes past the commands straight to the players, so no signature is needed. The 0 is the time
  // of creation.
  std::pair<std::string, std::string> NewPlayer() {  // his id and his private key
    std::string id, key;
    server->Transact([&](Database&) {
      id = server->GetPlayers().Create(0);
      key = server->GetPlayers().PrivateKey(id);
    });
    return {id, key};
  }
  // For commands that answer in JSON; where the status counts, tests use Ask.
  Json Post(std::string path, engine::HttpFields fields = {}) {
    return Json::Parse(Ask(HttpRequest::Post(std::move(path), std::move(fields))).body);
  }
};

TEST_F(ServerTest, TellsTheGamesOwnTimeAndProvesIt) {
  // The clock is set in milliseconds, while the command answers in seconds and as text.
  The<engine::WallClock>().Set(1'700'000'000'000);
  const Json reply = Json::Parse(Ask(HttpRequest::Get("/api/gettime", {{"rand_key", "12345"}})).body);
  // The -1 makes a reply without any code fail instead of passing for 0.
  EXPECT_EQ(reply["error_code"].AsInt(-1), 0);
  EXPECT_EQ(reply["response"]["time"], Json("1700000000"));
  EXPECT_EQ(reply["response"]["out_key"], Json("2ba18dbc2ae123e1f5c6571373a29eb2"));
}

TEST_F(ServerTest, CommandsReadEveryKindOfForm) {
  std::vector<std::string> read;
  // Whatever it reads is noted in `read`, so the form can be checked apart from the answer. Score
  // and data become one number: 12 + 3 = 15.
  server->Add("/echo", [&](const Request& request) -> Answer {
    read = request.List("ids");
    read.push_back(request.Text("Player[soc][0][network]"));
    read.push_back(std::to_string(request.Long("score") + request.Parsed("data")["n"].AsInt()));
    if (!request.files.empty())
      read.push_back(request.File("state_file").name + "=" + request.File("state_file").data);
    return request.Flag("public");
  });
  // The plus sign and the spaces in "7 + 1" must outlast the encoding of a form, where a plus
  // stands for a space.
  const engine::HttpFields fields{{"ids[0]", "4"}, {"ids[1]", "7 + 1"},   {"Player[soc][0][network]", "fb"},
                                  {"score", "12"}, {"data", "{\"n\":3}"}, {"public", "1"}};
  EXPECT_EQ(Post("/echo", fields)["response"], Json(true));
  EXPECT_THAT(read, ElementsAre("4", "7 + 1", "fb", "15"));

  // The same fields once more as parts, and a file with a zero byte in it and quotes in its name.
  // The length 18 is 14 for the name, 1 for the equals sign and 3 for the bytes; without it the
  // text would end at the zero.
  std::vector<engine::HttpPart> parts;
  for (auto& [name, value] : fields) parts.push_back({name, value, "application/json"});
  parts.push_back({"state_file", std::string("a\0b", 3), "archive/zip", "my \"best\" save"});
  Ask(HttpRequest::PostParts("/echo", parts));
  EXPECT_THAT(read, ElementsAre("4", "7 + 1", "fb", "15", std::string("my \"best\" save=a\0b", 18)));
  EXPECT_TRUE(Ask(HttpRequest::Post("/echo", {{"data", std::string(100'000, 'x')}})).IsDone());
}

TEST_F(ServerTest, AFieldOfTheWrongKindIsRefused) {
  // It reads all five fields each time, so those not sent must pass as well. That way each wrong
  // field below can be sent alone.
  server->Add("/kinds", [](const Request& request) -> Answer {
    return Json::List({request.Long("long"), request.Double("double"), request.Flag("flag"),
                       request.Parsed("json"), request.Text("title", 0, 3)});
  });
  EXPECT_EQ(
      Post("/kinds", {{"long", "-4"}, {"double", "1.5E+3"}, {"flag", "True"}, {"title", "ёж"}})["response"],
      Json::List({-4, 1500, true, nullptr, "ёж"}));
  // The title may have 3 units: "ёж" above passes although it takes 4 bytes, while the two faces,
  // 4 units in UTF-16, are too long. Nothing here reads "other", so bad UTF-8 and excessive length
  // must be refused whatever a command reads.
  const engine::HttpFields wrong{{"long", "1.5"},
                                 {"long", "99999999999999999999"},
                                 {"double", "nan"},
                                 {"double", "1e999"},
                                 {"flag", "maybe"},
                                 {"json", "{"},
                                 {"title", "🙂🙂"},
                                 {"other", "\xFF"},
                                 {"other", std::string(20'000, 'a')}};
  for (const auto& field : wrong)
    EXPECT_EQ(Post("/kinds", {field})["error_code"], Json(kBadField)) << field.second;
}

TEST_F(ServerTest, AnAreaChecksSenderAndSignature) {
  const auto [me, myKey] = NewPlayer();
  const auto [other, otherKey] = NewPlayer();
  // The signed text is given apart from the fields, so that a test can sign something else than it
  // sends. The extra field is harmless unless it is called "stranger".
  auto claim = [this](const std::string& sender, const std::string& signedText, const char* extra = "os") {
    return Post("/notes/claim", {{"player_id", sender},
                                 {"id", "7"},
                                 {"rand_key", "r"},
                                 {"key", engine::Md5Hex(signedText)},
                                 {extra, "1"}});
  };
  const Json answer = claim(me, me + "7r" + myKey + "s");
  EXPECT_EQ(answer["response"]["player_id"], Json(me));
  // The record of the sender goes into the answer, his private key must not.
  EXPECT_THAT(answer.Write(), testing::Not(HasSubstr(myKey)));
  // Signed for note 8 but sent for note 7; the next one is signed with the key of another player.
  EXPECT_EQ(claim(me, me + "8r" + myKey + "s")["error_code"], Json(kForbidden));
  EXPECT_EQ(claim(me, me + "7r" + otherKey + "s")["error_code"], Json(kForbidden));
  // The signature is right here, so it is the area's own condition that refuses.
  EXPECT_EQ(claim(me, me + "7r" + myKey + "s", "stranger")["error_code"], Json(kForbidden));
  // An unknown sender has no key to add to the text, and he has to hear that he is unknown rather
  // than that his signature is wrong.
  EXPECT_EQ(claim("1", "17rs")["error_code"], Json(kUnknown));

  // Comes back letter for letter, as values are bound to a statement and do not become part of it.
  const std::string text = "'); DROP TABLE notes; --";
  Post("/notes/add", {{"text", text}});
  EXPECT_EQ(Post("/notes/read", {{"id", "1"}, {"rand_key", "r"}, {"key", engine::Md5Hex("1rs")}})["response"],
            Json(text));
}

// ---- Those who are no game ----

// Says whatever it likes, as slowly as it likes.
struct Talker {
  explicit Talker(const std::string& address, const std::string& words = "") {
    // Takes what follows the last colon, so a whole address will do as well as ":8080".
    const auto port = uint16_t(std::stoi(address.substr(address.rfind(':') + 1)));
    sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(socket, reinterpret_cast<const sockaddr*>(&place), sizeof place), 0);
    // If the other end has closed, this flag turns the signal that would end the test program into
    // an error.
    send(socket, words.data(), words.size(), MSG_NOSIGNAL);
  }
  ~Talker() { close(socket); }
  std::string Hear() {  // until the other end closes
    std::string heard;
    char bytes[4096];
    // Ends at 0, when the other end has closed, and below 0, when the connection broke. It waits
    // for as long as neither happens.
    for (ssize_t count; (count = recv(socket, bytes, sizeof bytes, 0)) > 0;)
      heard.append(bytes, size_t(count));
    return heard;
  }
  // Made before the body of the constructor runs, which connects it. The colons are needed, as the
  // member hides the function of the same name.
  const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

TEST_F(ServerTest, WhoeverIsSlowKeepsNeitherOthersNorTheEndWaiting) {
  // A list leaves each Talker where it was built. A growing vector would copy them, and the
  // destructors of the old ones would close the sockets.
  std::list<Talker> slow;
  // Half of them send one letter, the others promise 9 bytes and send 5. No request is ever
  // complete, so the note added next is the first.
  for (int i = 0; i < 300; ++i)
    slow.emplace_back(server->Address(),
                      i % 2 ? "POST /notes/add HTTP/1.1\r\nContent-Length: 9\r\n\r\ntext=" : "G");
  EXPECT_EQ(Post("/notes/add")["response"], Json(1));
  const auto before = std::chrono::steady_clock::now();
  // Ends the server while all 300 connections are still open.
  context.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(10));  // a listener waits for 20
}

TEST(ListenerTest, ARequestAsAWholeHasATimeLimit) {
  const Listener listener(
      0, [](const Request&) { return Answer::Status(200); }, std::chrono::milliseconds(200));
  const std::string address = ":" + std::to_string(listener.Port());
  EXPECT_THAT(Talker(address, "GET / HTTP/1.1\r\n\r\n").Hear(), HasSubstr("200"));
  // The head lacks its empty line, so the request never ends. A letter every 20 ms would satisfy a
  // limit on each single read; only one on the whole request closes the connection, which ends the
  // loop below.
  Talker slow(address, "GET / HTTP/1.1\r\n");
  while (send(slow.socket, "a", 1, MSG_NOSIGNAL) > 0) usleep(20'000);  // more would come each time
  EXPECT_EQ(slow.Hear(), "");
  // The first listener still lives here and holds the port.
  EXPECT_THROW(Listener(listener.Port(), {}), std::runtime_error) << "the port is taken";
}

TEST(ListenerTest, APortThatAnEarlierVersionHadIsFreeOnceThatHasEnded) {
  const int earlier = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
  // Stands for a listener that shared its port, as an earlier version did. The new one must not
  // join it there.
  setsockopt(earlier, SOL_SOCKET, SO_REUSEPORT, &on, sizeof on);
  listen(earlier, 1);  // at any port
  sockaddr_in place{};
  socklen_t size = sizeof place;
  // The system has picked the port, so it has to be asked for.
  getsockname(earlier, reinterpret_cast<sockaddr*>(&place), &size);
  const int port = ntohs(place.sin_port);
  Talker guest(":" + std::to_string(port));
  // This end closes first, so in TCP it is this port that a finished connection goes on occupying
  // for a while. The last check wants the port all the same.
  close(accept(earlier, nullptr, nullptr));
  EXPECT_EQ(guest.Hear(), "");
  EXPECT_THROW(Listener(port, {}), std::runtime_error);
  // Only now has the earlier one ended. Before this line the port is refused, after it the port
  // must be given.
  close(earlier);
  shutdown(guest.socket, SHUT_RDWR);
  EXPECT_EQ(Listener(port, {}).Port(), port);
}

TEST(ListenerTest, AFormIsReadNoFurtherThanItTakesToRefuseIt) {
  const Listener listener(0, [](const Request& request) {
    // The number of fields tells how far the reading went: of 5000 it has to stop at 2001.
    return Answer::Bytes(request.HasTooMany() ? "refused after " + std::to_string(request.fields.size())
                                              : "");
  });
  std::string fields, parts;
  // As short as fields can be: a name without a value, and a part with neither headers nor
  // content.
  for (int i = 0; i < 5000; ++i) {
    fields += "a&";
    parts += "--b\r\n\r\n\r\n";
  }
  // Even a body called plain text is read as a form here, so the limit has to hold for both ways
  // of reading.
  for (const auto& [type, body] :
       {std::pair("text/plain", fields), {"multipart/form-data; boundary=b", parts}})
    EXPECT_THAT(
        Talker(":" + std::to_string(listener.Port()),
               engine::Format("POST / HTTP/1.1\r\nContent-Type: {0}\r\nContent-Length: {1}\r\n\r\n{2}", type,
                              body.size(), body))
            .Hear(),
        HasSubstr("refused after 2001"));
}

TEST(ListenerTest, AHeaderOfManyParametersHoldsNobodyUp) {
  const Listener listener(0, [](const Request& request) { return Answer::Bytes(request.Text("name")); });
  // The name stands behind 30'000 empty parameters, so all of them have to be passed to find it.
  // Reading that started over at each one would show in the time. They are in the body, where the
  // limit on the size of a head does not count.
  std::string parameters = "; flag";
  for (int i = 0; i < 30'000; ++i) parameters += ";=";
  const std::string body = engine::Format(
      "--b\r\nContent-Disposition: form-data{0}; name=\"name\"\r\n\r\nAnna\r\n--b--", parameters);
  const std::string head = "POST / HTTP/1.1\r\nContent-Type: multipart/form-data; boundary=b\r\n";
  const auto before = std::chrono::steady_clock::now();
  EXPECT_THAT(Talker(":" + std::to_string(listener.Port()),
                     engine::Format("{0}Content-Length: {1}\r\n\r\n{2}", head, body.size(), body))
                  .Hear(),
              HasSubstr("Anna"));
  EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(10));  // it takes milliseconds
}

TEST_F(ServerTest, WhatIsNoWholePlainRequestOfABearableSizeIsRefused) {
  // The code beside each request is what it must get. The size in 413 is only announced and never
  // sent, so the answer cannot wait for it, and 431 comes for a head that goes on without an end.
  const std::vector<std::pair<std::string, const char*>> requests{
      {"GET /notes/add HTTP/1.1\r\n\r\n", "200"},
      {"POST /notes/add HTTP/1.1\r\nExpect: 100-continue\r\nContent-Length: 6\r\n\r\ntext=a", "200"},
      {"POST /notes/add HTTP/1.1\r\nContent-Encoding: gzip\r\nContent-Length: 6\r\n\r\ntext=a", "415"},
      {"POST /notes/add HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", "411"},
      {"POST /notes/add HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n", "413"},
      {"POST /notes/add HTTP/1.1\r\nContent-Length: -1\r\n\r\n", "400"},
      {"POST /notes/add HTTP/1.1\r\nContent-Type: multipart/form-data; boundary=b\r\nContent-Length: "
       "3\r\n\r\n--b",
       "400"},
      {"GET / HTTP/1.1\r\n" + std::string(70'000, 'x'), "431"},
      {"PUT /notes/add HTTP/1.1\r\n\r\n", "405"},
      {"\x16\x03\x01\r\n\r\n", "400"}};
  // The status is looked for anywhere in what is heard, as an interim "HTTP/1.1 100" may come
  // before the 200 for whoever expects it.
  for (const auto& [request, status] : requests)
    EXPECT_THAT(Talker(server->Address(), request).Hear(), HasSubstr(std::string("HTTP/1.1 ") + status))
        << request;
  // Two of the requests above were accepted, so this is the third note: the refused ones have
  // added nothing.
  EXPECT_EQ(Post("/notes/add")["response"], Json(3));
}

TEST_F(ServerTest, WebPagesAreRefusedWhateverNameLeadsThemHere) {
  // A host has to be local as a whole: 127.0.0.1.castle.example only begins like it, while any
  // 127.x.x.x, a port and capitals are fine. With a local host, a foreign Origin or Sec-Fetch-Site
  // still gives a page away.
  const std::vector<std::pair<const char*, const char*>> requests{
      {"", "200"},
      {"Host: 127.0.0.1:8080\r\n", "200"},
      {"Host: 127.1.2.3\r\n", "200"},
      {"host: LocalHost:80\r\n", "200"},
      {"Host: [::1]:80\r\n", "200"},
      {"Sec-Fetch-Site: none\r\n", "200"},  // the player has opened this address himself
      {"Host: castle.example:8080\r\n", "403"},
      {"Host: 127.0.0.1.castle.example\r\n", "403"},
      {"Host: localhost.example\r\n", "403"},
      {"Host: 10.0.0.1\r\n", "403"},
      {"Host: localhost\r\nOrigin: http://castle.example\r\n", "403"},
      {"Host: localhost\r\nOrigin: null\r\n", "403"},
      {"Host: localhost\r\nSec-Fetch-Site: cross-site\r\n", "403"}};  // as a picture in a page
  for (const auto& [headers, status] : requests) {
    const std::string request = engine::Format("GET /notes/add HTTP/1.1\r\n{0}\r\n", headers);
    EXPECT_THAT(Talker(server->Address(), request).Hear(), HasSubstr(std::string("HTTP/1.1 ") + status))
        << headers;
  }
  // Six requests passed, so this note is the seventh.
  EXPECT_EQ(Post("/notes/add")["response"], Json(7));
}

// Every command is asked with nothing, then with nonsense in each field that it says it misses: first with a
// wrong key, then with the right one. A new command is covered without a line here.
struct EveryCommandTest : ServerTest {
  // The envelope; null for a command that answers without one.
  Json Send(const Request& request) {
    std::vector<engine::HttpPart> parts{{"os", "and"}};
    for (const auto& [name, value] : request.fields) parts.push_back({name, value});
    for (const auto& [name, sent] : request.files) parts.push_back({name, sent.data, "text/plain", "file"});
    const engine::HttpReply reply = Ask(HttpRequest::PostParts(request.path, parts));
    // Any refusal is fine, but there has to be an answer, and a status of 500 would mean that the
    // command broke.
    EXPECT_TRUE(reply.status > 0 && reply.status < 500) << reply.error;
    return Json::TryParse(reply.body).value_or(Json());
  }
  static bool AddMissing(Request& request, const Json& refusal, const std::string& value) {
    // Relies on the wording of the refusal: five words, of which the second tells field or file,
    // the third is the name and the last is "missing". If that wording changes, the probing stops
    // early without failing.
    const std::vector<std::string> words = engine::Split(refusal["error_msg"].Text(), " ");
    if (words.size() != 5 || words[4] != "missing") return false;
    if (words[1] == "file") {
      request.files.push_back({words[2], {.data = value}});
    } else {
      request.fields.emplace_back(words[2], value);
    }
    return true;
  }
  void Probe(const std::string& path, const Server::Route& route, const std::string& nonsense) {
    Request request;
    request.path = path;
    if (route.key) {
      request.fields = {{"rand_key", "r"}};
      // A real player, as an unknown one would be refused before his signature counts.
      if (!route.sender.empty()) request.fields.emplace_back(route.sender, NewPlayer().first);
      EXPECT_EQ(Send(request)["error_code"], Json(kBadField));
      // At the front, as the loop below writes the right key into the first field. The command's
      // own fields are still missing here, and yet the wrong key is what has to be refused.
      request.fields.insert(request.fields.begin(), {"key", "wrong"});
      EXPECT_EQ(Send(request)["error_code"], Json(kForbidden));
    }
    // Each round sends the request, learns of one missing field and adds it with the nonsense. It
    // ends when nothing is said to be missing, so the command has met the nonsense in every field
    // it needs. The limit stops a command that would go on asking.
    do {
      // Signed anew each round, as the field just added may be one of the signed ones. A
      // transaction is open for it because the key may depend on the sender's private key in the
      // database.
      if (route.key) server->Transact([&](Database&) { request.fields[0].second = route.key(request); });
    } while (AddMissing(request, Send(request), nonsense) && request.fields.size() < 100);
  }
  // As a game that signs it; the code of a refusal comes as a number.
  Json AskSigned(const char* path, engine::HttpFields fields, const std::string& file = "") {
    Request request{.path = path, .fields = std::move(fields)};
    if (!file.empty()) request.files = {{"state_file", {.data = file}}};
    request.fields.emplace_back("rand_key", "r");
    const Server::Route route = server->Routes().at(path);
    // Comes last, as the signature is made from the fields and the rand_key before it. Open
    // commands have no key and go without.
    if (route.key)
      server->Transact([&](Database&) { request.fields.emplace_back("key", route.key(request)); });
    const Json reply = Send(request);
    return reply.Has("response") ? reply["response"] : reply["error_code"];
  }
};

TEST_F(EveryCommandTest, SurvivesEmptyUnsignedAndNonsensicalRequests) {
  for (const auto& [path, route] : server->Routes()) {
    SCOPED_TRACE(path);
    const engine::HttpReply empty = Ask(HttpRequest::Post(path, {}));
    EXPECT_TRUE(empty.status > 0 && empty.status < 500);
    // A quote that would end a text in SQL, a negative number, one too large for a double, the
    // largest 64-bit integer, JSON of an odd shape and a byte that is no UTF-8.
    for (const char* nonsense : {"x' OR 1; --", "-1", "1e999", "9223372036854775807", "[{}]", "\xFF"}) {
      Probe(path, route, nonsense);
    }
  }
  // Not a single line in the log, so nothing failed behind an answer that looked well either.
  EXPECT_THAT(errors, ElementsAre());
}

// The clans have a test of their own.
TEST_F(EveryCommandTest, AGainOfTodayStaysOneWhenTheClockIsSetBack) {
  const std::string me = NewPlayer().first;
  const auto ask = [&](const char* path, engine::HttpFields fields) {
    const Json reply = AskSigned(path, std::move(fields));
    EXPECT_FALSE(reply.IsNumber()) << path << reply.Write();
    return reply;
  };
  engine::WallClock& clock = The<engine::WallClock>();
  // The very beginning of a day in UTC. It is day 19678 since 1970, one more than 2811 whole
  // weeks, and as those begin with a Thursday, this is a Friday.
  const int64_t friday = 1'700'179'200;
  // A month ahead, so all that follows is noted with dates that lie in the future once the clock
  // is set back.
  clock.Set((friday + 30 * 86400) * 1000);
  ask("/players/player/create", {});
  // The first report only tells what he arrives with, the second gains 150 - 100 = 50.
  for (const char* score : {"100", "150"})
    ask("/players/player/update", {{"Player[player_id]", me}, {"Player[score]", score}});
  // This and the next two leave dates in other tables: a click, installations and an agreement.
  ask("/referrals/invite", {{"player_id", me}});
  ask("/referrals/player/get-reward-list", {{"player_id", me}});
  ask("/backend/privacy/agreement", {{"pelx_key", The<engine::Settings>().Text("backend_api_key")},
                                     {"app_id", The<engine::Application>().identifier},
                                     {"udid", "u"},
                                     {"game_player_id", me}});
  clock.Set(friday * 1000);
  for (const char* period : {"daily", "weekly"}) {
    const Json top = ask("/players/top/get-timed-top", {{"player_id", me}, {"type", period}});
    // The gain was noted for a day and a week that have not begun by the new clock, and still has
    // to count for the present ones.
    EXPECT_EQ(top["player_stat"]["score"], Json(50)) << period;
  }
  EXPECT_THAT(DatesLeftAhead(*server), testing::IsEmpty());
}

TEST_F(EveryCommandTest, OnlyWhatIsWonHereInAPeriodCountsAndWhoeverGotThereFirstStaysAhead) {
  engine::WallClock& clock = The<engine::WallClock>();
  clock.Set(1'700'179'200'000);  // a Friday
  // The older one has the earlier row. If equal scores went by that, he would stand ahead, and the
  // test would notice.
  const std::string older = NewPlayer().first, first = NewPlayer().first;
  const auto report = [&](const std::string& id, const char* score) {
    AskSigned("/players/player/update", {{"Player[player_id]", id}, {"Player[score]", score}});
    // A minute passes after each report, so no two scores are reached at the same time.
    clock.Set(clock.UnixMilliseconds() + 60'000);
  };
  const auto standing = [&](const std::string& id, const char* period) {  // "place: score"
    const Json own =
        AskSigned("/players/top/get-timed-top", {{"player_id", id}, {"type", period}})["player_stat"];
    return own["place"].AsText() + ": " + own["score"].AsText();
  };
  report(first, "600");
  report(older, "600");
  EXPECT_EQ(standing(first, "all_time"), "1: 600");
  // The 600 were brought along and are no gain. Place 0 says that he is not ranked.
  for (const char* period : {"daily", "weekly"}) EXPECT_EQ(standing(first, period), "0: 0") << period;
  // The second report gains nothing and must not make his 1000 any younger.
  for (const char* score : {"1000", "1000"}) report(first, score);
  report(older, "1000");
  for (const char* period : {"daily", "weekly"}) {
    // 1000 - 600 = 400. First place also needs every rival in the content to gain less than 400 in
    // a period.
    EXPECT_EQ(standing(first, period), "1: 400") << period;
    EXPECT_EQ(standing(older, period), "2: 400") << period;
  }
  // The rivals stop at 1000 as well, but their time is that of a week long after both players got
  // there, so they stand behind them.
  clock.Set(clock.UnixMilliseconds() + 200 * int64_t(7 * 86'400'000));  // the rivals have won the story, too
  EXPECT_EQ(standing(first, "all_time"), "1: 1000");
  EXPECT_EQ(standing(older, "all_time"), "2: 1000");
}

TEST_F(EveryCommandTest, TheNewestSavesAreKept) {
  const auto fields = [](int number) {
    return engine::HttpFields{{"state_meta[name]", "save" + std::to_string(number)},
                              {"state_meta[package_name]", "game"}};
  };
  // Save 0 comes again after 2, which makes it newer than 1 and 2.
  for (int number : {0, 1, 2, 0}) AskSigned("/state/save", fields(number), std::to_string(number));
  // 22 names in all, in the order 1, 2, 0, 3 to 21. Two have to go, and these are 1 and 2, so save
  // 0 outlives them with its own archive.
  for (int number = 3; number < 22; ++number) AskSigned("/state/save", fields(number), "new");
  server->Transact([](Database& db) {
    EXPECT_EQ(db.Value("SELECT count(*) FROM saves"), Json(20));
    EXPECT_EQ(db.Value("SELECT archive FROM saves WHERE name = 'save0'"), Json("0"));
  });
}

// An earlier version noted the deals of codes and friends' rewards as nobody's. The player may still wait for
// an answer, which his update must not cost him.
TEST_F(EveryCommandTest, WhatWasAskedOfAnEarlierVersionIsAnsweredAgain) {
  const std::string player = NewPlayer().first;
  // A new player finds installations in his list at once, which gives takeReward something to
  // take.
  const Json friends = AskSigned("/referrals/player/get-reward-list", {{"player_id", player}});
  const auto useCode = [&](const char* deal) {
    return AskSigned("/backend/code/use", {{"pelx_key", The<engine::Settings>().Text("backend_api_key")},
                                           {"app_id", The<engine::Application>().identifier},
                                           {"udid", "device"},
                                           {"code", "TREASURY"},
                                           {"deal_id", deal}});
  };
  const auto takeReward = [&](const char* deal) {
    return AskSigned("/referrals/player/take-reward-for-list",
                     {{"ids[0]", friends["rewarded_list"][0]["installation_id"].Text()},
                      {"player_id", player},
                      {"deal_id", deal}});
  };
  const Json bonus = useCode("code"), reward = takeReward("friend");
  // Without both answers the rest would compare one refusal with another, so the test stops here.
  ASSERT_TRUE(bonus.IsObject() && reward.IsObject()) << bonus.Write() << reward.Write();
  server->Transact([&](Database& db) {
    // From here the data is turned back into what the earlier version would have left: deals under
    // an empty sender with their whole answers, and no deal beside the code or the installation.
    db.Run("INSERT INTO deals (sender, id, answer) VALUES ('', 'code', ?), ('', 'friend', ?)",
           Answer(bonus).body, Answer(reward).body);
    // It kept what a code gives for all together.
    db.Run("CREATE TABLE promo_codes AS SELECT code, action_data, NULL AS expires_at FROM used_codes");
    db.Run("ALTER TABLE used_codes DROP COLUMN action_data");
    db.Run("UPDATE used_codes SET deal = NULL");
    db.Run("UPDATE installs SET deal = NULL");
    // The referrals have three steps, so version 2 leaves the last one, which looks up the deals,
    // to run at the next start.
    db.Run("UPDATE versions SET version = 2 WHERE area IN ('backend', 'referrals')");
  });
  StartGame();
  EXPECT_EQ(useCode("code"), bonus);
  EXPECT_EQ(takeReward("friend"), reward);
  // The reward and the code are still used up for any other deal.
  EXPECT_TRUE(useCode("another").IsNumber() && takeReward("another").IsNumber());
}

// What others get to see of a player has to fit there, and must not spoil the answer in which it stands.
TEST_F(EveryCommandTest, AProfileOfAnotherSizeOrKindIsRefused) {
  const std::string me = NewPlayer().first;
  const auto update = [&](const std::string& field, const std::string& value) {
    return AskSigned("/players/player/update",
                     {{"Player[player_id]", me}, {"Player[score]", "50"}, {"Player[" + field + "]", value}});
  };
  // The object around the lists is a level too: 31 lists make 32 levels and pass, 32 make 33 and
  // are refused.
  const auto nested = [](size_t levels) {
    return "{\"a\":" + std::string(levels, '[') + std::string(levels, ']') + "}";
  };
  // Nicks that show nothing, break the line or turn the direction of writing, then data that is
  // too deep or too long, then a token that is too long.
  const std::vector<std::pair<std::string, std::string>> refused{
      {"nick", "   "},
      {"nick", "\u200B\u200B\u200B"},
      {"nick", "Ann\nBob"},
      {"nick", "\u202Ennn"},
      {"nick", "\u3164\u3164\u3164"},
      {"data", nested(500)},
      {"data", nested(32)},
      {"data", "{\"a\":\"" + std::string(20'000, 'a') + "\"}"},
      {"and_token", std::string(2000, 'a')}};
  for (const auto& [field, value] : refused)
    EXPECT_EQ(update(field, value), Json(kBadField)) << value.substr(0, 20);
  // Other scripts have to pass, and so does the invisible joiner inside the last picture, although
  // the invisible spaces above do not.
  for (const char* nick : {"Ann", "Ёжик", "محمد", "🙂👩‍🌾"})
    EXPECT_TRUE(update("nick", nick).IsObject()) << nick;
  EXPECT_TRUE(update("data", nested(31)).IsObject());

  // As a server before these limits has kept them.
  server->Transact([&](Database& db) {
    // Written past the commands, as these would refuse both by now.
    db.Run("UPDATE players SET data = ?, nick = '   ' WHERE id = ?", nested(508), me);
  });
  // The nick equals the stored one, which is why it passes here and not above.
  EXPECT_TRUE(update("nick", "   ").IsObject()) << "or his score would never be heard of again";
  // Data nested too deeply is shown as null, so the rest of the answer stays readable.
  EXPECT_TRUE(AskSigned("/players/player/getByIds", {{"player_ids[0]", me}})["players"][0]["data"].IsNull());
}

TEST_F(ServerTest, StateSurvivesAndFailedCommandsChangeNothing) {
  EXPECT_EQ(Post("/notes/add", {{"refuse", "1"}})["error_code"], Json(9));
  // The first note, as the refused one before it was taken back.
  EXPECT_EQ(Post("/notes/add")["response"], Json(1));
  EXPECT_EQ(Ask(HttpRequest::Post("/notes/add", {{"fail", "1"}})).status, 500);
  EXPECT_THAT(errors, ElementsAre(HasSubstr("/notes/add: ")));
  EXPECT_EQ(Ask(HttpRequest::Post("/unknown", {})).status, 404);
  using std::filesystem::perms;
  // SQLite writes changes to the "-wal" file first, so it holds the same private data and needs
  // the same permissions.
  for (const std::string& path : {file, file + "-wal"}) {
    EXPECT_EQ(std::filesystem::status(path).permissions(), perms::owner_read | perms::owner_write);
  }
  StartGame();
  // The second note: the first outlived the restart, and the failed one left nothing.
  EXPECT_EQ(Post("/notes/add")["response"], Json(2));
}

TEST_F(ServerTest, TablesGrowByStepsAndNewerOnesAreLeftAlone) {
  // The old list with one step added at the end. Steps that were run before are not run again.
  const std::vector<Sql> newer{kNotes, "ALTER TABLE notes ADD is_read BOOLEAN"};
  Post("/notes/add");
  StartGame(newer);
  EXPECT_EQ(Post("/notes/add")["response"], Json(2));
  // Now the tables are a step ahead of the program. Only the commands of that area may fail, and
  // the data has to stay as it is.
  StartGame();
  EXPECT_EQ(Ask(HttpRequest::Post("/notes/add", {})).status, 500);
  EXPECT_THAT(errors, ElementsAre(HasSubstr("A newer version")));
  EXPECT_EQ(Post("/api/gettime", {{"rand_key", "1"}})["error_code"], Json(0));  // the game still starts
  StartGame(newer);
  // Both earlier notes are still there, and the failed attempt has added none.
  EXPECT_EQ(Post("/notes/add")["response"], Json(3));
}

TEST_F(ServerTest, ADamagedDatabaseIsSetAsideAndSaid) {
  Post("/notes/add");
  int number = 0;
  for (size_t from : {0, 4096 * 3}) {  // its head, and a page of a table
    // The file has to be closed before it is damaged.
    context.reset();
    const std::string damaged = engine::ReadFile(file)->replace(from, 200, 200, '\xFF');
    engine::WriteFileSafely(file, damaged);
    StartGame();
    // Counting starts again at 1, so the server has begun a new database.
    EXPECT_EQ(Post("/notes/add")["response"], Json(1));
    // The number grows, so the second damaged file does not replace the first one.
    const std::string aside = file + ".damaged-" + std::to_string(++number);
    // Compared outside of EXPECT_EQ, which would print whole databases on a failure.
    EXPECT_TRUE(engine::ReadFile(aside) == damaged);
    // Empties the list as well, so the next round sees only its own message.
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(HasSubstr(aside)));
  }
}

TEST(DatabaseTest, ValuesComeBackAsTheyWentIn) {
  const engine::WallClock clock;
  Database db("", clock, {});
  // The last part seeds the row with n = 1, which the queries below tell apart from the inserted
  // one.
  db.Declare(
      {"all",
       {"CREATE TABLE t (n INTEGER UNIQUE, r REAL, f BOOLEAN, j JSON TEXT, b BLOB, e BLOB, t TEXT, z TEXT)"},
       {},
       [](Database& db) { db.Run("INSERT OR IGNORE INTO t (n) VALUES (1)"); }});
  const std::string bytes("a\0\xFF", 3);
  const Json tree = Json::Object({{"a", Json::List({1})}});
  // Values that are easily spoilt: an integer that a double cannot hold, bytes with a zero, an
  // empty blob, and "007", which must not become a number. SQLite has no type for true or for a
  // tree, so the declared types of the columns have to bring those back.
  EXPECT_EQ(db.Run("INSERT INTO t VALUES (?, ?, ?, ?, ?, ?, ?, ?)", INT64_MAX, 0.1, true, tree, Blob{bytes},
                   Blob{}, "007", nullptr),
            1);
  EXPECT_EQ(db.Row("SELECT * FROM t WHERE n > 1"), Json::Object({{"n", INT64_MAX},
                                                                 {"r", 0.1},
                                                                 {"f", true},
                                                                 {"j", tree},
                                                                 {"b", bytes},
                                                                 {"e", ""},
                                                                 {"t", "007"},
                                                                 {"z", nullptr}}));
  // A list is bound as one JSON value and taken apart by json_each; 2 is not stored and drops out.
  EXPECT_EQ(
      db.Rows("SELECT n FROM t WHERE n IN (SELECT value FROM json_each(?))", Json::List({1, 2})).Write(),
      R"([{"n":1}])");
  EXPECT_TRUE(db.Value("SELECT n FROM t WHERE n = 2").IsNull());
  // Two places and one value: a mistake in the program, so no Refusal but a logic_error.
  EXPECT_THROW(db.Row("SELECT ?, ?", 1), std::logic_error);
}

TEST_F(ServerTest, TestsScriptAnswersByCommand) {
  // Found by the last part of the path and meant for one request, in the form in which the server
  // itself would refuse.
  The<engine::Answers>().Replace("gettime", engine::Answers::Text(Answer(Refusal(3, "Not now")).body), 1);
  EXPECT_EQ(Post("/api/gettime")["error_code"], Json(3));
  // Adding a path again replaces its command.
  server->Add("/api/gettime", [](const Request&) -> Answer { return "always noon"; });
  EXPECT_EQ(Post("/api/gettime")["response"], Json("always noon"));
}

TEST(FileServerTest, ServesBundlesAndSheets) {
  engine::TemporaryFolder folder;
  engine::Context context;
  The<engine::Content>().SetRoot(folder.Path());
  // The folder "pack" is asked for as pack.zip below, with names inside that begin after the
  // folder.
  engine::WriteFileSafely(folder.Path("bundles/pack/art/a.svg"), "<svg/>");
  engine::WriteFileSafely(
      folder.Path("texts/game.json"),
      R"({"languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"}], "terms": {"A": {"en": "say \"a\"", "ru": "б"}}})");
  Server& server = The<Server>();
  AddFileCommands(server);
  server.Start();
  The<Http>().FinishBeforeFrame(true);
  auto ask = [&](const std::string& path) {
    auto asking = The<Http>().Fetch(HttpRequest::Get(server.Address() + path));
    The<engine::Loop>().Step(0.1f);
    return asking.Result().body;
  };
  EXPECT_EQ(engine::ReadZipEntry(ask("/bundles/pack.zip"), "art/a.svg"), "<svg/>");
  // The version is the MD5 of the sheet. Whoever has the present one gets an empty body, any other
  // version the whole sheet.
  EXPECT_EQ(ask("/texts/game.csv?version=" + engine::Md5Hex(ask("/texts/game.csv"))), "");
  EXPECT_EQ(ask("/texts/game.csv?version=old"), "key,en,ru\n\"A\",\"say \"\"a\"\"\",\"б\"");
}

}  // namespace
}  // namespace services
