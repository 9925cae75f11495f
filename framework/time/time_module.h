#pragma once
#include "engine/core/task.h"
#include "foundation/base/app_events.h"
#include "foundation/base/text_fields.h"

namespace Tovaru::Chronometer {

struct TimeModuleParams {
  std::string url;  // of the time service; "" is the one of the game's own server
  std::string saltKey = "rand_key";
  int64_t maxOfflinePauseTime = 120;  // seconds; after a longer pause the time service is asked again
  int64_t maxOfflineTime = 172800;    // seconds that may be played without it; 0 is for ever
  bool workWithoutInternet = true;    // without it the device's own clock counts
  int64_t serverTimeDelay = 10;       // seconds added to what it says

  static void Fields(auto& self, auto& field) {
    field("url", self.url);
    field("saltKey", self.saltKey);
    field("maxOfflinePauseTime", self.maxOfflinePauseTime, {.min = 0});
    field("maxOfflineTime", self.maxOfflineTime, {.min = 0});
    field("workWithoutInternet", self.workWithoutInternet);
    field("serverTimeDelay", self.serverTimeDelay);
  }
};

enum class ChronometerEventType : int32_t {
  InternalError,
  Invalidated,
  Validated,
  ServerNotAvailable,
  ServerAnswerNotCorrect,
  ValidatedOffline,  // one of the two before it, and the game may do without
};
std::string NameOf(ChronometerEventType type);

struct TickEventArgs {
  int64_t DeltaSeconds = 0;  // 1 or more
  int64_t ActualTime = 0;
  int64_t TotalTime = 0;
  bool OfflineTick = false;  // catches up a pause
};

// The game's clock, in whole seconds. Reachable from everywhere, also before it runs:
//
//   int64_t end = The<TimeModule>().TotalTime() + 3600;
//   bag += The<TimeModule>().Ticked().Subscribe([this](auto& tick) { Refill(tick.DeltaSeconds); });
//
class TimeModule {
 public:
  void Start(TimeModuleParams params);  // a second call changes nothing

  // Unix seconds, as the time service has them; while it has not been heard, as the device has them. They go
  // back when somebody sets a clock right: for dates that are shown, or that a server has sent.
  int64_t ActualTime() const;
  // The same without the seconds by which it runs ahead: what is over by now is over for the servers too.
  int64_t ServerTime() const { return ActualTime() - (valid ? params.serverTimeDelay : 0); }
  // Seconds since the game was first started. Players cannot turn it back, so all waiting counts in it (a
  // save's Moment).
  int64_t TotalTime() const { return state.totalTime; }
  int64_t SessionTime() const { return state.sessionTime; }
  int64_t OnlineTime() const {  // in front of the game
    return state.oldSessionsOnlineTime + state.sessionTime;
  }
  int64_t AfterResumeTime() const { return afterResumeTime; }
  int64_t LastSaveTime() const { return state.lastSaveTime; }  // Unix seconds; 0 when they were not known
  int64_t TimeFromLastSave() const;
  bool IsValid() const { return valid; }                         // the time service has been heard
  bool IsOffline() const { return params.workWithoutInternet; }  // the game may do without it

  const engine::Event<const TickEventArgs&>& Ticked() const { return ticked; }
  const engine::Event<ChronometerEventType>& ChronometerUpdated() const { return updated; }

  engine::Task<ChronometerEventType> Validate();  // asks the time service
  void ResetSessionTime();

  // How long it has been played on an unverified clock: a verified one starts this anew.
  bool IsOfflineTooLong() const;
  void NoteVerified();

  engine::Json ToJson();  // notes that it is saved now
  void FromJson(const engine::Json& section);

 private:
  struct State {
    NumberInText oldSessionsOnlineTime, sessionTime;
    NumberInText lastSaveTime, lastSaveUptime;
    NumberInText totalTime;
    int64_t startOfflineTime = -1;  // total time when the clock was last verified

    static void Fields(auto& self, auto& field) {
      field("ldsnsnntn", self.oldSessionsOnlineTime);
      field("ssntm", self.sessionTime);
      field("ltsvtm", self.lastSaveTime);
      field("ltsvtmsss", self.lastSaveUptime);
      field("tt", self.totalTime);
      field("stofft", self.startOfflineTime);
    }
  };

  void OnFrame();
  void CatchUp(int64_t seconds);
  void Tick(double seconds, bool offline);
  engine::Task<ChronometerEventType> Ask(int32_t number);
  ChronometerEventType SetServerTime(int64_t time);
  ChronometerEventType Reset(ChronometerEventType reason);

  TimeModuleParams params;
  std::string url, apiKey;
  bool started = false;
  bool valid = false;
  int64_t serverTime = 0;   // when it was heard
  int64_t spendedTime = 0;  // seconds since then
  int64_t afterResumeTime = 0;
  State state;
  double timer = 0;  // the part of a second that has not ticked yet

  int64_t seenUptime = 0;  // in the latest frame
  int64_t seenStart = 0;   // Unix seconds at which the device has started
  int32_t questions = 0;
  engine::Task<ChronometerEventType> asking;
  engine::EventSource<const TickEventArgs&> ticked;
  engine::EventSource<ChronometerEventType> updated;
  engine::Bag bag;
};

}  // namespace Tovaru::Chronometer
