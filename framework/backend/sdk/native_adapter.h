#pragma once

namespace Tovaru::PELX {

// What the back end's client knows of the device.
class INativeAdapter {
 public:
  virtual ~INativeAdapter() = default;
  virtual std::string DeviceId() const = 0;
  virtual std::string DeviceOSVersion() const = 0;
  virtual std::string CurrentLocale() const = 0;                // the country in lower case, or "unk"
  virtual std::optional<std::string> PendingQuery() const = 0;  // of the link that started the game
};

class DeviceAdapter final : public INativeAdapter {
 public:
  std::string DeviceId() const override;
  std::string DeviceOSVersion() const override;
  std::string CurrentLocale() const override;
  std::optional<std::string> PendingQuery() const override;
};

// For tests only: all players would share its id.
class EditorAdapter final : public INativeAdapter {
 public:
  std::string DeviceId() const override { return "editor"; }
  std::string DeviceOSVersion() const override { return "editor"; }
  std::string CurrentLocale() const override { return "unk"; }
  std::optional<std::string> PendingQuery() const override { return {}; }
};

}  // namespace Tovaru::PELX
