/*
 * Runs patches against small trees and compares the written result and the message literally, so
 * the order of members and the wording are fixed as well. Separate tests cover patches that work,
 * operations that fail midway, trees that grow too large and patches that are refused as a whole.
 */
#include "foundation/base/json_patch.h"

#include <gtest/gtest.h>

using engine::Json;

namespace Tovaru::GameCore::JsonPatching {
namespace {

TEST(JsonPatch, ChangesACopy) {
  // In published JSON Pointers ~1 stands for a slash; here the name is taken as it is written.
  const Json target = Json::Parse(R"({"list":[1,2,3],"n":5,"a~1b":0,"o":{"p":{}}})");
  // In the first case the list becomes [1,2,3,4] and then [9,1,2,3,4], so /list/1 is the 1 that
  // moves to m. The second removes index 2 and adds null at the same index, now the end of the
  // list, with paths that have no leading slash.
  const struct {
    const char* patch;
    const char* result;
  } cases[] = {
      {R"([{"op":"add","path":"/list/-","value":4}, {"op":"ADD","path":"/list/0","value":9},
           {"op":"move","from":"/list/1","path":"/m"}, {"op":"test","path":"/n","value":"5"},
           {"op":"replace","path":"/a~1b","value":7}])",
       R"({"list":[9,2,3,4],"n":5,"a~1b":7,"o":{"p":{}},"m":1})"},
      {R"([{"op":"remove","path":"list/2"}, {"op":"add","path":"list/2","value":null},
           {"op":"copy","from":"list","path":"o/p/copy"}, {"op":"test","path":"/o","value":{}}])",
       R"({"list":[1,2,null],"n":5,"a~1b":0,"o":{"p":{"copy":[1,2,null]}}})"},
      {R"([{"op":"test","path":"/n","value":5.0}])", R"({"list":[1,2,3],"n":5,"a~1b":0,"o":{"p":{}}})"},
  };
  for (const auto& each : cases) {
    const JsonPatchResult result = JsonPatcher::ApplyTo(target, Json::Parse(each.patch));
    EXPECT_TRUE(result.IsSuccess()) << result.Message.value_or("");
    EXPECT_EQ(result.StringResult(), each.result);
  }
  // The copy was patched, so the list in target still has its three items.
  EXPECT_EQ(target["list"].Size(), 3u);
}

TEST(JsonPatch, SaysWhichOperationFailedAndWhy) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"op":"add","path":"/n","value":1})", "AddFail: n already exists"},
      {R"({"op":"add","path":"/list/5","value":1})", "AddFail: Fail array insert at index 5"},
      {R"({"op":"add","path":"/list/x","value":1})", "AddFail: Invalid index"},
      {R"({"op":"add","path":"/n/x","value":1})", "AddFail: Can't insert in /n/x"},
      {R"({"op":"add","path":"/none/x","value":1})", "AddFail: No object to insert to"},
      {R"({"op":"remove","path":"/list/-"})", "RemoveFail: Can't remove from end of array"},
      {R"({"op":"remove","path":"/none"})", "RemoveFail: No node none in target"},
      {R"({"op":"replace","path":"/list/3","value":1})", "ReplaceFail: Fail array replace at index 3"},
      {R"({"op":"copy","from":"/none","path":"/x"})", "CopyFail: Element to copy not found"},
      {R"({"op":"copy","from":"/n","path":"/list/9"})", "CopyFail: Fail array copy to index 9"},
      {R"({"op":"move","from":"/list/-","path":"/x"})", "MoveFail: Node to move not found"},
      {R"({"op":"test","path":"/n","value":null})", "TestFail: Value comparison failed"},
  };
  for (auto& [operation, message] : cases) {
    // An operation that works goes ahead of the failing one, so the last check can show that a
    // failure keeps what was done before it.
    const std::string patch = R"([{"op":"add","path":"/first","value":1},)" + std::string(operation) + "]";
    const JsonPatchResult result = JsonPatcher::ApplyToText(R"({"list":[1,2,3],"n":5})", patch);
    EXPECT_EQ(result.Error, JsonPatchError::OperationFail);
    EXPECT_EQ(result.Message, "Patch operation fail - " + std::string(message));
    EXPECT_TRUE(result.Result.Has("first"));
  }
}

TEST(JsonPatch, StopsBeforeCopiesOfCopiesFillTheMemoryOrTheStack) {
  std::string wide, deep, way;
  // Each copy appends the whole list to itself and doubles the number of nodes: all 39 would make
  // 2^39, some 550 billion.
  for (size_t levels = 1; levels < 40; ++levels) wide += R"({"op":"copy","from":"","path":"/-"},)";
  // Here each copy goes into the innermost list, so the depth doubles: 1, 2, 4 and so on. Nine
  // copies reach the 512 levels that are allowed, and the tenth is refused while the tree still
  // has few nodes.
  for (size_t levels = 1; levels < 100'000; levels *= 2) {
    while (way.size() < 2 * levels - 2) way += "/0";
    deep += R"({"op":"copy","from":"","path":")" + way + "/-\"},";
  }
  for (std::string* patch : {&wide, &deep}) {
    // Replaces the comma after the last operation with the bracket that closes the list.
    patch->back() = ']';
    EXPECT_EQ(JsonPatcher::ApplyToText("[]", "[" + *patch).Message,
              "Patch operation fail - CopyFail: The result is too large");
  }
}

TEST(JsonPatch, RefusesWhatIsNoPatchBeforeAnythingIsChanged) {
  // The first patch starts with a valid replace, yet n must stay 5, because the unknown merge
  // after it spoils the whole patch.
  for (const char* patch : {R"([{"op":"replace","path":"/n","value":1},{"op":"merge","path":"/n"}])",
                            R"([{"path":"/n"}])", R"([{"op":"add","path":"/x"}])",
                            R"([{"op":"move","path":"/x"}])", R"({"op":"test"})", R"([1])", "<html>", ""}) {
    const JsonPatchResult result = JsonPatcher::ApplyToText(R"({"n":5})", patch);
    EXPECT_EQ(result.Error, JsonPatchError::InvalidPatch) << patch;
    EXPECT_EQ(result.StringResult(), R"({"n":5})");
  }
  // A target that is no JSON fails even when the patch has no operations.
  EXPECT_FALSE(JsonPatcher::ApplyToText("<html>", "[]").IsSuccess());
}

}  // namespace
}  // namespace Tovaru::GameCore::JsonPatching
