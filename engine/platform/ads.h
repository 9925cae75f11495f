#pragma once
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace engine {

enum class AdKind : int32_t { Rewarded, Interstitial };

struct AdEvent {
  enum class What : int32_t {
    Loaded,
    LoadFailed,
    Displayed,
    DisplayFailed,
    Clicked,
    Rewarded,  // watched for long enough
    Hidden,    // the player is back
  };

  What what = What::Loaded;
  AdKind kind = AdKind::Rewarded;
  std::string unit;
  int32_t code = 0;  // of the two failures
  std::string error;
};

// Loads and shows advertisements. This one has nothing to show: after a moment it counts as watched.
class Ads {
 public:
  virtual ~Ads() = default;

  virtual Task<> Start(std::string key);  // done when ads can be loaded
  virtual void Load(AdKind kind, std::string unit);
  virtual bool IsReady(AdKind kind, std::string_view unit) const;
  virtual void Show(AdKind kind, std::string unit);  // something ready only
  virtual void ShowDebugger();
  const Event<const AdEvent&>& OnEvent() const { return events; }

  // For tests and the debug screen: how the next ads behave, until it is said otherwise.
  struct Behaviour {
    int32_t loadError = 0;     // other than 0: loading fails with it
    int32_t displayError = 0;  // other than 0: showing fails with it
    bool isClosedEarly = false;
    bool isClicked = false;
    float seconds = 0.5f;  // how long it is on screen
  };
  void Behave(const Behaviour& next) { scripted = next; }

 protected:
  // Puts an ad on the screen until the player closes it; true when he has watched it for long enough. It is
  // not asked once a behaviour has been given.
  virtual Task<bool> Present(AdKind kind, std::string unit) { return Pretend(kind, std::move(unit), {}); }

  EventSource<const AdEvent&> events;

 private:
  Task<> Loading(AdKind kind, std::string unit);
  Task<> Showing(AdKind kind, std::string unit);
  Task<bool> Pretend(AdKind kind, std::string unit, Behaviour shown);

  std::vector<std::pair<AdKind, std::string>> ready;
  std::optional<Behaviour> scripted;
};

}  // namespace engine
