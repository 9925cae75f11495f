/*
 * Renames server folders on a device so that the game meets other servers, and brings the player's
 * own ones back. The folder kept under kHome is the sign that he is away, and GoHome does nothing
 * without it. Travel goes there, plays one or more starts and comes home.
 */
#include "tests/exchanges/elsewhere.h"

#include <filesystem>

#include "engine/core/loop.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

namespace app {

using engine::The;
namespace fs = std::filesystem;

namespace {
constexpr int32_t kStartsOnFullDisk = 4;
constexpr const char *kHere = "/servers", *kHome = "/servers at home", *kOther = "/servers elsewhere";
}  // namespace

void GoElsewhere(Way way, const std::string& device) {
  if (way != Way::Elsewhere && way != Way::Unheard) return;
  fs::rename(device + kHere, device + kHome);
  // On a first visit there is nothing to put in place, so kHere stays absent.
  if (fs::exists(device + kOther)) fs::rename(device + kOther, device + kHere);
}

void GoHome(const std::string& device) {
  if (!fs::exists(device + kHome)) return;
  fs::rename(device + kHere, device + kOther);
  fs::rename(device + kHome, device + kHere);
}

void Travel(Way way, const std::string& device, const Exchange& exchange) {
  if (way == Way::Straight) return;
  GoElsewhere(way, device);
  for (int32_t starts = way == Way::Full ? kStartsOnFullDisk : 1; starts > 0; --starts) {
    Trader trader(device, exchange, {.way = way});
    trader.GoOn();
    The<Tovaru::GameCore::ISaving>().SaveNow();
    trader.Wait(1);
    if (way == Way::Elsewhere) The<engine::Loop>().Quit();  // on the other ways he is killed
  }
  GoHome(device);
}

}  // namespace app
