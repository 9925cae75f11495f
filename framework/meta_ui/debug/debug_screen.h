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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("parentObject", self.parentObject, {.required = true});
    field("saveExchangeObject", self.saveExchangeObject, {.required = true});
  }

 private:
  engine::Ref<engine::Object> parentObject, saveExchangeObject;
};

// Sends this save to the server under a name, or puts the one of a name in its place.
class SaveExchangeDebugModePanel final : public engine::Component {
 public:
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("exportSaveNameField", self.exportSaveNameField, {.required = true});
    field("exportButton", self.exportButton, {.required = true});
    field("importSaveNameField", self.importSaveNameField, {.required = true});
    field("importButton", self.importButton, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("line", self.line, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> line;  // what the rows are copied from
  std::vector<engine::Ref<engine::ui::Label>> rows;
  bool isStale = true;
};

}  // namespace Tovaru::GameCore::Features::DebugMode
