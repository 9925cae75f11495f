/*
 * Keeps the lists behind tasks: who waits for a result, and which coroutines are under way.
 * Waiters and their list point at each other, so whichever ends first clears the link. Tasks left
 * when the context ends are destroyed, not resumed.
 */
#include "engine/core/task.h"

#include "engine/core/log.h"

namespace engine::detail {

void Waiter::Leave() {
  if (list) list->Remove(*this);
}

Waiters::~Waiters() {
  for (Waiter* waiter : items) waiter->list = nullptr;
}

void Waiters::Add(Waiter& waiter, std::coroutine_handle<> coroutine) {
  waiter.list = this;
  waiter.coroutine = coroutine;
  items.push_back(&waiter);
}

void Waiters::Remove(Waiter& waiter) {
  waiter.list = nullptr;
  std::erase(items, &waiter);
}

void Waiters::ResumeAll() {
  // Each waiter is taken off before it resumes, because the resumed code may destroy it or change
  // the list.
  while (!items.empty()) {
    Waiter& next = *items.front();
    auto coroutine = next.coroutine;
    Remove(next);
    coroutine.resume();
  }
}

LiveTasks::LiveTasks() {
  // Scenes that end may begin some more.
  for (Ending stage : {Ending::Work, Ending::Services})
    Context::Current().AtEnd(stage, [this] { DropAll(); });
}

void LiveTasks::Add(std::coroutine_handle<> frame, size_t& slot) {
  slot = entries.size();
  entries.push_back({frame, &slot});
}

void LiveTasks::Remove(size_t slot) {
  // The last entry fills the gap and its promise learns the new slot, so removal moves no others.
  entries[slot] = entries.back();
  *entries[slot].slot = slot;
  entries.pop_back();
}

// Destroying a frame runs its promise's destructor, which calls Remove; that is what shortens the
// list.
void LiveTasks::DropAll() {
  while (!entries.empty()) entries.back().frame.destroy();
}

void LogUnawaited(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
  } catch (...) {
    LogCaught("A task failed");
  }
}

}  // namespace engine::detail
