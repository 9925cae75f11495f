/*
 * Gathers breadcrumbs in memory and copies them into each report, which is saved to disk at once.
 */
#include "engine/platform/crash_reports.h"

#include "engine/core/clock.h"

namespace engine {

namespace {

template <class T>
void KeepLast(size_t count, std::vector<T>& items) {
  if (items.size() > count) items.erase(items.begin(), items.end() - ptrdiff_t(count));
}

}  // namespace

CrashReports::CrashReports() : kept("device/crash_reports.json") {}

void CrashReports::LeaveBreadcrumb(std::string text) {
  breadcrumbs.push_back(std::move(text));
  // The 65th breadcrumb pushes out the first.
  KeepLast(64, breadcrumbs);
}

void CrashReports::Send(std::string message, std::string stack) {
  // The breadcrumbs are copied and not cleared, so the next report has them too.
  kept->reports.push_back(
      {The<WallClock>().UnixSeconds(), user, std::move(message), std::move(stack), breadcrumbs});
  KeepLast(100, kept->reports);
  kept.Save();
}

}  // namespace engine
