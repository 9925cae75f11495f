#pragma once
#include "framework/save/save_manager.h"

namespace Tovaru::Game {

// Something with a subtree of its own in the game's entry of the save, under a key that never changes.
class ISaveObserver {
 public:
  virtual ~ISaveObserver() = default;
  virtual std::string Key() const = 0;
  virtual void ReadSave(const engine::Json& data) = 0;  // null when nothing was saved
  virtual engine::Json CreateSave() = 0;
};

class ISaveManager {
 public:
  virtual ~ISaveManager() = default;
  virtual bool IsFirstLaunch() const = 0;
  // Seconds that the player was away until the game was made. What its start takes longer, the TimeManager
  // tells.
  virtual float TimeBetweenSessions() const = 0;
  virtual int64_t FirstStartTime() const = 0;  // Unix seconds
  virtual const engine::Json& GetSaveData(std::string_view key) const = 0;
  // Gives it what was saved, at once. A later one with the same key takes the place of the earlier one.
  virtual void AddObserver(ISaveObserver& observer) = 0;
  virtual void RemoveObserver(ISaveObserver& observer) = 0;
  virtual void Save() = 0;  // not more than once in a minute
};

// The game's whole model is one entry of the save. What nobody claims in a run is written back as it was.
class SaveManager final : public ISaveManager,
                          public GameCore::Features::Save::ISaveable,
                          public engine::Referable {
 public:
  explicit SaveManager(GameCore::Features::Save::ISaveProvider& provider);

  bool IsFirstLaunch() const override { return provider.IsFirstLaunch(); }
  float TimeBetweenSessions() const override { return secondsAway; }
  int64_t FirstStartTime() const override { return firstStartTime; }
  const engine::Json& GetSaveData(std::string_view key) const override { return root[key]; }
  void AddObserver(ISaveObserver& observer) override;
  void RemoveObserver(ISaveObserver& observer) override;
  void Save() override { provider.TryToSave(); }
  GameCore::Features::Save::SaveData ToSaveData() override;

 private:
  GameCore::Features::Save::ISaveProvider& provider;
  const float secondsAway;
  engine::Json root;
  std::vector<std::pair<std::string, ISaveObserver*>> observers;
  int64_t firstStartTime = 0;
};

}  // namespace Tovaru::Game
