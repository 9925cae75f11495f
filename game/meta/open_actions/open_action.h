#pragma once
#include "game/meta/open_actions/command.h"

namespace Tovaru::Game {

// What happens when a property opens, and again at every start.
class IOpenAction {
 public:
  virtual ~IOpenAction() = default;
  virtual engine::Task<> Execute(bool isAsyncAvailable) = 0;

  // For those that keep something. Null: nothing.
  virtual engine::Json CreateSaveData() const { return {}; }
  virtual void LoadSaveData(const engine::Json&) {}
};

struct OpenAction : Maker<IOpenAction> {
  std::string id;             // what it keeps is saved under this
  bool isPackAction = false;  // runs in turn with the others of the pack, if it is a command

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("isPackAction", self.isPackAction);
  }
};

// The open actions of one property. The pack that ran last is the castle's default look among the skins.
struct OpenActionEntityData {
  std::string id;  // of the pack as a skin
  std::vector<std::shared_ptr<const OpenAction>> actions;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("openActions", self.actions);
  }
};

// Commands that run one after the other, and are taken back together.
class OpenActionContainerCommands final : public ICommand {
 public:
  void Add(std::shared_ptr<ICommand> command) { commands.push_back(std::move(command)); }
  bool IsEmpty() const { return commands.empty(); }

  engine::Task<> Execute(bool isAsyncAvailable) override { return RunInTurn(commands, isAsyncAvailable); }
  void Undo() override;

 private:
  static engine::Task<> RunInTurn(std::vector<std::shared_ptr<ICommand>> commands, bool waits);
  std::vector<std::shared_ptr<ICommand>> commands;
};

}  // namespace Tovaru::Game
