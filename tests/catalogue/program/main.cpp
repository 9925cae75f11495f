// catalogue [NAME]: what content may name, into build/catalogue.md; or of it what has NAME in its name
#include <cstdio>

#include "app/game.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "tests/catalogue/catalogue.h"

int main(int count, char** arguments) {
  const engine::TemporaryFolder data;
  app::Options options{.data = data.Path()};
  options.program.headless = true;
  engine::Context context;
  engine::The<engine::Log>().ShowOnConsole(engine::LogLevel::Warning);
  app::Prepare(options);
  const auto catalogue = app::Catalogue::Read();
  if (count > 1) {
    const std::string found = catalogue.Write(arguments[1]);
    std::puts(found.empty() ? "Nothing in the catalogue has such a name." : found.c_str());
    return found.empty();
  }
  engine::WriteFileSafely("build/catalogue.md", "# What content may name\n" + catalogue.Write());
  std::puts("All that content may name stands in build/catalogue.md.");
}
