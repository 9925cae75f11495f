/*
 * Shows the chosen option and opens a list to choose another. Opening copies the switched-off
 * template, puts the copy on a canvas of its own with a cover, gives it a row for each option, and
 * fits and places it. The copy in "open" also serves as the sign that a list is shown, and
 * "listening" holds the subscriptions that last as long as it does. New options close the list
 * first, since its rows are made only on opening.
 */
#include "engine/ui/drop_down.h"

#include "engine/audio/play.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"

namespace engine::ui {

namespace {

constexpr int kListOrder = 30000;  // above every screen
constexpr float kOpenSeconds = 0.2f;

// Takes every touch that the items do not take, wherever it is, and closes the list.
class Cover final : public Element, public IPointerDown, public IPointerClick {
 public:
  explicit Cover(DropDown& owner) : owner(&owner) {}
  bool IsTouched(const TouchState&) const override { return true; }
  void OnPointerDown(const PointerEvent& event) override {
    // The cover is touched everywhere, so the place decides: a press in a gap between items leaves
    // the list open.
    if (owner && !Contains(GetObject(), event.point)) owner->Close();
  }
  void OnPointerClick(const PointerEvent&) override {}  // it is not meant for the drop-down below

 private:
  Ref<DropDown> owner;
};

void ShowPicture(Image* image, const Asset<Sprite>& sprite) {
  if (!image) return;
  image->SetSprite(sprite);
  // An image without a sprite would be drawn as a plain area, so its object is switched off
  // instead.
  image->GetObject().SetActive(sprite != nullptr);
}

}  // namespace

// ---- What is chosen ----

void DropDown::OnCreated() {
  Selectable::OnCreated();
  // Brings a value from the data into range. Set stops early when nothing changes, so ShowValue is
  // called as well.
  Set(value, false);
  ShowValue();
}

void DropDown::SetOptions(std::vector<Option> next) {
  Close();
  options = std::move(next);
  Set(value, false);
  ShowValue();
}

void DropDown::AddOption(Option option) {
  Close();
  options.push_back(std::move(option));
  ShowValue();
}

void DropDown::Set(int32_t next, bool tell) {
  // With 3 options, 7 becomes 2 and -1 becomes 0. With none the upper end is 0, not -1.
  next = std::clamp(next, 0, std::max(0, int32_t(options.size()) - 1));
  if (next == value) return;
  value = next;
  ShowValue();
  if (tell) changes.Raise(value);
}

void DropDown::ShowValue() {
  const Option none, &shown = options.empty() ? none : options[size_t(value)];
  if (caption) caption->SetText(shown.text);
  ShowPicture(picture.Get(), shown.picture);
}

void DropDown::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  audio::PlaySound("tap");
  Open();
}

void DropDown::BeginDraw(DrawState& state) {
  if (GetLook() == Look::Disabled) state.tone = Tone::Grey;
}

// ---- The list ----

void DropDown::Open() {
  if (open || !list || options.empty() || !IsActive()) return;
  Object& copy = Copy(*list, &GetObject());
  copy.SetName("Open list");
  copy.Add<Canvas>().SetMode(CanvasMode::Nested);
  copy.Get<Canvas>().SetOrder(kListOrder);
  copy.Add<Cover>(*this);
  open = &copy;
  // Read before FitList changes the size, as the template's height is the limit from then on.
  tallest = copy.Rect().Size().y;
  AddItems();
  copy.SetActive(true);
  // FitList needs the finished size of the rows, and Flip the fitted height. Both come before the
  // scaling, which would falsify the bounds.
  The<Layouts>().FinishNow(copy);
  FitList();
  Flip();
  copy.SetScale(Vec3{1, 0.85f, 1});
  Tween::Scale(copy, 1, kOpenSeconds).SetEase(Ease::OutBack).SetRealTime();
  listening += The<Pointers>().OnKey().Subscribe([this](const InputEvent& event) {
    if (event.kind != InputKind::KeyDown || event.key != "Escape") return;
    The<Pointers>().TakeKey("Escape");
    Close();
  });
  openings.Raise(true);
}

void DropDown::AddItems() {
  auto* item = open->FindBelow<DropDownItem>(true);
  if (!item)
    throw std::logic_error("The list of \"" + GetObject().Path() + "\" has no object with a DropDownItem");
  Object& sample = item->GetObject();
  // Copies start switched off too, and are switched on once they are filled.
  sample.SetActive(false);
  for (int32_t i = 0; i < int32_t(options.size()); ++i) {
    Object& row = Copy(sample, sample.Parent());
    row.SetName("Item " + std::to_string(i));
    row.Get<DropDownItem>().Show(options[size_t(i)], i == value);
    listening += row.Get<Button>().OnClick().Subscribe([this, i] {
      Close();
      SetValue(i);
    });
    row.SetActive(true);
  }
}

void DropDown::OnLateFrame() {
  if (open) FitList();
}

void DropDown::FitList() {
  const auto* view = open->FindBelow<ScrollView>();
  if (!view || !view->Content()) return;
  RectTransform& rect = open->Rect();
  // What the list has around its view. With 400 for the list and 380 for the view it is 20, so
  // content of 200 makes the list 220 high, and content of 900 leaves it at 400.
  const float frame = rect.Size().y - view->Content()->Parent()->Rect().Size().y;
  rect.SetSize({rect.Size().x, std::min(tallest, view->Content()->Rect().Size().y + frame)});
}

// Opens upwards when there is no room below.
void DropDown::Flip() {
  const Object* parent = GetObject().Parent();
  const auto* canvas = parent ? parent->FindAbove<Canvas>() : nullptr;
  if (!canvas || open->Rect().WorldBounds().y >= canvas->Rect().WorldBounds().y) return;
  RectTransform& rect = open->Rect();
  const Vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot(),
             at = rect.AnchoredPosition();
  // Mirrors the list vertically. Anchors at 0, pivot 1 and position -4 hang it below; they become
  // 1, 0 and 4, which stands it on top. Low and high anchor change places to stay in order.
  rect.SetAnchors({min.x, 1 - max.y}, {max.x, 1 - min.y});
  rect.SetPivot({pivot.x, 1 - pivot.y});
  rect.SetAnchoredPosition({at.x, -at.y});
}

void DropDown::Close() {
  listening.Clear();
  // Emptied before anything is told, so a second call finds nothing to close and "false" is raised
  // once for each opening.
  Object* closing = std::exchange(open, nullptr).Get();
  if (!closing) return;
  closing->Destroy();
  openings.Raise(false);
}

void DropDown::OnDeactivated() {
  Selectable::OnDeactivated();
  Close();
}

void DropDownItem::Show(const DropDown::Option& option, bool isChosen) {
  if (text) text->SetText(option.text);
  ShowPicture(picture.Get(), option.picture);
  if (mark) mark->SetActive(isChosen);
}

}  // namespace engine::ui
