#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/settings/settings_services.h"
#include "framework/ui/widgets/sprite_request.h"

// The maker's other games, as rows of buttons that lead to the store.

namespace Tovaru::GameCore::Features::Settings {

// It shows its loader until it is given a game, or told that there is none for it.
class BaseGameButton : public engine::Component {
 public:
  void SetData(IGameBanners& games, int32_t index);
  virtual void SetAsPlaceholder();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("icon", self.icon);
    field("title", self.title);
    field("loader", self.loader);
    field("placeholderImage", self.placeholderImage);
    field("titleSubstringsToRemove", self.titleSubstringsToRemove);
  }

 protected:
  virtual std::string TitleOf(std::string name) const;

 private:
  void ShowIcon(SpriteRequest::Sprite sprite);
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> title;
  engine::Ref<engine::ui::Group> loader;
  engine::Ref<engine::Object> placeholderImage;
  std::vector<std::string> titleSubstringsToRemove;
  std::optional<std::string> link;
  SpriteRequest request;
};

// An icon with the name below it.
class GameButton final : public BaseGameButton {
 public:
  void SetAsPlaceholder() override;
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    BaseGameButton::Fields(self, field);
    field("placeholderTextContainer", self.placeholderTextContainer);
    field("useOrientationSize", self.useOrientationSize);
    field("buttonRect", self.buttonRect);
    field("portraitIconSize", self.portraitIconSize);
    field("landscapeIconSize", self.landscapeIconSize);
  }

 private:
  std::string TitleOf(std::string name) const override;
  engine::Ref<engine::Object> placeholderTextContainer, buttonRect;
  bool useOrientationSize = false;
  float portraitIconSize = 0, landscapeIconSize = 0;
};

// A row with the icon, the name and an offer to download.
class GameDownloadButton final : public BaseGameButton {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    BaseGameButton::Fields(self, field);
    field("portraitHeight", self.portraitHeight, {.required = true});
    field("landscapeHeight", self.landscapeHeight, {.required = true});
  }

 private:
  int32_t portraitHeight = 0, landscapeHeight = 0;
};

// Lays out waiting buttons of either kind, gives them their games when the list has come, and then destroys
// its own object.
class GameButtonSpawnController final : public engine::Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("spawnRoot", self.spawnRoot);
    field("buttonTemplate", self.buttonTemplate);
    field("scrollRect", self.scrollRect, {.optional = true});
    field("section", self.section, {.optional = true});
    field("startIndex", self.startIndex, {.min = 0});
    field("count", self.count);
    field("placeholdersCount", self.placeholdersCount, {.min = 0});
  }

 private:
  BaseGameButton& Spawn();
  void Fill();

  engine::Ref<engine::Object> spawnRoot;
  engine::Ref<BaseGameButton> buttonTemplate;
  engine::Ref<engine::ui::ScrollView> scrollRect;
  engine::Ref<engine::Object> section;  // hidden when the game knows of no other games
  int32_t startIndex = 0, count = -1;   // of the banners that it shows; below 0: all the rest
  int32_t placeholdersCount = 3;
  engine::Ref<IGameBanners> games;
  std::vector<engine::Ref<BaseGameButton>> waiting;
};

// Enlarges its object on wide screens.
class GamesContentScaler final : public engine::Component {
 public:
  void OnStarted() override { StartRoutine(Scale()); }

  static void Fields(auto& self, auto& field) { field("scales", self.scales); }

 private:
  struct ScaleByWidth {
    float targetWidth = 0, scale = 1;  // the scale for what is wider

    static void Fields(auto& self, auto& field) {
      field("targetWidth", self.targetWidth);
      field("scale", self.scale);
    }
  };
  engine::Routine Scale();
  std::vector<ScaleByWidth> scales;
};

// A line that names the store in which the games are.
class GamesDescriptionView final : public engine::Component {
 public:
  const std::string& GetLocalizationKey() const { return androidStoreKey; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("descriptionText", self.descriptionText);
    field("androidStoreKey", self.androidStoreKey, {.required = true});
    field("appStoreKey", self.appStoreKey);
    field("toUpper", self.toUpper);
  }

 private:
  engine::Ref<engine::ui::Label> descriptionText;
  std::string androidStoreKey, appStoreKey;
  bool toUpper = false;
};

}  // namespace Tovaru::GameCore::Features::Settings
