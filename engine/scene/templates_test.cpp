/*
 * Runs templates from real files through loading, merging, making and copying, and checks the
 * objects and the logged messages. Each test writes JSON into a temporary folder that serves as
 * the content root, then calls Instantiate by address. Two small components stand for those a game
 * would declare: one with a plain field and a reference, the other with references to the first.
 */
#include "engine/scene/templates.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/data/content.h"

namespace engine {
namespace {

// The third argument of its declaration below makes color the main field, so "lamp": "blue" sets
// the colour.
struct Lamp : Component {
  std::string color = "white";
  Ref<Object> shade;
  static void Fields(auto& self, auto& field) {
    field("color", self.color);
    field("shade", self.shade, {.optional = true});
  }
};
// ready records what OnCreated saw. It is true only if the lamp and the lamp's own shade were
// bound by then.
struct Room : Component {
  Ref<Lamp> lamp;
  std::vector<Ref<Lamp>> all;
  bool ready = false;
  void OnCreated() override { ready = lamp && lamp->shade; }  // everything is wired before the first hook
  static void Fields(auto& self, auto& field) {
    field("lamp", self.lamp, {.optional = true});
    field("all", self.all);
  }
};

// The context is the first member and so is destroyed last, after the subscription to its log. The
// process id in the folder name keeps test runs side by side apart.
struct TemplatesTest : testing::Test {
  Context context;
  std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("templates" + std::to_string(getpid()));
  std::vector<std::string> errors;
  Subscription listening;
  TemplatesTest() {
    std::filesystem::create_directories(folder / "templates");
    The<Content>().SetRoot(folder.string());
    The<ComponentTypes>().Add<Lamp>("Lamp", "lamp", "color");
    The<ComponentTypes>().Add<Room>("Room");
    DeclareTemplates();
    The<Log>().SilenceConsole();
    // Takes in every log line, so an empty list means that nothing at all was logged.
    listening = The<Log>().OnLine().Subscribe([this](const LogLine& line) { errors.push_back(line.text); });
  }
  ~TemplatesTest() override { std::filesystem::remove_all(folder); }
  void Write(const std::string& name, const std::string& text) {
    std::ofstream(folder / "templates" / (name + ".json")) << text;
  }
};

TEST_F(TemplatesTest, TemplatesBuildOnEachOther) {
  Write("lamp", R"({"name": "Lamp", "lamp": {"shade": "#Shade", "color": "red"},
                    "children": [{"name": "Shade", "position": [1, 2]}, {"name": "Foot"}]})");
  Write("room",
        R"({"name": "Room", "components": [{"type": "Room", "lamp": "#Left", "all": ["#Left", "#Right"]}],
                    "children": [{"name": "Left", "use": "lamp", "lamp": "blue", "children": [{"name": "Foot", "active": false}]},
                                 {"name": "Right", "use": "lamp"}, {"name": "Shade"}]})");
  Object& room = Instantiate("room");
  EXPECT_EQ(errors, std::vector<std::string>{});
  EXPECT_TRUE(room.Get<Room>().ready);
  Lamp& left = room.Child("Left")->Get<Lamp>();
  // The short form replaced only the colour "red"; the shade from the used file is still there, as
  // the next check shows.
  EXPECT_EQ(left.color, "blue");
  EXPECT_EQ(left.shade, room.Child("Left/Shade"));  // its own file's, not the room's
  EXPECT_FALSE(room.Child("Left/Foot")->IsActive());
  EXPECT_EQ(room.Child("Right")->Get<Lamp>().color, "red");

  // Changed after making, so the copy can show "green" only if it takes the live value and not the
  // template's.
  left.color = "green";
  room.Child("Right")->Get<Lamp>().Destroy();
  Object& copy = Copy(room);
  EXPECT_EQ(copy.Get<Room>().all[0].Get(), &copy.Child("Left")->Get<Lamp>());
  EXPECT_EQ(copy.Child("Left")->Get<Lamp>().color, "green");
  EXPECT_EQ(copy.Child("Left")->Get<Lamp>().shade, copy.Child("Left/Shade"));
  EXPECT_EQ(copy.Child("Left/Shade")->LocalPosition(), Vec3(1, 2));
  EXPECT_TRUE(copy.Child("Right")->Components().empty());  // gone, though not yet freed
}

TEST_F(TemplatesTest, FaultsAreSaidWithTheirPlace) {
  Write("bad",
        "{\"name\": \"Bad\",\n \"lamp\": {\"shade\": \"#Nowhere\"},\n \"sise\": 3,\n \"components\": "
        "[{\"type\": \"Lam\"}]}");
  Instantiate("bad");
  EXPECT_EQ(
      errors,
      (std::vector<std::string>{
          "templates/bad.json:3: an object has no member \"sise\", and no component has this short name",
          "templates/bad.json:4: no component has the name \"Lam\"",
          "templates/bad.json:2: no object \"#Nowhere\" here (name every child on the way, like "
          "\"#Box/Title\")"}));
  Write("loop", R"({"use": "loop"})");
  EXPECT_THROW(Instantiate("loop"), std::runtime_error);
  Write("astray", "{\"name\": \"Astray\",\n \"use\": \"nowhere\"}");
  // The place named is the line of the "use" in the file that asks, since the file it asks for
  // does not exist.
  EXPECT_THAT([] { Instantiate("astray"); },
              testing::ThrowsMessage<std::runtime_error>(
                  "templates/astray.json:2: there is no template \"nowhere\""));
}

}  // namespace
}  // namespace engine
