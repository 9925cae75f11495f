#include "engine/core/workers.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {

struct Workers::Shared {
  std::mutex mutex;
  std::condition_variable wake, idle;
  std::deque<std::function<void()>> jobs;
  size_t running = 0;
  bool stopping = false;
  std::vector<std::thread> threads;

  void Work() {
    std::unique_lock lock(mutex);
    while (true) {
      wake.wait(lock, [&] { return stopping || !jobs.empty(); });
      if (stopping) return;
      auto job = std::move(jobs.front());
      jobs.pop_front();
      ++running;
      lock.unlock();
      job();
      job = nullptr;
      lock.lock();
      --running;
      if (jobs.empty() && running == 0) idle.notify_all();
    }
  }
};

Workers::Workers() : shared(std::make_unique<Shared>()) {
  // At least two, as a piece of music keeps one of them for a second.
  const unsigned count = std::clamp(std::thread::hardware_concurrency(), 3u, 9u) - 1;
  for (unsigned i = 0; i < count; ++i) shared->threads.emplace_back([this] { shared->Work(); });
  // Files are still written, and no job outlives the service that it works for.
  Context::Current().AtEnd(Ending::Services, [this] { Finish(); });
}

Workers::~Workers() {
  {
    std::lock_guard lock(shared->mutex);
    shared->stopping = true;
  }
  shared->wake.notify_all();
  for (auto& thread : shared->threads) thread.join();
}

void Workers::Post(std::function<void()> job) {
  {
    std::lock_guard lock(shared->mutex);
    shared->jobs.push_back(std::move(job));
  }
  shared->wake.notify_one();
}

void Workers::ForEach(size_t count, const std::function<void(size_t)>& job) {
  if (count == 0) return;
  struct Run {
    std::atomic<size_t> next{0}, active{0};
    std::mutex mutex;
    std::exception_ptr error;
  };
  // Shared, because a helper may come so late that this call is over; it then finds nothing left to do.
  auto run = std::make_shared<Run>();
  auto work = [run, count, &job] {
    ++run->active;
    for (size_t i; (i = run->next++) < count;) {
      try {
        job(i);
      } catch (...) {
        std::lock_guard lock(run->mutex);
        if (!run->error) run->error = std::current_exception();
      }
    }
    if (--run->active == 0) run->active.notify_all();
  };
  for (size_t i = std::min(shared->threads.size(), count - 1); i > 0; --i) Post(work);
  work();
  for (size_t active; (active = run->active) > 0;) run->active.wait(active);
  if (run->error) std::rethrow_exception(run->error);
}

void Workers::Finish() {
  std::unique_lock lock(shared->mutex);
  shared->idle.wait(lock, [&] { return shared->jobs.empty() && shared->running == 0; });
}

Task<> detail::WorkDone(std::shared_ptr<std::atomic<bool>> done) {
  // Always yields, so that a result never depends on how fast a thread was.
  co_await Until([done] { return done->load(); });
}

}  // namespace engine
