#include "tests/spoilt/trial.h"

#include <fcntl.h>
#include <malloc.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <list>
#include <thread>

#include "app/testing/other_games.h"
#include "clans/testing/clan_driver.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/net/answers.h"
#include "services/commands.h"

namespace app {

using engine::Json;
using engine::The;
namespace fs = std::filesystem;

namespace {

constexpr const char* kServedFolder = "config/remote";
constexpr rlim_t kMostSeconds =
    __has_feature(address_sanitizer) ? 200 : 15;  // of the processor, so that a busy machine fails nothing
constexpr unsigned kLongestWait = 900;            // for one that hangs without working
constexpr int64_t kMostMemory = int64_t(3) << 30;

// ---- Processes ----

// Work that may crash, hang or eat all memory.
class Child {
 public:
  explicit Child(const std::function<void()>& work) {
    std::fflush(nullptr);
    process = fork();
    if (process < 0) throw std::system_error(errno, std::generic_category(), "No second process");
    if (process == 0) _exit(Do(work));
  }

  // Once it has ended: what went wrong, or nothing.
  std::optional<std::string> Outcome() const {
    int status = 0;
    if (waitpid(process, &status, WNOHANG) != process) {
      if (Memory() > kMostMemory) kill(process, SIGKILL);
      return {};
    }
    if (status == 0) return "";
    const int signal = WIFSIGNALED(status) ? WTERMSIG(status) : 0;
    const std::string end = signal == SIGXCPU || signal == SIGALRM ? "It hangs."
                            : signal == SIGKILL                    ? "It takes too much memory."
                            : signal != 0                          ? strsignal(signal)
                                                                   : "It has failed.";
    return engine::ReadFile(folder.Path("said")).value_or("") + end;
  }

 private:
  int Do(const std::function<void()>& work) const {
    const int said = open(folder.Path("said").c_str(), O_WRONLY | O_CREAT, 0600);
    dup2(said, STDOUT_FILENO);
    dup2(said, STDERR_FILENO);
    setenv("TMPDIR", folder.Path().c_str(), 1);  // so a crash leaves nothing behind
    const rlimit time{kMostSeconds, 2 * kMostSeconds}, noDump{0, 0};
    setrlimit(RLIMIT_CPU, &time);
    setrlimit(RLIMIT_CORE, &noDump);
    alarm(kLongestWait);
    mallopt(M_MMAP_MAX, 0);  // one game after the other takes the same memory, which is dear to get
    mallopt(M_TRIM_THRESHOLD, INT32_MAX);
    try {
      work();
      return 0;
    } catch (const std::exception& problem) {
      std::fprintf(stderr, "%s\n", problem.what());
      return 1;
    }
  }

  int64_t Memory() const {
    int64_t size = 0, pages = 0;
    std::ifstream(engine::Format("/proc/{0}/statm", process)) >> size >> pages;
    return pages * sysconf(_SC_PAGESIZE);
  }

  engine::TemporaryFolder folder;
  pid_t process = 0;
};

void Rest() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

void DoApart(const std::string& what, const std::function<void()>& work) {
  const Child child(work);
  std::optional<std::string> failure;
  while (!(failure = child.Outcome())) Rest();
  if (!failure->empty()) throw std::runtime_error(what + " fails with nothing spoilt: " + *failure);
}

// ---- The servers ----

std::map<std::string, std::string> ServedFiles(const engine::Content& content) {
  std::map<std::string, std::string> files;
  for (const std::string& path : content.List(kServedFolder, ".json"))
    files[fs::path(path).filename()] = content.Read(path);
  return files;
}

std::string Spoilt(std::string text, const Trial& trial, const std::string& source, const char* family) {
  for (const Damage& damage : trial) {
    if (damage.source == source || damage.source == family) text = damage.spoiling.Of(text);
  }
  return text;
}

// The back end signs and sends spoilt files, as after a slip of the makers. The game's own copies are sound.
void ServeSpoiltFiles(const Trial& trial, const std::string& root) {
  engine::Content& content = The<engine::Content>();
  for (const auto& [name, text] : ServedFiles(content)) {
    engine::WriteFileSafely(engine::Format("{0}/{1}/{2}", root, kServedFolder, name),
                            Spoilt(text, trial, name, Damage::kFiles), {.flush = false});
  }
  const std::string own = content.Root();
  std::error_code isThere;
  fs::create_directory_symlink(own + "/servers", root + "/servers", isThere);
  content.SetRoot(root);
  services::AddBackendCommands(The<services::Server>());
  content.SetRoot(own);
}

std::string CommandOf(const std::string& url) {
  const size_t start = The<services::Server>().Address().size();
  return url.substr(start, url.find('?') - start);
}

void SpoilAnswers(const Trial& trial) {
  The<engine::Answers>().Tamper([trial](const std::string& url, std::string& body) {
    body = Spoilt(body, trial, CommandOf(url), Damage::kAnswers);
  });
}

// ---- Playing ----

// Errors may tell of what is spoilt.
class Sitting {
 public:
  Sitting(const std::string& device, const std::function<void()>& beforeStart)
      : game({.data = CopyOf(device),
              .player = device.empty() ? TestPlayer::New : TestPlayer::Late,
              .width = 180,  // most of the time would go into pictures
              .height = 320,
              .beforeStart = [beforeStart] {
                SwitchOn("tq_games");
                beforeStart();
              }}) {
    game.AllowError("");
    tourist.AwaitStart();
  }

  void Play(const Errand& errand) {
    tourist.GoHome();
    errand.run(tourist);
    tourist.PlayBattle();
    tourist.Restart();
    tourist.PlayBattle();
  }

  void PlayFirstBattle() {
    game.driver->WaitFor("Lesson/PopUp/Answers/Skip");
    tourist.Tap("Lesson/PopUp/Answers/Skip");
    tourist.WatchBattle();
  }

  ~Sitting() {
    if (std::uncaught_exceptions() == 0) return;
    const std::vector<std::string> errors = game.log.Errors();
    for (const std::string& error : std::set(errors.begin(), errors.end()))
      std::fprintf(stderr, "Logged: %s\n", error.c_str());
  }

 private:
  std::string CopyOf(const std::string& device) const {
    if (!device.empty()) fs::copy(device, data.Path(), fs::copy_options::recursive);
    return data.Path();
  }

  engine::TemporaryFolder data;
  PlayedGame game;
  Tourist tourist{game};
};

void Play(const Trial& trial, const std::string& device) {
  const engine::TemporaryFolder served;
  const Damage& first = trial.front();
  const auto spoil = [&] {
    first.IsToFiles() ? ServeSpoiltFiles(trial, served.Path()) : SpoilAnswers(trial);
  };
  Sitting(device, spoil).Play(*first.errand);
  if (first.IsToFiles() || first.errand == &ErrandNamed("start")) Sitting("", spoil).PlayFirstBattle();
}

// What the servers say to a player on this errand, by command. Those that they have besides say nothing.
Json Overhear(const Errand& errand, const std::string& device) {
  const engine::TemporaryFolder notes;
  DoApart(errand.name, [&] {
    Json heard = Json::Object();
    const auto listen = [&] {
      for (const auto& [command, route] : The<services::Server>().Routes()) heard.At(command);
      The<engine::Answers>().Tamper([&](const std::string& url, const std::string& body) {
        heard.At(CommandOf(url)).Add(Json::TryParse(body) ? body : "no JSON");
      });
    };
    Sitting(device, listen).Play(errand);
    if (&errand == &ErrandNamed("start")) Sitting("", listen).PlayFirstBattle();
    engine::WriteFileSafely(notes.Path("heard"), heard.Write(), {.flush = false});
  });
  return Json::Parse(*engine::ReadFile(notes.Path("heard")));
}

}  // namespace

Trials::Trials(int32_t jobs) : jobs(jobs) {
  DoApart("Joining a clan", [this] {
    PlayedGame game({.data = device.Path(), .player = TestPlayer::Late});
    game.WaitForHome();
    Tovaru::Clans::ClanDriver(*game.driver).Join();
    The<engine::Loop>().Quit();
  });
}

std::vector<Damage> Trials::FindAllDamage(bool withSingleFields) {
  std::vector<Damage> all;
  for (const auto& [name, text] : ServedFiles(engine::Content())) {
    for (const Spoiling& spoiling : SpoilingsOf({text}, withSingleFields)) all.push_back({name, spoiling});
  }
  std::set<std::string> names, asked;
  for (const Errand& errand : AllErrands()) {
    const Json heard = Overhear(errand, device.Path());
    for (const auto& [command, answers] : heard.AsObject()) {
      (answers.IsList() ? asked : unasked).insert(command);
      std::set<std::string> texts;
      for (const Json& answer : answers.AsList()) texts.insert(answer.Text());
      for (const Spoiling& spoiling : SpoilingsOf(texts, withSingleFields)) {
        const Damage damage{command, spoiling, &errand};
        if (names.insert(damage.Name()).second) all.push_back(damage);
      }
    }
  }
  std::erase_if(unasked, [&](const std::string& command) { return asked.contains(command); });
  return all;
}

void Trials::Run(std::deque<Trial>& waiting, const Listener& ended) const {
  struct Running {
    Trial trial;
    std::unique_ptr<Child> child;
  };
  for (std::list<Running> running; !waiting.empty() || !running.empty(); Rest()) {
    for (; !waiting.empty() && std::ssize(running) < jobs; waiting.pop_front())
      running.push_back(
          {waiting.front(), std::make_unique<Child>([&] { Play(waiting.front(), device.Path()); })});
    running.remove_if([&](const Running& each) {
      const std::optional<std::string> failure = each.child->Outcome();
      if (failure) ended(each.trial, *failure);
      return failure.has_value();
    });
  }
}

std::vector<Trial> Packed(const std::vector<Damage>& all, size_t fieldsOfOneSource) {
  std::vector<Trial> trials;
  for (const Damage& damage : all) {
    const auto hasRoom = [&](const Trial& trial) {
      size_t fields = 0;
      for (const Damage& other : trial) {
        if (other.errand != damage.errand) return false;
        if (other.source != damage.source) continue;
        if (other.spoiling.Overlaps(damage.spoiling)) return false;
        ++fields;
      }
      return fields < fieldsOfOneSource;
    };
    const auto trial = std::ranges::find_if(trials, hasRoom);
    (trial == trials.end() ? trials.emplace_back() : *trial).push_back(damage);
  }
  return trials;
}

}  // namespace app
