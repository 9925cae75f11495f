/*
 * Keeps the panels of one root in the order they were opened, and tracks apart from them whether
 * the root is visible and whether it counts as shown. AddPanel creates, injects, prepares and
 * lists a panel; PanelClosed takes it off again and either refreshes the one below or clears the
 * shown state. The core controller puts its fragments on one shared panel, made when first needed.
 * Inject has to come first, since AddPanel gives null without a root.
 */
#include "framework/ui/panels/panels_controller.h"

#include "framework/ui/widgets/loaders.h"

namespace Tovaru::GameCore::Features::Screens {

void PanelsController::Inject(const FragmentsSystemFactory& systems, PanelRootData root) {
  factory = &systems;
  rootData = std::move(root);
}

void PanelsController::ShowRoot() {
  if (rootData.CanvasGroup) ShowAtOnce(*rootData.CanvasGroup, true);
}

engine::Subscription PanelsController::HideRoot() {
  if (rootData.CanvasGroup) FadeOut(*rootData.CanvasGroup);  // what has opened while it was hidden shows it
  return hidden.Take();
}

void PanelsController::ComeBack() {
  if (comesBackAtOnce) return ShowRoot();
  if (rootData.CanvasGroup) FadeIn(*rootData.CanvasGroup);
}

void PanelsController::SetShowed(bool on) {
  if (std::exchange(isShowed, on) != on) showStateChanged.Raise(on);
}

CorePanel* PanelsController::AddPanel(const std::string& address, const Block<CorePanel&>& prepare) {
  if (!rootData.Root || !IsScreenTemplate(address)) return nullptr;
  engine::Object& view = engine::Instantiate(address, rootData.Root.Get());
  try {
    CorePanel& panel = view.Get<CorePanel>();
    panel.Inject(*this, *factory);
    DelegateUtils::SafeInvoke(prepare, panel);
    // Listed last, so a panel whose injection or preparation throws is destroyed without ever
    // having counted as open.
    openedPanels.emplace_back(&panel);
    return &panel;
  } catch (...) {
    engine::LogCaught("The panel \"" + address + "\" cannot be shown");
    view.Destroy();
    return nullptr;
  }
}

CorePanel* PanelsController::OpenPanel(const std::string& address, const Block<CorePanel&>& prepare) {
  CorePanel* panel = AddPanel(address, prepare);
  if (panel) panel->Open();
  return panel;
}

void PanelsController::CloseCurrentPanel() {
  if (CorePanel* panel = CurrentPanel()) panel->Close();
}

void PanelsController::DestroyCurrentPanel() {
  CorePanel* panel = CurrentPanel();
  if (!panel) return;
  // Close is not called here, so the list is updated directly, before the object goes.
  PanelClosed(*panel);
  panel->GetObject().Destroy();
}

bool PanelsController::CloseCurrentFragment() {
  // Closing a fragment can change openedPanels, hence the copy. The search stops at the first
  // panel that closed something.
  return std::ranges::any_of(std::vector(openedPanels),
                             [](const auto& panel) { return panel && panel->CloseCurrentFragment(); });
}

void PanelsController::ClosePanels(const std::function<bool(const CorePanel&)>& which) {
  for (const auto& panel : std::vector(openedPanels)) {
    if (panel && which(*panel)) panel->Close();
  }
}

void PanelsController::PanelClosed(CorePanel& panel) {
  // Has to be read before the erase. With A, B and C open, closing C refreshes B, while closing A
  // refreshes nothing. Reporting the same panel twice changes nothing the second time.
  const bool wasOnTop = CurrentPanel() == &panel;
  if (!std::erase(openedPanels, &panel)) return;
  std::erase(openedPanels, nullptr);
  if (openedPanels.empty()) return SetShowed(false);
  if (wasOnTop) CurrentPanel()->Refresh();
}

// ---- The core ----

CorePanel* CorePanelsController::FindFragmentsPanel() const {
  for (const auto& panel : openedPanels) {
    if (dynamic_cast<FragmentsPanel*>(panel.Get())) return panel.Get();
  }
  return nullptr;
}

FragmentPlan CorePanelsController::FindCustomFragment(const std::string& key,
                                                      const CustomFragmentOptions& options) const {
  if (const CorePanel* panel = FindFragmentsPanel())
    return panel->Fragments()->FindCustomFragment(key, options);
  // With no panel open, a temporary system without a stack does the search, so the same providers
  // are asked. The plan borrows only the options and can outlive that system.
  return factory->Create(nullptr)->FindCustomFragment(key, options);
}

bool CorePanelsController::OpenFragment(const FragmentPlan& plan, const FragmentOptions& options,
                                        bool setsShown) {
  if (!plan) return false;
  ShowRoot();
  CorePanel* panel = FindFragmentsPanel();
  const bool isNew = !panel;
  if (isNew) panel = AddPanel(fragmentsPanel);
  if (!panel) return false;
  if (!panel->Fragments()->Show(plan, options)) {
    // AddPanel put the new panel last, so this removes the one made for the failed fragment and
    // leaves no empty panel behind.
    if (isNew) DestroyCurrentPanel();
    return false;
  }
  if (setsShown) SetShowed(true);
  return true;
}

}  // namespace Tovaru::GameCore::Features::Screens
