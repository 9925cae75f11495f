/*
 * Drives two strips of the clan chat: one with a pinned message that rolls open, one for the gifts
 * and requests of the warehouse. For the message, clicks lead to ToggleRoll, the wrap style of the
 * text doubles as the sign that it is unrolled, and events of the edge mark drive the shadows. The
 * request strip redraws itself from the warehouse's state, on events and about once a second, and
 * does nothing before Inject.
 */
#include "clans/chat_ui/feed/feed_bars.h"

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/chat_ui/feed/custom_actions.h"
#include "clans/core/modules/warehouse.h"
#include "clans/core/services.h"
#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "engine/ui/ui_tweens.h"
#include "framework/localization/countdown_text.h"

namespace Tovaru::Clans {

// ---- The pinned message ----

void PinnedMessageBarController::Inject(ChatCommandHandler& commands) {
  bag += showContextMenuButton->OnClick().Subscribe([this, &commands](const engine::ui::PointerEvent& event) {
    // The menu is handed the roll action only while the bar is closed and has more to show. If no
    // menu comes up, the tap rolls the bar itself.
    const Block<> roll = [this] { ToggleRoll(false); };
    const bool canRollOut = CanRolldown() && !contentRolldown->Opened();
    if (!commands.TryShowPinnedMessageContextMenu(event.point, canRollOut ? roll : Block<>())) roll();
  });
  bag += rollUpButton->OnClick().Subscribe([this] { ToggleRoll(false); });
  bag += shadowFadeAnimation
             ? edgeMark->OnAnimationUpdate().Subscribe([this](float share) { OnEdgeUpdate(share); })
             : edgeMark->OnObjectToggle().Subscribe([this](bool shown) { OnEdgeToggle(shown); });
  // The single line comes back only after the roll has closed, or the text would shrink while it
  // is still in sight.
  bag += contentRolldown->OnRollEnds().Subscribe([this](bool opened) {
    if (!opened) ShowText(false);
  });
  backArrowFade->SetAlpha(0);
  Hide(true);
}

void PinnedMessageBarController::ShowText(bool whole) {
  engine::TextStyle style = Label().Style();
  style.wrap = whole;
  Label().SetStyle(style);
  messageLabel->SetText(whole ? messageText : engine::Replace(messageText, "\n", " "));
}

void PinnedMessageBarController::SetData(const std::string& text) {
  // The same pin can arrive with page after page; equal text leaves an unrolled bar as it is.
  if (std::exchange(messageText, text) == text) return;
  Hide(true);
  ShowText(false);
  Show();
  ToggleRoll(true);
}

// Forced, it only closes, and at once.
void PinnedMessageBarController::ToggleRoll(bool force) {
  const bool opens = !contentRolldown->Opened();
  // Forced, a closed bar stops here; unforced, one whose text fits does. An open bar can still
  // close, because its wrap is set.
  if (force ? opens : !CanRolldown()) return;
  if (opens) ShowText(true);
  engine::Tween::KillAll(*backArrowFade);
  engine::Tween fade = Fade(*backArrowFade, opens ? 1 : 0, 0.2f).SetRealTime();
  if (force) fade.Complete();
  contentRolldown->ToggleRoll(force);
}

void PinnedMessageBarController::OnEdgeToggle(bool shown) {
  if (HasEnded()) return;
  barShadow->GetObject().SetActive(shown);
  if (screenShadow) screenShadow->GetObject().SetActive(!shown);
  ToggleRoll(true);
}

void PinnedMessageBarController::OnEdgeUpdate(float share) {
  const bool isGone = !edgeMark->GetObject().IsSwitchedOn();
  // While showing, a share of 0.3 gives the bar's shadow 0.3 and the screen's 0.7; while hiding,
  // it is the reverse.
  const float seen = isGone ? 0 : edgeMark->Showed() ? share : 1 - share;
  barShadow->SetAlpha(seen);
  if (screenShadow) screenShadow->SetAlpha(1 - seen);
}

// ---- Requests ----

void RequestController::Inject(Warehouse& module, ChatCommandHandler& commands,
                               IFeedCustomActionProvider& actions) {
  warehouse = &module;
  provider = &actions;
  for (const Look* look : {&fullSize, &compact}) {
    bag += look->requestButton->OnClick().Subscribe([&commands] { commands.OpenRequests(); });
    bag += look->takeButton->OnClick().Subscribe([&commands] { commands.OpenStorage(); });
  }
  for (const auto* event : {&module.OnResourceRequested(), &module.OnValidate(),
                            &module.OnIncomingDonationsEmpty(), &actions.ButtonsUpdated()})
    bag += event->Subscribe([this] { UpdateView(); });
  UpdateView();
}

void RequestController::OnFrame() {
  if (!warehouse || (updateTimer -= engine::The<engine::Clock>().UnscaledDelta()) > 0) return;
  // Topped up, not reset, so that a frame's overshoot counts: -0.02 becomes 0.98.
  updateTimer += 1;
  if (warehouse->HasIncomingDonations()) warehouse->ValidateIncomingDonations();
  UpdateView();
}

void RequestController::UpdateView() {
  const bool isCompact = provider->ButtonsCount() > 0;
  fullSize.container->SetActive(!isCompact);
  compact.container->SetActive(isCompact);
  const Look& look = isCompact ? compact : fullSize;
  const bool hasGifts = warehouse->HasIncomingDonations(), canAsk = warehouse->IsRequestAvailableByTime();
  // Gifts go first, then the time limit decides, so exactly one of these three is on.
  look.takeButton->GetObject().SetActive(hasGifts);
  look.requestButton->GetObject().SetActive(!hasGifts && canAsk);
  look.requestLocked->SetActive(!hasGifts && !canAsk);
  // The blocking time is a moment, not a length: 500 leaves 30 at time 470, and at 530 the clamp
  // gives 0.
  const int64_t left = std::max<int64_t>(0, warehouse->RequestBlockingTime() - TotalTime());
  timerText->SetText(GameCore::CountdownText(double(left)));
}

}  // namespace Tovaru::Clans
