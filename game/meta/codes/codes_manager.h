#pragma once
#include "engine/core/ref.h"
#include "framework/backend/codes/codes_adapter.h"

namespace Tovaru::PELX {
class PELXFeature;
}

namespace Tovaru::Game {

// The game's one adapter for promo codes. It hands each code to one adapter for every kind of change.
class CodesManager final : public PELX::ICodesAdapter {
 public:
  // The laboratories are built on this module, so they bring their adapter themselves.
  explicit CodesManager(std::unique_ptr<PELX::ICodesAdapter> labs);
  ~CodesManager() override;

  bool RequiresRestart(const PELX::BonusCode& code) const override;
  PELX::BonusData ApplyCode(const PELX::BonusCode& code) override;

 private:
  std::vector<std::unique_ptr<PELX::ICodesAdapter>> adapters;
  engine::Ref<PELX::PELXFeature> backend;
};

}  // namespace Tovaru::Game
