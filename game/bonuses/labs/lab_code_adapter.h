#pragma once
#include "framework/backend/codes/codes_adapter.h"

namespace Tovaru::Game {

class LabsUpgradeManager;

// A promo code opens the laboratories, and sets the level of one.
class LabCodeAdapter final : public PELX::ICodesAdapter {
 public:
  explicit LabCodeAdapter(LabsUpgradeManager& labs) : labs(labs) {}
  bool RequiresRestart(const PELX::BonusCode& code) const override;
  PELX::BonusData ApplyCode(const PELX::BonusCode& code) override;

 private:
  LabsUpgradeManager& labs;
};

}  // namespace Tovaru::Game
