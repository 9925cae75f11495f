#pragma once
#include "engine/core/reactive.h"

namespace Tovaru::Game {

class IMineManager;

// The mine as its building and its screen show it.
class IMineContainerViewModel {
 public:
  virtual ~IMineContainerViewModel() = default;
  virtual const engine::Observable<std::string>& CurrentTickSoftSize() const = 0;  // gold in one payout
  virtual const engine::Observable<std::string>& CurrentTickSoftTime() const = 0;  // seconds between two
  virtual const engine::Observable<double>& CurrentSoft() const = 0;
  virtual const engine::Observable<double>& CurrentSoftCapacity() const = 0;
  virtual void Init(IMineManager& mine) = 0;  // the gold and its payouts follow the mine afterwards

  float Share() const;                 // from 1 on it is full
  std::string GoldOfCapacity() const;  // "250/1K"
};

class MineContainerViewModel final : public IMineContainerViewModel {
 public:
  const engine::Observable<std::string>& CurrentTickSoftSize() const override { return tickSize; }
  const engine::Observable<std::string>& CurrentTickSoftTime() const override { return tickTime; }
  const engine::Observable<double>& CurrentSoft() const override { return gold; }
  const engine::Observable<double>& CurrentSoftCapacity() const override { return capacity; }
  void Init(IMineManager& mine) override;

 private:
  engine::Property<std::string> tickSize, tickTime;
  engine::Property<double> gold, capacity;
  engine::Subscription payouts;
};

}  // namespace Tovaru::Game
