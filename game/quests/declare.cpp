/*
 * Adds the events configuration of quests to the table of configuration types.
 */
#include "game/quests/declare.h"

#include "game/quests/view/events_config.h"

namespace Tovaru::Game {

void DeclareQuests() {
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<Quests::EventsConfig>("EventsConfig");
}

}  // namespace Tovaru::Game
