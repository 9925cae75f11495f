#pragma once
#include "clans/widgets/clan_screens.h"

// What a screen does to a member, behind its loader. A failure is shown and ends the loader. After a success,
// and when he has left by himself, the caller has to load the clan anew. They are sent also when the screen
// has closed while the player was asked.

namespace Tovaru::Clans {

engine::Task<bool> ChangeMemberRole(engine::Ref<ClanFragmentBase> screen, std::string playerId, bool promotes,
                                    Block<> repeat);
engine::Task<bool> KickMember(engine::Ref<ClanFragmentBase> screen, std::string playerId);

// The clan as the server has it now; none after a failure, or when the screen has closed. The player's own
// clan is loaded into the state's record, which the other screens show, whichever copy was given.
engine::Task<std::optional<ClanCore::ClanWithProfiles>> LoadShownClan(engine::Ref<ClanFragmentBase> screen,
                                                                      ClanPtr clan, Block<> repeat);

}  // namespace Tovaru::Clans
