#pragma once
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Systems {

// Who fills the places of the schedule. Each module declares its own systems before the world is built:
//
//   The<SystemTable>().Add<HealthCheckSystem>("HealthCheckSystem");
//   The<SystemTable>().AddOneFrame<SelectedTargets>("SelectedTargets");   // this component ends at its place
//
// A place that nobody fills stays empty.
class SystemTable {
 public:
  template <class T>
  void Add(std::string name) {
    Declare(std::move(name), [](SystemGroup& group) { group.Add<T>(); });
  }
  template <class T>
  void AddOneFrame(std::string name) {
    Declare(std::move(name), [](SystemGroup& group) { group.OneFrame<T>(); });
  }
  std::vector<std::string> EmptyPlaces() const;

 private:
  friend class GameSystems;
  using Fill = void (*)(SystemGroup&);
  void Declare(std::string name, Fill fill);
  std::map<std::string, Fill, std::less<>> places;
};

// The world of all entities, as battles and their screens reach it.
class IGameController {
 public:
  virtual ~IGameController() = default;
  virtual World& GetWorld() = 0;
  // Which systems run. Those of the hub always do.
  virtual void SetPreBattleSystemsState(bool isOn) = 0;
  virtual void SetBattleSystemsState(bool isOn) = 0;
  virtual void SetBattleFinishState(bool isOn) = 0;

  // Marks everybody who carries the component; they go with the next run.
  template <class T>
  void RemoveAllEntities() {
    for (Entity entity : Filter<T>(GetWorld())) entity.Add<Components::Destroy>();
  }
};

// The one entity world of the game and the order in which all its systems run, in the hub and in battle
// alike.
class GameSystems final : public IGameController {
 public:
  using IsOffered = void;

  GameSystems();  // the battle's own systems are off at first

  World& GetWorld() override { return world; }
  void Tick() { root.Run(); }  // once a frame, right after the time manager's own tick

  void SetPreBattleSystemsState(bool isOn) override;
  void SetBattleSystemsState(bool isOn) override;
  void SetBattleFinishState(bool isOn) override;
  void SetSystemState(std::string_view name, bool isOn);  // throws for a name that no group has

 private:
  World world;
  SystemGroup root;
  engine::Subscription offered;
};

}  // namespace Tovaru::Game::Systems
