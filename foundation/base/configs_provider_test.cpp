/*
 * Runs the provider on content files in a temporary folder and on a map that plays the remote
 * files. The fixture collects log lines and counts remote reads, which lets the tests check
 * warnings and caching as well as results.
 */
#include "foundation/base/configs_provider.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "foundation/base/entity.h"

using engine::The;
using testing::ElementsAre;
using testing::HasSubstr;

namespace Tovaru::Providers::Configs {
namespace {

struct UiConfig : BaseConfig {
  int32_t rows = 0;

  static void Fields(auto& self, auto& field) { field("rows", self.rows); }
};
// Adds nothing but a type of its own, which is what the lookup has to tell apart.
struct SmallUiConfig : UiConfig {};

class ConfigsProviderTest : public testing::Test {
 protected:
  ConfigsProviderTest() {
    The<engine::Log>().SilenceConsole();
    lines = The<engine::Log>().OnLine().Subscribe([this](auto& line) { log.push_back(line.text); });
    The<engine::Content>().SetRoot(folder.Path());
    The<engine::TypeTable<BaseConfig>>().Add<UiConfig>("UiConfig");
    The<engine::TypeTable<BaseConfig>>().Add<SmallUiConfig>("SmallUiConfig");
    engine::WriteFileSafely(folder.Path("ui.json"), R"({"type":"UiConfig","rows":3})");
    engine::WriteFileSafely(folder.Path("small.json"), R"({"type":"SmallUiConfig","rows":1})");
    // No type is declared under this name, so loading the file has to fail.
    engine::WriteFileSafely(folder.Path("other.json"), R"({"type":"Other"})");
  }

  engine::TemporaryFolder folder;
  engine::Context context;
  std::vector<std::string> log;
  engine::Subscription lines;
  std::map<std::string, std::string> files;
  int reads = 0;
  ConfigsProvider provider{[this](const std::string& name) {
    ++reads;
    // An unknown name gives "" here, which the provider takes for a file that does not exist.
    return files[name];
  }};
};

TEST_F(ConfigsProviderTest, FindsConfigurationsByTheirExactType) {
  provider.Load({"small.json"});
  // Only the derived configuration is loaded yet, and it does not stand in for its base.
  EXPECT_EQ(provider.GetConfig<UiConfig>(), nullptr);
  EXPECT_THAT(log, ElementsAre("Config UiConfig not find!"));
  provider.Load({"ui.json"});
  EXPECT_EQ(provider.GetConfig<UiConfig>()->rows, 3);

  // Three ways to fail: a second configuration of one type, an undeclared type, a missing file.
  EXPECT_THROW(provider.Load({"ui.json"}), std::runtime_error);
  EXPECT_THROW(provider.Load({"other.json"}), std::runtime_error);
  EXPECT_THROW(provider.Load({"none.json"}), std::runtime_error);
}

TEST_F(ConfigsProviderTest, ReadsRemoteFilesOnce) {
  files = {{"main.json", R"({"rows":5})"}, {"broken.json", "<html>"}};
  EXPECT_EQ(provider.GetConfig<UiConfig>("main.json")->rows, 5);
  EXPECT_EQ(provider.GetConfig<UiConfig>("main.json"), provider.GetConfig<UiConfig>("main.json"));
  EXPECT_EQ(reads, 1);
  EXPECT_EQ(provider.GetConfig<Entity>("main.json"), nullptr);  // it is a UiConfig already
  // Asking for the wrong type gives none without a warning, because the record itself exists.
  EXPECT_TRUE(log.empty());
  EXPECT_EQ(provider.GetConfig<UiConfig>("broken.json"), nullptr);
  EXPECT_EQ(provider.GetConfig<UiConfig>("none.json"), nullptr);
  // The broken file leaves two lines, the parse error and the warning about the empty record; the
  // missing one leaves just the warning.
  EXPECT_THAT(log, ElementsAre(HasSubstr("broken.json"), HasSubstr("broken.json"), HasSubstr("none.json")));
}

}  // namespace
}  // namespace Tovaru::Providers::Configs
