#pragma once

// What rules may do with a page of the hub that they have opened. Each is found in "core" while it exists.
namespace Tovaru::Game {

class IMineContainerViewModel;

class ICastlePage {
 public:
  virtual ~ICastlePage() = default;
  virtual void OpenUpgradeTab(int32_t index) = 0;  // a negative one changes nothing
  virtual void SwitchToLabTab() = 0;
};

enum class ToScroll : int32_t { None = 0, Crystalls = 1 };  // where the shop page opens

class IShopPage {
 public:
  virtual ~IShopPage() = default;
  virtual void ScrollToFreeRewards(float seconds) = 0;
};

// What the mining screen is opened with.
class IMineViewModelSource {
 public:
  virtual ~IMineViewModelSource() = default;
  virtual std::shared_ptr<IMineContainerViewModel> MineViewModel() = 0;  // made once, and bound to the mine
};

}  // namespace Tovaru::Game
