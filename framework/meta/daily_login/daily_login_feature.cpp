/*
 * Runs one calendar of gifts at a time from the remote config and the player's saved state.
 * TriggerDailyLogin picks the calendar and sets its first and last day; the current day, the time
 * left and what may be taken are then worked out from the clock at each call. Days are whole
 * numbers counted from the zero of TotalTime. Two shifts in the state move that clock: addedDays,
 * set by OverrideCurrentDay, and substractedSeconds. Rewards can be taken only once the core is
 * connected and has supplied the game adapter.
 */
#include "framework/meta/daily_login/daily_login_feature.h"

#include "foundation/base/awaited.h"
#include "foundation/base/dates.h"
#include "foundation/base/logger.h"
#include "framework/core/remote_files.h"
#include "framework/core/start_services.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::DailyLogin {

using engine::Json;

namespace {

constexpr int64_t kDay = Utils::DateUtils::SecondsInDay;
constexpr int64_t kLongest = 36'500 * kDay;  // that a save may shift its days by

int64_t TotalTime() { return The<Tovaru::Chronometer::TimeModule>().TotalTime(); }
int32_t Today() { return int32_t(TotalTime() / kDay); }

// The first of equal numbers wins. The pointer leads into the vector, so it is good only until
// that is replaced, as ApplyConfigurationPatch does with the calendars.
template <class T>
const T* Numbered(const std::vector<T>& records, auto member, int32_t number) {  // or none
  const auto at = std::ranges::find(records, number, member);
  return at == records.end() ? nullptr : &*at;
}

}  // namespace

// ---- The start ----

std::vector<FeatureDependencyType> DailyLoginFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {CoreDefaults, PELX, PELXFiles, Chronometer};
}

engine::Task<AsyncResult> DailyLoginFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  Json file;
  config = ReadRemoteFile<DailyLoginConfig>(storage, featureConfig.paramsFileName, &file);
  // The raw file is asked, not the config read from it, and one with nothing in it fails the
  // start.
  if (file.Size() == 0) co_return {kLocalFailure, {}};
  // Until this event comes, game stays null: CheckCanTakeReward refuses and IsMainReward assumes
  // the main reward.
  if (const auto* core = storage.GetFeature<IGameConnection>())
    connection = core->OnGameConnectedToCore().Subscribe([this, core] { game = core->GameAdapter(); });
  co_return {};
}

void DailyLoginFeature::ApplyConfigurationPatch(const Json& node) {
  // Read into an object of its own, so a faulty patch leaves the running config whole. A good one
  // replaces the full list of calendars; nothing is merged.
  DailyLoginConfig patched;
  const std::string fault = engine::ReadSound(Json::TryParse(node.AsText()).value_or(nullptr), patched);
  if (!fault.empty()) return Logger::Error(Name(), "A patch is ignored: " + fault);
  config = std::move(patched);
}

const RewardItemView* DailyLoginFeature::GetRewardViewByType(int32_t type) const {
  return Numbered(ViewConfig().rewardItems, &RewardViewConfig::type, type);
}

// ---- The calendar ----

const DailyLoginElementConfig* DailyLoginFeature::CurrentElementConfig() const {
  return Numbered(config.calendars, &DailyLoginElementConfig::id, state.id);
}

bool DailyLoginFeature::IsDailyLoginActive() const {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  if (!calendar || state.id == kNone || state.startDay == kNone) return false;
  // Over at whichever comes first: as many gifts taken as there are entries, or the time running
  // out.
  return state.taken.size() < calendar->rewards.size() && SecondsToEnd() > 0;
}

bool DailyLoginFeature::CanDailyLoginTrigger() const { return FirstDayOfNext() <= ShiftedTime() / kDay; }

int64_t DailyLoginFeature::FirstDayOfNext() const {
  // One that is no longer listed never ends. The next one only leaves out a day whose gift he has.
  if (!CurrentElementConfig()) return ShiftedTime() / kDay + CheckRewardTaken(CurrentDay());
  // Widened before the sum, so a finishedDay at the top of int32_t does not overflow.
  return int64_t(state.finishedDay) + 1 - (state.overrideDay == kNone ? 0 : state.addedDays);
}

void DailyLoginFeature::TriggerDailyLogin(int32_t id) {
  const DailyLoginElementConfig* calendar = Numbered(config.calendars, &DailyLoginElementConfig::id, id);
  // An unknown id leaves the running calendar as it was. A known one drops all former progress
  // without asking CanDailyLoginTrigger; that is up to the caller.
  if (!calendar) return;
  state = {.id = id};
  BeginOn(Today(), *calendar);
}

void DailyLoginFeature::BeginOn(int32_t startDay, const DailyLoginElementConfig& calendar) {
  state.startDay = startDay;
  // The first day after the calendar: begun on day 100 with a duration of 7, it gives 108, and the
  // next one can begin on 109.
  state.finishedDay = startDay + calendar.dayTimeDuration + 1;
}

int64_t DailyLoginFeature::ShiftedTime() const {
  return TotalTime() + state.substractedSeconds + state.addedDays * kDay;
}

int32_t DailyLoginFeature::CurrentDay() const {
  // Days count from 1, so the first day gives 100 - 100 + 1. Positive substractedSeconds come
  // before an overridden day, which then has its effect only through addedDays.
  if (state.substractedSeconds > 0) return int32_t(ShiftedTime() / kDay) - state.startDay + 1;
  return state.overrideDay == kNone ? Today() - state.startDay + 1 : state.overrideDay;
}

// The remainder of a negative number is negative in C++, so it is lifted into 0 to kDay - 1: a
// time of -1 leaves one second. Exactly at midnight the result is a whole day, never 0.
int64_t DailyLoginFeature::SecondsToNextDay() const { return kDay - (ShiftedTime() % kDay + kDay) % kDay; }

int64_t DailyLoginFeature::SecondsToNextReward() const {
  // When the running calendar has no gift for tomorrow, the wait lasts until the next calendar may
  // begin.
  if (CanDailyLoginTrigger() || RewardOf(CurrentDay() + 1)) return SecondsToNextDay();
  return FirstDayOfNext() * kDay - ShiftedTime();
}

int64_t DailyLoginFeature::SecondsToEnd() const {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  if (!calendar) return 0;
  const int64_t endDay = int64_t(state.startDay) + calendar->dayTimeDuration + 1 - state.addedDays;
  // Positive substractedSeconds bring the end nearer, but negative ones do not put it off.
  return endDay * kDay - TotalTime() - std::max<int64_t>(state.substractedSeconds, 0);
}

void DailyLoginFeature::OverrideCurrentDay(int32_t day) {
  // Makes ShiftedTime fall on the chosen day: begun on 100, today 105, day 3 gives 3 + 100 - 105 -
  // 1 = -3, which is day 102, the third. The day then stands still until it is overridden again or
  // set to kNone.
  state.addedDays = day == kNone ? 0 : day + state.startDay - Today() - 1;
  state.overrideDay = day;
}

// ---- Its rewards ----

bool DailyLoginFeature::CheckCanTakeReward(int32_t day) const {
  // Days that were missed can still be taken; only those to come are refused.
  return game && day <= CurrentDay() && !CheckRewardTaken(day) && RewardOf(day);
}

int32_t DailyLoginFeature::CountUntakenDays() const {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  // The extra day at the end is left out: with a duration of 7, the eighth day still counts up to
  // 7. Days without a reward in the config do count.
  const int32_t reached = calendar ? std::min(CurrentDay(), calendar->dayTimeDuration) : 0;
  int32_t count = 0;
  for (int32_t day = 1; day <= reached; ++day) count += !CheckRewardTaken(day);
  return count;
}

bool DailyLoginFeature::IsMainReward(int32_t day) const {
  // A taken day keeps the choice it was taken with. For others the game is asked anew, so the
  // answer may change until TakeReward records it.
  return CheckRewardTaken(day) ? state.taken.at(day) : !game || game->CanTakeDailyLoginMainReward(day);
}

const DailyLoginReward* DailyLoginFeature::RewardOf(int32_t day) const {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  const auto* rewards = calendar ? Numbered(calendar->rewards, &DailyLoginRewardsConfig::day, day) : nullptr;
  if (!rewards) return nullptr;
  const auto& reward = rewards->Choose(IsMainReward(day));
  return reward ? &*reward : nullptr;
}

bool DailyLoginFeature::TakeReward(int32_t day, bool forAds) {
  if (!CheckCanTakeReward(day)) return false;
  const DailyLoginReward* reward = RewardOf(day);
  // Recorded before the game is told, so a second call from within TakeDailyLoginReward finds the
  // day taken and is refused.
  state.taken.emplace(day, IsMainReward(day));
  game->TakeDailyLoginReward({day, reward->type, state.id, CurrentDay(), forAds, reward->additionalInfo});
  // This is the event, not state.taken. It comes last, so listeners find the reward recorded and
  // handed over.
  taken.Raise();
  return true;
}

engine::Task<AsyncResult> DailyLoginFeature::ShowAds() {
  if (!game) return engine::Task<AsyncResult>::Done(Refusal());
  return Awaited([this](Block<> done, FailBlock failed) { game->ShowAds(done, failed); });
}

// ---- The save ----

Json DailyLoginFeature::GenerateSaveData() const {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  Json days = Json::List();
  // Despite its name, "level" holds whether the main reward was taken.
  for (const auto& [day, isMain] : state.taken) days.Add(Json::Object({{"id", day}, {"level", isMain}}));
  // A copy, because the method is const; savedDay has to be the day of saving, from which
  // GiveSpareTime goes on after a load.
  State saved = state;
  if (calendar && calendar->enableSpareTime) saved.savedDay = CurrentDay();
  return engine::Write(saved).Set("taked_rewards", std::move(days));
}

void DailyLoginFeature::PrepareFromSave(const Json& section) {
  if (section.IsNothing()) return SaveNotFound();
  state = {.id = 0, .startDay = 0, .finishedDay = 0, .savedDay = 0, .overrideDay = 0};  // what it leaves out
  engine::Reading reading;
  engine::ReadInto(section, state, reading);
  // Bounded before a sum uses it, since an extreme number from the save could overflow in
  // ShiftedTime.
  state.substractedSeconds = std::clamp(state.substractedSeconds, -kLongest, kLongest);
  for (const Json& day : section["taked_rewards"].AsList())
    state.taken.emplace(day["id"].AsInt(), day["level"].AsBool());
  // Comes last because it needs the whole state, startDay and savedDay above all.
  GiveSpareTime();
}

void DailyLoginFeature::GiveSpareTime() {
  const DailyLoginElementConfig* calendar = CurrentElementConfig();
  if (!calendar || !calendar->enableSpareTime) return;
  const bool hasPassed = Today() - state.startDay > calendar->dayTimeDuration;
  // Spare time is for those who left before the last counted day; a savedDay of 7 out of 7 gets
  // none.
  if (!hasPassed || state.savedDay < 1 || state.savedDay >= calendar->dayTimeDuration) return;
  // Saved on day 3 and back on day 120, he gets a start of 120 - 3 + 1 = 118, so today is his
  // third day again. Clearing savedDay keeps the same absence from being made good twice.
  BeginOn(Today() - std::exchange(state.savedDay, kNone) + 1, *calendar);
}

}  // namespace Tovaru::GameCore::Features::DailyLogin
