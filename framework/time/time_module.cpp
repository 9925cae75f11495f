#include "framework/time/time_module.h"

#include <random>

#include "engine/core/clock.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "engine/net/http.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"

using engine::Json;
using engine::Task;
using engine::The;

namespace Tovaru::Chronometer {

namespace {

constexpr const char* kTimeTag = "TimeModule";
constexpr int64_t kUnnoticedSleep = 30;   // seconds that the device must miss between two frames
constexpr int64_t kUnnoticedChange = 30;  // seconds by which its clock must be set

int64_t Uptime() { return int64_t(The<engine::WallClock>().BootSeconds()); }
int64_t StartOfDevice() { return The<engine::WallClock>().UnixSeconds() - Uptime(); }  // by its own clock

std::string NewKey() {
  std::random_device device;
  return std::to_string(std::uniform_int_distribution<int32_t>(0, INT32_MAX - 1)(device));
}

// The time service proves what it says by a digest that only it and the game can make.
std::optional<int64_t> ReadAnswer(const std::string& body, const std::string& key,
                                  const std::string& secret) {
  const Json reply = Json::TryParse(body).value_or(Json());
  const std::string time = reply["response"]["time"].AsText();
  const std::string proof = reply["response"]["out_key"].AsText();
  if (!engine::EqualsIgnoringCase(engine::Md5Hex(time + key + secret), proof)) return {};
  return engine::ParseNumber<int64_t>(time);
}

}  // namespace

std::string NameOf(ChronometerEventType type) {
  constexpr const char* kNames[] = {
      "InternalError",          "Invalidated",     "Validated", "ServerNotAvailable",
      "ServerAnswerNotCorrect", "ValidatedOffline"};
  return kNames[size_t(type)];
}

void TimeModule::Start(TimeModuleParams wanted) {
  if (std::exchange(started, true))
    return Logger::Warning(kTimeTag, "Повторная попытка инициализировать Хронометр. Не надо так.");
  params = std::move(wanted);
  const engine::Settings& settings = The<engine::Settings>();
  url = params.url.empty() ? settings.Text("server_address") + "/api/gettime" : params.url;
  apiKey = settings.Text("time_service_key");
  seenUptime = Uptime();
  seenStart = StartOfDevice();
  bag += The<engine::Loop>().On(engine::Phase::Frame, [this] { OnFrame(); });
  AppEvents& events = The<AppEvents>();
  bag += events.OnPause(AppEventPriority::Chronometer, [this] { seenUptime = Uptime(); });
  bag += events.OnResume(AppEventPriority::Chronometer, [this] { CatchUp(Uptime() - seenUptime); });
}

// ---- Passing time ----

void TimeModule::OnFrame() {
  const float frame = The<engine::Clock>().WholeDelta();
  const int64_t passed = Uptime() - seenUptime;
  // A device may fall asleep and wake up without telling the game to pause.
  if (double(passed) > frame + kUnnoticedSleep) return CatchUp(passed);
  seenUptime += passed;
  Tick(frame, false);
  // Somebody has set the device's clock, and servers on this device have followed.
  if (std::abs(StartOfDevice() - seenStart) <= kUnnoticedChange) return;
  seenStart = StartOfDevice();
  Validate().Forget();
}

void TimeModule::CatchUp(int64_t seconds) {
  seenUptime = Uptime();
  afterResumeTime = 0;
  if (seconds >= 0 && seconds < params.maxOfflinePauseTime) {
    Tick(double(seconds), true);
    if (!asking.IsDone()) Validate().Forget();  // its answer would be as old as the pause is long
    return;
  }
  valid = false;
  serverTime = 0;
  updated.Raise(ChronometerEventType::Invalidated);
  if (params.workWithoutInternet && seconds > 0) Tick(double(seconds), true);
  Validate().Forget();
}

void TimeModule::Tick(double seconds, bool offline) {
  timer += seconds;
  if (timer < 1) return;
  const auto whole = int64_t(timer);
  timer -= double(whole);
  spendedTime += whole;
  state.sessionTime += whole;
  afterResumeTime += whole;
  state.totalTime += whole;
  ticked.Raise({whole, ActualTime(), state.totalTime, offline});
}

int64_t TimeModule::ActualTime() const {
  return valid ? serverTime + spendedTime : The<engine::WallClock>().UnixSeconds();
}

int64_t TimeModule::TimeFromLastSave() const {
  // A save from the future: the clock has been set back since. By a little, it was just made.
  const int64_t byClock = ActualTime() - state.lastSaveTime;
  if (valid && state.lastSaveTime != 0 && byClock >= -kUnnoticedChange) return std::max<int64_t>(0, byClock);
  if (state.lastSaveUptime == 0) return 0;
  const int64_t byUptime = Uptime() - state.lastSaveUptime;
  if (byUptime >= 0) return byUptime;
  // A script's clocks may be days ahead, and then both are. Else the device has been started since.
  const bool isAhead = state.lastSaveTime != 0 && std::abs(byClock - byUptime) <= kUnnoticedChange;
  return isAhead ? 0 : Uptime();
}

void TimeModule::ResetSessionTime() { state.oldSessionsOnlineTime += std::exchange(state.sessionTime, 0); }

// ---- The time service ----

Task<ChronometerEventType> TimeModule::Validate() {
  if (!started) {
    Logger::Warning(kTimeTag, "Перед работой с хронометром вызови 'TimeModule.Init()'");
    return Task<ChronometerEventType>::Done(ChronometerEventType::InternalError);
  }
  valid = false;
  return asking = Ask(++questions);
}

Task<ChronometerEventType> TimeModule::Ask(int32_t number) {
  const std::string key = NewKey();
  engine::HttpRequest request = engine::HttpRequest::Get(url, {{params.saltKey, key}});
  request.timeout = 5;
  const engine::HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request));
  if (number != questions) {  // it has been asked again meanwhile: only the newest answer counts
    Task<ChronometerEventType> newest = asking;
    co_return co_await newest;
  }
  const auto time = reply.IsDone() ? ReadAnswer(reply.body, key, apiKey) : std::nullopt;
  if (time) co_return SetServerTime(*time);
  Logger::Warning(kTimeTag, "The time service at " + url + " has failed: " +
                                (reply.IsDone() ? "its answer is not correct" : reply.error));
  co_return Reset(reply.IsDone() ? ChronometerEventType::ServerAnswerNotCorrect
                                 : ChronometerEventType::ServerNotAvailable);
}

ChronometerEventType TimeModule::SetServerTime(int64_t time) {
  serverTime = time + params.serverTimeDelay;
  spendedTime = 0;
  timer = 0;
  valid = true;
  updated.Raise(ChronometerEventType::Validated);
  return ChronometerEventType::Validated;
}

ChronometerEventType TimeModule::Reset(ChronometerEventType reason) {
  valid = false;
  serverTime = 0;
  spendedTime = 0;
  timer = 0;
  const auto result = params.workWithoutInternet ? ChronometerEventType::ValidatedOffline : reason;
  updated.Raise(result);
  return result;
}

bool TimeModule::IsOfflineTooLong() const {
  return !valid && state.startOfflineTime != -1 && params.maxOfflineTime != 0 &&
         state.totalTime - state.startOfflineTime >= params.maxOfflineTime;
}

void TimeModule::NoteVerified() {
  if (valid) state.startOfflineTime = state.totalTime;
}

// ---- The save ----

Json TimeModule::ToJson() {
  NoteVerified();  // CheckOffline runs only at a start, and a game may stay open for days
  state.lastSaveTime = valid ? ActualTime() : 0;
  state.lastSaveUptime = Uptime();
  Json section = engine::Write(state);
  if (!valid || !The<engine::Device>().isOnline) section.Set("ltsvtm", "NULL");  // which reads as 0
  return section;
}

void TimeModule::FromJson(const Json& section) {
  if (section.IsNothing()) return;
  state = engine::Read<State>(section);
  state.totalTime += TimeFromLastSave();
  state.startOfflineTime = section["stofft"].AsLong(state.totalTime);
}

}  // namespace Tovaru::Chronometer
