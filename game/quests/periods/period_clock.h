#pragma once
#include "game/quests/model/quest_event.h"
#include "game/quests/model/quest_host.h"

namespace Tovaru::Game::Quests {

// The span of game time that all quests of a period share.
class PeriodClock {
 public:
  PeriodClock(const IQuestHost& host, int64_t timeLimit) : host(host), timeLimit(timeLimit) {}

  bool IsRunning() const { return isRunning; }
  int64_t StartTime() const { return startTime; }
  int64_t EndTime() const { return endTime; }  // its last second
  bool IsOver() const { return isRunning && host.TotalTime() > endTime; }

  void Start() { Set(host.TotalTime(), host.TotalTime() + timeLimit); }
  void Stop() {
    startTime = endTime = 0;
    isRunning = false;
  }
  // Of the spans that the quests have saved, the earliest holds. None ends later than one that begins now.
  void Restore(int64_t start, int64_t end) {
    end = std::min(end, host.TotalTime() + timeLimit);
    if (end != 0 && (!isRunning || (start <= startTime && end < endTime))) Set(start, end);
  }
  void Skip(const QuestEvent& event) {
    const int64_t seconds = event.SkippedSeconds();
    if (seconds != 0 && std::exchange(lastSkip, event.serial) != event.serial) endTime -= seconds;
  }

 private:
  void Set(int64_t start, int64_t end) {
    startTime = start;
    endTime = end;
    isRunning = true;
  }

  const IQuestHost& host;
  int64_t timeLimit;
  int64_t startTime = 0, endTime = 0;
  bool isRunning = false;
  uint64_t lastSkip = 0;
};

}  // namespace Tovaru::Game::Quests
