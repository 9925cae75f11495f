/*
 * Runs the form that founds a clan or edits one, and that lets its leader disband it. The controls
 * write into edit, CheckEditValidity compares that with oldEdit and decides whether the button is
 * on, and Submit sends it. OnStarted fills the controls before it wires them, so that filling them
 * does not count as the player's change. Sending and disbanding may outlast the screen, so both
 * take a copy of the opener's callback before they wait for the server.
 */
#include "clans/screens_ui/editor/clan_editor.h"

#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/widgets/alerts_builder.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/ui/ui_tweens.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

// ---- The stepper ----

void ScoreRequirementEditController::Inject(double oneEnd, double otherEnd, double stepScore) {
  // The two ends may come in either order; clamp needs the lower one first.
  min = std::min(oneEnd, otherEnd);
  max = std::max(oneEnd, otherEnd);
  const auto stepping = [this](double by) {
    // The last step is cut short at the end of the range: from 950 with a step of 100 and a
    // maximum of 1000 it goes to 1000.
    return [this, by] { SetScore(std::clamp(current + by, min, max)); };
  };
  bag += prevScoreButton->OnClick().Subscribe(stepping(-stepScore));
  bag += nextScoreButton->OnClick().Subscribe(stepping(stepScore));
  SetupView();
}

void ScoreRequirementEditController::SetScore(double score) {
  // A score outside the range is ignored, not moved to the nearest end, so current stays what it
  // was and nobody is told.
  if (score < min || score > max) return;
  current = score;
  SetupView();
  changes.Raise();
}

void ScoreRequirementEditController::SetupView() {
  // With both ends equal there is nothing to choose, and both buttons go off. The small margin is
  // there because the ends are doubles.
  const bool hasRange = max - min >= 0.0001;
  SetUsable(*prevScoreButton, prevButtonImages, hasRange && current > min);
  SetUsable(*nextScoreButton, nextButtonImages, hasRange && current < max);
  selectedScore->SetText(engine::Format("{0}", current));
}

void ScoreRequirementEditController::SetUsable(engine::ui::Button& button, const Images& images,
                                               bool on) const {
  button.SetInteractable(on);
  for (const auto& image : images) {
    // A recolouring that still runs would go on towards the old colour and fight with the new one.
    engine::Tween::KillAll(*image);
    engine::ui::Recolor(*image, on ? interactableColor : notInteractableColor, 0.2f).SetRealTime();
  }
}

// ---- The form ----

namespace {

// The last ten letters are counted.
void CheckLengthAlert(const engine::ui::InputField& input, GameCore::ErrorInputView& error) {
  // Counted in UTF-16 units, so an emoji outside the basic plane takes two. With a limit of 30 the
  // counter shows 20/30 and turns on at the twentieth.
  const auto length = int32_t(engine::Utf16Length(input.Text()));
  error.SetErrorMessage(engine::Format("{0}/{1}", length, input.Limit()));
  error.SetError(length >= input.Limit() - 10);
}

}  // namespace

void ClanEditFragment::OnStarted() {
  ClanFragment::OnStarted();
  // The role is kept as it was when the form opened. OnSubmitFailed compares it with the current
  // one to find out whether the player has been demoted meanwhile.
  role = State().Role();
  edit = ClanEdit(State().ProfileCache()->LocalPlayer()->Id(), Creates() ? nullptr : State().Clan().get());
  // Copied before anything is filled in, as the state against which a change is measured.
  if (!Creates()) oldEdit = edit;
  PrepareContainers();
  FillForm();
  WireTexts();
  WireChoices();
  if (Creates()) nameInput->Focus();
  // A new form does not begin with a complaint.
  Creates() ? submitControl->SetButtonActive(true) : void(CheckEditValidity());
}

void ClanEditFragment::PrepareContainers() {
  using namespace LocalizationKeys;
  for (const auto& object : founderContainers) object->SetActive(MayChangeAll());
  for (const auto& object : moderatorContainers) object->SetActive(Creates() || IsModerator(role));
  disbandContainer->SetActive(IsAdministrator(role));
  title->SetKey(Creates() ? CreateClanTitle : EditClanTitle);
  for (const auto& text : submitButtonTitles) text->SetKey(Creates() ? CreateClanSubmit : Save);
  submitControl->Inject(*State().Game(),
                        Creates() ? Core().Params().createClanCost : Core().Params().updateClanCost);
  submitControl->UpdatePriceView(true);
  for (const auto& image : currencyImages) image->SetSpritePack(&Core().FullSettings().hardCurPack);
  scoreImage->SetSpritePack(&Core().FullSettings().scoreIconPack);
  if (scoreLayout && InLandscapeOrientation()) scoreLayout->SetMin({24, 24});
}

void ClanEditFragment::FillForm() {
  const ClansConfiguration& configuration = Core().Configuration();
  nameInput->SetLimit(ValidateHelper::ClanNameMaxLength);
  nameInput->SetText(edit.Title);
  descInput->SetLimit(ValidateHelper::ClanDescMaxLength);
  descInput->SetText(edit.Description.value_or(""));
  iconEdit->Inject(configuration.clanIcons);
  iconEdit->SetIcon(edit.Icon);
  scoreEdit->Inject(configuration.minScoreInviteRequirement, configuration.maxScoreInviteRequirement,
                    configuration.stepScoreInviteRequirement);
  scoreEdit->SetScore(edit.JoinRequirement);
  (edit.IsPublic ? clanPublicToggle : clanPrivateToggle)->SetOnSilently(true);
  // Without the right to change everything the country picker is never set up, which is why
  // WireChoices asks the same before it reads from it.
  if (!MayChangeAll()) return;
  engine::The<engine::ui::Layouts>().FinishNow();  // the picker fills the width that it finds
  countrySelector->Inject(engine::The<GameCore::CountriesContainer>());
  countrySelector->Initiate(Creates() ? State().ProfileCache()->LocalPlayer()->Country() : edit.Country);
  edit.Country = countrySelector->Selected();
}

// The button follows the typing, so that the first press on it counts; only a name that is too short waits
// for its end.
void ClanEditFragment::WireTexts() {
  bag += nameInput->OnChanged().Subscribe([this](const std::string& text) {
    edit.Title = text;
    // While the name does not pass, the button keeps its last state; leaving the field runs the
    // full check and shows the error.
    if (ValidateHelper::GetClanNameValidationError(text).empty()) CheckEditValidity();
    // Has to follow the check, which sets the error view of the name itself and would wipe out the
    // counter.
    CheckLengthAlert(*nameInput, *nameError);
  });
  bag += nameInput->OnLeft().Subscribe([this](const std::string&) {
    // After a press elsewhere the form has to stay under the pointer.
    if (IsActive() && CheckEditValidity() && nameInput->IsSubmitting()) FocusDescriptionInputField();
  });
  bag += descInput->OnChanged().Subscribe([this](const std::string& text) {
    edit.Description = text;
    CheckEditValidity();
    CheckLengthAlert(*descInput, *descError);
  });
  bag += descInput->OnLeft().Subscribe([this](const std::string&) {
    if (IsActive()) CheckEditValidity();
  });
  bag += descInput->GetObject().Get<InputFieldSelectionListener>().OnSelected().Subscribe([this] {
    CheckLengthAlert(*descInput, *descError);
    if (InLandscapeOrientation()) FocusDescriptionInputField();
  });
}

void ClanEditFragment::WireChoices() {
  // Takes any arguments, so one block serves three events of different kinds. It reads the
  // controls afresh and does not care which of them has changed.
  const auto take = [this](auto&&...) {
    edit.Icon = iconEdit->Icon();
    edit.IsPublic = clanPublicToggle->IsOn();
    if (MayChangeAll()) edit.Country = countrySelector->Selected();
    CheckEditValidity();
  };
  bag += iconEdit->OnIconChange().Subscribe(take);
  bag += countrySelector->OnCountryChange().Subscribe(take);
  bag += clanPublicToggle->OnChanged().Subscribe(take);
  bag += scoreEdit->OnScoreChanged().Subscribe([this] {
    edit.JoinRequirement = scoreEdit->Score();
    CheckEditValidity();
  });
  bag += submitControl->SubmitButton().OnClick().Subscribe([this] {
    // Checked again on the press, because a new form starts with the button on and nothing
    // checked.
    if (CheckEditValidity()) Submit(this).Forget();
  });
  // The alert may still be open when the form has gone, so it holds a reference that can be tested
  // and not a bare this.
  bag += disbandButton->OnClick().Subscribe([self = Self(this)] {
    Ask(AlertsBuilder::CreateDestroyClanAlert([self] { DisbandClan(self).Forget(); }));
  });
}

// An unchanged form cannot be sent, but gets no complaint either. The name is checked only for
// those who may change it, so a moderator is not held up by a title he cannot touch.
bool ClanEditFragment::CheckEditValidity() {
  const bool isChanged = edit != oldEdit;
  const std::string error =
      isChanged && MayChangeAll() ? ValidateHelper::GetClanNameValidationError(edit.Title) : "";
  if (!error.empty()) nameError->SetErrorMessage(GameCore::Localize(error));
  nameError->SetError(!error.empty());
  descError->SetError(false);
  submitControl->SetButtonActive(isChanged && error.empty());
  return isChanged && error.empty();
}

void ClanEditFragment::FocusDescriptionInputField() {
  const engine::Object& form = *Scroll()->Content();
  // The part of the form that does not fit is as far as it can scroll. With a form of 1200 in a
  // window of 800 that is 400, so an offset of 600 is cut to 400; a form that fits does not move.
  const float hidden = std::max(0.0f, form.Rect().Size().y - form.Parent()->Rect().Size().y);
  Scroll()->MoveTo({form.Rect().AnchoredPosition().x, std::min(fullSettingsOffset, hidden)}, transitionStep,
                   engine::Ease::InOutQuad);
}

// ---- Sending it ----

engine::Task<> ClanEditFragment::Submit(Self self) {
  // A second press while the first is under way ends here. OnSubmitFailed clears the flag again;
  // after a success it stays set, since the form closes.
  if (std::exchange(self->isSending, true)) co_return;
  self->ShowPageLoader();
  co_await engine::DelayUnscaled(LoaderDelay);
  if (!self) co_return;
  const bool creates = self->Creates();
  // Copied while the form is known to be there: it may close before the answer, and the opener
  // still has to be told.
  const Block<> done = self->callbacks.onCreateOrUpdate;
  Outcome asking =
      creates ? self->Core().CreateClanRequest(self->edit) : self->Core().UpdateClanRequest(self->edit);
  const AsyncResult result = co_await asking;
  if (!result.Success()) LogFailure(creates ? "Create error" : "Update error", result);
  if (result.Success()) co_return Finish(self, done);
  if (!co_await ClosesWithoutClan(self, result) && self) self->OnSubmitFailed(result);
}

void ClanEditFragment::OnSubmitFailed(const AsyncResult& failure) {
  using GameCore::Features::CoreDefaults::GameErrorCodes;
  using namespace LocalizationKeys;
  const auto reason = GameErrorCodes(failure.ErrorCodeOrDefault());
  const bool isUnpaid =
      reason == GameErrorCodes::PurchaseCanceled || reason == GameErrorCodes::NotEnoughMoney;
  // Cleared before any of the returns below, or the retry on the error page would be turned away
  // by Submit.
  isSending = false;
  if (Creates() && isUnpaid) return HideLoader();  // the game has said so
  GameCore::ShowToast(GameCore::NotificationType::Warning,
                      GameCore::Localize(Creates() ? notificationErrorCreateClan
                                                   : MemberFailureKey(failure, notificationErrorUpdateClan)));
  // Someone demoted since the form opened would only be refused again, so it closes and offers no
  // retry.
  if (State().Role() < role) return CloseRequest();
  // After a payment that did not go through the form is shown again as it was; other failures get
  // the error page.
  isUnpaid ? HideLoader() : ShowPageError(failure, [this] { Submit(this).Forget(); });
}

engine::Task<> ClanEditFragment::DisbandClan(Self self) {
  // Called from the alert or from the error page, when the form may have gone. Then there is no
  // loader to show, and the check after the delay ends it before anything is deleted.
  if (self) self->ShowPageLoader();
  co_await engine::DelayUnscaled(LoaderDelay);
  if (!self) co_return;
  const Block<> done = self->callbacks.onClanDelete;
  const AsyncResult result = co_await self->Core().DeleteClan();
  if (result.Success()) co_return Finish(self, done);
  if (!self) co_return;
  ReportFailure("Disband error", result, LocalizationKeys::notificationErrorDisbandClan);
  self->ShowPageError(result, [self] { DisbandClan(self).Forget(); });
}

// The screen below shows the clan too, also when this one has closed before the answer.
void ClanEditFragment::Finish(Self self, const Block<>& tellOpener) {
  DelegateUtils::SafeInvoke(tellOpener);
  if (self) self->CloseRequest();
}

void DeclareClanEditor() {
  engine::The<engine::ComponentTypes>().Add<ScoreRequirementEditController>("ScoreRequirementEditController");
  DeclareClanScreen<ClanEditFragment>("ClanEditFragment", &ClanFragments::clanEdit);
  DeclareClanRequest<ClanEditFragment, ShowClanEdit>(&ClanFragments::clanEdit);
}

}  // namespace Tovaru::Clans
