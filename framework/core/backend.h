#pragma once

namespace Tovaru::GameCore {

// What the back end has told about this player and this version of the game.
class IBackend {
 public:
  virtual ~IBackend() = default;
  virtual std::string CurrentLocale() const = 0;  // the lower-case country code: "ru"
  virtual bool NeedForceUpdate() const = 0;       // this version may not go on
  virtual bool RatingEnabled() const = 0;
  virtual int64_t DayXTimestamp() const = 0;  // Unix seconds from which players may be asked to rate anew
};

}  // namespace Tovaru::GameCore
