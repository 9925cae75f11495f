#pragma once

// Small helpers for texts, beside those in engine/core/text.h.
namespace Tovaru::Utils {

std::string ToUpperFirst(std::string_view text);  // "hELLO wORLD" is "Hello world"

// Breaks a text between words into lines of about so many characters, one at least. Several blanks count as
// one.
std::string Wrap(std::string_view text, size_t length);

// 0 for what is no number. Fractions may have a comma: "1,5" is 1.5.
int32_t IntParse(std::string_view text);
float FloatParse(std::string_view text);

}  // namespace Tovaru::Utils
