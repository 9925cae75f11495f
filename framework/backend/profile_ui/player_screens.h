#pragma once

namespace Tovaru::GameServer {

class PlayerCore;
struct PlayerScreensConfiguration;

// Tells the screens, where there are any, how to show profiles and the registration.
void ConnectPlayerScreens(PlayerCore& core, const PlayerScreensConfiguration& templates);

void DeclarePlayers();  // the game server, referrals, and the views of profiles

}  // namespace Tovaru::GameServer
