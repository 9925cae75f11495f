#pragma once
#include "engine/core/event.h"
#include "engine/render/sprite.h"
#include "foundation/base/callbacks.h"

// What the settings ask of other features. Each is found among the features by its interface, and may be
// missing.

namespace Tovaru::GameCore::Features::Settings {

enum class DataValidationType : int32_t { None, Link, Code };

class IPromoCodes {
 public:
  // A failure: what the code gives could not be kept. So nobody was asked, and it is still good.
  static constexpr int64_t kNotSaved = 14;

  virtual ~IPromoCodes() = default;
  virtual bool CanRequestCodes() const = 0;  // it has started, and something can apply a code; asked first
  virtual DataValidationType ValidateCodeOrLink(const std::string& text) const = 0;
  virtual std::string ParseCodeFromLink(const std::string& link) const = 0;
  virtual engine::Task<AsyncResult> RequestCode(std::string code) = 0;
};

struct GameBanner {
  std::string name;
  std::string link;  // its id in the store
};

// The maker's other games.
class IGameBanners {
 public:
  virtual ~IGameBanners() = default;
  virtual bool DataLoaded() const = 0;
  virtual bool TryCountLeft() const = 0;  // false when the list has been given up
  // Also starts the download.
  [[nodiscard]] virtual engine::Subscription OnBannersLoaded(Block<> handler) = 0;
  virtual int32_t BannersCount() const = 0;
  virtual GameBanner Banner(int32_t index) const = 0;
  virtual bool IsSeen(int32_t index) const = 0;
  virtual void MarkSeen(int32_t index) = 0;
  virtual engine::Task<engine::Asset<engine::Sprite>> LoadBanner(int32_t index) = 0;  // none when it failed
};

class IDebugScreen {
 public:
  virtual ~IDebugScreen() = default;
  virtual bool CanOpenDebugScreen() const = 0;
};

}  // namespace Tovaru::GameCore::Features::Settings
