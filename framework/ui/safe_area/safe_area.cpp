/*
 * Works out how much of each screen edge is hidden and gives it to interface elements in their own
 * units. Settings register under a key when they start, and an element looks its key up once,
 * copies the area and factors, and then applies its padding. An element that finds no settings
 * uses the plain screen area.
 */
#include "framework/ui/safe_area/safe_area.h"

#include "engine/platform/screen.h"

using engine::Screen;
using engine::The;

namespace Tovaru::SafeArea {

// ---- Settings ----

void SafeAreaData::OnStarted() {
  started = true;
  The<SafeAreaDataContainer>().Register(*this);
}

void SafeAreaData::SetKey(std::string next) {
  // This has to happen under the old key, since Unregister looks the entry up by it.
  if (started) The<SafeAreaDataContainer>().Unregister(*this);
  key = std::move(next);
  if (started) The<SafeAreaDataContainer>().Register(*this);
}

Resolutor::IScaleSelector* SafeAreaData::ScaleSelector() const {
  if (!scaleSelector) scaleSelector = GetObject().Find<Resolutor::IScaleSelector>();
  return scaleSelector.Get();
}

float SafeAreaData::ScaleFactor() const {
  const auto* selector = ScaleSelector();
  const float scale = selector ? selector->CurrentScale() : 1;
  // The offsets are divided by this, so 0 must not get out.
  return scale == 0 ? 1 : scale;
}

engine::Rect SafeAreaData::Area() const {
  const Screen& screen = The<Screen>();
  const engine::Rect area = screen.SafeArea();
  const float width = float(screen.Width());
  // The larger side gap is used on both sides: with 90 hidden at the left of 2400 and none at the
  // right, the area starts at 90 and is 2220 wide.
  const float larger = std::max(area.x, width - (area.x + area.width));
  return {larger, area.y, width - 2 * larger, area.height};
}

void SafeAreaDataContainer::Unregister(const SafeAreaData& data) {
  // A later object may have taken over the key, and its entry must stay.
  if (TryGetData(data.Key()) == &data) dataByKey.erase(data.Key());
}

SafeAreaData* SafeAreaDataContainer::TryGetData(const std::string& key) const {
  auto known = dataByKey.find(key);
  return known == dataByKey.end() ? nullptr : known->second.Get();
}

void SafeAreaKey::OnCreated() {
  bool taken = false;
  for (const auto& component : GetObject().Components()) {
    if (auto* element = dynamic_cast<SafeAreaElement*>(component.get())) {
      element->SetDataKey(key);
      taken = true;
    }
  }
  auto* data = taken ? nullptr : GetObject().Find<SafeAreaData>();
  if (data) data->SetKey(key);
  Destroy();
}

// ---- Elements ----

void SafeAreaElement::OnCreated() {
  RectComponent::OnCreated();
  if (inAwake) UpdateSafeArea();
}

void SafeAreaElement::UpdateSafeArea() {
  // Paddings are added to the current values, so a second run would count them twice.
  if (isUpdate) return;
  if (const SafeAreaData* data = The<SafeAreaDataContainer>().TryGetData(dataKey)) {
    safeArea = data->Area();
    scaleFactor = data->ScaleFactor();
    bottomSafeAreaFactor = data->BottomSafeAreaFactor();
  } else {
    safeArea = The<Screen>().SafeArea();
  }
  UpdatePaddings();
  isUpdate = true;
}

float SafeAreaElement::TopOffset() const {
  return (float(The<Screen>().Height()) - (safeArea.y + safeArea.height)) / scaleFactor;
}
float SafeAreaElement::BottomOffset() const { return safeArea.y / scaleFactor * bottomSafeAreaFactor; }
float SafeAreaElement::LeftOffset() const { return safeArea.x / scaleFactor; }
float SafeAreaElement::RightOffset() const {
  return (float(The<Screen>().Width()) - (safeArea.x + safeArea.width)) / scaleFactor;
}

}  // namespace Tovaru::SafeArea
