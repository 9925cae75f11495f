#pragma once
#include "engine/ui/element.h"
#include "framework/ui/scaling/scales.h"

// Moves, pads or resizes single elements once, so that notches, rounded corners and bars of the system hide
// nothing of them.
//
//   { "name": "Screen", "components": [
//     { "type": "SafeAreaCanvasScaler", "key": "game" },
//     { "type": "SafeAreaData", "key": "game", "bottomSafeAreaFactor": 0.5 }] }
//   { "name": "Header", "components": [
//     { "type": "SafeAreaGameKey" },
//     { "type": "SafeAreaPos", "sides": ["top"] }] }

namespace Tovaru::SafeArea {

// How the elements with one key see the screen.
class SafeAreaData final : public engine::Component {
 public:
  const std::string& Key() const { return key; }
  void SetKey(std::string next);
  Resolutor::IScaleSelector* ScaleSelector() const;
  float ScaleFactor() const;  // pixels per unit
  float BottomSafeAreaFactor() const { return bottomSafeAreaFactor; }
  engine::Rect Area() const;  // in pixels; as far from the left edge as from the right one

  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("scaleSelector", self.scaleSelector, {.optional = true});
    field("key", self.key);
    field("bottomSafeAreaFactor", self.bottomSafeAreaFactor);
  }

 private:
  mutable engine::Ref<Resolutor::IScaleSelector> scaleSelector;  // the one beside it unless another is named
  std::string key;
  float bottomSafeAreaFactor = 1;
  bool started = false;
};

class SafeAreaDataContainer {
 public:
  void Register(SafeAreaData& data) { dataByKey[data.Key()] = &data; }  // in place of an earlier one
  void Unregister(const SafeAreaData& data);
  SafeAreaData* TryGetData(const std::string& key) const;

 private:
  std::map<std::string, engine::Ref<SafeAreaData>> dataByKey;
};

// Gives its key to the elements that stand before or after it on its object, or else to the settings there,
// and goes.
class SafeAreaKey : public engine::Component {
 public:
  void OnCreated() override;

 protected:
  explicit SafeAreaKey(const char* key) : key(key) {}

 private:
  const char* key;
};
// Everything below keeps the distances from the screen's edges that hold for the framework's screens.
struct SafeAreaCoreKey final : SafeAreaKey {
  SafeAreaCoreKey() : SafeAreaKey("core") {}
};
// Everything below keeps the distances from the screen's edges that hold for the game's screens.
struct SafeAreaGameKey final : SafeAreaKey {
  SafeAreaGameKey() : SafeAreaKey("game") {}
};

// Base of all that keep clear of what is hidden. Each does so once in its life, when it starts.
class SafeAreaElement : public engine::ui::RectComponent {
 public:
  void UpdateSafeArea();  // at once, for those who need its place now
  void SetDataKey(std::string key) { dataKey = std::move(key); }

  // What is hidden at each edge, in units.
  float TopOffset() const;
  float BottomOffset() const;
  float LeftOffset() const;
  float RightOffset() const;

  void OnCreated() override;
  void OnStarted() override { UpdateSafeArea(); }

  static void Fields(auto& self, auto& field) {
    field("inAwake", self.inAwake);
    field("dataKey", self.dataKey);
  }

 protected:
  virtual void UpdatePaddings() = 0;
  float ScaleFactor() const { return scaleFactor; }

 private:
  bool inAwake = false;  // already when it is created
  std::string dataKey;
  engine::Rect safeArea;
  float scaleFactor = 1, bottomSafeAreaFactor = 1;
  bool isUpdate = false;
};

}  // namespace Tovaru::SafeArea
