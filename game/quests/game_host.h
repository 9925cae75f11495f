#pragma once

namespace Tovaru::Game::Quests {

class IQuestHost;

// The running game, as quests see it. It finds its services when it is asked, as quests are read before them.
std::unique_ptr<IQuestHost> MakeGameHost();

}  // namespace Tovaru::Game::Quests
