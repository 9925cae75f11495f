#pragma once
#include "app/testing/played_game.h"
#include "clans/events/events_core.h"
#include "clans/testing/clan_driver.h"
#include "foundation/base/guid.h"

// Short cuts through the war between clans, for a player who is a member.

namespace app {

inline Tovaru::Clans::VersusEvent& TheWar() { return *Tovaru::Clans::FindVersusEvent(); }

inline void ReloadTheWar(PlayedGame& game) {
  const auto loading = TheWar().GetMainInfo();
  game.driver->WaitUntil([&] { return loading.IsDone(); }, "the map");
}

// It costs energy and counts, without a battle on the field.
inline void FightOnTheServer(PlayedGame& game, int32_t point, int32_t stars, bool isWon = true) {
  const auto& core = *Tovaru::Clans::Core();
  const std::string id = Tovaru::GuidUtils::Generate();
  const auto start = core.Connection().VersusEventBattleStart(core.State().Game()->PlayerId(), id, true);
  game.driver->WaitUntil([&] { return start.IsDone(); }, "the start of a battle");
  const auto finish = TheWar().Battles().SendBattleFinished(point, id, isWon, stars);
  game.driver->WaitUntil([&] { return finish.IsDone(); }, "the end of a battle");
  ReloadTheWar(game);
}

inline void EndTheWar(PlayedGame& game) {
  game.BeAway(double(TheWar().TimeLeft()) + 15);  // the game's clock runs a little ahead of the server's
  ReloadTheWar(game);
}

}  // namespace app
