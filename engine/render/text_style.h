#pragma once
#include "engine/data/fields.h"

namespace engine {

enum class Align : int32_t { Left, Center, Right };
enum class VerticalAlign : int32_t { Top, Middle, Bottom };
// What becomes of a text that is larger than its box. One that stays too large even at its smallest is cut.
enum class Overflow : int32_t { Shrink, Cut, Run };

inline NameTable<Align> EnumNames(Align) {
  return {{"left", Align::Left}, {"center", Align::Center}, {"right", Align::Right}};
}
inline NameTable<VerticalAlign> EnumNames(VerticalAlign) {
  return {{"top", VerticalAlign::Top}, {"middle", VerticalAlign::Middle}, {"bottom", VerticalAlign::Bottom}};
}
inline NameTable<Overflow> EnumNames(Overflow) {
  return {{"shrink", Overflow::Shrink}, {"cut", Overflow::Cut}, {"run", Overflow::Run}};
}

// How a text looks. In templates: the name of a style, or one with changes: { "style": "title", "size": 52 }.
struct TextStyle {
  float size = 28;  // in units of the screen
  Color color = kWhite;
  bool bold = true;
  float outline = 0;       // its width on each side, as a share of the text's size
  float outlineBelow = 0;  // how much wider it is at the bottom, which lifts the text off its ground
  Color outlineColor = kBlack;
  Align align = Align::Center;
  VerticalAlign vertical = VerticalAlign::Middle;
  float lineSpacing = 1;
  bool wrap = true;
  Overflow overflow = Overflow::Shrink;
  float shrinkTo = 22;    // the smallest size that is tried
  bool richText = false;  // whether tags count; off, a text is shown as it was written

  friend bool operator==(const TextStyle&, const TextStyle&) = default;

  static void Fields(auto& self, auto& field) {
    field("size", self.size, {.min = 1, .max = 500});
    field("color", self.color);
    field("bold", self.bold);
    field("outline", self.outline, {.min = 0, .max = 0.5});
    field("outlineBelow", self.outlineBelow, {.min = 0, .max = 0.5});
    field("outlineColor", self.outlineColor);
    field("align", self.align);
    field("vertical", self.vertical);
    field("lineSpacing", self.lineSpacing, {.min = 0.1, .max = 10});
    field("wrap", self.wrap);
    field("overflow", self.overflow);
    field("shrinkTo", self.shrinkTo, {.min = 1});
    field("richText", self.richText);
  }
};

template <>
struct Codec<TextStyle> {
  static std::string Expected() { return "text style"; }
  static void Read(const Json& json, TextStyle& value, Reading& reading);
  static Json Write(const TextStyle& value);
};

// The styles that have names: content/config/text_styles.json.
class TextStyles {
 public:
  TextStyles();
  const TextStyle* Find(std::string_view name) const;

 private:
  std::map<std::string, TextStyle, std::less<>> styles;
};

}  // namespace engine
