#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::SplitTesting {

enum class ConfigValueType : int32_t { None, Default, Config };

template <class T>
struct ConfigValue {
  T Value{};
  ConfigValueType Type = ConfigValueType::None;

  bool IsNone() const { return Type == ConfigValueType::None; }  // an empty text is a value
};

struct SplitTestingExperiment {
  int64_t Id = 0;
  std::string ExperimentName, GroupName;

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("experiment", self.ExperimentName);
    field("group", self.GroupName);
  }
};

using ConfigValues = std::map<std::string, std::string>;

// Where the values and experiments come from.
class ISplitTestingModule {
 public:
  virtual ~ISplitTestingModule() = default;
  virtual engine::Task<AsyncResult> Synchronize() = 0;
  virtual bool IsSynchronized() const = 0;       // in this run; else the answers are an earlier run's
  virtual void ProcessPendingExperiments() = 0;  // reports those that the player has newly entered
  virtual bool PendingExperimentsProcessed() const = 0;

  virtual const std::vector<SplitTestingExperiment>& Experiments() const = 0;
  virtual const ConfigValues& Data() const = 0;
  virtual const ConfigValues& DefaultData() const = 0;
};

}  // namespace Tovaru::GameCore::Features::SplitTesting
