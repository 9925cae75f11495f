#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/base/callbacks.h"

// What lies over a fragment. Each of these has a group on its object.

namespace Tovaru::GameCore::Features::Screens {

namespace LocalizationKeys {
constexpr const char* ErrorCommonTitle = "CLANS_ERROR_COMMON_TITLE";
constexpr const char* ErrorCommonDescription = "CLANS_ERROR_COMMON_DESCRIPTION";
}  // namespace LocalizationKeys

struct LoaderRequest {
  std::string title;                                   // in the player's language
  std::optional<engine::Color> background, textColor;  // none: as they are
  bool force = false;                                  // at once, without a fade
  Block<> onAnimationEnded;                            // of the fade
};

// Covers a page that is loading, for as long as anybody asks for that.
class FragmentLoaderController final : public engine::Component {
 public:
  // Does nothing for one that has asked already.
  void ShowRequest(const void* requester, const LoaderRequest& request);
  void HideRequest(const void* requester);
  engine::Color TextColor() const { return titleText->GetColor(); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText);
    field("background", self.background);
  }

 private:
  engine::Ref<engine::ui::Label> titleText;
  engine::Ref<engine::ui::Image> background;
  std::vector<const void*> requesters;
};

// Covers a page that could not be loaded, and offers to try again.
class FragmentErrorController final : public engine::Component {
 public:
  // Ignored without a way to try again, and while it waits for the player already.
  void Show(Block<> repeat, const std::string& titleKey, const std::string& messageKey);
  void Hide();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText);
    field("messageText", self.messageText);
    field("repeatButton", self.repeatButton);
  }

 private:
  engine::Ref<engine::ui::Label> titleText, messageText;
  engine::Ref<engine::ui::Button> repeatButton;
  Block<> repeatBlock;
};

// The button that leads back to the top of a long page. It is seen only while it can be used.
class ScrollButtonControl final : public engine::Component {
 public:
  void SetClickCallback(Block<> callback) { onClick = std::move(callback); }
  void Show() { SetUsable(true); }
  void Hide() { SetUsable(false); }
  void OnCreated() override;

 private:
  void SetUsable(bool on);
  Block<> onClick;
};

}  // namespace Tovaru::GameCore::Features::Screens
