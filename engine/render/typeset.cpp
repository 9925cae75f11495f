/*
 * Turns a styled string into textured quads, in stages that each keep their result for the next.
 * Set shapes the text into pieces of glyphs, BreakLines groups pieces into rows, and Fit looks for
 * the zoom, the cut and the row width that suit a box. Place then turns rows into lines, letters
 * for carets and inks for drawing, and Draw has MakeQuads rebuild the quads when the fonts'
 * edition differs. Glyphs, pieces and rows are measured before zoom, while lines, letters and inks
 * have it applied. Rows are working space that PreferredSize and Fit both overwrite, so whatever
 * must last is copied out of them by Place.
 */
#include "engine/render/typeset.h"

#include <fribidi.h>

#include <numeric>

#include "engine/core/context.h"
#include "engine/core/text.h"
#include "engine/render/fonts.h"
#include "engine/render/sprite.h"

namespace engine {

namespace {

constexpr float kTolerance = 0.05f;   // units; a text fits into the size that it preferred
constexpr float kSmall = 48;          // pixels
constexpr uint16_t kNoFont = 0xFFFF;  // of a blank box
constexpr char32_t kBoxCharacter = 0xFFFC;
constexpr size_t kLongestUncut = 4;
constexpr std::string_view kEllipsis = "\u2026";

// A carriage return is left to IsControl: it counts as blank and gets no glyph, so "\r\n" ends a
// line once.
bool IsNewLine(char32_t c) { return c == '\n' || c == 0x2028 || c == 0x2029; }
bool IsControl(char32_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0); }
bool IsBlank(char32_t c) {  // where a line may end; a no-break space is part of its word
  return c == ' ' || c == 0x3000 || c == 0x200B || (c >= 0x2000 && c <= 0x200A && c != 0x2007) ||
         IsControl(c);
}

// Scripts that a line may leave after nearly every character.
bool IsIdeographic(char32_t c) {
  // Hangul syllables, from 0xAC00, lie outside these ranges, so Korean words break at their
  // spaces.
  return (c >= 0x2E80 && c <= 0xA4CF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFF9F) ||
         (c >= 0x20000 && c <= 0x3FFFF);
}
// Scripts without spaces between words: their lines are broken between letters.
bool HasNoSpaces(char32_t c) {
  // Consulted when a piece has to be split: a split in these scripts does not count as a broken
  // word, so it causes neither shrinking nor cutting by itself.
  return (c >= 0x0E00 && c <= 0x0EFF) || (c >= 0x1000 && c <= 0x109F) || (c >= 0x1780 && c <= 0x17FF);
}

// Decides both where pieces end and where a row may begin. It must refuse a break in front of a
// blank, so that spaces stay with the word before them and a run of spaces remains one piece.
bool CanBreakBetween(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;
  if (IsBlank(before)) return true;
  // Shortcut for most alphabetic text: "well-known" may break behind its hyphen, "3-4" may not
  // because a digit follows.
  if (before < 0x2000 && after < 0x2000) return before == '-' && IsLetter(after);
  const CharacterKind left = KindOf(before), right = KindOf(after);
  // 0x2011 is the hyphen that forbids a break.
  if (left == CharacterKind::Dash && before != 0x2011) return IsLetter(after);
  if (!IsIdeographic(before) && !IsIdeographic(after)) return false;
  // Small kana, the length mark and the repetition mark belong to the character before them and
  // must not open a line.
  static constexpr std::u32string_view kNeverFirst = U"々ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ";
  const bool clings = right == CharacterKind::OtherPunctuation || right == CharacterKind::ClosingBracket ||
                      right == CharacterKind::ClosingQuote || right == CharacterKind::NonSpacingMark ||
                      kNeverFirst.find(after) != std::u32string_view::npos;
  return !clings && left != CharacterKind::OpeningBracket && left != CharacterKind::OpeningQuote;
}

// The directions of a paragraph's characters, as levels: odd ones run from right to left. Returns its own.
uint8_t FindLevels(std::span<const char32_t> characters, std::vector<FriBidiLevel>& levels) {
  levels.assign(characters.size(), 0);
  // Right-to-left scripts begin at 0x590, so text wholly below it needs no analysis. An empty
  // paragraph also returns here, before FriBidi is called with nothing.
  if (std::none_of(characters.begin(), characters.end(), [](char32_t c) { return c >= 0x590; })) return 0;
  const std::vector<FriBidiChar> text(characters.begin(), characters.end());
  const auto count = FriBidiStrIndex(text.size());
  std::vector<FriBidiCharType> types(text.size());
  std::vector<FriBidiBracketType> brackets(text.size());
  fribidi_get_bidi_types(text.data(), count, types.data());
  fribidi_get_bracket_types(text.data(), count, types.data(), brackets.data());
  // A neutral start lets FriBidi take the direction from the first strongly directed character and
  // write it back here.
  FriBidiParType direction = FRIBIDI_PAR_ON;
  const FriBidiLevel found =
      fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data());
  // FriBidi returns the highest level plus one, or 0 when it fails; a failure counts as left to
  // right.
  return found != 0 && FRIBIDI_IS_RTL(direction) ? 1 : 0;
}

Color WithTone(Color color, Tone tone) {
  if (tone == Tone::White) return kWhite.WithAlpha(color.a);
  if (tone == Tone::Normal) return color;
  // The weights add up to 1, so white stays white, while pure red becomes a grey of 0.3.
  const float grey = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
  return {grey, grey, grey, color.a};
}

// The least width that suits, to within a step. The larger one of these two does, the smaller one need not.
float LeastWidth(float tooNarrow, float enough, float step, const auto& suits) {
  while (enough - tooNarrow > step) {
    const float middle = (tooNarrow + enough) / 2;
    (suits(middle) ? enough : tooNarrow) = middle;
  }
  return enough;
}

}  // namespace

// ---- From text to pieces ----

void TextLayout::Set(std::string_view next, const TextStyle& nextStyle) {
  // Makes it cheap to set the same text again: the layout and its fit survive. The check for spans
  // lets the very first call through even if the text is empty.
  if (!spans.empty() && next == text && nextStyle == style) return;
  text = next;
  style = nextStyle;
  if (style.richText) {
    shown = ReadTags(text, style, spans);
  } else {
    shown = text;
    // Plain text is a single span in which shown and source positions agree, so SourceOf gives
    // back what it is given.
    spans.assign(1, {0, 0, style.size, style.color, style.bold});
  }
  // Both remembered sizes belong to the old text. Without clearing fitted, Fit would return early
  // for an unchanged box and the text would stay unplaced; with inks empty, Draw does nothing
  // until then.
  preferred.reset();
  fitted.reset();
  lines.clear();
  letters.clear();
  inks.clear();
  Shape();
}

void TextLayout::Shape() {
  pieces.clear();
  glyphs.clear();
  std::vector<char32_t> characters;
  std::vector<uint32_t> starts;
  characters.reserve(shown.size());
  starts.reserve(shown.size() + 1);
  for (const auto& [character, bytes] : Characters(shown)) {
    characters.push_back(character);
    starts.push_back(uint32_t(bytes.data() - shown.data()));
  }
  // One entry more than there are characters, so that starts[end] is valid as the end of the last
  // piece.
  starts.push_back(uint32_t(shown.size()));
  for (size_t from = 0; from < characters.size();) {
    const size_t end = size_t(std::find_if(characters.begin() + long(from), characters.end(), IsNewLine) -
                              characters.begin());
    ShapeParagraph(std::span(characters).subspan(from, end - from), &starts[from]);
    // A line break gets a piece of its own, which BreakLines puts at the end of the row that it
    // closes.
    if (end < characters.size()) AddPiece(PieceKind::NewLine, starts[end], starts[end + 1], 0);
    from = end + 1;
  }
}

void TextLayout::ShapeParagraph(std::span<const char32_t> characters, const uint32_t* starts) {
  std::vector<FriBidiLevel> levels;
  const uint8_t lineLevel = FindLevels(characters, levels);
  const size_t firstPiece = pieces.size();
  // From here on the span moves along with `end`, so it is already the right one when the next
  // piece begins.
  size_t span = SpanAt(starts[0]);
  for (size_t i = 0; i < characters.size();) {
    const bool blank = IsBlank(characters[i]), bold = spans[span].bold;
    bool ends = false;
    size_t end = i + 1;
    for (; end < characters.size(); ++end) {
      while (span + 1 < spans.size() && spans[span + 1].start <= starts[end]) {
        // Bold letters come from another shaping run and a blank box must stand alone, so both end
        // the piece. A change of size or colour does not: the letters are still shaped together,
        // and AddPiece finds the span of each glyph.
        ends |= spans[span].box != Vec2{} || spans[span + 1].box != Vec2{} || spans[span + 1].bold != bold;
        ++span;
      }
      if (ends || levels[end] != levels[i] || IsBlank(characters[end]) != blank ||
          CanBreakBetween(characters[end - 1], characters[end])) {
        break;
      }
    }
    AddPiece(blank ? PieceKind::Space : PieceKind::Word, starts[i], starts[end], uint8_t(levels[i]));
    // False where a piece begins merely because the weight or the direction changes: in
    // "un<b>done</b>" the second piece must not start a line by itself.
    pieces.back().canBegin = i == 0 || CanBreakBetween(characters[i - 1], characters[i]);
    i = end;
  }
  for (size_t i = firstPiece; i < pieces.size(); ++i) pieces[i].lineLevel = lineLevel;
}

void TextLayout::AddPiece(PieceKind kind, uint32_t from, uint32_t to, uint8_t level) {
  Piece piece{kind, false, level, 0, from, to, uint32_t(glyphs.size())};
  size_t span = SpanAt(from);
  piece.size = spans[span].size;
  // Finds the span of each glyph by walking from the last one found. It walks both ways because
  // the glyphs of right-to-left text come with falling positions. Advances arrive for size 1 and
  // are scaled here.
  const auto add = [&](const ShapedGlyph& glyph, uint32_t at) {
    while (span + 1 < spans.size() && spans[span + 1].start <= at) ++span;
    while (spans[span].start > at) --span;
    const float size = spans[span].size;
    glyphs.push_back(
        {glyph.glyph, glyph.font, uint16_t(span), at, glyph.advance * size, glyph.offset * size});
    piece.width += glyph.advance * size;
    piece.size = std::max(piece.size, size);
  };
  const std::string_view part = std::string_view(shown).substr(from, to - from);
  Fonts& fonts = The<Fonts>();
  if (kind == PieceKind::Space) {
    for (const auto& [character, bytes] : Characters(part)) {
      // Control characters take no room, except that a tab is shaped as one space.
      if (IsControl(character) && character != '\t') continue;
      for (const ShapedGlyph& glyph : fonts.Shape(character == '\t' ? " " : bytes, spans[span].bold, false)) {
        add(glyph, uint32_t(bytes.data() - shown.data()));
      }
    }
    // Spaces were added in reading order, but glyphs of an odd level are kept from left to right
    // as they are seen, which SplitPiece relies on.
    if (level % 2 != 0) std::reverse(glyphs.begin() + piece.firstGlyph, glyphs.end());
  } else if (kind == PieceKind::Word && spans[span].box != Vec2{}) {
    // The box's width is given in multiples of the text size, as an advance is. The missing font
    // keeps PlacePiece from making ink of it.
    add({kNoFont, kBoxCharacter, 0, spans[span].box.x, {}}, from);
  } else if (kind == PieceKind::Word) {
    for (const ShapedGlyph& glyph : fonts.Shape(part, spans[span].bold, level % 2 != 0)) {
      // The shaper counts from the start of the part; all stored positions count from the start of
      // the shown text.
      add(glyph, from + glyph.from);
    }
  }
  piece.lastGlyph = uint32_t(glyphs.size());
  pieces.push_back(piece);
}

size_t TextLayout::SpanAt(uint32_t from) const {
  if (spans.size() == 1) return 0;
  // Finds the last span that starts at or before the position: with starts 0, 5 and 9, position 5
  // gives span 1. Searching from the second span keeps the result from falling below 0.
  auto next = std::upper_bound(spans.begin() + 1, spans.end(), from,
                               [](uint32_t at, const TextSpan& span) { return at < span.start; });
  return size_t(next - spans.begin()) - 1;
}

size_t TextLayout::SourceOf(uint32_t from) const {
  const TextSpan& span = spans[SpanAt(from)];
  return span.source + (from - span.start);
}

// ---- From pieces to lines ----

void TextLayout::BreakLines(float width) {
  rows.clear();
  brokeWord = false;
  // `start` is the first piece of the current row, `candidate` the latest piece at which the next
  // row could begin.
  size_t start = 0, candidate = 0;
  float used = 0;
  const auto end = [&](size_t last) {
    rows.push_back({start, last});
    Trim(rows.back());
    start = candidate = last;
    used = 0;
  };
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (pieces[i].kind == PieceKind::NewLine) {
      end(i + 1);
      continue;
    }
    if (pieces[i].canBegin) candidate = i;
    // Spaces are not tested and may hang over the edge; Trim leaves them out of the row's width.
    if (pieces[i].kind == PieceKind::Word && used + pieces[i].width > width + kTolerance) {
      // Goes back to the last possible break and lays out the pieces from there again. As that
      // piece is then the start of its row, the next overflow cannot come back to the same place.
      if (candidate > start) {
        i = candidate - 1;
        end(candidate);
        continue;
      }
      const Characters rest(std::string_view(shown).substr(pieces[i].from));
      brokeWord |= !HasNoSpaces(rest.begin()->character);
      // The first piece of a row must give at least one letter even if that is too wide, or the
      // loop would not advance.
      if (!SplitPiece(i, width - used, i == start)) {
        // Not one letter has room, so the row ends before this piece, which is tried again at the
        // start of the next. The remainder of a split word also gets its new row this way.
        end(i--);
        continue;
      }
    }
    used += pieces[i].width;
  }
  // Adds a last row even if it is empty, as for an empty text or one that ends in a line break.
  // Fits, Cut and Fit rely on there being at least one row.
  end(pieces.size());
}

// Leaves as many letters in the piece as have room and puts the others behind it. False when none has room.
bool TextLayout::SplitPiece(size_t at, float room, bool force) {
  Piece& piece = pieces[at];
  const bool backwards = piece.level % 2 != 0;
  const uint32_t count = piece.lastGlyph - piece.firstGlyph;
  // Counts glyphs in reading order, which for right-to-left pieces means from the last stored one
  // backwards.
  const auto glyph = [&](uint32_t i) {
    return glyphs[backwards ? piece.lastGlyph - 1 - i : piece.firstGlyph + i];
  };
  uint32_t kept = 0;
  float width = 0;
  while (kept < count) {
    uint32_t end = kept;
    float letter = 0;
    // Glyphs with the same position form one letter, such as a base with its accent, and must not
    // be parted.
    for (; end < count && glyph(end).from == glyph(kept).from; ++end) letter += glyph(end).advance;
    if (width + letter > room + kTolerance && !(force && kept == 0)) break;
    width += letter;
    kept = end;
  }
  // If every letter fits, the piece stays whole and nothing is inserted. With three letters of
  // width 10 and room for 25, two stay and one moves on.
  if (kept == 0 || kept == count) return kept != 0;
  Piece rest = piece;
  rest.canBegin = false;
  rest.from = piece.to = glyph(kept).from;
  rest.width = piece.width - width;
  piece.width = width;
  if (backwards) {
    // The first letters read are the last ones stored: of glyphs 10 to 15 with two kept, the piece
    // takes 14 and 15 and the rest takes 10 to 13.
    rest.lastGlyph = piece.firstGlyph = piece.lastGlyph - kept;
  } else {
    rest.firstGlyph = piece.lastGlyph = piece.firstGlyph + kept;
  }
  // This shifts the numbers of all later pieces and may move the array, so `piece` must not be
  // used afterwards. CutRow corrects the rows behind its own.
  pieces.insert(pieces.begin() + long(at) + 1, rest);
  return true;
}

void TextLayout::Trim(Row& row) const {
  float width = 0;
  row.width = row.size = 0;
  for (size_t i = row.first; i < row.last; ++i) {
    width += pieces[i].width;
    // The width reaches to the end of the last word, so spaces behind it do not affect alignment
    // or fit.
    if (pieces[i].kind == PieceKind::Word) row.width = width;
    row.size = std::max(row.size, pieces[i].size);
  }
  // A row without pieces still needs a height, for its caret and for the rows below.
  if (row.size == 0) row.size = style.size;
}

float TextLayout::RowHeight(const Row& row) const {
  return row.size * The<Fonts>().LineHeight() * style.lineSpacing;
}

float TextLayout::Height() const {
  return std::accumulate(rows.begin(), rows.end(), 0.0f,
                         [&](float sum, const Row& row) { return sum + RowHeight(row); });
}

Vec2 TextLayout::PreferredSize(float maxWidth) {
  // Remembers the answer for one width. A width of 0 or less means that there is no limit.
  if (preferred && preferred->first == maxWidth) return preferred->second;
  BreakLines(style.wrap && maxWidth > 0 ? maxWidth : kUnlimited);
  Vec2 size{0, Height()};
  for (const Row& row : rows) size.x = std::max(size.x, row.width);
  preferred = {maxWidth, size};
  return size;
}

// ---- Into the box ----

void TextLayout::Fit(Vec2 box) {
  // Written so that NaN becomes 0 too; otherwise the comparison with fitted would fail each time
  // and the text be laid out anew.
  box = {box.x > 0 ? box.x : 0, box.y > 0 ? box.y : 0};
  if (spans.empty() || fitted == box) return;
  fitted = box;
  // A side of length 0 has not been laid out yet.
  const Vec2 room{box.x > 0 ? box.x : kUnlimited, box.y > 0 ? box.y : kUnlimited};
  zoom = 1;
  isCut = false;
  BreakLines(style.wrap ? room.x : kUnlimited);
  // Shrinking comes first. If even the smallest size does not fit, the cut below applies to that
  // size.
  if (style.overflow == Overflow::Shrink && !Fits(room)) Shrink(room);
  // Of so short a text an ellipsis would leave nothing to read.
  const bool staysWhole = style.overflow == Overflow::Cut && Utf16Length(shown) <= kLongestUncut;
  if (style.overflow != Overflow::Run && !staysWhole && !Fits(room)) Cut(room);
  // The lines of a centred text become about equally long, and so do those of any other whose last one would
  // be short, so that no word is left alone there. What runs on, like a message in a chat, does not.
  const bool isWhole = !isCut && !brokeWord;
  const auto endsShort = [this] {
    // A last row that follows a line break is a paragraph of its own and may be short. The row
    // before it exists because the caller checks for more than one.
    const bool isParagraph = pieces[rows.back().first - 1].kind == PieceKind::NewLine;
    return !isParagraph && rows.back().width < rows.front().width / 2;
  };
  const bool isUneven = rows.size() > 1 &&
                        (style.align == Align::Center || (style.overflow == Overflow::Shrink && endsShort()));
  if (isUneven && style.wrap && box.x > 0 && isWhole) {
    // Anything narrower would break the widest piece, so this is a lower bound that needs no trial
    // of its own.
    const float widest = std::ranges::max_element(pieces, {}, &Piece::width)->width;
    // The search keeps the number of rows, and so the height that already fits. The outer call
    // lays the rows out again at the width found, since the last trial may have left others.
    BreakLines(LeastWidth(widest, room.x / zoom, style.size / 4, [this, count = rows.size()](float width) {
      BreakLines(width);
      return rows.size() == count && !brokeWord;
    }));
  }
  Place(box);
}

bool TextLayout::Fits(Vec2 box) const {
  // Counting a broken word as a failure makes Shrink go on until words stay whole.
  if (brokeWord) return false;
  // The air above and below a text may lie outside.
  if ((Height() - RowHeight(rows[0]) + rows[0].size) * zoom > box.y + kTolerance) return false;
  return std::all_of(rows.begin(), rows.end(),
                     [&](const Row& row) { return row.width * zoom <= box.x + kTolerance; });
}

// Whole steps, so that texts of different lengths share the pictures of their letters.
void TextLayout::Shrink(Vec2 box) {
  const auto tryStep = [&](int step) {
    // Steps are whole units below the style's size, and the last one stops at shrinkTo: from 20
    // down to 12.5 there are 8 steps, the eighth giving 12.5 instead of 12.
    zoom = std::max(style.shrinkTo, style.size - float(step)) / style.size;
    // Pieces are measured before zoom, so the box is enlarged instead of the pieces being made
    // smaller.
    BreakLines(style.wrap ? box.x / zoom : kUnlimited);
    return Fits(box);
  };
  int low = 1, high = int(std::ceil(style.size - style.shrinkTo));
  if (high < low) return;
  // Looks for the fewest steps that fit, assuming that a smaller text fits wherever a larger one
  // does.
  while (low < high) {
    const int middle = (low + high) / 2;
    tryStep(middle) ? high = middle : low = middle + 1;
  }
  // Repeats the chosen step, because zoom and rows are still those of the last trial. If nothing
  // fitted, this leaves the smallest size.
  tryStep(high);
}

void TextLayout::Cut(Vec2 box) {
  // One row is kept however low the box is. Heights are added up as in Fits, with the first row
  // counted by its letters.
  size_t count = 1;
  for (float height = rows[0].size; count < rows.size(); ++count) {
    height += RowHeight(rows[count]);
    if (height * zoom > box.y + kTolerance) break;
  }
  const bool more = count < rows.size();
  rows.resize(count);
  for (size_t i = 0; i < count; ++i) {
    // The last row kept gets an ellipsis even if it is narrow enough, to show that rows below it
    // were dropped.
    if (rows[i].width * zoom > box.x + kTolerance || (more && i + 1 == count)) CutRow(i, box.x / zoom);
  }
}

void TextLayout::CutRow(size_t index, float width) {
  Row& row = rows[index];
  float ellipsis = 0;
  // Must be measured with the weight and size that PlaceRow uses to draw it.
  for (const ShapedGlyph& glyph : The<Fonts>().Shape(kEllipsis, style.bold, false)) {
    ellipsis += glyph.advance * row.size;
  }
  float used = 0;
  size_t end = row.first;
  while (end < row.last && pieces[end].kind != PieceKind::NewLine &&
         used + pieces[end].width + ellipsis <= width) {
    used += pieces[end++].width;
  }
  const size_t before = pieces.size();
  const bool inWord = end < row.last && pieces[end].kind == PieceKind::Word;
  // Adds as many letters of the next word as still have room beside the ellipsis. Without force
  // this may be none, and a very narrow row then shows the ellipsis alone.
  if (inWord && SplitPiece(end, width - used - ellipsis, false)) ++end;
  for (size_t i = index + 1; i < rows.size(); ++i) {
    rows[i].first += pieces.size() - before;
    rows[i].last += pieces.size() - before;
  }
  while (end > row.first && pieces[end - 1].kind == PieceKind::Space) --end;
  row.last = end;
  // Trim takes the size from the pieces that remain, but the ellipsis was measured with the old
  // one, which may be larger.
  const float size = row.size;
  Trim(row);
  row.size = size;
  row.width += ellipsis;
  row.endsCut = isCut = true;
}

void TextLayout::Place(Vec2 box) {
  lines.clear();
  letters.clear();
  inks.clear();
  // Marks the quads as out of date, since they belong to the previous inks.
  edition = 0;
  const float height = Height() * zoom;
  // Heights count upwards from the bottom of the box, and rows are placed downwards from this
  // edge. In a box of 100, a text of 40 begins at 100, 40 or 70.
  float top = style.vertical == VerticalAlign::Top      ? box.y
              : style.vertical == VerticalAlign::Bottom ? height
                                                        : (box.y + height) / 2;
  for (const Row& row : rows) {
    PlaceRow(row, box, top);
    top -= RowHeight(row) * zoom;
  }
}

void TextLayout::PlaceRow(const Row& row, Vec2 box, float top) {
  const Fonts& fonts = The<Fonts>();
  const float height = RowHeight(row) * zoom, width = row.width * zoom;
  const float left =
      style.align == Align::Left ? 0 : (box.x - width) * (style.align == Align::Center ? 0.5f : 1.0f);
  Line line;
  line.area = {left, top - height, width, height};
  // Capitals stand in the middle of the line.
  line.baseline = top - height / 2 - fonts.CapitalHeight() * row.size * zoom / 2;
  line.firstLetter = letters.size();
  line.rightToLeft = row.first < row.last && pieces[row.first].lineLevel != 0;

  size_t end = row.last;
  // The line break is left out, so that a caret at the end of the line stands before it.
  if (end > row.first && pieces[end - 1].kind == PieceKind::NewLine) --end;
  // An empty last row has no piece to ask and stands at the end of the source.
  line.from = row.first < pieces.size() ? SourceOf(pieces[row.first].from) : text.size();
  line.to = end > row.first ? SourceOf(pieces[end - 1].to) : line.from;

  float pen = left;
  const auto placeEllipsis = [&] {
    // The ellipsis takes its colour from the last piece kept.
    const size_t span = end > row.first ? SpanAt(pieces[end - 1].from) : 0;
    for (const ShapedGlyph& glyph : The<Fonts>().Shape(kEllipsis, style.bold, false)) {
      inks.push_back({glyph.glyph, glyph.font, uint16_t(span), {pen, line.baseline}, row.size * zoom});
      pen += glyph.advance * row.size * zoom;
    }
  };
  // The end of a right-to-left line is at its left, so the ellipsis is placed before the pieces
  // there and behind them otherwise.
  if (line.rightToLeft && row.endsCut) placeEllipsis();
  if (line.rightToLeft && !row.endsCut) {  // the spaces at its end hang over
    // Moves the pen left by the width of the trailing spaces, which come first from the left but
    // are not part of the row's width. The words then begin at `left`.
    for (size_t i = row.first; i < end; ++i) pen -= pieces[i].width * zoom;
    pen += width;
  }
  for (size_t piece : VisualOrder(row.first, end)) PlacePiece(pieces[piece], line, pen);
  if (!line.rightToLeft && row.endsCut) placeEllipsis();
  line.letterCount = letters.size() - line.firstLetter;
  lines.push_back(line);
}

// From left to right. Every stretch of a level is turned around, from the highest level down.
std::vector<size_t> TextLayout::VisualOrder(size_t first, size_t end) const {
  std::vector<size_t> order(end - first);
  std::iota(order.begin(), order.end(), first);
  size_t lastWord = end;  // the spaces behind it go with the line
  while (lastWord > first && pieces[lastWord - 1].kind == PieceKind::Space) --lastWord;
  // Trailing spaces take the level of the paragraph, so they end up at the end of the line
  // whatever the last word's direction.
  const auto levelOf = [&](size_t i) { return i < lastWord ? pieces[i].level : pieces[i].lineLevel; };
  uint8_t highest = 0;
  for (size_t i : order) highest = std::max(highest, levelOf(i));
  // Pieces with levels 0, 1, 2, 1 come out in the order 0, 3, 2, 1. Glyphs inside a piece are
  // already in visual order and are not turned.
  for (uint8_t level = highest; level > 0; --level) {
    const auto turns = [&](size_t i) { return levelOf(i) >= level; };
    for (auto at = order.begin(); at != order.end();) {
      const auto from = std::find_if(at, order.end(), turns);
      at = std::find_if_not(from, order.end(), turns);
      std::reverse(from, at);
    }
  }
  return order;
}

void TextLayout::PlacePiece(const Piece& piece, const Line& line, float& pen) {
  for (uint32_t i = piece.firstGlyph; i < piece.lastGlyph; ++i) {
    const Glyph& glyph = glyphs[i];
    const float advance = glyph.advance * zoom;
    // Spaces and blank boxes get a letter, for carets and BlankBox, but no ink.
    const bool visible = piece.kind == PieceKind::Word && glyph.font != kNoFont;
    // Further glyphs of the same letter widen its area, so a caret cannot land between them.
    if (i > piece.firstGlyph && glyphs[i - 1].from == glyph.from) {
      letters.back().area.width += advance;
    } else {
      const Rect area{pen, line.area.y, advance, line.area.height};
      letters.push_back({SourceOf(glyph.from), area, visible, piece.level % 2 != 0});
    }
    if (visible) {
      const Vec2 at = Vec2{pen, line.baseline} + glyph.offset * zoom;
      inks.push_back({glyph.number, glyph.font, glyph.span, at, spans[glyph.span].size * zoom});
    }
    pen += advance;
  }
}

std::optional<Rect> TextLayout::BlankBox(size_t number) const {
  for (const TextSpan& span : spans) {
    // Counts down at spans with a box and passes over the others; the search goes on with the box
    // at which the count is 0.
    if (span.box == Vec2{} || number-- > 0) continue;
    for (const Line& line : lines) {
      for (size_t i = line.firstLetter; i < line.firstLetter + line.letterCount; ++i) {
        // A box is found again by its source position. If its letter was cut away there is no
        // match and the result is empty.
        if (letters[i].index != span.source) continue;
        const float size = span.size * zoom, height = span.box.y * size;
        const float middle = line.baseline + The<Fonts>().CapitalHeight() * size / 2;
        return Rect{letters[i].area.x, middle - height / 2, letters[i].area.width, height};
      }
    }
    break;
  }
  return std::nullopt;
}

// ---- Carets ----

Rect TextLayout::CaretAt(size_t index) const {
  if (lines.empty()) return {};
  const Line* line = &lines[0];
  for (const Line& each : lines) {
    // The last line that begins at or before the index wins, so an index where a line wraps
    // belongs to the start of the next one.
    if (each.from <= index) line = &each;
  }
  const Letter* nearest = nullptr;  // the last one that does not begin behind the caret
  for (size_t i = line->firstLetter; i < line->firstLetter + line->letterCount; ++i) {
    if (letters[i].index <= index && (!nearest || letters[i].index > nearest->index)) nearest = &letters[i];
  }
  float x = line->area.x;
  if (nearest) {
    // A caret on the letter's own index stands at its leading edge, one behind it at its trailing
    // edge. These are left and right in ordinary text and change sides in right-to-left text.
    const bool atItsRight = nearest->rightToLeft == (nearest->index == index);
    x = nearest->area.x + (atItsRight ? nearest->area.width : 0);
  }
  return {x, line->area.y, 0, line->area.height};
}

size_t TextLayout::IndexAt(Vec2 point) const {
  if (lines.empty()) return 0;
  size_t number = 0;
  while (number + 1 < lines.size() && point.y < lines[number].area.y) ++number;
  const Line& line = lines[number];
  size_t nearest = line.to;
  float distance = kUnlimited;
  // A line that goes on in the next one has its last place before its last space.
  const bool goesOn = number + 1 < lines.size() && lines[number + 1].from == line.to;
  if (!goesOn) distance = std::abs(CaretAt(line.to).x - point.x);
  for (size_t i = line.firstLetter; i < line.firstLetter + line.letterCount; ++i) {
    const Rect& area = letters[i].area;
    // Measures to the leading edge, where CaretAt would put the caret for this letter.
    const float away = std::abs(area.x + (letters[i].rightToLeft ? area.width : 0) - point.x);
    if (away < distance) {
      distance = away;
      nearest = letters[i].index;
    }
  }
  return nearest;
}

// ---- Drawing ----

void TextLayout::MakeQuads() {
  Fonts& fonts = The<Fonts>();
  // Noted before any picture is requested: should the edition change meanwhile, the next Draw
  // builds the quads again.
  edition = fonts.Edition();
  pixelsPerUnit = The<Sprites>().Scale();
  quads.clear();
  const auto add = [&](const Ink& ink, float outline, Color color) {
    if (color.a <= 0) return;
    // Letters stand on whole pixels to be sharp, small ones also between two of them to be spaced evenly.
    const float size = ink.size * pixelsPerUnit, steps = size < kSmall ? 2 : 1;
    const float x = std::floor(ink.pen.x * pixelsPerUnit * steps + 0.5f) / steps;
    const float y = std::round(ink.pen.y * pixelsPerUnit);
    const GlyphPicture& picture =
        fonts.Picture(ink.font, ink.number,
                      {size, x - std::floor(x), outline * size, outline > 0 ? style.outlineBelow * size : 0,
                       spans[ink.span].italic});
    const Region& region = picture.region;
    if (!region.texture) return;
    const Vec2 low = Vec2{std::floor(x), y} + picture.corner * picture.zoom;
    const Vec2 high = low + Vec2{float(region.width), float(region.height)} * picture.zoom;
    const Vec2 whole{1 / float(region.texture->Width()), 1 / float(region.texture->Height())};
    const Vec2 from = Vec2{float(region.x), float(region.y)} * whole;
    const Vec2 to = Vec2{float(region.x + region.width), float(region.y + region.height)} * whole;
    quads.push_back({region.texture,
                     {{low, {low.x, high.y}, high, {high.x, low.y}}},
                     {{{from.x, to.y}, from, {to.x, from.y}, to}},
                     picture.hasColors ? kWhite.WithAlpha(color.a) : color});
  };
  // All outlines come before all letters, so that no outline covers the letter next to it.
  if (style.outline > 0) {
    for (const Ink& ink : inks) {
      add(ink, style.outline, style.outlineColor.WithAlpha(style.outlineColor.a * spans[ink.span].color.a));
    }
  }
  for (const Ink& ink : inks) add(ink, 0, spans[ink.span].color);
}

void TextLayout::Draw(DrawList& list, const Affine& toTarget, Color tint, Material material) {
  if (inks.empty() || tint.a <= 0) return;
  if (edition != The<Fonts>().Edition()) MakeQuads();
  // Quads are stored in pixels, so the scale is taken out again before the transform to the
  // target.
  const float k = 1 / pixelsPerUnit;
  Affine place{toTarget.xx * k, toTarget.xy * k, toTarget.yx * k, toTarget.yy * k, toTarget.dx, toTarget.dy};
  // True if one quad pixel covers one target pixel, upright, with the target's y running down.
  // Rounding the shift then keeps the letters on whole pixels; under other transforms it would
  // make moving text jump.
  const bool asLaidOut = std::abs(place.xx - 1) < 1e-3f && std::abs(place.yy + 1) < 1e-3f &&
                         std::abs(place.xy) + std::abs(place.yx) < 1e-3f;
  if (asLaidOut) place = {1, 0, 0, -1, std::round(place.dx), std::round(place.dy)};

  static constexpr int kTriangles[] = {0, 1, 2, 0, 2, 3};
  // Joins neighbouring quads of one texture into a single call. Quads are not sorted by texture,
  // because outlines must stay below letters.
  for (size_t i = 0; i < quads.size();) {
    const std::shared_ptr<Texture>& texture = quads[i].texture;
    corners.clear();
    triangles.clear();
    Color last = quads[i].color;
    uint32_t packed = PackColor(WithTone(last * tint, material.tone));
    for (; i < quads.size() && quads[i].texture == texture; ++i) {
      const Quad& quad = quads[i];
      // The packed colour is reused until the colour changes, which saves toning and packing it
      // for each letter.
      if (!(quad.color == last)) packed = PackColor(WithTone((last = quad.color) * tint, material.tone));
      for (int triangle : kTriangles) triangles.push_back(int(corners.size()) + triangle);
      for (size_t c = 0; c < 4; ++c) corners.push_back({place.Apply(quad.corners[c]), packed, quad.uvs[c]});
    }
    list.Add(texture, material, corners, triangles);
  }
}

}  // namespace engine
