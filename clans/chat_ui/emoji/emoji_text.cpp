/*
 * Turns written text into rich text with a blank box in place of each emoji that has a picture,
 * and draws the pictures over those boxes. The text is cut into elements, the longest run with a
 * known name is taken at each position, and what matches nothing passes through as literal text.
 * Boxes and pictures are tied together by their order alone, so both must come from the same text.
 */
#include "clans/chat_ui/emoji/emoji_text.h"

#include <charconv>

#include "clans/core/clan_core.h"
#include "engine/core/context.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/ui/input_field.h"

namespace Tovaru::Clans {

using engine::CharacterKind;
using engine::The;

namespace {

constexpr std::string_view kPlaceholder = "<quad width=1.25 height=1.25>";
// U+FE0F asks for the emoji form of the character before it. 0xFFFF is the last code point that
// fits in one UTF-16 unit.
constexpr char32_t kEmojiSelector = 0xFE0F, kLastOfOneUnit = 0xFFFF;
constexpr size_t kLongestSequence = 12;  // elements; no emoji has more

// A character with the marks that follow it.
struct TextElement {
  // A view into the text given to ElementsOf, which must outlive the element.
  std::string_view bytes;
  std::u32string characters;

  bool IsOneUnit() const { return characters.size() == 1 && characters[0] <= kLastOfOneUnit; }
};

bool IsMark(char32_t character) {
  using enum CharacterKind;
  const CharacterKind kind = engine::KindOf(character);
  return kind == NonSpacingMark || kind == SpacingMark || kind == EnclosingMark;
}

// A mark after a control, format or unassigned character, or after a leading mark, has nothing to
// sit on and begins an element of its own.
bool TakesMarks(char32_t character) {
  using enum CharacterKind;
  const CharacterKind kind = engine::KindOf(character);
  return !IsMark(character) && kind != Control && kind != Format && kind != Unassigned;
}

// Format lets in the zero width joiner, U+200D, and NonSpacingMark an element that ends in U+FE0F.
// Plain letters and digits fail, so ordinary text ends the search after one element.
bool CanJoin(char32_t character) {
  using enum CharacterKind;
  const CharacterKind kind = engine::KindOf(character);
  return character > kLastOfOneUnit || kind == NonSpacingMark || kind == Format || kind == OtherSymbol;
}

std::vector<TextElement> ElementsOf(std::string_view text) {
  std::vector<TextElement> elements;
  for (const auto [character, bytes] : engine::Characters(text)) {
    if (elements.empty() || !IsMark(character) || !TakesMarks(elements.back().characters[0]))
      elements.push_back({bytes.substr(0, 0), {}});
    TextElement& last = elements.back();
    // The view starts empty at the element's first byte and grows by each character's size, which
    // works because the characters follow one another without gaps.
    last.bytes = {last.bytes.data(), last.bytes.size() + bytes.size()};
    last.characters += character;
  }
  return elements;
}

std::string Hex(char32_t character, size_t leastDigits) {
  char digits[8];
  const std::string hex(digits, std::to_chars(digits, digits + 8, uint32_t(character), 16).ptr);
  // The min keeps the unsigned subtraction from wrapping when there are already enough digits.
  // 0xa9 with 4 gives "00a9".
  return std::string(leastDigits - std::min(leastDigits, hex.size()), '0') + hex;
}

std::string CodeName(const TextElement& element) {
  const std::u32string& all = element.characters;
  if (all.size() == 2 && all[0] <= kLastOfOneUnit && all[1] == kEmojiSelector)
    return Hex(all[0], 4) + "-fe0f";
  std::string name;
  // Other elements are named from the last character to the first, with eight digits for each but
  // the one written first: U+1F3F4 with U+FE0F gives "fe0f0001f3f4". A lone character is plain
  // hex, such as "1f600".
  for (size_t i = all.size(); i-- > 0;) name += Hex(all[i], name.empty() ? 0 : 8);
  return name;
}

struct EmojiMatch {
  size_t length = 0;  // in elements; 0: none
  std::string name;
};

// The longest sequence with a picture that these begin with.
EmojiMatch MatchEmoji(std::span<const TextElement> rest, const std::set<std::string>& names) {
  std::string name = CodeName(rest[0]);
  EmojiMatch best;
  // A bare U+2764 can thus take the picture "2764-fe0f". A picture under the bare name, or a
  // longer match, replaces this choice in the loop.
  if (rest[0].IsOneUnit() && names.contains(name + "-fe0f")) best = {1, name + "-fe0f"};
  for (size_t length = 1;; ++length) {
    // A shorter match is kept while longer ones are tried. With "1f44d" and "1f44d-1f3fb" both
    // known, a thumb with a skin tone first matches at length 1, then at length 2.
    if (names.contains(name)) best = {length, name};
    if (length == std::min(rest.size(), kLongestSequence)) return best;
    if (!CanJoin(rest[length - 1].characters.back()) || !CanJoin(rest[length].characters[0])) return best;
    name += "-" + CodeName(rest[length]);
  }
}

EmojiSpritesConfig ConfiguredEmoji() {
  const std::string file = Core() ? Core()->Configuration().emojiSpritesConfig : "";
  // Without a core or a configured file there are no names, and text passes through without
  // pictures.
  return file.empty() ? EmojiSpritesConfig() : The<engine::Content>().ReadRecord<EmojiSpritesConfig>(file);
}

}  // namespace

EmojiTextStringProcessor::EmojiTextStringProcessor() : EmojiTextStringProcessor(ConfiguredEmoji()) {}

EmojiTextStringProcessor::EmojiTextStringProcessor(const EmojiSpritesConfig& config)
    : folder(config.folder), names(config.names.begin(), config.names.end()) {}

EmojiTextString EmojiTextStringProcessor::Process(std::string_view text) const {
  const std::vector<TextElement> elements = ElementsOf(text);
  EmojiTextString result;
  for (size_t at = 0; at < elements.size();) {
    const EmojiMatch match = MatchEmoji(std::span(elements).subspan(at), names);
    if (match.length == 0) {
      // A tag typed by a player could otherwise make a box of its own and shift the pictures after
      // it.
      result.resultString += engine::Literal(elements[at++].bytes);
      continue;
    }
    result.resultString += kPlaceholder;
    result.emojis.push_back(folder + "/" + match.name);
    at += match.length;
  }
  return result;
}

void EmojiText::LoadPictures(const std::vector<std::string>& addresses) {
  std::vector<engine::Asset<engine::Sprite>> next;
  for (const std::string& address : addresses)
    next.push_back(The<engine::Assets<engine::Sprite>>().LoadNow(address));
  // The old pictures are held until the new list is complete.
  pictures = std::move(next);
}

// The field writes its label itself through the markup function, so this path loads pictures and
// leaves `written` alone.
void EmojiText::Follow(engine::ui::InputField& field) {
  field.SetMarkup(
      [](std::string_view text) { return The<EmojiTextStringProcessor>().Process(text).resultString; });
  bag += field.OnChanged().Subscribe([this](const std::string& text) {
    LoadPictures(The<EmojiTextStringProcessor>().Process(text).emojis);
  });
}

void EmojiText::SetText(std::string_view text) {
  EmojiTextString processed = The<EmojiTextStringProcessor>().Process(text);
  LoadPictures(processed.emojis);
  written = std::move(processed.resultString);
  engine::TextStyle style = Label().Style();
  // Without rich text the placeholders would show as written instead of leaving boxes.
  style.richText = true;
  Label().SetStyle(style);
  Label().SetText(written);
}

void EmojiText::OnLateFrame() {
  // Comparing with `written` keeps the component from processing its own output again.
  if (checkMode && Label().Text() != written) SetText(std::string(Label().Text()));
}

void EmojiText::Draw(const engine::ui::DrawState& state) {
  for (size_t i = 0; i < pictures.size(); ++i) {
    const std::optional<engine::Rect> box = Label().Layout().BlankBox(i);
    // A picture without a box is skipped, but the index moves on, so the later ones keep their
    // boxes.
    if (!box) continue;
    DrawSprite(state.list, *pictures[i], *box, state.toTarget * Label().BoxToWorld(),
               {.color = engine::kWhite.WithAlpha(state.alpha * Label().GetColor().a)});
  }
}

}  // namespace Tovaru::Clans
