#pragma once
#include "engine/ui/slider.h"
#include "framework/meta/quests/quests_feature.h"
#include "framework/meta_ui/quests/reward_strip.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Quests {

// The picture of a quest's or a block's chest. A type that it does not know shows none.
class BaseQuestChestController : public engine::Component {
 public:
  virtual void SetData(const std::string& chestType, bool locked);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("chestElements", self.chestElements);
  }

 private:
  struct ChestElement {
    std::string chestType;
    engine::Ref<engine::ui::Image> chestImage;

    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor& field) {
      field("chestType", self.chestType, {.required = true});
      field("chestImage", self.chestImage, {.required = true});
    }
  };
  std::vector<ChestElement> chestElements;
};

// Colours a graphic by the status of a quest.
struct QuestsGraphicsColorController {
  engine::Ref<engine::ui::Graphic> graphic;
  engine::Color defaultHeaderColor = engine::kWhite, canTakeHeaderColor = engine::kWhite,
                takenHeaderColor = engine::kWhite;
  std::optional<engine::Color> mostValuableColor;

  void SetState(QuestRewardStatus status, bool mostValuable) const;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("graphic", self.graphic, {.required = true});
    field("defaultHeaderColor", self.defaultHeaderColor);
    field("canTakeHeaderColor", self.canTakeHeaderColor);
    field("takenHeaderColor", self.takenHeaderColor);
    field("mostValuableColor", self.mostValuableColor);
  }
};

// One quest in the list.
class ActiveQuestController final : public engine::Component {
 public:
  void SetData(QuestsFeature& feature, QuestPtr shown, bool isMostValuable, int32_t place);
  const QuestPtr& Quest() const { return quest; }
  int32_t Index() const { return index; }
  void UpdateView();
  void StartShowAnimation();
  void OnCreated() override;
  void OnDeactivated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("whileUnfinished", self.whileUnfinished);
    field("whenReady", self.whenReady);
    field("untilTaken", self.untilTaken);
    field("whenTaken", self.whenTaken);
    field("actionButton", self.actionButton, {.required = true});
    field("progressSlider", self.progressSlider, {.required = true});
    field("progressLabel", self.progressLabel, {.required = true});
    field("defaultSliderFill", self.defaultSliderFill, {.required = true});
    field("canTakeSliderFill", self.canTakeSliderFill, {.required = true});
    field("chestRoot", self.chestRoot, {.required = true});
    field("rewardsCounter", self.rewardsCounter, {.required = true});
    field("valuableObject", self.valuableObject, {.required = true});
    field("headerLabel", self.headerLabel, {.required = true});
    field("keys", self.keys, {.required = true});
    field("keyImage", self.keyImage, {.required = true});
    field("keysCounter", self.keysCounter, {.required = true});
    field("colors", self.colors);
    field("rewardsController", self.rewardsController, {.required = true});
  }

 private:
  using Objects = std::vector<engine::Ref<engine::Object>>;
  void Act();
  void ShowStatus(QuestRewardStatus status);
  void ShowProgress(QuestRewardStatus status);

  Objects whileUnfinished, whenReady, untilTaken, whenTaken;  // what is seen only then
  engine::Ref<engine::ui::Button> actionButton;
  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::ui::Image> defaultSliderFill, canTakeSliderFill;
  engine::Ref<engine::ui::Label> progressLabel, rewardsCounter, headerLabel, keysCounter;
  engine::Ref<engine::Object> chestRoot, valuableObject, keys;
  engine::Ref<AddressableSpriteView> keyImage;
  std::vector<QuestsGraphicsColorController> colors;
  engine::Ref<QuestsRewardsController> rewardsController;

  engine::Ref<QuestsFeature> quests;
  engine::Ref<BaseQuestChestController> chestController;
  QuestPtr quest;
  int32_t index = 0;
  bool mostValuable = false;
};

}  // namespace Tovaru::GameCore::Features::Quests
