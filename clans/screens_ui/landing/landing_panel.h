/*
 * Declares the panel that the clans open with, and the small records that steer it. Request says
 * how Ask is to query the server, and Standing is a snapshot of the player's membership, kept to
 * tell whether a change calls for other views. Public calls such as RevalidateClan and the panel's
 * own start both end in Ask, while Refresh picks between asking again and redrawing from the state
 * at hand. Many views are optional, because the two orientations use different ones.
 */
#pragma once
#include "clans/chat_ui/feed/landing_feed.h"
#include "clans/chat_ui/filters/custom_dropdown.h"
#include "clans/screens_ui/cards/cards.h"
#include "clans/screens_ui/landing/clan_plate.h"
#include "clans/screens_ui/landing/no_clan.h"
#include "clans/widgets/parts/player_info.h"

namespace Tovaru::Clans {

// What the clans open with: the player's plate, the game's section, and his clan's chat or the ways into one.
// Upright it has a tab bar; on its side a plate of the clan with further buttons.
class LandingClanPanel final : public LandingPanelBase {
 public:
  void ShowLoader(const void* requester) override { loader->Show(requester); }
  void HideLoader(const void* requester) override { loader->Hide(requester); }
  // Leaves isFirst false, so this validates a state and does not initialize it.
  Outcome RevalidateClan(bool showLoader) override { return Ask(this, {.showLoader = showLoader}); }
  void RefreshGameSection() override;
  void Refresh() override;
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    // Brings in the base's own fields, which this list does not repeat.
    LandingPanelBase::Fields(self, field);
    field("contentRect", self.contentRect);
    field("keyboardOffsetRect", self.keyboardOffsetRect);
    field("gameSectionRoot", self.gameSectionRoot);
    field("underGameSectionObjects", self.underGameSectionObjects);
    field("playerInfo", self.playerInfo);
    field("clanName", self.clanName, {.optional = true, .byName = false});
    field("clanCrest", self.clanCrest, {.optional = true});
    field("noClanIcon", self.noClanIcon, {.optional = true});
    field("noClan", self.noClan);
    field("introductionController", self.introductionController);
    field("feed", self.feed);
    field("pushSettings", self.pushSettings, {.optional = true});
    field("error", self.error);
    field("loader", self.loader);
    field("cards", self.cards, {.optional = true});
    field("tabBarController", self.tabBarController, {.optional = true});
    field("clanPlate", self.clanPlate, {.optional = true});
    field("headerController", self.headerController, {.optional = true});
    field("buttons", self.buttons);
  }

 private:
  // Each action has a list, so a layout can offer it through several buttons or through none. The
  // struct has its own Fields and is entered above as a single field.
  struct Buttons {
    using List = std::vector<engine::Ref<engine::ui::Button>>;
    List close, badges, profile, profileEdit, clan, clans, globalChat, games, support;
    List wideClan, wideClanTop, widePlayerTop, wideRecommendations;  // they only work on its side

    static void Fields(auto& self, auto& field) {
      field("close", self.close);
      field("badges", self.badges);
      field("profile", self.profile);
      field("profileEdit", self.profileEdit);
      field("clan", self.clan);
      field("clans", self.clans);
      field("globalChat", self.globalChat);
      field("games", self.games);
      field("support", self.support);
      field("wideClan", self.wideClan);
      field("wideClanTop", self.wideClanTop);
      field("widePlayerTop", self.widePlayerTop);
      field("wideRecommendations", self.wideRecommendations);
    }
  };
  struct Request {
    // With these defaults a request that names only isFirst still shows the loader, as the one at
    // the start does.
    bool isFirst = false, showLoader = true;  // the first one of a run also starts the state
  };

  // All that decides which of its views are seen.
  struct Standing {
    Standing() = default;
    // Copies plain values, because the state itself moves on and could not be compared with its
    // own past. A null clan gives an empty id.
    explicit Standing(const IState& state)
        : clanId(state.Clan() ? state.Clan()->Id : ""), role(state.Role()), status(state.UserStatus()) {}
    // Compares the id, role and status. A member promoted within his clan therefore counts as
    // changed, while a clan whose score alone rises does not.
    bool operator==(const Standing&) const = default;

    std::string clanId;
    ClanRole role = ClanRole::None;
    UserStatus status = UserStatus::NoClan;
  };

  void OnConnected() override;
  void Showed() override;
  void WireButtons();
  void MakeGameSection();
  void ShowUnderSection(bool on);
  // Static, with the panel passed as a reference that can be tested after the wait; a bare this
  // could not tell that the panel is gone.
  static Outcome Ask(engine::Ref<LandingClanPanel> self, Request request);
  // Does nothing until the state is initialized. After that it can be called at will, since it
  // sets the views from the state and not from what they showed before.
  void ShowClanActualState();
  void TryShowChatMentionAlert() const;

  engine::Ref<engine::Object> contentRect, keyboardOffsetRect, gameSectionRoot;
  std::vector<engine::Ref<engine::Object>> underGameSectionObjects;
  engine::Ref<PlayerInfoController> playerInfo;
  engine::Ref<engine::ui::Label> clanName;
  engine::Ref<engine::Object> clanCrest, noClanIcon;  // one of them stands before the name
  engine::Ref<NoClanController> noClan;
  engine::Ref<ClansIntroductionController> introductionController;
  engine::Ref<LandingFeedController> feed;
  engine::Ref<PushSettingsController> pushSettings;
  engine::Ref<GameCore::ErrorController> error;
  engine::Ref<GameCore::LoaderController> loader;
  engine::Ref<CardsListController> cards;
  engine::Ref<TabBarController> tabBarController;
  engine::Ref<ClanInfoPlate> clanPlate;
  engine::Ref<HeaderController> headerController;
  Buttons buttons;

  // Made at run time from the configuration's template, not filled from the layout, and null if
  // there is none.
  engine::Ref<GameSection> gameSection;
  // The count from the last event, needed to tell a return to zero from a count that was zero
  // already.
  int32_t previousFragmentsCount = 0;
  // True from the start of a request until its answer, whether that succeeds or fails.
  bool isAsking = false;
  // Starts out equal to the standing of a player with no clan, role or application. The first
  // drawing must therefore come from Ask and not from a comparison with this.
  Standing shown;
};

void DeclareClanLanding();

}  // namespace Tovaru::Clans
