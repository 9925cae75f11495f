#pragma once
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

// Checks once that the platform's services are there. From then on crash reports say what was touched last.
class AppPlatformService {
 public:
  // All who ask meanwhile share one check; after a failure the next one looks again.
  engine::Task<AsyncResult> Initialize();
  bool Initialized() const { return initialized; }

 private:
  engine::Task<AsyncResult> Check();
  void ReportTouches();

  bool initialized = false;
  engine::Task<AsyncResult> checking;
  engine::Subscription touches;
};

// Starts the social network's library once, whoever asks first.
class SocialSdkService {
 public:
  engine::Task<> Init();

 private:
  engine::Task<> starting;
};

}  // namespace Tovaru::GameCore
