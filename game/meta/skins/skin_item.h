#pragma once
#include "game/api/external_action.h"
#include "game/meta/skins/skin_collection.h"

namespace Tovaru::Game {

struct SkinBonus {
  UnitPropertyKey property;
  float percent = 0;
};

struct SkinConditionText {
  std::string title, description;
};

// One skin of the catalogue as the player has it: locked, for sale or paid. As a command it is put on.
class SkinItem final : public ICommand {
 public:
  explicit SkinItem(const SkinItemCollection& config);
  const std::string& Id() const { return config.id; }
  std::string AnalyticsKey() const { return config.title.empty() ? "UnknownSkin" : config.title; }

  bool IsAvailablePay() const;                                     // no condition locks it
  std::vector<SkinConditionText> GetConditionDescription() const;  // of those that do
  std::vector<IExternalAction*> GetExternalActions() const;

  bool IsPay() const { return isPaid; }
  bool IsRealPrice() const { return config.actionPayment && config.actionPayment->IsRealPrice(); }
  Price GetPrice() const { return config.actionPayment ? config.actionPayment->GetPrice() : Price(); }
  void SetPaid() { isPaid = true; }

  std::vector<SkinBonus> GetBonuses() const;
  engine::Task<> Execute(bool isAsyncAvailable) override;  // does not wait for the waits among its actions
  void Undo() override { actions->Undo(); }

  void LoadSaveData(const engine::Json& saved) { isPaid = saved["SknPay"]["isPay"].AsBool(); }
  void CreateSaveData(engine::Json& saved) const { saved.At("SknPay").Set("isPay", isPaid); }

 private:
  const SkinItemCollection& config;
  std::vector<std::shared_ptr<ISkinCondition>> conditions;
  std::shared_ptr<ICommand> actions;
  std::vector<const IUpgradePercentAction*> bonuses;  // among the actions
  bool isPaid = false;
};

}  // namespace Tovaru::Game
