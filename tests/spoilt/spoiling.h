#pragma once
#include <set>

#include "engine/data/json.h"

namespace app {

enum class Harm : int32_t { Cut, Empty, Null, WrongKind, Zero, Negative, Huge, Vast, Twice, Long };

// One way to spoil a file or an answer.
struct Spoiling {
  static constexpr const char* kWhole = "whole";     // as a field: the text itself, be it JSON or not
  static constexpr const char* kEverywhere = "all";  // every number, text and flag in it

  // Otherwise a path, in which # stands for each item of a list and each member whose name is a number:
  // "/locations/#/waves/#/steps".
  std::string field;
  Harm harm{};

  std::string Name() const;  // "/locations/#/waves empty"
  std::string Of(const std::string& text) const;
};

// All that change something in one of these texts. Those of single fields are many.
std::vector<Spoiling> SpoilingsOf(const std::set<std::string>& texts, bool withSingleFields);

}  // namespace app
