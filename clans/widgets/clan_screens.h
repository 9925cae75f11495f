#pragma once
#include "clans/core/clan_core.h"
#include "clans/core/extensions.h"
#include "clans/core/services.h"
#include "clans/widgets/menu/context_menu.h"
#include "engine/core/context.h"
#include "framework/core/orientation.h"
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/panels/core_screens.h"

// What every panel and screen of the clans is built on, and how they ask for each other:
//
//   Fragments().ShowFragment(ShowClanInfo{clan});
//   Fragments().ShowFragment(ClanFragmentKind::Invites);
//
// A player's page is Screens::ShowClanPlayer; the own clan's also ShowClanUpgrades.

namespace Tovaru::Clans {

namespace Screens = GameCore::Features::Screens;
using GameCore::InLandscapeOrientation;
using Screens::ClanFragmentKind;
using Screens::FragmentsSystem;

// ---- Requests ----

enum class InfoType : int32_t { Info, Users, Requests, Upgrades, Badges };
enum class TopType : int32_t { Local, World, Recommendations };
enum class TopTargetType : int32_t { Clans, Players };

inline engine::NameTable<TopType> EnumNames(TopType) {
  return {
      {"local", TopType::Local}, {"world", TopType::World}, {"recommendations", TopType::Recommendations}};
}

struct ShowClanInfo {
  ClanPtr clan;
  InfoType tab = InfoType::Info;
};

struct ShowClanTop {
  TopTargetType target = TopTargetType::Clans;
  TopType type = TopType::Local;
};

// Of the player's clan; without one it founds one.
struct ShowClanEdit {
  Block<> onCreateOrUpdate, onClanDelete;
};

// Says in the log why something failed, and to the player that it did.
void ReportFailure(std::string_view operation, const AsyncResult& failure, const char* toastKey);
// Why nothing came of what a moderator has done to somebody; `otherwise` when the server did not say.
const char* MemberFailureKey(const AsyncResult& failure, const char* otherwise);
// A server that has refused a member may know that he is one no longer. Then he is told so, and the state
// knows it too: whatever else would be said about the failure is not true.
engine::Task<bool> HasLostHisClan(AsyncResult failure);

// ---- Screens ----

class ClanFragmentBase : public Screens::Fragment {
 public:
  void OnCreated() override { SetEnabled(core != nullptr); }  // it does not start without its core
  void Connect(ClanCore& clans, FragmentsSystem& system);
  ClanCore& Core() const { return *core; }
  const IState& State() const { return core->State(); }
  FragmentsSystem& Fragments() const { return *fragments; }
  ContextController* Context() const;  // none on a panel without menus

  // Tinted like the page. The loader stays a moment longer than its request, so that it never only flickers.
  void ShowPageLoader(bool force = false, std::string title = {});
  void HidePageLoader();
  // In the loader's place. Who has lost his clan leaves its pages instead.
  void ShowPageError(AsyncResult failure, Block<> repeat);
  // HasLostHisClan for a page, which also closes then. It may have closed before.
  static engine::Task<bool> ClosesWithoutClan(engine::Ref<ClanFragmentBase> self, AsyncResult failure);

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("loaderBackgroundColor", self.loaderBackgroundColor);
  }

 private:
  static engine::Task<> Explain(engine::Ref<ClanFragmentBase> self, AsyncResult failure, Block<> repeat);

  ClanCore* core = nullptr;
  engine::Ref<FragmentsSystem> fragments;
  std::optional<engine::Color> loaderBackgroundColor;
  engine::Tween loaderEnd;
};

template <ClanFragmentKind kKind>
class ClanFragment : public ClanFragmentBase {
 public:
  static constexpr ClanFragmentKind Kind = kKind;
  int32_t FragmentId() const final { return Screens::GetFragmentId(kKind); }
};

// Declares a screen as a component, and as what its kind shows. Its template stands in the configuration:
//
//   DeclareClanScreen<SupportFragment>("SupportFragment", &ClanFragments::support);
template <class View>
void DeclareClanScreen(std::string name, std::string ClanFragments::*address) {
  engine::The<engine::ComponentTypes>().Add<View>(std::move(name));
  engine::The<ClanExtensions>().fragments.push_back([address](Screens::FragmentCatalogue& catalogue,
                                                              ClanCore& core) {
    catalogue.Add<View>(View::Kind, core.Configuration().fragments.*address,
                        [&core](View& view, FragmentsSystem& system, auto&) { view.Connect(core, system); });
  });
}

// It also answers a request, which its Inject(const Request&) gets after Connect.
template <class View, class Request>
void DeclareClanRequest(std::string ClanFragments::*address) {
  engine::The<ClanExtensions>().fragments.push_back(
      [address](Screens::FragmentCatalogue& catalogue, ClanCore& core) {
        catalogue.Add<View, Request>(core.Configuration().fragments.*address,
                                     [&core](View& view, FragmentsSystem& system, const Request& request) {
                                       view.Connect(core, system);
                                       view.Inject(request);
                                     });
      });
}

// ---- Panels ----

class ClanPanel : public Screens::CorePanel {
 public:
  void OnCreated() override { SetEnabled(core != nullptr); }  // it does not start without its core
  void Connect(ClanCore& clans);
  ClanCore& Core() const { return *core; }
  const IState& State() const { return core->State(); }
  const ClansConfiguration& Configuration() const { return core->Configuration(); }
  ContextController* Context() const;
  bool HasFragments() const { return fragmentsController && fragmentsController->FragmentsCount() > 0; }

  static void Fields(auto& self, auto& field) {
    CorePanel::Fields(self, field);
    field("contextController", self.contextController, {.optional = true});
  }

 protected:
  virtual void OnConnected() = 0;  // it has its core and its fragments, and has not been shown yet
  // Lifts the content until the input row stands on a keyboard of this share of the screen, and says how far.
  float MakeRoomForKeyboard(float heightRatio, engine::Object& content, const engine::Object& belowInput);

 private:
  ClanCore* core = nullptr;
  engine::Ref<ContextController> contextController;
  engine::Tween lift;
};

// What the landing panel does for the chat and the game's section that lie on it.
class LandingPanelBase : public ClanPanel {
 public:
  virtual void ShowLoader(const void* requester) = 0;
  virtual void HideLoader(const void* requester) = 0;
  // Asks the server where the player stands, and shows that; or an error that offers to try again.
  virtual Outcome RevalidateClan(bool showLoader) = 0;
  virtual void RefreshGameSection() = 0;

  void CheckStateForValidity() {
    if (!State().Validated()) RevalidateClan(true).Forget();
  }
};

// The game's own part of the landing panel. It is as high as its layout says, and as wide as it is made.
class GameSection : public engine::Component {
 public:
  virtual const engine::Event<>& OnHide() const = 0;       // it has hidden itself
  virtual void SetData(LandingPanelBase& panel) = 0;       // once, when it has been made
  virtual void UpdateInfo() = 0;                           // whenever the panel shows the state anew
  const engine::Event<>& OnShow() const { return shown; }  // for one that first has to ask a server

 protected:
  engine::EventSource<> shown;
};

// Closes a panel; while a keyboard has lifted that, it closes the keyboard instead.
class HeaderController final : public engine::Component {
 public:
  void UpdateActualButton(float verticalOffset) { CloseButtonSetActive(!(verticalOffset > 0)); }
  void CloseButtonSetActive(bool active);

  static void Fields(auto& self, auto& field) {
    field("closeButton", self.closeButton);
    field("closeChatButton", self.closeChatButton);
  }

 private:
  engine::Ref<engine::Object> closeButton, closeChatButton;
};

void DeclareClanWidgets();

}  // namespace Tovaru::Clans
