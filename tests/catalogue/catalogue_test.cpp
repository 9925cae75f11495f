/*
 * Prepares the game without a window in a temporary folder and reads the whole catalogue, so that
 * a section or type for which the sources hold no sentence fails with its name.
 */
#include "tests/catalogue/catalogue.h"

#include <gmock/gmock.h>

#include "app/game.h"
#include "engine/core/text.h"
#include "engine/data/files.h"

namespace app {
namespace {

TEST(CatalogueContent, EveryTypeSaysWhatItIsFor) {
  const engine::TemporaryFolder data;
  engine::Context context;
  Options options{.data = data.Path()};
  options.program.headless = true;
  Prepare(options);
  for (const Catalogue::Section& section : Catalogue::Read().sections) {
    EXPECT_NE(section.about, "") << section.title;
    for (const Catalogue::Entry& entry : section.entries)
      EXPECT_NE(entry.about, "") << entry.name << ": write a sentence above its class";
  }
}

}  // namespace
}  // namespace app
