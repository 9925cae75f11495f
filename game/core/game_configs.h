#pragma once
#include "engine/core/workers.h"
#include "foundation/di.h"
#include "framework/features/remote_files.h"

namespace Tovaru::Game {

// The game's tuning: files that the makers can change from afar, and split tests with a patch. Each is read into its
// record on a worker and then known to all as a service:
//
//   GameConfigs configs(*TQGC::Features());
//   Task<> waves = configs.Load<MapsDataConfig>("wave_config");
//   co_await waves;
//   LazyInject<MapsDataConfig> maps;
//
// A text that cannot be read gives way to the one before its patch, and then to the copy that came with the game.
// Without any of them the load fails, and the game cannot start.
class GameConfigs {
 public:
  explicit GameConfigs(const GameCore::IFeatureStorage& storage) : storage(storage) {}

  template <class T>
  engine::Task<> Load(std::string name) {
    return Run<T>(this, name, TextsOf(name));
  }

 private:
  std::vector<std::string> TextsOf(const std::string& name) const;  // the best one first
  static engine::Json ReadFirst(const std::string& name, const std::vector<std::string>& texts, int& unreadable);
  static void Report(const std::string& name, int unreadable);

  template <class T>
  static engine::Task<> Run(GameConfigs* self, std::string name, std::vector<std::string> texts) {
    struct Result {
      std::shared_ptr<T> config;
      int unreadable = 0;
    };
    engine::Task<Result> reading = engine::OnWorker([name, texts = std::move(texts)] {
      Result result;
      const engine::Json json = ReadFirst(name, texts, result.unreadable);
      result.config = std::make_shared<T>(engine::Read<T>(json));
      return result;
    });
    Result result = co_await reading;
    Report(name, result.unreadable);
    DI::Add<T>(result.config.get());
    self->configs.push_back(std::move(result.config));
  }

  const GameCore::IFeatureStorage& storage;
  std::vector<std::shared_ptr<void>> configs;
};

}  // namespace Tovaru::Game
