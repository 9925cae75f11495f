/*
 * Lists the active languages as flags and changes the current one in two steps. A tap makes a flag
 * pending, which lays the shared select button over it; a tap on that button confirms, and one on
 * the input blocker cancels. The pending flag is the state that joins these steps, and it changes
 * through SetPending alone. Confirm passes the code to the localization feature and then marks the
 * flags anew.
 */
#include "framework/ui/settings/languages_fragment.h"

#include "framework/core/tqgc.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::GameCore::Features::Settings {

// The code "en" gives "LANGUAGE_EN".
std::string LanguageKey(std::string_view code) { return "LANGUAGE_" + engine::ToUpper(code); }

std::string CurrentOfferedLanguage(const Localization::LocalizationFeature& texts) {
  return texts.LanguagesContainer().GetLanguageCode(texts.CurrentLanguageCode());
}

void LanguageFlagController::SetData(std::string languageCode,
                                     const AddressableSprites::AddressableSprite& picture) {
  code = std::move(languageCode);
  languageText->SetKey(LanguageKey(code));
  flag->SetSprite(picture).Forget();
  SetPending(false);
}

void LanguageFlagController::SetPending(bool on) {
  defaultBgContainer->SetActive(!on);
  selectBgContainer->SetActive(on);
  // The flag's own button goes while it is pending, leaving the place to the select button.
  button->GetObject().SetActive(!on);
}

// ---- The page ----

void LanguagesFragment::Inject(const Screens::FragmentOptions& options) {
  texts = FindThe<Localization::LocalizationFeature>();
  if (const auto* own = options.As<Screens::LanguagesFragmentOptions>()) onClose = own->OnCloseAction;
}

void LanguagesFragment::OnStarted() {
  Fragment::OnStarted();
  // SpawnFlags, UpdateView and Confirm use texts unchecked; they are reached only past this line.
  if (!texts) return;
  bag += selectButton->OnClick().Subscribe([this] { Confirm(); });
  bag += inputBlockerButton->OnClick().Subscribe([this] { SetPending(nullptr); });
  bag += The<engine::ui::Layouts>().OnFinished().Subscribe([this] { PlaceSelectButton(); });
  SpawnFlags();
  UpdateView();
}

void LanguagesFragment::SpawnFlags() {
  // A copy that the loop uses up. The order on the page is that of the container, not of this
  // list.
  std::vector<std::string> active = texts->GetActiveLanguageCodeList();
  for (const auto& language : texts->LanguagesContainer().languages) {
    const std::string& code = language.languageCode;
    if (!std::erase(active, code)) continue;  // which also leaves out one that is repeated
    const auto country = countryOfLanguage.find(code);
    engine::Object& view = engine::Copy(flagTemplate->GetObject(), flagsRoot.Get());
    view.SetName(code);
    view.SetActive(true);
    auto& flag = view.Get<LanguageFlagController>();
    // A language without an entry in the map uses its own code as the country.
    flag.SetData(code,
                 The<CountriesContainer>().Flag(country == countryOfLanguage.end() ? code : country->second));
    bag += flag.OnButtonClicked().Subscribe([this, &flag] { SetPending(&flag); });
    flags.emplace_back(&flag);
  }
}

void LanguagesFragment::UpdateView() {
  const std::string current = CurrentOfferedLanguage(*texts);
  currentLanguageText->SetKey(LanguageKey(current));
  // Compares with the offered code that stands for the current language, since the current code
  // itself may not be in the list.
  for (const auto& flag : flags) flag->SetSelected(flag->Code() == current);
}

void LanguagesFragment::SetPending(LanguageFlagController* flag) {
  // The former flag is reset first, so at most one is pending; null just clears it and hides both
  // buttons.
  if (pending) pending->SetPending(false);
  pending = flag;
  if (flag) flag->SetPending(true);
  selectButton->GetObject().SetActive(flag);
  inputBlockerButton->GetObject().SetActive(flag);
  PlaceSelectButton();
}

// Again in every frame, so that it follows the list.
void LanguagesFragment::PlaceSelectButton() {
  if (!pending) return;
  engine::Object& button = selectButton->GetObject();
  const engine::Object& place = pending->SelectRect();
  // The pivot comes first, because size and position are both taken relative to it.
  button.Rect().SetPivot(place.Rect().Pivot());
  button.Rect().SetSize(place.Rect().Size());
  button.SetPosition(place.Position());
}

void LanguagesFragment::Confirm() {
  // The code is copied before SetPending(nullptr), which forgets the flag. It stays empty if
  // nothing was pending, and then the language is left alone.
  const std::string code = pending ? pending->Code() : "";
  SetPending(nullptr);
  if (code.empty()) return;
  texts->SetCurrentLanguageCode(code);
  UpdateView();
}

void LanguagesFragment::Hide(Block<> onHide) {
  SetPending(nullptr);
  Fragment::Hide(std::move(onHide));
  // The exchange empties onClose before it is called, so hiding the page twice calls it once.
  DelegateUtils::SafeInvoke(std::exchange(onClose, {}));
}

}  // namespace Tovaru::GameCore::Features::Settings
