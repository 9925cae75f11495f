#pragma once

// The live events in which skins are won, as far as their conditions ask. Each is found in "core", and an
// event that is not there counts as not running.
namespace Tovaru::Game {

class IVersusSkinSource {
 public:
  virtual ~IVersusSkinSource() = default;
  virtual bool IsClansOpen() const = 0;
  virtual bool IsUserInClan() const = 0;
};

// Takes the player to them. Rewards on their way into the counters land before a page covers those.
class ISkinNavigation {
 public:
  virtual ~ISkinNavigation() = default;
  virtual void OpenBattlePass(int32_t id, int32_t scrollToStage) = 0;
  virtual void OpenEvents() = 0;
  virtual void OpenDailyLoginPanel() = 0;
};

}  // namespace Tovaru::Game
