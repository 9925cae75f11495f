#pragma once
#include <any>

#include "engine/render/sprite.h"
#include "foundation/base/callbacks.h"

// Which fragments there are, and what callers can tell them.

namespace Tovaru::GameCore::Features::Screens {

enum class CoreFragmentKind : int32_t {
  Settings,
  DebugMode,
  Events,
  PVPArena,
  LuckyWheel,
  Languages,
  BattlePass,
  Quests,
  FragmentsCount
};

enum class PlayerFragmentKind : int32_t { Player, PlayerEdit, FragmentsCount };

enum class ClanFragmentKind : int32_t {
  ClanEdit,
  Player,
  ClanInfo,
  ClanTop,
  ClanJoinRequests,
  Invites,
  Support,
  ResourceRequest,
  ResourceTake,
  League,
  BattleEvent,
  PVP,
  GlobalChatIntroduce,
  Games,
  PlayerBadges,
  VersusEventMap,
  VersusEvent,
  FragmentsCount
};

template <class T>
concept FragmentKind = std::is_enum_v<T>;

// One number for all kinds: those of the core, then of players, then of clans, then the game's own.
template <FragmentKind Kind>
constexpr int32_t GetFragmentId(Kind kind) {
  constexpr auto kPlayers = int32_t(CoreFragmentKind::FragmentsCount);
  constexpr auto kClans = kPlayers + int32_t(PlayerFragmentKind::FragmentsCount);
  constexpr auto kGame = kClans + int32_t(ClanFragmentKind::FragmentsCount);
  if (std::is_same_v<Kind, CoreFragmentKind>) return int32_t(kind);
  if (std::is_same_v<Kind, PlayerFragmentKind>) return kPlayers + int32_t(kind);
  return (std::is_same_v<Kind, ClanFragmentKind> ? kClans : kGame) + int32_t(kind);
}

// Options are only lent to a fragment: it copies what it needs.
struct FragmentOptions {
  virtual ~FragmentOptions() = default;

  bool OpaqueControls = false;       // the control bar gets a ground, for a page without a header
  bool ReturnIfAlreadyShown = true;  // a custom fragment does not open over another screen of the core

  FragmentOptions& WithOpaqueControls() { return OpaqueControls = true, *this; }
  FragmentOptions& WithAlreadyShownCheckSkip() { return ReturnIfAlreadyShown = false, *this; }

  template <class T>
  const T* As() const {
    return dynamic_cast<const T*>(this);
  }
};

using FragmentData = std::map<std::string, std::any>;

struct CustomFragmentOptions final : FragmentOptions {
  FragmentData Data;

  CustomFragmentOptions& WithData(FragmentData data) { return Data = std::move(data), *this; }
  CustomFragmentOptions& WithOpaqueControls() { return OpaqueControls = true, *this; }
  CustomFragmentOptions& WithAlreadyShownCheckSkip() { return ReturnIfAlreadyShown = false, *this; }
};

// One more button on the settings; it shows the icon, or else the text.
struct SettingsFragmentOptions final : FragmentOptions {
  std::string ActionButtonLocalisationKey;
  engine::Asset<engine::Sprite> ActionButtonIcon;
  Block<> ActionInvocationHandler;

  bool HasIcon() const { return ActionButtonIcon != nullptr; }
  bool HasText() const { return !ActionButtonLocalisationKey.empty(); }
  bool HasAny() const { return HasIcon() || HasText(); }
};

struct LanguagesFragmentOptions final : FragmentOptions {
  Block<> OnCloseAction;  // when it begins to slide out
};

struct PanelOptions {};

struct PlayerRegisterPanelOptions : PanelOptions {
  Block<> RegistrationSuccessHandler, RegistrationCancelHandler;
};

struct PVPArenaLeaguesPanelOptions : PanelOptions {};

}  // namespace Tovaru::GameCore::Features::Screens
