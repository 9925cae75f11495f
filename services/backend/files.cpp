#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/data/bundles.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/translations.h"
#include "engine/data/zip.h"
#include "services/backend/commands.h"

namespace services {

namespace {

Answer Archive(const std::string& folder) {
  std::vector<engine::ZipItem> items;
  for (auto& [path, bytes] : engine::Bundle::Read(folder)) items.push_back({path, bytes});
  return Answer::Bytes(engine::BuildZip(items), "application/zip");
}

std::string Cell(std::string_view text) { return '"' + engine::Replace(text, "\"", "\"\"") + '"'; }

Answer Sheet(const engine::TextSource& source) {
  std::string csv = "key";
  for (const engine::Language& language : source.languages) csv += ',' + language.code;
  for (const auto& [key, texts] : source.Terms()) {
    csv += '\n' + Cell(key);
    for (const std::string& text : texts) csv += ',' + Cell(text);
  }
  return Answer::Bytes(csv, "text/csv");
}

std::filesystem::directory_iterator Entries(const std::string& folder) {
  std::error_code none;
  return {engine::The<engine::Content>().Root() + folder, none};
}

}  // namespace

// What lies on servers of files: /bundles/NAME.zip for each folder content/bundles/NAME, and the newest texts
// as /texts/NAME.csv, out of content/texts. Whoever names the digest of that sheet as his "version" gets an
// empty answer.
void AddFileCommands(Server& server) {
  for (const auto& entry : Entries("/bundles")) {
    server.Add("/bundles/" + entry.path().stem().string() + ".zip",
               [path = entry.path().string()](const Request&) { return Archive(path); });
  }
  for (const auto& entry : Entries("/texts")) {
    if (entry.path().extension() != ".json") continue;
    const std::string name = entry.path().stem().string();
    try {  // read here, as the content belongs to this thread
      server.Add("/texts/" + name + ".csv",
                 [sheet = Sheet(engine::TextSource::Load(name))](const Request& request) {
                   return request.Text("version") == engine::Md5Hex(sheet.body) ? Answer::Bytes("") : sheet;
                 });
    } catch (...) {
      engine::LogCaught("The texts of \"" + name + "\" cannot be served");
    }
  }
}

}  // namespace services
