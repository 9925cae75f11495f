/*
 * Shows a text and sets its layout only when that is needed. Changes of text or style drop the
 * layout and mark the object for arranging; Set rebuilds it on demand, and Layout fits it to the
 * present box each time. A key keeps a subscription that shows its translation anew when the
 * language changes, until SetText ends it.
 */
#include "engine/ui/label.h"

#include "engine/core/log.h"

namespace engine::ui {

Label::Label() {
  touchable = false;  // what lies under a text is meant
  if (const TextStyle* body = The<TextStyles>().Find("body")) style = *body;
  color = style.color;
}

void Label::OnCreated() {
  Graphic::OnCreated();
  // A key read by Fields has no subscription yet, while SetKey has already made its own.
  if (!key.empty() && !languages.IsActive()) Follow();
}

void Label::SetText(std::string value) {
  key.clear();
  languages.End();
  Show(std::move(value));
}

void Label::Follow() {
  const auto update = [this] { Show(translate ? translate(key) : Translate(key)); };
  languages = The<Translations>().OnChanged().Subscribe(update);
  update();
}

void Label::Show(std::string value) {
  if (value == text) return;
  text = std::move(value);
  Restyle();
}

void Label::Restyle() {
  isSet = false;
  MarkLayout(GetObject());
}

void Label::SetStyle(const TextStyle& value) {
  if (value == style) return;
  style = value;
  color = style.color;
  Restyle();
}

void Label::SetStyle(std::string_view name) {
  const TextStyle* named = The<TextStyles>().Find(name);
  if (named) return SetStyle(*named);
  LogError("\"" + GetObject().Path() + "\" cannot take the text style \"" + std::string(name) +
           "\": config/text_styles.json has none of that name");
}

void Label::SetColor(Color value) {
  // Alpha is put on in Draw, so a fade keeps the finished layout. Colour does not change the size,
  // so nothing is marked for arranging.
  if (value.WithAlpha(1) != color.WithAlpha(1)) isSet = false;
  color = style.color = value;
}

TextLayout& Label::Set() const {
  if (!isSet) {
    TextStyle opaque = style;  // it fades as a whole when it is drawn
    opaque.color.a = 1;
    layout.Set(text, opaque);
    isSet = true;
  }
  return layout;
}

const TextLayout& Label::Layout() const {
  Set().Fit(Rect().Size());
  return layout;
}

Affine Label::BoxToWorld() const {
  const Vec2 corner = Rect().Local().Low();
  return GetObject().ToWorld() * Affine{1, 0, 0, 1, corner.x, corner.y};
}

void Label::Draw(const DrawState& state) {
  if (text.empty()) return;
  Layout();
  layout.Draw(state.list, state.toTarget * BoxToWorld(), kWhite.WithAlpha(ShownColor(state).a),
              ShownMaterial(state));
}

std::string Label::ShownText() const {
  std::vector<TextSpan> spans;
  return style.richText ? ReadTags(text, style, spans) : text;
}

LayoutSize Label::WantedSize(Axis axis) const {
  // A wrapped height is reckoned from the width of the box, so the width has to be arranged first.
  const bool wraps = axis == Axis::Vertical && style.wrap;
  return {0, Along(axis, Set().PreferredSize(wraps ? Rect().Size().x : TextLayout::kUnlimited))};
}

}  // namespace engine::ui
