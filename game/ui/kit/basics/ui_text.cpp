#include "game/ui/kit/basics/ui_text.h"

#include "engine/data/translations.h"

namespace Tovaru::Game {

void UIText::OnCreated() {
  if (!localizeOnAwake) return;
  // Screens are filled while they are hidden, which is before their parts are created.
  if (!wasSet) SetLocalizeKey(localizeKey);
  bag += engine::The<engine::Translations>().OnChanged().Subscribe([this] { UpdateLocalization(); });
}

void UIText::SetLocalizeKey(const LocalizeKey& key, const TextParams& data) {
  const LocalizeKey& term = key.IsEmpty() ? localizeKey : key;
  if (term.IsEmpty()) {
    if (!data.empty()) SetCustomText(data.front());
    return;
  }
  const std::vector<engine::FormatValue> values(data.begin(), data.end());
  SetCustomText(Modify(engine::The<engine::Translations>().Get(term.Text(), values), termModification));
}

void UIText::SetTextParams(UITextData data) {
  cacheTextData = data;
  data.customOn ? SetCustomText(data.customText) : SetLocalizeKey(data.localizeKey, data.data);
}

void UIText::SetCustomText(std::string text) {
  wasSet = true;
  Label().SetText(text);
  changed.Raise(text);
}

void UIText::UpdateLocalization() {
  cacheTextData ? SetTextParams(*cacheTextData) : SetLocalizeKey(localizeKey);
}

void FormattedText::SetValues(std::initializer_list<engine::FormatValue> values) const {
  std::string text;
  for (const engine::FormatValue& value : values) text += engine::ToText(value) + " ";
  SetText(std::move(text));
}

}  // namespace Tovaru::Game
