#pragma once
#include "framework/localization/localization_feature.h"
#include "framework/ui/panels/fragment.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Settings {

std::string LanguageKey(std::string_view code);  // of its name
// The one that stands for the current language.
std::string CurrentOfferedLanguage(const Localization::LocalizationFeature& texts);

// One language of the list.
class LanguageFlagController final : public engine::Component {
 public:
  const std::string& Code() const { return code; }
  void SetData(std::string languageCode, const AddressableSprites::AddressableSprite& picture);
  void SetSelected(bool on) { selectMarkObject->SetActive(on); }  // it is the current language
  void SetPending(bool on);                                       // it was tapped, and waits to be confirmed
  const engine::Event<>& OnButtonClicked() const { return button->OnClick(); }
  const engine::Object& SelectRect() const { return *selectRect; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("selectRect", self.selectRect, {.required = true});
    field("languageText", self.languageText, {.required = true});
    field("flag", self.flag, {.required = true});
    field("button", self.button, {.required = true});
    field("selectMarkObject", self.selectMarkObject, {.required = true});
    field("defaultBgContainer", self.defaultBgContainer, {.required = true});
    field("selectBgContainer", self.selectBgContainer, {.required = true});
  }

 private:
  engine::Ref<engine::Object> selectRect, selectMarkObject, defaultBgContainer, selectBgContainer;
  engine::Ref<engine::ui::Label> languageText;
  engine::Ref<AddressableSpriteView> flag;
  engine::Ref<engine::ui::Button> button;
  std::string code;
};

// The languages that there are. A tap lays a button over one, and that button chooses it.
class LanguagesFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::Languages> {
 public:
  void Inject(const Screens::FragmentOptions& options);
  void Hide(Block<> onHide) override;
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("currentLanguageText", self.currentLanguageText, {.required = true});
    field("flagsRoot", self.flagsRoot, {.required = true});
    field("flagTemplate", self.flagTemplate, {.required = true});
    field("inputBlockerButton", self.inputBlockerButton, {.required = true});
    field("selectButton", self.selectButton, {.required = true});
    field("countryOfLanguage", self.countryOfLanguage);
  }

 private:
  void SpawnFlags();
  void UpdateView();
  void SetPending(LanguageFlagController* flag);
  void PlaceSelectButton();
  void Confirm();

  engine::Ref<engine::ui::Label> currentLanguageText;
  engine::Ref<engine::Object> flagsRoot;
  engine::Ref<LanguageFlagController> flagTemplate;
  engine::Ref<engine::ui::Button> inputBlockerButton, selectButton;
  std::map<std::string, std::string> countryOfLanguage;  // for its flag, where the two codes differ

  engine::Ref<Localization::LocalizationFeature> texts;
  std::vector<engine::Ref<LanguageFlagController>> flags;
  engine::Ref<LanguageFlagController> pending;
  Block<> onClose;
};

}  // namespace Tovaru::GameCore::Features::Settings
