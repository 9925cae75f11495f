/*
 * Checks the order of systems, the switching of groups, failures, one-frame components, listeners
 * and late services. The tests add systems under root, call Init on it and then compare what went
 * into the diary or the log, or what a service field reads.
 */
#include "engine/ecs/system.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"

namespace engine::ecs {
namespace {

using testing::ElementsAre;

struct Request {};
struct Unit {};

using Diary = std::vector<std::string>;

// Writes its text at each step, with "init" or "end" in front for those two, so the diary shows
// what ran and when. It gets the diary through Inject, so its Init also needs the services to be
// filled in by then.
struct Note : System {
  explicit Note(std::string text) : text(std::move(text)) {}
  std::string_view Name() const override { return text; }
  void Init() override { diary->push_back("init " + text); }
  void Run() override { diary->push_back(text); }
  void End() override { diary->push_back("end " + text); }
  Inject<Diary> diary;
  std::string text;
};

class SystemTest : public testing::Test {
 protected:
  SystemTest() {
    The<Log>().SilenceConsole();
    root.Inject<Diary>(diary);
  }
  Diary RunOnce() {
    // Drops what Init or an earlier run wrote, so the result holds one run.
    diary.clear();
    root.Run();
    return diary;
  }

  // Destroyed from the bottom up: root goes first, and its End may still write to the diary and
  // use the world.
  Context context;
  World world;
  Diary diary;
  SystemGroup root;
};

TEST_F(SystemTest, RunsInOrderAndSwitchesGroups) {
  struct Switch : System {
    explicit Switch(SystemGroup& root) : root(root) {}
    void Run() override { root.SetActive("battle", false); }
    SystemGroup& root;
  };
  root.Add<Note>("a");
  SystemGroup& battle = root.AddGroup("battle");
  battle.Add<Note>("b");
  battle.AddGroup().AddGroup("late").Add<Note>("c");
  // Turns its own group off in the middle of that group's run; "d" comes after it and must still
  // run.
  battle.Add<Switch>(root);
  battle.Add<Note>("d");
  root.Add<Note>("e");

  battle.SetActive("late", false);
  root.Init(world);
  EXPECT_THAT(diary, ElementsAre("init a", "init b", "init c", "init d", "init e"));
  EXPECT_THAT(RunOnce(), ElementsAre("a", "b", "d", "e")) << "a group that runs finishes its run";
  EXPECT_THAT(RunOnce(), ElementsAre("a", "e"));
  root.SetActive("battle", true);
  root.SetActive("late", true);
  EXPECT_THAT(RunOnce(), ElementsAre("a", "b", "c", "d", "e"));
  EXPECT_THROW(root.SetActive("battel", true), std::invalid_argument);
  // The run above reached Switch again, which turned "battle" off once more.
  EXPECT_FALSE(root.IsActive("battle"));

  diary.clear();
  root.End();
  root.End();
  EXPECT_THAT(diary, ElementsAre("end a", "end b", "end c", "end d", "end e"));
}

TEST_F(SystemTest, AFailureIsLoggedByNameAndTheOthersGoOn) {
  struct Failing : System {
    Filter<Unit> units;
    void Run() override {
      for (Entity unit : units) {
        // Each failing system takes one unit away before it throws, so two units give two failures
        // and leave the filter empty.
        unit.Remove<Unit>();
        throw std::runtime_error("no target");
      }
    }
  };
  struct Named final : Failing {
    std::string_view Name() const override { return "FindTargetSystem"; }
  };
  root.AddGroup("battle").Add<Failing>();
  root.Add<Named>();
  root.Add<Note>("after");
  root.Init(world);
  for (int i = 0; i < 2; ++i) world.Create().Add<Unit>();

  Diary log;
  Subscription listener =
      The<Log>().OnLine().Subscribe([&](const LogLine& line) { log.push_back(line.text); });
  EXPECT_THAT(RunOnce(), ElementsAre("after"));
  EXPECT_THAT(log, ElementsAre("System 1 of battle failed: no target", "FindTargetSystem failed: no target"));
  EXPECT_TRUE(Filter<Unit>(world).IsEmpty());
}

TEST_F(SystemTest, OneFrameComponentsEndAtTheirPlace) {
  struct Count : System {
    explicit Count(Diary& diary) : diary(diary) {}
    void Run() override { diary.push_back(std::to_string(requests.Count())); }
    Filter<Request> requests;
    Diary& diary;
  };
  root.Add<Count>(diary);
  root.OneFrame<Request>();
  root.Add<Count>(diary);
  root.Init(world);
  for (int i = 0; i < 3; ++i) world.Create().Add<Request>();
  // The first count sees all 3 requests, then the removal runs, and the second count sees 0.
  EXPECT_THAT(RunOnce(), ElementsAre("3", "0"));
}

TEST_F(SystemTest, ListensAlsoWhileItsGroupIsOff) {
  struct Serve : System {
    Filter<Request> requests{Exclude<Unit>()};
    Inject<Diary> diary;
    void Init() override { ListenTo(requests); }
    void OnEntityAdded(Entity entity) override { diary->push_back("came " + std::to_string(entity.Id())); }
    void OnEntityRemoved(Entity) override { diary->push_back("went"); }
  };
  root.AddGroup("off").Add<Serve>();
  root.Init(world);
  root.SetActive("off", false);
  Entity request = world.Create().Add<Request>();
  // The filter excludes Unit, so the entity leaves it although its Request stays.
  request.Add<Unit>();
  EXPECT_THAT(diary, ElementsAre("came 0", "went"));
  root.End();
  // This makes the entity fit the filter again; a listener still subscribed would write a third
  // entry.
  request.Remove<Unit>();
  EXPECT_EQ(diary.size(), 2u);
}

TEST_F(SystemTest, FindsServicesThatComeLater) {
  struct Service {
    int value = 4;
  };
  struct Reader : System {
    Inject<Service> service;
    Inject<std::string> nobodys;
  };
  Service* late = nullptr;
  root.Inject<Service>([&] { return late; });
  Reader& reader = root.AddGroup().Add<Reader>();
  root.Init(world);
  EXPECT_FALSE(reader.service);
  EXPECT_THROW((void)reader.service->value, std::logic_error);
  EXPECT_FALSE(reader.nobodys);
  Service service;
  // The null found before was not kept, so the field asks again and now gets the address.
  late = &service;
  EXPECT_EQ(reader.service->value, 4);
}

}  // namespace
}  // namespace engine::ecs
