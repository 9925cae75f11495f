#pragma once
#include "engine/core/hold.h"
#include "engine/core/reactive.h"
#include "framework/core/feature.h"
#include "framework/ui/panels/core_panel.h"

namespace Tovaru::GameCore::Features::Screens {

// The panels of one root, the newest on top. Whether the root can be seen has nothing to do with whether it
// has panels, or counts as shown.
class PanelsController : public engine::Referable {
 public:
  void Inject(const FragmentsSystemFactory& systems, PanelRootData root);

  void ShowRoot();                                // at once
  [[nodiscard]] engine::Subscription HideRoot();  // until that token ends

  // Set by what opens a screen of its own; cleared when the last panel has closed.
  bool IsShowed() const { return isShowed; }
  void SetShowed(bool on);
  const engine::Event<bool>& OnShowStateChanged() const { return showStateChanged; }

  bool IsAnyPanelOpened() const { return !openedPanels.empty(); }
  CorePanel* CurrentPanel() const { return openedPanels.empty() ? nullptr : openedPanels.back().Get(); }
  // None for a template that is missing. `prepare` comes after the injection, before it is shown.
  CorePanel* OpenPanel(const std::string& address, const Block<CorePanel&>& prepare = {});
  template <class Options>
  CorePanel* OpenPanelWithOptions(const std::string& address, Options options) {
    return OpenPanel(address, [&](CorePanel& panel) {
      dynamic_cast<CorePanelWithOptions<Options>&>(panel).InjectOptions(std::move(options));
    });
  }

  void CloseCurrentPanel();
  void DestroyCurrentPanel();   // at once
  bool CloseCurrentFragment();  // of the oldest panel that has one
  void ClosePanels(const std::function<bool(const CorePanel&)>& which);
  void PanelClosed(CorePanel& panel);

 protected:
  // Does not show it yet.
  CorePanel* AddPanel(const std::string& address, const Block<CorePanel&>& prepare = {});

  const FragmentsSystemFactory* factory = nullptr;
  bool comesBackAtOnce = false;  // else it fades in
  std::vector<engine::Ref<CorePanel>> openedPanels;

 private:
  void ComeBack();

  PanelRootData rootData;
  engine::Hold hidden{[this](bool isHidden) {
    if (!isHidden) ComeBack();
  }};
  bool isShowed = false;
  engine::EventSource<bool> showStateChanged;
};

// The framework's own root. All its fragments share one panel.
class CorePanelsController final : public PanelsController {
 public:
  explicit CorePanelsController(std::string fragmentsPanel) : fragmentsPanel(std::move(fragmentsPanel)) {
    comesBackAtOnce = true;
  }

  // With nothing to show it changes nothing, and is false.
  bool OpenFragment(const FragmentPlan& plan, const FragmentOptions& options, bool setsShown);
  FragmentPlan FindCustomFragment(const std::string& key, const CustomFragmentOptions& options) const;

 private:
  CorePanel* FindFragmentsPanel() const;
  std::string fragmentsPanel;
};

// The game derives from it when it has panels of its own; ConnectGame gives it its root.
class GamePanelsController : public PanelsController {
 protected:
  GamePanelsController() = default;
};

}  // namespace Tovaru::GameCore::Features::Screens
