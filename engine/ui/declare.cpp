/*
 * Enters the component types of the interface in one shared table, each with its type name and,
 * for most, the word that stands for it in templates and the name of one field. It has to run
 * before templates that use these words are instantiated.
 */
#include "engine/ui/declare.h"

#include "engine/ui/arrival.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/effects.h"
#include "engine/ui/excuse.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/nested_drag.h"
#include "engine/ui/pinch.h"
#include "engine/ui/radial_layout.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/seen_rows.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/touch_helpers.h"

namespace engine::ui {

void DeclareUiComponents() {
  // The second string is what a template writes: {"arrives": {"delay": 0.5}} gives an object an
  // Arrival. Renaming one breaks the templates that use it.
  ComponentTypes& types = The<ComponentTypes>();
  // The third string is a name the type itself hands out in Fields, here "order", so the two have
  // to be changed together.
  types.Add<Canvas>("Canvas", "canvas", "order");
  types.Add<Group>("Group", "group", "alpha");
  // Types entered by name alone have no such word.
  types.Add<Mask>("Mask");
  types.Add<Excuse>("Excuse", "excuse");
  types.Add<Image>("Image", "image", "sprite");
  types.Add<EffectGraphic>("EffectGraphic", "effectGraphic");
  types.Add<SkeletonGraphic>("SkeletonGraphic", "skeletonGraphic", "part");
  types.Add<Arrival>("Arrival", "arrives", "from");
  types.Add<Spin>("Spin", "spin", "speed");
  types.Add<Label>("Label", "text", "text");
  types.Add<Button>("Button", "button", "sound");
  types.Add<RadioGroup>("RadioGroup", "radio", "canBeEmpty");
  types.Add<Toggle>("Toggle", "toggle", "on");
  types.Add<Slider>("Slider", "slider", "value");
  types.Add<DropDown>("DropDown", "dropDown", "list");
  types.Add<DropDownItem>("DropDownItem", "dropDownItem", "text");
  types.Add<InputField>("InputField", "input", "limit");
  types.Add<InputFieldButton>("InputFieldButton");
  types.Add<EmptyGraphic>("EmptyGraphic", "touchArea");
  types.Add<PinchZoomUI>("PinchZoomUI", "pinch", "scaleSpeed");
  types.Add<DragCorrector>("DragCorrector");

  // The word can be far from the type's name, as "wants" is here, so search for both before
  // changing either.
  types.Add<LayoutElement>("LayoutElement", "wants", "preferred");
  types.Add<RowLayout>("RowLayout", "row", "spacing");
  types.Add<ColumnLayout>("ColumnLayout", "column", "spacing");
  types.Add<GridLayout>("GridLayout", "grid", "cell");
  types.Add<RadialLayout>("RadialLayout", "radial", "distance");
  types.Add<ContentFitter>("ContentFitter", "fit", "height");
  types.Add<AspectFitter>("AspectFitter", "aspect", "ratio");

  types.Add<ScrollView>("ScrollView", "scroll", "movement");
  types.Add<ScrollBar>("ScrollBar", "scrollBar", "view");
  types.Add<SeenRows>("SeenRows", "seenRows", "margin");
  types.Add<NestedScrollDrag>("NestedScrollDrag");
  types.Add<NestedScrollController>("NestedScrollController");
  types.Add<RecyclingList>("RecyclingList", "list", "rows");
  types.Add<ListRow>("ListRow");
}

}  // namespace engine::ui
