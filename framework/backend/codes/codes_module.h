#pragma once
#include "framework/backend/codes/code_validator.h"
#include "framework/backend/codes/codes_adapter.h"
#include "framework/backend/sdk/module.h"
#include "framework/backend/sdk/state_file.h"

namespace Tovaru::PELX {

class NetworkBehaviour;
struct State;

// Redeems promo codes, typed in or brought by a link, and has the adapters apply them. The server gives a
// code only once, so one that cannot be applied now waits in the state file.
class CodesModule final : public Module, public Saving::ISavable {
 public:
  static constexpr const char* kSaveKey = "codes_state";

  CodesModule(const State& state, NetworkBehaviour& network, Saving::SaveManager& saves,
              const engine::Json& saved);
  char Abbreviation() const override { return 'c'; }
  Saving::Save ToSave() const override;

  void AddCoreCodesAdapter(ICodesAdapter& adapter) { coreAdapters.push_back(&adapter); }
  void RemoveCoreCodesAdapter(ICodesAdapter& adapter) { std::erase(coreAdapters, &adapter); }
  void SetGameCodesAdapter(ICodesAdapter* adapter);
  bool HasAdapters() const { return gameAdapter || !coreAdapters.empty(); }

  const BonusCodeValidator& Validator();
  engine::Task<AsyncResult> TryRequestCode(std::string code);
  // The code of the link that the game was started with, and those that wait.
  engine::Task<> CheckPendingBonusData(bool onResume);
  static void CodeActivated(const BonusData& granted);

 private:
  using Redeemed = AsyncResultOf<BonusCode>;

  std::vector<ICodesAdapter*> Adapters() const;
  engine::Task<Redeemed> Redeem(std::string code);
  engine::Task<Redeemed> RedeemPendingQuery();
  engine::Task<> CacheLateAnswer(engine::Task<Redeemed> redeeming);
  bool RequiresRestart(const BonusCode& code) const;
  BonusData Apply(const BonusCode& code);
  BonusData ApplyCachedCodes();
  void Cache(BonusCode code);

  const State& state;
  NetworkBehaviour& network;
  Saving::SaveManager& saves;
  std::vector<BonusCode> cachedCodes;
  std::vector<ICodesAdapter*> coreAdapters;
  ICodesAdapter* gameAdapter = nullptr;
  std::optional<BonusCodeValidator> validator;
};

}  // namespace Tovaru::PELX
