/*
 * Lets the player change his nickname, avatar, country and badge, and shows what that costs. The
 * page owns the state: the values shown at first, the badge picked and whether the changes are
 * paid ones. CheckChanges works this out anew at each edit and hands it to the submit control,
 * which knows only the cost and its own looks. Inject has to come before OnStarted, which
 * otherwise leaves the page unwired.
 */
#pragma once
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/profile_ui/badge_chooser.h"
#include "framework/backend/profile_ui/player_fragment.h"
#include "framework/ui/lists/country_selector.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/icon_editor.h"
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameServer {

// A button in two looks, each with a price; and what the player has, for as long as there is one.
class ProfileCompleteEditSubmitControl final : public engine::Component {
 public:
  void Inject(const GameCore::Adapters::IGameAdapter& game, double updatePlayerCost);
  engine::ui::Button& SubmitButton() const { return *submitButton; }
  void SetButtonActive(bool on);
  void UpdatePriceView(bool paidChanges);

  static void Fields(auto& self, auto& field) {
    field("balance", self.balance);
    field("price", self.price);
    field("disabledPrice", self.disabledPrice);
    field("submitButton", self.submitButton);
    field("disabledButton", self.disabledButton);
    field("priceParts", self.priceParts);
  }

 private:
  engine::Ref<engine::ui::Label> balance, disabledPrice;
  engine::Ref<GameCore::CrystalPrice> price;
  engine::Ref<engine::ui::Button> submitButton;
  engine::Ref<engine::Object> disabledButton;
  std::vector<engine::Ref<engine::Object>> priceParts;  // the balance among them
  // Set by Inject. At 0 the price parts stay hidden, whatever has been changed.
  double cost = 0;
};

// Nickname, avatar and country have a price; the badge is changed for nothing.
class PlayerEditFragment final : public PlayerFragment<PlayerFragmentKind::PlayerEdit> {
 public:
  void Inject(PlayerCore& playerCore);
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("nameInput", self.nameInput);
    field("nameError", self.nameError);
    field("editController", self.editController);
    field("countrySelector", self.countrySelector);
    field("submitControl", self.submitControl);
    field("currencyImages", self.currencyImages);
    field("badgesContainer", self.badgesContainer);
  }

 private:
  // May give null; StartBadges then hides the container.
  IBadgeChooser* Badges() const { return badgesContainer->FindBelow<IBadgeChooser>(true); }
  void StartBadges();
  void CheckChanges();
  void UpdateRequest();
  // Takes a Ref and not `this`, so that the coroutine can tell after its wait whether the page
  // still exists.
  static engine::Task<> Send(engine::Ref<PlayerEditFragment> self);
  void ShowFailure(const AsyncResult& failure);

  engine::Ref<GameCore::StateExtendedInputField> nameInput;
  engine::Ref<GameCore::ErrorInputView> nameError;
  engine::Ref<GameCore::IconEditController> editController;
  engine::Ref<GameCore::CountrySelector> countrySelector;
  engine::Ref<ProfileCompleteEditSubmitControl> submitControl;
  std::vector<engine::Ref<GameCore::SpritePackView>> currencyImages;
  engine::Ref<engine::Object> badgesContainer;

  engine::Ref<PlayerCore> core;
  ProfilePtr local;
  std::string shownName, shownCountry;  // at first: the profile's own may be too long, or have no flag
  // Empty until the chooser reports a badge. Once set, it is applied after a successful update,
  // even if it equals the active one.
  std::optional<IBadgeChooser::Badge> selectedBadge;
  // Written by CheckChanges and read by Send when the request starts, which is after the loader
  // delay and not at the click.
  bool isPaidChanges = false;
};

}  // namespace Tovaru::GameServer
