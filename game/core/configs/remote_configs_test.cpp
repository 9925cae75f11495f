#include <gmock/gmock.h>

#include "engine/data/content.h"
#include "game/core/configs/hub_config.h"
#include "game/core/configs/main_config.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {
namespace {

using testing::IsEmpty;

// The copy that comes with the game. What is wrong in it fails the test, with file and line.
template <class T>
T ReadIncluded(const std::string& name) {
  engine::Context context;
  auto& content = engine::The<engine::Content>();
  engine::Reading reading(true);
  T record;
  engine::ReadInto(content.ReadJson("config/remote/" + name + ".json"), record, reading);
  for (const engine::Fault& fault : reading.faults) ADD_FAILURE() << content.Where(fault);
  return record;
}

TEST(RemoteConfigsTest, TheIncludedCopiesHaveNoFaults) {
  ReadIncluded<MapsDataConfig>("wave_config");
  ReadIncluded<HubConfig>("hub_config");
  ReadIncluded<MainConfig>("main_config");
}

}  // namespace
}  // namespace Tovaru::Game
