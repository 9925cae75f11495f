/*
 * Handles writing in the global chat, buying more messages and the choice between world and
 * country. Both the button and the enter key lead to TrySend, which opens the shop when no
 * messages are left and otherwise sends the text as a message or as an advert for the clan. Events
 * of GlobalChat keep the counter and the countdown current. The country toggle only holds the
 * choice; the feed reads it when it asks for a page.
 */
#include "clans/chat_ui/global/global_input.h"

#include "clans/chat_ui/global/global_chat_panel.h"
#include "clans/core/localization_keys.h"
#include "clans/core/modules/global_chat.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::Clans {

// ---- Buying ----

void GlobalChatBuyController::Inject(ClanCore& core) {
  // The click callback keeps this pointer, so the chat must outlive the panel's subscriptions.
  // Price and count are read once, here.
  GlobalChat* chat = core.State().GlobalChat();
  price->Show(chat->Config().buyMessagesPrice);
  buyMessagesCountText->SetText(std::to_string(chat->Config().buyMessagesCount));
  currencyIcon->SetSpritePack(&core.FullSettings().hardCurPack);
  bag += buyButton->OnClick().Subscribe([this, chat] { Buy(this, chat).Forget(); });
}

engine::Task<> GlobalChatBuyController::Buy(engine::Ref<GlobalChatBuyController> self, GlobalChat* chat) {
  constexpr int64_t kCannotPay = -200;
  // The order matters: a tap on a closed panel must not set isBuying, as nothing would reset it.
  // While a purchase runs, further taps end here.
  if (!self->PanelIsOpen() || std::exchange(self->isBuying, true)) co_return;
  const AsyncResult bought = co_await chat->TryBuyMessages();
  if (bought.ErrorCode == kCannotPay)
    ShowToast(GameCore::NotificationType::Warning,
              GameCore::Localize(LocalizationKeys::notificationDonationExpired));
  if (!bought.Success()) LogFailure("TryBuyMessages", bought);
  // The toast and the log do not need the panel, but the lines below do, and it may have gone
  // during the wait.
  if (!self) co_return;
  // Reset after a failure too, so that the player can try again.
  self->isBuying = false;
  if (bought.Success()) self->ClosePanel();
}

// ---- Writing ----

GlobalChat& GlobalChatChatingControl::Chat() const { return *feed->State().GlobalChat(); }

void GlobalChatChatingControl::Inject(FeedController& owner) {
  // Comes first, because Chat() reaches the state through feed, which is not set in this method
  // itself.
  ChatingControl::Inject(owner);
  buyController->Inject(owner.Core());
  bag += submitButton->OnClick().Subscribe([this] { TrySend(); });
  bag += clanSendToggle->OnChanged().Subscribe([this](bool on) {
    clanSendContainer->SetActive(on);
    if (on) CheckClan();  // he may have changed it on a page that lay above
  });
  bag += Chat().OnMessagesCountChanged().Subscribe([this](int32_t) { UpdateMessagesCount(); });
  bag += Chat().OnNextMessageTimeChanged().Subscribe([this] {
    clanSendToggle->SetOn(false);  // only now: a text that is refused comes back as what it was
    CheckTimerToNextMessage();
  });
  bag += owner.State().OnClanChanged().Subscribe([this](const ClanPtr&) { CheckClan(); });
  // The events report changes only, so the first values are drawn by hand.
  UpdateMessagesCount();
  CheckTimerToNextMessage();
  CheckClan();
}

void GlobalChatChatingControl::OnFrame() {
  ChatingControl::OnFrame();
  // Runs only while the countdown shows. The check that finds the time used up switches the timer
  // off and thereby ends these calls.
  if (feed && timerButton->IsSwitchedOn()) CheckTimerToNextMessage();
}

void GlobalChatChatingControl::CheckTimerToNextMessage() {
  // Exactly one of the two buttons is active: with 1 left the countdown shows, with 0 the send
  // button does.
  const int64_t left = Chat().TimeTillNextMessage();
  submitButton->GetObject().SetActive(left < 1);
  timerButton->SetActive(left >= 1);
  if (left >= 1) timerText->SetText(GameCore::CountdownText(double(left)));
}

void GlobalChatChatingControl::UpdateMessagesCount() {
  if (messagesCountText) messagesCountText->SetText(std::to_string(Chat().MessagesCount()));
}

void GlobalChatChatingControl::CheckClan() {
  const IState& state = feed->State();
  const bool isMember = IsClanMember(state.Role());
  // The clan is read for members only.
  if (isMember) clanSendView->SetData(state.Clan(), state.Clan()->WorldPlace, state.Clan()->Score);
  // Switched off before it is hidden, or TrySend would go on sending adverts for a player without
  // a clan.
  if (!isMember) clanSendToggle->SetOn(false);
  clanSendToggle->GetObject().SetActive(isMember);
  engine::ui::Padding padding = inputTextLayoutGroup->GetPadding();
  padding.left = isMember ? leftPaddingWithButtons : leftPaddingWithoutButtons;
  inputTextLayoutGroup->SetPadding(padding);
}

void GlobalChatChatingControl::OnInputFieldLostFocus(bool byEnter) {
  CloseWriting();
  // Enter does not pass through the send button, so the countdown that hides the button has to be
  // checked here as well.
  if (byEnter && Chat().TimeTillNextMessage() < 1) TrySend();
}

void GlobalChatChatingControl::TrySend() {
  // Asked before the text is looked at, so even an empty field opens the shop, and a written text
  // stays in place.
  if (!Chat().HasMessages()) return buyController->OpenPanel([this] { UpdateMessagesCount(); });
  // A text of nothing but blanks is not sent, nor is a second one while the first is under way.
  if (IsSending() || engine::Trim(CurrentText()).empty()) return;
  const std::string text = BeginSending();
  ClearText();
  // Holds only if Inject was given a GlobalChatFeedController, though its parameter accepts any
  // feed.
  auto& globalFeed = static_cast<GlobalChatFeedController&>(*feed);
  clanSendToggle->IsOn() ? globalFeed.SendClanRequest(text) : globalFeed.SendMessageRequest({text});
}

// ---- The country ----

void CountryButtonController::ShowFor(const std::string& country) {
  const bool isCountry = GameCore::CountriesContainer::IsCountry(country);
  // A hidden toggle that stayed on would keep the feed on the country's timeline with no way to
  // leave it.
  if (!isCountry) toggle->SetOn(false);
  GetObject().SetActive(isCountry);
  countryImage->SetSprite(engine::The<GameCore::CountriesContainer>().Flag(country)).Forget();
}

void CountryButtonController::Inject() {
  auto show = [this](bool isOn) { fade->SetAlpha(isOn ? 1 : disabledAlpha); };
  // Sets the first look without a hint; hints come only with later changes.
  show(toggle->IsOn());
  bag += toggle->OnChanged().Subscribe([this, show](bool isOn) {
    show(isOn);
    hintController->ShowHint(isOn, enabledKey, disabledKey);
  });
}

}  // namespace Tovaru::Clans
