#pragma once

// What people call themselves and their things, which stands among the texts of others.

namespace engine {

// Whether it is one line with something to see, and without marks that turn the direction in which its
// neighbours are written.
bool IsName(std::string_view text);

bool EndsLine(char32_t character);

}  // namespace engine
