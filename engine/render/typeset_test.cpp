/*
 * Checks how text is read, broken into lines, ordered, shrunk, cut and drawn, from the lookup of
 * fonts up to pixels on the screen. Layout tests hand a text and the fixture's style to a
 * TextLayout, fit it into a box and look at the lines, letters and carets that result. Drawing
 * tests go on through a DrawList and the window, and measure the screenshot. Most widths come from
 * measuring a sample in the same style, so they follow the fonts instead of fixed numbers. The
 * style has to be complete before a helper is called, as the layout takes it over in Set.
 */
#include "engine/render/typeset.h"

#include <gmock/gmock.h>

#include "engine/core/clock.h"
#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/fonts.h"
#include "engine/render/sprite.h"
#include "engine/render/window.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

// The context is declared first, so it is there before the layout is made and outlives it.
// GoogleTest builds a new fixture for each test, so changes to the style do not reach the next
// one.
struct TextTest : testing::Test {
  Context context;
  TextLayout layout;
  TextStyle style;
  TextTest() { The<Log>().ShowOnConsole(LogLevel::Error); }

  // Measures in a layout of its own, so the fitting that a test is looking at stays. It uses the
  // style as it is at the time of the call: a width taken before a change of size is that of the
  // old size.
  float Width(const std::string& text) {
    TextLayout other;
    other.Set(text, style);
    return other.PreferredSize().x;
  }
  // Cuts the lines out of the source text by their byte ranges, so spaces at the end of a line
  // show up in the result while a line break does not. The layout stays fitted, and tests go on to
  // ask it for Size() or IsCut().
  std::vector<std::string> LinesOf(const std::string& text, Vec2 box) {
    layout.Set(text, style);
    layout.Fit(box);
    std::vector<std::string> lines;
    for (const auto& line : layout.Lines()) lines.push_back(text.substr(line.from, line.to - line.from));
    return lines;
  }
  // The letters of the first line as they stand from left to right.
  std::string Seen(const std::string& text) {
    layout.Set(text, style);
    // Wide enough for the short samples to stay on one line.
    layout.Fit({2000, 100});
    std::string seen;
    // A letter knows just the byte where it begins, so the character is read anew from there. The
    // bytes may point into the temporary substring, which lives until the end of this statement;
    // they must be appended here and not kept.
    for (const auto& letter : layout.Letters()) seen += Characters(text.substr(letter.index)).begin()->bytes;
    return seen;
  }
};

TEST_F(TextTest, LinesEndWhereTheScriptAllowsIt) {
  // With Run the lines are filled one after the other, without the evening out that the next test
  // is about, so the expected lines show nothing but where a break is allowed.
  style.overflow = Overflow::Run;
  style.align = Align::Left;
  struct Case {
    std::string text, fits;  // what just has room in a line
    std::vector<std::string> lines;
  };
  // Where the first line is shorter than what fits, a rule forbids the later break. "deg -" has
  // room, but the minus stays with its 5. "中文字" has room, but "。" may not begin a line and takes
  // "字" down with it. "「" may not end a line.
  const Case cases[] = {
      {"one two three", "one two", {"one two ", "three"}},
      {"one    two", "two", {"one    ", "two"}},
      {"one\ntwo\n", "one two", {"one", "two", ""}},
      {"ab well-known", "ab well-", {"ab well-", "known"}},
      {"deg -5 deg", "deg -", {"deg ", "-5 ", "deg"}},
      {"10\u00A0km away", "10 km", {"10\u00A0km ", "away"}},
      {"abcdefgh", "abc", {"abc", "def", "gh"}},
      {"中文字。中文", "中文字", {"中文", "字。中", "文"}},
      {"xyz 「中」", "xyz 「中", {"xyz ", "「中」"}},
      {"שלום עולם טוב", "שלום עולם", {"שלום עולם ", "טוב"}},
      {"", "a", {""}},
  };
  for (const Case& each : cases) {
    // One unit of slack keeps rounding from deciding the break. Spaces at the end of a line take
    // no room: "one two " fits where "one two" does.
    EXPECT_THAT(LinesOf(each.text, {Width(each.fits) + 1, 500}), ElementsAreArray(each.lines)) << each.text;
  }
}

TEST_F(TextTest, NoWordIsLeftAloneOnTheLastLine) {
  const std::string text = "aaa aaa aaa aaa aaa aaa";
  // Room for five words. Six would break as 5 + 1 and are evened out to 3 + 3; eight break as 5 +
  // 3 and stay so, as three words are company enough. A last word after a written line break stays
  // alone, too.
  const Vec2 box{Width("aaa aaa aaa aaa aaa") + 1, 500};
  EXPECT_THAT(LinesOf(text, box), ElementsAre("aaa aaa aaa ", "aaa aaa aaa"));
  EXPECT_THAT(LinesOf("aaa aaa\naaa", box), ElementsAre("aaa aaa", "aaa"));
  style.align = Align::Left;
  EXPECT_THAT(LinesOf(text, box), ElementsAre("aaa aaa aaa ", "aaa aaa aaa"));
  EXPECT_THAT(LinesOf(text + " aaa aaa", box), ElementsAre("aaa aaa aaa aaa aaa ", "aaa aaa aaa"));
  style.overflow = Overflow::Run;
  EXPECT_THAT(LinesOf(text, box), ElementsAre("aaa aaa aaa aaa aaa ", "aaa"));
}

TEST_F(TextTest, ItFitsIntoWhatItPreferred) {
  for (const char* text :
       {"Green Valley", "12.4k", "Wave 7 of 20, and after that the next one", "لقد ربحت 250 عملة"}) {
    for (float width : {TextLayout::kUnlimited, 160.0f}) {
      layout.Set(text, style);
      const Vec2 size = layout.PreferredSize(width);
      // The box is exactly the preferred size, without slack: if measuring and fitting rounded
      // differently, the text would shrink, be cut or break once more.
      layout.Fit(size);
      EXPECT_EQ(layout.Size(), style.size) << text;
      EXPECT_FALSE(layout.IsCut()) << text;
      EXPECT_LE(size.x, width);
      EXPECT_EQ(layout.Lines().size() > 1, width < Width(text)) << text;
    }
  }
}

// The expected strings hold the characters in the order they are seen, the leftmost first, which
// an editor that reorders such text may show differently. Letters run backwards while the digits
// of 12 keep their order. Brackets appear as the source has them, so the closing one of "(אב)"
// comes first.
TEST_F(TextTest, RightToLeftTextIsOrderedWithItsNumbersAndNames) {
  EXPECT_EQ(Seen("אבג 12 דה"), "הד 12 גבא");
  EXPECT_EQ(Seen("אב Bob גד!"), "!דג Bob בא");
  EXPECT_EQ(Seen("Bob אב 12"), "Bob 12 בא");
  EXPECT_EQ(Seen("(אב)"), ")בא(");
  EXPECT_EQ(Seen("لا"), "ل");  // two letters that are written as one
  // Marks do not count as letters, also when only another font has them.
  EXPECT_EQ(Seen("e\u0301x\u0323\u0302b"), "exb");
}

TEST_F(TextTest, LettersComeFromTheFirstFontThatHasThem) {
  Fonts& fonts = The<Fonts>();
  const auto fontsOf = [&](const char* word, bool rightToLeft) {
    std::vector<uint16_t> found;
    for (const auto& glyph : fonts.Shape(word, true, rightToLeft)) {
      // Counts changes of font, not different fonts: "aไb" gives 3, though both Latin letters may
      // come from the same one.
      if (found.empty() || found.back() != glyph.font) found.push_back(glyph.font);
      // Glyph 0 is what a font shows for a character it lacks.
      EXPECT_NE(glyph.glyph, 0u) << word;
    }
    return found.size();
  };
  EXPECT_EQ(fontsOf("Привет", false), 1u);
  EXPECT_EQ(fontsOf("aไb", false), 3u);
  EXPECT_EQ(fontsOf("سلام", true), 1u);
}

TEST_F(TextTest, EmojiAreWholeAndColouredWhicheverThereAre) {
  Fonts& fonts = The<Fonts>();
  const std::string_view family = "\U0001F468\u200D\U0001F469\u200D\U0001F466";
  // With a colour of skin, the game's own or not; one that a font has in black, too; and others than its own.
  for (const std::string& emoji : std::initializer_list<std::string>{
           "\U0001F600", "\U0001F44D\U0001F3FD", "\U0001F44B\U0001F3FD", "\U0001F3C6", "\u2B50\uFE0F",
           "\U0001F409", "\U0001F1FA\U0001F1E6", std::string(family)}) {
    for (const bool rightToLeft : {false, true}) {
      // The emoji stands between a Hebrew letter of two bytes and a second emoji, so it begins at
      // byte 2 and is the middle glyph in both directions. Glyphs come from left to right: the
      // last emoji is at 2 for left to right and at 0 for right to left. After a first emoji of
      // four bytes it begins at byte 6.
      const auto word = fonts.Shape("א" + emoji + "\u2694\uFE0F", true, rightToLeft);
      ASSERT_EQ(word.size(), 3u) << emoji;
      EXPECT_EQ(word[1].from, 2u) << emoji;
      EXPECT_EQ(word[rightToLeft ? 0 : 2].from, 2 + emoji.size()) << emoji;
      EXPECT_TRUE(fonts.Picture(word[1].font, word[1].glyph, {.size = 30}).hasColors) << emoji;
    }
  }
  EXPECT_EQ(fonts.Shape("\U000F0000\u2694\uFE0F", true, false).at(0).glyph, 0u) << "the empty box";
}

TEST_F(TextTest, ShrinksBeforeItIsCut) {
  style.size = 40;
  style.shrinkTo = 20;
  style.wrap = false;
  const std::string text = "A title that is rather long";
  // Measured at size 40. Room for 0.7 of it asks for size 28, which shrinking can reach. Room for
  // 0.3 would ask for 12, below the limit of 20, so the text stops at 20 and loses its end.
  const float width = Width(text);

  LinesOf(text, {width * 0.7f, 60});
  EXPECT_LT(layout.Size(), 29);
  EXPECT_GE(layout.Size(), 27);
  EXPECT_FALSE(layout.IsCut());

  LinesOf(text, {width * 0.3f, 60});
  EXPECT_EQ(layout.Size(), 20);
  EXPECT_TRUE(layout.IsCut());
  EXPECT_LE(layout.Lines()[0].area.width, width * 0.3f + 0.1f);
  // The cut line must also use its room: cutting far more than needed would fail here.
  EXPECT_GT(layout.Lines()[0].area.width, width * 0.25f);

  style.overflow = Overflow::Run;
  LinesOf(text, {width * 0.3f, 60});
  EXPECT_EQ(layout.Size(), 40);
  EXPECT_FLOAT_EQ(layout.Lines()[0].area.width, width);

  // A word is rather made smaller than torn apart; lines without room go.
  style = {.size = 40, .shrinkTo = 20};
  EXPECT_THAT(LinesOf("Unbreakable", {Width("Unbreakable") * 0.6f, 200}), ElementsAre("Unbreakable"));
  style.overflow = Overflow::Cut;
  EXPECT_EQ(LinesOf("one two three four five six", {Width("one two"), 110}).size(), 2u);
  EXPECT_TRUE(layout.IsCut());

  style.wrap = false;
  // Both words are wider than the room for two letters. The limit counts letters and not bytes, as
  // the four of "Клан" take eight bytes.
  for (const std::string word : {"Клан", "Кланы"}) {
    LinesOf(word, {Width("Кл"), 60});
    EXPECT_EQ(layout.IsCut(), word == "Кланы") << "up to four letters stay";
  }
}

TEST_F(TextTest, Tags) {
  const auto read = [&](std::string_view text) {
    std::vector<TextSpan> spans;
    const std::string shown = ReadTags(text, style, spans);
    std::string out;
    for (size_t i = 0; i < spans.size(); ++i) {
      // A span has no end of its own: it reaches to the start of the next one, or to the end of
      // the shown text. Tags that stand side by side can leave spans without text, which are
      // skipped.
      const size_t end = i + 1 < spans.size() ? spans[i + 1].start : shown.size();
      if (end == spans[i].start) continue;
      out += "[" + shown.substr(spans[i].start, end - spans[i].start);
      // Color and size are written out where they differ from the style, but "thin" whenever a
      // span is not bold, whatever the style says.
      if (!(spans[i].color == style.color)) out += "|" + spans[i].color.ToHex();
      if (spans[i].size != style.size) out += "|" + std::to_string(int(spans[i].size));
      if (!spans[i].bold) out += "|thin";
      if (spans[i].italic) out += "|italic";
      out += "]";
    }
    return out;
  };
  style.bold = false;
  EXPECT_EQ(read("plain"), "[plain|thin]");
  EXPECT_EQ(read("a<b>b</b>c"), "[a|thin][b][c|thin]");
  style.bold = true;
  // Closed crosswise, and in capitals with the rest of their text.
  EXPECT_EQ(read("<color=#FF000080><size=40>a</color>b</size>c"), "[a|FF000080|40][b|40][c]");
  EXPECT_EQ(read("<COLOR=GOLD>A</COLOR><BR><I>B</I>"), "[A|FFC83D][\n][B|italic]");
  // What is no tag stays.
  EXPECT_EQ(read("1 < 2 > 1 <3 <color=nothing>x</b>"), "[1 < 2 > 1 <3 <color=nothing>x]");
  EXPECT_EQ(read("<size=nan>a<size=-1>b<size=>c"), "[<size=nan>a<size=-1>b<size=>c]");
  // Literal text comes back character for character. The new span after each "<" shows in the
  // brackets, though nothing about the look changes.
  EXPECT_EQ(read("<b>" + Literal("<size=99><b</b>") + "</b>"), "[<][size=99><][b<][/b>]");
}

TEST_F(TextTest, BlankBoxesAreWhereTheirPicturesBelong) {
  style.richText = true;
  style.align = Align::Left;
  const std::string text = "ab<color=#00000000><quad width=1 height=0.5></color> c<quad width=2 height=1>";
  layout.Set(text, style);
  layout.Fit({500, 50});
  const auto first = layout.BlankBox(0), second = layout.BlankBox(1);
  ASSERT_TRUE(first && second);
  EXPECT_NEAR(first->x, Width("ab"), 0.5f);
  // A blank box is measured in sizes of the text: width=1 and height=0.5 become 28 by 14 here, and
  // width=2 becomes 56. It is centred on the line, at 25 of 50.
  EXPECT_FLOAT_EQ(first->width, 28);
  EXPECT_FLOAT_EQ(first->height, 14);
  EXPECT_FLOAT_EQ(first->Center().y, 25);
  EXPECT_FLOAT_EQ(second->width, 56);
  EXPECT_FALSE(layout.BlankBox(2));
  style.overflow = Overflow::Cut;
  style.wrap = false;
  layout.Set(text, style);
  // At full size the two boxes take 28 + 56 = 84 of the 100, which leaves too little for the
  // letters, so the second box falls to the cut.
  layout.Fit({100, 50});
  EXPECT_TRUE(layout.BlankBox(0));
  EXPECT_FALSE(layout.BlankBox(1));
}

TEST_F(TextTest, CaretsAndTouchesAgree) {
  style.align = Align::Left;
  style.overflow = Overflow::Run;
  for (const std::string text :
       {"Hello, world", "two\nlines\n", "שלום 12", "wrapped at the end of lines", "é\u0301x"}) {
    layout.Set(text, style);
    layout.Fit({170, 200});
    for (auto [character, bytes] : Characters(text)) {
      // The bytes are a view into the text, so the distance between the pointers is the place that
      // CaretAt expects.
      const size_t index = size_t(bytes.data() - text.data());
      // A mark shares the caret of the letter it sits on, so a point there cannot lead back to the
      // mark's own place.
      if (KindOf(character) == CharacterKind::NonSpacingMark) continue;
      const Rect caret = layout.CaretAt(index);
      EXPECT_EQ(layout.IndexAt(caret.Center()), index) << text;
    }
    // The place behind the last character counts as well; after a final line break it is on an
    // empty line.
    EXPECT_EQ(layout.IndexAt(layout.CaretAt(text.size()).Center()), text.size()) << text;
  }
  layout.Set("", style);
  layout.Fit({170, 50});
  EXPECT_EQ(layout.CaretAt(0).x, 0);
  EXPECT_GT(layout.CaretAt(0).height, 20);
}

TEST_F(TextTest, NothingThatIsWrittenDoesHarm) {
  std::string marks = "a", turns, letters(5000, 'w'), tags(5000, '<'), sizes;
  // Three hundred marks pile up on one letter, and as many overrides and isolates are opened
  // without being closed, far more than the 125 levels that Unicode's bidirectional algorithm
  // allows.
  for (int i = 0; i < 300; ++i)
    marks += "\u0301", turns += "\u202E\u2067אa", sizes += "<size=1e30>a<quad width=1e9>";
  const std::string texts[] = {marks,
                               turns,
                               letters,
                               tags,
                               sizes,
                               "\xFF\xC0\x80\xED\xA0\x80 \xF0\x9F",
                               std::string("a\0b", 3),
                               "\r\n\t\v\u2028\u200B\uFEFF",
                               "\u202E\u0301",
                               "👨‍👩‍👧 \U0010FFFF"};
  for (const std::string& text : texts) {
    for (bool rich : {false, true}) {
      style.richText = rich;
      for (const Vec2 box : {Vec2{100, 50}, Vec2{0, 0}, Vec2{1, 1}, Vec2{-5, std::nanf("")}}) {
        layout.Set(text, style);
        layout.Fit(box);
        DrawList list;
        layout.Draw(list, {1, 0, 0, -1, 0, 100});
        // One check serves both coordinates, since a sum with an infinity or a NaN in it is not
        // finite.
        for (const Vertex& vertex : list.Vertices())
          ASSERT_TRUE(std::isfinite(vertex.position.x + vertex.position.y));
      }
    }
  }
}

struct DrawnTextTest : TextTest {
  // The base class is built first, so its context exists when the window is looked up.
  Window& window = The<Window>();
  DrawnTextTest() { window.Open({200, 100}); }
  Pixels Draw(const std::string& text, Material material = {}) {
    DrawList list;
    layout.Set(text, style);
    layout.Fit({200, 100});
    // Turns the y axis over, as the box counts upwards and the picture downwards: y becomes 100 -
    // y.
    layout.Draw(list, {1, 0, 0, -1, 0, 100}, kWhite, material);
    window.Draw(list);
    return window.Screenshot();
  }
  // The rows and columns that are not black.
  static Rect Drawn(const Pixels& picture) {
    Vec2 low{1e6f, 1e6f}, high;
    for (int y = 0; y < picture.height; ++y) {
      for (int x = 0; x < picture.width; ++x) {
        // Looks at the lowest byte, which is red. White letters, red outlines and yellow faces
        // count from half brightness on, while pure green or blue would be missed.
        if ((picture.At(x, y) & 0xFF) < 128) continue;
        low = {std::min(low.x, float(x)), std::min(low.y, float(y))};
        // The far edge of a pixel is one further than its number, so a single pixel has a width of
        // 1.
        high = {std::max(high.x, float(x + 1)), std::max(high.y, float(y + 1))};
      }
    }
    return Rect::Between(low, high);
  }
};

TEST_F(DrawnTextTest, CapitalsStandInTheMiddleAndOutlinesAroundThem) {
  style.size = 40;
  const Rect plain = Drawn(Draw("HIH"));
  EXPECT_NEAR(plain.Center().x, 100, 1);
  EXPECT_NEAR(plain.Center().y, 50, 0.5);
  EXPECT_NEAR(plain.height, 28.5, 2);
  style.outline = 0.1f;
  style.outlineBelow = 0.05f;
  style.outlineColor = {1, 0, 0, 1};
  const Pixels picture = Draw("HIH");
  const Rect outlined = Drawn(picture);
  // An outline of 0.1 at size 40 is 4 pixels wide. Below, 0.05 adds 2 more, which makes 6; the
  // picture counts rows downwards, so High() is the lower edge.
  EXPECT_NEAR(plain.x - outlined.x, 4, 1);
  EXPECT_NEAR(plain.y - outlined.y, 4, 1);
  EXPECT_NEAR(outlined.High().y - plain.High().y, 6, 1);
  EXPECT_EQ(picture.At(int(plain.x) + 3, 50), 0xFFFFFFFF);
  EXPECT_EQ(picture.At(int(plain.x) - 2, 50), 0xFF0000FF);
}

TEST_F(DrawnTextTest, GreyedTextLosesItsColour) {
  style.color = {1, 0, 0, 1};
  for (uint32_t pixel : Draw("HIH", {Blend::Normal, Tone::Grey}).data) {
    // Compares red with green. Text still drawn in its pure red would have 255 against 0.
    ASSERT_NEAR(pixel & 0xFF, pixel >> 8 & 0xFF, 10);
  }
}

TEST_F(DrawnTextTest, EmojiKeepTheirColoursAndStandInTheMiddle) {
  style.size = 40;
  // Black would swallow the face if the text's color were applied to it, and Drawn would find
  // nothing.
  style.color = kBlack;
  const Rect face = Drawn(Draw("\U0001F600"));
  EXPECT_NEAR(face.Center().x, 100, 1.5);
  EXPECT_NEAR(face.Center().y, 50, 1.5);
  EXPECT_NEAR(face.height, 42, 4);
}

TEST_F(DrawnTextTest, PicturesThatWereDroppedComeBack) {
  const Pixels before = Draw("Stay 12");
  // Copied after drawing, so it also holds the pictures it was drawn with.
  TextLayout kept = layout;
  TextStyle large = style;
  // Without Run, the big letters would be fitted to the small box and not drawn at 140 different
  // sizes.
  large.overflow = Overflow::Run;
  for (int size = 60; size < 200; ++size) {
    DrawList list;
    The<Clock>().BeginFrame(0.02f);
    TextLayout other;
    large.size = float(size);
    other.Set("WMOGQBHmw@", large);
    other.Fit({200, 100});
    other.Draw(list, {});
  }
  // So few pages cannot keep all those letters, so older pictures have to make way, and the kept
  // layout must fetch its own again without a new Set or Fit.
  EXPECT_LE(The<Sprites>().GetAtlas().CountPages(), 3u);
  DrawList list;
  kept.Draw(list, {1, 0, 0, -1, 0, 100});
  window.Draw(list);
  EXPECT_EQ(window.Screenshot().data, before.data);

  // On a finer screen the same text is drawn with more pixels.
  The<Sprites>().SetScale(2);
  window.Resize(400, 200);
  list.Clear();
  // The fitting stays in box units; the doubled transform alone makes it larger, with y becoming
  // 200 - 2y.
  kept.Draw(list, {2, 0, 0, -2, 0, 200});
  window.Draw(list);
  EXPECT_NEAR(Drawn(window.Screenshot()).height, 2 * Drawn(before).height, 2);
}

TEST_F(TextTest, StylesHaveNamesAndChanges) {
  Reading reading(true);
  TextStyle read;
  // The named style is the base and the other entries change it, so what they leave out stays as
  // in "title".
  ReadInto(Json::Object({{"style", "title"}, {"size", 52}, {"align", "left"}}), read, reading);
  TextStyle expected = *The<TextStyles>().Find("title");
  expected.size = 52;
  expected.align = Align::Left;
  EXPECT_EQ(read, expected);
  EXPECT_EQ(Read<TextStyle>(Write(read)), expected);
  EXPECT_TRUE(reading.faults.empty());
  // A bare string is the name of a style. An unknown one is noted as a fault instead of being
  // thrown.
  ReadInto(Json("titel"), read, reading);
  EXPECT_EQ(reading.faults.size(), 1u);
}

}  // namespace
}  // namespace engine
