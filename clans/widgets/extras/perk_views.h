#pragma once
#include "clans/core/modules/perks.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::Clans {

// The topmost component of a perk's icon template. A game's own icons derive from it, and add to its two
// looks.
class PerkIconView : public engine::Component {
 public:
  void SetPerk(GamePerk perk, PerkData data);
  void Show(bool useBigIcon);
  void ShowBlocked();

  static void Fields(auto& self, auto& field) {
    field("iconImage", self.iconImage);
    field("unlockedState", self.unlockedState);
    field("lockedState", self.lockedState);
    field("blockedText", self.blockedText, {.optional = true});
  }

 protected:
  virtual void SetAvailableState() {}
  virtual void SetBlockedState();
  GamePerk gamePerk;
  PerkData perkData;

 private:
  engine::Ref<GameCore::AddressableSpriteView> iconImage;
  engine::Ref<engine::Object> unlockedState, lockedState;
  engine::Ref<engine::ui::Label> blockedText;
};

// A perk's icon and level, and where the template has room for them its description and bonus.
class PerkView final : public engine::Component {
 public:
  void SetData(const GamePerk& perk, const PerkData& data);

  static void Fields(auto& self, auto& field) {
    field("iconViewRoot", self.iconViewRoot);
    field("levelText", self.levelText);
    field("descriptionText", self.descriptionText, {.optional = true});
    field("bonusText", self.bonusText, {.optional = true});
    field("useBigIcon", self.useBigIcon);
  }

 private:
  void ShowIcon(const GamePerk& perk, const PerkData& data);

  engine::Ref<engine::Object> iconViewRoot;
  engine::Ref<engine::ui::Label> levelText, descriptionText, bonusText;
  bool useBigIcon = false;
  engine::Instance icon;
  std::string iconTemplate;  // that it was made from
};

// "clans/widgets/perk_card": all about one perk, on a card that slides up.
class PerksScreenController final : public engine::Component {
 public:
  void Show(const PerkData& data, const GamePerk& perk);
  void Hide() { Slide(false); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("content", self.content);
    field("fade", self.fade);
    field("perkView", self.perkView);
    field("closeButtons", self.closeButtons);
    field("animationTime", self.animationTime, {.min = 0});
    field("animationTweenType", self.animationTweenType);
  }

 private:
  void Slide(bool in);

  engine::Ref<engine::Object> content;
  engine::Ref<engine::ui::Group> fade;
  engine::Ref<PerkView> perkView;
  std::vector<engine::Ref<engine::ui::Button>> closeButtons;
  float animationTime = 0.3f;
  engine::Ease animationTweenType = engine::Ease::OutQuad;
  engine::Tween slide;
};

// A screen of perks begins without its block of current ones.
class PerksController final : public engine::Component {
 public:
  void OnStarted() override { currentPerks->SetActive(false); }

  static void Fields(auto& self, auto& field) { field("currentPerks", self.currentPerks); }

 private:
  engine::Ref<engine::Object> currentPerks;
};

}  // namespace Tovaru::Clans
