#pragma once
#include "engine/core/loop.h"

namespace Tovaru {

// Lower numbers hear first of a pause, a resume or the end: the clock stops before a save is written.
enum class AppEventPriority : int32_t {
  Chronometer = -10,
  Save = -9,
  Game = 0,
  LocalNotification = 1,
  CoreDefaults = 2,
  Ads = 3,
  Analytics = 4,
};

// The application goes to the background, comes back, ends:
//
//   bag += events.OnPause(AppEventPriority::Save, [this] { Save(); });
//
class AppEvents {
 public:
  using Handler = std::function<void()>;

  AppEvents();
  [[nodiscard]] engine::Subscription OnPause(AppEventPriority priority, Handler handler);
  [[nodiscard]] engine::Subscription OnResume(AppEventPriority priority, Handler handler);
  [[nodiscard]] engine::Subscription OnQuit(AppEventPriority priority, Handler handler);

 private:
  // Listeners of one kind, by priority; among equals the first come.
  struct List {
    [[nodiscard]] engine::Subscription Add(AppEventPriority priority, Handler handler);
    void Raise() const;
    std::map<AppEventPriority, engine::EventSource<>> byPriority;
  };
  List pauses, resumes, quits;
  engine::Bag bag;
};

}  // namespace Tovaru
