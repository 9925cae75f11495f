#pragma once
#include "engine/core/geometry.h"

namespace engine {

struct TextStyle;

// A stretch of a text with one look.
struct TextSpan {
  uint32_t start = 0;   // its first byte in the text that is shown
  uint32_t source = 0;  // the same place in the text with its tags
  float size = 0;
  Color color;
  bool bold = false, italic = false;
  Vec2 box;  // of a blank box, in shares of the text size
};

// Takes the tags out of a text and returns what is left to show, with the looks of its parts in `spans`.
//
//   <color=#FF7A5C> or <color=gold>, <size=40>, <b>, <i>   until </color> and so on, closed in any order
//   <br>                                                   a new line
//   <quad width=1 height=1>                                room for a picture, in shares of the text size
//
// What is none of these stays as it was written.
std::string ReadTags(std::string_view text, const TextStyle& style, std::vector<TextSpan>& spans);

// For names and other texts of players that are put into a rich text: nothing in it counts as a tag.
std::string Literal(std::string_view text);

}  // namespace engine
