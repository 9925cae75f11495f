/*
 * Turns a text with tags into the bytes to show and a list of spans, each giving the look that
 * holds from its start to the next span. Read walks the text, offers each possible tag to Take and
 * copies what Take refuses. Take changes the stacks and counters of the current look, and Begin
 * records that look at the present end of the shown text. Literal and Read share a marker, by
 * which a "<" is shown and opens no tag.
 */
#include "engine/render/rich_text.h"

#include <charconv>

#include "engine/core/context.h"
#include "engine/core/text.h"
#include "engine/data/palette.h"
#include "engine/render/text_style.h"

namespace engine {

namespace {

constexpr size_t kLongestTag = 128;
constexpr std::string_view kNoTag = "\u2060";  // after a "<": an invisible character that no tag begins with
constexpr std::string_view kBox = "\uFFFC";    // stands for a blank box

// The whole text must be one number: "12px", an empty text, a negative number and NaN give
// nothing. A number above `most` is cut to it.
std::optional<float> ReadNumber(std::string_view text, float most) {
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !(number >= 0)) return std::nullopt;
  return std::min(number, most);
}

std::string_view Unquoted(std::string_view value) {
  // In "gold" with its quotes the second quote is at 5, so 4 characters are taken. Without a
  // second quote the count stays huge and substr takes the rest.
  if (value.starts_with('"')) return value.substr(1, value.find('"', 1) - 1);
  return value.substr(0, value.find(' '));
}

// What stands behind a name such as " width=" in a tag.
std::string_view ValueOf(std::string_view tag, std::string_view name) {
  const size_t at = tag.find(name);
  return at == std::string_view::npos ? "" : Unquoted(tag.substr(at + name.size()));
}

class TagReader {
 public:
  TagReader(std::string_view text, const TextStyle& style, std::vector<TextSpan>& spans)
      : text(text), spans(spans), colors{style.color}, sizes{style.size}, bold(style.bold) {}

  std::string Read() {
    Begin(0);
    for (size_t at = 0; at < text.size();) {
      const size_t next = std::min(text.find('<', at), text.size());
      shown += text.substr(at, next - at);
      at = next;
      if (at == text.size()) break;
      // The limit keeps a text full of unclosed "<" from being searched to its end for each of
      // them.
      const size_t end = text.substr(at, kLongestTag).find('>');
      if (end != std::string_view::npos && Take(text.substr(at + 1, end - 1), at, at + end + 1)) {
        at += end + 1;
      } else {
        shown += '<';
        ++at;
        // The marker is left out of the shown text, so a new span has to bring `source` back in
        // step.
        if (text.substr(at).starts_with(kNoTag)) Begin(at += kNoTag.size());
      }
    }
    return std::move(shown);
  }

 private:
  void Begin(size_t source, Vec2 box = {}) {
    TextSpan span{
        uint32_t(shown.size()), uint32_t(source), sizes.back(), colors.back(), bold > 0, italic > 0, box};
    // A span that covers no byte yet is replaced: "<b><i>x" leaves one span, with source 6, and
    // the starts in `spans` strictly rise.
    if (!spans.empty() && spans.back().start == span.start) spans.pop_back();
    spans.push_back(span);
  }

  bool Take(std::string_view written, size_t start, size_t end) {
    const std::string tag = ToLower(written);  // a text in capitals may have its tags in capitals too
    if (tag == "br") {
      Begin(start);
      shown += '\n';
    } else if (tag == "b" || tag == "/b") {
      bold += tag == "b" ? 1 : bold > 0 ? -1 : 0;
    } else if (tag == "i" || tag == "/i") {
      italic += tag == "i" ? 1 : italic > 0 ? -1 : 0;
    } else if (tag == "/color") {
      // The style's own colour stays at the bottom, since Begin needs a back() even after a
      // surplus end tag.
      if (colors.size() > 1) colors.pop_back();
    } else if (tag == "/size") {
      if (sizes.size() > 1) sizes.pop_back();
    } else if (tag.starts_with("color=")) {
      const std::string_view name = Unquoted(written.substr(6));
      auto color = The<Palette>().Find(name);
      if (!color) color = The<Palette>().Find(ToLower(name));
      if (!color) return false;
      colors.push_back(*color);
    } else if (tag.starts_with("size=")) {
      const auto size = ReadNumber(Unquoted(std::string_view(tag).substr(5)), 500);
      if (!size) return false;
      sizes.push_back(std::max(1.0f, *size));
    } else if (tag == "quad" || tag.starts_with("quad ")) {
      const auto side = [&](std::string_view name) {
        // A missing or unreadable side counts as 1, and 0 becomes 0.01.
        return std::max(0.01f, ReadNumber(ValueOf(tag, name), 100).value_or(1));
      };
      Begin(start, {side(" width="), side(" height=")});
      shown += kBox;
    } else if (tag != "/br") {
      return false;
    }
    Begin(end);
    return true;
  }

  std::string_view text;
  std::vector<TextSpan>& spans;
  std::string shown;
  std::vector<Color> colors;
  std::vector<float> sizes;
  int bold = 0, italic = 0;
};

}  // namespace

std::string ReadTags(std::string_view text, const TextStyle& style, std::vector<TextSpan>& spans) {
  spans.clear();
  return TagReader(text, style, spans).Read();
}

std::string Literal(std::string_view text) { return Replace(text, "<", "<" + std::string(kNoTag)); }

}  // namespace engine
