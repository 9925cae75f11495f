#pragma once
#include "engine/core/workers.h"

namespace engine {

// One use of a loaded picture, sound, template and so on. The last one to go unloads it.
template <class T>
using Asset = std::shared_ptr<const T>;

// Lets tests decide when loads end, and how. Addresses are matched by their beginning.
class AssetGate {
 public:
  void Hold(std::string beginning) { held.push_back(std::move(beginning)); }
  void Release(const std::string& beginning) { std::erase(held, beginning); }
  void FailNext(std::string beginning) { failing.push_back(std::move(beginning)); }
  bool IsHeld(std::string_view address) const;
  void FailIfTold(std::string_view address);  // throws

 private:
  std::vector<std::string> held, failing;
};

// All assets of one kind, by address:
//
//   Asset<Sprite> coin = co_await The<Assets<Sprite>>().Load("icons/coin");
//
// A load is shared by all who ask meanwhile. When it fails, all of them are told, and the next one tries
// again.
template <class T>
class Assets {
 public:
  struct Source {
    std::function<bool(const std::string& address)> exists;
    std::function<std::shared_ptr<T>(const std::string& address)> load;
    bool onMainThread = false;                   // else on a worker, where it may touch nothing of the game
    std::function<void(T&)> finish = [](T&) {};  // on the main thread, before anybody gets it
  };
  Assets() {}  // some kinds have their source from the beginning
  void SetSource(Source next) { source = std::move(next); }

  bool Exists(const std::string& address) const { return source.exists && source.exists(address); }

  Task<Asset<T>> Load(std::string address) {
    Entry& entry = entries[address];
    if (Asset<T> loaded = entry.asset.lock()) return Task<Asset<T>>::Done(std::move(loaded));
    if (!entry.loading) {
      entry.loading = std::make_shared<Completion<Asset<T>>>();
      Run(this, std::move(address), entry.loading).Forget();
    }
    return entry.loading->Wait();
  }
  // Holds the game up until it is there; for what a screen cannot be shown without, and for tests.
  Asset<T> LoadNow(const std::string& address) {
    Entry& entry = entries[address];
    Asset<T> loaded = entry.asset.lock();
    if (!loaded) {
      std::shared_ptr<T> made = Make(address);
      The<AssetGate>().FailIfTold(address);
      source.finish(*made);
      entry.asset = loaded = std::move(made);
    }
    return loaded;
  }
  size_t CountLoaded() const {
    return size_t(std::count_if(entries.begin(), entries.end(),
                                [](auto& each) { return !each.second.asset.expired(); }));
  }

 private:
  struct Entry {
    std::weak_ptr<const T> asset;
    std::shared_ptr<Completion<Asset<T>>> loading;
  };
  std::shared_ptr<T> Make(const std::string& address) const {
    if (!source.load)
      throw std::logic_error("Nothing says how to load \"" + address + "\": set the source of its kind");
    return source.load(address);
  }
  static Task<> Run(Assets* self, std::string address, std::shared_ptr<Completion<Asset<T>>> loading) {
    Asset<T> loaded;
    std::exception_ptr error;
    try {
      std::shared_ptr<T> made;
      if (self->source.onMainThread) {
        co_await NextFrame();
        made = self->Make(address);
      } else {
        made = co_await OnWorker([self, address] { return self->Make(address); });
      }
      while (The<AssetGate>().IsHeld(address)) co_await NextFrame();
      The<AssetGate>().FailIfTold(address);
      loaded = self->entries[address].asset.lock();  // somebody may have been in a hurry
      if (!loaded) {
        self->source.finish(*made);
        loaded = std::move(made);
      }
    } catch (...) {
      error = std::current_exception();
    }
    Entry& entry = self->entries[address];
    entry.loading = nullptr;
    if (error) {
      loading->Fail(error);
    } else {
      entry.asset = loaded;
      loading->Complete(std::move(loaded));
    }
  }

  Source source;
  std::unordered_map<std::string, Entry> entries;
};

}  // namespace engine
