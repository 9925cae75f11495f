#pragma once
#include "game/api/external_action.h"
#include "game/api/keys.h"

// The go buttons of quests: each takes the player to where its task can be done.
namespace Tovaru::Game::Quests {

class IQuestHost;
class Quest;

class IQuestExternalAction : public IExternalAction {
 public:
  void Inject(const Quest& owner) { quest = &owner; }
  bool IsAvailableAction() const final;  // while the quest runs, and has no reward waiting

 private:
  const Quest* quest = nullptr;
};

class OpenHubBattleExternalAction final : public IQuestExternalAction {
 public:
  void ExecuteAction() override;
};

class OpenHubHeroExternalAction final : public IQuestExternalAction {
 public:
  void ExecuteAction() override;
};

class OpenLabUpgradeExternalAction final : public IQuestExternalAction {
 public:
  void ExecuteAction() override;
};

// These two open the castle page on the tab of their key; without one, on the tab that it shows.
class MetaPropInCategoryExternalAction final : public IQuestExternalAction {
 public:
  MetaPropInCategoryExternalAction(const IQuestHost& host, UnitPropertyCategoryKey categoryKey)
      : host(host), categoryKey(std::move(categoryKey)) {}
  void ExecuteAction() override;

 private:
  const IQuestHost& host;
  UnitPropertyCategoryKey categoryKey;
};

class MetaUnitPropertyExternalAction final : public IQuestExternalAction {
 public:
  MetaUnitPropertyExternalAction(const IQuestHost& host, UnitPropertyKey propertyKey)
      : host(host), propertyKey(std::move(propertyKey)) {}
  void ExecuteAction() override;

 private:
  const IQuestHost& host;
  UnitPropertyKey propertyKey;
};

class OpenMineScreenExternalAction final : public IQuestExternalAction {
 public:
  void ExecuteAction() override;
};

// To the shop's gift for an ad, or to the battle page when that is taken.
class AdsScrollAdsExternalAction final : public IQuestExternalAction {
 public:
  explicit AdsScrollAdsExternalAction(const IQuestHost& host) : host(host) {}
  void ExecuteAction() override;

 private:
  const IQuestHost& host;
};

// Straight into the next battle of the storyline. No task offers it.
class StartBattleExternalAction final : public IQuestExternalAction {
 public:
  explicit StartBattleExternalAction(const IQuestHost& host) : host(host) {}
  void ExecuteAction() override;

 private:
  const IQuestHost& host;
};

}  // namespace Tovaru::Game::Quests
