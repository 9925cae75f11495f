#pragma once
#include "engine/core/task.h"

namespace engine {

// The platform's services for apps as a whole: whether all of it is there, and who this installation is.
class AppPlatform {
 public:
  virtual ~AppPlatform() = default;

  virtual Task<std::string> Check() { return Task<std::string>::Done(""); }  // the problem's name, or ""
  virtual Task<std::string> InstallationToken();                             // the same in every run

  // The game's picture among the device's programs; "" is the usual one.
  virtual void SetIcon(std::string name) { icon = std::move(name); }
  const std::string& Icon() const { return icon; }

 private:
  std::string icon;
};

// The social network's own library. Advertisers learn of this player only when tracking is on.
class SocialSdk {
 public:
  virtual ~SocialSdk() = default;
  virtual bool IsReady() const { return ready; }
  virtual Task<> Start();
  virtual void SetTracking(bool on) { tracking = on; }
  bool IsTracking() const { return tracking; }

 private:
  bool ready = false;
  bool tracking = false;
};

}  // namespace engine
