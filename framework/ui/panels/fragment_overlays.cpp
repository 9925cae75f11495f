/*
 * Fades three covers in and out through the group on their own object: a loader that keeps a list
 * of requesters, an error cover that holds one retry callback, and a button that is visible only
 * while usable. The first two start hidden unless they were asked for before OnCreated ran, and
 * move in front of their siblings when shown.
 */
#include "framework/ui/panels/fragment_overlays.h"

#include "framework/ui/widgets/loaders.h"

using engine::ui::Group;

namespace Tovaru::GameCore::Features::Screens {

namespace {
void BringToFront(engine::Object& object) { object.SetSiblingIndex(std::numeric_limits<size_t>::max()); }
}  // namespace

void FragmentLoaderController::OnCreated() {
  if (requesters.empty()) ShowAtOnce(GetObject().Get<Group>(), false);
}

void FragmentLoaderController::ShowRequest(const void* requester, const LoaderRequest& request) {
  if (!requester || std::ranges::count(requesters, requester)) return;
  requesters.push_back(requester);
  titleText->SetText(request.title);
  if (request.textColor) titleText->SetColor(*request.textColor);
  if (request.background) background->SetColor(*request.background);
  BringToFront(GetObject());
  // Only the first requester starts a fade. A later one just changes the title and any given
  // colours, and its onAnimationEnded is not called.
  if (requesters.size() > 1) return;
  Group& group = GetObject().Get<Group>();
  if (request.force) return ShowAtOnce(group, true);
  FadeIn(group).OnDone([done = request.onAnimationEnded] { DelegateUtils::SafeInvoke(done); });
}

void FragmentLoaderController::HideRequest(const void* requester) {
  // With requesters A and B, hiding A leaves the cover up and hiding B fades it out. An unknown
  // requester erases nothing and so starts no fade.
  if (std::erase(requesters, requester) && requesters.empty()) FadeOut(GetObject().Get<Group>());
}

void FragmentErrorController::OnCreated() {
  if (!repeatBlock) ShowAtOnce(GetObject().Get<Group>(), false);
  bag += repeatButton->OnClick().Subscribe([this] {
    const Block<> repeat = repeatBlock;
    // Hide empties repeatBlock before the copy runs, so a retry that fails at once can call Show
    // again without being ignored.
    Hide();
    DelegateUtils::SafeInvoke(repeat);
  });
}

void FragmentErrorController::Hide() {
  if (std::exchange(repeatBlock, {})) FadeOut(GetObject().Get<Group>());
}

void FragmentErrorController::Show(Block<> repeat, const std::string& titleKey,
                                   const std::string& messageKey) {
  if (!repeat || repeatBlock) return;
  repeatBlock = std::move(repeat);
  titleText->SetKey(titleKey);
  messageText->SetKey(messageKey);
  BringToFront(GetObject());
  FadeIn(GetObject().Get<Group>());
}

void ScrollButtonControl::OnCreated() {
  bag += GetObject().Get<engine::ui::Button>().OnClick().Subscribe(
      [this] { DelegateUtils::SafeInvoke(onClick); });
}

void ScrollButtonControl::SetUsable(bool on) {
  GetObject().Get<engine::ui::Button>().SetInteractable(on);
  Group& group = GetObject().Get<Group>();
  group.SetBlocksTouches(on);
  FadeTo(group, on ? 1 : 0);
}

}  // namespace Tovaru::GameCore::Features::Screens
