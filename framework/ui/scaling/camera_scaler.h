#pragma once
#include "engine/camera/camera.h"

namespace Tovaru::GameCore::Scaling {

// Whether the width (0) or the height (1) of a reference decides how large everything is shown; once for all.
struct ScreenMatch {
  float matchWidthOrHeight = 0;
};

// Decides it by the shape of the screen.
class ScalePreferences final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("switchRatio", self.switchRatio);
    field("simpleCompare", self.simpleCompare);
    field("pref", self.pref);
    field("lessMatchValue", self.lessMatchValue);
    field("greaterMatchValue", self.greaterMatchValue);
  }

 private:
  float switchRatio = 0.56f;   // height over width
  bool simpleCompare = false;  // compares with the shape of `pref` instead
  engine::Vec2 pref;
  float lessMatchValue = 0;     // for screens that are higher
  float greaterMatchValue = 1;  // for the others
};

// Hands the decision to the canvas or the camera scaler beside it, and goes.
class ScaleSetup final : public engine::Component {
 public:
  void OnCreated() override;
};

// Lets the camera beside it show the world as large as a canvas with the same settings shows the interface.
class OrthographicScaler final : public engine::Component {
 public:
  enum class ScaleMode : int32_t { ConstantPixelSize, ScaleWithScreenSize, ConstantPhysicalSize };
  enum class ScreenMatchMode : int32_t { MatchWidthOrHeight, Expand, Shrink };
  enum class Unit : int32_t { Centimeters, Millimeters, Inches, Points, Picas };

  ScaleMode uiScaleMode = ScaleMode::ConstantPixelSize;
  float referencePixelsPerUnit = 100;
  float scaleFactor = 1;                       // ConstantPixelSize: pixels per unit
  engine::Vec2 referenceResolution{800, 600};  // ScaleWithScreenSize
  ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
  float matchWidthOrHeight = 0;
  Unit physicalUnit = Unit::Points;  // ConstantPhysicalSize
  float fallbackScreenDPI = 96;      // where the screen says nothing
  float defaultSpriteDPI = 96;
  bool centerizePosition = true;  // the lower left corner of what it shows at first is (0, 0)

  float ScreenScale() const { return scale * pixelsPerUnit; }
  engine::Vec2 ScreenSize() const;  // in units of the world

  void OnCreated() override;
  void OnActivated() override { Handle(); }
  void OnFrame() override { Handle(); }
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("uiScaleMode", self.uiScaleMode);
    field("referencePixelsPerUnit", self.referencePixelsPerUnit);
    field("scaleFactor", self.scaleFactor);
    field("referenceResolution", self.referenceResolution);
    field("screenMatchMode", self.screenMatchMode);
    field("matchWidthOrHeight", self.matchWidthOrHeight);
    field("physicalUnit", self.physicalUnit);
    field("fallbackScreenDPI", self.fallbackScreenDPI);
    field("defaultSpriteDPI", self.defaultSpriteDPI);
    field("centerizePosition", self.centerizePosition);
  }

 private:
  void Handle();
  float ScaleWithScreen() const;
  void Show(float nextScale, float nextPixelsPerUnit);
  float scale = 1, pixelsPerUnit = 100;  // as it was shown last
};

inline engine::NameTable<OrthographicScaler::ScaleMode> EnumNames(OrthographicScaler::ScaleMode) {
  using Mode = OrthographicScaler::ScaleMode;
  return {{"pixels", Mode::ConstantPixelSize},
          {"screen", Mode::ScaleWithScreenSize},
          {"physical", Mode::ConstantPhysicalSize}};
}
inline engine::NameTable<OrthographicScaler::ScreenMatchMode> EnumNames(OrthographicScaler::ScreenMatchMode) {
  using Mode = OrthographicScaler::ScreenMatchMode;
  return {{"match", Mode::MatchWidthOrHeight}, {"expand", Mode::Expand}, {"shrink", Mode::Shrink}};
}
inline engine::NameTable<OrthographicScaler::Unit> EnumNames(OrthographicScaler::Unit) {
  using Unit = OrthographicScaler::Unit;
  return {{"centimetres", Unit::Centimeters},
          {"millimetres", Unit::Millimeters},
          {"inches", Unit::Inches},
          {"points", Unit::Points},
          {"picas", Unit::Picas}};
}

}  // namespace Tovaru::GameCore::Scaling
