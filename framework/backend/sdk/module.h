#pragma once
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::PELX {

// A part of the back end's client that takes part in the version check.
class Module {
 public:
  virtual ~Module() = default;
  virtual char Abbreviation() const = 0;

  // The server is told which modules are active.
  bool IsActive() const { return isActive; }
  void Activate() { isActive = true; }

  virtual void AddParametersToServerGlobalRequestParameters(engine::Json& /*parameters*/) const {}
  // The start waits for it, and fails with it.
  virtual engine::Task<AsyncResult> ProcessServerGlobalResponse(engine::Json /*reply*/) { return {}; }
  virtual void OnPauseApplication() {}
  virtual void OnResumeApplication() {}

 protected:
  // What every module's saved record begins with.
  engine::Json EncodeActive() const { return engine::Json::Object({{"active", isActive}}); }
  void DecodeActive(const engine::Json& saved) { isActive = saved["active"].AsBool(); }

 private:
  bool isActive = false;
};

}  // namespace Tovaru::PELX
