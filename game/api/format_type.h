#pragma once

namespace Tovaru::Game {

// How a number is shown. Configuration files hold these.
enum class FormatType : int32_t { None = 0, Currency = 1, Float = 2, Percent = 3, Multiplier = 4 };

// 12.5% for a fraction of 0.125, ×1.5 for a multiplier, $ 1.5k for money.
std::string FormatValue(FormatType type, double value);
std::string FormatVal(FormatType type, double value);  // the number alone

}  // namespace Tovaru::Game
