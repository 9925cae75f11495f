#pragma once
#include "engine/ui/canvas.h"
#include "framework/ui/scaling/atlas.h"

// Components that say how large a part of the interface is shown. Others find them by their key in UICache.

namespace Tovaru::GameCore::Scaling {

class KeyedScaler : public engine::Component, public Resolutor::IScaleSelector {
 public:
  void OnCreated() override;
  Resolutor::Scale GraphicScale() const override { return Resolutor::ScaleOf(CurrentScale()); }

  static void Fields(auto& self, auto& field) { field("key", self.key, {.required = true}); }

 private:
  std::string key;
};

// Shows the canvas beside it in whole pixels: as many for each unit as let the reference fit, but two at
// least.
class DpiCanvasScaler final : public KeyedScaler {
 public:
  void OnCreated() override;
  float CurrentScale() const override;

  static void Fields(auto& self, auto& field) {
    KeyedScaler::Fields(self, field);
    field("referenceResolution", self.referenceResolution);
  }

 private:
  void FitCanvas();
  engine::Vec2 referenceResolution{320, 568};
};

// Follows a rule that content files choose.
class DpiPrefsScaler final : public KeyedScaler {
 public:
  float CurrentScale() const override { return float(std::max(2, int32_t(GraphicScale()))); }
  Resolutor::Scale GraphicScale() const override {
    return selectorPrefs ? selectorPrefs->CurrentScale() : Resolutor::Scale::Undefined;
  }

  static void Fields(auto& self, auto& field) {
    KeyedScaler::Fields(self, field);
    field("selectorPrefs", self.selectorPrefs, {.required = true});
  }

 private:
  Resolutor::AnyScaleSelector selectorPrefs;
};

// Only tells how large a reference fits the window, for layouts that keep clear of notches.
class SafeAreaCanvasScaler final : public KeyedScaler {
 public:
  float CurrentScale() const override {
    return std::max(Resolutor::SmallerRatio(referenceResolution), minScale);
  }

  static void Fields(auto& self, auto& field) {
    KeyedScaler::Fields(self, field);
    field("referenceResolution", self.referenceResolution);
    field("minScale", self.minScale);
  }

 private:
  engine::Vec2 referenceResolution{320, 568};
  float minScale = 2;
};

// Gives the image beside it a picture out of the atlas with this key, unless it has one, and goes.
class ImageScaler final : public engine::Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("spriteName", self.spriteName, {.required = true});
  }

 private:
  static engine::Task<> Show(engine::Ref<ImageScaler> self, UICache::Atlas atlas);
  std::string key, spriteName;
};

}  // namespace Tovaru::GameCore::Scaling
