/*
 * Declares the row of one quest with its helpers for the chest picture and the status colours. The
 * row is a reusable component: the list gives it a quest through SetData, and later updates read
 * that same quest again. Most of its parts are references filled in through Fields, while the
 * chest is created at run time under chestRoot.
 */
#pragma once
#include "engine/ui/slider.h"
#include "framework/meta/quests/quests_feature.h"
#include "framework/meta_ui/quests/reward_strip.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Quests {

// The picture of a quest's or a block's chest. A type that it does not know shows none.
class BaseQuestChestController : public engine::Component {
 public:
  // Locked turns the pictures grey and does not hide them.
  virtual void SetData(const std::string& chestType, bool locked);

  static void Fields(auto& self, auto& field) { field("chestElements", self.chestElements); }

 private:
  // Pairs a chest type with its picture. The type is matched exactly, letter for letter.
  struct ChestElement {
    std::string chestType;
    engine::Ref<engine::ui::Image> chestImage;

    static void Fields(auto& self, auto& field) {
      field("chestType", self.chestType, {.required = true});
      field("chestImage", self.chestImage);
    }
  };
  std::vector<ChestElement> chestElements;
};

// Colours a graphic by the status of a quest.
struct QuestsGraphicsColorController {
  engine::Ref<engine::ui::Graphic> graphic;
  engine::Color defaultHeaderColor = engine::kWhite, canTakeHeaderColor = engine::kWhite,
                takenHeaderColor = engine::kWhite;
  // Left unset, the most valuable quest takes the colour of its status like the others.
  std::optional<engine::Color> mostValuableColor;

  void SetState(QuestRewardStatus status, bool mostValuable) const;

  static void Fields(auto& self, auto& field) {
    field("graphic", self.graphic);
    field("defaultHeaderColor", self.defaultHeaderColor);
    field("canTakeHeaderColor", self.canTakeHeaderColor);
    field("takenHeaderColor", self.takenHeaderColor);
    field("mostValuableColor", self.mostValuableColor);
  }
};

// One quest in the list.
class ActiveQuestController final : public engine::Component {
 public:
  // Has to come before UpdateView and StartShowAnimation, which use the quest without testing it.
  void SetData(QuestsFeature& feature, QuestPtr shown, bool isMostValuable, int32_t place);
  // The reference shows the next quest as soon as the row is reused; copy the pointer to hold on
  // to this one.
  const QuestPtr& Quest() const { return quest; }
  // The place in the adapter's list, by which SetQuests finds the quest that the row should show
  // next.
  int32_t Index() const { return index; }
  void UpdateView();
  void StartShowAnimation();
  void OnCreated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("whileUnfinished", self.whileUnfinished);
    field("whenReady", self.whenReady);
    field("untilTaken", self.untilTaken);
    field("whenTaken", self.whenTaken);
    field("actionButton", self.actionButton);
    field("progressSlider", self.progressSlider);
    field("progressLabel", self.progressLabel);
    field("defaultSliderFill", self.defaultSliderFill);
    field("canTakeSliderFill", self.canTakeSliderFill);
    field("chestRoot", self.chestRoot);
    field("rewardsCounter", self.rewardsCounter);
    field("valuableObject", self.valuableObject);
    field("headerLabel", self.headerLabel);
    field("keys", self.keys);
    field("keyImage", self.keyImage);
    field("keysCounter", self.keysCounter);
    field("colors", self.colors);
    field("rewardsController", self.rewardsController);
  }

 private:
  using Objects = std::vector<engine::Ref<engine::Object>>;
  void Act();
  void ShowStatus(QuestRewardStatus status);
  void ShowProgress(QuestRewardStatus status);

  Objects whileUnfinished, whenReady, untilTaken, whenTaken;  // what is seen only then
  engine::Ref<engine::ui::Button> actionButton;
  engine::Ref<engine::ui::Slider> progressSlider;
  // At most one of the two fills is on: the default one while unfinished, the other after that. At
  // a share of 0 both are off.
  engine::Ref<engine::ui::Image> defaultSliderFill, canTakeSliderFill;
  engine::Ref<engine::ui::Label> progressLabel, rewardsCounter, headerLabel, keysCounter;
  engine::Ref<engine::Object> chestRoot, valuableObject, keys;
  engine::Ref<AddressableSpriteView> keyImage;
  std::vector<QuestsGraphicsColorController> colors;
  engine::Ref<QuestsRewardsController> rewardsController;

  engine::Ref<QuestsFeature> quests;
  // Not among the Fields, since the first SetData creates it from a template.
  engine::Ref<BaseQuestChestController> chestController;
  // Null until the first SetData, which is why OnDeactivated tests it.
  QuestPtr quest;
  int32_t index = 0;
  // What the list last said, less the quests finished since then.
  bool mostValuable = false;
};

}  // namespace Tovaru::GameCore::Features::Quests
