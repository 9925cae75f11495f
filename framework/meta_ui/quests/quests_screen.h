/*
 * Declares the quests page, its tabs and the alert that offers a reset. The fragment owns no quest
 * state: it passes the feature to the tabs controller, which remembers the chosen block by its id
 * and looks the block up when it needs it. Tab buttons come from a pool and report a press through
 * a callback, so they know nothing of the list they switch.
 */
#pragma once
#include "foundation/base/object_pool.h"
#include "framework/alerts/notices.h"
#include "framework/meta_ui/quests/quest_list.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/panels/fragment.h"
#include "framework/ui/widgets/crystal_price.h"

namespace Tovaru::GameCore::Features::Quests {

// The tab of a block. One whose block does not exist is locked.
class QuestTabButton final : public engine::Component {
 public:
  // Replaced on each UpdateViews of the tabs, together with the button's data.
  Block<> OnSelectButtonClicked;

  // Stores only; SetSelected has to follow for the button to show the new block.
  void SetData(std::string id, bool isLast);
  void SetSelected(bool on);
  const std::string& BlockId() const { return blockId; }
  void UpdateView();

  // Called by the pool, in pairs: Activate when the button is handed out, Deactivate when it goes
  // back.
  void Activate();
  void Deactivate();

  static void Fields(auto& self, auto& field) {
    field("selectButton", self.selectButton);
    field("header", self.header);
    field("defaultTextColor", self.defaultTextColor);
    field("selectionTextColor", self.selectionTextColor);
    // A layout may leave out the optional parts; UpdateView tests them before use.
    field("selectionUnderLine", self.selectionUnderLine, {.optional = true});
    field("selectionBackground", self.selectionBackground, {.optional = true});
    field("underLineObject", self.underLineObject, {.optional = true});
    field("notificatorObject", self.notificatorObject);
    field("notifyCountLabel", self.notifyCountLabel, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Button> selectButton;
  engine::Ref<engine::ui::Label> header, notifyCountLabel;
  engine::Color defaultTextColor = engine::kWhite, selectionTextColor = engine::kWhite;
  engine::Ref<engine::Object> selectionUnderLine;                    // upright
  engine::Ref<engine::Object> selectionBackground, underLineObject;  // on its side
  engine::Ref<engine::Object> notificatorObject;

  // Kept as an id and not as a pointer, so that a replaced block is found under the same tab.
  std::string blockId;
  bool isLastTab = false, selected = false;
  // Apart from the rest of the button's life: filled by Activate and emptied by Deactivate.
  engine::Bag listening;
};

// The tabs above a list of quests; it keeps the chosen one while that has quests.
class QuestsTabsController final : public engine::Component {
 public:
  void Inject(QuestsFeature& feature);
  void UpdateViews();  // keeps the chosen tab while it has a block; else takes one with a reward
  // May name a block that is gone, until the next UpdateViews chooses again.
  const std::string& CurrentSelectedId() const { return selectedId; }
  QuestTabListController& List() const { return *tabListController; }

  static void Fields(auto& self, auto& field) {
    field("tabsRootObject", self.tabsRootObject);
    field("tabButtonTemplate", self.tabButtonTemplate);
    field("tabButtonsRoot", self.tabButtonsRoot);
    field("tabListController", self.tabListController);
  }

 private:
  // Only the pool calls this, when it has no button left to hand out.
  QuestTabButton& MakeButton() const;
  void ShowButtons(size_t count);
  std::string TabToSelect() const;
  void Select(std::string id, bool animate);
  void OnBlocksReplaced(const std::vector<std::string>& ids);

  engine::Ref<engine::Object> tabsRootObject, tabButtonsRoot;
  // Copied for each new button and never put into the list itself.
  engine::Ref<QuestTabButton> tabButtonTemplate;
  engine::Ref<QuestTabListController> tabListController;

  engine::Ref<QuestsFeature> quests;
  // Handing out and taking back also switch the button's object on and off, so no other code has
  // to.
  ObjectPool<QuestTabButton> pool{{.create = [this] { return &MakeButton(); },
                                   .onGet = [](QuestTabButton& tab) { tab.Activate(); },
                                   .onRelease = [](QuestTabButton& tab) { tab.Deactivate(); }}};
  std::vector<engine::Ref<QuestTabButton>> buttons;  // in the order in which they stand
  // Changed only by Select; the feature's events are compared with it to see whether they concern
  // the shown list.
  std::string selectedId;
  // Set by the first Select and never cleared, so the free animation plays once in the life of
  // this controller.
  bool firstAnimationStarted = false;
};

// The page of the quests, with a tab for each of their blocks.
class QuestsFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::Quests> {
 public:
  void OnStarted() override;
  // Goes to the list of the chosen tab, as there is one list for all tabs.
  void ScrollToTopRequest() override { tabsController->List().ToTop(); }

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("tabsController", self.tabsController);
    field("background", self.background);
    field("decor", self.decor);
  }

 private:
  // Runs over several frames behind the loader: first the pictures, then the tabs.
  engine::Routine Open(QuestsFeature& quests);

  engine::Ref<QuestsTabsController> tabsController;
  // Loaded from the names in the feature's view config each time the page opens.
  engine::Ref<AddressableSpriteView> background, decor;
};

// Sells a fresh block. It goes by itself when the block's time brings one anyway.
class QuestsResetAlertController final
    : public Alerts::AlertControllerOf<Alerts::QuestsResetAlert, Alerts::SlidingAlertController> {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    // The base class adds its own fields first; without this call they would not be filled in.
    SlidingAlertController::Fields(self, field);
    field("buyButton", self.buyButton);
    field("price", self.price);
    field("currencyImage", self.currencyImage);
  }

 private:
  void ProcessShow() override;
  // Answers the base class's wish to close, which a running purchase can hold up. Close itself
  // does not ask about the purchase, so the block's timer can still end the alert.
  void ProcessClose() override;
  static engine::Task<> Buy(engine::Ref<QuestsResetAlertController> self);
  void Close();

  engine::Ref<engine::ui::Button> buyButton;
  engine::Ref<CrystalPrice> price;
  engine::Ref<SpritePackView> currencyImage;
  // True from the press until the purchase has an answer, whether it succeeds or not.
  bool waitForPurchase = false;
};

// Has to run before anything creates these components by name or shows the reset alert.
void DeclareQuests();

}  // namespace Tovaru::GameCore::Features::Quests
