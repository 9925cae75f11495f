#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

namespace engine::ui {

// One of several texts, chosen from a list that opens:
//
//   { "name": "Period", "use": "controls/drop_down" }
//
//   period.AddOption({"Today"});
//   period.SetValue(0);
//
// It has one child, with what it shows and the list as a template. The open list is a copy of that and its
// second child: in it one item for each option, behind the switched-off item that they are copies of.
class DropDown final : public Selectable, public IPointerClick {
 public:
  struct Option {
    std::string text;
    Asset<Sprite> picture;

    static void Fields(auto& self, auto& field) {
      field("text", self.text);
      field("picture", self.picture);
    }
  };

  const std::vector<Option>& Options() const { return options; }
  void SetOptions(std::vector<Option> next);
  void AddOption(Option option);
  void ClearOptions() { SetOptions({}); }

  int32_t Value() const { return value; }  // the number of the chosen one; 0 also when there are none
  void SetValue(int32_t next) { Set(next, true); }
  void SetValueSilently(int32_t next) { Set(next, false); }
  const Event<int32_t>& OnChanged() const { return changes; }

  Label* Caption() const { return caption.Get(); }
  Image* Picture() const { return picture.Get(); }

  void Open();
  void Close();
  bool IsOpen() const { return bool(open); }
  const Event<bool>& OnOpenChanged() const { return openings; }

  void OnCreated() override;
  void OnDeactivated() override;
  void OnLateFrame() override;
  void OnPointerClick(const PointerEvent&) override;
  void BeginDraw(DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    Selectable::Fields(self, field);
    field("options", self.options);
    field("value", self.value);
    field("caption", self.caption, {.optional = true});
    field("picture", self.picture, {.optional = true});
    field("list", self.list);
  }

 private:
  void Set(int32_t next, bool tell);
  void ShowValue();
  void AddItems();
  void FitList();
  void Flip();

  std::vector<Option> options;
  int32_t value = 0;
  Ref<Label> caption;
  Ref<Image> picture;
  Ref<Object> list;  // switched off; with a DropDownItem somewhere in it
  Ref<Object> open;
  float tallest = 0;  // the open list is as high as its items, up to the height of the template
  Bag listening;      // while it is open
  EventSource<int32_t> changes;
  EventSource<bool> openings;
};

// On the item of a drop-down's list, which also has a button.
class DropDownItem final : public Element {
 public:
  void Show(const DropDown::Option& option, bool isChosen);

  static void Fields(auto& self, auto& field) {
    field("text", self.text, {.optional = true});
    field("picture", self.picture, {.optional = true});
    field("mark", self.mark, {.optional = true});
  }

 private:
  Ref<Label> text;
  Ref<Image> picture;
  Ref<Object> mark;  // seen on the chosen one
};

}  // namespace engine::ui
