#pragma once
#include "clans/core/modules/clan_module.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::Screens {
class CorePanel;
class FragmentCatalogue;
}  // namespace Tovaru::GameCore::Features::Screens

namespace Tovaru::Clans {

class ClanCore;

// What is built on the core makes itself known here, in its Declare function:
//
//   The<ClanExtensions>().events = [](ClanCore& core) { return std::make_unique<EventsCore>(core); };
//   The<ClanExtensions>().fragments.push_back([](FragmentCatalogue& catalogue, ClanCore& core) {
//     catalogue.Add(ClanFragmentKind::Games, core.Configuration().fragments.games);
//   });
struct ClanExtensions {
  // Called while the core is made, if the module's switch is on: settings, connection and earlier modules are
  // there, and so is Core().
  using ModuleMaker = std::function<std::unique_ptr<ClanModule>(ClanCore&)>;
  ModuleMaker clanBadges;
  ModuleMaker playerBadges;  // an IPlayerBadges
  ModuleMaker events;        // an IClanEvents

  std::vector<Block<GameCore::Features::Screens::FragmentCatalogue&, ClanCore&>> fragments;
  Block<GameCore::Features::Screens::CorePanel&, ClanCore&> injectPanel;  // before either panel is shown
};

}  // namespace Tovaru::Clans
