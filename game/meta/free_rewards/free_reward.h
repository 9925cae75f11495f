#pragma once
#include "engine/core/reactive.h"
#include "game/core/configs/free_shop_config.h"
#include "game/core/saved_fields.h"

namespace Tovaru::Game {

enum class FreeRewardType : int32_t { Ads = 0, Free = 1, Pro = 2 };
inline engine::NameTable<FreeRewardType> EnumNames(FreeRewardType) {
  return {{"Ads", FreeRewardType::Ads}, {"Free", FreeRewardType::Free}, {"Pro", FreeRewardType::Pro}};
}

// One of the gifts that a free slot of the shop can hold. It waits in its list, is drawn and activated, is
// taken, and is reset when its time has run out.
class FreeBaseReward {
 public:
  FreeBaseReward(FreeRewardType type, const FreeShopItemConfig& config, int64_t timeReset);

  const std::string& Id() const { return id; }
  FreeRewardType Type() const { return type; }
  const FreeShopItemConfig& Config() const { return config; }
  bool IsActive() const { return activation.isActive; }
  const engine::Observable<bool>& IsTakeReward() const { return isTaken; }
  int64_t EndTime() const { return timer.endTime.value; }                 // game seconds
  int64_t TimeLeft() const;                                               // below 0 once it is past
  const engine::Event<int64_t>& OnStartTimer() const { return started; }  // with the time left

  void Activate() { activation.isActive = true; }
  bool TryTakeReward();    // false when it is taken already
  bool TryResetExecute();  // whether it was taken and its time has run out
  void ForceReset();
  void AddTimeDebug(int64_t seconds) { timer.endTime.value -= seconds; }

  void LoadSave(const engine::Json& saved);
  engine::Json CreateSave() const;

 private:
  struct Timer {
    NumberInText endTime, startTime;
    bool isStart = false;

    static void Fields(auto& self, auto& field) {
      field("end_time", self.endTime);
      field("start_time", self.startTime);
      field("is_start", self.isStart);
    }
  };
  struct Taking {
    bool isTaken = false;

    static void Fields(auto& self, auto& field) { field("isTakeReward", self.isTaken); }
  };
  struct Activation {
    bool isActive = false;

    static void Fields(auto& self, auto& field) { field("isActive", self.isActive); }
  };
  void StartTimer();

  FreeRewardType type;
  const FreeShopItemConfig& config;
  int64_t timeReset;
  std::string id;
  Timer timer;
  Activation activation;
  engine::Property<bool> isTaken{false};
  engine::EventSource<int64_t> started;
};

}  // namespace Tovaru::Game
