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

  static void Fields(auto& self, auto& field) {
    field("selectRect", self.selectRect);
    field("languageText", self.languageText);
    field("flag", self.flag);
    field("button", self.button);
    field("selectMarkObject", self.selectMarkObject);
    field("defaultBgContainer", self.defaultBgContainer);
    field("selectBgContainer", self.selectBgContainer);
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

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("currentLanguageText", self.currentLanguageText);
    field("flagsRoot", self.flagsRoot);
    field("flagTemplate", self.flagTemplate);
    field("inputBlockerButton", self.inputBlockerButton);
    field("selectButton", self.selectButton);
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
