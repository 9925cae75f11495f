/*
 * Fills the head of a clan page from one record and decides which buttons the viewer gets. Show
 * settles which record to read, writes the texts and pictures, and then chooses between the
 * member's buttons, withdrawing, joining, and the notice that says why joining is blocked. It
 * keeps nothing between calls, so it has to run again after a change of clan, role or score. The
 * join button's loader is driven separately, by whoever makes the request.
 */
#include "clans/screens_ui/clan_page/clan_header.h"

#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "engine/core/format.h"
#include "engine/render/rich_text.h"
#include "foundation/base/dates.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::Clans {

bool CanInviteFriends() { return FindThe<Referrals::ReferralsFeature>() != nullptr; }

// ---- Joining ----

void JoinButtonController::SetDataFromClan(const Model::Clan& clan) {
  using namespace LocalizationKeys;
  title->SetKey(clan.IsPublic ? joinButtonPublicClanTitle : joinButtonPrivateClanTitle);
  subtitle->SetKey(clan.IsPublic ? joinButtonPublicClanSubtitle : joinButtonPrivateClanSubtitle);
  buttonIcon->SetSprite(clan.IsPublic ? publicClanIcon : privateClanIcon).Forget();
}

// The button goes off at once, so a second press cannot start another request during the delay or
// after it.
void JoinButtonController::ShowLoader(Block<> onShowed) {
  Button().SetInteractable(false);
  Loader().StartLoadingAnimation();
  engine::Tween::After(Delay, std::move(onShowed)).SetRealTime().SetTarget(*this);
}

void JoinButtonController::HideLoader(bool success) {
  // Turns the button on again only from the loader's own end callback, after both the delay and
  // the closing animation.
  const auto stop = [this, success] {
    Loader().StopLoadingAnimation(0, success, true, [this] { Button().SetInteractable(true); });
  };
  engine::Tween::After(Delay, stop).SetRealTime().SetTarget(*this);
}

// Both reasons set both containers, so switching from one to the other leaves nothing of the first
// on screen.
void EngagedButtonController::SetBlockedByUserAmount() {
  scoreContainer->SetActive(false);
  userAmountContainer->SetActive(true);
}

void EngagedButtonController::SetBlockedByScore(double score) {
  scoreContainer->SetActive(true);
  userAmountContainer->SetActive(false);
  neededScoreText->SetText(engine::Format("{0}", score));
}

// ---- The clan ----

void ClanInfoController::Show(const ClanCore& core, const Model::Clan& shown) {
  const IState& state = core.State();
  // The editor changes the state's clan.
  const Model::Clan& clan = state.IsUserClan(&shown) ? *state.Clan() : shown;
  crest->SetIcon(clan.Icon, &core.ClanIcons());
  countryFlag->SetSprite(The<GameCore::CountriesContainer>().Flag(clan.Country)).Forget();
  for (const auto& image : scoreImages) image->SetSpritePack(&core.FullSettings().scoreIconPack);
  privacyMarker->SetActive(!clan.IsPublic);
  UpdateTexts(clan);
  UpdateControlButtons(state, clan);
}

void ClanInfoController::UpdateTexts(const Model::Clan& clan) {
  clanNameText->SetText(engine::Literal(clan.Title));
  clanDescText->SetText(engine::Literal(clan.Description));
  clanDescText->GetObject().SetActive(!clan.Description.empty());
  for (const auto& text : worldPlaceTexts) text->SetText(ValidateHelper::PlaceToString(clan.WorldPlace));
  localPlaceText->SetText(ValidateHelper::PlaceToString(clan.LocalPlace));
  localPlaceCountryText->SetText(
      engine::Literal(GameCore::Localize(ValidateHelper::ValidateCountry(clan.Country))));
  // An age below 60 seconds counts as 60. A clan made 20 seconds ago and one whose date is ahead
  // of the clock, which gives a negative age, both read as one minute old.
  const int64_t age = The<Chronometer::TimeModule>().ActualTime() - clan.CreateUtcDate;
  const Utils::TimedMessage since =
      Utils::DateUtils::SecondsToTimedMessage(double(std::max<int64_t>(age, 60)));  // no age is "just now"
  createDateText->SetKey(since.key, since.valueCount);
  clanScoreText->SetText(engine::Format("{0}", clan.Score));
  userAmountText->SetText(engine::Format("{0}/{1}", clan.Amount, clan.Capacity));
  joinRequirementText->SetText(engine::Format("{0}", clan.JoinRequirement));
}

void ClanInfoController::UpdateControlButtons(const IState& state, const Model::Clan& clan) {
  // The state's clan may also be one that he has only applied to. Own without being a member
  // therefore means a waiting application, and gets the cancel button.
  const bool isOwn = state.IsUserInClan() && state.IsUserClan(&clan),
             isMember = isOwn && IsClanMember(state.Role());
  const bool isForOthers = !isOwn && !clan.IsDeleted;
  const bool isFull = clan.Amount >= clan.Capacity;
  // A score equal to the requirement is enough: 500 gets into a clan that asks for 500, and 499
  // does not. 50 members of 50 is full.
  const bool isOutOfReach = isFull || clan.JoinRequirement > state.ProfileCache()->LocalPlayer()->Score();

  inClanButtons->SetActive(isMember);
  inviteButton->GetObject().SetActive(isMember && CanInviteFriends());
  editButton->GetObject().SetActive(isMember && IsModerator(state.Role()));
  joinCancelButton->GetObject().SetActive(isOwn && !isMember);
  joinButton->GetObject().SetActive(isForOthers && !isOutOfReach);
  // Filled even while hidden, so it is right whenever it is switched on.
  joinButton->SetDataFromClan(clan);
  engagedButton->GetObject().SetActive(isForOthers && isOutOfReach);
  // A full clan is the reason given when the score is too low as well, since a better score would
  // not help there.
  isFull ? engagedButton->SetBlockedByUserAmount() : engagedButton->SetBlockedByScore(clan.JoinRequirement);
}

}  // namespace Tovaru::Clans
