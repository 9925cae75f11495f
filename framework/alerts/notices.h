#pragma once
#include "engine/data/json.h"
#include "framework/alerts/alerts.h"

namespace Tovaru::GameCore::Features::Quests {
class IQuestBlock;
}

namespace Tovaru::GameCore::Features::Alerts {

// Only a sign-up that succeeds closes it.
struct GDPRAlert : Alert {
  Block<Block<>, FailBlock> SignInPostback;

  explicit GDPRAlert(Block<Block<>, FailBlock> signInPostback) : SignInPostback(std::move(signInPostback)) {}
};

// A code has been redeemed, and the game has to start anew for it.
struct BonusRestartAlert final : Alert {};

// Shall so many crystals be spent? A refusal fails with PurchaseCanceled.
struct PurchaseConfirmationAlert : GameAlert {
  double CurrencyAmount;
  Block<> SuccessHandler;
  FailBlock FailHandler;

  PurchaseConfirmationAlert(double currencyAmount, Block<> successHandler, FailBlock failHandler)
      : CurrencyAmount(currencyAmount),
        SuccessHandler(std::move(successHandler)),
        FailHandler(std::move(failHandler)) {}
};

struct QuestsResetAlert : Alert {
  std::shared_ptr<Quests::IQuestBlock> QuestBlock;
  double ResetPrice;

  QuestsResetAlert(std::shared_ptr<Quests::IQuestBlock> questBlock, double resetPrice)
      : QuestBlock(std::move(questBlock)), ResetPrice(resetPrice) {}
};

// What the player was given of one kind of reward.
struct RewardAdditionalData {
  std::vector<engine::Json> Data;
};

class RewardDataContainer {
 public:
  void AddData(const std::string& id, engine::Json data) { byId[id].Data.push_back(std::move(data)); }
  const RewardAdditionalData* GetAdditionalData(const std::string& id) const {
    const auto at = byId.find(id);
    return at == byId.end() ? nullptr : &at->second;
  }
  const std::map<std::string, RewardAdditionalData>& All() const { return byId; }
  bool IsEmpty() const { return byId.empty(); }

 private:
  std::map<std::string, RewardAdditionalData> byId;
};

struct BonusAlertContent {
  RewardDataContainer DataContainer;
  bool HasOtherStuff = false;
  std::string TitleKey = "TQGC_BONUS_TITLE", TextKey = "TQGC_BONUS_DESC";  // those of a code
};

// It only shows: the rewards are the player's already.
struct BonusAlert : Alert {
  BonusAlertContent Content;

  explicit BonusAlert(BonusAlertContent content) : Content(std::move(content)) {}
};

}  // namespace Tovaru::GameCore::Features::Alerts
