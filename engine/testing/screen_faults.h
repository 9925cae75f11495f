#pragma once

namespace engine {

// What is wrong with the topmost screen, each as a sentence that begins with the path of its object: unknown
// keys, unfilled placeholders, texts that are cut or leave their box, missing glyphs, texts and controls that
// overlap, controls that cannot be tapped even after scrolling. A template may excuse one:
// engine/ui/excuse.h.
std::vector<std::string> FindScreenFaults();

// The numbers of the {0} and {1:00} in a text, sorted, each once.
std::vector<int32_t> PlaceholdersOf(std::string_view text);

}  // namespace engine
