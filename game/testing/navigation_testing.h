/*
 * Implements navigation without real screens: Open() succeeds at once and records the rout and its
 * arguments, while Visit() and WaitUntilLeft() wait until Leave() is called.
 */
#pragma once
#include "engine/core/hold.h"
#include "game/api/navigation.h"

namespace Tovaru::Game {

// Screens that open at once and stay until the test leaves them.
struct FakeNavigation final : INavigation {
  engine::Task<bool> Open(RoutKey rout, RoutArgs given, LoadingScreenKey) override {
    opened.push_back(current = rout);
    arguments = std::move(given);
    co_return true;
  }
  engine::Task<> WaitUntilLeft(RoutKey) override { return left.Wait(); }
  engine::Task<> WaitForPage() override { co_return; }
  engine::Task<> Visit(RoutKey rout, RoutArgs given) override {
    Open(rout, std::move(given), {}).Forget();
    co_await left.Wait();
  }
  RoutKey CurrentRout() const override { return current; }
  bool IsLoadingActive() const override { return isLoading; }
  bool IsUncovered() const override { return true; }
  engine::Subscription HoldInput() override { return input.Take(); }

  // Puts a fresh completion in place before finishing the old one, so that code resumed here can
  // wait again without finding its wait already over.
  void Leave() { std::exchange(left, {}).Complete(); }
  template <class T>
  T Argument(const RoutArgKey<T>& key) const {  // of the screen that was opened last
    // The first entry with the key's name counts; a key that was not given yields an empty T.
    for (const RoutArg& each : arguments) {
      if (each.name == key.Name()) return std::any_cast<T>(each.value);
    }
    return {};
  }

  RoutKey current;
  std::vector<RoutKey> opened;
  RoutArgs arguments;
  bool isLoading = false;
  engine::Hold input;
  engine::Completion<> left;
};

}  // namespace Tovaru::Game
