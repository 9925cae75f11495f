#pragma once

namespace Tovaru::GuidUtils {

// A new identifier that nobody else will ever have: 32 small hexadecimal digits.
std::string Generate();
std::string GenerateWithHyphens();  // the same in groups of 8-4-4-4-12

}  // namespace Tovaru::GuidUtils
