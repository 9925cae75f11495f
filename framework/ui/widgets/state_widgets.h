#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "framework/ui/widgets/sprite_request.h"

// Widgets that look as their state is. Colours change at once, pictures when they have been loaded.

namespace Tovaru::GameCore {

enum class WidgetState : int32_t { Undefined = -1, Normal, Loading, Success, Error, Disabled };

// A value for each of the five looks.
template <class T>
struct ByState {
  T normal{}, loading{}, success{}, error{}, disabled{};

  const T& operator[](WidgetState state) const {
    return *std::array{&normal, &loading, &success, &error, &disabled}.at(size_t(state));
  }

  static void Fields(auto& self, auto& field) {
    field("normal", self.normal);
    field("loading", self.loading);
    field("success", self.success);
    field("error", self.error);
    field("disabled", self.disabled);
  }
};

constexpr ByState<engine::Color> kStateColors{
    engine::kWhite, {1, 0.92156863f, 0.015686275f, 1}, {0, 1, 0, 1}, {1, 0, 0, 1}, {0.5f, 0.5f, 0.5f, 1}};

// The flags of a widget with five looks. A change of one clears the others; a set without a change does
// nothing.
class StateFlags {
 public:
  virtual ~StateFlags() = default;

  bool IsLoading() const { return flag == WidgetState::Loading; }
  bool IsOnSuccess() const { return flag == WidgetState::Success; }
  bool IsOnError() const { return flag == WidgetState::Error; }
  void SetLoading(bool on) { SetFlag(WidgetState::Loading, on); }
  void SetOnSuccess(bool on) { SetFlag(WidgetState::Success, on); }
  void SetOnError(bool on) { SetFlag(WidgetState::Error, on); }

  virtual void ShowState(WidgetState state) = 0;  // whatever the flags say, and without changing them

 protected:
  void SetFlag(WidgetState which, bool on);
  virtual void UpdateView() { ShowState(flag); }
  WidgetState flag = WidgetState::Normal;
};

// Gives five looks to any graphics.
class SimpleGraphicsStateExtender final : public engine::Component, public StateFlags {
 public:
  bool IsDisabled() const { return flag == WidgetState::Disabled; }
  void SetDisabled(bool on) { SetFlag(WidgetState::Disabled, on); }
  void ShowState(WidgetState state) override;
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("colors", self.colors);
    field("sprites", self.sprites);
  }

 private:
  struct GraphicsColorState {
    engine::Ref<engine::ui::Graphic> graphic;
    ByState<engine::Color> colors = kStateColors;

    static void Fields(auto& self, auto& field) {
      field("graphic", self.graphic);
      ByState<engine::Color>::Fields(self.colors, field);
    }
  };
  struct GraphicsState {
    engine::Ref<engine::ui::Image> image;
    ByState<CoreSpriteName> names;  // none: the picture that it was made with

    static void Fields(auto& self, auto& field) {
      field("image", self.image);
      ByState<CoreSpriteName>::Fields(self.names, field);
    }
  };

  std::vector<GraphicsColorState> colors;
  std::vector<GraphicsState> sprites;
  std::vector<SpriteRequest::Sprite> defaultSprites;
  std::vector<SpriteRequest> requests;
  WidgetState currentState = WidgetState::Undefined;
};

// A button with five looks. It shows its icon when the look has one, and its text otherwise.
class StateExtendedButton final : public engine::ui::Button, public StateFlags {
 public:
  void ShowState(WidgetState state) override;
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    Button::Fields(self, field);
    field("textAlwaysShow", self.textAlwaysShow);
    field("imageAlwaysShow", self.imageAlwaysShow);
    field("targetText", self.targetText, {.optional = true});
    field("targetImage", self.targetImage, {.optional = true});
    field("backgroundImage", self.backgroundImage, {.optional = true});
    field("graphicsColors", self.graphicsColors);
    field("backgroundColors", self.backgroundColors);
    field("spriteNames", self.spriteNames);
  }

 private:
  void ShowLook(engine::ui::Look look, bool atOnce) override;
  void UpdateView() override;
  void ShowIcon(SpriteRequest::Sprite sprite);

  bool textAlwaysShow = false, imageAlwaysShow = false;
  engine::Ref<engine::ui::Label> targetText;
  engine::Ref<engine::ui::Image> targetImage, backgroundImage;
  ByState<engine::Color> graphicsColors = kStateColors, backgroundColors = kStateColors;
  ByState<CoreSpriteName> spriteNames;  // none: the icon that it was made with
  SpriteRequest::Sprite defaultSprite;
  SpriteRequest request;
};

// A field that looks empty, filled, wrong or written in. Its ground is the picture on its own object.
class StateExtendedInputField final : public engine::ui::InputField {
 public:
  enum class State : int32_t { Undefined = -1, Empty, Filled, Error, Active };

  bool IsOnError() const { return isOnError; }
  void SetOnError(bool on);
  State CurrentState() const { return currentState; }
  void UpdateVisualState();
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    InputField::Fields(self, field);
    field("empty", self.looks[size_t(State::Empty)]);
    field("filled", self.looks[size_t(State::Filled)]);
    field("error", self.looks[size_t(State::Error)]);
    field("active", self.looks[size_t(State::Active)]);
  }

  static constexpr engine::Color kErrorColor{0x8D / 255.0f, 0x21 / 255.0f, 0x09 / 255.0f, 1};

 private:
  static constexpr engine::Color kEmptyColor{0xF9 / 255.0f, 0xF9 / 255.0f, 0xF9 / 255.0f, 1};
  static constexpr engine::Color kHintColor{0xAC / 255.0f, 0xB6 / 255.0f, 0xB3 / 255.0f, 1};
  struct FieldLook {
    engine::Color color, hintColor;
    CoreSpriteName sprite;  // none: the picture that it was made with

    static void Fields(auto& self, auto& field) {
      field("color", self.color);
      field("hintColor", self.hintColor);
      field("sprite", self.sprite);
    }
  };
  void ShowLook(engine::ui::Look look, bool atOnce) override;

  FieldLook looks[4] = {{kEmptyColor, kHintColor, {}},
                        {engine::kWhite, kHintColor, {}},
                        {engine::kWhite, kErrorColor, {}},
                        {engine::kWhite, kHintColor, {}}};
  bool isOnError = false, hasAtlas = false;
  State currentState = State::Undefined;
  engine::Ref<engine::ui::Image> background;
  SpriteRequest::Sprite defaultSprite;
  SpriteRequest request;
};

// A field with a title above it, and below it what is wrong.
class ErrorInputView final : public engine::Component {
 public:
  bool IsError() const { return isError; }
  void SetError(bool on);
  const std::string& ErrorMessage() const { return errorMessage; }
  void SetErrorMessage(std::string message);

  static void Fields(auto& self, auto& field) {
    field("title", self.title);
    field("titleNormalColor", self.titleNormalColor);
    field("titleErrorColor", self.titleErrorColor);
    field("inputField", self.inputField);
    field("errorTextContainer", self.errorTextContainer);
    field("errorText", self.errorText);
  }

 private:
  engine::Ref<engine::ui::Label> title, errorText;
  engine::Color titleNormalColor = engine::kWhite, titleErrorColor = StateExtendedInputField::kErrorColor;
  engine::Ref<StateExtendedInputField> inputField;
  engine::Ref<engine::Object> errorTextContainer;
  bool isError = false;
  std::string errorMessage;
};

}  // namespace Tovaru::GameCore
