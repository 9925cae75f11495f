#include "tests/exchanges/elsewhere.h"

#include <filesystem>

#include "engine/core/loop.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

namespace app {

using engine::The;
namespace fs = std::filesystem;

namespace {
constexpr const char *kHere = "/servers", *kHome = "/servers at home", *kOther = "/servers elsewhere";
}

void GoElsewhere(Way way, const std::string& device) {
  if (way == Way::Straight || way == Way::Early) return;
  fs::rename(device + kHere, device + kHome);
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
  {
    Trader trader(device, exchange, {.way = way});
    trader.GoOn();
    The<Tovaru::GameCore::ISaving>().SaveNow();
    trader.Wait(1);
    if (way == Way::Elsewhere) The<engine::Loop>().Quit();  // on the other ways he is killed
  }
  GoHome(device);
}

}  // namespace app
