#pragma once
// For the benchmarks that hold the game to its aims. They say the time that the main thread has worked, which
// hardly depends on what else the machine does, and in brackets the time that has passed.
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <numeric>

#include "engine/core/context.h"
#include "engine/core/loop.h"

namespace bench {

inline double Milliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

struct Time {  // milliseconds
  double worked = 0, passed = 0;

  static Time Now() { return {Milliseconds(CLOCK_THREAD_CPUTIME_ID), Milliseconds(CLOCK_MONOTONIC)}; }
  Time operator+(Time other) const { return {worked + other.worked, passed + other.passed}; }
  Time operator-(Time other) const { return {worked - other.worked, passed - other.passed}; }
  auto operator<=>(const Time&) const = default;
};

inline Time Mean(const std::vector<Time>& times) {
  const Time sum = std::accumulate(times.begin(), times.end(), Time());
  return {sum.worked / double(times.size()), sum.passed / double(times.size())};
}

// What this share of them stays within: 1 is the longest.
inline Time Within(double share, std::vector<Time> times) {
  std::sort(times.begin(), times.end());
  return times.at(size_t(share * double(times.size() - 1)));
}

// The frames of the running game from now on. What is done between two of them counts for the later one.
class FrameTimes {
 public:
  const std::vector<Time>& Times() const { return times; }
  bool Without(const std::function<bool()>& question) {  // its time counts for none
    const Time start = Time::Now();
    const bool answer = question();
    last = last + (Time::Now() - start);
    return answer;
  }

 private:
  void Note() {
    const Time now = Time::Now();
    times.push_back(now - std::exchange(last, now));
  }
  std::vector<Time> times;
  Time last = Time::Now();
  engine::Subscription each = engine::The<engine::Loop>().On(engine::Phase::Free, [this] { Note(); });
};

inline double ResidentMegabytes() {
  double all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * double(getpagesize()) / 1e6;
}

inline void Say(const std::string& what, double figure, double aim, const char* unit,
                std::string aside = "") {
  std::printf("%-62s %7.2f %s %-10s aim %4g  %s\n", what.c_str(), figure, unit, aside.c_str(), aim,
              figure <= aim ? "ok" : "MISSED");
  std::fflush(stdout);
}

inline void Say(const std::string& what, Time time, double aim) {
  char passed[32];
  std::snprintf(passed, sizeof passed, "(%.2f)", time.passed);
  Say(what, time.worked, aim, "ms", passed);
}

}  // namespace bench
