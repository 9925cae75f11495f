#include "framework/backend/game_server/local_player.h"

#include "foundation/base/dates.h"
#include "framework/backend/game_server/server_player.h"

namespace Tovaru::GameServer {

using engine::Json;
namespace DateUtils = Utils::DateUtils;

namespace {

constexpr const char* kBadges = "lp_badge_list";

// Moves on by some days, of which the oldest fall out. Days without play stand as the one before them.
template <class T>
void Advance(std::vector<T>& days, int64_t last, int64_t passed, T now) {
  const T before = days[size_t(last)];
  days.resize(size_t(last + 1));
  days.resize(size_t(last + passed + 1), before);
  days.back() = now;
  if (std::ssize(days) > LocalPlayer::DaysInWeek)
    days.erase(days.begin(), days.end() - LocalPlayer::DaysInWeek);
  days.resize(LocalPlayer::DaysInWeek);
}

}  // namespace

int32_t LocalPlayer::Today() const {
  if (firstDay < 0 || lastDay < firstDay) return 0;
  return int32_t(std::min<int64_t>(DateUtils::GetDaysCount(firstDay, lastDay), DaysInWeek - 1));
}

void LocalPlayer::UpdateWeeklyScore(int64_t now, bool isVerified) {
  int64_t day = DateUtils::GetDayStartTimestamp(now);
  if (!isVerified) day = std::max(day, lastDay);  // a device's clock that runs behind does not end the week
  if (firstDay < 0 || lastDay < firstDay || day < firstDay) return ResetWeeklyScore(day);
  lastDay = std::min(lastDay, day);  // the clock ran ahead and has been set right: those days are yet to come
  const int64_t passed = DateUtils::GetDaysCount(lastDay, day);
  if (passed >= DaysInWeek) return ResetWeeklyScore(day);
  const int64_t last = Today();
  Advance(daysScore, last, passed, Score);
  Advance(daysSpheres, last, passed, Spheres);
  lastDay = day;
  firstDay = DateUtils::AddDays(lastDay, -std::min<int64_t>(last + passed, DaysInWeek - 1));
}

void LocalPlayer::ResetWeeklyScore(int64_t day) {
  firstDay = lastDay = day;
  daysScore.assign(DaysInWeek, 0);
  daysSpheres.assign(DaysInWeek, 0);
  daysScore[0] = Score;
  daysSpheres[0] = Spheres;
}

void LocalPlayer::ResetSpheres() {
  Spheres = 0;
  daysSpheres.assign(DaysInWeek, 0);
}

Json LocalPlayer::ToJson() const {
  Json saved = Json::Object();
  engine::FieldWriter writer(saved);
  Fields(*this, writer);
  if (Token.empty()) saved.Remove("lp_token");
  if (ClanJoinToken.empty()) saved.Remove("lp_clan_join_token");
  if (!ActiveBadge) saved.Remove("lp_active_badge");
  saved.Set(kBadges, WriteBadgeList(UnlockedBadges));
  return saved;
}

void LocalPlayer::FromJson(const Json& saved) {
  engine::Reading lenient;
  engine::FieldReader reader(saved, lenient);
  Fields(*this, reader);
  if (Country == "tw") Country = "cn";  // the servers know no such code
  daysScore.resize(DaysInWeek);
  daysSpheres.resize(DaysInWeek);
  UnlockedBadges = ReadBadgeList(saved[kBadges]);
}

}  // namespace Tovaru::GameServer
