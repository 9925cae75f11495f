#pragma once
#include "clans/widgets/clan_screens.h"

// What a screen does to a member, behind its loader. A failure is shown and ends the loader; after a success
// that is left to the caller. They are sent also when the screen has closed while the player was asked.

namespace Tovaru::Clans {

engine::Task<bool> ChangeMemberRole(engine::Ref<ClanFragmentBase> screen, std::string playerId, bool promotes,
                                    Block<> repeat);
engine::Task<bool> KickMember(engine::Ref<ClanFragmentBase> screen, std::string playerId);

}  // namespace Tovaru::Clans
