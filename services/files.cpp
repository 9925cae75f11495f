/*
 * Serves the game's content over the local server, folders packed as zip archives and texts as CSV
 * tables. The content folders are listed once, when the commands are added, but an entry is read
 * only when it is asked for.
 */
#include <filesystem>

#include "engine/core/text.h"
#include "engine/data/bundles.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"
#include "services/commands.h"

namespace services {

namespace {

Answer Archive(const std::string& folder) {
  std::vector<engine::ZipItem> items;
  for (auto& [path, bytes] : engine::Bundle::Read(folder)) items.push_back({path, bytes});
  return Answer::Bytes(engine::BuildZip(items), "application/zip");
}

// Commas and line breaks stay inside the quotes, and a quote is doubled: a "b" becomes "a ""b""".
std::string Cell(std::string_view text) { return '"' + engine::Replace(text, "\"", "\"\"") + '"'; }

Answer Sheet(const std::string& file) {
  const Json source = Json::ParseContent(engine::ReadFile(file).value_or("{}"));
  std::string csv = "key";
  for (const Json& language : source["languages"].AsList()) csv += ',' + language["code"].Text();
  for (auto& [key, texts] : source["terms"].AsObject()) {
    csv += '\n' + Cell(key);
    for (const Json& language : source["languages"].AsList()) {
      csv += ',' + Cell(texts[language["code"].Text()].Text());
    }
  }
  return Answer::Bytes(csv, "text/csv");
}

void AddEach(Server& server, const std::string& folder, const std::string& ending,
             Answer (*answer)(const std::string&)) {
  // With an error code a missing folder gives an empty range and no exception, so it adds no
  // commands.
  std::error_code none;
  for (const auto& entry :
       std::filesystem::directory_iterator(engine::The<engine::Content>().Root() + folder, none)) {
    // The stem drops the last extension, so ui.json is served as /texts/ui.csv. Of two entries
    // with one stem the later replaces the earlier.
    server.Add(folder + "/" + entry.path().stem().string() + ending,
               [answer, path = entry.path().string()](const Request&) { return answer(path); });
  }
}

}  // namespace

// What lies on servers of files: /bundles/NAME.zip for each folder content/bundles/NAME, and the newest texts
// as /texts/NAME.csv, out of content/texts.
void AddFileCommands(Server& server) {
  AddEach(server, "/bundles", ".zip", Archive);
  AddEach(server, "/texts", ".csv", Sheet);
}

}  // namespace services
