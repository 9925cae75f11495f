#pragma once

namespace Tovaru::Clans {

void DeclareChats();

}  // namespace Tovaru::Clans
