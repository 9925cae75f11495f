/*
 * Turns the configured filters into menu options and keeps the player's choice for each. A tap
 * goes through Choose, which saves the status, moves the marks and raises the change event.
 * Filters that are not local are collected by ServerFilters for the request, while local ones are
 * applied to single items by HidesLocally.
 */
#include "clans/chat_ui/filters/feed_filters.h"

#include "engine/core/context.h"
#include "engine/core/text.h"
#include "engine/data/preferences.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

namespace {

constexpr int32_t kHide = 0, kShow = 1;

// Puts the localized additional strings in place of {0}, {1} and so on. The loop runs at least
// once, so without additional strings a {0} in the text is removed instead of being shown.
std::string OptionText(const FilterOptionsData& option) {
  std::string text = GameCore::Localize(option.optionString);
  const std::vector<std::string>& keys = option.additionalOptionStrings;
  for (size_t i = 0; i < std::max<size_t>(1, keys.size()); ++i)
    text =
        engine::Replace(text, "{" + std::to_string(i) + "}", keys.empty() ? "" : GameCore::Localize(keys[i]));
  return text;
}

}  // namespace

// Keeps a pointer to the data, so the configuration must outlive the filter.
TimelineFilter::TimelineFilter(const FilterData& data)
    : data(&data),
      status(engine::The<engine::Preferences>().GetInt(data.savingKey, data.defaultFilterStatus)) {
  // A saved number may not fit the configured kind: a 2 is valid with three states but not with
  // the two of Basic, and gives way to the default. The preferences keep the old number until the
  // next SetStatus.
  if (status < 0 || status >= StateCount(data.filterChecker)) status = data.defaultFilterStatus;
}

void TimelineFilter::SetStatus(int32_t next) {
  status = next;
  engine::The<engine::Preferences>().SetInt(data->savingKey, status);
}

// With three states, 0 hides every item of the type, 1 hides those of other players and 2 hides
// none. With two states, 1 already hides none.
bool TimelineFilter::CheckFeedItem(const ClanChatFeedItem& item, const std::string& playerId) const {
  return item.FeedType() == data->feedItemType && NeedsToBeFiltered() &&
         (status == kHide || item.playerId != playerId);
}

void FeedFilterController::Inject(const FeedFiltersConfiguration& config) {
  GetObject().SetActive(!config.filtersData.empty());
  for (const FilterData& data : config.filtersData) groups.push_back({TimelineFilter(data), {}});
  // A second loop, because the click callbacks keep references to the groups, and a later
  // push_back could move them.
  for (Group& group : groups) {
    if (&group != &groups.front()) GetObject().Get<CustomDropdown>().AddDivider();
    AddItems(group);
  }
}

// Two states are one check box, more are radio buttons.
void FeedFilterController::AddItems(Group& group) {
  const std::vector<FilterOptionsData>& options = group.filter.Data().options;
  const bool isRadio = options.size() > 2;
  // Two options give a single check box with id 1; three give radio buttons with ids 0, 1 and 2.
  for (int32_t id = isRadio ? kHide : kShow; id < int32_t(options.size()); ++id) {
    auto choose = [=, this, &group] {
      // A check box toggles: at status 1 a tap chooses 0, otherwise 1. A radio button always
      // chooses its own id.
      Choose(group, isRadio || group.filter.Status() != kShow ? id : kHide);
    };
    auto& item =
        GetObject().Get<CustomDropdown>().AddItem(OptionText(options[size_t(id)]), isRadio, id, choose);
    item.ShowStatus(group.filter.Status());
    group.items.emplace_back(&item);
  }
}

void FeedFilterController::Choose(Group& group, int32_t status) {
  if (status == group.filter.Status()) return;
  group.filter.SetStatus(status);
  for (const auto& item : group.items) item->ShowStatus(status);
  // Raised last, so that listeners who ask for the filters get the new status.
  changed.Raise();
}

bool FeedFilterController::IsOn() const {
  return std::ranges::any_of(groups, [](const Group& group) { return group.filter.NeedsToBeFiltered(); });
}

FeedFilterSet FeedFilterController::ServerFilters() const {
  FeedFilterSet set;
  for (const Group& group : groups) {
    const TimelineFilter& filter = group.filter;
    // A filter in its last state hides nothing and is not sent.
    if (!filter.Data().isLocal && filter.NeedsToBeFiltered())
      set.push_back({filter.Data().feedItemType, filter.Status()});
  }
  return set;
}

bool FeedFilterController::HidesLocally(const ClanChatFeedItem& item, const std::string& playerId) const {
  return std::any_of(groups.begin(), groups.end(), [&](const Group& group) {
    return group.filter.Data().isLocal && group.filter.CheckFeedItem(item, playerId);
  });
}

}  // namespace Tovaru::Clans
