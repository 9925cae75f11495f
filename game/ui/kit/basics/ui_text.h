#pragma once
#include "engine/ui/label.h"
#include "foundation/base/keys.h"
#include "framework/localization/localizator.h"

namespace Tovaru::GameCore::Features::Localization {

inline engine::NameTable<Modificator> EnumNames(Modificator) {
  using enum Modificator;
  return {{"keep", DontModify},
          {"upper", ToUpper},
          {"lower", ToLower},
          {"upper first", ToUpperFirst},
          {"title", ToTitle}};
}

}  // namespace Tovaru::GameCore::Features::Localization

namespace Tovaru::Game {

using TextParams = std::vector<std::string>;

// What a UIText shows: a text or number as it is, or a term with its parameters.
struct UITextData {
  UITextData(std::string text) : customOn(true), customText(std::move(text)) {}
  UITextData(const char* text) : UITextData(std::string(text)) {}
  UITextData(int32_t number) : UITextData(engine::ToText(number)) {}
  UITextData(float number) : UITextData(engine::ToText(number)) {}
  UITextData(LocalizeKey key, TextParams data = {}) : localizeKey(std::move(key)), data(std::move(data)) {}
  explicit UITextData(TextParams data) : data(std::move(data)) {}

  bool customOn = false;
  std::string customText;
  LocalizeKey localizeKey;  // empty: the text's own
  TextParams data;
};

// Gives the label beside it a term of its own, which code only fills, and a letter case:
//
//   "text": { "style": "button" }, "uiText": { "key": "WAVE_OF", "case": "keep" }
//
// Where neither is needed, the label alone will do.
class UIText final : public engine::Component {
 public:
  void SetTextParams(UITextData data);  // shown anew, with its parameters, when the language changes
  // With neither this key nor its own, the first parameter is shown as it is.
  void SetLocalizeKey(const LocalizeKey& key, const TextParams& data = {}) { SetTextParams({key, data}); }
  void SetText(const TextParams& data) { SetTextParams(UITextData(data)); }
  void SetCustomText(std::string text) { SetTextParams(std::move(text)); }
  void SetColor(engine::Color color) { Label().SetColor(color); }
  void UpdateLocalization();

  const LocalizeKey& Key() const { return localizeKey; }
  engine::ui::Label& Label() const { return GetObject().Get<engine::ui::Label>(); }
  const engine::Event<const std::string&>& OnValueChanged() const { return changed; }

  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("key", self.localizeKey);
    field("case", self.termModification);
    field("localizeOnAwake", self.localizeOnAwake);
  }

 private:
  using Modificator = GameCore::Features::Localization::Modificator;
  std::optional<std::string> Words() const;

  LocalizeKey localizeKey;
  Modificator termModification = Modificator::ToUpper;
  bool localizeOnAwake = true;
  // Screens are filled while they are hidden, which is before their parts are created.
  UITextData shown{TextParams()};
  engine::EventSource<const std::string&> changed;
};

// A label with the wording around its values, as a field of a component:
//
//   "amountText": { "textComponent": "#Amount", "format": "x{0}" }
//
// Without a label it does nothing.
struct FormattedText {
  template <class... Values>
  void FormatText(const Values&... values) const {
    SetText(engine::Format(format, values...));
  }
  void SetText(std::string text) const {
    if (textComponent) textComponent->SetText(std::move(text));
  }
  void SetValues(std::initializer_list<engine::FormatValue> values) const;  // each with a blank behind it
  void SetTextColor(engine::Color color) const {
    if (textComponent) textComponent->SetColor(color);
  }

  static void Fields(auto& self, auto& field) {
    field("textComponent", self.textComponent, {.optional = true});
    field("format", self.format);
  }

  engine::Ref<engine::ui::Label> textComponent;
  std::string format = "{0}";
};

}  // namespace Tovaru::Game
