#pragma once

namespace Tovaru::Clans {

void DeclareClanEventScreens();

}  // namespace Tovaru::Clans
