/*
 * Serves the list of banners and the icons it names, both from a seed read once when the commands
 * are added.
 */
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "services/backend/commands.h"

namespace services {

namespace {

struct SeededBanner {
  int32_t id = 0;
  std::string name, link, scheme;
  std::string icon;  // a file in content/servers/banners

  static void Fields(auto& self, auto& field) {
    field("banner_id", self.id, {.required = true});
    field("name", self.name, {.required = true});
    field("link", self.link, {.required = true});
    field("url_shema", self.scheme);
    field("img", self.icon, {.required = true});
  }
};

constexpr const char* kIconsPath = "/games/icons/";

}  // namespace

// The maker's other games. Only the icons that the list names have an address.
void AddBannerCommands(Server& server) {
  engine::Content& content = engine::The<engine::Content>();
  const auto seeded = content.ReadRecord<std::vector<SeededBanner>>("servers/banners.json");
  server.Add("/games/banners", [&server, seeded](const Request&) {
    // A copy, as the loop turns each file name into a full address; the seed has to keep the bare
    // names for the next request.
    std::vector<SeededBanner> banners = seeded;
    for (SeededBanner& banner : banners) banner.icon = server.Address() + kIconsPath + banner.icon;
    return Json::Object({{"banners", engine::Write(banners)}});
  });
  for (const SeededBanner& banner : seeded) {
    server.Add(kIconsPath + banner.icon,
               [file = content.Root() + "/servers/banners/" + banner.icon](const Request&) {
                 // Read at each request, so a replaced image shows without a restart. If the file
                 // cannot be read, value() throws.
                 return Answer::Bytes(engine::ReadFile(file).value(), "image/png");
               });
  }
}

}  // namespace services
