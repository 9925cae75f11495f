#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/rich_text.h"
#include "engine/render/text_style.h"

namespace engine {

// A text set in a box. Texts of any script and direction; what has not changed costs nothing.
//
//   layout.Set("Green Valley", *The<TextStyles>().Find("title"));
//   Vec2 size = layout.PreferredSize();
//   layout.Fit({300, 60});
//   layout.Draw(list, toTarget);
//
// Points and areas are in box coordinates: the lower left corner is (0, 0), y goes up. Places in the text
// count its bytes, tags included.
class TextLayout {
 public:
  static constexpr float kUnlimited = std::numeric_limits<float>::infinity();

  struct Letter {
    size_t index = 0;        // where it begins in the text
    Rect area;               // as high as its line
    bool isVisible = false;  // neither white space nor a blank box
    bool rightToLeft = false;
  };
  struct Line {
    size_t from = 0, to = 0;  // its part of the text
    float baseline = 0;
    Rect area;
    size_t firstLetter = 0, letterCount = 0;
    bool rightToLeft = false;
  };

  void Set(std::string_view text, const TextStyle& style);
  const std::string& Text() const { return text; }
  const TextStyle& Style() const { return style; }

  // How large it is at its full size, when lines may be this wide.
  Vec2 PreferredSize(float maxWidth = kUnlimited);

  // Everything below is about the last fitting.
  void Fit(Vec2 box);
  bool IsCut() const { return isCut; }              // with an ellipsis, because it did not fit
  float Size() const { return style.size * zoom; }  // after shrinking
  const std::vector<Line>& Lines() const { return lines; }
  const std::vector<Letter>& Letters() const { return letters; }  // line by line, each from left to right
  // Where the blank box with this number stands; none when it was cut off.
  std::optional<Rect> BlankBox(size_t number) const;

  // For input fields: a line without width, and the place in the text that is nearest to a point.
  Rect CaretAt(size_t index) const;
  size_t IndexAt(Vec2 point) const;

  void Draw(DrawList& list, const Affine& toTarget, Color tint = kWhite, Material material = {});

 private:
  enum class PieceKind : uint8_t { Word, Space, NewLine };
  // What lines are made of: words, and what stands between them.
  struct Piece {
    PieceKind kind = PieceKind::Word;
    bool canBegin = false;             // whether a line may begin with it
    uint8_t level = 0, lineLevel = 0;  // odd: from right to left
    uint32_t from = 0, to = 0;         // bytes of the shown text
    uint32_t firstGlyph = 0, lastGlyph = 0;
    float width = 0, size = 0;
  };
  struct Glyph {
    uint32_t number = 0;
    uint16_t font = 0, span = 0;
    uint32_t from = 0;
    float advance = 0;
    Vec2 offset;
  };
  struct Row {
    size_t first = 0, last = 0;  // pieces
    float width = 0, size = 0;   // without the spaces at its end
    bool endsCut = false;
  };
  struct Ink {  // a glyph in its place
    uint32_t number;
    uint16_t font, span;
    Vec2 pen;
    float size;
  };
  struct Quad {  // its picture, in pixels from the corner of the box
    std::shared_ptr<Texture> texture;
    std::array<Vec2, 4> corners, uvs;
    Color color;
  };

  void Shape();
  void ShapeParagraph(std::span<const char32_t> characters, const uint32_t* starts);
  void AddPiece(PieceKind kind, uint32_t from, uint32_t to, uint8_t level);
  void BreakLines(float width);
  bool SplitPiece(size_t piece, float room, bool force);
  void Trim(Row& row) const;
  float RowHeight(const Row& row) const;
  float Height() const;
  bool Fits(Vec2 box) const;
  void Shrink(Vec2 box);
  void Cut(Vec2 box);
  void CutRow(size_t row, float width);
  void Place(Vec2 box);
  void PlaceRow(const Row& row, Vec2 box, float top);
  std::vector<size_t> VisualOrder(size_t first, size_t end) const;
  void PlacePiece(const Piece& piece, const Line& line, float& pen);
  size_t SpanAt(uint32_t from) const;
  size_t SourceOf(uint32_t from) const;
  void MakeQuads();

  std::string text, shown;  // with its tags and without
  TextStyle style;
  std::vector<TextSpan> spans;
  std::vector<Piece> pieces;
  std::vector<Glyph> glyphs;
  std::vector<Row> rows;
  bool brokeWord = false;

  std::optional<std::pair<float, Vec2>> preferred;
  std::optional<Vec2> fitted;
  float zoom = 1;
  bool isCut = false;
  std::vector<Line> lines;
  std::vector<Letter> letters;
  std::vector<Ink> inks;
  std::vector<Quad> quads;
  uint32_t edition = 0;  // of the pictures in quads
  float pixelsPerUnit = 1;
  std::vector<Vertex> corners;  // kept between frames for their room
  std::vector<int> triangles;
};

}  // namespace engine
