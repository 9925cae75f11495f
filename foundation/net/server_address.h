#pragma once

namespace Tovaru {

// An address that begins with "/" is a command of the game's own server.
std::string WholeAddress(const std::string& address);

}  // namespace Tovaru
