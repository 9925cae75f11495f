#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/meta/open_actions/command.h"

// The castle's skins: content/config/meta/skins.json. A skin has one id: here, in its view, in rewards, in
// conditions and in the save.
namespace Tovaru::Game {

// What may keep a skin locked. Those that can take the player to its place are also an IExternalAction.
class ISkinCondition {
 public:
  virtual ~ISkinCondition() = default;
  virtual bool Check() const = 0;  // true while it locks
  virtual std::string GetTitleDescription() const = 0;
  virtual std::string GetDescription() const = 0;
};
using SkinCondition = Maker<ISkinCondition>;

// Runs when the skin is put on, and is undone when another one is.
using SkinExecuteAction = Maker<ICommand>;

// An action that screens list as a bonus.
class IUpgradePercentAction {
 public:
  virtual ~IUpgradePercentAction() = default;
  virtual const UnitPropertyKey& GetPropertyKey() const = 0;
  virtual float GetPercent() const = 0;  // as it was written, without sign or ratio
};

// What a skin costs.
class SkinPaymentAction {
 public:
  virtual ~SkinPaymentAction() = default;
  virtual bool IsRealPrice() const = 0;  // it is sold in the store
  virtual Price GetPrice() const = 0;
};

struct SkinItemCollection {
  std::string id;
  std::string title;  // its key in the analytics of payments
  std::vector<std::shared_ptr<const SkinCondition>> openConditions;
  std::vector<std::shared_ptr<const SkinExecuteAction>> executeActions;  // each waits for the one before
  std::shared_ptr<const SkinPaymentAction> actionPayment;                // none: it costs nothing

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("title", self.title);
    field("openConditions", self.openConditions);
    field("executeActions", self.executeActions);
    field("actionPayment", self.actionPayment);
  }
};

struct SkinViewItem {
  std::string idAction;  // the skin, or the pack of open actions
  std::string rigId;
  AddressableSprites::AddressableSprite icon;
  std::string cardTemplate;
  LocalizeKey titleKey, descriptionKey;

  static void Fields(auto& self, auto& field) {
    field("idAction", self.idAction, {.required = true});
    field("rigData", self.rigId);
    field("icon", self.icon);
    field("cardTemplate", self.cardTemplate);
    field("titleKey", self.titleKey);
    field("descriptionKey", self.descriptionKey);
  }
};

// The skins of the castle: what opens them, what they cost and what they do.
struct SkinCollection : Providers::Configs::BaseConfig {
  std::vector<SkinItemCollection> skins;
  std::vector<SkinViewItem> viewItems;

  const SkinViewItem* FindView(std::string_view id) const {
    return id.empty() ? nullptr : FindBy(viewItems, &SkinViewItem::idAction, id);
  }

  static void Fields(auto& self, auto& field) {
    field("skinCollections", self.skins);
    field("viewItems", self.viewItems);
  }
};

}  // namespace Tovaru::Game
