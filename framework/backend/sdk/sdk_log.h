#pragma once
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

// What the back end's client does, step by step. It is silent unless its configuration asks for it.
namespace Tovaru::PELX::SdkLog {

constexpr const char* kHidden = "***";

void SetVerbose(bool on);
void Message(std::string_view message);
void Line(std::string_view text);  // without the prefix
void Error(const AsyncResult& failure);
void Request(std::string_view command, const engine::Json& parameters);  // keys, ids and codes are hidden

}  // namespace Tovaru::PELX::SdkLog
