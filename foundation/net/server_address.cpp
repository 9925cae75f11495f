/*
 * Puts the configured server address before paths that begin with a slash; other addresses pass
 * unchanged.
 */
#include "foundation/net/server_address.h"

#include "engine/core/context.h"
#include "engine/data/settings.h"

namespace Tovaru {

std::string WholeAddress(const std::string& address) {
  if (!address.starts_with('/')) return address;
  return engine::The<engine::Settings>().Text("server_address") + address;
}

}  // namespace Tovaru
