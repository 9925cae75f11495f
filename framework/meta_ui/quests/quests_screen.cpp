/*
 * Runs the quests page: its tabs, its opening and the alert that sells a fresh block. The fragment
 * injects the feature into the tabs, loads its pictures and then calls UpdateViews, which hands
 * out the tab buttons and selects one. Selecting marks the button and gives the block to the list
 * below. When blocks are replaced, the tabs are built again or just redrawn, depending on whether
 * the shown block is among them.
 */
#include "framework/meta_ui/quests/quests_screen.h"

#include "engine/core/format.h"
#include "framework/core/orientation.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta_ui/quests/quests_input.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::GameCore::Features::Quests {

// ---- A tab ----

void QuestTabButton::Activate() {
  GetObject().SetActive(true);
  const QuestsFeature& quests = The<QuestsFeature>();
  // These last until Deactivate, so a button resting in the pool reacts to nothing.
  listening +=
      selectButton->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(OnSelectButtonClicked); });
  listening += quests.OnQuestRewardTaken().Subscribe([this](auto&) { UpdateView(); });
  listening += quests.OnQuestProgressChanged().Subscribe([this](auto&) { UpdateView(); });
}

void QuestTabButton::Deactivate() {
  GetObject().SetActive(false);
  // Without this, a button taken from the pool again would be subscribed twice.
  listening.Clear();
}

void QuestTabButton::SetData(std::string id, bool isLast) {
  // Nothing is drawn yet; the SetSelected that follows does that.
  blockId = std::move(id);
  GetObject().SetName(blockId);
  isLastTab = isLast;
}

void QuestTabButton::SetSelected(bool on) {
  selected = on;
  UpdateView();
}

void QuestTabButton::UpdateView() {
  const QuestsFeature& quests = The<QuestsFeature>();
  const BlockPtr block = quests.FindBlock(blockId);
  // A missing block counts as having no rewards, and its tab stays visible but cannot be pressed.
  const int32_t rewards = block ? block->RewardsCount() : 0;
  notificatorObject->SetActive(rewards > 0);
  if (notifyCountLabel) notifyCountLabel->SetText(std::to_string(rewards));
  selectButton->SetInteractable(block != nullptr);

  // Upright, the chosen tab has a line under it. On its side it has a background instead, and the
  // others have a dividing line, except the last.
  const bool onItsSide = InLandscapeOrientation();
  if (selectionUnderLine) selectionUnderLine->SetActive(!onItsSide && selected);
  if (selectionBackground) selectionBackground->SetActive(onItsSide && selected);
  if (underLineObject) underLineObject->SetActive(onItsSide && !selected && !isLastTab);

  const std::string key = quests.GetQuestTabLocalization(blockId);
  header->SetText(key.empty() ? "" : Alerts::UpperText(key));
  header->SetColor(selected ? selectionTextColor : defaultTextColor);
}

// ---- The tabs ----

void QuestsTabsController::Inject(QuestsFeature& feature) {
  quests = &feature;
  // The list has to know the feature before Select gives it a block.
  tabListController->Inject(feature);
  bag += feature.OnBlockReset().Subscribe([this](const std::string& id) { OnBlocksReplaced({id}); });
  bag += feature.OnCheckTimerUpdated().Subscribe([this](auto& ids) { OnBlocksReplaced(ids); });
  bag += feature.OnQuestRewardTaken().Subscribe([this](const QuestRewardTakeData& taken) {
    // Only the shown list needs its new order; the other blocks are sorted when they are chosen.
    if (taken.QuestBlockId == selectedId) tabListController->ReinitializeAdapter();
  });
}

void QuestsTabsController::OnBlocksReplaced(const std::vector<std::string>& ids) {
  // If the shown block is replaced, the list has to be given the new one, which UpdateViews looks
  // up. Otherwise the list stays as it is and only the buttons change.
  if (std::find(ids.begin(), ids.end(), selectedId) != ids.end()) return UpdateViews();
  for (const auto& button : buttons) button->UpdateView();
}

void QuestsTabsController::UpdateViews() {
  std::vector<QuestBlockTabData> tabs = quests->BlockTabs();
  // Tabs of equal order stay as the feature lists them.
  std::stable_sort(tabs.begin(), tabs.end(), [](auto& a, auto& b) { return a.Order < b.Order; });
  ShowButtons(tabs.size());
  for (size_t i = 0; i < tabs.size(); ++i) {
    buttons[i]->SetData(tabs[i].Id, i + 1 == tabs.size());
    // Set anew each time, as a reused button may now stand for another block. The id is captured
    // as a copy, since the tabs are gone when the press comes. Pressing the chosen tab does
    // nothing, so its list does not start over.
    buttons[i]->OnSelectButtonClicked = [this, id = tabs[i].Id] {
      if (id != selectedId) Select(id, true);
    };
  }
  // A single tab offers no choice, so the row of tabs is hidden.
  tabsRootObject->SetActive(tabs.size() > 1);
  Select(TabToSelect(), false);
}

QuestTabButton& QuestsTabsController::MakeButton() const {
  return engine::Copy(tabButtonTemplate->GetObject(), tabButtonsRoot.Get()).Get<QuestTabButton>();
}

// Buttons already in use are kept and only the difference moves. Going from three to one gives
// back the third and then the second, so the first stays where it is.
void QuestsTabsController::ShowButtons(size_t count) {
  while (buttons.size() < count) buttons.emplace_back(&pool.Get());
  for (; buttons.size() > count; buttons.pop_back()) pool.Release(*buttons.back());
}

std::string QuestsTabsController::TabToSelect() const {
  // The chosen tab is kept as long as its block exists. After that comes the first tab with a
  // reward to take, and failing that the first tab of all.
  if (quests->FindBlock(selectedId)) return selectedId;
  const std::vector<QuestBlockTabData> tabs = quests->BlockTabs();
  for (const QuestBlockTabData& tab : tabs) {
    const BlockPtr block = quests->FindBlock(tab.Id);
    if (block && block->CanTakeAnyReward()) return tab.Id;
  }
  return tabs.empty() ? "" : tabs.front().Id;
}

void QuestsTabsController::Select(std::string id, bool animate) {
  selectedId = std::move(id);
  for (const auto& button : buttons) button->SetSelected(button->BlockId() == selectedId);
  // The first list to be shown is animated even when nobody asked for it; later ones only when a
  // tab is pressed.
  const bool isFirst = !std::exchange(firstAnimationStarted, true);
  tabListController->SetData(quests->FindBlock(selectedId), animate || isFirst);
}

// ---- The screen ----

void QuestsFragment::OnStarted() {
  Fragment::OnStarted();
  // Without the feature the page starts empty and no loader is shown.
  if (auto* quests = FindThe<QuestsFeature>()) StartRoutine(Open(*quests));
}

// A picture that cannot be loaded is given up, so the loader always goes.
engine::Routine QuestsFragment::Open(QuestsFeature& quests) {
  ShowLoader({.background = engine::Color{1, 0.95f, 0.88f, 1}, .force = true});
  tabsController->Inject(quests);
  co_await background->SetSprite(quests.ViewConfig().background);
  co_await decor->SetSprite(quests.ViewConfig().decorImage);
  // Without a sprite there is no native size to take, so the decor keeps its own.
  if (decor->Image().GetSprite()) decor->Image().UseNativeSize();
  tabsController->UpdateViews();
  // The list starts a frame after UpdateViews, so the loader stays a little longer to cover that.
  co_await engine::DelayUnscaled(0.5f);
  HideLoader();
}

// ---- The reset ----

void QuestsResetAlertController::OnCreated() {
  SlidingAlertController::OnCreated();
  bag += buyButton->OnClick().Subscribe([this] { Buy(this).Forget(); });
  const auto* quests = FindThe<QuestsFeature>();
  if (!quests) return;
  bag += quests->OnCheckTimerUpdated().Subscribe([this](const std::vector<std::string>& ids) {
    // Nothing may be on show when the timer fires, so the alert is tested before its payload is
    // read.
    if (alert && std::find(ids.begin(), ids.end(), Payload().QuestBlock->Id()) != ids.end()) Close();
  });
}

void QuestsResetAlertController::ProcessShow() {
  // Price and currency are set before the base class shows the alert, so it does not appear with
  // old ones.
  currencyImage->SetSpritePack(&The<CoreDefaults::CoreDefaultsFeature>().Config().hardCurrencyIconPack);
  price->Show(Payload().ResetPrice);
  SlidingAlertController::ProcessShow();
}

void QuestsResetAlertController::ProcessClose() {
  // A request to close is ignored while a purchase runs; Buy closes the alert itself when it
  // succeeds.
  if (!waitForPurchase) Close();
}

// Static and with its own reference, so that after the wait it can tell whether the controller
// still exists before touching it.
engine::Task<> QuestsResetAlertController::Buy(engine::Ref<QuestsResetAlertController> self) {
  if (!self->alert) co_return;
  // Switched off before the wait, so a second press cannot start a second purchase.
  self->buyButton->SetInteractable(false);
  self->waitForPurchase = true;
  const AsyncResult bought = co_await The<QuestsFeature>().ProcessResetBlock(self->Payload().QuestBlock);
  if (!self) co_return;
  self->waitForPurchase = false;
  if (bought.Success()) co_return self->Close();
  // The block's timer may have closed the alert during the wait, and then the button stays off.
  self->buyButton->SetInteractable(self->alert != nullptr);
  ShowToast(NotificationType::Warning, Localize("TQGC_HARD_PURCHASE_ERROR_MESSAGE"));
}

// The next alert may come while it still slides out.
void QuestsResetAlertController::Close() {
  // The timer and a finished purchase can both end up here; whoever finds the alert no longer
  // shown does nothing.
  if (!IsShown()) return;
  buyButton->SetInteractable(false);
  ReturnAlert();
  Hide();
}

// Registers the feature, the alert's view and the components of the page. Components are known by
// the strings given here, so renaming a class does not change its registered name.
void DeclareQuests() {
  The<FeatureCatalogue>().Add<QuestsFeature, QuestsFeatureConfig>(FeatureDependencyType::Quests);
  Alerts::DeclareAlertView<Alerts::QuestsResetAlert, QuestsResetAlertController>("QuestsResetAlertController",
                                                                                 "questsResetAlertTemplate");
  auto& types = The<engine::ComponentTypes>();
  types.Add<QuestsFragment>("QuestsFragment");
  types.Add<QuestsTabsController>("QuestsTabsController");
  types.Add<QuestTabButton>("QuestTabButton");
  types.Add<QuestTabListController>("QuestTabListController");
  types.Add<QuestsVerticalInfiniteController>("QuestsVerticalInfiniteController");
  types.Add<QuestsInputController>("QuestsInputController");
  types.Add<QuestsNestedScrollController>("QuestsNestedScrollController");
  types.Add<ActiveQuestController>("ActiveQuestController");
  types.Add<BaseQuestChestController>("BaseQuestChestController");
  types.Add<QuestBlockChestController>("QuestBlockChestController");
  types.Add<QuestBlockTimerController>("QuestBlockTimerController");
  types.Add<QuestsArrowViewController>("QuestsArrowViewController");
  types.Add<QuestsRewardsController>("QuestsRewardsController");
  types.Add<QuestsRewardsShadowController>("QuestsRewardsShadowController");
}

}  // namespace Tovaru::GameCore::Features::Quests
