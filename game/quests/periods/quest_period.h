#pragma once
#include "game/core/configs/quests_config.h"
#include "game/quests/periods/period_clock.h"
#include "game/quests/periods/quest_filters.h"

namespace Tovaru::Game::Quests {

// The quests of a day, a week, a month, or the achievements, and what they have in common: the draw that says
// which of them are offered, and the time until they all start over.
class QuestPeriod {
 public:
  using Filters = std::vector<std::unique_ptr<TaskAvailableQuestsTrigger>>;
  // Without filters all quests are offered.
  QuestPeriod(IQuestHost& host, QuestPeriodType type, PeriodClock clock, Filters filters)
      : host(host), type(type), clock(clock), filters(std::move(filters)) {}

  QuestPeriodType Type() const { return type; }
  const QuestList& GetQuests() const { return quests; }  // in the order of the configuration
  void Add(Quest& quest) { quests.push_back(&quest); }
  PeriodClock& Clock() { return clock; }

  bool IsOffered(const Quest& quest);  // the first to ask makes the draw

  // Both pay what waits, forget all progress, draw again and start what is drawn. For an ad the clock runs
  // on.
  void ForceReset();
  void ResetByAds();
  const engine::Event<>& OnReset() const { return resets; }  // not for an ad
  bool HasStartedAnew() const { return hasStartedAnew; }     // in this run

  engine::Json SaveDraw(const Quest& quest, const std::string& id, bool withShared) const;
  void LoadDraw(const engine::Json& node, const std::string& id);

 private:
  QuestList Draw();
  void PayWhatWaits();
  void ForgetDraw();
  void StartAnew();

  IQuestHost& host;
  QuestPeriodType type;
  PeriodClock clock;
  Filters filters;
  QuestList quests;
  std::optional<QuestList> offered;
  bool hasStartedAnew = false, isPaying = false;
  engine::EventSource<> resets;
};

}  // namespace Tovaru::Game::Quests
