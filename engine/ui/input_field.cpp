/*
 * Edits a text with keys, pointer, clipboard and input method, and shows it in a label that
 * scrolls behind a mask. The focus drives it: its listener calls Begin and End, and other methods
 * only ask for the focus or give it up. Caret and anchor are byte places in the text, with the
 * selection between them. The label may show dots, markup or unfinished input instead, so ToShown
 * and FromShown translate between places in the text and in the label. Each edit goes through
 * ShowText before listeners hear of it.
 */
#include "engine/ui/input_field.h"

#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "engine/data/palette.h"
#include "engine/platform/clipboard.h"
#include "engine/render/rich_text.h"

namespace engine::ui {

namespace {

constexpr std::string_view kDot = "\u2022";  // stands for each hidden character
constexpr float kCaretWidth = 3;
constexpr float kDoubleClickSeconds = 0.4f;
constexpr float kKeyboardTrace = 1e-4f;

size_t CountCharacters(std::string_view text) {
  size_t count = 0;
  for (auto at = Characters(text).begin(), end = Characters(text).end(); !(at == end); ++at) ++count;
  return count;
}

// There must be a character at this place, so callers check for the end first. Anything but white
// space counts as a word, punctuation too.
bool IsPartOfWord(std::string_view text, size_t at) {
  const auto first = Characters(text.substr(at)).begin();
  return !IsWhiteSpace(first->character);
}

void FillArea(const DrawState& state, const Affine& boxToWorld, const engine::Rect& area, Color color) {
  const Affine place = state.toTarget * boxToWorld;
  const uint32_t packed = PackColor(color.WithAlpha(color.a * state.alpha));
  const Vec2 low = area.Low(), high = area.High();
  auto corner = [&](float x, float y) { return Vertex{place.Apply({x, y}), packed, {}}; };
  state.list.AddQuad(
      nullptr, {},
      {corner(low.x, low.y), corner(low.x, high.y), corner(high.x, high.y), corner(high.x, low.y)});
}

}  // namespace

// ---- Life ----

void InputField::OnCreated() {
  Selectable::OnCreated();
  StyleLabel();
  if (label) {
    Object* window = label->GetObject().Parent();
    // The label's parent is the window that its text scrolls behind. A label directly below the
    // field gets no mask, as that would cut the whole field.
    if (window && window != &GetObject()) window->GetOrAdd<Mask>();
  }
  caret = anchor = text.size();
  ShowText();
}

void InputField::OnActivated() {
  Selectable::OnActivated();
  // Asked for again, since a listener before this one may have passed the focus on.
  focusing = The<Pointers>().OnFocus().Subscribe([this](const Object*) {
    const bool isMine = The<Pointers>().Focus() == &GetObject();
    if (isMine && !focused) Begin();
    if (!isMine && focused) End();
  });
}

void InputField::OnDeactivated() {
  // Must come before the subscription ends, as End is called through it. Otherwise the field would
  // stay focused and text input switched on.
  Leave();
  focusing.End();
  Selectable::OnDeactivated();
}

void InputField::ShowLook(Look look, bool) {
  if (look == Look::Disabled) Leave();
}

void InputField::Focus() {
  if (IsActive() && IsInteractable()) The<Pointers>().SetFocus(&GetObject());
}

void InputField::Leave() {
  if (focused) The<Pointers>().SetFocus(nullptr);
}

void InputField::Begin() {
  focused = true;
  MoveTo(text.size(), false);
  The<Window>().SetTextInput(true);
  typing = The<Pointers>().OnKey().Subscribe([this](const InputEvent& event) {
    if (event.kind == InputKind::Text) Insert(event.text);
    if (event.kind == InputKind::KeyDown) TakeKey(event);
    // Unfinished text of the input method is shown at the caret, but it is not part of the text
    // until it arrives as a Text event.
    if (event.kind != InputKind::TextEditing) return;
    composing = event.text;
    ShowText();
  });
  SetSelected(true);
}

void InputField::End() {
  focused = false;
  typing.End();
  composing.clear();
  The<Window>().SetTextInput(false);
  anchor = caret;
  ShowText();
  // Listeners may destroy the field, so it is looked at again before the next event.
  const Ref<InputField> self = this;
  SetSelected(false);
  if (self) ends.Raise(text);
}

void InputField::Submit() {
  const Ref<InputField> self = this;
  // Stays on while the field is left, so it covers both the submit and the end of editing. Either
  // may destroy the field, hence the two checks.
  submitting = true;
  submits.Raise(text);
  if (self) Leave();
  if (self) submitting = false;
}

// ---- The text ----

void InputField::Replace(std::string value, bool tell) {
  // The limit counts UTF-16 units, not bytes or characters; 0 means none.
  if (limit > 0) value = CutToUtf16(value, size_t(limit));
  if (value == text) return;
  text = std::move(value);
  caret = anchor = text.size();
  composing.clear();
  ShowText();
  if (tell) changes.Raise(text);
}

// Makes typed or pasted text fit to be kept. Without several lines, "a", a tab, "b", a line break
// and "c" become "a b c"; other control characters are dropped.
std::string InputField::Clean(std::string_view typed) const {
  std::string clean;
  for (const auto& [character, bytes] : Characters(typed)) {
    const bool newLine = character == '\n' || character == 0x2028 || character == 0x2029;
    if (newLine || character == '\t') {
      clean += newLine && severalLines ? '\n' : ' ';
    } else if (KindOf(character) != CharacterKind::Control) {
      clean += bytes;
    }
  }
  return clean;
}

void InputField::Insert(std::string_view typed) {
  composing.clear();
  const size_t from = std::min(caret, anchor), to = std::max(caret, anchor);
  std::string added = Clean(typed);
  if (limit > 0) {
    // What is selected will be replaced, so it does not count. With a limit of 10, a text of 8 and
    // 3 selected, 5 are kept and 5 may be added. If more than the limit is there already, the
    // minimum keeps the subtraction from going below zero.
    const size_t kept = Utf16Length(text) - Utf16Length(std::string_view(text).substr(from, to - from));
    added = CutToUtf16(added, size_t(limit) - std::min(kept, size_t(limit)));
  }
  // With nothing to add the selection stays, but the unfinished input cleared above must vanish
  // from the label.
  if (added.empty()) return ShowText();
  text.replace(from, to - from, added);
  caret = anchor = from + added.size();
  Edited();
}

// Expects the places in order. Equal ones, as at the end of the text, change and tell nothing.
void InputField::Erase(size_t from, size_t to) {
  if (from == to) return;
  text.erase(from, to - from);
  caret = anchor = from;
  Edited();
}

void InputField::Edited() {
  ShowText();
  changes.Raise(text);
}

void InputField::Select(size_t from, size_t to) {
  anchor = std::min(from, text.size());
  caret = std::min(to, text.size());
  if (!composing.empty()) ShowText();  // the input method goes on writing at the caret
}

std::string InputField::Selected() const {
  return text.substr(std::min(caret, anchor), std::max(caret, anchor) - std::min(caret, anchor));
}

// ---- Keys ----

void InputField::TakeKey(const InputEvent& event) {
  const std::string& key = event.key;
  const bool selected = caret != anchor;
  // Every key is taken while the field listens, also one that it has no use for.
  The<Pointers>().TakeKey(key);
  if (!composing.empty()) return;  // the input method's own
  if (key == "Return" || key == "Keypad Enter") {
    // In a field of several lines, Return breaks the line unless it is set to submit; then Shift
    // with Return does.
    if (severalLines && (!enterSubmits || event.shift)) return Insert("\n");
    return Submit();
  }
  if (key == "Escape") return Leave();
  if (key == "Backspace" || key == "Delete") {
    if (selected) return Erase(std::min(caret, anchor), std::max(caret, anchor));
    // The far end of what goes: a letter or, with Control, a word, before the caret or behind it.
    const size_t other = Neighbour(key == "Delete", event.control);
    return Erase(std::min(caret, other), std::max(caret, other));
  }
  if (key == "Left" || key == "Right") {
    const bool forward = key == "Right";
    // An arrow without Shift leaves the selection at its edge and takes no further step: from 2 to
    // 5 selected, Left goes to 2 and Right to 5.
    if (selected && !event.shift) {
      return MoveTo(forward ? std::max(caret, anchor) : std::min(caret, anchor), false);
    }
    return MoveTo(Neighbour(forward, event.control), event.shift);
  }
  if (key == "Home" || key == "End") return MoveTo(Edge(key == "End", event.control), event.shift);
  if (key == "Up" || key == "Down") return MoveTo(OnOtherLine(key == "Up" ? -1 : 1), event.shift);
  if (event.control) TakeShortcut(key);
}

void InputField::TakeShortcut(const std::string& key) {
  Clipboard& clipboard = The<Clipboard>();
  if (key == "A") SelectAll();
  if (key == "V") Insert(clipboard.Text());
  // A hidden text is neither copied nor cut, so that it does not get out through the clipboard.
  if ((key == "C" || key == "X") && caret != anchor && !hidden) {
    clipboard.SetText(Selected());
    if (key == "X") Erase(std::min(caret, anchor), std::max(caret, anchor));
  }
}

// Selecting leaves the anchor where it is, so the selection grows or shrinks from there.
void InputField::MoveTo(size_t place, bool selecting) { Select(selecting ? anchor : place, place); }

size_t InputField::Neighbour(bool forward, bool wholeWord) const {
  const auto next = [&](size_t at) {
    return forward ? NextLetterStart(text, at) : PreviousLetterStart(text, at);
  };
  const size_t end = forward ? text.size() : 0;
  size_t place = next(caret);
  if (!wholeWord) return place;
  // Where the character about to be crossed starts: forwards at the place itself, backwards one
  // letter before. White space is crossed first, then the word: in "one two" from 4 backwards, the
  // space leads to 3 and the word to 0.
  const auto passed = [&](size_t at) { return forward ? at : PreviousLetterStart(text, at); };
  place = caret;
  while (place != end && !IsPartOfWord(text, passed(place))) place = next(place);
  while (place != end && IsPartOfWord(text, passed(place))) place = next(place);
  return place;
}

size_t InputField::Edge(bool last, bool wholeText) const {
  if (wholeText || !severalLines || !label) return last ? text.size() : 0;
  const engine::Rect at = CaretArea();
  const float far = 1e6f;
  // A point far to the side at the caret's height gives the edge of the line as it is shown, also
  // where it is wrapped.
  return FromShown(label->Layout().IndexAt({last ? far : -far, at.Center().y}));
}

size_t InputField::OnOtherLine(int lines) const {
  if (!severalLines || !label) return lines < 0 ? 0 : text.size();
  const engine::Rect at = CaretArea();
  // Up is positive here, so going down subtracts the height of a line: from a centre of -60 with a
  // height of 40 to -100. Above the first line the caret goes to the start, below the last to the
  // end.
  const float y = at.Center().y - float(lines) * at.height;
  const auto& all = label->Layout().Lines();
  if (all.empty() || y > all.front().area.High().y) return 0;
  if (y < all.back().area.y) return text.size();
  return FromShown(label->Layout().IndexAt({at.x, y}));
}

// ---- The pointer ----

size_t InputField::PlaceAt(Vec2 worldPoint) const {
  if (!label) return text.size();
  size_t place = label->Layout().IndexAt(label->BoxToWorld().Inverse().Apply(worldPoint));
  const size_t before = ToShown(caret);  // behind it the label has what is not in the text yet
  // Takes the unfinished input out again. With the caret at 4 and 3 bytes of input, 9 becomes 6,
  // while 5 lies within the input and becomes 4.
  if (place > before) place -= std::min(composing.size(), place - before);
  return FromShown(place);
}

void InputField::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  selecting = false;
  if (focused) MoveTo(PlaceAt(event.point), false);
}

void InputField::OnPointerClick(const PointerEvent& event) {
  // The click at the end of a drag that selected must not clear the selection.
  if (std::exchange(selecting, false)) return;
  Focus();
  // The field may be switched off, or a listener may have passed the focus on.
  if (!focused) return;
  MoveTo(PlaceAt(event.point), false);
  const float now = float(The<Clock>().UnscaledTime());
  // The time is exchanged before the text is looked at, so every click that gets here is
  // remembered.
  if (now - std::exchange(lastClick, now) > kDoubleClickSeconds || text.empty()) return;
  const size_t end = Neighbour(true, true);
  // Set before the search backwards, which starts at the caret. A double click at 5 in "one two
  // six" finds the end at 7 and from there the start at 4.
  caret = end;
  anchor = Neighbour(false, true);
}

void InputField::OnBeginDrag(const PointerEvent& event) {
  // A list that it lies in is dragged, as long as nobody writes here.
  IDrag* list = focused || !GetObject().Parent() ? nullptr : GetObject().Parent()->FindAbove<IDrag>();
  if (list) return The<Pointers>().HandOverDrag(event.pointer, *list);
  Focus();
  selecting = focused;
  // Selects from where the finger came down, not from where the movement became a drag.
  if (focused) MoveTo(PlaceAt(event.pressPoint), false);
}

void InputField::OnDrag(const PointerEvent& event) {
  if (selecting) MoveTo(PlaceAt(event.point), true);
}

// ---- What is seen ----

void InputField::StyleLabel() {
  if (!label) return;
  TextStyle style = label->Style();
  style.wrap = severalLines;
  // The text may run out of its box, since KeepCaretSeen moves the label to show the right part.
  style.overflow = Overflow::Run;
  style.richText = bool(markup);
  label->SetStyle(style);
}

void InputField::ShowText() {
  if (hint) hint->GetObject().SetActive(text.empty() && composing.empty());
  if (!label) return;
  std::string shown = hidden ? "" : markup ? markup(text) : text;
  for (size_t i = hidden ? CountCharacters(text) : 0; i > 0; --i) shown += kDot;
  label->SetText(shown.insert(ToShown(caret), markup ? Literal(composing) : composing));
}

void InputField::SetHidden(bool on) {
  hidden = on;
  ShowText();
}

void InputField::SetMarkup(Markup next) {
  markup = std::move(next);
  StyleLabel();
  ShowText();
}

// Each hidden character is one dot of 3 bytes, so place 3 in "né", behind two characters, becomes
// 6. With markup, the marked beginning is measured, which requires that markup gives a beginning
// the same form alone as within the whole text.
size_t InputField::ToShown(size_t place) const {
  const std::string_view before = std::string_view(text).substr(0, place);
  return hidden ? CountCharacters(before) * kDot.size() : markup ? markup(before).size() : place;
}

size_t InputField::FromShown(size_t place) const {
  if (!hidden && !markup) return std::min(place, text.size());
  if (!hidden) {
    std::vector<size_t> starts{0};
    while (starts.back() < text.size()) starts.push_back(NextLetterStart(text, starts.back()));
    // Finds the first letter whose shown place is not before the given one; the end of the text is
    // the answer when there is none. The search halves the range, so shown places must not
    // decrease along the text.
    const auto liesBefore = [&](size_t start) { return ToShown(start) < place; };
    return *std::partition_point(starts.begin(), starts.end() - 1, liesBefore);
  }
  // Whole dots before the place: 6 / 3 = 2 characters are passed, and their bytes added up.
  size_t left = place / kDot.size(), at = 0;
  for (const auto& character : Characters(text)) {
    if (left-- == 0) break;
    at += character.bytes.size();
  }
  return at;
}

// Needs a label, which callers check. While something is being composed, the caret stands behind
// it.
engine::Rect InputField::CaretArea() const {
  const TextLayout& layout = label->Layout();
  if (!label->Text().empty()) return layout.CaretAt(ToShown(caret) + composing.size());
  // An empty text has no lines: the caret stands where the first letter will.
  TextLayout sample;
  sample.Set("|", layout.Style());
  sample.Fit(label->Rect().Size());
  return sample.CaretAt(0);
}

void InputField::OnLateFrame() {
  if (label && label->GetObject().Parent()) KeepCaretSeen();
}

void InputField::KeepCaretSeen() {
  RectTransform& rect = label->Rect();
  const Vec2 view = rect.Size();
  const auto& lines = label->Layout().Lines();
  Vec2 shift;
  if (!lines.empty()) {
    Vec2 low = lines.front().area.Low(), high = lines.front().area.High();
    for (const auto& line : lines) {
      low = {std::min(low.x, line.area.x), std::min(low.y, line.area.y)};
      high = {std::max(high.x, line.area.High().x), std::max(high.y, line.area.High().y)};
    }
    high.x += kCaretWidth;
    // Without the focus, the upper left corner is kept in view, so the text goes back to its
    // start.
    const engine::Rect at = focused ? CaretArea() : engine::Rect{low.x, high.y, 0, 0};
    // The shift says how far the view has moved along the text; the label moves the opposite way.
    shift = -rect.AnchoredPosition();
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
      float& along = Along(axis, shift);
      const float length = Along(axis, view), first = Along(axis, low), last = Along(axis, high);
      if (last - first <= length) {
        along = 0;
        continue;
      }
      const float from = Along(axis, at.Low()), to = Along(axis, at.High()) + kCaretWidth;
      // Moves just as far as the caret needs. With a view of 200, no shift and a caret that ends
      // at 303, the shift becomes 103. The upper bound is never below the lower one, even if the
      // caret is larger than the view, as clamp requires.
      along = std::clamp(along, to - length, std::max(from, to - length));
      // Leaves no empty space before the first letter or behind the last.
      along = std::clamp(along, first, last - length);
    }
  }
  rect.SetAnchoredPosition(-shift);
  if (focused) {
    // Taken after the label has moved, so the window learns where the caret is now.
    const Affine place = label->BoxToWorld();
    const engine::Rect at = CaretArea();
    The<Window>().PlaceTextInput(engine::Rect::Between(place.Apply(at.Low()), place.Apply(at.High())));
  }
}

void InputField::EndDraw(const DrawState& state) {
  if (!focused || !label) return;
  const Object* window = label->GetObject().Parent();
  Mask* mask = window ? window->Find<Mask>() : nullptr;
  DrawState inside = state;
  // The label has been drawn and its mask's clip removed, so the clip is set again for the marks
  // and the caret.
  if (mask) mask->BeginDraw(inside);
  const Affine place = label->BoxToWorld();
  const TextLayout& layout = label->Layout();
  const size_t from = ToShown(std::min(caret, anchor)), to = ToShown(std::max(caret, anchor));
  if (from != to) {
    const Color marked = The<Palette>().Find("open 35%").value_or(Color{0.2f, 0.5f, 0.9f, 0.35f});
    for (const TextLayout::Letter& letter : layout.Letters()) {
      if (letter.index >= from && letter.index < to) FillArea(inside, place, letter.area, marked);
    }
  }
  engine::Rect at = CaretArea();
  at.width = kCaretWidth;
  FillArea(inside, place, at, label->GetColor().WithAlpha(1));
  if (mask) mask->EndDraw(inside);
}

// ---- The keyboard on the screen ----

ScreenKeyboard::ScreenKeyboard() {
  focusing = The<Pointers>().OnFocus().Subscribe([this](const Object*) { Look(); });
  // A field may have the focus already, before there was anyone to listen.
  Look();
}

void ScreenKeyboard::Report(float heightRatio) {
  // From the first real report on, the focus no longer decides the height.
  isPresent = true;
  changes.Raise(ratio = heightRatio);
}

void ScreenKeyboard::Look() {
  if (isPresent) return;
  const Object* focus = The<Pointers>().Focus();
  const float next = focus && focus->Find<InputField>() ? kKeyboardTrace : 0;
  // Going from one field to another leaves the ratio as it is and tells nothing.
  if (next != std::exchange(ratio, next)) changes.Raise(ratio);
}

}  // namespace engine::ui
