/*
 * Shows a row of stickers, posts the one tapped and offers those not yet owned for sale. OpenPanel
 * leads to UpdateView, which builds the buttons the first time, sorts them by use and marks the
 * locked ones. A tap goes to Choose, which sends an owned sticker or opens the buying panel. The
 * order of the buttons list is the order on the screen, and the arrow that points at locked
 * stickers relies on that.
 */
#include "clans/chat_ui/input/sticker_panel.h"

#include "engine/ui/ui_tweens.h"

namespace Tovaru::Clans {

using engine::Tween;

void StickerButton::Show(const StickerData& sticker, bool isOwned) {
  stickerId = sticker.Id;
  stickerImage->SetSprite(sticker.Picture).Forget();
  stickerImage->Image().SetMaterial({.tone = isOwned ? engine::Tone::Normal : engine::Tone::Grey});
  stickerAddGraphics->SetActive(!isOwned);
}

// ---- Buying ----

void StickerPackBuyController::Inject(ClanCore& core) {
  storage = core.State().StickersStorage();
  currencyImage->SetSpritePack(&core.FullSettings().hardCurPack);
  bag += buyButton->OnClick().Subscribe([this] { Buy(this).Forget(); });
}

void StickerPackBuyController::TryOpenBuyPanel(const std::string& id) {
  const StickerData* sticker = storage->GetStickerData(id);
  // An unknown sticker or one already owned closes the panel, so it does not go on offering the
  // sticker shown before.
  if (!sticker || storage->CheckStickerOwned(id)) return ClosePanel();
  stickerId = id;
  previewImage->SetSprite(sticker->Picture).Forget();
  const bool isFree = sticker->Price == 0;
  price->Show(sticker->Price);
  if (isFree) priceText->SetKey("CLAN_CHAT_STICKER_FREE");
  currencyImage->GetObject().SetActive(!isFree);
  OpenPanel();
}

// Takes a reference to itself because the component may be gone when the purchase returns, which
// is checked before it is touched again. The exchange drops a second tap while a purchase is under
// way, and a tap on a closed panel does not set the flag.
engine::Task<> StickerPackBuyController::Buy(engine::Ref<StickerPackBuyController> self) {
  if (!self->PanelIsOpen() || std::exchange(self->isBuying, true)) co_return;
  co_await self->storage->TryBuySticker(self->stickerId);
  if (!self) co_return;
  self->isBuying = false;
  self->ClosePanel();
}

// ---- Small ones ----

void StickerPanelSlidingButtonController::SetOpen(bool on, bool force) {
  Tween::KillAll(GetObject());
  // Just the height is animated, the width stays what it is.
  const engine::Vec2 size{Rect().SizeDelta().x, on ? openedHeight : closedHeight};
  if (force) return Rect().SetSizeDelta(size);
  Tween::Resize(GetObject(), size, transitionTime).SetRealTime();
}

void NewStickerIconController::SetOpen(bool on) {
  // This is called at each move of the scroll, and without the check every call would start the
  // animation afresh.
  if (std::exchange(isOpen, on) == on) return;
  auto& fade = GetObject().Get<engine::ui::Group>();
  fade.SetBlocksTouches(on);
  move.Kill();
  move = engine::Sequence()
             .Append(Tween::MoveAnchoredX(GetObject(), on ? openedPos : closedPos, transitionTime))
             .Join(Fade(fade, on ? 1 : 0, transitionTime))
             .SetRealTime();
}

// ---- The panel ----

void StickerPanelController::Inject(ClanCore& clans) {
  // Must be set before Storage() is used, since that goes through core.
  core = &clans;
  stickersBuyController->Inject(clans);
  closeButtonController->SetOpen(false, true);
  bag += Storage().OnStickersUpdated().Subscribe([this](const SaveEventArgs&) { UpdateView(); });
  bag += newStickerController->ScrollToStickerButton().OnClick().Subscribe([this] { ScrollToLocked(); });
  bag += scroll->OnMoved().Subscribe([this](engine::Vec2) { NewStickerIconCheck(); });
}

void StickerPanelController::OpenPanel(Block<> onClose) {
  // The base has to open the panel first, because UpdateView returns at once while it is closed.
  // That call also catches up on changes that came in the meantime.
  BottomPanelController::OpenPanel(std::move(onClose));
  UpdateView();
  scroll->Stop();
  scroll->SetNormalizedPosition(scrollStartPos);
  stickersBuyController->ClosePanel();
  closeButtonController->SetOpen(true);
}

void StickerPanelController::ClosePanel() {
  stickersBuyController->ClosePanel();
  BottomPanelController::ClosePanel();
  closeButtonController->SetOpen(false);
}

void StickerPanelController::ShowGraphics(bool on) {
  graphicsFade->SetAlpha(on ? 1 : 0);
  graphicsFade->SetBlocksTouches(on);  // or the tap that ends the writing would post a sticker
}

void StickerPanelController::BuildRow() {
  for (const StickerData& sticker : Storage().StickersDictionary()) {
    if (!Storage().CheckStickerToShow(sticker)) continue;
    engine::Object& button = engine::Copy(stickerButton->GetObject(), scroll->Content());
    button.SetName(sticker.Id);
    button.SetActive(true);
    // Shown as locked for the moment. UpdateView, the caller, sets the real state right after.
    buttons.emplace_back(&button.Get<StickerButton>())->Show(sticker, false);
    bag += button.Get<engine::ui::Button>().OnClick().Subscribe(
        [this, id = sticker.Id] { Choose(this, id).Forget(); });
  }
}

void StickerPanelController::UpdateView() {
  if (!PanelIsOpen() || !Storage().IsLoaded()) return;
  if (buttons.empty()) BuildRow();
  auto uses = [this](const engine::Ref<StickerButton>& button) {
    const OwnedSticker* owned = Storage().GetOwnedSticker(button->StickerId());
    // The -1 puts stickers that are not owned behind owned ones that were never used: 7, 0, -1.
    // The sort is stable, so equal ones keep their places.
    return owned ? owned->UsageCount : -1;
  };
  std::stable_sort(buttons.begin(), buttons.end(), [&](auto& a, auto& b) { return uses(a) > uses(b); });
  for (size_t i = 0; i < buttons.size(); ++i) {
    buttons[i]->GetObject().SetSiblingIndex(i);
    if (const StickerData* sticker = Storage().GetStickerData(buttons[i]->StickerId()))
      buttons[i]->Show(*sticker, Storage().CheckStickerOwned(sticker->Id));
  }
}

// The id is taken by value, as it has to outlive the tap that started this.
engine::Task<> StickerPanelController::Choose(engine::Ref<StickerPanelController> self, std::string id) {
  if (!self->Storage().CheckStickerOwned(id)) co_return self->stickersBuyController->TryOpenBuyPanel(id);
  const AsyncResultOf<bool> answer = co_await self->core->SendSticker(id);
  if (!self) co_return;
  // Listeners hear false for a failed call and for a refusal alike. The panel stays open after a
  // failed call, but closes after a refusal.
  self->sent.Raise(answer.Success() && answer.Result);
  if (answer.Success()) self->ClosePanel();
}

std::optional<float> StickerPanelController::EndOfFirstLocked() const {
  for (const auto& button : buttons) {
    if (!Storage().CheckStickerOwned(button->StickerId())) return button->GetObject().Rect().OffsetMax().x;
  }
  return {};
}

void StickerPanelController::NewStickerIconCheck() {
  const std::optional<float> end = EndOfFirstLocked();
  // The content's position goes below 0 as it is scrolled. With a view 600 wide, content at -200
  // and a locked sticker ending at 900, the end stands at 700, beyond the edge, so the arrow
  // shows. At -300 it stands at 600 and the arrow goes.
  newStickerController->SetOpen(end && ViewWidth() < scroll->Content()->Rect().AnchoredPosition().x + *end);
}

void StickerPanelController::ScrollToLocked() {
  const std::optional<float> end = EndOfFirstLocked();
  if (!end) return;
  auto setUsable = [this](bool on) {
    scroll->SetEnabled(on);
    newStickerController->ScrollToStickerButton().SetInteractable(on);
  };
  newStickerController->SetOpen(false);
  setUsable(false);
  engine::Object& row = *scroll->Content();
  // With a view of 600, an end of 900, an offset of 50 and a row of 1500 the target is -350. A row
  // of 920 stops it at -320, its own end, and a row that fits into the view stays at 0.
  const float x = std::min(0.0f, ViewWidth() - std::min(*end + autoScrollOffset, row.Rect().Size().x));
  Tween::MoveAnchoredX(row, x, autoScrollTime)
      .SetEase(engine::Ease::InOutQuint)
      .SetRealTime()
      .OnDone([=, this] {
        // The arrow was closed for the ride, so it is checked again where the row has come to
        // rest.
        setUsable(true);
        NewStickerIconCheck();
      });
}

}  // namespace Tovaru::Clans
