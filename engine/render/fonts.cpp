/*
 * Turns words into glyphs and glyphs into pictures in the atlas of the sprites. Shape cuts a word
 * at the emoji that the game has drawn, shapes the rest with HarfBuzz, font after font, and keeps
 * the result; Picture then draws one of those glyphs with FreeType for a given look and keeps that
 * too. Both use the same faces, numbered entry * 2 + bold, and the number just past them stands
 * for the game's own drawings. Callers watch Edition, because DropPictures empties the store of
 * pictures.
 */
#include "engine/render/fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb.h>

#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_sizes.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// For each of the four tables of words; a full table is emptied as a whole.
constexpr size_t kMostWords = 4096;
// In bytes; longer words are shaped anew at each call.
constexpr size_t kLongestKeptWord = 64;
constexpr float kLargestPicture = 200;          // pixels; larger letters are stretched
constexpr float kMostPixels = 4 * 1024 * 1024;  // of all pictures together, at scale 1
constexpr float kEmojiSize = 1.25f;             // shares of the text size

struct FontsFile {
  struct Font {
    std::string regular, bold, package;

    static void Fields(auto& self, auto& field) {
      field("regular", self.regular, {.required = true});
      field("bold", self.bold, {.required = true});
      field("package", self.package, {.required = true});
    }
  };
  std::string emoji;
  std::vector<Font> fonts;

  static void Fields(auto& self, auto& field) {
    field("emoji", self.emoji);
    field("fonts", self.fonts, {.required = true});
  }
};

// Makes a deleter for unique_ptr out of a C function that releases a handle.
template <auto Destroy>
struct CloseWith {
  template <class T>
  void operator()(T* handle) const {
    Destroy(handle);
  }
};

// From a font whose letters are pictures of one size; each pixel is the mean of those that it covers.
Pixels ReadEmoji(FT_Face font, uint32_t number, int side) {
  Pixels out(side, side);
  if (FT_Select_Size(font, 0) || FT_Load_Glyph(font, number, FT_LOAD_COLOR)) return out;
  const FT_Bitmap& from = font->glyph->bitmap;
  if (from.pixel_mode != FT_PIXEL_MODE_BGRA) return out;
  const int width = int(from.width), height = int(from.rows), longer = std::max(width, height);
  // Maps a place in the result to one in the source, as if the source lay centred in a square of
  // its longer side. For 136 by 128 pixels and a side of 68, row 0 starts at -4, so the first two
  // rows stay clear.
  const auto first = [&](int at, int length) { return at * longer / side - (longer - length) / 2; };
  for (int y = 0; y < side; ++y) {
    for (int x = 0; x < side; ++x) {
      uint32_t sums[4]{}, count = 0;  // blue, green, red and alpha, each multiplied by alpha
      const int left = first(x, width), top = first(y, height);
      // At least one row and one column are taken even when the picture is enlarged, so count is
      // never 0.
      for (int row = top; row < std::max(top + 1, first(y + 1, height)); ++row) {
        for (int column = left; column < std::max(left + 1, first(x + 1, width)); ++column, ++count) {
          // Pixels outside the source still raise count, and so thin out the alpha at the border.
          if (row < 0 || row >= height || column < 0 || column >= width) continue;
          for (int i = 0; i < 4; ++i) sums[i] += from.buffer[row * from.pitch + column * 4 + i];
        }
      }
      // The sums hold colours multiplied by alpha, so dividing by the summed alpha restores the
      // plain colour. One opaque pixel with blue 200 among three clear ones gives blue 200 and
      // alpha 63. The 1 avoids a division by zero where all is clear.
      const uint32_t alpha = std::max(1u, sums[3]);
      const auto color = [&](int i) { return std::min(255u, sums[i] * 255 / alpha); };
      out.At(x, y) = color(2) | color(1) << 8 | color(0) << 16 | sums[3] / count << 24;
    }
  }
  return out;
}

}  // namespace

// Fonts holds this as its first member, so it is destroyed last: the faces must be closed before
// the FreeType library that they belong to.
struct FontLibraries {
  FT_Library letters = nullptr;
  FT_Stroker stroker = nullptr;
  std::unique_ptr<hb_buffer_t, CloseWith<hb_buffer_destroy>> buffer{hb_buffer_create()};

  FontLibraries() {
    const bool failed = FT_Init_FreeType(&letters) || FT_Stroker_New(letters, &stroker);
    if (failed) throw std::runtime_error("The font library cannot be started, so no text can be drawn");
  }
  ~FontLibraries() {
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(letters);
  }
};

// One font file opened twice: by HarfBuzz, which chooses and places glyphs, and by FreeType, which
// draws them. Glyph numbers agree between the two because both read the same file.
struct Fonts::Face {
  std::unique_ptr<hb_blob_t, CloseWith<hb_blob_destroy>> file;
  std::unique_ptr<hb_font_t, CloseWith<hb_font_destroy>> shapes;
  std::unique_ptr<FT_FaceRec_, CloseWith<FT_Done_Face>> letters;
  // With 2048 units to the text size, an advance of 1024 becomes 0.5.
  float unit = 0;  // of the font's own measures, as a share of the text size
};

// ---- Finding fonts ----

Fonts::Fonts() : libraries(std::make_unique<FontLibraries>()) {
  Content& content = The<Content>();
  if (content.Has("config/fonts.json")) {
    const auto file = content.ReadRecord<FontsFile>("config/fonts.json");
    emojiFolder = file.emoji;
    for (const FontsFile::Font& font : file.fonts) {
      entries.push_back({{font.regular, font.bold}, font.package});
      // Only the names listed here are looked for on the device; an empty path means not found.
      for (const std::string& name : entries.back().file) files[name] = "";
    }
  }
  faces.resize(entries.size() * 2);
  tried.resize(entries.size() * 2);

  const char* home = std::getenv("HOME");
  for (const fs::path& folder :
       {fs::path("/usr/share/fonts"), fs::path("/usr/local/share/fonts"),
        fs::path(home ? home : "") / ".local/share/fonts", fs::path(content.Root()) / "fonts"}) {
    std::error_code error;
    // A folder that is missing or cannot be read ends its own walk only. When a name turns up more
    // than once, the last path found wins, so the game's own fonts folder comes before those of
    // the system.
    for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
      auto wanted = files.find(at->path().filename().string());
      if (wanted != files.end()) wanted->second = at->path().string();
    }
  }

  // The measures of a line come from the bold face of the first entry that opens, for regular text
  // too. Without any font the defaults of the header stay.
  for (size_t entry = 0; entry < entries.size(); ++entry) {
    Face* face = Open(entry * 2 + 1);
    if (!face) continue;
    const FT_Face first = face->letters.get();
    lineHeight = float(first->height) * face->unit;
    const auto* details = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(first, FT_SFNT_OS2));
    if (details && details->sCapHeight > 0) capitalHeight = float(details->sCapHeight) * face->unit;
    break;
  }
}

Fonts::~Fonts() = default;

// Opens a face at its first use and returns null if that failed, then or earlier.
Fonts::Face* Fonts::Open(size_t font) {
  if (tried[font]) return faces[font].get();
  tried[font] = true;
  const Entry& entry = entries[font / 2];
  const std::string& wanted = entry.file[font % 2];
  // If one weight is not on the device, the other one of the same entry stands in for it.
  const std::string& path = files[wanted].empty() ? files[entry.file[1 - font % 2]] : files[wanted];
  FT_Face opened = nullptr;
  if (path.empty() || FT_New_Face(libraries->letters, path.c_str(), 0, &opened)) {
    LogWarning("Some texts cannot be read: the font " + wanted + " is missing. Install the package " +
               entry.package);
    // Marking both weights keeps the warning to one for each entry.
    tried[font / 2 * 2] = tried[font / 2 * 2 + 1] = true;
    return nullptr;
  }
  auto face = std::make_unique<Face>();
  face->letters.reset(opened);
  face->file.reset(hb_blob_create_from_file(path.c_str()));
  // This handle may go at the end of the method, since the HarfBuzz font keeps its own reference
  // to the face.
  std::unique_ptr<hb_face_t, CloseWith<hb_face_destroy>> shapes(hb_face_create(face->file.get(), 0));
  face->shapes.reset(hb_font_create(shapes.get()));
  face->unit = 1 / float(std::max(1u, hb_face_get_upem(shapes.get())));
  faces[font] = std::move(face);
  return faces[font].get();
}

// ---- Words ----

const std::vector<ShapedGlyph>& Fonts::Shape(std::string_view word, bool bold, bool rightToLeft) {
  if (word.size() > kLongestKeptWord) {
    // The one buffer for long words is overwritten by the next long word.
    longWord.clear();
    ShapeWord(word, bold, rightToLeft, longWord);
    return longWord;
  }
  // Bold text from left to right, for example, is in table 2.
  auto& known = words[bold * 2 + rightToLeft];
  if (auto at = known.find(word); at != known.end()) return at->second;
  // Results handed out earlier from this table end here, which is why they hold only until the
  // next call.
  if (known.size() >= kMostWords) known.clear();
  Word& made = known[std::string(word)];
  ShapeWord(word, bold, rightToLeft, made);
  return made;
}

// Emoji that the game has drawn stand among letters of the fonts.
void Fonts::ShapeWord(std::string_view word, bool bold, bool rightToLeft, Word& out) {
  size_t rest = 0;  // where the letters begin that are still to be shaped
  const auto add = [&](const Word& part) {
    // Parts are met in reading order, but the result runs from left to right, so right-to-left
    // text grows at the front.
    out.insert(rightToLeft ? out.begin() : out.end(), part.begin(), part.end());
  };
  const auto addLetters = [&](size_t end) {
    Word letters;
    if (rest < end) ShapeFrom(0, word.substr(rest, end - rest), bold, rightToLeft, uint32_t(rest), letters);
    add(letters);
  };
  for (size_t at = 0, next = 0; at < word.size(); at = next) {
    next = NextLetterStart(word, at);
    const uint32_t drawing = FindEmoji(word.substr(at, next - at));
    if (drawing == 0) continue;
    addLetters(at);
    // The font number just past the real faces tells Picture that this is a drawing.
    add({{uint16_t(faces.size()), drawing, uint32_t(at), kEmojiSize, {}}});
    rest = next;
  }
  addLetters(word.size());
}

// Shapes with one font, which must be open already. Glyphs come back from left to right, and 0
// marks those that the font lacks.
Fonts::Word Fonts::ShapeWith(size_t font, std::string_view word, bool rightToLeft) {
  // Ligatures of taste leave no place for a caret between their letters; those that a script needs stay.
  static constexpr hb_feature_t kNoLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END};
  const Face& face = *faces[font];
  hb_buffer_t* buffer = libraries->buffer.get();
  hb_buffer_reset(buffer);
  hb_buffer_add_utf8(buffer, word.data(), int(word.size()), 0, int(word.size()));
  hb_buffer_guess_segment_properties(buffer);
  // Guessing also sets a direction, so the caller's choice has to come after it.
  hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
  hb_shape(face.shapes.get(), buffer, &kNoLigatures, 1);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  Word shaped(count);
  for (unsigned i = 0; i < count; ++i) {
    const Vec2 offset{float(places[i].x_offset), float(places[i].y_offset)};
    // As the text went in as UTF-8 from its start, the cluster is a byte offset within this part.
    shaped[i] = {uint16_t(font), infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * face.unit,
                 offset * face.unit};
  }
  return shaped;
}

// Shapes with the first font from entry on that opens, then hands each run of missing letters to
// the fonts after it by calling itself. The byte offsets in out count from the start of the whole
// word, hence start.
void Fonts::ShapeFrom(size_t entry, std::string_view word, bool bold, bool rightToLeft, uint32_t start,
                      Word& out) {
  while (entry < entries.size() && !Open(entry * 2 + bold)) ++entry;
  // Nothing is added, which tells the caller to keep its own glyphs.
  if (entry == entries.size()) return;
  const Word own = ShapeWith(entry * 2 + bold, word, rightToLeft);

  // A letter and its marks come from one font: where a part is missing, the next font takes over.
  const auto letterEnd = [&](size_t i) {
    // Glyphs that share a byte offset belong to one letter.
    size_t end = i + 1;
    while (end < own.size() && own[end].from == own[i].from) ++end;
    return end;
  };
  const auto isMissing = [](const ShapedGlyph& glyph) { return glyph.glyph == 0; };
  for (size_t i = 0; i < own.size();) {
    size_t end = i, next = letterEnd(i);
    // Missing neighbours are joined into one run, so that the next font can shape them together.
    while (end < own.size() && std::any_of(own.begin() + long(end), own.begin() + long(next), isMissing)) {
      end = next;
      if (end < own.size()) next = letterEnd(end);
    }
    if (end > i) {
      // From right to left the byte offsets fall: with offsets 4, 2, 0 and the middle glyph
      // missing, the run is bytes 2 to 4, its end taken from the glyph on its left.
      const uint32_t from = own[rightToLeft ? end - 1 : i].from;
      const size_t to = rightToLeft ? (i > 0 ? own[i - 1].from : word.size())
                                    : (end < own.size() ? own[end].from : word.size());
      const size_t before = out.size();
      ShapeFrom(entry + 1, word.substr(from, to - from), bold, rightToLeft, start + from, out);
      // If no later font adds anything, the run falls through and is kept with this font's sign
      // for a missing glyph.
      if (out.size() > before) {
        i = end;
        continue;
      }
    }
    // After a run that was kept, next also takes in the letter behind it, which is already known
    // to be complete.
    for (end = std::max(end, next); i < end; ++i) {
      out.push_back(own[i]);
      out.back().from += start;
    }
  }
}

// Drawings are named by code points: 1f600, 1f44d-1f3fb. The last one may only ask for colours.
uint32_t Fonts::FindEmoji(std::string_view letter) {
  constexpr uint8_t kFirstByte = 0xE2;  // of characters from U+2000 on
  constexpr std::string_view kInColors = "-fe0f";
  // A quick way out for most text: letters that start with a lower code point are never looked up,
  // so digits and Latin letters cost no file check. The letter must not be empty.
  if (emojiFolder.empty() || uint8_t(letter[0]) < kFirstByte) return 0;
  std::string drawing;
  for (const auto& [character, bytes] : Characters(letter)) {
    char code[16];
    // The first code point follows a slash and the others a hyphen, as in /1f44d-1f3fb.
    std::snprintf(code, sizeof code, "%c%04x", drawing.empty() ? '/' : '-', unsigned(character));
    drawing += code;
  }
  drawing = emojiFolder + drawing;
  const auto isDrawn = [&] { return The<Content>().Has(FileOfDrawing(drawing)); };
  // The exact name goes first; only if it has no file is 2764-fe0f tried as 2764.
  if (!isDrawn() && drawing.ends_with(kInColors)) drawing.resize(drawing.size() - kInColors.size());
  if (!isDrawn()) return 0;
  const auto known = std::ranges::find(emoji, drawing);
  if (known != emoji.end()) return uint32_t(known - emoji.begin()) + 1;
  // The list only grows, because kept words and pictures refer to drawings by their place in it.
  emoji.push_back(drawing);
  return uint32_t(emoji.size());
}

// ---- Pictures ----

uint32_t Fonts::Edition() {
  // Only here is a new scale noticed, so this has to be asked before pictures are used again.
  if (scale != The<Sprites>().Scale()) {
    scale = The<Sprites>().Scale();
    DropPictures();
  }
  return edition;
}

void Fonts::DropPictures() {
  // The places are not freed at once: the frame being built may already show them, and new
  // pictures would overwrite what it draws.
  for (const auto& [key, picture] : pictures) dropped.push_back(picture.region);
  droppedIn = The<Clock>().Frame();
  pictures.clear();
  pixels = 0;
  ++edition;
}

// Finds or draws the picture of a glyph. The reference holds until the pictures are dropped, which
// a later call for another glyph can cause.
const GlyphPicture& Fonts::Picture(uint16_t font, uint32_t glyph, const GlyphLook& look) {
  // A size of 300 is drawn at 200 with a zoom of 1.5.
  const float zoom = std::max(1.0f, look.size / kLargestPicture);
  const auto quarters = [&](float length) { return uint64_t(std::lround(length / zoom * 4)); };
  // Lengths count in quarters of a pixel, so looks that round to the same quarters share one
  // picture. The size is at most 200 after the zoom, thus 800 quarters, which fits its 12 bits; a
  // shift below one pixel gives 0 to 4 and fits the 3 bits before the slant.
  const uint64_t key = quarters(look.size) | quarters(look.outline) << 12 |
                       quarters(look.outlineBelow) << 24 | quarters(look.shift * zoom) << 36 |
                       uint64_t(look.slanted) << 39 | uint64_t(glyph & 0xFFFF) << 40 |
                       uint64_t(font & 0xFF) << 56;
  auto at = pictures.find(key);
  if (at != pictures.end()) return at->second;

  // Checked before drawing, so the total can pass the limit by the last picture. The edition then
  // changes in the middle of a frame.
  if (float(pixels) > kMostPixels * std::max(1.0f, scale)) DropPictures();
  Atlas& atlas = The<Sprites>().GetAtlas();
  // A later frame number means that the frame which could show the dropped pictures is over.
  if (!dropped.empty() && The<Clock>().Frame() > droppedIn) {
    for (const Region& region : dropped) atlas.Free(region);
    dropped.clear();
  }
  const GlyphLook drawn{look.size / zoom, look.shift, look.outline / zoom, look.outlineBelow / zoom,
                        look.slanted};
  // The first test also keeps the number of the drawings from being used as an index into the
  // faces. Fonts without outlines are taken for emoji.
  const bool isEmoji = font == faces.size() || !FT_IS_SCALABLE(faces[font]->letters.get());
  GlyphPicture picture = isEmoji ? DrawEmoji(font, glyph, drawn) : Draw(*faces[font], glyph, drawn);
  picture.zoom = zoom;
  pixels += size_t(picture.region.width) * size_t(picture.region.height);
  // Blanks are kept as well, so a space is not drawn again each time.
  return pictures.emplace(key, std::move(picture)).first->second;
}

GlyphPicture Fonts::Draw(Face& face, uint32_t number, const GlyphLook& look) {
  const FT_Face letters = face.letters.get();
  // FreeType counts in 64ths, and at 72 dots per inch a point is one pixel.
  FT_Set_Char_Size(letters, 0, std::lround(look.size * 64), 72, 72);
  FT_Glyph glyph = nullptr;
  if (FT_Load_Glyph(letters, number, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) ||
      FT_Get_Glyph(letters->glyph, &glyph)) {
    return {};
  }
  // In 16.16 fixed point 0x3333 is about 0.2, so a point 10 pixels up moves 2 to the right.
  FT_Matrix slant{0x10000, 0x3333, 0, 0x10000};
  if (look.slanted) FT_Glyph_Transform(glyph, &slant, nullptr);
  if (look.outline > 0) {
    // Stroked after slanting, so the outline is equally thick all round.
    FT_Stroker_Set(libraries->stroker, std::lround(look.outline * 64), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_Stroke(&glyph, libraries->stroker, 1);
  }
  FT_Vector origin{std::lround(look.shift * 64), 0};
  // On success this replaces the glyph and frees the old one; on failure the old one is still
  // there and has to be released. That is why owned takes over only afterwards.
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &origin, 1)) {
    FT_Done_Glyph(glyph);
    return {};
  }
  const std::unique_ptr<FT_GlyphRec_, CloseWith<FT_Done_Glyph>> owned(glyph);
  const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
  const int width = int(drawn->bitmap.width), height = int(drawn->bitmap.rows);
  if (width == 0 || height == 0) return {};

  // One clear pixel on each side, so that a letter which is turned or stretched keeps soft edges.
  const int below = int(std::lround(look.outlineBelow));
  Pixels pixels(width + 2, height + 2 + below);
  // Clear pixels are white rather than black, so that smoothing at the edges does not darken the
  // letter.
  std::fill(pixels.data.begin(), pixels.data.end(), 0x00FFFFFF);
  for (int y = 0; y < height + below; ++y) {
    for (int x = 0; x < width; ++x) {
      uint8_t shade = 0;
      // Takes the strongest shade of this row and the rows up to below above it, which draws the
      // shape out downwards. With below at 2, row 5 looks at rows 3 to 5; with 0 it is a plain
      // copy.
      for (int from = std::max(0, y - below); from <= std::min(y, height - 1); ++from) {
        shade = std::max(shade, drawn->bitmap.buffer[from * drawn->bitmap.pitch + x]);
      }
      pixels.At(x + 1, y + 1) = uint32_t(shade) << 24 | 0x00FFFFFF;
    }
  }
  return {The<Sprites>().GetAtlas().Place(pixels),
          {float(drawn->left - 1), float(drawn->top - height - below - 1)}};
}

GlyphPicture Fonts::DrawEmoji(uint16_t font, uint32_t number, const GlyphLook& look) const {
  // Emoji get no outline, so a blank comes back for that pass.
  if (look.outline > 0) return {};
  const int side = std::max(1, int(std::lround(look.size * kEmojiSize)));
  const Pixels drawn =
      font < faces.size()
          ? ReadEmoji(faces[font]->letters.get(), number, side)
          : Pixels::FromSvg(The<Content>().Read(FileOfDrawing(emoji[number - 1])), side, side);
  return {.region = The<Sprites>().GetAtlas().Place(drawn),
          .corner = {0, std::round(look.size * (capitalHeight - kEmojiSize) / 2)},
          .hasColors = true};
}

}  // namespace engine
