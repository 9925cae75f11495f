#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"

namespace Tovaru::Game {

// Something that is done to the player's castle and can be taken back.
class ICommand {
 public:
  virtual ~ICommand() = default;
  virtual engine::Task<> Execute(bool isAsyncAvailable) = 0;  // false: it does not wait for anything
  virtual void Undo() = 0;
};

// Content describes an action or a condition by the fields of its class. That description never changes:
// whoever runs it gets a copy, with a state of its own.
//
//   The<TypeTable<OpenAction>>().Add<Prototype<OpenAction, TimerSkinAction>>("TimerSkinComponent");
template <class TMade>
class Maker {
 public:
  using Made = TMade;
  virtual ~Maker() = default;
  virtual std::shared_ptr<Made> Make() const = 0;
};

template <class TMaker, class T>
class Prototype final : public TMaker {
 public:
  std::shared_ptr<typename TMaker::Made> Make() const override { return std::make_shared<T>(written); }

  static void Fields(auto& self, auto& field) { T::Fields(self.written, field); }

  T written;
};

}  // namespace Tovaru::Game
