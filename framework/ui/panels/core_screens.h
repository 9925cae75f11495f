#pragma once
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameServer {
class ServerPlayer;
}
namespace Tovaru::Clans::Model {
class Clan;
class ClanUser;
}  // namespace Tovaru::Clans::Model

namespace Tovaru::GameCore::Features::Screens {

class CorePanel;

// ---- Requests whose rows the clans and the players add ----

struct ShowClanUpgrades {};  // the page of the player's own clan, on its first tab

struct ShowClanPlayer {
  std::string playerId;                                    // or else
  std::shared_ptr<const GameServer::ServerPlayer> player;  // one who has been loaded
  std::shared_ptr<const Clans::Model::ClanUser> user;
  std::shared_ptr<const Clans::Model::Clan> clan;
};

struct ShowServerPlayer {
  std::string playerId;
};

// ---- What they bring when they connect ----

struct ClansConnection {
  std::function<bool()> isRegistered;         // with the clan server
  std::string landingPanel, globalChatPanel;  // templates
  Block<CorePanel&> injectPanel;              // hands either what it needs, before it is shown
  Block<FragmentCatalogue&> addFragments;
  FragmentsSystem::Provider externalFragments;
};

struct PlayersConnection {
  std::function<bool()> isRegistered;  // with the game server
  std::string registerPanel;           // the template of a CorePanelWithOptions<PlayerRegisterPanelOptions>
  Block<FragmentCatalogue&> addFragments;
};

// Opens and closes what lies over the routed screens:
//
//   if (auto* screens = CoreScreens()) screens->OpenSettings();
//
// A request for which there is nothing to show changes nothing.
class ICoreScreensSystem {
 public:
  using UserPtr = std::shared_ptr<const Clans::Model::ClanUser>;
  using ClanPtr = std::shared_ptr<const Clans::Model::Clan>;
  virtual ~ICoreScreensSystem() = default;

  // ---- The root of the clans ----
  virtual void ConnectClans(ClansConnection clans) = 0;
  virtual bool IsClansShowed() const = 0;
  virtual const engine::Event<bool>& ClansShowStateChanged() const = 0;
  virtual void OpenClans() = 0;  // a player who is not registered is asked to do that first
  virtual void OpenGlobalChat() = 0;
  virtual void CloseClans() = 0;                               // the topmost panel
  [[nodiscard]] virtual engine::Subscription HideClans() = 0;  // until that token ends; its panels stay
  virtual void CloseClanPanels(const std::function<bool(const CorePanel&)>& which) = 0;
  template <class Panel>
  void CloseAllBesides() {
    CloseClanPanels([](const auto& panel) { return !dynamic_cast<const Panel*>(&panel); });
  }

  // ---- The root of the core ----
  virtual bool HasOpenedPanels() const = 0;   // whether any root counts as shown
  virtual bool IsAnyPanelOpened() const = 0;  // also one that does not count, like the map of the clans' war
  virtual const engine::Event<bool>& CorePanelsShowStateChanged() const = 0;
  virtual bool CloseCurrentFragment() = 0;                         // false: there is none
  virtual void CloseCurrentPanel() = 0;                            // at once
  [[nodiscard]] virtual engine::Subscription HideFragments() = 0;  // until that token ends

  // These make the core count as shown, and are refused while it does.
  virtual void OpenFragment(CoreFragmentKind kind, const FragmentOptions& options = {}) = 0;
  virtual void OpenSettings(const SettingsFragmentOptions& options = {}) = 0;
  virtual void OpenCustomFragment(const std::string& key, const CustomFragmentOptions& options = {}) = 0;

  // These make it count as shown, and open over whatever is there.
  virtual void OpenFragment(PlayerFragmentKind kind, const FragmentOptions& options = {}) = 0;
  virtual void OpenPlayerInfo(const std::string& playerId, const FragmentOptions& options = {}) = 0;
  virtual void OpenPlayerInfo(std::shared_ptr<const GameServer::ServerPlayer> player, UserPtr user,
                              ClanPtr clan, const FragmentOptions& options = {}) = 0;
  virtual void OpenDailyLoginPanel() = 0;

  // These only open.
  virtual void OpenFragment(ClanFragmentKind kind, const FragmentOptions& options = {}) = 0;
  virtual void OpenClanUpgrades(const FragmentOptions& options = {}) = 0;
  virtual void OpenPlayerInfo(const std::string& playerId, UserPtr user, ClanPtr clan,
                              const FragmentOptions& options = {}) = 0;
  virtual void OpenCouponPanel() = 0;
  virtual void OpenPVPArenaLeaguesPanel(PVPArenaLeaguesPanelOptions options = {}) = 0;
  virtual void OpenRegistration(PlayerRegisterPanelOptions options) = 0;  // nothing for one who is registered

  // ---- Players, and the fragments of other features ----
  virtual void ConnectPlayers(PlayersConnection players) = 0;
  virtual bool IsPlayerRegistered() const = 0;
  virtual FragmentCatalogue& Catalogue() = 0;
};

ICoreScreensSystem* CoreScreens();  // none before the screens feature has started, or when it is switched off

}  // namespace Tovaru::GameCore::Features::Screens
