#pragma once
#include "engine/data/json.h"

// Changes to a JSON tree that are JSON themselves. Split tests change configuration files this way:
//
//   [{"op": "replace", "path": "/waves/0/time", "value": 12}, {"op": "add", "path": "/offers/-", "value": 7}]
//
// It is nearly the published JSON Patch. But paths have no escapes, add, copy and move never overwrite a
// member, and test compares texts: 5 equals "5", and any object any other.

namespace Tovaru::GameCore::JsonPatching {

enum class JsonPatchError : int32_t { None, InvalidPatch, OperationFail };

struct JsonPatchResult {
  engine::Json Result;  // the patched copy; after a failure as it was at that moment
  JsonPatchError Error = JsonPatchError::None;
  std::optional<std::string> Message;

  bool IsSuccess() const { return Error == JsonPatchError::None; }
  std::string StringResult() const { return Result.Write(); }
};

namespace JsonPatcher {

// The target itself stays as it is. The first operation that fails ends it.
JsonPatchResult ApplyTo(const engine::Json& target, const engine::Json& patch);
JsonPatchResult ApplyToText(std::string_view target, std::string_view patch);

}  // namespace JsonPatcher

}  // namespace Tovaru::GameCore::JsonPatching
