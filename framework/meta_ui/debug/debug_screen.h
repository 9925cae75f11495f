#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "framework/ui/panels/fragment.h"

namespace Tovaru::GameCore::Features::DebugMode {

// The game's own panel and the framework's tools. Opening it turns debug mode on.
class DebugModeFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::DebugMode> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("parentObject", self.parentObject);
    field("saveExchangeObject", self.saveExchangeObject);
  }

 private:
  engine::Ref<engine::Object> parentObject, saveExchangeObject;
};

// Sends this save to the server under a name, or puts the one of a name in its place.
class SaveExchangeDebugModePanel final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("exportSaveNameField", self.exportSaveNameField);
    field("exportButton", self.exportButton);
    field("importSaveNameField", self.importSaveNameField);
    field("importButton", self.importButton);
  }

 private:
  engine::Ref<engine::ui::InputField> exportSaveNameField, importSaveNameField;
  engine::Ref<engine::ui::Button> exportButton, importButton;
};

// The last lines of the log, over everything. Taps go through it.
class LogConsole final : public engine::Component {
 public:
  void OnCreated() override;
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) { field("line", self.line); }

 private:
  engine::Ref<engine::ui::Label> line;  // what the rows are copied from
  std::vector<engine::Ref<engine::ui::Label>> rows;
  bool isStale = true;
};

}  // namespace Tovaru::GameCore::Features::DebugMode
