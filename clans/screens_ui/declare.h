#pragma once

namespace Tovaru::Clans {

void DeclareClanScreens();

}  // namespace Tovaru::Clans
