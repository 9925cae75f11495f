/*
 * Builds the quests from the configuration and carries their progress to and from the saved JSON.
 * AfterRead builds first and then loads, since saved nodes are matched to quests by id.
 * BeforeWrite updates the JSON that was read instead of making a new one, so entries without a
 * configured quest stay in it. The quests belong to the groups, while the periods and the key
 * index hand out plain pointers to them.
 */
#include "game/quests/quests_state.h"

#include "foundation/base/logger.h"
#include "game/quests/game_host.h"
#include "game/quests/periods/period_names.h"
#include "game/quests/periods/quests_factory.h"

namespace Tovaru::Game::Quests {

using engine::Json;

namespace {
constexpr const char *kGroups = "quests", *kGroupId = "id", *kGroupQuests = "quest", *kIsOpen = "is_open_loc",
                     *kAdsResets = "ads_reset_info";
}

QuestsState::QuestsState() : QuestsState(MakeGameHost()) {}
QuestsState::QuestsState(std::unique_ptr<IQuestHost> host) : host(std::move(host)) {}
// Defined here because the header only declares the types that the unique pointers delete.
QuestsState::~QuestsState() = default;

std::span<Quest* const> QuestsState::QuestsByPeriod(QuestPeriodType type) const {
  // The type is used as an index, so kPeriods must list the types in the order of their values.
  return periods.at(size_t(type))->GetQuests();
}

std::span<Quest* const> QuestsState::QuestsByKey(const EventKey& key) const {
  const auto at = questsByKeys.find(key);
  return at == questsByKeys.end() ? std::span<Quest* const>() : at->second;
}

const engine::Observable<bool>& QuestsState::IsOpenByLocation() const { return gates->IsOpen(); }

std::optional<int64_t> QuestsState::TimeResetByAds(QuestPeriodType type) const {
  const auto at = resetByAdsTimes.find(type);
  return at == resetByAdsTimes.end() ? std::nullopt : std::optional(at->second);
}

bool QuestsState::IsAvailableResetAds(QuestPeriodType type) const {
  const auto time = TimeResetByAds(type);
  // The stored second itself is still refused. With a pause of 3600, an ad at 10000 stores 13600,
  // and the next is possible from 13601. Achievements are never reset by ads.
  return type != QuestPeriodType::OneTime && (!time || *time < host->TotalTime());
}

void QuestsState::UpdateTimeResetByAds(QuestPeriodType type) {
  resetByAdsTimes[type] = host->TotalTime() + config->parameters.adsTimeReset;
}

void QuestsState::Build() {
  config = &The<QuestsConfig>();
  // What points to other objects goes first: the index into the quests, then the quests, then the
  // periods and the gates.
  questsByKeys.clear();
  groups.clear();
  periods.clear();
  gates = std::make_unique<LocationGates>(*host, config->parameters.conditionOpenLocation);
  const QuestsFactory factory(*host, config->parameters, *gates);

  for (QuestPeriodType type : kPeriods) {
    QuestPeriod& period = *periods.emplace_back(factory.CreatePeriod(type));
    const auto entries = config->GetQuests(type);
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
      const std::string id = NameOf(type) + "_" + entry->id;
      // Two entries with one id would share a saved group, so an entry is dropped when the same id
      // follows later in its period.
      if (std::any_of(entry + 1, entries.end(),
                      [&](const QuestData& later) { return later.id == entry->id; })) {
        DebugUtils::Error("QuestsState", id + " is configured twice. Only the later one is used");
        continue;
      }
      groups.push_back({id, factory.CreateQuests(period, *entry)});
    }
    for (Quest* quest : period.GetQuests()) {
      for (const EventKey& key : quest->GetProgressKeys()) questsByKeys[key].push_back(quest);
    }
  }
}

void QuestsState::Load(const Json& savedGroups) {
  for (const Json& saved : savedGroups.AsList()) {
    const QuestsInfo* group = FindBy(groups, &QuestsInfo::id, saved[kGroupId].AsText());
    if (!group) continue;
    for (const auto& quest : group->quests) {
      if (const Json& node = saved[kGroupQuests][quest->Id()]; node.IsObject()) quest->LoadSave(node);
    }
  }
}

void QuestsState::AfterRead() {
  Build();
  resetByAdsTimes.clear();
  if (main.Has(kGroups)) {
    gates->SetOpen(!main.Has(kIsOpen) || main[kIsOpen].AsBool());  // older saves have no such flag
    if (!main[kGroups].IsList()) return;
    Load(main[kGroups]);
  }
  // The pauses are kept as JSON text inside a string. Text that cannot be parsed counts as no
  // pauses at all.
  const Json times = Json::TryParse(main[kAdsResets].Text()).value_or(Json());
  // A saved time is cut to one full pause from now. At 1000 with a pause of 3600, a saved
  // 9000000000 becomes 4600.
  for (QuestPeriodType type : kPeriods) {
    if (const Json& time = times[NameOf(type)]; time.IsNumber())
      resetByAdsTimes[type] = std::min(time.AsLong(), host->TotalTime() + config->parameters.adsTimeReset);
  }
}

// Also what is kept for quests that are not configured now. Coming back, they would bring an old period
// along.
void QuestsState::ForgetEndedPeriods() {
  Json& saved = main.At(kGroups);
  for (const auto& period : periods) {
    if (!period->HasStartedAnew()) continue;
    // Going from the back keeps the indexes still to come valid after a removal.
    for (size_t i = saved.Size(); i-- > 0;) {
      if (saved[i][kGroupId].AsText().starts_with(NameOf(period->Type()) + "_")) saved.RemoveAt(i);
    }
  }
}

Json& QuestsState::SavedGroup(const std::string& id) {
  Json& list = main.At(kGroups);
  size_t index = 0;
  while (index < list.Size() && list[index][kGroupId].AsText() != id) ++index;
  // A group that is not yet in the list is added at its end with an empty set of quests.
  if (index == list.Size()) list.Add(Json::Object({{kGroupId, id}, {kGroupQuests, Json::Object()}}));
  return list.FindAt(index)->At(kGroupQuests);
}

void QuestsState::BeforeWrite() {
  if (!main[kGroups].IsList()) main.Set(kGroups, Json::List());
  // Old entries must go before the groups are written, or this would remove the fresh ones as
  // well.
  ForgetEndedPeriods();
  for (const QuestsInfo& group : groups) {
    Json& saved = SavedGroup(group.id);
    // The first quest of a group is asked to save the shared data too, such as the times of a day.
    for (const auto& quest : group.quests)
      saved.Set(quest->Id(), quest->CreateSave(quest == group.quests.front()));
  }

  Json times = Json::Object();
  for (const auto& [type, time] : resetByAdsTimes) times.Set(NameOf(type), time);
  // Removed first, so that no old pauses stay behind when there are none to write.
  main.Remove(kAdsResets);
  if (times.Size() > 0) main.Set(kAdsResets, times.WriteIndented());
  main.Set(kIsOpen, gates->IsOpen().Get());
}

}  // namespace Tovaru::Game::Quests
