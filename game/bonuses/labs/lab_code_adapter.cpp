/*
 * Carries out the laboratory part of a promo code, and asks for a restart only if the code names a
 * known laboratory.
 */
#include "game/bonuses/labs/lab_code_adapter.h"

#include "game/bonuses/labs/labs_upgrade_manager.h"

namespace Tovaru::Game {

namespace {

constexpr const char* kLabInCode = "lab_property";

}  // namespace

bool LabCodeAdapter::RequiresRestart(const PELX::BonusCode& code) const {
  return labs.Labs().Find(code.Data[kLabInCode]["id"].AsText()) != nullptr;
}

PELX::BonusData LabCodeAdapter::ApplyCode(const PELX::BonusCode& code) {
  const engine::Json& wanted = code.Data[kLabInCode];
  if (wanted.IsNothing()) return {};
  // The main laboratory opens even when the id below matches none.
  if (labs.MainLab()) labs.MainLab()->SetOpenLabState(true);
  if (const auto* lab = labs.Labs().Find(wanted["id"].AsText()))
    lab->info->SetLevelGlobalUpgrade(wanted["level"].AsInt());
  return {};
}

}  // namespace Tovaru::Game
