#pragma once
#include "engine/data/json.h"

namespace Tovaru::GameCore {

// A feature that keeps something in the save, in a section of its own:
//
//   std::string SaveKey() const override { return "vbr"; }
//   engine::Json GenerateSaveData() const override { return engine::Write(state); }
//   void PrepareFromSave(const engine::Json& section) override { state = engine::Read<State>(section); }
//
class ICoreSaveable {
 public:
  virtual ~ICoreSaveable() = default;
  virtual std::string SaveKey() const = 0;  // stands in players' saves: never change it
  virtual engine::Json GenerateSaveData() const = 0;
  virtual void PrepareFromSave(const engine::Json& section) = 0;  // which may be null
  // Members of the section that mean something to one server only, like its ids and what is open with it.
  // They wait in the save until that server has said who the player is there; then PrepareFromSave gets them
  // alone.
  virtual bool IsOfServer(std::string_view /*member*/) const { return false; }
  virtual void SaveNotFound() {}          // there is no save at all
  virtual void SaveableSaveNotFound() {}  // there is one, but without this section
};

}  // namespace Tovaru::GameCore
