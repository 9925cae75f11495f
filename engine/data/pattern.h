#pragma once
#include <memory>
#include <optional>
#include <string>

namespace engine {

// A regular expression with named groups. One that is wrong is logged, and matches nothing.
class Pattern {
 public:
  explicit Pattern(const std::string& expression);

  bool IsIn(std::string_view text) const { return Find(text).has_value(); }
  // Of the first match anywhere in the text: what this group took, or without a name all of it.
  std::optional<std::string> Find(std::string_view text, const std::string& group = {}) const;

 private:
  std::shared_ptr<void> code;
};

}  // namespace engine
