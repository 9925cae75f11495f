/*
 * Writes the client's progress to the engine's log, behind one switch that starts off. Error and
 * Request put their text together and pass it to Message, which adds the prefix and hands it to
 * Line, where the switch is read.
 */
#include "framework/backend/sdk/sdk_log.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Tovaru::PELX {

namespace {

struct Verbosity {
  bool isOn = false;
};

// Works on its own copy, so the caller's parameters keep their real values. A name that is missing
// is not added.
engine::Json WithoutSecrets(engine::Json parameters) {
  for (const char* name : {"pelx_key", "key", "rand_key", "session_id", "udid", "code"}) {
    if (parameters.Has(name)) parameters.Set(name, SdkLog::kHidden);
  }
  return parameters;
}

}  // namespace

void SdkLog::SetVerbose(bool on) { engine::The<Verbosity>().isOn = on; }

void SdkLog::Line(std::string_view text) {
  if (engine::The<Verbosity>().isOn) engine::LogInfo(text);
}

void SdkLog::Message(std::string_view message) { Line("PELX:: " + std::string(message)); }

void SdkLog::Error(const AsyncResult& failure) {
  Message(engine::Format("Error: code: {0} message: {1}", failure.ErrorCodeOrDefault(),
                         failure.ErrorMessage.value_or("")));
}

void SdkLog::Request(std::string_view command, const engine::Json& parameters) {
  // Line would drop the text anyway; leaving here spares the copy, the JSON and the replacements.
  if (!engine::The<Verbosity>().isOn) return;
  // Objects that travel as texts read like objects again.
  std::string text = engine::Replace(WithoutSecrets(parameters).Write(), "\\\\", "");
  text = engine::Replace(engine::Replace(text, "\"{", "{"), "}\"", "}");
  Message(engine::Format("WEB-Request: command: {0} parameters: {1}", command, text));
}

}  // namespace Tovaru::PELX
