/*
 * Declares what the landing page offers a player without a chat of his own: a view for each reason
 * why he has none, and a delayed introduction to the clan tops. The owning panel hands itself
 * over, through Inject in the first and with each call in the second. The strings in Fields are
 * the keys that templates use, so renaming one means changing the templates too.
 */
#pragma once
#include "clans/widgets/clan_screens.h"
#include "clans/widgets/parts/pull_to_refresh.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/ui/widgets/landing_views.h"

namespace Tovaru::Clans {

// What stands in the chat's place for one who is new, was kicked, has lost his clan, or waits to be accepted.
class NoClanController final : public GameCore::LandingBaseController {
 public:
  // Call it once and before Show: a second call would subscribe all four handlers again, and one
  // click would then act twice.
  void Inject(LandingPanelBase& owner);
  void Show();
  void Hide() { RunHideTransition(); }

  static void Fields(auto& self, auto& field) {
    field("newbiePanel", self.newbiePanel);
    field("kicked", self.kicked, {.required = true});
    field("disbanded", self.disbanded, {.required = true});
    field("clanRequestPanel", self.clanRequestPanel);
    field("requestClanName", self.requestClanName);
    field("pullToRefresh", self.pullToRefresh);
    field("searchButtonsContainer", self.searchButtonsContainer);
    field("createClanButton", self.createClanButton);
    field("findClanButton", self.findClanButton);
    field("cancelClanRequestButton", self.cancelClanRequestButton);
  }

 private:
  // Of the clan that he is in no longer.
  struct NoClanViewsContainer {
    // The panel and the icon are used without a test and have to be there. The three labels may be
    // missing, and ShowFormerClan then leaves out their text; without a kickerName it doesn't ask
    // for the kicker's profile either.
    engine::Ref<engine::Object> panel;
    engine::Ref<engine::ui::Label> playerName, kickerName, clanName;
    engine::Ref<GameServer::PredefinedIconView> clanIcon;

    static void Fields(auto& self, auto& field) {
      field("panel", self.panel);
      field("playerName", self.playerName, {.optional = true, .byName = false});
      field("kickerName", self.kickerName, {.optional = true, .byName = false});
      field("clanName", self.clanName, {.optional = true, .byName = false});
      field("clanIcon", self.clanIcon);
    }
  };
  void ShowFormerClan(const NoClanViewsContainer& views, bool on) const;
  static engine::Task<> ShowKicker(engine::Ref<engine::ui::Label> label, const IState* state);
  static engine::Task<> RefreshClanInfo(engine::Ref<NoClanController> self);
  static engine::Task<> CancelClanRequest(engine::Ref<NoClanController> self,
                                          engine::Ref<LandingPanelBase> panel);

  engine::Ref<engine::Object> newbiePanel, clanRequestPanel, searchButtonsContainer;
  // Filled by the same code, and at most one of them is on, as each belongs to a status of its
  // own.
  NoClanViewsContainer kicked, disbanded;
  engine::Ref<engine::ui::Label> requestClanName;
  engine::Ref<PullToRefresh> pullToRefresh;
  engine::Ref<engine::ui::Button> createClanButton, findClanButton, cancelClanRequestButton;
  // Null until Inject; Show and the handlers use it without a test.
  engine::Ref<LandingPanelBase> panel;
};

// Shows a player who has never had a clan which ones there are, once.
class ClansIntroductionController final : public engine::Component {
 public:
  void CheckIntroduction(ClanPanel& panel);

  static void Fields(auto& self, auto& field) {
    field("introductionTop", self.introductionTop);
    field("openTopDelay", self.openTopDelay);
  }

 private:
  TopType introductionTop = TopType::Recommendations;
  // In seconds of real time. At 0 or below, the tops open within the call to CheckIntroduction
  // itself.
  float openTopDelay = 0.4f;
  // Also the guard against a second countdown while the first one runs.
  engine::Tween waiting;
};

}  // namespace Tovaru::Clans
