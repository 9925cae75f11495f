#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Resolutor {

// The steps in which pictures for different screens are made.
enum class Scale : int32_t { Undefined = 0, x2 = 2, x3, x4, x5 };
inline engine::NameTable<Scale> EnumNames(Scale) {
  return {{"x2", Scale::x2}, {"x3", Scale::x3}, {"x4", Scale::x4}, {"x5", Scale::x5}};
}
inline std::string FolderName(Scale scale) {
  return scale == Scale::Undefined ? "Undefined" : "x" + std::to_string(int32_t(scale));
}
Scale ScaleOf(float factor);  // of pixels per unit: 2.9 is x2, 7.5 is x5

// How large a part of the interface is shown just now.
class IScaleSelector {
 public:
  virtual ~IScaleSelector() = default;
  virtual Scale GraphicScale() const = 0;
  virtual float CurrentScale() const = 0;  // pixels per unit
};

// The window's size over a reference: for the axis on which less fits, or more.
float SmallerRatio(engine::Vec2 reference);
float LargerRatio(engine::Vec2 reference);

// ---- Rules that choose a step, as records in content files ----

// Chooses the scale of pictures.
class ScaleSelector {
 public:
  virtual ~ScaleSelector() = default;
  virtual Scale CurrentScale() const = 0;
};
using AnyScaleSelector = std::shared_ptr<ScaleSelector>;

// The same scale of pictures on every device.
struct ConstantScaleSelector final : ScaleSelector {
  Scale scale = Scale::x2;
  Scale CurrentScale() const override { return scale; }

  static void Fields(auto& self, auto& field) { field("scale", self.scale); }
};

// By how much larger the screen is than a reference.
struct DpiBasedScaleSelector final : ScaleSelector {
  enum class Rule : int32_t { Less = 1, Great = 2, Equal = 4, LessOrEqual = 5, GreatOrEqual = 6 };
  friend engine::NameTable<Rule> EnumNames(Rule) {
    return {{"<", Rule::Less},
            {">", Rule::Great},
            {"=", Rule::Equal},
            {"<=", Rule::LessOrEqual},
            {">=", Rule::GreatOrEqual}};
  }
  struct ScalingRule {
    Rule rule = Rule::GreatOrEqual;
    float dpiValue = 0;
    Scale scale = Scale::x2;

    bool Holds(float factor) const;
    static void Fields(auto& self, auto& field) {
      field("rule", self.rule);
      field("dpiValue", self.dpiValue);
      field("scale", self.scale);
    }
  };

  engine::Vec2 referenceResolution{320, 568};
  std::vector<ScalingRule> rules;    // the first that holds decides
  AnyScaleSelector reserveSelector;  // when none does
  Scale CurrentScale() const override;

  static void Fields(auto& self, auto& field) {
    field("referenceResolution", self.referenceResolution);
    field("rules", self.rules);
    field("reserveSelector", self.reserveSelector);
  }
};

// Chooses the scale of pictures by the device's memory.
struct MemoryBasedSelector final : ScaleSelector {
  int32_t minMemoryMB = 512;
  AnyScaleSelector lessMemorySelector, moreMemorySelector;  // the second for devices that have more
  Scale CurrentScale() const override;

  static void Fields(auto& self, auto& field) {
    field("minMemoryMB", self.minMemoryMB);
    field("lessMemorySelector", self.lessMemorySelector, {.required = true});
    field("moreMemorySelector", self.moreMemorySelector, {.required = true});
  }
};

// Every platform may have a rule of its own. The game shows itself as it does on Android.
struct PlatformSelector final : ScaleSelector {
  AnyScaleSelector androidSelector, iOSSelector;
  Scale CurrentScale() const override;

  static void Fields(auto& self, auto& field) {
    field("androidSelector", self.androidSelector, {.required = true});
    field("iOSSelector", self.iOSSelector);
  }
};

void DeclareScaleSelectors();

}  // namespace Tovaru::Resolutor
