#pragma once
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

struct VampirismTag {};          // a death that has not healed the castle yet
struct ReceivedDeathBlowTag {};  // died in this frame
struct LifeTimeDeadTag {};       // its time was up
struct CorpseTag {};             // has fallen, and its death was told

// How long it lives. Without its timer it is over at once.
struct Lifetime {
  void CreateTimer(Entity parent, World& world);
  bool Alive() const;
  float TimeLeft() const;

  float duration = 0;  // seconds
  Entity timerEntity;

  static void Fields(auto& self, auto& field) { field("duration", self.duration, {.min = 0}); }
};

// Who killed it. Some of them may be gone.
struct DeathInfo {
  std::vector<Entity> killers;
};

// Whom it killed, and where. Stays until the next frame's changes of health.
struct DeathTargetsByInvoker {
  struct Victim {
    Entity entity;
    Position position;
  };
  std::vector<Victim> victims;
};

}  // namespace Tovaru::Game::Components
