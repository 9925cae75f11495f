#pragma once
#include "clans/core/modules/warehouse.h"
#include "clans/widgets/clan_screens.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/recycling_list.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::Clans {

// A resource, how much of it the player has, and how much he would have.
class GameResourceItem final : public engine::Component {
 public:
  void SetData(const Warehouse::GameResource& resource, double current, double request, Block<> onClick);

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText);
    field("currentAmountText", self.currentAmountText);
    field("resultAmountText", self.resultAmountText);
    field("resourceImage", self.resourceImage);
    field("button", self.button);
  }

 private:
  engine::Ref<engine::ui::Label> nameText, currentAmountText, resultAmountText;
  engine::Ref<GameCore::AddressableSpriteView> resourceImage;
  engine::Ref<engine::ui::Button> button;
  engine::Subscription clicks;
};

// One tap asks the clan for a resource. It takes no second one until the first has failed.
class ResourceRequestFragment final : public ClanFragment<ClanFragmentKind::ResourceRequest> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("list", self.list);
  }

 private:
  static engine::Task<> Request(engine::Ref<ResourceRequestFragment> self, Warehouse::GameResource resource,
                                double amount);

  engine::Ref<engine::ui::RecyclingList> list;
  bool requestsLocked = false;
};

// One gift: from whom, how much, and how long it still waits.
class ResourceTakeItem final : public engine::Component {
 public:
  void SetData(IncomingDonation shown);
  const IncomingDonation& Donation() const { return donation; }
  void UpdateTimer();  // one that has waited too long hides
  engine::Tween Lock();

  static void Fields(auto& self, auto& field) {
    field("playerIcon", self.playerIcon);
    field("nicknameText", self.nicknameText);
    field("amountText", self.amountText);
    field("timerText", self.timerText);
    field("resourceImage", self.resourceImage);
    field("defaultCanvas", self.defaultCanvas);
    field("lockedCanvas", self.lockedCanvas);
  }

 private:
  engine::Ref<GameServer::PredefinedIconView> playerIcon;
  engine::Ref<engine::ui::Label> nicknameText, amountText, timerText;
  engine::Ref<GameCore::AddressableSpriteView> resourceImage;
  engine::Ref<engine::ui::Group> defaultCanvas, lockedCanvas;
  IncomingDonation donation;
};

// The gifts that waited when it was opened, the oldest first. One button takes them all: they file up to the
// top and drop out, and those that the game refuses pile up there.
class ResourceTakeFragment final : public ClanFragment<ClanFragmentKind::ResourceTake> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("loaderColor", self.loaderColor);
    field("loaderTextColor", self.loaderTextColor);
    field("list", self.list);
    field("itemTemplate", self.itemTemplate, {.required = true});
    field("divider", self.divider);
    field("takeActiveButton", self.takeActiveButton);
    field("takeInactiveButton", self.takeInactiveButton);
    field("takeContainer", self.takeContainer);
  }

 private:
  static engine::Task<> Load(engine::Ref<ResourceTakeFragment> self);
  void ShowDonations(const std::vector<IncomingDonation>& donations);
  void TakeResources();
  void CloseRowsUp();
  void Closing();

  engine::Color loaderColor{0xC5 / 255.f, 0x43 / 255.f, 0x43 / 255.f, 1}, loaderTextColor = engine::kWhite;
  engine::Ref<engine::ui::ScrollView> list;  // with a group; its content is a column
  std::string itemTemplate;
  engine::Ref<engine::ui::Group> divider;  // between the old ones and the new
  engine::Ref<engine::ui::Button> takeActiveButton;
  engine::Ref<engine::Object> takeInactiveButton, takeContainer;

  std::vector<engine::Ref<ResourceTakeItem>> items;
  engine::Subscription ticks;
  bool isClosing = false;
};

}  // namespace Tovaru::Clans
