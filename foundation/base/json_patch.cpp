/*
 * Applies a list of JSON operations to a copy of a tree. ReadPatch turns the whole patch into
 * Operations before the first one runs, so one malformed entry means that nothing is changed.
 * ApplyTo then runs them in order on the same copy, each through the function that kKinds holds
 * for it, so later operations see what earlier ones did. The functions answer with a Problem, and
 * after each success IsBearable measures the tree before the next may start.
 */
#include "foundation/base/json_patch.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"

using engine::Format;
using engine::Json;

namespace Tovaru::GameCore::JsonPatching {

namespace {

using Problem = std::string;  // why an operation failed; empty when it worked

constexpr std::string_view kEnd = "-";  // the place behind the last item of a list

// Gives none for negative numbers and for what is no number. The end mark reads as 0, so Insert
// and Reach look for it themselves, while Walk goes to the first item.
std::optional<size_t> ReadIndex(std::string_view part) {
  if (part == kEnd) return 0;
  const auto number = engine::ParseNumber<int64_t>(part);
  return number && *number >= 0 ? std::optional(size_t(*number)) : std::nullopt;
}

// The most that may come out.
constexpr int64_t kMostBytes = 8 << 20;
// Also bounds the recursion of IsBearable, which goes one call deeper with each level of the tree.
constexpr size_t kMostLevels = 512;

// The way to a place in a tree: "/list/0".
class Pointer {
 public:
  Pointer() = default;
  // A leading slash leaves an empty first part that Walk skips, so "/list/0" and "list/0" name the
  // same place. An empty path names the whole tree.
  explicit Pointer(std::string way) : text(std::move(way)), parts(engine::Split(text, "/")) {}

  const std::string& Text() const { return text; }
  const std::string& Last() const { return parts.back(); }
  Json* Find(Json& tree) const { return Walk(tree, parts.size()); }
  // Leaves out the last part: for "/n" no step is taken and the parent is the tree itself.
  Json* FindParent(Json& tree) const { return Walk(tree, parts.size() - 1); }

 private:
  // Follows the first length parts and gives null once one is missing. On a plain value neither
  // branch applies and the walk stays where it is, which is why Insert and Reach still check that
  // they got a list or an object.
  Json* Walk(Json& tree, size_t length) const {
    Json* at = &tree;
    for (size_t i = parts[0].empty() ? 1 : 0; at && i < length; ++i) {
      if (at->IsObject()) {
        at = at->Find(parts[i]);
      } else if (at->IsList()) {
        const auto index = ReadIndex(parts[i]);
        at = index ? at->FindAt(*index) : nullptr;
      }
    }
    return at;
  }
  std::string text;
  std::vector<std::string> parts;
};

// What an operation says when it cannot reach its place.
struct Messages {
  const char* noParent;
  // Its {0} becomes the last part of the path, while that of noContainer becomes the whole path.
  const char* outOfRange;
  const char* noContainer;
  // Only Reach uses it. Insert accepts the end of a list, so add, copy and move leave it empty.
  const char* atEnd = "";
};

// Shared by add, copy and move. In a list the index may equal the size, which appends; a larger
// one fails.
Problem Insert(Json& tree, const Pointer& path, Json value, const Messages& messages) {
  Json* parent = path.FindParent(tree);
  const std::string& name = path.Last();
  if (!parent) return messages.noParent;
  if (parent->IsList()) {
    const auto index = name == kEnd ? parent->Size() : ReadIndex(name);
    if (!index) return "Invalid index";
    if (*index > parent->Size()) return Format(messages.outOfRange, name);
    parent->Insert(*index, std::move(value));
    return {};
  }
  if (!parent->IsObject()) return Format(messages.noContainer, path.Text());
  if (parent->Find(name)) return name + " already exists";
  parent->Set(name, std::move(value));
  return {};
}

// Finds the list or object that holds what the path names.
Problem Reach(Json& tree, const Pointer& path, const Messages& messages, Json*& parent) {
  parent = path.FindParent(tree);
  const std::string& name = path.Last();
  if (!parent) return messages.noParent;
  if (parent->IsList()) {
    const auto index = ReadIndex(name);
    if (!index) return "Invalid index";
    // Has to come before the range check: the end mark was read as index 0 and would pass for the
    // first item.
    if (name == kEnd) return messages.atEnd;
    return *index < parent->Size() ? "" : Format(messages.outOfRange, name);
  }
  if (!parent->IsObject()) return Format(messages.noContainer, path.Text());
  return parent->Find(name) ? "" : "No node " + name + " in target";
}

// Only for a parent and name that Reach has just accepted: here, as in TakeOut, the index and the
// found child are used without a check.
Json& Child(Json& parent, const std::string& name) {
  return parent.IsList() ? *parent.FindAt(*ReadIndex(name)) : *parent.Find(name);
}

void TakeOut(Json& parent, const std::string& name) {
  parent.IsList() ? parent.RemoveAt(*ReadIndex(name)) : parent.Remove(name);
}

struct Kind;
// One checked entry of the patch. The functions that run it leave it unchanged, so values are
// copied out of it.
struct Operation {
  const Kind* kind = nullptr;
  Pointer path, from;
  Json value;
};

constexpr Messages kAdd{"No object to insert to", "Fail array insert at index {0}", "Can't insert in {0}"};
constexpr Messages kRemove{"No object to remove from", "Fail array remove at index {0}",
                           "Can't remove from {0}", "Can't remove from end of array"};
constexpr Messages kReplace{"No object to replace in", "Fail array replace at index {0}",
                            "Can't replace in {0}", "Can't replace end of array"};
constexpr Messages kCopy{"No object to copy to", "Fail array copy to index {0}", "Can't copy to {0}"};
constexpr Messages kMove{"No object to move to", "Fail array move to index {0}", "Can't move to {0}"};

Problem Add(Json& tree, const Operation& operation) {
  return Insert(tree, operation.path, operation.value, kAdd);
}

Problem Remove(Json& tree, const Operation& operation) {
  Json* parent = nullptr;
  Problem problem = Reach(tree, operation.path, kRemove, parent);
  if (problem.empty()) TakeOut(*parent, operation.path.Last());
  return problem;
}

Problem Replace(Json& tree, const Operation& operation) {
  Json* parent = nullptr;
  Problem problem = Reach(tree, operation.path, kReplace, parent);
  if (problem.empty()) Child(*parent, operation.path.Last()) = operation.value;
  return problem;
}

Problem Copy(Json& tree, const Operation& operation) {
  const Json* source = operation.from.Find(tree);
  if (!source) return "Element to copy not found";
  // Insert takes its value by copy, so the source is duplicated before the tree changes, even when
  // the path lies inside the source: copying the whole of [] to "/-" gives [[]].
  return Insert(tree, operation.path, *source, kCopy);
}

Problem Move(Json& tree, const Operation& operation) {
  Json* parent = nullptr;
  if (!Reach(tree, operation.from, kRemove, parent).empty()) return "Node to move not found";
  // The item is taken out first, and the target path is then read in the tree without it: moving
  // /list/0 to /list/2 turns [1,2,3] into [2,3,1]. When Insert fails, the item is already gone
  // from the result.
  Json taken = std::move(Child(*parent, operation.from.Last()));
  TakeOut(*parent, operation.from.Last());
  return Insert(tree, operation.path, std::move(taken), kMove);
}

// What test compares: none for null, nothing at all for lists and objects.
std::optional<std::string> TextValue(const Json& value) {
  // An empty optional differs from an empty text, so null equals neither "" nor a list.
  if (value.IsNothing()) return {};
  return value.IsList() || value.IsObject() ? "" : value.AsText();
}

Problem Test(Json& tree, const Operation& operation) {
  const Json* found = operation.path.Find(tree);
  if (!found) return "Element to test not found";
  return TextValue(*found) == TextValue(operation.value) ? "" : "Value comparison failed";
}

struct Kind {
  std::string_view name;
  std::string_view failure;
  Problem (*run)(Json& tree, const Operation& operation);
  bool takesValue;
  bool takesFrom;
};
// Names are in small letters because ReadOperation lowers the op before it compares. The two flags
// tell it whether an entry must have a value or a from.
constexpr Kind kKinds[] = {
    {"add", "AddFail", Add, true, false},    {"remove", "RemoveFail", Remove, false, false},
    {"copy", "CopyFail", Copy, false, true}, {"replace", "ReplaceFail", Replace, true, false},
    {"move", "MoveFail", Move, false, true}, {"test", "TestFail", Test, true, false},
};

std::optional<Operation> ReadOperation(const Json& json) {
  const std::string name = engine::ToLower(json["op"].AsText());
  const auto* kind =
      std::find_if(std::begin(kKinds), std::end(kKinds), [&](auto& each) { return each.name == name; });
  if (kind == std::end(kKinds) || json["path"].IsNothing()) return {};
  // Asks for presence only: an explicit null is a value that may be added, but a missing one
  // spoils the patch.
  if (kind->takesValue && !json.Has("value")) return {};
  if (kind->takesFrom && json["from"].IsNothing()) return {};
  return Operation{kind, Pointer(json["path"].AsText()), Pointer(json["from"].AsText()), json["value"]};
}

// None when anything in it is no operation.
std::optional<std::vector<Operation>> ReadPatch(const Json& patch) {
  if (!patch.IsList()) return {};
  std::vector<Operation> operations;
  for (const Json& each : patch.AsList()) {
    auto operation = ReadOperation(each);
    if (!operation) return {};
    operations.push_back(std::move(*operation));
  }
  return operations;
}

// With a few copies into itself a tree would fill the memory, or be too deep for whoever walks through it.
bool IsBearable(const Json& tree, int64_t& room, size_t levels = kMostLevels) {
  // room is shared by the whole recursion and so counts all nodes together, while levels is handed
  // down by value and counts depth alone. Being signed, room can fall below zero and be noticed.
  room -= int64_t(sizeof(Json) + tree.Text().size());
  if (room < 0 || levels == 0) return false;
  const auto fits = [&](const Json& child) { return IsBearable(child, room, levels - 1); };
  return std::ranges::all_of(tree.AsList(), fits) && std::ranges::all_of(tree.AsObject(), [&](auto& member) {
           room -= int64_t(member.name.size());
           return fits(member.value);
         });
}

}  // namespace

JsonPatchResult JsonPatcher::ApplyTo(const Json& target, const Json& patch) {
  const auto operations = ReadPatch(patch);
  JsonPatchResult result{target};
  if (!operations) result.Error = JsonPatchError::InvalidPatch;
  // An invalid patch gives an empty list here, so the loop is skipped and the result stays a plain
  // copy of the target.
  for (const Operation& each : operations.value_or(std::vector<Operation>())) {
    Problem problem = target.IsAbsent() ? "Target is null" : each.kind->run(result.Result, each);
    // Starts afresh for each operation, since IsBearable uses it up on the whole tree. Measuring
    // only at the end would be too late: each copy can double the tree, and thirty in a row make
    // it a billion times as large.
    int64_t room = kMostBytes;
    if (problem.empty() && !IsBearable(result.Result, room)) problem = "The result is too large";
    if (problem.empty()) continue;
    result.Error = JsonPatchError::OperationFail;
    result.Message = Format("Patch operation fail - {0}: {1}", each.kind->failure, problem);
    break;
  }
  return result;
}

JsonPatchResult JsonPatcher::ApplyToText(std::string_view target, std::string_view patch) {
  const auto tree = Json::TryParse(target);
  if (!tree) return {{}, JsonPatchError::OperationFail, "The text to be patched is no JSON"};
  // A patch that cannot be parsed becomes an empty Json, which is no list, so ApplyTo reports
  // InvalidPatch.
  return ApplyTo(*tree, Json::TryParse(patch).value_or(Json()));
}

}  // namespace Tovaru::GameCore::JsonPatching
