#pragma once
#include "engine/data/translations.h"
#include "engine/render/typeset.h"
#include "engine/ui/layout.h"

namespace engine::ui {

// A text. In templates:
//
//   "text": "Battle"
//   "text": { "key": "HUB_BATTLE", "style": "title", "size": 52 }
//
// Styles stand in content/config/text_styles.json; whatever they say can be changed beside their name. A text
// given by its key follows the player's language.
class Label final : public Graphic, public IShowsText, public ILayoutSize {
 public:
  Label();

  const std::string& Text() const { return text; }  // with its tags
  void SetText(std::string value);
  // The translation of a key with its values: SetKey("PLURAL_DAYS", days).
  template <class... Values>
  void SetKey(std::string value, const Values&... values) {
    key = std::move(value);
    translate = [kept = std::tuple<Kept<Values>...>(values...)](const std::string& wanted) {
      return std::apply([&](const auto&... each) { return Translate(wanted, each...); }, kept);
    };
    Follow();
  }

  const TextStyle& Style() const { return style; }
  void SetStyle(const TextStyle& value);
  void SetStyle(std::string_view name);  // one that content/config/text_styles.json has
  void SetColor(Color value) override;   // of all that no tag colours

  // As it stands now: lines, letters, blank boxes. Their places are in box coordinates, see BoxToWorld.
  const TextLayout& Layout() const;
  Affine BoxToWorld() const;

  void OnCreated() override;
  void Draw(const DrawState& state) override;
  std::string ShownText() const override;  // without tags
  LayoutSize WantedSize(Axis axis) const override;

  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("key", self.key);
    field("style", self.style);
    TextStyle::Fields(self.style, field);  // changes to it, and with them the colour
    if constexpr (requires { self.color = self.style.color; }) self.color = self.style.color;
    field("touchable", self.touchable);
  }

 private:
  template <class T>
  using Kept = std::conditional_t<std::is_convertible_v<const T&, std::string_view>, std::string, T>;

  void Follow();
  void Show(std::string value);
  void Restyle();
  TextLayout& Set() const;

  std::string text, key;
  TextStyle style;
  std::function<std::string(const std::string& key)> translate;
  Subscription languages;
  mutable TextLayout layout;
  mutable bool isSet = false;  // the layout has the text and style of now
};

}  // namespace engine::ui
