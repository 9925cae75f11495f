/*
 * Fills the debug screen: the game's own panel, the exchange of saves and the rows of the log
 * console. Opening the fragment turns debug mode on before it builds the game's panel. The console
 * only marks itself stale when a line is logged and redraws late in the frame, so a burst of lines
 * costs one redraw.
 */
#include "framework/meta_ui/debug/debug_screen.h"

#include "engine/core/text.h"
#include "engine/data/palette.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/debug/debug_mode_controller.h"
#include "framework/meta_ui/debug/debug_mode_feature.h"
#include "framework/save/save_exchange_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::GameCore::Features::DebugMode {

using SaveExchange::SaveExchangeFeature;

namespace {

// An empty success text means that only a failure is reported, which is how the import uses it.
engine::Task<> TellOutcome(engine::Task<AsyncResult> exchange, std::string success) {
  const AsyncResult result = co_await exchange;
  if (!result.Success()) {
    ShowToast(NotificationType::Warning, engine::Format("Operation failed with code {0}: {1}",
                                                        *result.ErrorCode, result.ErrorMessage.value_or("")));
  } else if (!success.empty()) {
    ShowToast(NotificationType::Positive, std::move(success));
  }
}

std::string AsOneRow(std::string_view line) {
  constexpr size_t kWidest = 120;
  // Cutting comes first, so the replacements work on a short text however long the line was; tags
  // count towards the 120.
  std::string text = engine::Replace(engine::CutToUtf16(line, kWidest), "\n", " ");
  for (const char* mark : {"<b>", "</b>"}) text = engine::Replace(text, mark, "");  // around the game's tags
  return text;
}

// Each name must exist in the palette, because OnLateFrame takes the colour with no fallback.
const char* ColorNameOf(engine::LogLevel level) {
  return level == engine::LogLevel::Error ? "hurt" : level == engine::LogLevel::Warning ? "gold" : "white";
}

}  // namespace

void DebugModeFragment::OnStarted() {
  Fragment::OnStarted();
  saveExchangeObject->SetActive(FindThe<SaveExchangeFeature>() != nullptr);
  auto* debugMode = FindThe<DebugModeFeature>();
  if (!debugMode) return;
  debugMode->ActivateDebugMode();
  if (debugMode->DebugModePanel().empty()) return;
  const auto* game = ConnectedGame();
  // The panel is injected even without a connected game, and then gets an empty Json.
  engine::Instantiate(debugMode->DebugModePanel(), parentObject.Get())
      .Get<DebugModeController>()
      .Inject(game ? game->GetDebugModeData() : engine::Json());
}

void SaveExchangeDebugModePanel::OnCreated() {
  auto* exchange = TQGC::IsInternalInitiated() ? FindThe<SaveExchangeFeature>() : nullptr;
  // Without the exchange feature or before TQGC is initiated, the buttons get no handlers and taps
  // do nothing.
  if (!exchange) return;
  bag += exportButton->OnClick().Subscribe([this, exchange] {
    TellOutcome(exchange->ExportCurrentSave(exportSaveNameField->Text()), "Exported successfully").Forget();
  });
  bag += importButton->OnClick().Subscribe(
      [this, exchange] { TellOutcome(exchange->ImportSave(importSaveNameField->Text()), {}).Forget(); });
}

void LogConsole::OnCreated() {
  bag += The<engine::Log>().OnLine().Subscribe([this](auto&) { isStale = true; });
}

void LogConsole::OnLateFrame() {
  // The flag is cleared before drawing, so a line logged meanwhile marks the console for the next
  // frame.
  if (!std::exchange(isStale, false) || !TQGC::IsInternalInitiated()) return;
  const auto* debugMode = FindThe<DebugModeFeature>();
  if (!debugMode) return;
  const std::deque<engine::LogLine> lines = debugMode->LastLines();  // showing them may log more
  for (size_t i = 0; i < lines.size(); ++i) {
    // Rows are made on demand and reused. As i grows by one, it can be at most one past the last
    // row, so a single copy is enough.
    if (i == rows.size()) {
      engine::Object& row = engine::Copy(line->GetObject(), line->GetObject().Parent());
      row.SetActive(true);
      rows.push_back(&row.Get<engine::ui::Label>());
    }
    rows[i]->SetText(AsOneRow(lines[i].text));
    rows[i]->SetColor(The<engine::Palette>().Find(ColorNameOf(lines[i].level)).value());
  }
}

}  // namespace Tovaru::GameCore::Features::DebugMode
