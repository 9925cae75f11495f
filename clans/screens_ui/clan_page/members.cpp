/*
 * Lists the members of a clan in a recycling list and marks the player's own place in it. Inject
 * has to come first, since it sets the state that SetUsers and Bind read. SetUsers then filters
 * and sorts a copy of the users and reloads the list, which calls Bind to fill a row from that
 * copy by its index.
 */
#include "clans/screens_ui/clan_page/members.h"

#include "clans/core/localization_keys.h"
#include "clans/widgets/clan_screens.h"
#include "foundation/base/dates.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::Clans {

void UserCellController::SetData(const ClanUser& user, const GameServer::IPlayerProfile& profile,
                                 int32_t place, bool isOwn) {
  Show(profile, place, user.Score, isOwn);
  ShowActivity(user, profile, onlineDateText.Get(), *weeklyScoreText);
  ShowRole(user.Role);
  if (joinDateText) {
    const int64_t joined = engine::The<Chronometer::TimeModule>().ActualTime() - user.JoinDate;
    // Less than a day is raised to one day: someone who joined three hours ago is shown as a day
    // in the clan. The same bound catches a join date that lies ahead of the clock.
    const auto since =
        Utils::DateUtils::SecondsToTimedMessage(double(std::max(joined, Utils::DateUtils::SecondsInDay)));
    joinDateText->SetText(GameCore::Localize(LocalizationKeys::InClan) + " " +
                          GameCore::Localize(since.key, {since.valueCount}));
  }
  if (!InLandscapeOrientation()) return;
  if (selectHighlight) selectHighlight->SetActive(isOwn);
  if (playerMark) playerMark->SetActive(false);
}

void UserCellController::ShowRole(ClanRole role) {
  underline->GetObject().SetActive(IsModerator(role));
  roleMark->GetObject().SetActive(IsModerator(role));
  if (!IsModerator(role)) return;
  underline->SetColor(IsAdministrator(role) ? adminUnderlineColor : moderatorUnderlineColor);
  roleMark->SetSprite(IsAdministrator(role) ? roleAdminSprite : roleModeratorSprite).Forget();
}

// ---- The list ----

void UsersListController::Inject(const IState& clanState, Block<const UserPtr&> onSelected) {
  state = &clanState;
  selected = std::move(onSelected);
  list->SetSource({.count = [this] { return int32_t(users.size()); },
                   .bind = [this](engine::ui::ListRow& row) { Bind(row); }});
}

void UsersListController::SetUsers(const std::vector<UserPtr>& all) {
  users = all;
  std::erase_if(users, [](const UserPtr& user) { return !IsClanMember(user->Role); });
  // Both keys go from high to low, so a higher role with a score of 5 stands above a lower one
  // with 500. Equal pairs keep the order in which they came.
  std::stable_sort(users.begin(), users.end(), [](const UserPtr& a, const UserPtr& b) {
    return std::tie(a->Role, a->Score) > std::tie(b->Role, b->Score);
  });
  list->Reload();
  marks->Clear();
  for (int32_t i = 0; i < int32_t(users.size()); ++i) {
    if (!state->IsCurrentUser(users[size_t(i)].get())) continue;
    // Places count from 1 but PointAt takes the index, so the first member has place 1 and index
    // 0. If the player is not in this clan, the marks stay cleared.
    marks->SetUser(*state->ProfileCache()->LocalPlayer(), i + 1, users[size_t(i)]->Score);
    marks->PointAt(i);
  }
}

void UsersListController::Bind(engine::ui::ListRow& row) {
  const UserPtr& user = users[size_t(row.Index())];
  row.Get<UserCellController>().SetData(*user, *state->ProfileCache()->GetCachedPlayer(user->Id),
                                        row.Index() + 1, state->IsCurrentUser(user.get()));
  // Keyed by the row, so that binding a recycled row again replaces the subscription for the user
  // it showed before. The block holds its own copy of the pointer, because SetUsers may replace
  // the vector meanwhile.
  taps[&row] = row.Get<engine::ui::Button>().OnClick().Subscribe([this, user] { selected(user); });
}

void UsersListController::LostFocus() {
  if (engine::ui::ListRow* row = marks->OwnRow()) row->Get<UserCellController>().MovePlayerMark(false);
}

}  // namespace Tovaru::Clans
