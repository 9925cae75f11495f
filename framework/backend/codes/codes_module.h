#pragma once
#include "engine/data/fields.h"
#include "framework/backend/codes/code_validator.h"
#include "framework/backend/codes/codes_adapter.h"
#include "framework/backend/sdk/module.h"
#include "framework/backend/sdk/state_file.h"

namespace Tovaru::PELX {

class NetworkBehaviour;
struct State;

// Redeems promo codes, typed in or brought by a link, and has the adapters apply them.
//
// The server gives a code only once. So it waits in the state file, with a name of its own, from before the
// request until a save of the game that lists this name is on the disk: whenever the game is killed, what it
// gives is there once. The request carries the name, and sent again to the same server it gets the same
// answer.
class CodesModule final : public Module, public Saving::ISavable {
 public:
  static constexpr const char* kSaveKey = "codes_state";

  CodesModule(const State& state, NetworkBehaviour& network, Saving::SaveManager& saves,
              const engine::Json& saved);
  char Abbreviation() const override { return 'c'; }
  Saving::Save ToSave() const override;
  void OnPauseApplication() override { ForgetTries(); }

  // For the game's save.
  engine::Json Applied() const { return engine::Write(applied); }
  void ReadApplied(const engine::Json& saved);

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
  using Redeemed = AsyncResultOf<std::string>;  // the name of one that waits now

  struct CachedCode {
    engine::Json data;
    std::string name;
    std::string unanswered;  // what was typed, until the server has said what it gives
    std::string account;     // who has asked: his id at that server; "" before anybody could be asked
    int32_t tries = 0;       // to apply it

    bool IsAskedBy(const std::string& player) const {  // earlier versions have not noted who either
      return !unanswered.empty() && (account.empty() || account == player);
    }
    static void Fields(auto& self, auto& field) {
      field("name", self.name);
      field("unanswered", self.unanswered);
      field("account", self.account);
      field("tries", self.tries);
    }
  };

  std::vector<ICodesAdapter*> Adapters() const;
  engine::Task<AsyncResult> RequestCode(std::string code);
  engine::Task<Redeemed> NoteRequest(std::string code);
  engine::Task<Redeemed> Redeem(std::string code);
  engine::Task<Redeemed> RedeemPendingQuery();
  engine::Task<> AskForLostAnswers();
  CachedCode* Find(std::string_view name);
  bool RequiresRestart(const std::string& name);
  bool IsApplied(const CachedCode& code) const;
  bool HasFailed(const CachedCode& code) const;
  BonusData Apply(const std::string& name);
  BonusData ApplyCachedCodes();
  void ForgetTries();  // as nothing has crashed
  void GiveUpCodes();  // that have failed, and says so
  BonusData HandOut(CachedCode code);
  engine::Task<> StrikeOffOnceSaved(engine::Task<bool> saving, std::string name);
  bool StrikeOff(const std::vector<std::string>& names);  // they no longer wait; false if that cannot be kept

  const State& state;
  NetworkBehaviour& network;
  Saving::SaveManager& saves;
  std::map<std::string, engine::Task<AsyncResult>> requests;  // the latest for each code
  engine::Task<> lostAnswers;                                 // asks for them once a server knows the player
  std::vector<CachedCode> cachedCodes;
  std::vector<std::string> applied;  // names of those that may still be in the state file
  std::vector<ICodesAdapter*> coreAdapters;
  ICodesAdapter* gameAdapter = nullptr;
  std::optional<BonusCodeValidator> validator;
};

}  // namespace Tovaru::PELX
