#pragma once
#include "engine/core/workers.h"
#include "foundation/base/di.h"
#include "framework/core/remote_files.h"

namespace Tovaru::Game {

// The game's tuning: files that the makers can change from afar, and split tests with a patch. Each is read
// into its record on a worker and then known to all as a service:
//
//   GameConfigs configs(*TQGC::Features());
//   co_await configs.Load<MapsDataConfig>("wave_config");
//   LazyInject<MapsDataConfig> maps;
//
// A text that is not sound gives way to the one before its patch, and then to the copy that came with the
// game. Without any of them, or with a mistake in that copy, the load fails, and the game cannot start.
class GameConfigs {
 public:
  explicit GameConfigs(const GameCore::IFeatureStorage& storage) : storage(storage) {}

  template <class T>
  engine::Task<> Load(std::string name) {
    return Run<T>(kept, name, CopiesOf(name));
  }

  // At once, and as the makers wrote it: no split test changes it.
  template <class T>
  T& LoadUnpatched(const std::string& name) {
    Result<T> result = ReadFirst<T>(name, GameCore::CopiesOfRemoteFile(storage, name));
    Report(*kept, name, result.fault);
    return kept->Add(std::move(result.config));
  }

  // The best text of this file could not be read, so what counts now may be out of date.
  bool HasGivenWay(std::string_view name) const {
    return std::find(kept->givenWay.begin(), kept->givenWay.end(), name) != kept->givenWay.end();
  }

 private:
  // Ends with its owner, also while some are still being read.
  struct Kept {
    template <class T>
    T& Add(std::shared_ptr<T> config) {
      T& result = *config;
      offers += DI::Offer<T>(&result);
      configs.push_back(std::move(config));
      return result;
    }
    std::vector<std::shared_ptr<void>> configs;
    std::vector<std::string> givenWay;
    engine::Bag offers;
  };

  std::vector<GameCore::RemoteCopy> CopiesOf(const std::string& name) const;  // the best one first
  static void Report(Kept& kept, const std::string& name, const std::string& fault);
  [[noreturn]] static void Refuse(const std::string& name);

  template <class T>
  struct Result {
    std::shared_ptr<T> config;
    std::string fault;  // in a better text
  };

  template <class T>
  static Result<T> ReadFirst(const std::string& name, const std::vector<GameCore::RemoteCopy>& copies) {
    Result<T> result;
    const auto best = GameCore::ReadBestCopy(copies, [&](const engine::Json& json, engine::Reading& reading) {
      result.config = std::make_shared<T>();
      engine::ReadInto(json, *result.config, reading);
    });
    if (best.json.IsNothing()) Refuse(name);
    result.fault = best.refused;
    return result;
  }

  template <class T>
  static engine::Task<> Run(std::weak_ptr<Kept> kept, std::string name,
                            std::vector<GameCore::RemoteCopy> copies) {
    Result<T> result =
        co_await engine::OnWorker([name, copies = std::move(copies)] { return ReadFirst<T>(name, copies); });
    const auto owner = kept.lock();
    if (!owner) co_return;
    Report(*owner, name, result.fault);
    owner->Add(std::move(result.config));
  }

  const GameCore::IFeatureStorage& storage;
  std::shared_ptr<Kept> kept = std::make_shared<Kept>();
};

}  // namespace Tovaru::Game
