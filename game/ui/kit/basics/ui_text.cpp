/*
 * Turns what a UIText was last given into words for the label beside it. The setters of text end
 * in UpdateLocalization, which asks Words, sets the label and then raises the event, so listeners
 * find the label already changed.
 */
#include "game/ui/kit/basics/ui_text.h"

#include "engine/data/translations.h"

namespace Tovaru::Game {

void UIText::OnCreated() {
  // Switched off, this also leaves out the subscription, so a change of language does not reach
  // the text.
  if (!localizeOnAwake) return;
  UpdateLocalization();
  bag += engine::The<engine::Translations>().OnChanged().Subscribe([this] { UpdateLocalization(); });
}

void UIText::SetTextParams(UITextData data) {
  shown = std::move(data);
  UpdateLocalization();
}

void UIText::UpdateLocalization() {
  const std::optional<std::string> words = Words();
  // No term and no parameters: the label keeps its text and no event is raised.
  if (!words) return;
  Label().SetText(*words);
  changed.Raise(*words);
}

std::optional<std::string> UIText::Words() const {
  const auto& [isCustom, text, key, data] = shown;
  // Only a translated term gets the letter case; custom text and a bare first parameter stay as
  // given.
  if (isCustom) return text;
  const LocalizeKey& term = key.IsEmpty() ? localizeKey : key;
  if (term.IsEmpty()) return data.empty() ? std::nullopt : std::optional(data.front());
  const std::vector<engine::FormatValue> values(data.begin(), data.end());
  return Modify(engine::The<engine::Translations>().Get(term.Text(), values), termModification);
}

void FormattedText::SetValues(std::initializer_list<engine::FormatValue> values) const {
  std::string text;
  for (const engine::FormatValue& value : values) text += engine::ToText(value) + " ";
  SetText(std::move(text));
}

}  // namespace Tovaru::Game
