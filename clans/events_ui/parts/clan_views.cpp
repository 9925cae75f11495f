/*
 * Draws clans and players of a versus event into views that can be filled again and again. The
 * clan views start with ShowClan, which hides the view and returns false for a null clan, so what
 * follows it may dereference the clan. The free functions match a list of views by index with the
 * event's clans or with the steps of PodiumOf. Event data is dereferenced unchecked, so it must be
 * there before any of them runs.
 */
#include "clans/events_ui/parts/clan_views.h"

#include "clans/core/clan_core.h"
#include "engine/core/format.h"
#include "engine/render/rich_text.h"
#include "foundation/base/amounts.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

using engine::ToText;

bool VersusClanView::ShowClan(const VersusEvent& event, const Clan* clan) {
  GetObject().SetActive(clan != nullptr);
  if (!clan) return false;
  const bool isOwn = event.Core().State().IsUserClan(clan);
  clanImage->SetIcon(clan->Icon, &event.Core().ClanIcons());
  for (const auto& mark : ownMarks) mark->SetActive(isOwn);
  for (const auto& mark : otherMarks) mark->SetActive(!isOwn);
  for (const auto& mark : deletedMarks) mark->SetActive(clan->IsDeleted);
  if (starImage) starImage->SetColor(clan->IsDeleted ? blockedColor : engine::kWhite);
  // A template without a name label is still a shown clan, so the caller must go on to its stars.
  if (!clanNameText) return true;
  // Taken once, before the first SetColor below can overwrite it. A view that showed a deleted
  // clan and then gets a living one finds the template's colour here again.
  if (!nameColor) nameColor = clanNameText->GetColor();
  clanNameText->SetText(engine::Literal(clan->Title));
  clanNameText->SetColor(clan->IsDeleted ? blockedColor : *nameColor);
  return true;
}

void VersusClanView::ShowColor(const VersusEvent& event, const Clan& clan) {
  const auto color = event.EventViewConfig().FindClanColor(event.Data()->ClanColorIds.Of(clan.Id));
  // Without a colour for this clan the images keep the one they have.
  if (!color) return;
  for (const auto& image : clanColorImages) image->SetColor(*color);
}

void VersusEventClanTopElementController::SetData(const VersusEvent& event, const Clan* clan) {
  if (!ShowClan(event, clan)) return;
  starCountText->SetText(ToText(StarsWithBonus(*event.Data(), clan->Id)));
  ShowColor(event, *clan);
}

// Walks the elements, not the clans: with four elements and three clans the fourth gets null and
// is hidden, while clans beyond the last element are not shown.
void ShowTopBar(const TopBarClans& elements, const VersusEvent& event) {
  const std::vector<ClanPtr>& clans = event.Data()->ClanList;
  for (size_t i = 0; i < elements.size(); ++i)
    elements[i]->SetData(event, i < clans.size() ? clans[i].get() : nullptr);
}

void VersusEventClanAdditionalController::SetData(const VersusEvent& event, const Clan* clan,
                                                  const IVersusEventMapPoint& point) {
  if (!ShowClan(event, clan)) return;
  const VersusEventData& data = *event.Data();
  // A boss point counts the damage done by the clan; other points have their stars stored by clan
  // and then by point id.
  const int64_t stars = point.IsBossPoint() ? data.BossDamage.Of(clan->Id)
                                            : data.Points.ClansPoints.Of(clan->Id).At(point.Id());
  starCountText->SetText(Utils::AmountUtils::ToPrettyString(double(stars)));
}

void VersusEventClanPreviewController::SetData(const VersusEvent& event, const Clan* clan) {
  if (!ShowClan(event, clan)) return;
  starCountText->SetText(ToText(StarsWithBonus(*event.Data(), clan->Id)));
  if (bonusText) bonusText->SetText("+" + ToText(LeadBonus(*event.Data(), clan->Id)));
  ShowColor(event, *clan);
}

void ShowPreviews(const ClanPreviews& previews, const VersusEvent& event) {
  const auto podium = PodiumOf(*event.Data());
  // Stops at the shorter list. A step whose clan is null hides its preview.
  for (size_t i = 0; i < std::min(previews.size(), podium.size()); ++i)
    previews[i]->SetData(event, podium[i].clan);
}

void VersusEventClanRewardPosController::SetData(const VersusEvent& event, const PodiumStep& step) {
  if (!ShowClan(event, step.clan)) return;
  posImage->SetColor(event.Core().State().IsUserClan(step.clan) ? selectedColor : defaultColor);
  // A place of 0 or less shows no number.
  positionText->SetText(step.place > 0 ? ToText(step.place) : "");
  // Places other than 1 and 2 share the third height, so a step with place 0 stands as high as one
  // with place 3.
  const float height = step.place == 1 ? firstPosHeight : step.place == 2 ? secondPosHeight : thirdPosHeight;
  posImage->GetObject().Get<engine::ui::LayoutElement>().SetPreferred({-1, height});
}

void ShowPodium(const Podium& steps, const VersusEvent& event) {
  const auto podium = PodiumOf(*event.Data());
  for (size_t i = 0; i < std::min(steps.size(), podium.size()); ++i) steps[i]->SetData(event, podium[i]);
}

// Fills the row from the local profile if the ids match, otherwise from the server's record. The
// star text comes ready made, so the caller decides what it counts.
bool VersusEventUserPreviewController::SetData(const VersusEvent& event,
                                               const GameServer::ServerPlayer& player, std::string stars) {
  // The server may not have heard yet how the player himself is called and looks.
  const auto local = event.Core().State().ProfileCache()->LocalPlayer();
  const bool isOwn = player.Id == local->Id();
  userImage->SetIcon(isOwn ? local->Icon() : GameCore::ParseIcon(player.Icon, GameCore::kDefaultIcon),
                     &event.Core().ProfileIcons());
  const std::string nick = isOwn ? local->Nickname() : player.Nick;
  // The local nickname may be empty as well, so the name made from the id serves both cases.
  userNameText->SetText(engine::Literal(
      nick.empty() ? GameServer::PlayerValidationHelper::PlayerIdToTempNick(player.Id) : nick));
  starCountText->SetText(std::move(stars));
  selectedBG->SetActive(isOwn);
  return isOwn;
}

}  // namespace Tovaru::Clans
