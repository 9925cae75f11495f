#pragma once
#include "engine/render/sprite.h"
#include "engine/scene/templates.h"

namespace engine::ui {

class Parting;

// What is handed down from parents to children while the interface is drawn.
struct DrawState {
  DrawList& list;
  Affine toTarget;  // from world points to pixels, y down
  float alpha = 1;
  Tone tone = Tone::Normal;
  Parting* parting = nullptr;  // the last picture is being made
};

// What is handed down while the object under a pointer is looked for.
struct TouchState {
  Vec2 point;  // in the world
  bool blocked = true;
};

// A component that works on its object's rectangle, and gives it one if need be.
class RectComponent : public Component {
 public:
  void OnCreated() override { GetObject().GetOrAddRect(); }
  RectTransform& Rect() const { return GetObject().Rect(); }
};

// Everything that takes part in drawing the interface or in finding what was touched.
class Element : public RectComponent {
 public:
  virtual void BeginDraw(DrawState&) {}      // changes how its object and all below are drawn
  virtual void Draw(const DrawState&) {}     // once all components of the object have had their say
  virtual void EndDraw(const DrawState&) {}  // after the children
  virtual void BeginTouch(TouchState&) const {}
  virtual bool IsTouched(const TouchState&) const { return false; }
};

// Something that can be seen.
class Graphic : public Element {
 public:
  Color GetColor() const { return color; }
  virtual void SetColor(Color value) { color = value; }
  void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
  const Material& GetMaterial() const { return material; }
  void SetMaterial(Material value) { material = value; }
  bool IsTouchable() const { return touchable; }
  void SetTouchable(bool on) { touchable = on; }

  bool IsTouched(const TouchState& state) const override;

  static void Fields(auto& self, auto& field) {
    field("color", self.color);
    field("touchable", self.touchable);
  }

 protected:
  Color ShownColor(const DrawState& state) const { return color.WithAlpha(color.a * state.alpha); }
  Material ShownMaterial(const DrawState& state) const {
    return material.tone == Tone::Normal ? Material{material.blend, state.tone} : material;
  }

  Color color = kWhite;
  Material material;
  bool touchable = true;
};

// Fades a part of the interface as a whole, and can keep touches from it.
class Group final : public Element {
 public:
  float Alpha() const { return alpha; }
  void SetAlpha(float value) { alpha = value; }
  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool on);  // off: everything below looks and is switched off
  // Off: touches go through it, also through what is below.
  void SetBlocksTouches(bool on) { blocksTouches = on; }

  void BeginDraw(DrawState& state) override { state.alpha *= alpha; }
  void BeginTouch(TouchState& state) const override { state.blocked = state.blocked && blocksTouches; }

  static void Fields(auto& self, auto& field) {
    field("alpha", self.alpha, {.min = 0, .max = 1});
    field("interactable", self.interactable);
    field("blocksTouches", self.blocksTouches);
  }

 private:
  float alpha = 1;
  bool interactable = true;
  bool blocksTouches = true;
};

// Shows its children only within its rectangle. Touches outside do not reach them either.
class Mask final : public Element {
 public:
  void BeginDraw(DrawState& state) override;
  void EndDraw(const DrawState& state) override { state.list.PopClip(); }
  void BeginTouch(TouchState& state) const override;
};

// Something that shows a text.
struct IShowsText {
  virtual ~IShowsText() = default;
  virtual std::string ShownText() const = 0;
};

// Whether the groups above allow an object to be used.
bool IsInteractableInGroups(const Object& object);

bool Contains(const Object& object, Vec2 worldPoint);

}  // namespace engine::ui
