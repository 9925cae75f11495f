#pragma once
#include "engine/render/texture.h"

namespace engine {

// A letter, or a part of one, in a shaped word. Lengths are shares of the text size, y up.
struct ShapedGlyph {
  uint16_t font = 0;
  uint32_t glyph = 0;  // its number in the font
  uint32_t from = 0;   // the byte of the word that it comes from
  float advance = 0;
  Vec2 offset;
};

// How a letter is drawn, in pixels.
struct GlyphLook {
  float size = 0;
  float shift = 0;         // to the right, less than a pixel
  float outline = 0;       // 0: the letter itself; else only what surrounds it
  float outlineBelow = 0;  // more of it at the bottom
  bool slanted = false;
};

struct GlyphPicture {
  Region region;           // empty for a blank
  Vec2 corner;             // its lower left corner, from the pen
  float zoom = 1;          // how much larger than its picture it is to be drawn
  bool hasColors = false;  // of its own, like an emoji
};

// The fonts of content/config/fonts.json with what was made from them: shaped words and pictures of letters.
// Emoji are drawings of the game, or else those of a font.
// The pictures lie in the atlas of the sprites, so that a button and its text are drawn in one call.
class Fonts {
 public:
  Fonts();
  ~Fonts();

  float LineHeight() const { return lineHeight; }  // shares of the text size
  float CapitalHeight() const { return capitalHeight; }

  // The letters of a word from left to right, each from the first font that has it. Valid until the next
  // call.
  const std::vector<ShapedGlyph>& Shape(std::string_view word, bool bold, bool rightToLeft);

  const GlyphPicture& Picture(uint16_t font, uint32_t glyph, const GlyphLook& look);
  // Pictures are dropped when the device's scale changes or when they are too many: ask for them again when
  // this number has changed.
  uint32_t Edition();

 private:
  struct Entry {
    std::string file[2];  // regular, bold
    std::string package;
  };
  struct Face;
  using Word = std::vector<ShapedGlyph>;
  struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  Face* Open(size_t font);
  Word ShapeWith(size_t font, std::string_view word, bool rightToLeft);
  void ShapeFrom(size_t entry, std::string_view word, bool bold, bool rightToLeft, uint32_t start, Word& out);
  void ShapeWord(std::string_view word, bool bold, bool rightToLeft, Word& out);
  uint32_t FindEmoji(std::string_view letter);  // its number from 1 on; 0: there is no drawing
  GlyphPicture Draw(Face& face, uint32_t glyph, const GlyphLook& look);
  GlyphPicture DrawEmoji(uint16_t font, uint32_t number, const GlyphLook& look) const;
  void DropPictures();

  std::unique_ptr<struct FontLibraries> libraries;
  std::vector<Entry> entries;
  std::vector<std::unique_ptr<Face>> faces;  // two for each entry, opened when needed
  std::vector<bool> tried;
  std::map<std::string, std::string> files;  // font files of this device by name
  std::string emojiFolder;                   // below content/art
  std::vector<std::string> emoji;  // the drawings that texts have used; they are the glyphs of one more font
  float lineHeight = 1.362f, capitalHeight = 0.714f;

  std::unordered_map<std::string, Word, TextHash, std::equal_to<>> words[4];  // by boldness and direction
  Word longWord;

  std::unordered_map<uint64_t, GlyphPicture> pictures;
  size_t pixels = 0;            // of all pictures
  std::vector<Region> dropped;  // their places are free again once the frame that shows them is drawn
  int64_t droppedIn = 0;
  uint32_t edition = 1;
  float scale = 0;
};

}  // namespace engine
