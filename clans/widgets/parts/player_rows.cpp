/*
 * Fills the entries of player and clan lists and runs the marks that stand in for the viewer's own
 * row. The owner gives both marks their text and names the row's index through PointAt; from then
 * on each late frame compares that row with the view and slides the fitting mark in or out.
 * Without an index the row counts as in sight, so no mark is wanted.
 */
#include "clans/widgets/parts/player_rows.h"

#include "clans/core/clan_core.h"
#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/widgets/parts/player_info.h"
#include "engine/core/format.h"
#include "engine/render/rich_text.h"
#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::Clans {

using GameServer::IPlayerProfile;

void ShowNameAndIcon(const IPlayerProfile& profile, engine::ui::Label& name,
                     GameServer::PredefinedIconView& icon) {
  name.SetText(engine::Literal(profile.ShownName()));
  profile.Nickname().empty() ? icon.ClearIcon() : icon.SetIcon(profile.Icon(), &Core()->ProfileIcons());
}

void ShowActivity(const ClanUser& user, const IPlayerProfile& profile, engine::ui::Label* onlineText,
                  engine::ui::Label& weeklyScoreText) {
  using GameCore::Localize;
  // The player himself is here, whenever the server last noted it.
  const int64_t since = engine::The<Chronometer::TimeModule>().ServerTime() - user.OnlineDate;
  // An online date ahead of the clock, say 1005 against 1000, counts as 0 seconds away instead of
  // -5.
  const int64_t away = Core()->State().IsCurrentUser(&user) ? 0 : std::max<int64_t>(0, since);
  weeklyScoreText.GetObject().SetActive(profile.WeeklyScore() != 0 && away < Utils::DateUtils::SecondsInWeek);
  weeklyScoreText.SetText(engine::Format("{0:+#;-#;0}", profile.WeeklyScore()));
  if (!onlineText) return;
  const Utils::TimedMessage time = Utils::DateUtils::SecondsToTimedMessage(double(away));
  onlineText->SetText(time.key == "JUST_NOW" ? Localize(LocalizationKeys::Online)
                                             : Localize(LocalizationKeys::Offline) + " " +
                                                   Localize(time.key, {time.valueCount}));
}

// ---- The row ----

void PlayerRow::Show(const IPlayerProfile& profile, int64_t place, double score, bool isOwn) {
  isPlayer = isOwn;
  ShowNameAndIcon(profile, *nameText, *iconView);
  // Places count from 1, medals from 0. With three medals, place 2 lights medals[1] and hides the
  // number, place 4 lights none and shows the number, and place 0 shows neither.
  for (size_t i = 0; i < medals.size(); ++i) medals[i]->SetActive(place == int64_t(i) + 1);
  placeText->GetObject().SetActive(place > int64_t(medals.size()));
  placeText->SetText(ValidateHelper::PlaceToString(place));
  scoreImage->SetSpritePack(&Core()->FullSettings().scoreIconPack);
  scoreText->SetText(engine::Format("{0}", score));
  if (badgeImage) {
    const AddressableSprites::AddressableSprite badge = WornBadgeIcon(profile);
    const bool wearsOne = badge.Exists();
    badgeImage->GetObject().SetActive(wearsOne);
    if (wearsOne) badgeImage->SetSprite(badge).Forget();
  }
  if (playerMarkContainer) playerMarkContainer->SetActive(isPlayer);
  // The mark is first put out of sight at once, so that the slide that follows starts from the
  // same spot each time the row is shown.
  if (isPlayer && playerMark) SlideMark(*playerMark, false, true);
  MovePlayerMark(true);
}

void PlayerRow::MovePlayerMark(bool in) {
  if (isPlayer && playerMark) SlideMark(*playerMark, in, false);
}

// ---- The marks at the edges ----

void OwnEntryLabel::SetClan(const Model::Clan& clan, int64_t place, std::optional<double> score) {
  // An empty title stands for a clan that is not loaded: it gets a dash and no icon, but its
  // standing is shown all the same.
  const bool isLoaded = !clan.Title.empty();
  nameText->SetText(isLoaded ? engine::Literal(clan.Title) : "-");
  isLoaded ? iconView->SetIcon(clan.Icon, &Core()->ClanIcons()) : iconView->ClearIcon();
  ShowStanding(place, score);
}

void OwnEntryLabel::SetUser(const IPlayerProfile& profile, int64_t place, double score) {
  ShowNameAndIcon(profile, *nameText, *iconView);
  ShowStanding(place, score);
}

void OwnEntryLabel::ShowStanding(int64_t place, std::optional<double> score) {
  placeText->SetText(ValidateHelper::PlaceToString(place));
  scoreImage->SetSpritePack(&Core()->FullSettings().scoreIconPack);
  scoreImage->GetObject().SetActive(score.has_value());
  scoreText->SetText(score ? engine::Format("{0}", *score) : "");
}

void OwnRowMarks::OnCreated() {
  for (const auto& mark : {topMark, bottomMark}) {
    // This has to be forced: showed starts as false, so a plain Hide would return early and leave
    // the mark as the template has it.
    mark->Hide(true);
    bag += mark->GetObject().Get<engine::ui::Button>().OnClick().Subscribe([this] { ScrollToOwnRow(); });
  }
}

void OwnRowMarks::SetClan(const Model::Clan& clan, int64_t place, std::optional<double> score) {
  for (const auto& mark : {topMark, bottomMark})
    mark->GetObject().Get<OwnEntryLabel>().SetClan(clan, place, score);
}

void OwnRowMarks::SetUser(const IPlayerProfile& profile, int64_t place, double score) {
  for (const auto& mark : {topMark, bottomMark})
    mark->GetObject().Get<OwnEntryLabel>().SetUser(profile, place, score);
}

void OwnRowMarks::Clear() {
  ownIndex.reset();
  topMark->Hide(true);
  bottomMark->Hide(true);
}

void OwnRowMarks::ScrollToOwnRow() {
  if (ownIndex) list->ScrollTo(*ownIndex, 0.3f, 0.5f);
}

void OwnRowMarks::OnLateFrame() {
  const Where where = FindOwnRow();
  where == Where::Above ? topMark->Show() : topMark->Hide();
  where == Where::Below ? bottomMark->Show() : bottomMark->Hide();
}

OwnRowMarks::Where OwnRowMarks::FindOwnRow() const {
  if (!ownIndex) return Where::InSight;
  if (const engine::ui::ListRow* own = OwnRow()) {
    const engine::Rect row = own->GetObject().Rect().WorldBounds(), view = list->Rect().WorldBounds();
    // With a view from 0 to 100, a row 20 high and a share of 0.5, hidden is 10. A row whose top
    // is at 115 gives 105, beyond 100, and is Above; one at 108 gives 98 and is in sight.
    const float hidden = row.height * hiddenShare;
    if (row.y + row.height - hidden > view.y + view.height) return Where::Above;
    return row.y + hidden < view.y ? Where::Below : Where::InSight;
  }
  const std::vector<engine::ui::ListRow*> rows = list->Rows();
  if (rows.empty()) return Where::InSight;
  // The list has no row object for the index, so the first one it does have decides: with rows
  // from 10 on, index 3 is Above and 40 is Below. An index yet to be loaded thus counts as Below.
  return *ownIndex < rows.front()->Index() ? Where::Above : Where::Below;
}

}  // namespace Tovaru::Clans
