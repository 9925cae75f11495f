#pragma once

namespace Tovaru::Utils::AmountUtils {

// An amount as players read it: 999, 2.5, 1.23K, 1.5M. From 1000 on it is written by the format, with the
// number in {0} and its suffix in {1}.
std::string ToPrettyString(double amount, bool truncate = false, std::string_view format = "{0:0.##}{1}",
                           bool useDefaultMultipliers = false);

// The suffixes in the player's language, "|K|M|B" and so on, the first for amounts below 1000. Until then,
// and where the default ones are asked for, a thousand is 1k, and a thousand million 1G.
void SetupMultipliersFromString(std::string_view text);

// With fixed suffixes and decimals: 0.50, 999, 1.50K, 2.00M, 3.00B, 1E12.
std::string ToBigNumberFormat(double value);

}  // namespace Tovaru::Utils::AmountUtils
