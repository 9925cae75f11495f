/*
 * Compares what the widgets hold with what they held at first, and from that decides whether the
 * button is active and a price is shown. A click goes through the loader delay to Send, which
 * awaits the server and then either applies the badge and closes the page or ends in ShowFailure.
 * The page can vanish during that wait, so Send works on a Ref and tests it afterwards.
 */
#include "framework/backend/profile_ui/player_edit_fragment.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/backend/profile_ui/nickname_input.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"

namespace Tovaru::GameServer {

using namespace GameCore::Features::CoreDefaults;

void ProfileCompleteEditSubmitControl::Inject(const GameCore::Adapters::IGameAdapter& game,
                                              double updatePlayerCost) {
  cost = updatePlayerCost;
  disabledPrice->SetText(game.AmountToPrettyString(cost));
  const auto showBalance = [this, &game] { balance->SetText(game.ShortCurrencyAmount()); };
  showBalance();
  bag += game.OnChangeCurrency().Subscribe(showBalance);  // he may buy what he lacks from here
}

void ProfileCompleteEditSubmitControl::SetButtonActive(bool on) {
  submitButton->GetObject().SetActive(on);
  disabledButton->SetActive(!on);
}

void ProfileCompleteEditSubmitControl::UpdatePriceView(bool paidChanges) {
  // A cost of 0 keeps these parts hidden even when the changes are of the paid kind.
  for (const auto& part : priceParts) part->SetActive(paidChanges && cost > 0);
  price->Show(paidChanges ? cost : 0);
}

void PlayerEditFragment::Inject(PlayerCore& playerCore) {
  core = &playerCore;
  local = core->ProfileCache()->LocalPlayer();
  editController->Inject(core->ProfileConfiguration().profileIcons);
  editController->SetIcon(local->Icon());
  countrySelector->Inject(The<GameCore::CountriesContainer>());
  submitControl->Inject(*core->Game(), core->Params().UpdatePlayerCost);
  if (const auto* defaults = FindThe<CoreDefaultsFeature>()) {
    for (const auto& image : currencyImages) image->SetSpritePack(&defaults->Config().hardCurrencyIconPack);
  }
}

void PlayerEditFragment::OnStarted() {
  Fragment::OnStarted();
  if (!core) return;
  FollowNickname(
      bag, *nameInput, *nameError, [this] { CheckChanges(); }, submitControl->SubmitButton());
  nameInput->SetTextSilently(local->Nickname());
  countrySelector->Initiate(local->Country());
  // Read back only after both widgets have been filled, because CheckChanges takes any difference
  // from these two values for a paid change.
  shownName = nameInput->Text();
  shownCountry = countrySelector->Selected();
  bag += editController->OnIconChange().Subscribe([this] { CheckChanges(); });
  bag += countrySelector->OnCountryChange().Subscribe([this](const std::string&) { CheckChanges(); });
  bag += submitControl->SubmitButton().OnClick().Subscribe([this] { UpdateRequest(); });
  // Nothing differs yet, so this puts the button in its disabled look and the price at 0.
  CheckChanges();
  StartBadges();
}

void PlayerEditFragment::StartBadges() {
  IBadgeChooser* badges = Badges();
  if (badges) {
    // Subscribed before Initiate, so that a badge announced during that call is caught too.
    bag += badges->OnBadgeSelected().Subscribe([this](const IBadgeChooser::Badge& badge) {
      selectedBadge = badge;
      CheckChanges();
    });
    badges->Initiate(local);
  }
  badgesContainer->SetActive(badges && badges->BadgesCount() > 0);
}

void PlayerEditFragment::CheckChanges() {
  isPaidChanges = nameInput->Text() != shownName || countrySelector->Selected() != shownCountry ||
                  editController->Icon() != local->Icon();
  // Picking another badge and then the active one again makes this false, although selectedBadge
  // stays set.
  const bool isOtherBadge = selectedBadge && *selectedBadge != local->ActiveBadge();
  submitControl->SetButtonActive(CheckNickname(*nameInput, *nameError) && (isPaidChanges || isOtherBadge));
  submitControl->UpdatePriceView(isPaidChanges);
}

void PlayerEditFragment::UpdateRequest() {
  ShowLoader({});
  AfterLoaderDelay([this] { Send(this).Forget(); });
}

engine::Task<> PlayerEditFragment::Send(engine::Ref<PlayerEditFragment> self) {
  // The last argument is true when name, avatar and country are as they were. The request is sent
  // in that case too, so a change of badge alone also waits for the server.
  const AsyncResult updated =
      co_await self->core->UpdatePlayerRequest(self->nameInput->Text(), self->editController->Icon(),
                                               self->countrySelector->Selected(), !self->isPaidChanges);
  // If the page was destroyed during the wait, nothing of it may be touched any more.
  if (!self) co_return;
  if (updated.Success()) {
    // The badge is applied only after the update has succeeded; a failed one leaves the old badge
    // active.
    if (self->selectedBadge) self->Badges()->SetActiveBadge(*self->selectedBadge);
    co_return self->CloseRequest();
  }
  engine::LogInfo(engine::Format("OnUpdateFailed: {0}; {1}", updated.ErrorCodeOrDefault(),
                                 updated.ErrorMessage.value_or("")));
  self->ShowFailure(updated);
}

void PlayerEditFragment::ShowFailure(const AsyncResult& failure) {
  AfterLoaderDelay([this, failure] {
    const auto reason = GameErrorCodes(failure.ErrorCodeOrDefault());
    HideLoader();
    // For these two reasons the loader goes and the page stays open for another try, with no error
    // shown. After any other, the retry runs UpdateRequest, which reads the fields afresh.
    if (reason != GameErrorCodes::NotEnoughMoney && reason != GameErrorCodes::PurchaseCanceled)
      ShowError([this] { UpdateRequest(); }, failure);
  });
}

}  // namespace Tovaru::GameServer
