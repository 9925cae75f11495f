/*
 * Keeps a stack of fragments as children of one object and drives the bar over them. Adding and
 * closing change the list first and then raise the count event, from which the bar refreshes its
 * buttons. A removed fragment leaves the list at once, but its object may live on while it hides,
 * so the stack switches itself off only when no fragment is left below it.
 */
#include "framework/ui/panels/fragments_controller.h"

#include "engine/ui/input_field.h"
#include "framework/ui/widgets/loaders.h"

using engine::ui::PointerEvent;

namespace Tovaru::GameCore::Features::Screens {

// ---- The bar ----

void FragmentControls::Inject(FragmentsController& stack) {
  controller = &stack;
  auto& keyboard = engine::The<engine::ui::ScreenKeyboard>();
  // Default mode means no keyboard, or a height ratio of 0 or less. A present keyboard at 0.4
  // disables back and close, and shows the button that closes the keyboard.
  bag += keyboard.OnHeightRatio().Subscribe(
      [this, &keyboard](float ratio) { SetMode(!keyboard.IsPresent() || ratio <= 0); });
  // Applies the same mode again, because the buttons also depend on the count: in default mode
  // they come on with the first fragment and go off with the last.
  bag += stack.FragmentsCountChanged().Subscribe([this](int32_t) { SetMode(defaultMode); });
  bag += backButton->OnClick().Subscribe([this] { controller->BackRequest(); });
  bag += closeButton->OnClick().Subscribe([this] { controller->CloseAll(); });
}

void FragmentControls::Show() {
  FadeIn(GetObject().Get<engine::ui::Group>());
  SetDefaultMode();
}

void FragmentControls::Hide() { FadeOut(GetObject().Get<engine::ui::Group>()); }

void FragmentControls::SetMode(bool isDefault) {
  defaultMode = isDefault;
  SetButtonsActive(isDefault && controller && controller->FragmentsCount() > 0);
  if (closeKeyboardButton) closeKeyboardButton->SetActive(!isDefault);
}

void FragmentControls::SetButtonsActive(bool on) {
  backButton->SetInteractable(on);
  closeButton->SetInteractable(on);
}

float FragmentControls::Swiped(const PointerEvent& event) const {
  return GetObject().ToWorld().Inverse().ApplyDirection(event.point - event.pressPoint).x;
}

void FragmentControls::OnBeginDrag(const PointerEvent&) {
  // Remembers who was on top when the drag began. If another fragment takes its place meanwhile,
  // the rest of the drag reaches neither.
  swiped = controller ? controller->CurrentFragment() : nullptr;
}

void FragmentControls::OnDrag(const PointerEvent& event) {
  if (swiped && swiped == controller->CurrentFragment()) swiped->OnDrag(Swiped(event));
}

void FragmentControls::OnEndDrag(const PointerEvent& event) {
  if (swiped && swiped == controller->CurrentFragment()) swiped->OnEndDrag(Swiped(event));
}

// ---- The stack ----

void FragmentsController::OnCreated() { controls->Inject(*this); }

void FragmentsController::Show(const FragmentOptions& options) {
  if (options.OpaqueControls) controls->SetOpaqueBackground();
  if (std::exchange(showed, true)) return;
  // Stops a pending switch-off, which would otherwise deactivate the stack under the new fragment.
  hiding.Kill();
  GetObject().SetActive(true);
  controls->Show();
}

void FragmentsController::Hide() {
  constexpr float kAfterTheSlide = 0.21f;
  if (!std::exchange(showed, false)) return;
  controls->Hide();
  if (scrollControl) scrollControl->Hide();
  auto end = [this] {
    if (GetObject().FindBelow<Fragment>()) return;  // one of them takes longer to go
    hiding.Kill();
    GetObject().SetActive(false);
    closed.Raise();
  };
  // The check repeats every 0.21 s, so a fragment still leaving at 0.21 s is looked for again at
  // 0.42 s. Real time lets it finish while the game clock stands still.
  hiding = engine::Sequence()
               .Wait(kAfterTheSlide)
               .Call(end)
               .SetLoops(engine::kEndless)
               .SetRealTime()
               .SetTarget(*this);
}

void FragmentsController::AddFragment(Fragment& fragment, const FragmentOptions& options) {
  std::erase(fragments, nullptr);
  Show(options);
  // Walks a copy, because Remove erases from fragments. With ids 1 and 2 on the stack, adding a
  // new 1 leaves 2 and 1.
  for (const auto& other : std::vector(fragments)) {
    if (other && other->FragmentId() == fragment.FragmentId()) Remove(*other);
  }
  if (Fragment* covered = CurrentFragment()) {
    covered->SetScrollControl(nullptr);
    covered->LostFocus();
  }
  fragments.emplace_back(&fragment);
  engine::Object& view = fragment.GetObject();
  view.SetParent(&GetObject());
  view.GetOrAddRect().SetAnchoredPosition({});
  fragment.stack = this;
  fragment.SetScrollControl(scrollControl.Get());
  fragment.Show(true);
  countChanged.Raise(FragmentsCount());
}

void FragmentsController::Remove(Fragment& fragment) {
  // Off the list first, so it no longer counts as current while it leaves. A view that is switched
  // off is destroyed without waiting for a hide.
  std::erase(fragments, &fragment);
  fragment.SetScrollControl(nullptr);
  fragment.isLeaving = true;
  engine::Object& view = fragment.GetObject();
  if (!view.IsSwitchedOn()) return view.Destroy();
  view.GetOrAdd<engine::ui::Group>().SetBlocksTouches(false);
  fragment.Hide([&view] { view.Destroy(); });
}

void FragmentsController::Close(Fragment* fragment) {
  std::erase(fragments, nullptr);
  if (!fragment || std::find(fragments.begin(), fragments.end(), fragment) == fragments.end()) return;
  // The last one goes through CloseAll, which also hides the stack and its bar.
  if (fragments.size() == 1) return CloseAll();
  if (fragment == CurrentFragment()) {
    fragments.pop_back();
    const engine::Ref<Fragment> uncovered = CurrentFragment();
    uncovered->OnFocus();
    // OnFocus may have changed the stack, so the scroll control is handed over only if this
    // fragment is still on top.
    if (uncovered && uncovered == CurrentFragment()) uncovered->SetScrollControl(scrollControl.Get());
  }
  Remove(*fragment);
  countChanged.Raise(FragmentsCount());
}

bool FragmentsController::CloseCurrent() {
  std::erase(fragments, nullptr);
  if (fragments.empty()) return false;
  Close(CurrentFragment());
  return true;
}

void FragmentsController::CloseAll() {
  // Emptied before anything is removed, so a fragment opened during a removal lands on a new list
  // and is not closed with the old ones.
  const auto closing = std::exchange(fragments, {});
  for (auto each = closing.rbegin(); each != closing.rend(); ++each) {
    if (*each) Remove(**each);
  }
  countChanged.Raise(FragmentsCount());
  if (fragments.empty()) Hide();  // one of them may have opened the next as it went
}

void FragmentsController::BackRequest() {
  if (Fragment* top = CurrentFragment(); top && !top->BackRequest()) CloseCurrent();
}

}  // namespace Tovaru::GameCore::Features::Screens
