#pragma once
#include "framework/ui/panels/fragment.h"

namespace Tovaru::GameServer {

using GameCore::Features::Screens::PlayerFragmentKind;

template <PlayerFragmentKind kKind>
class PlayerFragment : public GameCore::Features::Screens::FragmentOf<kKind> {
 protected:
  // So that the loader does not flicker. It is dropped with the fragment.
  void AfterLoaderDelay(Block<> action) {
    engine::Tween::After(this->LoaderDelay, std::move(action)).SetRealTime().SetTarget(*this);
  }
};

}  // namespace Tovaru::GameServer
